#include "platform/procedures/articles/exchange.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/rights/rights.hpp"
#include <cstdio>

namespace articles {
namespace {
using Described = WU_ArtykulZPlikuWymiany;

// The file cuts a name to the width of its field, so one that fills it may be the beginning of a longer one. A blank at the cut is lost.
std::string named(text column, text name, std::size_t width)
{
    const std::string own(column);
    if (lengthOf(name) + 1 < width) return sqlText(own + " = {}", name);
    return sqlText("left(" + own + ", {}) = {} order by " + own + " <> {}, " + own + " limit 1", std::int64_t(width), name, name);
}
std::string knownUnit(const Described& a)
{
    constexpr std::size_t width = 7;
    return sqlText("from JEDNOSTKA_PODSTAWOWA where ID_FIRMY = {} and ", a.company) + named("SKROT", a.JEDN_M, width);
}

ref unitOf(Server& db, const Described& a)
{
    const ref known = db.value<ref>("select ID_JEDNOSTKI " + knownUnit(a));
    if (known) return known;
    if (!may("DJedMiar"))
        throw Refusal(
            withMissingRight("Nie ma jednostki miary " + CLIP(a.JEDN_M) + "!|Brak uprawnień na dodawanie jednostek miar!", "DJedMiar"));
    return insertRow(db, "JEDNOSTKA",
                     {{"ID_FIRMY", a.company}, {"SKROT", a.JEDN_M}, {"NAZWA", a.JEDN_M}, {"PODZIELNA", a.JM_PODZIEL != "F"}});
}

ref firstPriceColumn(Server& db, ref category)
{
    return db.value<ref>("select min(ID_CENY) from CENA_KATEGORII where ID_KATEGORII = {}", category);
}

// Who may not add the file's category gets the one that new articles begin with.
ref usualCategory(Server& db, const Described& a)
{
    const ref usual =
        db.value<ref>("select ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU = {} order by DOMYSLNA desc, 1 limit 1", a.warehouse);
    if (!usual) throw Refusal(withMissingRight("Nie ma kategorii " + CLIP(a.NAZWA_KAT) + "!", "Konfig"));
    return usual;
}

ref categoryOf(Server& db, const Described& a)
{
    constexpr std::size_t width = 25;
    const ref known = db.value<ref>(sqlText("select ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU = {} and ", a.warehouse)
                                    + named("NAZWA", a.NAZWA_KAT, width));
    if (known) return known;
    if (!may("Konfig")) return usualCategory(db, a);
    const std::string mask = cut(a.NAZWA_KAT, 5) + "#####";
    const ref id = insertRow(db, "KATEGORIA_ARTYKULU",
                             {{"ID_MAGAZYNU", a.warehouse},
                              {"NAZWA", a.NAZWA_KAT},
                              {"MASKA_I_KATALOG", mask},
                              {"MASKA_I_HANDL", mask},
                              {"KOD_VAT", exchangedVatCode(a.KSTAWKAVAT)}});
    db.execute("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY, NARZUT) select {}, ID_CENY, 0 from CENA where ID_FIRMY = {}", id,
               a.company);
    updateRow(db, "KATEGORIA_ARTYKULU", id, {{"ID_DOMYSLNEJ_CENY", firstPriceColumn(db, id)}});
    return id;
}

text kindOf(const Described& a)
{
    switch (a.TOW_USL) {
    case exchangedGoods: return "Towar";
    case exchangedService: return "Usługa";
    case exchangedPackaging: return "Opakowanie";
    default: return "Produkt";
    }
}

std::string knownVatCode(Server& db, decimal rate)
{
    const std::string code = exchangedVatCode(rate);
    if (!anyRow(db, "from STAWKA_VAT where KOD_VAT = {}", code)) throw Refusal("Nieznana stawka VAT: " + code + "!");
    return code;
}

ref addArticle(Server& db, const Described& a)
{
    if (a.NAZWA_ART.blank() || a.JEDN_M.blank()) throw Refusal("Nowy artykuł musi mieć nazwę i jednostkę miary!");
    const std::string soldAt = knownVatCode(db, a.STAWKA_VAT), boughtAt = knownVatCode(db, a.ST_VAT_ZAK);
    const ref unit = unitOf(db, a), category = categoryOf(db, a);
    return addFromFile(db,
                       {.warehouse = a.warehouse,
                        .category = category,
                        .unit = unit,
                        .catalogueIndex = a.NR_KATAL,
                        .tradeIndex = a.NR_HANDL,
                        .barcode = a.BARKOD},
                       {{"RODZAJ", kindOf(a)},
                        {"NAZWA", a.NAZWA_ART},
                        {"NAZWA2", a.OPIS_ART},
                        {"PLU", a.PLU},
                        {"STAN_MINIMALNY", a.STAN_MIN},
                        {"STAN_MAKSYMALNY", a.STAN_MAX},
                        {"CENA_ZAKUPU_NETTO", a.CENAWE},
                        {"CENA_ZAKUPU_BRUTTO", a.CENAWEX},
                        {"VAT_ZAKUPU", boughtAt},
                        {"VAT_SPRZEDAZY", soldAt},
                        {"SWWKU", a.SWW_KU},
                        {"PKWIU", a.PKWIU},
                        {"CERTYFIKAT", a.CERTYFIKAT == "1" || a.CERTYFIKAT == "T"},
                        {"NAZWA_CERTYFIKATU", a.CERTYFOPIS},
                        {"DATA_CERTYFIKATU", a.CERTYFDATA},
                        {"LOKALIZACJA", a.LOKACJA},
                        {"ID_CENY_DOM", firstPriceColumn(db, category)}});
}

void giveBarcode(Server& db, ref warehouse, text barcode, ref article)
{
    if (CLIP(barcode).empty() || anyRow(db, "from KOD_KRESKOWY where ID_MAGAZYNU = {} and KOD_KRESKOWY = {}", warehouse, barcode)
        || anyRow(db, "from ARTYKUL where ID_MAGAZYNU = {} and KOD_KRESKOWY = {}", warehouse, barcode))
        return;
    insertRow(db, "KOD_KRESKOWY", {{"KOD_KRESKOWY", barcode}, {"ID_MAGAZYNU", warehouse}, {"ID_ARTYKULU", article}, {"DOM_ILOSC", 1}});
    updateRow(db, "ARTYKUL", article, {{"KOD_KRESKOWY", barcode}});
}

// A price that the file lacks leaves the article's own as it is, and of one that has a single side the other follows. Where the article
// has another VAT than at whoever wrote the file, the net price stands.
void setSalePrices(Server& db, const Described& a, ref article)
{
    const Amount given[] = {{a.CENA_A, a.CENA_AX}, {a.CENA_B, a.CENA_BX}, {a.CENA_C, a.CENA_CX}};
    const auto columns = readIds(
        db, "select c.ID_CENY from ARTYKUL a join CENA_KATEGORII c on c.ID_KATEGORII = a.ID_KATEGORII where a.ID_ARTYKULU = {} order by 1",
        article);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        if (!anyRow(db, "from CENA_ARTYKULU where ID_CENY = {} and ID_ARTYKULU = {}", columns[i], article))
            insertRow(db, "CENA_ARTYKULU", {{"ID_CENY", columns[i]}, {"ID_ARTYKULU", article}});
        if (i >= std::size(given) || (given[i].net == 0 && given[i].gross == 0)) continue;
        const std::string price = sqlText("(select round({} / RATE, 2), round({} / RATE, 2) from (select"
                                          " iif(SYM_WAL <> '' and PRZELICZNIK_WAL > 0, PRZELICZNIK_WAL * 1.0, 1.0) as RATE))",
                                          given[i].net, given[i].gross);
        // One that comes as it is has not been set anew: its markup stands.
        db.execute("update CENA_ARTYKULU set (CENA_NETTO, CENA_BRUTTO) = " + price
                       + " where ID_CENY = {} and ID_ARTYKULU = {} and (CENA_NETTO, CENA_BRUTTO) <> " + price,
                   columns[i], article);
    }
    prices::completeSides(db, sqlText("ID_ARTYKULU = {}", article));
    prices::agreeWithVat(db, article);
}

Rows findOrAdd(Server& db, const Described& a)
{
    ref article = knownArticle(db, a);
    bool barcodeTaken = false;
    if (!article) {
        article = addArticle(db, a);
        barcodeTaken = !a.BARKOD.blank() && !anyRow(db, "from KOD_KRESKOWY where ID_ARTYKULU = {}", article);
    }
    const bool inForm = a.updatePrices && db.value<bool>("select " + isInForm(sqlText("{}", article)));  // it would not know of the change
    if (a.updatePrices && !inForm) setSalePrices(db, a, article);
    const auto unit = db.value<std::string>("select SKROT " + knownUnit(a));
    return Rows::of(article, barcodeTaken, unit.empty() ? CLIP(a.JEDN_M) : CLIP(unit), inForm);
}
const Procedure registered{findOrAdd};

}

ref addFromFile(Server& db, const Incoming& a, std::initializer_list<Assigned> described)
{
    const ref id = insertRow(db, "ARTYKUL",
                             {{"ID_MAGAZYNU", a.warehouse},
                              {"ID_KATEGORII", a.category},
                              {"ID_JEDNOSTKI", a.unit},
                              {"ID_JEDNOSTKI_ZAK", a.unit},
                              {"ID_JEDNOSTKI_SPRZ", a.unit},
                              {"PODLEGA_RABATOWANIU", 1},
                              {"AKT_CEN_PRZY_DOSTAWIE", 1},
                              {"PRG_LOJAL", 1},
                              {"PRZELICZNIK_PROD", 1},
                              {"ILOSC_PROD", 1},
                              {"ZASADA_ZDEJMOWANIA_ZE_STANU", "DOMYSLNIE"}});
    updateRow(db, "ARTYKUL", id, described);
    updateRow(db, "ARTYKUL", id, {{"ID_ARTYKULU_PROD", id}});
    if (CLIP(a.catalogueIndex).empty()) giveIndexes(db, id);
    else updateRow(db, "ARTYKUL", id, {{"INDEKS_KATALOGOWY", a.catalogueIndex}});
    if (!CLIP(a.tradeIndex).empty()) updateRow(db, "ARTYKUL", id, {{"INDEKS_HANDLOWY", a.tradeIndex}});
    dropTakenCodes(db, id);
    giveBarcode(db, a.warehouse, a.barcode, id);
    return id;
}

// A trade index or a name tells an article only while no other has the same.
ref knownArticle(Server& db, const Described& a)
{
    const auto only = [&](const std::string& column, text value) {
        if (CLIP(value).empty()) return ref();
        const auto found =
            readIds(db, "select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and " + column + " = {} limit 2", a.warehouse, value);
        return found.size() == 1 ? found[0] : ref();
    };
    if (!a.NR_KATAL.blank())
        return db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and INDEKS_KATALOGOWY = {}", a.warehouse, a.NR_KATAL);
    if (!a.BARKOD.blank())
        if (const ref bearer =
                db.value<ref>("select ID_ARTYKULU from KOD_KRESKOWY where ID_MAGAZYNU = {} and KOD_KRESKOWY = {}", a.warehouse, a.BARKOD))
            return bearer;
    if (const ref found = only("KOD_KRESKOWY", a.BARKOD)) return found;
    if (const ref found = only("INDEKS_HANDLOWY", a.NR_HANDL)) return found;
    return a.BARKOD.blank() && a.NR_HANDL.blank() ? only("NAZWA", a.NAZWA_ART) : ref();
}

std::string exchangedVatCode(decimal rate)
{
    if (rate == -1) return "ZW";
    if (rate == -2) return "NP";
    char code[32];
    std::snprintf(code, sizeof code, "%g", rate);
    return code;
}

}
