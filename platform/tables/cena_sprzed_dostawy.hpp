// A sale price that a delivery has moved: as it was before, and what the delivery has made of it.
#pragma once
#include "platform/tables/record.hpp"

struct CenaSprzedDostawy : Group {
    static constexpr auto table = "CENA_SPRZED_DOSTAWY";
    COLUMN(ref,        ID_POZ_DOK_MAG);  // as CENA_DOSTAWY names the delivery
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<8>, KROTNOSC_ZAKUPU);
    COLUMN(Decimal<4>, PO_DOSTAWIE_NETTO);
    COLUMN(Decimal<4>, PO_DOSTAWIE_BRUTTO);
    static constexpr TableKey keys[] = {{"PK_CENA_SPRZED_DOSTAWY", "ID_POZ_DOK_MAG, ID_CENY", TableKey::Unique}};
};
