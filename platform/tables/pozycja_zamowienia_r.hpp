// Prices after discount and quantities a unit, from which POZYCJA_ZAMOWIENIA_V is made.
#pragma once
#include "platform/tables/record.hpp"

struct PozycjaZamowieniaR : Group {
    static constexpr auto table = "POZYCJA_ZAMOWIENIA_R";
    static constexpr auto from =
        "from (select *, case when TYP = Zamowienie::toSupplier and CENA_NETTO_WAL <> 0 then 4 else 2 end as MIEJSCA"
        " from POZYCJA_ZAMOWIENIA) a left join ZAMOWIENIE z on z.ID_ZAMOWIENIA = a.ID_ZAMOWIENIA"
        " left join STAWKA_VAT v on v.KOD_VAT = a.KOD_VAT";
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA);
    COLUMN(Text<30>,   NUMER,            "= z.NUMER");
    COLUMN(byte,       ODBRUTTO,         "= z.OBLICZANIE_WG_CEN = 'Brutto'");
    COLUMN(Decimal<4>, MNOZNIK,          "= 1 + coalesce(v.STAWKA, 0) / 100.0");  // 1 + VAT rate
    COLUMN(Decimal<6>, ILOSC,            "= round(a.ZAMOWIONO / a.PRZELICZNIK, 4)");
    COLUMN(Decimal<6>, ILOSC_REALIZACJA, "= round(a.DO_REALIZACJI / a.PRZELICZNIK, 4)");
    COLUMN(Decimal<4>, NETTO,            "= price_after_discounts(a.CENA_NETTO, a.NARZUT, 0, a.MIEJSCA)");
    COLUMN(Decimal<4>, BRUTTO,           "= price_after_discounts(a.CENA_BRUTTO, a.NARZUT, 0, a.MIEJSCA)");
    COLUMN(Decimal<4>, NETTO_WAL,        "= price_after_discounts(a.CENA_NETTO_WAL, a.NARZUT, 0, a.MIEJSCA)");
    COLUMN(Decimal<4>, BRUTTO_WAL,       "= price_after_discounts(a.CENA_BRUTTO_WAL, a.NARZUT, 0, a.MIEJSCA)");
};
