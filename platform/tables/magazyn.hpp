// A warehouse.
#pragma once
#include "platform/tables/record.hpp"

struct Magazyn : Group {
    static constexpr auto table = "MAGAZYN";
    COLUMN(ref,      ID_MAGAZYNU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<10>, SYMBOL);
    COLUMN(Text<20>, STAN_MAGAZYNU);  // 'Praca', else a stock-taking is under way
    COLUMN(Text<50>, MIEJSCE_WYSTAWIENIA);
    COLUMN(Text<20>, WYROZNIK_SYNCHRONIZACJI);  // warehouses with the same mark share article data
    COLUMN(ref,      ID_RACHUNKU);                   // default bank account of its documents
    static constexpr TableKey keys[] = {{"MAGAZYN_IDFIRMY_NAZWA", "ID_FIRMY, NAZWA"}};
};
extern thread_local Buffer<Magazyn> MAG, MAG1, MAG2, MAGV;
