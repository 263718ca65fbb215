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

// Articles `a` of the condition get the columns of the category that they lack, with its markups on their purchase prices.
void addMissingColumns(Server& db, const std::string& articles, ref category, bool priced)
{
    const bool onGross =
        prices::entersGross(db, db.value<ref>("select ID_MAGAZYNU from KATEGORIA_ARTYKULU where ID_KATEGORII = {}", category));
    const std::int64_t added =
        db.execute("insert into CENA_ARTYKULU (ID_ARTYKULU, ID_CENY, CENA_NETTO, CENA_BRUTTO, KROTNOSC_ZAKUPU, PRZELICZNIK_WAL,"
                   " AKT_CEN_PRZY_DOSTAWIE) select a.ID_ARTYKULU, k.ID_CENY, "
                       + (priced ? prices::sidesByMarkup("k.NARZUT", onGross) : "0, 0")
                       + ", 1 + k.NARZUT / 100.0, 1, 1 from CENA_KATEGORII k, ARTYKUL a where k.ID_KATEGORII = {} and " + articles
                       + " and not exists (select 1 from CENA_ARTYKULU c where c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = k.ID_CENY)",
                   category);
    if (added > 0 && priced) prices::completeSides(db, "ID_ARTYKULU in (select ID_ARTYKULU from ARTYKUL a where " + articles + ")");
}

// A category that names no columns takes no prices away: false.
bool matchColumns(Server& db, ref article, ref category, bool priced)
{
    if (!anyRow(db, "from CENA_KATEGORII where ID_KATEGORII = {}", category)) return false;
    addMissingColumns(db, sqlText("a.ID_ARTYKULU = {}", article), category, priced);
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {}"
               " and ID_CENY not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII = {})",
               article, category);
    return true;
}

void adjustPrices(Server& db, ref article, ref category)
{
    if (!matchColumns(db, article, category, true)) return;
    db.execute("update ARTYKUL set ID_CENY_DOM = coalesce((select ID_DOMYSLNEJ_CENY from KATEGORIA_ARTYKULU where ID_KATEGORII = {}),"
               " (select min(ID_CENY) from CENA_KATEGORII where ID_KATEGORII = {})) where ID_ARTYKULU = {}"
               " and coalesce(ID_CENY_DOM, 0) not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII = {})",
               category, category, article, category);
}

// The twins in other warehouses know the article by its index, and so do its photos.
void renumber(Server& db, ref article)
{
    const auto indexOf = [&] { return db.value<Text<20>>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", article); };
    const Text<20> former = indexOf();
    articles::giveIndexes(db, article);
    db.call("WU_SynchroArtykuly", article, 2, former);
    if (indexOf() != former) db.call("HX_ZatwierdzArtykul", article, former);
}

Rows moveToCategory(Server& db, const Move& a)
{
    if (!anyRow(db, "from KATEGORIA_ARTYKULU where ID_KATEGORII = {} and ID_MAGAZYNU = {}", a.category, a.warehouse))
        throw Refusal("W tym magazynie nie ma takiej kategorii!");
    for (ref article : readIds(db,
                               "select ID_ARTYKULU from ARTYKUL where +ID_MAGAZYNU = {} and ID_ARTYKULU in "
                                   + articles::chosen(a.article, a.kind, a.user) + " order by NAZWA",
                               a.warehouse)) {
        articleLocks.requireNoForm(db, article, a.user);
        updateRow(db, "ARTYKUL", article, {{"ID_KATEGORII", a.category}});
        adjustPrices(db, article, a.category);
        if (a.newIndexes) renumber(db, article);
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
    else matchColumns(db, a.article, a.category, false);
    return {};
}

struct Category : Group {
    COLUMN(ref, category);
};

// After the category has gained a column.
Rows completeArticles(Server& db, const Category& a)
{
    addMissingColumns(db, sqlText("a.ID_KATEGORII = {}", a.category), a.category, true);
    return {};
}

const Procedure registered[] = {
    {"HX_ZmienKategorie", moveToCategory},
    {"HX_WprowadzCenyDlaArt", giveColumns},
    {"HX_UzupelnijCenyKategorii", completeArticles},
};

}
