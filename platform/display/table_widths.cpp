// The widths of a list's columns: first what their contents need, then what they were declared with, and the rest to the texts.
#include "platform/display/table.hpp"
#include <numeric>

using screen::Align, screen::ColumnState;

namespace qt {
namespace {

constexpr int flexibleFrom = 16, longestText = 60, fewestFigures = 6, fewestLetters = 4;  // characters

int sum(const std::vector<int>& all) { return std::reduce(all.begin(), all.end()); }

// Adds `pixels`, which may be negative, in the proportion of the weights.
void shareOut(int pixels, std::vector<int>& widths, const std::vector<int>& weights)
{
    for (int left = sum(weights), column = 0; left > 0; left -= weights[column++]) {
        int share = pixels * weights[column] / left;
        widths[column] += share;
        pixels -= share;
    }
}

}

int Table::naturalWidth(int column) const
{
    const ColumnState& state = list->columns[column];
    if (state.width <= 0) return 0;
    return std::max(characters(font(), state.width), state.icon ? iconSide : 0) + 2 * cellPadding + 1;
}

// Measuring is slow, so only texts that are nearly the longest of their column are.
void Table::measureContents(const screen::ListState& before)
{
    bool sameColumns = std::ranges::equal(list->columns, before.columns, {}, &ColumnState::header, &ColumnState::header);
    if (!sameColumns) sizedByHand = false;
    if (!sameColumns || list->font != before.font || list->fontSize != before.fontSize) contents.assign(list->columns.size(), 0);
    else if (list->rows == before.rows) return;
    QFont bold = font();
    bold.setBold(true);
    const QFontMetrics metrics[] = {fontMetrics(), QFontMetrics(bold)};
    for (std::size_t column = 0; column < contents.size(); ++column) {
        std::size_t longest = 0;
        for (const auto& row : list->rows)
            if (column < row->cells.size()) longest = std::max(longest, row->cells[column].text.size());
        int tries = list->columns[column].align == Align::Left && longest >= flexibleFrom ? 8 : 2;
        for (std::size_t length = longest; length > 0 && length + 3 > longest; --length)
            for (const auto& row : list->rows) {
                if (column >= row->cells.size() || row->cells[column].text.size() != length || --tries < 0) continue;
                const screen::Cell& cell = row->cells[column];
                contents[column] = std::max(contents[column], metrics[cell.bold].horizontalAdvance(str(cell.text)));
            }
    }
}

int Table::neededWidth(int column) const
{
    const ColumnState& state = list->columns[column];
    int natural = naturalWidth(column);
    if (!natural || state.byHand || list->tree || state.width < fewestLetters || column == list->editedColumn) return natural;
    int header = 0;
    for (const QString& line : str(state.header).split(u'\n')) header = std::max(header, fontMetrics().horizontalAdvance(line));
    int least = characters(font(), std::min(state.width, state.align == Align::Left ? fewestLetters : fewestFigures));
    int content = std::min(contents[column] + characters(font(), 1), characters(font(), std::max(state.width, longestText)));
    if (state.icon) content += iconSide + cellPadding;
    if (!state.group.empty()) least = natural - 2 * cellPadding - 1;  // the header above must fit too
    return std::max({header + (state.sorted ? sortMarkWidth : 0) + 2, least, content}) + 2 * cellPadding + 1;
}

bool Table::flexible(int column) const
{
    const ColumnState& state = list->columns[column];
    return column == treeColumn() || (state.align == Align::Left && state.width >= flexibleFrom && !state.byHand);
}

void Table::fitColumns()
{
    int count = int(list->columns.size());
    widths.resize(count);
    if (sizedByHand) {
        for (int column = 0; column < count; ++column)
            if (list->columns[column].byHand) widths[column] = naturalWidth(column);
        return;
    }
    std::vector<int> lacking(count), yielding(count), texts(count);
    for (int column = 0; column < count; ++column) {
        widths[column] = neededWidth(column);
        lacking[column] = std::max(0, naturalWidth(column) - widths[column]);
        if (!flexible(column)) continue;
        yielding[column] = std::max(0, widths[column] - (list->tree ? iconSide : naturalWidth(column) * 3 / 4));
        texts[column] = contents[column] + 1;
    }
    int slack = viewport()->width() - sum(widths);
    if (slack < 0) {
        // Texts are cut a little when that spares the person scrolling sideways.
        if (list->tree || -slack <= sum(yielding) / 4) shareOut(std::max(slack, -sum(yielding)), widths, yielding);
        return;
    }
    int restored = std::min(slack, sum(lacking));
    shareOut(restored, widths, lacking);
    shareOut(slack - restored, widths, texts);
}

}
