// A sale-price column.
#pragma once
#include "platform/tables/record.hpp"

struct Cena : Group {
    static constexpr auto table = "CENA";
    COLUMN(ref,        ID_CENY, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(int32,      KOLEJNOSC);

    COLUMN(ref,        ID_CENY_ZAL, "zero");  // column it is computed from; none = own prices
    COLUMN(byte,       RODZAJ_ZAL);          // 0 percentage, 1 amount, 2 currency
    COLUMN(Decimal<2>, PROCENT_CENY_ZAL);
    COLUMN(Decimal<4>, KWOTA_CENY_ZAL);
    COLUMN(int16,      ZAOKR_CENY_ZAL);  // places 2, 1, 0, -1

    static constexpr TableKey keys[] = {{"CENA_IDFIRMY_IDCENY", "ID_FIRMY"}};
    // A column that is computed no longer keeps the prices that it came to; those stored before are as old as the computing.
    static constexpr const char* triggers[] = {
        "CENA_JUZ_WLASNA before update of ID_CENY_ZAL on CENA when old.ID_CENY_ZAL <> 0 and new.ID_CENY_ZAL = 0 begin"
        " update CENA_ARTYKULU set CENA_NETTO = HX_Func_CenaNettoArtykulu(ID_ARTYKULU, ID_CENY),"
        " CENA_BRUTTO = HX_Func_CenaBruttoArtykulu(ID_ARTYKULU, ID_CENY) where ID_CENY = old.ID_CENY; end",
    };
};
extern thread_local Buffer<Cena> CEN, CEN1;
