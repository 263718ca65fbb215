// Copies the description of the marked articles, or of one, to their twins in the warehouses that share article data. The marks may
// lie in several warehouses; of marked twins that of the warehouse named counts.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include <map>

namespace {

struct Synchronisation : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

// Not stock, prices, locks or the location, nor what points at rows of one warehouse or one article.
std::string sharedColumns()
{
    return columnsOf("ARTYKUL", {"ID_ARTYKULU",
                                 "ID_MAGAZYNU",
                                 "ID_KATEGORII",
                                 "ID_KATEGORII_TREE",
                                 "ID_ARTYKULU_PROD",
                                 "ID_OPAKOWANIA_REF",
                                 "ID_CENY_DOM",
                                 "ID_JEDNOSTKI",
                                 "ID_JEDNOSTKI_ZAK",
                                 "ID_JEDNOSTKI_SPRZ",
                                 "ID_JEDNOSTKI_REF",
                                 "NAZWA_CALA",
                                 "RODZAJ",
                                 "KOD_KRESKOWY",
                                 "PLU",
                                 "IND_KAT_TOWAR_ZAST",
                                 "LOKALIZACJA",
                                 "STAN",
                                 "ILOSC_EDYTOWANA",
                                 "ZAREZERWOWANO",
                                 "STAN_MINIMALNY",
                                 "STAN_MAKSYMALNY",
                                 "OD_DOSTAWCOW",
                                 "DO_ODBIORCOW",
                                 "CENA_ZAKUPU_NETTO",
                                 "CENA_ZAKUPU_BRUTTO",
                                 "SYM_WAL",
                                 "C_ZAKUPU_NETTO_WAL",
                                 "C_ZAKUPU_BRUTTO_WAL",
                                 "DATA_ZM_CZ",
                                 "CENA_PROMOCJI_N",
                                 "CENA_PROMOCJI_B",
                                 "PROMOCJA_OD",
                                 "PROMOCJA_DO",
                                 "PROMOCJA_PROCENT",
                                 "PROMOCJA_RABAT",
                                 "SEMAFOR",
                                 "FLAGA_STANU"});
}

// The other warehouses that share their articles with this one, to stand after "in"; empty when there are none.
std::string partnersOf(Server& db, ref company, ref warehouse)
{
    if (same(companySetting(db, company, "SynchroArt"), "Rozłączne")) return "";
    std::string list;
    for (ref other :
         readIds(db,
                 "select m.ID_MAGAZYNU from MAGAZYN m join MAGAZYN own on own.WYROZNIK_SYNCHRONIZACJI = m.WYROZNIK_SYNCHRONIZACJI"
                 " and own.ID_MAGAZYNU <> m.ID_MAGAZYNU where own.ID_MAGAZYNU = {} and m.ID_FIRMY = {}",
                 warehouse, company))
        list += sqlText(list.empty() ? "{}" : ", {}", other);
    return list.empty() ? "" : "(" + list + ")";
}

// A twin that documents use keeps its way of being stocked.
void copyKind(Server& db, ref article, ref twin)
{
    auto kindOf = [&](ref id) { return db.value<Text<10>>("select RODZAJ from ARTYKUL where ID_ARTYKULU = {}", id); };
    auto plainGoods = [](const Text<10>& kind) { return kind != "Usługa" && kind != "Opakowanie"; };
    const Text<10> wanted = kindOf(article), present = kindOf(twin);
    if (wanted == present) return;
    bool used = anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {}", twin)
                || anyRow(db, "from POZYCJA_ZAMOWIENIA where ID_ARTYKULU = {}", twin);
    if (!used || (plainGoods(wanted) && plainGoods(present))) updateRow(db, "ARTYKUL", twin, {{"RODZAJ", wanted}});
}

// Unless the scales of its warehouse know another article by it.
void copyPlu(Server& db, ref article, ref twin)
{
    const auto plu = db.value<int32>("select PLU from ARTYKUL where ID_ARTYKULU = {}", article);
    const bool taken = plu > 0
                       && anyRow(db,
                                 "from ARTYKUL o join ARTYKUL t on t.ID_MAGAZYNU = o.ID_MAGAZYNU where t.ID_ARTYKULU = {} and o.PLU = {}"
                                 " and o.ID_ARTYKULU <> t.ID_ARTYKULU",
                                 twin, plu);
    if (!taken) updateRow(db, "ARTYKUL", twin, {{"PLU", plu}});
}

struct OwnPrices : Group {
    COLUMN(decimal, saleRate, "= (select STAWKA from STAWKA_VAT v where v.KOD_VAT = a.VAT_SPRZEDAZY)");
    COLUMN(decimal, purchaseRate, "= (select STAWKA from STAWKA_VAT v where v.KOD_VAT = a.VAT_ZAKUPU)");
    COLUMN(bool,    onMargin, "= a.MARZOWY");
    COLUMN(decimal, CENA_ZAKUPU_NETTO);
    COLUMN(decimal, CENA_ZAKUPU_BRUTTO);
    COLUMN(decimal, C_ZAKUPU_NETTO_WAL);
    COLUMN(decimal, C_ZAKUPU_BRUTTO_WAL);
    COLUMN(decimal, CENA_PROMOCJI_N);
    COLUMN(decimal, CENA_PROMOCJI_B);
};

// What a twin has of its own keeps its net side under the new codes; a pair that agrees with them from either side stays as it is.
void taxPrices(Server& db, ref twin)
{
    const auto own = *readOne<OwnPrices>(db, "from ARTYKUL a where ID_ARTYKULU = {}", twin);
    const auto follow = [&](text column, const prices::SaleVat& vat, const Amount& price, int places) {
        const decimal gross =
            vat.agrees(price) ? price.gross : toPlaces(price.net + std::max(price.net - vat.untaxed, 0.0) * vat.rate / 100, places);
        updateRow(db, "ARTYKUL", twin, {{column, gross}});
        return gross;
    };
    const prices::SaleVat purchase{own.purchaseRate};
    const decimal paid = follow("CENA_ZAKUPU_BRUTTO", purchase, {own.CENA_ZAKUPU_NETTO, own.CENA_ZAKUPU_BRUTTO}, 4);
    follow("C_ZAKUPU_BRUTTO_WAL", purchase, {own.C_ZAKUPU_NETTO_WAL, own.C_ZAKUPU_BRUTTO_WAL}, 4);
    const prices::SaleVat sale{own.saleRate, own.onMargin ? paid : 0};
    follow("CENA_PROMOCJI_B", sale, {own.CENA_PROMOCJI_N, own.CENA_PROMOCJI_B}, 2);
    changeSavedPrices(db, twin, [&] { db.call("HX_PrzeliczCenyBrutto", twin, sale.rate, sale.untaxed); });
}

// `index` is the one that the twins still bear.
void copyToTwins(Server& db, ref article, text index, const std::string& partners)
{
    static const std::string columns = sharedColumns();
    for (auto [twin, otherVat, otherIndex] : db.select<ref, bool, bool>(
             "select t.ID_ARTYKULU, t.VAT_SPRZEDAZY <> a.VAT_SPRZEDAZY or t.VAT_ZAKUPU <> a.VAT_ZAKUPU or t.MARZOWY <> a.MARZOWY,"
             " t.INDEKS_KATALOGOWY <> a.INDEKS_KATALOGOWY"
             " from ARTYKUL a, ARTYKUL t where a.ID_ARTYKULU = {} and t.INDEKS_KATALOGOWY = {} and t.ID_MAGAZYNU in "
                 + partners,
             article, index)) {
        db.execute("update ARTYKUL set (" + columns + ") = (select " + columns
                       + " from ARTYKUL where ID_ARTYKULU = {}) where ID_ARTYKULU = {}",
                   article, twin);
        copyPlu(db, article, twin);
        copyKind(db, article, twin);
        if (otherVat) taxPrices(db, twin);
        if (otherIndex)
            for (ref other : articles::substitutedBy(db, twin)) articles::nameFirstSubstitute(db, other);
    }
}

Rows synchronise(Server& db, const Synchronisation& a)
{
    std::map<ref, std::string> partners;
    for (auto& [article, index, warehouse] : db.select<ref, std::string, ref>(
             "select ID_ARTYKULU, INDEKS_KATALOGOWY, ID_MAGAZYNU from ARTYKUL where INDEKS_KATALOGOWY <> '' and ID_ARTYKULU in "
                 + marked(a.kind, a.user) + " order by ID_MAGAZYNU <> {}",
             a.warehouse)) {
        if (!partners.contains(warehouse)) partners[warehouse] = partnersOf(db, a.company, warehouse);
        if (!partners[warehouse].empty()) copyToTwins(db, article, index, partners[warehouse]);
    }
    return {};
}

struct OneArticle : Group {
    COLUMN(ref,      article);
    COLUMN(int32,    unused);
    COLUMN(Text<20>, formerIndex, "optional");
};

Rows synchroniseOne(Server& db, const OneArticle& a)
{
    for (auto& [company, warehouse, index] : db.select<ref, ref, std::string>(
             "select m.ID_FIRMY, a.ID_MAGAZYNU, a.INDEKS_KATALOGOWY from ARTYKUL a join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
             " where a.ID_ARTYKULU = {} and a.INDEKS_KATALOGOWY <> ''",
             a.article)) {
        std::string partners = partnersOf(db, company, warehouse);
        if (partners.empty()) return {};
        bool renamed = !a.formerIndex.blank() && a.formerIndex != index;
        if (renamed && anyRow(db, "from ARTYKUL where INDEKS_KATALOGOWY = {} and ID_MAGAZYNU in " + partners, index))
            throw Refusal("W innym magazynie o wspólnej kartotece istnieje już artykuł o podanym indeksie katalogowym!");
        copyToTwins(db, a.article, renamed ? text(a.formerIndex) : text(index), partners);
    }
    return {};
}

const Procedure registered[] = {{"HX_SynchroArtykuly", synchronise}, {"WU_SynchroArtykuly", synchroniseOne}};

}
