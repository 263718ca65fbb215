// The fields of a window that changes many rows at once. Each has a box, and only the ticked ones are written.
//   Kontrahent values;  GroupChange Fields{*this, values};
//   Fields.entry("&Limit kupiecki", values.LIMIT_KUPIECKI);  Fields.yesNo("Zgoda", values.ZGODA);  Node first = Fields.page();
//   "update KONTRAHENT set " + Fields.assignments() + " where " + markedAndFree("ID_KONTRAHENTA", kind)
#pragma once
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include <deque>

class GroupChange {
public:
    using Assignment = std::function<std::string()>;  // "A=1, B=2"; empty = nothing to write
    class Line {
    public:
        Line(Window&, text caption, Assignment);
        void forbid(text right);  // greys the box and its value
        void hide();
        byte ticked = 0;
        Check Box;
        Assignment assignment;
        std::optional<Node> value;
    };
    static constexpr text nothingTicked = "Proszę zaznaczyć pola do aktualizacji!";

    // The values are fields of a group of the table, so that they have the names and widths of its columns. A column that the
    // user may not write in each of the records' warehouses stays grey, as in their form.
    template <class Table> GroupChange(Window& window, Table& values, std::vector<ref> warehouses = {0})
        : owner(window), record(values), table(Table::table), warehouses(std::move(warehouses))
    {}
    Line& entry(text caption, Field, const Setup& = {});  // several lines high with Setup::lines
    Line& choice(text caption, Field, text choices);      // as a DropList takes them
    Line& yesNo(text caption, Field field) { return choice(caption, field, "Tak|#1|Nie|#0"); }
    Line& line(text caption, Node value, std::vector<Field> written);  // for controls of the window's own, without captions
    Node page();                                                       // the lines added since the last page

    std::string assignments() const;  // of the ticked lines
private:
    Window& owner;
    Record record;
    text table;
    std::vector<ref> warehouses;
    std::deque<Line> lines;
    std::vector<std::unique_ptr<Control>> controls;
    std::size_t placed = 0;
};

// Condition on the user's marked rows that nobody is editing.
std::string markedAndFree(text keyColumn, int32 marks);
// Afterwards: names those that somebody is editing. If there are any, only they stay marked, so that the change can be made again for them.
// `rows` is a condition; at first it is that on the marked rows.
void tellSkipped(text table, text keyColumn, int32 marks, const std::string& rows = "");
