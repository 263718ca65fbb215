#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/openedits.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/values/positionvalue.hpp"
#include <algorithm>
#include <map>

namespace {
using Position = PozycjaDokumentuMagazynowegoV;

template <class G> G firstOf(text sql, ref id)
{
    auto found = database().records<G>(sql, id);
    return found.empty() ? G() : found[0];
}

struct Pricing {
    bool gross, currency;
    text direction;  // of the positions that count positive
    bool packagingOnly = false;
    bool correction = false;  // an invoice may be for the positions of a corrected issue
    bool ofFarmer = false;    // his goods have a class
};

std::string detailsOf(const Position& position)
{
    const std::string series = position.NR_SERII.blank() ? "" : "seria " + position.NR_SERII;
    const std::string expiry = position.DATA_WAZNOSCI ? "ważne do " + dateText(position.DATA_WAZNOSCI) : "";
    return joined({position.OPIS, series, expiry}, ", ");
}

Item itemOf(const Position& position, const Pricing& pricing)
{
    const decimal factor = position.PRZELICZNIK != 0 ? decimal(position.PRZELICZNIK) : 1;
    Item item{position.ID_ARTYKULU,
              joined({position.NAZWA, position.NAZWA2}, " "),
              position.INDEKS_KATALOGOWY,
              detailsOf(position),
              position.JEDNOSTKA,
              position.KOD_VAT,
              position.RODZAJ_ARTYKULU == "O",
              position.RODZAJ_ARTYKULU == "U",
              factor};
    if (pricing.ofFarmer) item.details = joined({position.NR_PACZKI, item.details}, ", ");
    item.issued = position.OPAKOWANIA_WYDANO / factor;
    item.received = position.OPAKOWANIA_PRZYJETO / factor;
    if (pricing.currency) item.price = pricing.gross ? position.CENA_BRUTTO_WAL : position.CENA_NETTO_WAL;
    else item.price = pricing.gross ? position.CENA_BRUTTO : position.CENA_NETTO;
    const PositionValue worth(position, item.price);
    const int sign = position.RODZAJ_POZYCJI == pricing.direction ? 1 : -1;
    item.discount = worth.discount;
    item.quantity = pricing.packagingOnly ? item.issued - item.received : sign * worth.quantity;
    item.value = pricing.packagingOnly ? toPlaces(worth.price * item.quantity, 2) : sign * worth.value;
    return item;
}

Items itemsWhere(const std::string& condition, const Pricing& pricing)
{
    constexpr text select = "select * from POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V where ";
    Items items{pricing.gross};
    for (const auto& position : database().records<Position>(std::string(select) + condition + " order by ID_POZ_DOK_MAG")) {
        const Item item = itemOf(position, pricing);
        const bool corrects = pricing.correction && position.ID_POZ_KORYGOWANEJ;
        if (corrects)
            items.corrected.push_back(
                itemOf(firstOf<Position>(std::string(select) + "ID_POZ_DOK_MAG={}", position.ID_POZ_KORYGOWANEJ), pricing));
        if (corrects || item.quantity != 0 || item.issued != 0) items.present.push_back(item);
    }
    return items;
}
}

std::string Address::name() const { return CLIP(NAZWA_PELNA).empty() ? NAZWA : NAZWA_PELNA; }

std::string Address::lines() const
{
    return joined({ULICA_LOKAL, joined({KOD_POCZTOWY, MIEJSCOWOSC}, " "), same(SYM_KRAJU, "PL") ? "" : SYM_KRAJU}, "\n");
}

Paper::Party Address::as(text role) const
{
    return {std::string(role), name(), joined({lines(), CLIP(NIP).empty() ? "" : "NIP " + NIP}, "\n")};
}

Address companyAddress(ref company) { return firstOf<Address>("select * from FIRMA where ID_FIRMY={}", company); }
Address companyAddress(ref company, date day)
{
    const auto then =
        database().records<Address>("select * from DAWNA_FIRMA where ID_FIRMY={} and DATA_DO>={} order by DATA_DO limit 1", company, day);
    return then.empty() ? companyAddress(company) : then[0];
}

Address contractorAddress(ref contractor) { return firstOf<Address>("select * from KONTRAHENT where ID_KONTRAHENTA={}", contractor); }

namespace {
Address formerly(const std::vector<Address>& found, const Address& present)
{
    if (found.empty()) return present;
    Address past = found[0];
    past.NAZWA = present.NAZWA;
    if (CLIP(past.NAZWA_PELNA).empty()) past.NAZWA_PELNA = present.NAZWA_PELNA;
    if (CLIP(past.NIP).empty()) past.NIP = present.NIP;
    return past;
}
}

Address contractorAddress(ref contractor, date day)
{
    const Address present = contractorAddress(contractor);
    if (day >= TODAY()) return present;
    return formerly(
        database().records<Address>(
            "select * from ADRESY_KONTRAHENTA where ID_KONTRAHENTA={} and DATA_OD<={} order by DATA_OD desc limit 1", contractor, day),
        present);
}

Address contractorAddress(ref contractor, const DokumentHandlowy& invoice)
{
    return formerly(database().records<Address>("select * from DAWNY_NABYWCA where ID_DOKUMENTU_HANDLOWEGO={} and ID_KONTRAHENTA={}",
                                                invoice.ID_DOKUMENTU_HANDLOWEGO, contractor),
                    contractorAddress(contractor, invoice.DATA_WYSTAWIENIA));
}

Address deliveryAddress(ref document, text keyColumn)
{
    const text owner = keyColumn == "ID_ZAMOWIENIA" ? "ZAMOWIENIE" : "DOKUMENT_MAGAZYNOWY";
    return firstOf<Address>("select k.NAZWA, p.FIRMA NAZWA_PELNA, p.ULICA_LOKAL, p.KOD_POCZTOWY, p.MIEJSCOWOSC, p.SYM_KRAJU from "
                                + std::string(isOpenElsewhere(owner, document) ? "T_DOSTAWA" : "DOSTAWA")
                                + " a join MIEJSCE_DOSTAWY p on p.ID_MIEJSCA_DOSTAWY=a.ID_MIEJSCA_DOSTAWY"
                                  " left join KONTRAHENT k on k.ID_KONTRAHENTA=p.ID_KONTRAHENTA where a."
                                + std::string(keyColumn) + "={}",
                            document);
}

DokumentMagazynowyV warehouseDocument(ref id)
{
    auto document = firstOf<DokumentMagazynowyV>("select * from DOKUMENT_MAGAZYNOWY_V where ID_DOK_MAGAZYNOWEGO={}", id);
    if (!document.ID_DOK_MAGAZYNOWEGO) throw Refusal("Nie znaleziono dokumentu magazynowego!");
    if (!maySee(document)) throw Refusal(withMissingRight("Brak uprawnień na oglądanie dokumentu " + document.NUMER + "!", "ODokMag"));
    takeSaved("DOKUMENT_MAGAZYNOWY", id, document);
    return document;
}

DokumentHandlowyV commercialDocument(ref id)
{
    auto document = firstOf<DokumentHandlowyV>("select * from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO={}", id);
    if (!document.ID_DOKUMENTU_HANDLOWEGO) throw Refusal("Nie znaleziono dokumentu handlowego!");
    const bool own = document.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA;
    if (!own && (!may("ODokHandl") || mayOnlyOwn("ODokHandl")))
        throw Refusal(withMissingRight("Brak uprawnień na oglądanie dokumentu " + document.NUMER + "!", "ODokHandl"));
    takeSaved("DOKUMENT_HANDLOWY", id, document);
    return document;
}

Items itemsOf(const DokumentMagazynowy& document)
{
    return itemsWhere(sqlText("ID_DOK_MAGAZYNOWEGO={}", document.ID_DOK_MAGAZYNOWEGO), {.gross = document.BRUTTO_NETTO == "Brutto",
                                                                                        .currency = false,
                                                                                        .direction = document.ROZCHOD == 1 ? "R" : "P",
                                                                                        .packagingOnly = document.RODZAJ_DOKUMENTU == "RO",
                                                                                        .correction = document.DOK_KOREKTY == 1});
}

Items itemsOf(const DokumentHandlowy& document)
{
    const bool sale = document.TYP_DOKUMENTU == "s", currency = document.DOK_WAL == 1;
    return itemsWhere(sqlText("ID_DOK_HANDLOWEGO={}", document.ID_DOKUMENTU_HANDLOWEGO),
                      {.gross = document.OBLICZANIE_WG_CEN == "Brutto",
                       .currency = currency,
                       .direction = sale ? "R" : "P",
                       .correction = document.DOK_KOREKTY == 1,
                       .ofFarmer = database().value<bool>("select SYGNATURA like 'FR%' from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}",
                                                          document.ID_TYPU)});
}

decimal shelfPrice(ref article, ref warehouse, decimal factor)
{
    if (!maySeeSalePrices(warehouse)) return 0;
    Server& db = database();
    const auto offer = prices::bestOffer(db, {.article = article, .day = TODAY()});
    return offer ? money(offer->price.gross * factor * prices::workingDayRateBefore(db, offer->currency, TODAY()).rate) : 0;
}

static void putHighestRateFirst(std::vector<VatLine>& lines)
{
    std::ranges::stable_sort(lines, std::greater(), [](const VatLine& line) { return POBIERZSTAWKEVAT(line.code); });
}

// Of a correction: after less before, each rounded by itself.
std::vector<VatLine> vatOf(const Items& items)
{
    std::map<std::string, Amount> sums;
    for (auto [side, sign] : {std::pair{&items.present, 1}, {&items.corrected, -1}}) {
        std::map<std::string, decimal> values;
        for (const Item& item : *side) values[item.vatCode] = toPlaces(values[item.vatCode] + item.value, 2);
        for (const auto& [code, value] : values) sums[code] += (items.gross ? fromGross : fromNet)(value, POBIERZSTAWKEVAT(code)) * sign;
    }
    std::vector<VatLine> lines;
    for (const auto& [code, sum] : sums) lines.push_back({code, sum.net, sum.vat()});
    putHighestRateFirst(lines);
    return lines;
}

std::vector<VatLine> vatOf(const DokumentHandlowy& document, const Items& items)
{
    const std::string columns = document.DOK_WAL == 1 ? "total(NETTO_WAL), total(VAT_WAL)" : "total(NETTO), total(VAT)";
    const std::string source =
        isOpenElsewhere("DOKUMENT_HANDLOWY", document.ID_DOKUMENTU_HANDLOWEGO) ? "VAT_PRZED_ZMIANA" : "INTER_DOKH_VAT";
    std::vector<VatLine> lines;
    for (auto [code, net, vat] : database().select<std::string, decimal, decimal>(
             "select KOD_VAT, " + columns + " from " + source + " where ID_DOKUMENTU_HANDLOWEGO={} group by KOD_VAT order by KOD_VAT",
             document.ID_DOKUMENTU_HANDLOWEGO))
        lines.push_back({code, net, vat});
    putHighestRateFirst(lines);
    return lines.empty() ? vatOf(items) : lines;
}

decimal netOf(const std::vector<VatLine>& lines)
{
    decimal net = 0;
    for (const VatLine& line : lines) net += line.net;
    return toPlaces(net, 2);
}

decimal grossOf(const std::vector<VatLine>& lines)
{
    decimal gross = 0;
    for (const VatLine& line : lines) gross += line.net + line.vat;
    return toPlaces(gross, 2);
}

std::string vatText(text code) { return CLIP(code) + (!code.empty() && std::isdigit(static_cast<unsigned char>(code[0])) ? "%" : ""); }
