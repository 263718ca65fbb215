#include "platform/common/dialogs/groupchange.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/subjects.hpp"

namespace {

void eachControl(const Node& node, void (*change)(Control&))
{
    if (node.control) change(*node.control);
    for (const Node& part : node.parts) eachControl(part, change);
}

void append(std::string& list, const std::string& item)
{
    if (!item.empty()) list += (list.empty() ? "" : ", ") + item;
}

}

GroupChange::Line::Line(Window& window, text caption, Assignment assignment)
    : Box(window, caption, ticked, {.tip = "Zaznacz opcję w celu aktualizacji pola."}), assignment(std::move(assignment))
{}

void GroupChange::Line::forbid(text right)
{
    eachControl(row(Box, *value), [](Control& control) { control.disabled = true; });
    Box.tip = missingRight(right);
}

void GroupChange::Line::hide()
{
    eachControl(row(Box, *value), [](Control& control) { control.hidden = true; });
}

GroupChange::Line& GroupChange::entry(text caption, Field field, const Setup& setup)
{
    if (setup.lines) controls.push_back(std::make_unique<Memo>(owner, "", field, setup));
    else controls.push_back(std::make_unique<Entry>(owner, "", field, setup));
    return line(caption, *controls.back(), {field});
}

GroupChange::Line& GroupChange::choice(text caption, Field field, text choices)
{
    return line(caption, *controls.emplace_back(std::make_unique<DropList>(owner, "", field, choices)), {field});
}

GroupChange::Line& GroupChange::line(text caption, Node value, std::vector<Field> written)
{
    Line& added = lines.emplace_back(owner, caption, [this, written] {
        std::string list;
        for (const Field& field : written) append(list, std::string(record.nameOf(field)) + "=" + literalOf(field.value()));
        return list;
    });
    added.value = std::move(value);
    // A value is named after its box, for whoever cannot see that they stand side by side.
    const Node* first = &*added.value;
    while (!first->control && !first->parts.empty()) first = &first->parts[0];
    if (first->control && first->control->tip.empty()) first->control->tip = "Nowa wartość: " + replaced(caption, "&", "");
    for (const Field& field : written)
        for (const ref warehouse : warehouses)
            if (const text column = record.nameOf(field); !mayWrite(table, column, warehouse)) added.forbid(rightOfColumn(table, column));
    return added;
}

Node GroupChange::page()
{
    Node shown = grid(2);
    for (; placed < lines.size(); ++placed) shown.parts.insert(shown.parts.end(), {lines[placed].Box, *lines[placed].value});
    return shown;
}

std::string GroupChange::assignments() const
{
    std::string list;
    for (const Line& one : lines)
        if (one.ticked && one.Box.enabled()) append(list, one.assignment());
    return list;
}

std::string markedAndFree(text keyColumn, int32 marks)
{
    return std::string(keyColumn) + " in (" + markedSelect(marks) + ") and SEMAFOR is null";
}

void tellSkipped(text table, text keyColumn, int32 marks, const std::string& rows)
{
    const std::string marked = std::string(keyColumn) + " in (" + markedSelect(marks) + ")";
    const std::string skipped = subjectsOf(table, "SEMAFOR is not null and " + (rows.empty() ? marked : rows),
                                           "rtrim(" + namesOf(table) + ") || HX_Func_KtoOtworzyl(SEMAFOR)");
    if (skipped.empty()) return;
    unmarkAmong(marks, "select " + std::string(keyColumn) + " from " + std::string(table) + " where " + markedAndFree(keyColumn, marks));
    MSG_OSTRZEZENIE("Pominięto zapisy, które są właśnie poprawiane:|" + skipped);
}
