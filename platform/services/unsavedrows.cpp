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

void UnsavedRows::keep()
{
    if (!end("HX_ZapomnijNiezapisane")) MSG_OSTRZEZENIE(FILEERRORMSG());
}

void UnsavedRows::takeBack()
{
    if (!end("HX_CofnijNiezapisane")) MSG_OSTRZEZENIE("Nie cofnięto zmian zapisanych przed anulowaniem!|" + FILEERRORMSG());
}

bool UnsavedRows::end(text procedure)
{
    if (!noting) return true;
    noting.reset();
    return runSql("call " + std::string(procedure) + sqlText("({}, {})", table, row)).has_value();
}
