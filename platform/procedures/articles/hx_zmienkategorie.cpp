// Moves an article, or the marked ones, to a category and gives them its price columns.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/locks.hpp"
#include "platform/procedures/prices/saleprices.hpp"

namespace {

struct Move : Group {
    COLUMN(ref,   warehouse);
    COLUMN(ref,   article);
    COLUMN(ref,   category);
    COLUMN(ref,   user);
    COLUMN(int32, kind);
    COLUMN(bool,  newIndexes);
    COLUMN(date,  day);
};

// Missing columns come with the category's markup on `purchase`. A category that names no columns takes no prices away: false.
bool matchColumns(Server& db, ref article, ref category, decimal purchase, const prices::SaleVat& vat)
{
    if (!anyRow(db, "from CENA_KATEGORII where ID_KATEGORII = {}", category)) return false;
    for (auto [column, markup] : db.select<ref, decimal>("select ID_CENY, NARZUT from CENA_KATEGORII where ID_KATEGORII = {}"
                                                         " and ID_CENY not in (select ID_CENY from CENA_ARTYKULU where ID_ARTYKULU = {})",
                                                         category, article)) {
        decimal net = money(purchase * (1 + markup / 100));
        insertRow(db, "CENA_ARTYKULU",
                  {{"ID_ARTYKULU", article},
                   {"ID_CENY", column},
                   {"CENA_NETTO", net},
                   {"CENA_BRUTTO", vat.grossOf(net)},
                   {"PRZELICZNIK_WAL", 1},
                   {"AKT_CEN_PRZY_DOSTAWIE", 1}});
    }
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {}"
               " and ID_CENY not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII = {})",
               article, category);
    return true;
}

void adjustPrices(Server& db, ref article, ref category)
{
    auto [purchase, untaxed, vat] =
        db.select<decimal, decimal, std::string>(
              "select CENA_ZAKUPU_NETTO, MARZOWY * CENA_ZAKUPU_BRUTTO, VAT_SPRZEDAZY from ARTYKUL where ID_ARTYKULU = {}", article)
            .at(0);
    if (!matchColumns(db, article, category, purchase, {vatRate(db, vat), untaxed})) return;
    db.execute("update ARTYKUL set ID_CENY_DOM = coalesce((select ID_DOMYSLNEJ_CENY from KATEGORIA_ARTYKULU where ID_KATEGORII = {}),"
               " (select min(ID_CENY) from CENA_KATEGORII where ID_KATEGORII = {})) where ID_ARTYKULU = {}"
               " and coalesce(ID_CENY_DOM, 0) not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII = {})",
               category, category, article, category);
}

Rows moveToCategory(Server& db, const Move& a)
{
    if (!anyRow(db, "from KATEGORIA_ARTYKULU where ID_KATEGORII = {} and ID_MAGAZYNU = {}", a.category, a.warehouse))
        throw Refusal("W tym magazynie nie ma takiej kategorii!");
    for (ref article : readIds(db,
                               "select ID_ARTYKULU from ARTYKUL where +ID_MAGAZYNU = {} and ID_ARTYKULU in "
                                   + articles::chosen(a.article, a.kind, a.user) + " order by NAZWA",
                               a.warehouse)) {
        articleLocks.requireFree(db, article, a.user);
        updateRow(db, "ARTYKUL", article, {{"ID_KATEGORII", a.category}});
        adjustPrices(db, article, a.category);
        if (a.newIndexes) articles::giveIndexes(db, article);
    }
    return {};
}

struct Columns : Group {
    COLUMN(ref,  article);
    COLUMN(ref,  category);
    COLUMN(bool, priced);  // false: new columns stay at 0, for a form whose purchase price is not stored yet
};

Rows giveColumns(Server& db, const Columns& a)
{
    if (a.priced) adjustPrices(db, a.article, a.category);
    else matchColumns(db, a.article, a.category, 0, {});
    return {};
}

const Procedure registered[] = {{"HX_ZmienKategorie", moveToCategory}, {"HX_WprowadzCenyDlaArt", giveColumns}};

}
