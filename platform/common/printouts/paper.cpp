#include "platform/common/printouts/paper.hpp"
#include "platform/common/printouts/pdf.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <numeric>
#include <utility>

namespace {
constexpr double margin = 14, footer = 18, gap = 5, padding = 1.1, shade = 0.92, hairline = 0.75, pale = 0.35;
constexpr double signaturesHeight = 25;
constexpr double leastWords = 38;    // the narrowest column of words that still reads well
constexpr double leastFigures = 17;  // so that the small tables of sums stand column under column
constexpr Pdf::Font plain{}, strong{.bold = true}, caption{.size = 7.5, .grey = pale};

struct Grid {
    double left = margin, size = 8;
    std::vector<double> widths;
    double width() const { return std::reduce(widths.begin(), widths.end()); }
};

class Typesetter {
public:
    Typesetter(Pdf& pdf, const Paper& paper) : pdf(pdf), paper(paper), room(pdf.width() - 2 * margin) {}

    void run()
    {
        const int first = pdf.pages();
        pdf.addPage();
        head();
        parties();
        noted = std::ranges::any_of(paper.notes, [](const Paper::Fact& each) { return !each.value.empty(); });
        for (const auto& each : paper.tables) table(each);
        total();
        for (const auto& each : paper.notes) note(each);
        signatures();
        footers(first);
    }
private:
    // What stands last takes the signatures along: they never have a page to themselves.
    double signaturesAfter(bool isLast) const { return isLast && !paper.signatures.empty() ? signaturesHeight : 0; }

    // True when it had to turn the page.
    bool reserve(double height)
    {
        if (y + height <= pdf.height() - footer) return false;
        pdf.addPage();
        y = margin;
        return true;
    }

    void head()
    {
        constexpr double factsWidth = 78, nameWidth = 42, barHeight = 9, barWidth = 60;
        const double titleWidth = room - factsWidth - gap, factsLeft = margin + room - factsWidth;
        double left = y, right = y;
        left += pdf.write(paper.title, margin, left, titleWidth, {.size = 14, .bold = true});
        if (!paper.number.empty()) left += pdf.write(paper.number, margin, left, titleWidth, {.size = 12}) + 1;
        if (!paper.notice.empty()) left += pdf.write(paper.notice, margin, left, titleWidth, strong) + 1;
        for (const auto& [name, value] : paper.facts) {
            if (value.empty()) continue;
            pdf.write(name, factsLeft, right, nameWidth, {.grey = pale});
            right += pdf.write(value, factsLeft + nameWidth, right, factsWidth - nameWidth, {.align = Pdf::Right}) + 0.4;
        }
        if (pdf.barcode(paper.barcode, {margin, left + 1, barWidth, barHeight}, Pdf::Left)) left += barHeight + 1;
        y = std::max(left, right) + gap;
    }

    void parties()
    {
        if (paper.parties.empty()) return;
        const double count = std::max<double>(paper.parties.size(), 2), width = (room - (count - 1) * gap) / count;
        double x = margin, bottom = y;
        for (const auto& party : paper.parties) {
            double line = y + pdf.write(party.role, x, y, width, caption) + 0.5;
            pdf.rule(x, line, width);
            line += 1 + pdf.write(party.name, x, line + 1, width, {.size = 9.5, .bold = true});
            line += pdf.write(party.details, x, line + 0.5, width, plain);
            bottom = std::max(bottom, line);
            x += width + gap;
        }
        y = bottom + gap;
    }

    // Codes and figures never wrap; the letters shrink until the words have room beside them.
    Grid gridOf(const Paper::Table& table)
    {
        constexpr double smallest = 5.5;
        const auto wordy = std::ranges::count(table.columns, Paper::Column::Words, &Paper::Column::fit);
        Grid grid;
        const double least = wordy ? 0 : leastFigures;
        for (std::size_t i = 0; i < table.columns.size(); ++i)
            grid.widths.push_back(table.columns[i].fit == Paper::Column::Words ? 0 : std::max(least, widest(table, i, grid.size)));
        const double paddings = 2 * padding * double(table.columns.size()), spare = room - paddings - double(wordy) * leastWords;
        const double scale = std::clamp(spare / std::max(grid.width(), 1.0), smallest / grid.size, 1.0);
        grid.size *= scale;
        const double air = std::clamp((spare - grid.width()) / 2 / double(table.columns.size()), 0.0, wordy ? gap / 2 : gap);
        for (double& width : grid.widths) width = width * scale + 2 * padding + air;
        const double rest = room - grid.width();
        for (std::size_t i = 0; i < table.columns.size(); ++i)
            if (table.columns[i].fit == Paper::Column::Words) grid.widths[i] += rest / double(wordy);
        if (!wordy) grid.left += rest;
        return grid;
    }

    double widest(const Paper::Table& table, std::size_t column, double size)
    {
        constexpr double slack = 0.3;
        double width = pdf.widthOf(table.columns[column].header, {.size = size, .bold = true});
        if (!table.total.empty()) width = std::max(width, pdf.widthOf(table.total[column], {.size = size, .bold = true}));
        for (const auto& line : table.lines) width = std::max(width, pdf.widthOf(line[column], {.size = size}));
        return width + slack;
    }

    double heightOf(const Paper::Line& line, const Grid& grid, bool bold)
    {
        double height = 0;
        for (std::size_t i = 0; i < line.size(); ++i)
            height = std::max(height, pdf.heightOf(line[i], grid.widths[i] - 2 * padding, {.size = grid.size, .bold = bold}));
        return height + 2 * padding;
    }

    void cells(const Paper::Line& line, const Paper::Table& table, const Grid& grid, bool bold)
    {
        double x = grid.left, height = 0;
        for (std::size_t i = 0; i < line.size(); ++i) {
            const Pdf::Font font{grid.size, bold, table.columns[i].fit == Paper::Column::Figure ? Pdf::Right : Pdf::Left};
            height = std::max(height, pdf.write(line[i], x + padding, y + padding, grid.widths[i] - 2 * padding, font));
            x += grid.widths[i];
        }
        y += height + 2 * padding;
        pdf.rule(grid.left, y, grid.width(), bold ? 0 : hairline);
    }

    void headers(const Paper::Table& table, const Grid& grid)
    {
        if (!table.caption.empty()) y += pdf.write(table.caption, grid.left, y, grid.width(), strong) + 1;
        Paper::Line line;
        for (const auto& column : table.columns) line.push_back(column.header);
        pdf.fill({grid.left, y, grid.width(), heightOf(line, grid, true)}, shade);
        cells(line, table, grid, true);
    }

    void table(const Paper::Table& table)
    {
        constexpr double headersHeight = 14, lineHeight = 5.5;
        constexpr std::size_t keptTogether = 5;
        const Grid grid = gridOf(table);
        reserve(headersHeight + lineHeight * double(std::min(table.lines.size() + 1, keptTogether)));
        headers(table, grid);
        for (const auto& line : table.lines) {
            const bool isLast = &line == &table.lines.back();
            const double after = (isLast && !table.total.empty() ? lineHeight : 0)
                                 + signaturesAfter(isLast && &table == &paper.tables.back() && paper.total.value.empty() && !noted);
            if (reserve(heightOf(line, grid, false) + after)) headers(table, grid);
            cells(line, table, grid, false);
        }
        if (!table.total.empty()) cells(table.total, table, grid, true);
        y += gap;
    }

    void total()
    {
        constexpr double height = 8;
        constexpr Pdf::Font font{.size = 11, .bold = true, .align = Pdf::Right};
        if (paper.total.value.empty()) return;
        reserve(2 * height + signaturesAfter(!noted));
        const std::string line = paper.total.name + ":  " + paper.total.value;
        const double width = pdf.widthOf(line, font) + gap;
        pdf.fill({margin + room - width, y, width, height}, shade);
        pdf.write(line, margin, y + (height - pdf.heightOf(line, room, font)) / 2, room - gap / 2, font);
        y += height + gap / 2;
    }

    void note(const Paper::Fact& note)
    {
        constexpr double nameWidth = 36;
        if (note.value.empty()) return;
        const bool isLast =
            std::all_of(&note + 1, paper.notes.data() + paper.notes.size(), [](const Paper::Fact& each) { return each.value.empty(); });
        const std::vector<std::string> paragraphs = split(replaced(note.value, "\r", ""), '\n');
        bool named = false;
        for (const std::string& paragraph : paragraphs) {
            reserve(pdf.heightOf(paragraph, room - nameWidth, plain) + signaturesAfter(isLast && &paragraph == &paragraphs.back()));
            if (!std::exchange(named, true)) pdf.write(note.name, margin, y, nameWidth, {.grey = pale});
            y += pdf.write(paragraph, margin + nameWidth, y, room - nameWidth, plain);
        }
        y += 1;
    }

    void signatures()
    {
        constexpr double width = 62, space = 20;
        if (paper.signatures.empty()) return;
        reserve(signaturesHeight);
        const double step = (room - width) / std::max<double>(paper.signatures.size() - 1, 1);
        double x = margin;
        for (const auto& [role, person] : paper.signatures) {
            pdf.write(person, x, y + space - gap, width, {.align = Pdf::Centre, .lines = 1});
            pdf.rule(x, y + space, width, pale);
            pdf.write(role, x, y + space + 1, width, {.size = caption.size, .align = Pdf::Centre, .grey = pale});
            x += step;
        }
    }

    void footers(int first)
    {
        const double line = pdf.height() - margin;
        for (int page = first; page < pdf.pages(); ++page) {
            pdf.turnTo(page);
            pdf.rule(margin, line, room, hairline);
            pdf.write(paper.heading(), margin, line + 1, room, caption);
            pdf.write(fmt::format("Strona {} z {}", page - first + 1, pdf.pages() - first), margin, line + 1, room,
                      {.size = caption.size, .align = Pdf::Right, .grey = pale});
        }
    }

    Pdf& pdf;
    const Paper& paper;
    const double room;
    double y = margin;
    bool noted = false;  // notes stand between the total and the signatures
};
}

std::string pdfOf(const std::vector<Paper>& papers)
{
    Pdf pdf(papers.at(0).landscape);
    for (const Paper& paper : papers) Typesetter(pdf, paper).run();
    return pdf.bytes(papers[0].heading());
}
