#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/prices/prices.hpp"
#include <fmt/format.h>

namespace articles {
namespace {

// An index that another warehouse knows would make the two the same article.
void giveIndex(Server& db, ref article, const Counter& counter, const std::string& column, text mask)
{
    if (!contains(mask, "#")) return;
    auto taken = [&](const std::string& index) {
        return anyRow(db,
                      "from ARTYKUL where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY = {})"
                      " and "
                          + column + " = {}",
                      counter.company, index);
    };
    updateRow(db, "ARTYKUL", article, {{column, nextByMask(db, counter, CLIP(mask), taken)}});
}

}

std::string chosen(ref article, int kind, ref user) { return kind ? marked(kind, user) : sqlText("({})", article); }

std::string nextByMask(Server& db, const Counter& counter, text mask, const std::function<bool(const std::string&)>& taken)
{
    std::size_t from = mask.find('#'), to = std::min(mask.find_first_not_of('#', from), mask.size());
    if (from == text::npos) throw Refusal("Format " + std::string(mask) + " nie zawiera miejsca na numer kolejny (#)!");
    const std::string columns = "ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES";
    std::string key = sqlText("{}, {}, {}, {}, 0", std::int64_t(counter.company), std::int64_t(counter.warehouse), +counter.series,
                              std::int64_t(counter.category));
    auto number = db.value<std::int64_t>("select NUMER from NUMERACJA where (" + columns + ") = (" + key + ")");
    std::string made;
    do {
        made = fmt::format("{}{:0{}}{}", mask.substr(0, from), ++number, to - from, mask.substr(to));
        if (made.size() > mask.size()) throw Refusal("Skończyły się wolne numery w formacie " + std::string(mask) + "!");
    } while (taken(made));
    db.execute("insert or replace into NUMERACJA (" + columns + ", NUMER) values (" + key + ", {})", number);
    return made;
}

void giveIndexes(Server& db, ref article)
{
    for (auto& [company, warehouse, category, catalogueMask, tradeMask] : db.select<ref, ref, ref, std::string, std::string>(
             "select m.ID_FIRMY, a.ID_MAGAZYNU, a.ID_KATEGORII, k.MASKA_I_KATALOG, k.MASKA_I_HANDL from ARTYKUL a"
             " join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII"
             " where a.ID_ARTYKULU = {}",
             article)) {
        giveIndex(db, article, {catalogueIndex, company, warehouse, category}, "INDEKS_KATALOGOWY", catalogueMask);
        giveIndex(db, article, {tradeIndex, company, warehouse, category}, "INDEKS_HANDLOWY", tradeMask);
    }
}

void setPurchasePrice(Server& db, ref article, const Amount& price)
{
    updateRow(db, "ARTYKUL", article, {{"CENA_ZAKUPU_NETTO", price.net}, {"CENA_ZAKUPU_BRUTTO", price.gross}, {"DATA_ZM_CZ", TODAY()}});
    std::string currency = CLIP(db.value<std::string>("select SYM_WAL from ARTYKUL where ID_ARTYKULU = {}", article));
    if (decimal rate = currency.empty() ? 0 : prices::rateBefore(db, currency, TODAY()); rate > 0)
        updateRow(db, "ARTYKUL", article, {{"C_ZAKUPU_NETTO_WAL", price.net / rate}, {"C_ZAKUPU_BRUTTO_WAL", price.gross / rate}});
}

}
