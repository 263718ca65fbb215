// Rows that the current user has marked, in table ZAZNACZONE. A failure is shown in a warning.
//
// Each list has marks of its own (MarkSet), and all functions below speak of the set that the calling thread sees: that of the list on top of
// it, or else of the list or the piece of work that it was opened from. A thread without any sees those of the register opened last.
// Procedures, printouts and the companies' slots find that set, and no other, under its kind and the user.
#pragma once
#include "platform/tables/zaznaczone.hpp"
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

// Empty marks that hide the former ones of the kind while it lives: of a list (kadris/lists.hpp does it), or of work that marks rows for a
// procedure or asks a picker for several:
//   const MarkSet chosen(MarkKind::warehouses);
//   if (picked(MAGAZYN_BRW, GLO::ID_FIRMY)) use(markedIds(MarkKind::warehouses));
class MarkSet {
public:
    enum Owner : byte { ofRegister, ofPicker, ofWork };
    explicit MarkSet(int32 kind, Owner = ofWork);
    ~MarkSet();
    MarkSet(const MarkSet&) = delete;
    // The answer of a picker: its marks go to the work that waits for them on the thread, if there is one.
    void handOn(int32 thread);
private:
    friend struct MarkSets;
    const int32 kind, thread;
    const Owner owner;
    int32 rows;  // under this number they rest
};

// The rows that are marked now, as a number below 0 which criteria keep in place of a row's id. Later marks do not change them.
// In a program that does not know the number, as from a saved filter, it stands for those that are marked when the condition is made.
ref rowsMarkedNow(int32 kind);
std::string selectMarkedThen(int32 kind, ref rows);  // as markedSelect; empty for a row's own id

void ZAZNACZSQL(int32 kind, ref id, ref id2 = 0);
void ODZNACZSQL(int32 kind, ref id);
void ODZNACZALLSQL(int32 kind);
void unmarkAmong(int32 kind, text select);  // the rows whose ids `select` gives: those that are done
int32 ILEZAZNACZONYCH(int32 kind);
bool isMarked(int32 kind, ref id);
std::vector<ref> markedIds(int32 kind);         // in order of marking
std::vector<ref> markedOr(int32 kind, ref id);  // the marked ones, else `id`, else none
std::string markedSelect(int32 kind);           // "select ID from ZAZNACZONE where …", to stand in "in (…)"

// Mark, or turn the marks of, exactly the rows of `select`; `keyColumn` ("A.ID_ARTYKULU") is one of its columns.
// They answer how many are marked afterwards. Many rows take several steps, and `goesOn` is asked between them: false ends the work and
// removes all marks of the kind, earlier ones too.
using MarkingStep = std::function<bool(std::int64_t done, std::int64_t all)>;
int32 ZAZNACZALLSQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn = {});
int32 INWERSJASQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn = {});
