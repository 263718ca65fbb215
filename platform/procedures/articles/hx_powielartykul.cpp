// Copies an article, without its stock, codes and indexes: for the form to finish, or as the goods that invoice a packaging.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace {

struct Duplicate : Group {
    COLUMN(ref,  company);
    COLUMN(ref,  user);
    COLUMN(ref,  article);
    COLUMN(bool, asGoods);
};

void copyRows(Server& db, const std::string& table, ref from, ref to, text ownId = "")
{
    std::string columns = columnsOf(table, {"ID_ARTYKULU", ownId});
    db.execute("insert into " + table + " (ID_ARTYKULU, " + columns + ") select {}, " + columns + " from " + savedRows(table)
                   + " where ID_ARTYKULU = {}",
               to, from);
}

void copyVariants(Server& db, ref from, ref to)
{
    const std::string variants = savedRows("PRODUKT_WARIANT"), components = savedRows("DEFINICJA_PRODUKTU");
    for (ref variant : readIds(db,
                               "select ID_WARIANTU from " + variants
                                   + " where ID_ARTYKULU ="
                                     " (select coalesce(ID_ARTYKULU_PROD, ID_ARTYKULU) from ARTYKUL where ID_ARTYKULU = {})",
                               from)) {
        ref made = copyRow(db, "PRODUKT_WARIANT", variant, {{"ID_ARTYKULU", to}}, variants);
        for (ref component : readIds(db, "select ID_DEFINICJI from " + components + " where ID_WARIANTU = {}", variant))
            copyRow(db, "DEFINICJA_PRODUKTU", component, {{"ID_ARTYKULU", to}, {"ID_WARIANTU", made}}, components);
    }
}

// Packaging is lent without VAT and has no sale prices. As goods it is taxed as its category says, else at the basic rate, and sold by the
// category's markups.
void priceAsGoods(Server& db, ref made)
{
    const auto basic = db.value<std::string>("select KOD_VAT from STAWKA_VAT where AKTYWNY = 1 order by STAWKA desc limit 1");
    const auto [sold, bought, category, net] =
        db.select<std::string, std::string, ref, decimal>(
              "select coalesce(nullif(k.KOD_VAT, ''), {}), coalesce(nullif(k.KOD_VAT_ZAK, ''), nullif(k.KOD_VAT, ''), {}), a.ID_KATEGORII,"
              " a.CENA_ZAKUPU_NETTO from ARTYKUL a left join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII where a.ID_ARTYKULU = {}",
              basic, basic, made)
            .at(0);
    updateRow(
        db, "ARTYKUL", made,
        {{"VAT_SPRZEDAZY", sold}, {"VAT_ZAKUPU", bought}, {"CENA_ZAKUPU_BRUTTO", toPlaces(net * (1 + vatRate(db, bought) / 100), 4)}});
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {} and CENA_NETTO = 0", made);
    db.call("HX_WprowadzCenyDlaArt", made, category, true);
    db.call("HX_PrzeliczCenyBrutto", made, vatRate(db, sold), 0);
}

Rows duplicate(Server& db, const Duplicate& a)
{
    if (!anyRow(db, "from ARTYKUL where ID_ARTYKULU = {}", a.article)) throw Refusal("Artykuł został usunięty przez innego użytkownika!");
    refuseNeverSaved(db, a.article);
    ref made = copyRow(db, "ARTYKUL", a.article,
                       {{"STAN", 0},
                        {"ILOSC_EDYTOWANA", 0},
                        {"ZAREZERWOWANO", 0},
                        {"OD_DOSTAWCOW", 0},
                        {"DO_ODBIORCOW", 0},
                        {"KOD_KRESKOWY", ""},
                        {"PLU", 0},
                        {"INDEKS_KATALOGOWY", ""},
                        {"INDEKS_HANDLOWY", ""},
                        {"JEST_ZDJECIE", 0},
                        {"SEMAFOR", a.asGoods ? ref() : a.user},
                        {"FLAGA_STANU", !a.asGoods}});
    updateRow(db, "ARTYKUL", made, {{"ID_ARTYKULU_PROD", made}});
    copyRows(db, "CENA_ARTYKULU", a.article, made);
    articles::copyUnits(db, a.article, made);
    if (a.asGoods) {
        updateRow(db, "ARTYKUL", made, {{"RODZAJ", "Towar"}, {"ID_OPAKOWANIA_REF", ref()}, {"IND_KAT_TOWAR_ZAST", ""}});
        priceAsGoods(db, made);
        articles::giveIndexes(db, made);  // no form will
        updateRow(db, "ARTYKUL", a.article, {{"ID_OPAKOWANIA_REF", made}});
        return Rows::of(made);
    }
    copyRows(db, "ZAMIENNIK", a.article, made);
    copyRows(db, "ARTYKUL_WIAZANY", a.article, made, "ID_WIAZANIA");
    copyVariants(db, a.article, made);
    return Rows::of(made);
}
const Procedure registered{"HX_PowielArtykul", duplicate};

}
