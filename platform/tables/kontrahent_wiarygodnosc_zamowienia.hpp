// An ordered credit report.
#pragma once
#include "platform/tables/record.hpp"

struct KontrahentWiarygodnoscZamowienia : Group {
    static constexpr auto table = "KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA";
    COLUMN(ref,       ID, "key");
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(date,      DATA_ZAMOWIENIA);
    COLUMN(timeOfDay, CZAS_ZAMOWIENIA);
    COLUMN(Text<30>,  STATUS);  // 'W przygotowaniu', 'Gotowy', 'Pobrany'
    COLUMN(Text<50>,  NR_ZAMOWIENIA_WEW);
    COLUMN(Text<50>,  NR_ZAMOWIENIA_ZEW);
    COLUMN(Text<50>,  TRYB_REALIZACJI);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(Blob,      RAPORT);
    static constexpr TableKey keys[] = {
        {"KONTRAHENT_WIARYGODNOSC_ZAMOWIENIA_IDKONTRAHENTA", "ID_KONTRAHENTA"},
    };
};
extern thread_local Buffer<KontrahentWiarygodnoscZamowienia> KONWZ;
