#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include <algorithm>
#include <set>
#include <utility>

namespace article_form {

// A failure throws: rows that were not read must never be put back as none.
PriceRows::Rows PriceRows::stored()
{
    Rows rows;
    for (const CenaArtykulu& row : database().records<CenaArtykulu>("select * from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU))
        rows[row.ID_CENY] = row;
    return rows;
}

void PriceRows::begin() { toRestore = left = stored(); }

void PriceRows::noteOthers(const std::function<bool(ref)>& ours)
{
    const Rows now = stored();
    auto valuesIn = [](const Rows& rows, ref column) {
        auto found = rows.find(column);
        return found == rows.end() ? std::vector<Value>() : Record(found->second).values();
    };
    std::set<ref> columns;
    for (const Rows* rows : {&now, &std::as_const(left)})
        for (const auto& [column, row] : *rows) columns.insert(column);
    for (ref column : columns) {
        if (ours(column) || valuesIn(now, column) == valuesIn(left, column)) continue;
        const bool addedByForm = left.contains(column) && !toRestore.contains(column);
        if (!now.contains(column)) toRestore.erase(column);
        else if (!addedByForm) toRestore[column] = now.at(column);
    }
}

bool PriceRows::change(text call)
{
    return inTransaction([&] {
        noteOthers([](ref) { return false; });
        if (!runSql(call)) return false;
        left = stored();
        return true;
    });
}

bool PriceRows::changedIn(ref edited)
{
    return inTransaction([&] {
        std::set<ref> ours{edited};
        for (auto [computed] : database().select<ref>("select ID_CENY from CENA where ID_CENY_ZAL > 0")) ours.insert(computed);
        noteOthers([&](ref column) { return ours.contains(column); });
        left = stored();
        return true;
    });
}

bool PriceRows::movedByOthers() const
{
    const Rows now = stored();
    return std::ranges::any_of(left, [&](const auto& row) {
        const auto found = now.find(row.first);
        return found != now.end() && found->second.CENA_NETTO != row.second.CENA_NETTO;
    });
}

bool PriceRows::restore()
{
    return inTransaction([&] {
        noteOthers([](ref) { return false; });
        if (!runSql(sqlText("delete from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU))) return false;
        return std::ranges::all_of(toRestore, [](const auto& row) { return (CENART = row.second).insert() == 0; });
    });
}

}
