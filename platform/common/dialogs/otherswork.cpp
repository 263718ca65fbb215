#include "platform/common/dialogs/otherswork.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

std::optional<std::string> changesOver(const std::string& row, const std::vector<TypedColumn>& columns)
{
    std::string changes, names;
    for (const auto& [column, caption, atOpening, typed] : columns) {
        const std::string was = CLIP(textOf(atOpening)), mine = CLIP(textOf(typed));
        if (mine == was) continue;
        changes += (changes.empty() ? "" : ", ") + std::string(column) + "=" + literalOf(typed);
        const std::string theirs = CLIP(textOf(firstValue("select " + std::string(column) + " from " + row).value_or(atOpening)));
        if (theirs != was && theirs != mine) names += "|" + std::string(caption);
    }
    if (!names.empty() && !confirmed("Ktoś inny zmienił w międzyczasie:" + names + "||Czy zastąpić to tym, co jest w tym oknie?"))
        return std::nullopt;
    return changes;
}
