// Catalogue and trade indexes by the masks of a category.
#include "platform/procedures/articles/articles.hpp"

namespace articles {
namespace {

// An index that another warehouse knows would make the two the same article.
Numbered takeIndex(Server& db, const Counter& counter, text mask)
{
    if (!contains(mask, "#")) return {};
    const std::string column = counter.series == catalogueIndex ? "INDEKS_KATALOGOWY" : "INDEKS_HANDLOWY";
    return nextByMask(db, counter, CLIP(mask), [&](const std::string& index) {
        return anyRow(db, "from ARTYKUL where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY = {}) and " + column + " = {}",
                      counter.company, index);
    });
}

struct Proposal : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(ref,      category);
    COLUMN(Text<20>, catalogueMask);
    COLUMN(Text<20>, tradeMask);
    COLUMN(Text<20>, catalogue);
    COLUMN(Text<20>, trade);
};

// Fills the empty ones. Answers both indexes, then their numbers: 0 where none was taken.
Rows propose(Server& db, const Proposal& a)
{
    auto filled = [&](Series series, text mask, const Text<20>& given) {
        return given.blank() ? takeIndex(db, {series, a.company, a.warehouse, a.category}, mask) : Numbered{given};
    };
    Numbered catalogue = filled(catalogueIndex, a.catalogueMask, a.catalogue), trade = filled(tradeIndex, a.tradeMask, a.trade);
    return Rows::of(catalogue.shown, trade.shown, catalogue.number, trade.number);
}

struct Return : Group {
    COLUMN(ref,          company);
    COLUMN(ref,          warehouse);
    COLUMN(int32,        series);
    COLUMN(ref,          category);
    COLUMN(int32,        period);
    COLUMN(std::int64_t, number);
};

// Only the last number of its series returns.
Rows giveBack(Server& db, const Return& a)
{
    const Counter counter{Series(a.series), a.company, a.warehouse, a.category};
    if (a.number > 0 && lastNumber(db, counter) == a.number) setLastNumber(db, counter, a.number - 1);
    return {};
}

const Procedure registered[] = {{"QZ_NadajIndeksKatalogowy", propose}, {"CofnijNumeracje", giveBack}};

}

void giveIndexes(Server& db, ref article)
{
    for (auto& [company, warehouse, category, catalogueMask, tradeMask] : db.select<ref, ref, ref, std::string, std::string>(
             "select m.ID_FIRMY, a.ID_MAGAZYNU, a.ID_KATEGORII, k.MASKA_I_KATALOG, k.MASKA_I_HANDL from ARTYKUL a"
             " join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII"
             " where a.ID_ARTYKULU = {}",
             article)) {
        if (Numbered index = takeIndex(db, {catalogueIndex, company, warehouse, category}, catalogueMask); index.number)
            updateRow(db, "ARTYKUL", article, {{"INDEKS_KATALOGOWY", index.shown}});
        if (Numbered index = takeIndex(db, {tradeIndex, company, warehouse, category}, tradeMask); index.number)
            updateRow(db, "ARTYKUL", article, {{"INDEKS_HANDLOWY", index.shown}});
    }
}

}
