#include "platform/common/printouts/paperparts.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/rem_artykul_v.hpp"
#include <algorithm>

namespace {
using enum Paper::Column::Fit;

Paper::Table itemTable(text caption, const std::vector<Item>& items, bool gross, const Shown& shown)
{
    const bool discounts = shown.prices && std::ranges::any_of(items, [](const Item& item) { return item.discount != 0; });
    const std::string side = !shown.vat ? "" : gross ? "\nbrutto" : "\nnetto";
    Paper::Table table{std::string(caption)};
    table.lines.resize(items.size());
    const auto column = [&](const Paper::Column& described, auto cell) {
        table.columns.push_back(described);
        for (std::size_t i = 0; i < items.size(); ++i) table.lines[i].push_back(cell(items[i]));
    };
    column({"Lp.", Figure}, [&](const Item& item) { return std::to_string(item.ordinal ? item.ordinal : &item - items.data() + 1); });
    column({"Nazwa", Words}, [](const Item& item) { return joined({item.name, item.details}, "\n"); });
    column({"Indeks"}, [](const Item& item) { return item.index; });
    if (shown.returns) {
        column({"Wydano", Figure}, [](const Item& item) { return quantityText(item.issued); });
        column({"Przyjęto", Figure}, [](const Item& item) { return quantityText(item.received); });
    }
    column({shown.returns ? "Saldo" : "Ilość", Figure}, [](const Item& item) { return quantityText(item.quantity); });
    column({"J.m."}, [](const Item& item) { return item.unit; });
    if (!shown.prices) return table;
    column({"Cena" + side, Figure}, [](const Item& item) { return priceText(item.price); });
    if (discounts) column({"Rabat", Figure}, [](const Item& item) { return item.discount ? quantityText(-item.discount) + "%" : ""; });
    if (shown.vat) column({"VAT", Figure}, [](const Item& item) { return vatText(item.vatCode); });
    column({"Wartość" + side, Figure}, [](const Item& item) { return amountText(item.value); });
    return table;
}

// The positions that a correction changes, under their numbers on the corrected document.
Items changedOf(const Items& items)
{
    const auto terms = [](const Item& i) { return std::tie(i.quantity, i.price, i.discount, i.vatCode); };
    Items changed{items.gross};
    for (std::size_t i = 0; i < items.corrected.size(); ++i) {
        if (terms(items.corrected[i]) == terms(items.present[i])) continue;
        changed.corrected.emplace_back(items.corrected[i]).ordinal = changed.present.emplace_back(items.present[i]).ordinal = int(i) + 1;
    }
    return changed;
}

}

void addItems(Paper& paper, const Items& items, const Shown& shown)
{
    if (!items.corrected.empty()) {
        const Items changed = changedOf(items);
        if (changed.present.empty()) return;
        paper.tables.push_back(itemTable("Przed korektą", changed.corrected, items.gross, shown));
        paper.tables.push_back(itemTable("Po korekcie", changed.present, items.gross, shown));
        return;
    }
    std::vector<Item> goods, packaging;
    for (const Item& item : items.present) (item.packaging ? packaging : goods).push_back(item);
    if (!goods.empty() || packaging.empty()) paper.tables.push_back(itemTable("", goods, items.gross, shown));
    if (!packaging.empty()) paper.tables.push_back(itemTable("Opakowania", packaging, items.gross, shown));
}

void addVat(Paper& paper, const std::vector<VatLine>& lines, text caption)
{
    Paper::Table table{std::string(caption), {{"Stawka VAT"}, {"Netto", Figure}, {"VAT", Figure}, {"Brutto", Figure}}};
    const auto cells = [](const VatLine& line) {
        return Paper::Line{vatText(line.code), amountText(line.net), amountText(line.vat), amountText(line.net + line.vat)};
    };
    VatLine all{"Razem"};
    for (const VatLine& line : lines) {
        table.lines.push_back(cells(line));
        all.net += line.net;
        all.vat += line.vat;
    }
    table.total = cells(all);
    paper.tables.push_back(table);
}

void addTotal(Paper& paper, text name, decimal amount, text currency)
{
    paper.total = {std::string(name), joined({amountText(amount), currency}, " ")};
    paper.notes.push_back({"Słownie", inWords(amount, currency)});
}

std::string issuerOf(ref employee, ref user)
{
    for (auto [first, last] :
         database().select<std::string, std::string>("select IMIE_1, NAZWISKO from PRACOWNIK where ID_PRACOWNIKA={}", employee))
        return joined({first, last}, " ");
    return database().value<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", user);
}

namespace {
bool isStockTaking(const DokumentMagazynowy& document)
{
    return std::ranges::count(std::array{"REM", "RT", "BO", "BT"}, CLIP(document.RODZAJ_DOKUMENTU)) > 0;
}

void addCounted(Paper& paper, const DokumentMagazynowy& document, bool prices)
{
    Paper::Table table{
        "", {{"Lp.", Figure}, {"Nazwa", Words}, {"Indeks"}, {"J.m."}, {"Stan przed", Figure}, {"Policzono", Figure}, {"Różnica", Figure}}};
    const bool before = maySeeStockBefore(document);
    if (prices) table.columns.insert(table.columns.end(), {{"Cena\nnetto", Figure}, {"Wartość\nnetto", Figure}});
    decimal total = 0;
    for (const auto& row : database().records<RemArtykulV>("select * from REM_ARTYKUL_V where ID_DOK_MAGAZYNOWEGO={} order by NAZWA",
                                                           document.ID_DOK_MAGAZYNOWEGO)) {
        const decimal factor = row.PRZELICZNIK != 0 ? decimal(row.PRZELICZNIK) : 1;
        const decimal value = toPlaces(row.ILOSC / factor * row.CENA_NETTO, 2);
        Paper::Line line{std::to_string(table.lines.size() + 1),
                         row.NAZWA,
                         row.INDEKS_KATALOGOWY,
                         row.JEDNOSTKA,
                         before ? quantityText(row.STAN / factor) : "",
                         quantityText(row.ILOSC / factor),
                         before ? quantityText((row.ILOSC - row.STAN) / factor) : ""};
        if (prices) line.insert(line.end(), {priceText(row.CENA_NETTO), amountText(value)});
        table.lines.push_back(line);
        total += value;
    }
    paper.tables.push_back(table);
    if (prices) addTotal(paper, "Wartość netto", total);
}

std::vector<Paper::Party> partiesOf(const DokumentMagazynowyV& document)
{
    const bool issue = document.ROZCHOD == 1;
    const Address company = companyAddress(document.ID_FIRMY, document.DATA);
    if (document.RODZAJ_DOKUMENTU == "MW" || document.RODZAJ_DOKUMENTU == "MP") {
        const auto other = database().value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", document.ID_MAGAZYNU_DOCELOWEGO);
        return {company.as("Firma"), {"Z magazynu", issue ? document.MAGAZYN : other}, {"Do magazynu", issue ? other : document.MAGAZYN}};
    }
    const ref contractor = document.ID_KONTRAHENTA ? document.ID_KONTRAHENTA : document.ID_KONTRAHENTA2;
    if (!contractor) return {company.as("Firma")};
    const Address other = contractorAddress(contractor, document.DATA), place = deliveryAddress(document.ID_DOK_MAGAZYNOWEGO);
    std::vector parties{(issue ? company : other).as("Dostawca"), (issue ? other : company).as("Odbiorca")};
    if (!place.lines().empty()) parties.push_back(place.as("Miejsce dostawy"));
    return parties;
}

Paper headOf(const DokumentMagazynowyV& document)
{
    Paper paper{database().value<std::string>("select NAZWA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU={}", document.ID_TYPU),
                document.NUMER};
    if (document.FLAGA_STANU != 0) paper.notice = unapproved;
    paper.barcode = document.KOD_KRESKOWY;
    paper.facts = {{"Data", dateText(document.DATA)}, {"Magazyn", document.MAGAZYN}, {"Dokument handlowy", document.NUMERDH}};
    if (document.DOK_KOREKTY == 1)
        paper.facts.push_back(
            {"Korekta do", database().value<std::string>("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}",
                                                         document.ID_DOK_KORYGOWANEGO)});
    paper.parties = partiesOf(document);
    paper.signatures = {{"Wystawił", issuerOf(document.ID_PRACOWNIKA, document.ID_UZYTKOWNIKA)},
                        {isStockTaking(document) ? "Sprawdził"
                         : document.ROZCHOD == 1 ? "Odebrał"
                                                 : "Przyjął",
                         document.ODEBRAL}};
    return paper;
}

}

Paper warehousePaper(ref id)
{
    const auto document = warehouseDocument(id);
    Paper paper = headOf(document);
    const Shown shown{maySeePrices(document), !document.MARZOWY, document.RODZAJ_DOKUMENTU == "RO"};
    if (isStockTaking(document)) addCounted(paper, document, shown.prices);
    else {
        const Items items = itemsOf(document);
        const bool correction = !items.corrected.empty();
        const auto vat = vatOf(items);
        addItems(paper, items, shown);
        if (shown.prices && shown.vat) addVat(paper, vat, correction ? "Różnica" : "");
        if (shown.prices) addTotal(paper, correction ? "Wartość korekty" : "Razem brutto", grossOf(vat));
    }
    paper.notes.push_back({"Uwagi", document.UWAGI});
    return paper;
}

Paper excisePaper(ref delivery)
{
    const auto found = database().select<ref, std::string, date>(
        "select ID_DOK_MAGAZYNOWEGO, NUMER, DATA from AKCYZA_DOSTAWA where ID_DOK_DOSTAWY={}", delivery);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu dostawy!");
    const auto& [source, number, day] = found[0];
    const auto document = warehouseDocument(source);
    Paper paper = headOf(document);
    paper.title = "Dokument dostawy wyrobów węglowych zwolnionych z akcyzy";
    paper.number = number;
    paper.facts = {{"Data", dateText(day)}, {"Magazyn", document.MAGAZYN}, {"Do dokumentu", document.NUMER}};

    Paper::Table table{"", {{"Lp.", Figure}, {"Nazwa wyrobu", Words}, {"Kod CN"}, {"Ilość", Figure}, {"J.m."}}};
    for (auto [name, code, quantity, unit] : database().select<std::string, std::string, decimal, std::string>(
             "select b.NAZWA_CALA, case when a.I_KOD_CN='' then b.KOD_CN else a.I_KOD_CN end,"
             " iif(b.AKCYZA_PRZELICZNIK_JM_JA>0, a.ILOSC*b.AKCYZA_PRZELICZNIK_JM_JA, a.ILOSC/a.PRZELICZNIK),"
             " iif(b.AKCYZA_PRZELICZNIK_JM_JA>0, '1000 kg', a.JEDNOSTKA)"
             " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a join ARTYKUL b on b.ID_ARTYKULU=a.ID_ARTYKULU"
             " where a.ID_DOK_MAGAZYNOWEGO={} and a.AKCYZA=1 order by a.ID_POZ_DOK_MAG",
             source))
        table.lines.push_back({std::to_string(table.lines.size() + 1), name, code, quantityText(quantity), unit});
    paper.tables = {table};
    return paper;
}
