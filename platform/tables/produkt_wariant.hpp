// A variant of a product.
#pragma once
#include "platform/tables/record.hpp"

struct ProduktWariant : Group {
    static constexpr auto table = "PRODUKT_WARIANT";
    COLUMN(ref,        ID_WARIANTU, "key");
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Text<500>,  OPIS);
    COLUMN(byte,       DOMYSLNY);
    COLUMN(byte,       ZABLOKOWANY);
    COLUMN(Text<10>,   JEDNOSTKA_PROD);
    COLUMN(Decimal<6>, PRZELICZNIK_PROD);
    COLUMN(Decimal<6>, ILOSC_PROD);  // in the storage unit
    static constexpr TableKey keys[] = {{"PRODUKT_WARIANT_IDARTYKULU_NAZWA", "ID_ARTYKULU, NAZWA"}};
    static constexpr const char* triggers[] = {
        "PRODUKT_WARIANT_DELETED after delete on PRODUKT_WARIANT begin"
        " delete from DEFINICJA_PRODUKTU where ID_WARIANTU = old.ID_WARIANTU;"
        " update POZYCJA_ZAMOWIENIA set ID_WARIANTU = null where ID_WARIANTU = old.ID_WARIANTU; end",
    };
};
extern thread_local Buffer<ProduktWariant> PROW;
