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
    const bool stored =
        inTransaction([&] { return store() && (!noting || runSql(sqlText("call HX_ZapomnijNiezapisane({}, {})", table, row))); });
    record.restoreBuffer(typed);  // after a refusal all of it is still to be written
    if (!stored) return false;
    record.keep();
    noting.reset();
    return true;
}

void UnsavedRows::takeBack()
{
    if (!noting) return;
    noting.reset();
    if (!runSql(sqlText("call HX_CofnijNiezapisane({}, {})", table, row)))
        MSG_OSTRZEZENIE("Nie cofnięto zmian zapisanych przed anulowaniem!|" + FILEERRORMSG());
}
