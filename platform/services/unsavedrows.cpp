#include "platform/services/unsavedrows.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

void UnsavedRows::begin(text ofTable, ref ofRow)
{
    table = ofTable;
    row = ofRow;
    noting.emplace(table, row);
}

bool UnsavedRows::any() const
{
    return noting
           && one<bool>("select 1 from T_KARTOTEKA where FORMULARZ={} and TABELA<>'CENA_ARTYKULU' limit 1",
                        UnsavedForm::nameOf(table, row));
}

bool UnsavedRows::givenUp() const
{
    return MESSAGE("Zmiany dołączonych danych (np. jednostek, kodów, kontaktów) zostaną cofnięte.|Czy zamknąć okno bez zapisywania?",
                   "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO)
           == BUTTON::YES;
}

bool UnsavedRows::save(FILEMANAGER& record, const std::function<bool()>& store)
{
    const short typed = record.saveBuffer();
    const bool notes = noting.has_value();
    const bool stored = inTransaction([&] {
        if (!store() || (notes && !runSql(sqlText("call HX_ZapomnijNiezapisane({}, {})", table, row)))) return false;
        noting.reset();  // what a new name changes in other rows before the commit is saved with it
        return true;
    });
    record.restoreBuffer(typed);  // after a refusal all of it is still to be written
    if (stored) record.keep();
    else if (notes) noting.emplace(table, row);
    return stored;
}

// What fails here is taken back with the lock.
void UnsavedRows::takeBack()
{
    if (!noting) return;
    noting.reset();
    runSql(sqlText("call HX_CofnijNiezapisane({}, {})", table, row));
}

static std::vector<std::string> waitingLocks;

void giveUpLock(const std::string& call)
{
    if (runSql(call)) return;
    waitingLocks.push_back(call);
    MSG_OSTRZEZENIE("Zamknięcia formularza nie udało się jeszcze zapisać. Program dokończy to sam, gdy będzie to możliwe.|"
                    + FILEERRORMSG());
}

void giveUpWaitingLocks()
{
    std::erase_if(waitingLocks, [](const std::string& call) {
        bool done = false;
        try {
            writeIfFree(database(), [&] {
                database().run(call);
                done = true;
            });
            return done;
        } catch (const std::runtime_error&) {
            return false;  // the disk is still full
        }
    });
}
