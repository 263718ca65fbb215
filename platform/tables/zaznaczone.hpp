// A mark; a second one of the same kind, user and ids adds no row. Some statements rely on ID as the third column.
// Marks are not in the file: each program has its own, and marking waits for nobody.
#pragma once
#include "platform/tables/record.hpp"

struct Zaznaczone : Group {
    static constexpr auto table = "ZAZNACZONE";
    COLUMN(ref,        ID_AUTO, "key session");  // order of marking
    // what is marked: 1 warehouse documents, 4 commercial documents, 102 articles, 120 contractors …
    COLUMN(int32,      UZYCIE);
    COLUMN(ref,        ID);
    COLUMN(ref,        ID2, "zero");
    COLUMN(ref,        ID_SESJI);              // a user
    COLUMN(Decimal<6>, ILOSC, "null");  // NULL counts as 1
    // The only one: marking all of a long list costs each key as much again.
    static constexpr TableKey keys[] = {{"ZAZNACZONE_ID", "UZYCIE, ID, ID_SESJI, ID2", TableKey::UniqueIgnore}};
};
