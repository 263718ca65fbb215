// A user's lock lets him through, but a second form on one row would save over the first or delete its row.
#pragma once
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>

// True, and told, when another window of this program holds the row.
inline bool isOpenInAnotherWindow(text table, ref row)
{
    if (!one<bool>("select 1 from " + std::string(table)
                       + " where SEMAFOR={} and rowid in (select ID from BLOKADA where TABELA={} and ID={} and PROGRAM=this_program())",
                   GLO::ID_UZYTKOWNIKA, table, row))
        return false;
    MSG_OSTRZEZENIE("Ten zapis jest otwarty w innym oknie programu!|Proszę najpierw zamknąć tamto okno.");
    return true;
}

// The same of any of several rows; `ids` is a select. They are named.
inline bool areOpenInAnotherWindow(text table, const std::string& ids)
{
    const std::string open = subjectsOf(
        table, sqlText("SEMAFOR={} and rowid in (select ID from BLOKADA where TABELA={} and PROGRAM=this_program()) and rowid in (",
                       GLO::ID_UZYTKOWNIKA, table)
                   + ids + ")");
    if (!open.empty()) MSG_OSTRZEZENIE("Te zapisy są otwarte w innym oknie programu:|" + open + "|Proszę najpierw zamknąć tamto okno.");
    return !open.empty();
}

// An invoice is open while any of its warehouse documents is. One that was left open last time is held too, but by no window.
inline bool isInvoiceOpenInAnotherWindow(ref invoice)
{
    constexpr int16 commercial = 2;
    const auto isThis = [invoice](const UnapprovedDocument& left) { return left.RODZAJ == commercial && left.ID == invoice; };
    return invoice && std::ranges::none_of(DOKNIEZATWQ, isThis) && isOpenInAnotherWindow("DOKUMENT_HANDLOWY", invoice);
}

// A form that a slot has turned away leaves its document as it was, to be resumed later.
inline void keepUnlessFinished(const UnapprovedDocument& left, text table)
{
    if (one<bool>("select FLAGA_STANU in (EditState::added, EditState::changed) from " + std::string(table)
                      + " where SEMAFOR={} and rowid={}",
                  GLO::ID_UZYTKOWNIKA, left.ID))
        static_cast<UnapprovedDocument&>(DOKNIEZATWQ.emplace_back()) = left;
}
