// What a corrected issue gives back to each delivery.
#pragma once
#include "platform/tables/record.hpp"

struct ZwrotDoDostawy : Group {
    static constexpr auto table = "ZWROT_DO_DOSTAWY";
    COLUMN(ref,        ID_ZWROTU, "key");
    COLUMN(ref,        ID_POZ_ROZCH_KOR);
    COLUMN(ref,        ID_POZ_PRZYCH);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Decimal<6>, ILOSC_ZWRACANA);
    static constexpr TableKey keys[] = {{"ZWROT_DO_DOSTAWY_ROZCH", "ID_POZ_ROZCH_KOR"}, {"ZWROT_DO_DOSTAWY_PRZYCH", "ID_POZ_PRZYCH"}};
    // Invoice and corrections add up only while what was corrected stays as it was.
    static constexpr const char* triggers[] = {
        "POZDMAG_SKORYGOWANA after update of ILOSC, CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, RABAT, RABAT2, KOD_VAT"
        " on POZYCJA_DOKUMENTU_MAGAZYNOWEGO when old.ID_OST_KOREKTY <> old.ID_POZ_DOK_MAG and old.ID_DOK_HANDLOWEGO is not null"
        " and (old.ILOSC, old.CENA_NETTO, old.CENA_BRUTTO, old.CENA_NETTO_WAL, old.CENA_BRUTTO_WAL, old.RABAT, old.RABAT2, old.KOD_VAT)"
        " <> (new.ILOSC, new.CENA_NETTO, new.CENA_BRUTTO, new.CENA_NETTO_WAL, new.CENA_BRUTTO_WAL, new.RABAT, new.RABAT2, new.KOD_VAT)"
        " begin select raise(abort, 'Nie można zmienić pozycji, ponieważ istnieją korekty do tego dokumentu!'); end"};
};
