// An order on paper.
#include "platform/common/printouts/openedits.hpp"
#include "platform/common/printouts/paperparts.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/command.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <algorithm>

namespace {

bool fromCustomer(const ZamowienieV& order) { return order.TYPNUM == 1; }

std::vector<VatLine> vatOf(const ZamowienieV& order)
{
    const std::string in = order.DOK_WAL ? "_WAL" : "";
    std::vector<VatLine> lines;
    for (auto [code, net, gross] : database().select<std::string, decimal, decimal>("select VAT, NETTO" + in + ", BRUTTO" + in + " from ("
                                                                                    + orders::valueByRate(order.ID_ZAMOWIENIA) + ")"))
        lines.push_back({code, net, toPlaces(gross - net, 2)});
    std::ranges::stable_sort(lines, std::greater(), [](const VatLine& line) { return POBIERZSTAWKEVAT(line.code); });
    return lines;
}

Paper headOf(const ZamowienieV& order)
{
    constexpr byte cancelled = 2;
    const bool sale = fromCustomer(order);
    Paper paper{sale ? "Zamówienie od odbiorcy" : "Zamówienie do dostawcy", order.NUMER};
    paper.notice = order.FLAGA_STANU == 1 || order.FLAGA_STANU == 2 ? unapproved
                   : order.TRYBREJESTRACJI == cancelled             ? "ZAMÓWIENIE ANULOWANE"
                                                                    : "";
    paper.barcode = order.KOD_KRESKOWY;
    paper.facts = {{"Data", dateText(order.DATA)},
                   {"Termin realizacji", dateText(order.DATA_REALIZACJI)},
                   {"Magazyn", order.MAGAZYN},
                   {sale ? "Nr zamówienia klienta" : "Nr zamówienia dostawcy", order.NR_ZAMOWIENIA_KLIENTA}};
    const Address company = companyAddress(order.ID_FIRMY), other = contractorAddress(order.ID_KONTRAHENTA);
    paper.parties = {(sale ? other : company).as("Zamawiający"), (sale ? company : other).as("Dostawca")};
    if (const Address place = deliveryAddress(order.ID_ZAMOWIENIA, "ID_ZAMOWIENIA"); !place.lines().empty())
        paper.parties.push_back(place.as("Miejsce dostawy"));
    paper.signatures = {{sale ? "Przyjął" : "Wystawił", issuerOf(order.ID_PRACOWNIKA, order.ID_UZYTKOWNIKA)},
                        {sale ? "Zamówił" : "Potwierdził", order.OSOBA_ZAMAWIAJACA}};
    return paper;
}

void addValue(Paper& paper, const ZamowienieV& order)
{
    const text currency = order.DOK_WAL ? order.SYM_WAL : GLO::WAL_BAZOWA;
    const auto vat = vatOf(order);
    addVat(paper, vat);
    addTotal(paper, "Razem brutto", grossOf(vat), currency);
    if (order.ZALICZKA != 0) paper.notes.push_back({"Zaliczki", joined({amountText(order.ZALICZKA), currency}, " ")});
    if (order.DOK_WAL)
        paper.notes.push_back({"Kurs", joined({priceText(order.PRZELICZNIK_WAL), dateText(order.DATA_KURS_WAL)}, " z dnia ")});
}

}

ZamowienieV orderDocument(ref id)
{
    const auto found = database().records<ZamowienieV>("select * from ZAMOWIENIE_V where ID_ZAMOWIENIA={}", id);
    if (found.empty()) throw Refusal("Nie znaleziono zamówienia!");
    ZamowienieV order = found[0];
    const auto type = database().value<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}",
                                            order.ID_FIRMY, fromCustomer(order) ? "ZO" : "ZD");
    if (order.ID_UZYTKOWNIKA != GLO::ID_UZYTKOWNIKA && (!may("OZam", 0, type) || mayOnlyOwn("OZam", 0, type)))
        throw Refusal(withMissingRight("Brak uprawnień na oglądanie zamówienia " + order.NUMER + "!", "OZam"));
    takeSaved("ZAMOWIENIE", id, order);
    return order;
}

Items itemsOf(const ZamowienieV& order)
{
    Items items{order.OBLICZANIE_WG_CEN == "Brutto"};
    const auto onBasis = [&](decimal net, decimal gross) { return items.gross ? gross : net; };
    for (const auto& p : database().records<PozycjaZamowieniaV>(
             "select * from POZYCJA_ZAMOWIENIA_V where ID_ZAMOWIENIA={} order by ID_POZYCJI_ZAMOWIENIA", order.ID_ZAMOWIENIA))
        items.present.push_back(
            {.article = p.ID_ARTYKULU,
             .name = joined({p.NAZWA, p.NAZWA2}, " "),
             .index = p.INDEKS_KATALOGOWY,
             .details = p.OPIS,
             .unit = p.JEDNOSTKA,
             .vatCode = p.VAT,
             .packaging = p.RODZAJ_ARTYKULU == "O",
             .service = p.RODZAJ_ARTYKULU == "U",
             .factor = p.PRZELICZNIK,
             .quantity = toPlaces(p.ZAMOWIONO, 4),
             .price = order.DOK_WAL ? onBasis(p.CENA_NETTO_WAL, p.CENA_BRUTTO_WAL) : onBasis(p.CENA_NETTO, p.CENA_BRUTTO),
             .discount = p.NARZUT,
             .value = order.DOK_WAL ? onBasis(p.WARTOSC_NETTO_WAL, p.WARTOSC_BRUTTO_WAL) : onBasis(p.WARTOSC_NETTO, p.WARTOSC_BRUTTO)});
    return items;
}

Paper orderPaper(ref id)
{
    const ZamowienieV order = orderDocument(id);
    const bool prices = may(fromCustomer(order) ? "ArtykCenSprz" : "ArtykCenOZ", order.ID_MAGAZYNU);
    Paper paper = headOf(order);
    addItems(paper, itemsOf(order), {.prices = prices});
    if (prices) addValue(paper, order);
    const std::string term = order.DNI_PLATNOSCI > 0 ? std::to_string(order.DNI_PLATNOSCI) + " dni" : "";
    paper.notes.push_back({"Płatność", joined({order.FORMA_PLATNOSCI, term}, ", ")});
    if (fromCustomer(order))
        for (auto [bank, check, number] : database().select<std::string, std::string, std::string>(
                 "select b.NAZWA, a.LK, a.NUMER_RACHUNKU from RACHUNEK_FIRMY a left join BANKI b on b.ID_BANKU=a.ID_BANKU"
                 " where a.ID_RACHUNKU={}",
                 order.ID_RACHUNKU))
            paper.notes.push_back({"Rachunek", joined({bank, accountText(check, number)}, ", ")});
    paper.notes.push_back({"Uwagi", order.UWAGI});
    return paper;
}
