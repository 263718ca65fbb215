// The latest delivery of an article, and the purchase price that it has without deliveries.
#pragma once
#include "platform/tables/record.hpp"

struct CenaZDostawy : Group {
    static constexpr auto table = "CENA_Z_DOSTAWY";
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_POZ_DOK_MAG);     // the first position of its chain of corrections; none while no delivery counts
    COLUMN(Decimal<4>, CENA_NETTO);  // what it says, of a storage unit
    COLUMN(Decimal<4>, CENA_BRUTTO, "null");
    COLUMN(Decimal<8>, KURS, "null");  // of its invoice in a currency
    // What the article's price is: that of the delivery, or its own instead.
    enum Source : byte { untouched = 0, fromDelivery = 1, ownAgain = 2 };
    COLUMN(byte,       PRZEJETA);
    COLUMN(ref,        ID_POZ_WLASNEJ);  // the latest delivery when the article last had a price of its own
    COLUMN(date,       DATA_WLASNEJ);   // and its day; the price was:
    COLUMN(Decimal<4>, WLASNA_NETTO);
    COLUMN(Decimal<4>, WLASNA_BRUTTO);
    COLUMN(Decimal<4>, WLASNA_NETTO_WAL);
    COLUMN(Decimal<4>, WLASNA_BRUTTO_WAL);
    // Where the purchase price stood when the sale prices last followed it; 0 = where it is. Somebody has left them there since.
    COLUMN(Decimal<4>, SPRZEDAZ_NETTO);
    COLUMN(Decimal<4>, SPRZEDAZ_BRUTTO);
    COLUMN(Decimal<4>, SPRZEDAZ_NETTO_WAL);
    COLUMN(Decimal<4>, SPRZEDAZ_BRUTTO_WAL);
    static constexpr TableKey keys[] = {{"PK_CENA_Z_DOSTAWY", "ID_ARTYKULU", TableKey::Unique}};
};
