// What each delivery says of its article's purchase price, and what that was before it.
#pragma once
#include "platform/tables/record.hpp"

struct CenaDostawy : Group {
    static constexpr auto table = "CENA_DOSTAWY";
    COLUMN(ref,        ID_POZ_DOK_MAG);  // the first position of its chain of corrections
    COLUMN(ref,        ID_ARTYKULU);
    // The turn of an article's deliveries: what was bought comes after internal receipts, and each goes by its day.
    COLUMN(byte,       ZAKUPIONA);
    COLUMN(date,       DATA);              // 0 = it says nothing now, as when all its goods went back
    COLUMN(Decimal<4>, CENA_NETTO);  // of a storage unit
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<8>, KURS);  // of its invoice, when that is in the article's currency
    COLUMN(byte,       PRZELICZA);   // a warehouse::PriceUpdate: the last answer about it; 0 = it leaves all prices
    COLUMN(Decimal<4>, ZASTANA_NETTO);
    COLUMN(Decimal<4>, ZASTANA_BRUTTO);
    COLUMN(Decimal<4>, ZASTANA_NETTO_WAL);
    COLUMN(Decimal<4>, ZASTANA_BRUTTO_WAL);
    static constexpr TableKey keys[] = {
        {"PK_CENA_DOSTAWY", "ID_POZ_DOK_MAG", TableKey::Unique},
        {"CENA_DOSTAWY_KOLEJNOSC", "ID_ARTYKULU, ZAKUPIONA, DATA, ID_POZ_DOK_MAG"},
    };
};
