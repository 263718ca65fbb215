#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/view.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/remainders.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/definicja_produktu_v.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/program_lojal_v.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <fmt/format.h>

namespace {
using enum Paper::Column::Fit;
constexpr std::size_t longestList = 10'000;
constexpr auto partialTotal = "Suma nie obejmuje dokumentów, których cen użytkownik nie może oglądać.";

template <class G> std::vector<G> listed(Buffer<G>& buffer, text columns)
{
    VIEWMANAGER view(buffer);
    view.setFilter(sqlText("A.ID_FIRMY={}", GLO::ID_FIRMY), "company");
    view.setFilter(PARAMETRYRPORTUG.WARUNEK, "list");
    view.setSqlFilter(PARAMETRYRPORTUG.FILTR);
    if constexpr (requires { buffer.FLAGA_STANU, buffer.KONTRAHENT; })
        view.setFilter("A.FLAGA_STANU<>EditState::added", "approved");  // a suspended receipt is no sale yet
    view.SetOrder(PARAMETRYRPORTUG.KOLEJNOSC);
    auto rows = database().records<G>(fmt::format("{} order by {} limit {}", view.selectOf(columns), view.orderSql(), longestList + 1));
    if (rows.size() > longestList)
        throw Refusal(
            fmt::format("Zestawienie może mieć najwyżej {} wierszy!|Proszę zawęzić filtr lub zakres dat.", quantityText(longestList)));
    return rows;
}

Paper listPaper(text title)
{
    return {.title = std::string(title), .facts = {{"Firma", companyAddress(GLO::ID_FIRMY).NAZWA}, {"Data wydruku", dateText(TODAY())}}};
}

// Of a value that its reader may not know, and of a sum without any that he may, no 0 either.
std::string knownAmount(bool known, decimal value) { return known ? amountText(value) : "–"; }

void requireContractors()
{
    if (!may("OKontr")) throw Refusal(withMissingRight("Brak uprawnień na oglądanie kontrahentów!", "OKontr"));
}
}

// Goods that come, that leave, and those that only change their place or are counted are never added up.
Paper warehouseListPaper()
{
    constexpr text received = "Przychody", issued = "Rozchody", arrived = "Przesunięcia przyjęte", sent = "Przesunięcia wydane",
                   packaging = "Rozliczenia opakowań", counted = "Remanenty i bilanse otwarcia";
    const auto groupOf = [=](const auto& document) {
        const text kind = document.RODZAJ_DOKUMENTU;
        if (kind == "MP" || kind == "MW") return kind == "MP" ? arrived : sent;
        if (kind == "RO") return packaging;
        if (kind == "REM" || kind == "BO" || kind == "RT" || kind == "BT") return counted;
        return document.ROZCHOD ? issued : received;
    };
    constexpr text columns =
        "NUMER, DATA, KONTRAHENT, WARTOSC_NETTO, WARTOSC_BRUTTO, ID_MAGAZYNU, PRZYCHOD, ROZCHOD, RODZAJ_DOKUMENTU, WYCENA";
    const auto documents = listed(DOKMAG, columns);
    Paper paper = listPaper("Zestawienie dokumentów magazynowych");
    bool hidden = false;
    for (text group : {received, issued, arrived, sent, packaging, counted}) {
        Paper::Table table{std::string(group),
                           {{"Lp.", Figure}, {"Numer"}, {"Data"}, {"Kontrahent", Words}, {"Netto", Figure}, {"Brutto", Figure}}};
        decimal net = 0, gross = 0;
        bool summed = false;
        for (const auto& document : documents) {
            if (groupOf(document) != group) continue;
            const bool prices = maySeePrices(document);
            table.lines.push_back({std::to_string(table.lines.size() + 1), document.NUMER, dateText(document.DATA), document.KONTRAHENT,
                                   knownAmount(prices, document.WARTOSC_NETTO), knownAmount(prices, document.WARTOSC_BRUTTO)});
            (prices ? summed : hidden) = true;
            if (!prices) continue;
            net += document.WARTOSC_NETTO;
            gross += document.WARTOSC_BRUTTO;
        }
        table.total = {"", "Razem", "", "", knownAmount(summed, net), knownAmount(summed, gross)};
        if (!table.lines.empty()) paper.tables.push_back(table);
    }
    if (hidden) paper.notes = {{"Uwaga", partialTotal}};
    return paper;
}

Paper variantPaper(ref variant)
{
    const auto found = database().select<std::string, std::string, std::string, std::string, decimal, std::string>(
        "select a.NAZWA, a.INDEKS_KATALOGOWY, w.NAZWA, w.OPIS, w.ILOSC_PROD / coalesce(nullif(w.PRZELICZNIK_PROD, 0), 1.0), w.JEDNOSTKA_PROD"
        " from PRODUKT_WARIANT w join ARTYKUL a on a.ID_ARTYKULU = w.ID_ARTYKULU where w.ID_WARIANTU = {}",
        variant);
    if (found.empty()) throw Refusal("Nie znaleziono wariantu produktu!");
    const auto& [product, index, name, description, quantity, unit] = found[0];
    Paper::Table table{"Składniki",
                       {{"Lp.", Figure}, {"Nazwa", Words}, {"Indeks"}, {"Magazyn", Words}, {"Ilość", Figure}, {"j.m."}, {"Opis", Words}}};
    for (const auto& row :
         database().records<DefinicjaProduktuV>("select * from DEFINICJA_PRODUKTU_V where ID_WARIANTU={} order by KOLEJNOSC", variant))
        table.lines.push_back({std::to_string(table.lines.size() + 1), row.NAZWA, row.INDEKS_KATALOGOWY, row.MAGAZYN,
                               quantityText(row.PRZELICZNIK > 0 ? row.ILOSC / row.PRZELICZNIK : +row.ILOSC), row.JEDNOSTKA, row.OPIS});
    Paper paper = listPaper("Definicja produktu");
    paper.number = product;
    paper.facts.insert(paper.facts.end(),
                       {{"Indeks katalogowy", index}, {"Wariant", name}, {"Ilość", quantityText(quantity) + " " + unit}});
    paper.tables = {table};
    paper.notes = {{"Opis", description}};
    return paper;
}

// Sales and purchases are never added up.
Paper commercialListPaper()
{
    if (!may("ODokHandl")) throw Refusal(withMissingRight("Brak uprawnień na oglądanie dokumentów handlowych!", "ODokHandl"));
    auto documents = listed(DOKH, "NUMER, DATA_WYSTAWIENIA, KONTRAHENT, TYP_DOKUMENTU, ID_MAGAZYNU, WARTOSC_NETTO, WARTOSC_BRUTTO,"
                                  " POZOSTALO, DOK_WAL, POZOSTALO_WAL");
    for (auto& one : documents) presentRemainder(one);
    Paper paper = listPaper("Zestawienie dokumentów handlowych");
    paper.landscape = true;
    bool hidden = false;
    for (auto [side, caption] : {std::pair("s", "Sprzedaż"), std::pair("z", "Zakup")}) {
        Paper::Table table{caption,
                           {{"Lp.", Figure},
                            {"Numer"},
                            {"Data"},
                            {"Kontrahent", Words},
                            {"Netto", Figure},
                            {"VAT", Figure},
                            {"Brutto", Figure},
                            {"Pozostało", Figure}}};
        decimal net = 0, gross = 0, unpaid = 0;
        bool summed = false;
        for (const auto& one : documents) {
            if (one.TYP_DOKUMENTU != side) continue;
            if (!maySeePrices(one)) {
                table.lines.push_back({std::to_string(table.lines.size() + 1), one.NUMER, dateText(one.DATA_WYSTAWIENIA), one.KONTRAHENT,
                                       "–", "–", "–", "–"});
                hidden = true;
                continue;
            }
            summed = true;
            table.lines.push_back({std::to_string(table.lines.size() + 1), one.NUMER, dateText(one.DATA_WYSTAWIENIA), one.KONTRAHENT,
                                   amountText(one.WARTOSC_NETTO), amountText(one.WARTOSC_BRUTTO - one.WARTOSC_NETTO),
                                   amountText(one.WARTOSC_BRUTTO), amountText(one.POZOSTALO)});
            net += one.WARTOSC_NETTO;
            gross += one.WARTOSC_BRUTTO;
            unpaid += one.POZOSTALO;
        }
        table.total = {"",
                       "Razem",
                       "",
                       "",
                       knownAmount(summed, net),
                       knownAmount(summed, gross - net),
                       knownAmount(summed, gross),
                       knownAmount(summed, unpaid)};
        if (!table.lines.empty()) paper.tables.push_back(table);
    }
    if (hidden) paper.notes = {{"Uwaga", partialTotal}};
    return paper;
}

Paper orderListPaper()
{
    if (!may("OZam")) throw Refusal(withMissingRight("Brak uprawnień na oglądanie zamówień!", "OZam"));
    const auto all = listed(ZAMV, "NUMER, STAN_ZAM, DATA, DATA_REALIZACJI, KONTRAHENT, TYPNUM, ID_MAGAZYNU, WARTOSC_NETTO, WARTOSC_BRUTTO");
    Paper paper = listPaper("Zestawienie zamówień");
    bool hidden = false;
    for (auto [side, caption] : {std::pair(1, "Od odbiorców"), std::pair(2, "Do dostawców")}) {
        Paper::Table table{
            caption,
            {{"Lp.", Figure}, {"Numer"}, {"Stan"}, {"Data"}, {"Termin"}, {"Kontrahent", Words}, {"Netto", Figure}, {"Brutto", Figure}}};
        decimal net = 0, gross = 0;
        bool summed = false;
        for (const auto& order : all) {
            if (order.TYPNUM != side) continue;
            const bool seen = maySeePrices(order);
            (seen ? summed : hidden) = true;
            table.lines.push_back({std::to_string(table.lines.size() + 1), order.NUMER, order.STAN_ZAM, dateText(order.DATA),
                                   dateText(order.DATA_REALIZACJI), order.KONTRAHENT, knownAmount(seen, order.WARTOSC_NETTO),
                                   knownAmount(seen, order.WARTOSC_BRUTTO)});
            if (!seen) continue;
            net += order.WARTOSC_NETTO;
            gross += order.WARTOSC_BRUTTO;
        }
        table.total = {"", "Razem", "", "", "", "", knownAmount(summed, net), knownAmount(summed, gross)};
        if (!table.lines.empty()) paper.tables.push_back(table);
    }
    if (hidden) paper.notes = {{"Uwaga", partialTotal}};
    return paper;
}

Paper contractorListPaper()
{
    requireContractors();
    Paper::Table table{
        "", {{"Lp.", Figure}, {"Nazwa", Words}, {"NIP"}, {"Ulica", Words}, {"Miejscowość", Words}, {"Telefon"}, {"E-mail", Words}}};
    for (const auto& row : listed(KON, "NAZWA, NIP, ULICA_LOKAL, KOD_POCZTOWY, MIEJSCOWOSC, TELEFON_FIRMOWY, ADRES_EMAIL"))
        table.lines.push_back({std::to_string(table.lines.size() + 1), row.NAZWA, row.NIP, row.ULICA_LOKAL,
                               joined({row.KOD_POCZTOWY, row.MIEJSCOWOSC}, " "), row.TELEFON_FIRMOWY, row.ADRES_EMAIL});
    Paper paper = listPaper("Lista kontrahentów");
    paper.tables = {table};
    paper.landscape = true;
    return paper;
}

Paper loyaltyListPaper()
{
    Paper::Table table{"",
                       {{"Lp.", Figure}, {"Nr dokumentu"}, {"Data"}, {"Rodzaj"}, {"Opis", Words}, {"Punkty", Figure}, {"Wartość", Figure}}};
    Paper paper = listPaper("Program lojalnościowy");
    std::int64_t points = 0;
    decimal value = 0;
    for (const auto& entry : listed(PRGLV, "KONTRAHENT, NR_DOK, DATA_DOK, RODZAJ, OPIS, ILOSC_PKT, WARTOSC")) {
        table.lines.push_back({std::to_string(table.lines.size() + 1), entry.NR_DOK, dateText(entry.DATA_DOK),
                               entry.RODZAJ == "A" ? "automatyczny" : "ręczny", entry.OPIS, std::to_string(entry.ILOSC_PKT),
                               amountText(entry.WARTOSC)});
        paper.number = entry.KONTRAHENT;
        points += entry.ILOSC_PKT;
        value += entry.WARTOSC;
    }
    table.total = {"", "Razem", "", "", "", std::to_string(points), amountText(value)};
    paper.tables = {table};
    return paper;
}

Paper contractorPaper(ref id)
{
    requireContractors();
    const auto found = database().records<Kontrahent>("select * from KONTRAHENT where ID_KONTRAHENTA={}", id);
    if (found.empty()) throw Refusal("Nie znaleziono kontrahenta!");
    const Kontrahent& contractor = found[0];
    Paper paper = listPaper("Karta kontrahenta");
    paper.number = contractor.NAZWA;
    paper.barcode = contractor.KOD_KRESKOWY;
    paper.parties = {contractorAddress(id).as("Siedziba")};
    const std::string letters =
        joined({contractor.ULICA_LOKAL_KOR, joined({contractor.KOD_POCZTOWY_KOR, contractor.MIEJSCOWOSC_KOR}, " ")}, "\n");
    if (!letters.empty()) paper.parties.push_back({"Adres do korespondencji", contractor.NAZWA, letters});

    Paper::Table contacts{"Osoby kontaktowe", {{"Osoba", Words}, {"Stanowisko", Words}, {"Telefon"}, {"E-mail", Words}}};
    for (const auto& row : database().records<Kontakt>("select * from KONTAKT where ID_KONTRAHENTA={} order by NAZWISKO", id))
        contacts.lines.push_back({joined({row.IMIE, row.NAZWISKO}, " "), row.STANOWISKO, joined({row.TEL, row.TEL_KOM}, "\n"), row.E_MAIL});
    if (!contacts.lines.empty()) paper.tables = {contacts};
    paper.notes = {{"REGON", contractor.REGON},
                   {"Telefon", contractor.TELEFON_FIRMOWY},
                   {"E-mail", contractor.ADRES_EMAIL},
                   {"Strona WWW", contractor.ADRES_WWW},
                   {"Forma płatności", contractor.FORMA_PLATNOSCI},
                   {"Termin należności", fmt::format("{} dni", contractor.TERMIN_NALEZNOSCI)},
                   {"Rabat", contractor.DOMYSLNY_RABAT != 0 ? quantityText(-contractor.DOMYSLNY_RABAT) + "%" : ""},
                   {"Limit kupiecki", contractor.LIMIT_KUPIECKI != 0 ? amountText(contractor.LIMIT_KUPIECKI) : ""},
                   {"Uwagi", contractor.UWAGI}};
    return paper;
}
