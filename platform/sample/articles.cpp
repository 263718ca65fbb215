// Two hundred articles of a builders' merchant, with categories, prices, units and barcodes.
#include "platform/procedures/common/amounts.hpp"
#include "platform/sample/making.hpp"
#include <fmt/format.h>

namespace sample {
namespace {
constexpr int roundedUp = 1;  // ZAOKRAGLENIE

enum Category { general = 1, building, fasteners, electrical, paints, plumbing, insulation, tools, timber, garden, services, packaging };
struct Shelf {
    text name, prefix, branch;
    int supplier;
};  // the supplier counts from the first ordinary contractor
constexpr Shelf shelves[] = {
    {"Ogólna", "OG", "", 0},
    {"Materiały budowlane", "MB", "001001", 0},
    {"Elementy złączne", "EZ", "004002", 3},
    {"Elektryka", "EL", "002001", 2},
    {"Farby i chemia", "FA", "003001", 1},
    {"Hydraulika", "HY", "002002", 4},
    {"Izolacje", "IZ", "001002", 5},
    {"Narzędzia", "NA", "004001", 6},
    {"Drewno i płyty", "DR", "001003", 7},
    {"Ogród", "OD", "005", 1},
    {"Usługi", "US", "", 0},
    {"Opakowania", "OP", "", 0},
};

// Each variant costs a fifth of the first one's price more than the one before.
struct Range {
    Category category;
    text name, unit;
    decimal price;
    text variants;
};
constexpr Range ranges[] = {
    {building, "Bloczek gazobetonowy", "szt", 5.4, "8 cm|12 cm|18 cm|24 cm|30 cm|36 cm"},
    {building, "Pustak ceramiczny", "szt", 3.9, "11,5 cm|18,8 cm|25 cm|30 cm|38 cm"},
    {building, "Zaprawa", "szt", 11.5, "murarska 25 kg|tynkarska 25 kg|wyrównująca 25 kg|szamotowa 5 kg"},
    {building, "Klej do płytek", "szt", 19, "zwykły 25 kg|mrozoodporny 25 kg|elastyczny 25 kg|żelowy 25 kg"},
    {building, "Gładź gipsowa", "szt", 14, "5 kg|10 kg|20 kg"},
    {building, "Pręt żebrowany", "m", 1.8, "6 mm|8 mm|10 mm|12 mm|14 mm|16 mm"},
    {building, "Nadproże betonowe", "szt", 26, "120 cm|150 cm|180 cm|210 cm|240 cm"},
    {fasteners, "Wkręt do metalu", "szt", 0.1, "3,5x25|3,5x35|4,2x19|4,2x32|4,8x50|5,5x70"},
    {fasteners, "Kołek rozporowy", "szt", 0.15, "6x40|8x50|8x80|10x60|10x100|12x120"},
    {fasteners, "Śruba ocynkowana", "szt", 0.35, "M6x30|M6x60|M8x40|M8x80|M10x60|M12x100"},
    {fasteners, "Nakrętka", "szt", 0.1, "M6|M8|M10|M12"},
    {fasteners, "Gwoździe budowlane", "kg", 6.2, "40 mm|60 mm|80 mm|100 mm|125 mm"},
    {electrical, "Przewód YDYp", "m", 2.6, "2x1,5|2x2,5|3x2,5|4x1,5|5x2,5"},
    {electrical, "Gniazdo", "szt", 8.5, "pojedyncze|podwójne|hermetyczne|antenowe"},
    {electrical, "Łącznik", "szt", 7.9, "pojedynczy|świecznikowy|schodowy|krzyżowy"},
    {electrical, "Wyłącznik nadprądowy", "szt", 11, "B6|B10|B16|B20|C25"},
    {electrical, "Żarówka LED E27", "szt", 4.2, "5 W|7 W|9 W|12 W|15 W"},
    {paints, "Emalia olejna 1 l", "szt", 17, "biała|czarna|brązowa|zielona|żółta"},
    {paints, "Lakierobejca 2,5 l", "szt", 46, "sosna|dąb|orzech|mahoń|palisander"},
    {paints, "Grunt głęboko penetrujący", "szt", 12, "1 l|2 l|5 l"},
    {paints, "Silikon 280 ml", "szt", 9.8, "bezbarwny|biały|szary|dekarski"},
    {paints, "Pianka montażowa", "szt", 16, "wężykowa|pistoletowa|zimowa"},
    {plumbing, "Rura kanalizacyjna 1 m", "szt", 5.5, "32 mm|40 mm|50 mm|75 mm|110 mm|160 mm"},
    {plumbing, "Kolano kanalizacyjne", "szt", 1.9, "32 mm|40 mm|50 mm|75 mm|110 mm"},
    {plumbing, "Zawór kulowy", "szt", 13, "3/8 cala|1/2 cala|3/4 cala|1 cal"},
    {plumbing, "Bateria", "szt", 95, "umywalkowa|zlewozmywakowa|prysznicowa|wannowa"},
    {insulation, "Styropian fasadowy", "m2", 11, "5 cm|8 cm|10 cm|12 cm|15 cm|20 cm"},
    {insulation, "Wełna mineralna", "m2", 12.5, "5 cm|10 cm|15 cm|20 cm"},
    {insulation, "Folia", "m2", 1.4, "malarska|budowlana|paroizolacyjna|kubełkowa"},
    {tools, "Wiertło do betonu", "szt", 4.5, "6 mm|8 mm|10 mm|12 mm|16 mm"},
    {tools, "Poziomica", "szt", 24, "40 cm|60 cm|100 cm|150 cm|200 cm"},
    {tools, "Pędzel płaski", "szt", 2.9, "25 mm|36 mm|50 mm|63 mm|76 mm"},
    {tools, "Młotek ślusarski", "szt", 14, "300 g|500 g|800 g|1000 g"},
    {tools, "Rękawice robocze", "kpl", 3.2, "wampirki|nitrylowe|skórzane"},
    {timber, "Płyta OSB", "szt", 42, "10 mm|12 mm|15 mm|18 mm|22 mm"},
    {timber, "Płyta gipsowo-kartonowa", "szt", 23, "zwykła|wodoodporna|ogniochronna"},
    {timber, "Łata sosnowa", "m", 2.4, "25x50|30x50|40x50|40x60"},
    {garden, "Ziemia ogrodowa", "szt", 5.8, "20 l|50 l|80 l"},
    {garden, "Nawóz do trawników", "szt", 15, "3 kg|5 kg|10 kg"},
    {garden, "Kostka brukowa 6 cm", "m2", 36, "szara|grafitowa|czerwona|piaskowa"},
    {services, "Cięcie", "godz", 40, "płyt|stali"},
    {services, "Wynajem", "godz", 20, "betoniarki|rusztowania|zagęszczarki"},
    {packaging, "Skrzynia zwrotna", "szt", 18, "mała|duża"},
    {packaging, "Bęben kablowy", "szt", 70, "60 cm|100 cm"},
};

std::string withCheckDigit(const std::string& digits)
{
    int sum = 0;
    for (std::size_t i = 0; i < digits.size(); ++i) sum += (digits[i] - '0') * (i % 2 ? 3 : 1);
    return digits + std::to_string((10 - sum % 10) % 10);
}

void addCategories(Server& db)
{
    constexpr decimal markups[] = {45, 30, 20};
    for (const Shelf& shelf : shelves) {
        ref id = insertRow(db, "KATEGORIA_ARTYKULU",
                           {
                               {"ID_MAGAZYNU", mainWarehouse},
                               {"NAZWA", shelf.name},
                               {"DOMYSLNA", &shelf == shelves},
                               {"KOD_VAT", "23"},
                               {"KOD_VAT_ZAK", "23"},
                               {"MASKA_I_KATALOG", std::string(shelf.prefix) + "-####"},
                               {"ID_DOMYSLNEJ_CENY", retailPrice},
                           });
        for (int column = 0; column < 3; ++column)
            fill(db, "CENA_KATEGORII", "ID_KATEGORII, ID_CENY, NARZUT", {{id, column + 1, markups[column]}});
        if (id < services) fill(db, "CENA_GRUPY", "ID_KATEGORII, ID_GRUPY, ID_CENY", {{id, wholesaleGroup, wholesalePrice}});
    }
    fill(db, "KATEGORIA_ARTYKULU_TREE", "KOD_TREE, NAZWA",
         {
             {"001", "Budowa"},
             {"001001", "Ściany i stropy"},
             {"001002", "Ocieplenia"},
             {"001003", "Drewno i płyty"},
             {"002", "Instalacje"},
             {"002001", "Elektryczne"},
             {"002002", "Wodne i kanalizacyjne"},
             {"003", "Wykończenie"},
             {"003001", "Farby i lakiery"},
             {"004", "Warsztat"},
             {"004001", "Narzędzia ręczne"},
             {"004002", "Śruby i wkręty"},
             {"005", "Ogród"},
         });
    db.execute("update KATEGORIA_ARTYKULU_TREE set ID_FIRMY = {}, ID_MAGAZYNU = {}, POZIOM = len(KOD_TREE) / 3, ROZWIN_ZWIN = 1", company,
               mainWarehouse);
    db.execute("insert into INTER_UZYTKOWNIK_KAT_TREE (ID_UZYTKOWNIKA, ID_KATEGORII_TREE, ROZWIN_ZWIN)"
               " select u.ID_UZYTKOWNIKA, k.ID_KATEGORII_TREE, 1 from UZYTKOWNIK u, KATEGORIA_ARTYKULU_TREE k");
}

void addBarcode(Server& db, ref article, const std::string& code, ref unit = 0)
{
    fill(db, "KOD_KRESKOWY", "KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC", {{code, mainWarehouse, article, unit, 1}});
}

void addUnit(Server& db, ref article, text abbreviation, text name, decimal factor)
{
    ref unit =
        insertRow(db, "JEDNOSTKA",
                  {{"ID_FIRMY", company}, {"ID_ARTYKULU", article}, {"SKROT", abbreviation}, {"NAZWA", name}, {"PRZELICZNIK", factor}});
    addBarcode(db, article, withCheckDigit(fmt::format("59012341{:04}", article - 1)), unit);
}

ref add(Server& db, Category category, const std::string& name, text unit, decimal purchase, decimal sale)
{
    const Shelf& shelf = shelves[category - 1];
    bool goods = category < services;
    ref id = Clerk(db).article(name, goods ? "Towar" : category == services ? "Usługa" : "Opakowanie");
    std::string code = category == garden && unit == "szt" ? "8" : "23", barcode = withCheckDigit(fmt::format("5901234{:05}", +id));
    std::string place = goods ? fmt::format("{}-{:02}", char('A' + category - building), id % 4 + 1) : "";
    decimal rate = vatRate(db, code);
    ref unitId = db.value<ref>("select ID_JEDNOSTKI from JEDNOSTKA_PODSTAWOWA where SKROT = {}", unit);
    ref source = !goods ? ref() : id == cement ? supplier : ref(firstOrdinaryContractor + shelf.supplier);
    updateRow(
        db, "ARTYKUL", id,
        {
            {"ID_KATEGORII", +category},
            {"INDEKS_KATALOGOWY", fmt::format("{}-{:04}", shelf.prefix, +id)},
            {"PLU", +id},
            {"LOKALIZACJA", place},
            {"ID_KATEGORII_TREE", db.value<ref>("select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE where KOD_TREE = {}", shelf.branch)},
            {"INDEKS_HANDLOWY", fmt::format("H{}", 10000 + id * 7)},
            {"KOD_KRESKOWY", goods ? barcode : ""},
            {"ID_JEDNOSTKI", unitId},
            {"ID_JEDNOSTKI_ZAK", unitId},
            {"ID_JEDNOSTKI_SPRZ", unitId},
            {"ID_JEDNOSTKI_REF", unitId},
            {"VAT_ZAKUPU", code},
            {"VAT_SPRZEDAZY", code},
            {"CENA_ZAKUPU_NETTO", purchase},
            {"CENA_ZAKUPU_BRUTTO", fromNet(purchase, rate).gross},
            {"ID_DOSTAWCY_PREFEROWANEGO", source},
            {"KRAJ_POCHODZENIA", goods ? "PL" : ""},
        });
    if (goods) addBarcode(db, id, barcode);
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {}", id);
    int column = 0;
    for (decimal share : {1.0, 0.9, 0.85}) {
        Amount price = fromNet(money(sale * share), rate);
        fill(db, "CENA_ARTYKULU", "ID_CENY, ID_ARTYKULU, CENA_NETTO, CENA_BRUTTO, AKT_CEN_PRZY_DOSTAWIE",
             {{++column, id, price.net, price.gross, 1}});
    }
    return id;
}

void addNamedOnes(Server& db)
{
    add(db, building, "Cement portlandzki 25 kg", "szt", 14, 20);
    add(db, fasteners, "Wkręt do drewna 4x40", "szt", 0.1, 0.2);
    add(db, electrical, "Przewód YDY 3x1,5", "m", 2, 3.5);
    add(db, paints, "Farba akrylowa biała 10 l", "szt", 60, 100);
    add(db, paints, "Farba lateksowa biała 10 l", "szt", 80, 130);
    add(db, services, "Transport", "szt", 100, 150);
    add(db, packaging, "Paleta EUR", "szt", 30, 40);
    add(db, general, "Paleta EUR (sprzedaż)", "szt", 30, 40);
    add(db, building, "Cegła pełna", "szt", 1, 1.6);
    addUnit(db, screws, "op", "opakowanie", 100);
    fill(db, "ZAMIENNIK", "ID_ARTYKULU, ID_ZAMIENNIKA, KOLEJNOSC", {{paint, soldOut, 1}, {soldOut, paint, 1}});
    updateRow(db, "ARTYKUL", pallet, {{"ID_OPAKOWANIA_REF", palletGoods}});
    updateRow(db, "ARTYKUL", palletGoods, {{"LOKALIZACJA", ""}});
    fill(db, "ARTYKUL_WIAZANY", "ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, JEDNOSTKA_WIAZ, ILOSC_WIAZ, PRZELICZNIK_WIAZ, ZAOKRAGLENIE, RODZAJ",
         {{bricks, pallet, 400, "szt", 1, 1, roundedUp, "O"}});
    fill(db, "PROGI_RABATOWE", "ID_FIRMY, WARTOSC_OD, RABAT", {{company, 5000, -2}, {company, 20000, -4}});
}

// So that lists have their colours and detail tabs their rows.
void addParticulars(Server& db, ref id, const Range& range, decimal sale)
{
    constexpr int fixedPrice = 2, daysOfPromotion = 14;
    if (range.category == fasteners && range.unit == "szt") addUnit(db, id, "op", "opakowanie", 100);
    if (range.category == electrical && range.unit == "m") addUnit(db, id, "rol", "rolka", 50);
    if (range.category >= services) return;
    if (id == bricks + 1)
        fill(db, "ARTYKUL_WIAZANY",
             "ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_MIN, JEDNOSTKA_WIAZ, ILOSC_WIAZ, PRZELICZNIK_WIAZ, ZAOKRAGLENIE, RODZAJ",
             {{id, transport, 100, 10, "szt", 1, 1, roundedUp, "U"}});
    if (id % 4 == 0) updateRow(db, "ARTYKUL", id, {{"STAN_MINIMALNY", 25}, {"STAN_MAKSYMALNY", 2000}});
    if (id % 31 == 0) updateRow(db, "ARTYKUL", id, {{"ID_ETYKIETY", id % 2 ? novelty : sellOut}});
    if (id % 9 == 0) fill(db, "ZAMIENNIK", "ID_ARTYKULU, ID_ZAMIENNIKA, KOLEJNOSC", {{id, id - 1, 1}});
    Amount lower = fromNet(money(sale * 0.8), 23);
    if (id % 37 == 0 && range.category != garden)
        updateRow(db, "ARTYKUL", id,
                  {{"CENA_PROMOCJI_N", lower.net},
                   {"CENA_PROMOCJI_B", lower.gross},
                   {"PROMOCJA_OD", TODAY() - daysOfPromotion},
                   {"PROMOCJA_DO", TODAY() + daysOfPromotion}});
    if (id % 25 == 0 && range.category != garden)
        fill(db, "CENNIK_KONTRAHENTA", "ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO",
             {{regularCustomer, id, fixedPrice, lower.net, lower.gross}});
}
}

void makeArticles(Server& db)
{
    constexpr decimal markup = 1.45;
    addCategories(db);
    fill(db, "FUNDUSZ_PROMOCJI_ART_ROLNYCH", "NAZWA, PROCENT_KWOTA, WARTOSC, SKROT_JM",
         {{"Fundusz Promocji Mleka", 0, 0.001, "kg"},
          {"Fundusz Promocji Owoców i Warzyw", 1, 0.1, ""},
          {"Fundusz Promocji Ziarna Zbóż i Przetworów Zbożowych", 1, 0.1, ""}});
    addNamedOnes(db);
    for (const Range& range : ranges) {
        decimal step = 0;
        for (const std::string& variant : split(range.variants, '|')) {
            decimal purchase = money(range.price * (1 + step++ / 5)), sale = money(purchase * markup);
            addParticulars(db, add(db, range.category, std::string(range.name) + " " + variant, range.unit, purchase, sale), range, sale);
        }
    }
    db.execute("update ARTYKUL as a set IND_KAT_TOWAR_ZAST = (select b.INDEKS_KATALOGOWY from ZAMIENNIK_V b"
               " where b.ID_ARTYKULU = a.ID_ARTYKULU) where ID_ARTYKULU in (select ID_ARTYKULU from ZAMIENNIK)");
    db.execute("insert into LOKALIZACJA (ID_MAGAZYNU, LOKALIZACJA, OPIS) select distinct ID_MAGAZYNU, LOKALIZACJA,"
               " 'Regał ' + left(LOKALIZACJA, 1) from ARTYKUL where LOKALIZACJA <> '' order by 2");
}
}
