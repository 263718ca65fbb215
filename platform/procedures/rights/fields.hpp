// Which right a single field needs beside that for its record: the one table of it. The form that greys a field asks here, and so does all
// that brings values otherwise than by hand, as copies, files, the clipboard, the collector and group changes: could this user have typed
// it? What he could not becomes what the program would propose, or is refused and named. Where the program itself changes a value nobody
// needs a right.
//
// `place` is the warehouse of the record at hand, `type` that of its document.
#pragma once
#include "platform/tables/record.hpp"
#include <span>

struct GuardedColumns {
    text table, right, columns;  // parted by blanks
};
std::span<const GuardedColumns> guardedColumns();
text rightOfColumn(text table, text column);  // empty = none of its own
bool mayWrite(text table, text column, ref place = 0, ref type = 0);
bool mayWrite(const FILEMANAGER&, const Field& column, ref place = 0, ref type = 0);
// What the user could not have typed into this copy becomes what a new record would begin with.
void bringWithinRights(FILEMANAGER& copy, const Record& fresh, ref place = 0);

// A position is priced by the rules of the document that it lies on.
struct PricedOn {
    ref warehouse;
    text kind, valuation;    // RODZAJ_DOKUMENTU and WYCENA
    bool invoiced = false;   // the position is one of a commercial document too
    bool corrected = false;  // by a correction
};
text missingForPrice(const PricedOn&);  // the right that the user lacks; empty = he may type it
text missingForDiscount(const PricedOn&);
