// A small table of sums that is only read.
#pragma once
#include "platform/kadris/window.hpp"
#include <deque>

class FigureTable : public Component {
public:
    struct Heading {
        text caption;
        const char* picture = "@n-16_`2";
    };
    FigureTable(Window&, std::vector<Heading> columns);
    Node place() override { return cells; }

    // In the window's constructor, before its layout.
    void heading(text caption);
    void line(text caption, const std::vector<Field>& figures, bool bold = false);  // a column each; no field leaves a gap
    void hideColumn(std::size_t place);                                             // from 0
    void withhold(std::initializer_list<Field> figures);
private:
    std::vector<Heading> columns;
    std::deque<Label> labels;
    std::deque<Entry> entries;
    std::vector<std::vector<Control*>> ofColumn;
    Node cells;
};
