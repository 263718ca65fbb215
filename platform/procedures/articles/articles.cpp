#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include <fmt/format.h>

namespace articles {
namespace {

const std::string counterColumns = "ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES";

std::string keyOf(const Counter& counter)
{
    return sqlText("{}, {}, {}, {}, 0", std::int64_t(counter.company), std::int64_t(counter.warehouse), +counter.series,
                   std::int64_t(counter.category));
}

}

std::string chosen(ref article, int kind, ref user) { return kind ? marked(kind, user) : sqlText("({})", article); }

std::int64_t lastNumber(Server& db, const Counter& counter)
{
    return db.value<std::int64_t>("select NUMER from NUMERACJA where (" + counterColumns + ") = (" + keyOf(counter) + ")");
}

void setLastNumber(Server& db, const Counter& counter, std::int64_t number)
{
    db.execute("insert or replace into NUMERACJA (" + counterColumns + ", NUMER) values (" + keyOf(counter) + ", {})", number);
}

Numbered peekByMask(Server& db, const Counter& counter, text mask, const IsTaken& taken)
{
    std::size_t from = mask.find('#'), to = std::min(mask.find_first_not_of('#', from), mask.size());
    if (from == text::npos) throw Refusal("Format " + std::string(mask) + " nie zawiera miejsca na numer kolejny (#)!");
    Numbered made{.number = lastNumber(db, counter)};
    do {
        made.shown = fmt::format("{}{:0{}}{}", mask.substr(0, from), ++made.number, to - from, mask.substr(to));
        if (made.shown.size() > mask.size()) throw Refusal("Skończyły się wolne numery w formacie " + std::string(mask) + "!");
    } while (taken(made.shown));
    return made;
}

Numbered nextByMask(Server& db, const Counter& counter, text mask, const IsTaken& taken)
{
    Numbered made = peekByMask(db, counter, mask, taken);
    setLastNumber(db, counter, made.number);
    return made;
}

std::string bareUnit(text abbreviation)
{
    std::string bare = CLIP(abbreviation);
    if (bare.ends_with('.')) bare.pop_back();
    return bare;
}

void copyUnits(Server& db, ref article, ref copy)
{
    for (const std::string column : {"ID_JEDNOSTKI_ZAK", "ID_JEDNOSTKI_SPRZ", "ID_JEDNOSTKI_REF", "IND_KAT_TOWAR_ZAST"})
        db.execute("update ARTYKUL set " + column + " = (select " + savedColumn("ARTYKUL", column)
                       + " from ARTYKUL where ID_ARTYKULU = {}) where ID_ARTYKULU = {}",
                   article, copy);
    const std::string units = savedRows("JEDNOSTKA");
    for (ref unit : readIds(db, "select ID_JEDNOSTKI from " + units + " where ID_ARTYKULU = {}", article)) {
        const ref own = copyRow(db, "JEDNOSTKA", unit, {{"ID_ARTYKULU", copy}}, units);
        db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI = {} where ID_ARTYKULU = {} and ID_JEDNOSTKI = {}", own, copy, unit);
        for (const std::string role : {"ID_JEDNOSTKI", "ID_JEDNOSTKI_ZAK", "ID_JEDNOSTKI_SPRZ", "ID_JEDNOSTKI_REF"})
            db.execute("update ARTYKUL set " + role + " = {} where ID_ARTYKULU = {} and " + role + " = {}", own, copy, unit);
    }
}

void dropTakenCodes(Server& db, ref article)
{
    const std::string another = " where o.ID_MAGAZYNU = ARTYKUL.ID_MAGAZYNU and o.ID_ARTYKULU <> ARTYKUL.ID_ARTYKULU and o.";
    const std::string itself = sqlText(") and ID_ARTYKULU = {}", article);
    db.run("update ARTYKUL set PLU = 0 where PLU > 0 and exists (select 1 from ARTYKUL o" + another + "PLU = ARTYKUL.PLU" + itself);
    db.run("update ARTYKUL set KOD_KRESKOWY = '' where exists (select 1 from KOD_KRESKOWY o" + another
           + "KOD_KRESKOWY = ARTYKUL.KOD_KRESKOWY" + itself);
}

void setPurchasePrice(Server& db, ref article, const Amount& price)
{
    updateRow(db, "ARTYKUL", article, {{"CENA_ZAKUPU_NETTO", price.net}, {"CENA_ZAKUPU_BRUTTO", price.gross}, {"DATA_ZM_CZ", TODAY()}});
    std::string currency = CLIP(db.value<std::string>("select SYM_WAL from ARTYKUL where ID_ARTYKULU = {}", article));
    if (decimal rate = currency.empty() ? 0 : prices::rateBefore(db, currency, TODAY()); rate > 0)
        updateRow(db, "ARTYKUL", article, {{"C_ZAKUPU_NETTO_WAL", price.net / rate}, {"C_ZAKUPU_BRUTTO_WAL", price.gross / rate}});
}

}
