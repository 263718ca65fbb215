// Numbers of documents. A series is a row of NUMERACJA, its counter the last figure used.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/tables/format_numeracji.hpp"
#include "platform/tables/numeracja.hpp"

namespace numbering {
using enum Numeracja::Kind;
using enum FormatNumeracji::Mode;
using enum FormatNumeracji::Restart;
inline constexpr text pending = "<auto>";

struct Subject {  // what is being numbered
    int kind;
    ref company, warehouse, type;
    date day;
};
struct Format {
    std::string pattern;  // # figure, RRRR RR MM date, MAG the warehouse's symbol
    bool perWarehouse = false;
    int mode = byHand;
    int restart = never;
    bool operator==(const Format&) const = default;
};
struct Number {
    std::string shown;
    int figure = 0;
};

Format formatOf(Server&, const Subject&);  // the warehouse's own, else the company's; by hand when there is none
std::string spell(text pattern, int figure, date, text warehouseSymbol);
// The next number that no document bears; "<auto>" when the format is not automatic.
Number take(Server&, const Subject&, const Format&);
inline Number take(Server& db, const Subject& subject) { return take(db, subject, formatOf(db, subject)); }
void giveBack(Server&, const Subject&, int figure);  // only the last one of its series returns

// Purchases, told by their contractor, bear the supplier's numbers. A type of 0 means any.
bool isTaken(Server&, const Subject&, text number, ref except = 0, ref contractor = 0);
void refuseTaken(Server&, const Subject&, text number, ref except = 0, ref contractor = 0);
}
