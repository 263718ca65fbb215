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
    enum Asked : byte {
        always,
        onceSaved,   // whoever may add a record gives a new one what he likes
        onceGiven,   // and a saved one that has none yet gets it from whoever may change it
        byItsPicker  // everybody may choose some of its values, and the picker offers only those
    };
    text table, right, columns;  // parted by blanks
    Asked asked = always;
};
std::span<const GuardedColumns> guardedColumns();
text rightOfColumn(text table, text column);  // empty = none of its own
bool mayWrite(text table, text column, ref place = 0, ref type = 0);

// Such a column in a buffer, which knows its warehouse, its type and whether it is new. A form asks again after each event.
class GuardedField {
public:
    GuardedField(const FILEMANAGER&, const Field& column);
    explicit operator bool() const { return guard; }
    bool hasPicker() const { return guard && guard->asked == GuardedColumns::byItsPicker; }
    text missing();  // the right that the user lacks; empty = he may write it
private:
    ref typeOfOrder();
    const GuardedColumns* guard;
    Field column, id, state, place, type, side, firm;
    ref sideOfType = 0, firmOfType = 0, orderType = 0;  // as they were looked up last
};
inline bool mayWrite(const FILEMANAGER& record, const Field& column) { return GuardedField(record, column).missing().empty(); }
// For a window that writes the column of many records, wherever they lie: what its field tells by `forbidden`.
std::string lackingEverywhere(text table, text column);
// What the user could not have typed into this copy becomes what a new record would begin with.
void bringWithinRights(FILEMANAGER& copy, const Record& fresh);

// A position is priced by the rules of the document that it lies on.
struct PricedOn {
    ref warehouse;
    text kind, valuation;    // RODZAJ_DOKUMENTU and WYCENA
    bool invoiced = false;   // the position is one of a commercial document too
    bool corrected = false;  // by a correction
};
text missingForPrice(const PricedOn&);  // the right that the user lacks; empty = he may type it
text missingForDiscount(const PricedOn&);
