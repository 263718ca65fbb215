#include "platform/common/dialogs/figures.hpp"
#include <algorithm>

FigureTable::FigureTable(Window& window, std::vector<Heading> headings)
    : Component(window), columns(std::move(headings)), cells(grid(int(columns.size()) + 1, stretch()))
{
    for (const Heading& column : columns) {
        cells.parts.emplace_back(labels.emplace_back(owner, column.caption));
        ofColumn.push_back({&labels.back()});
    }
}

void FigureTable::heading(text caption) { line(caption, std::vector<Field>(columns.size()), true); }

void FigureTable::line(text caption, const std::vector<Field>& figures, bool bold)
{
    cells.parts.emplace_back(labels.emplace_back(owner, caption, Setup{.bold = bold}));
    for (std::size_t at = 0; at < columns.size(); ++at) {
        if (!figures[at]) {
            cells.parts.push_back(stretch());
            continue;
        }
        const Setup shown{.bold = bold, .picture = columns[at].picture, .readOnly = true, .skipped = true};
        Entry& figure = entries.emplace_back(owner, "", figures[at], shown);
        figure.tip = std::string(caption) + ": " + replaced(columns[at].caption, "\n", " ");
        cells.parts.emplace_back(figure);
        ofColumn[at].push_back(&figure);
    }
}

void FigureTable::hideColumn(std::size_t place)
{
    for (Control* cell : ofColumn[place]) cell->hidden = true;
}

void FigureTable::withhold(std::initializer_list<Field> figures)
{
    for (Entry& entry : entries)
        if (std::ranges::count(figures, entry.variable)) entry.hidden = true;
}
