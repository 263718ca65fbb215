// Order positions with the article's data; quantities per JEDNOSTKA.
#pragma once
#include "platform/tables/pozycja_zamowienia.hpp"

struct PozycjaZamowieniaV : PozycjaZamowieniaBase {
    static constexpr auto table = "POZYCJA_ZAMOWIENIA_V";
    // A left join would compute the second view for all positions of all orders first.
    static constexpr auto from = "from POZYCJA_ZAMOWIENIA a"
                                 " cross join POZYCJA_ZAMOWIENIA_R r on r.ID_POZYCJI_ZAMOWIENIA = a.ID_POZYCJI_ZAMOWIENIA"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<30>,   NUMER,                     "= r.NUMER");  // order
    COLUMN(Text<40>,   NAZWA,                     "= b.NAZWA");
    COLUMN(Text<40>,   NAZWA2,                    "= b.NAZWA2");
    COLUMN(Text<20>,   INDEKS_KATALOGOWY,         "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<20>,   INDEKS_HANDLOWY,           "= b.INDEKS_HANDLOWY");
    COLUMN(Text<20>,   KOD_KRESKOWY,              "= b.KOD_KRESKOWY");
    COLUMN(Text<30>,   LOKALIZACJA,               "= b.LOKALIZACJA");
    COLUMN(Text<1>,    RODZAJ_ARTYKULU,           "= substr(b.RODZAJ, 1, 1)");
    COLUMN(byte,       ZABLOKOWANY,               "= b.ZABLOKOWANY");
    COLUMN(byte,       ODWROTNY,                  "= b.ODWROTNY");
    COLUMN(Text<3>,    VAT,                       "= a.KOD_VAT");
    COLUMN(Decimal<6>, ZAMOWIONO,                 "= a.ZAMOWIONO / a.PRZELICZNIK");
    COLUMN(Decimal<6>, ZREALIZOWANO,              "= a.ZREALIZOWANO / a.PRZELICZNIK");
    COLUMN(Decimal<6>, ZAREZERWOWANO,             "= a.ZAREZERWOWANO / a.PRZELICZNIK");
    COLUMN(Decimal<6>, DO_REZERWACJI,             "= a.DO_REZERWACJI / a.PRZELICZNIK");
    COLUMN(Decimal<6>, DO_REALIZACJI,             "= a.DO_REALIZACJI / a.PRZELICZNIK");
    COLUMN(Decimal<6>, STAN,                      "= b.STAN / a.PRZELICZNIK");
    COLUMN(Decimal<6>, ILOSC_DOSTEPNA,            "= (b.STAN - b.ILOSC_EDYTOWANA - b.ZAREZERWOWANO) / a.PRZELICZNIK");
    COLUMN(Decimal<2>, CENA_NETTO_R,              "= r.NETTO");  // after discount
    COLUMN(Decimal<4>, CENA_NETTO_R_WAL,          "= r.NETTO_WAL");
    COLUMN(Decimal<4>, WARTOSC_NETTO,
        "= case r.ODBRUTTO when 1 then round(round(r.BRUTTO * r.ILOSC, 2) / r.MNOZNIK, 2) else round(r.NETTO * r.ILOSC, 2) end");
    COLUMN(Decimal<4>, WARTOSC_BRUTTO,
        "= case r.ODBRUTTO when 1 then round(r.BRUTTO * r.ILOSC, 2) else round(round(r.NETTO * r.ILOSC, 2) * r.MNOZNIK, 2) end");
    COLUMN(Decimal<4>, WARTOSC_NETTO_REALIZACJA,
        "= case r.ODBRUTTO when 1 then round(round(r.BRUTTO * r.ILOSC_REALIZACJA, 2) / r.MNOZNIK, 2) else round(r.NETTO * r.ILOSC_REALIZACJA, 2) end");
    COLUMN(Decimal<4>, WARTOSC_BRUTTO_REALIZACJA,
        "= case r.ODBRUTTO when 1 then round(r.BRUTTO * r.ILOSC_REALIZACJA, 2) else round(round(r.NETTO * r.ILOSC_REALIZACJA, 2) * r.MNOZNIK, 2) end");
    COLUMN(Decimal<4>, WARTOSC_NETTO_WAL,
        "= case r.ODBRUTTO when 1 then round(round(r.BRUTTO_WAL * r.ILOSC, 2) / r.MNOZNIK, 2) else round(r.NETTO_WAL * r.ILOSC, 2) end");
    COLUMN(Decimal<4>, WARTOSC_BRUTTO_WAL,
        "= case r.ODBRUTTO when 1 then round(r.BRUTTO_WAL * r.ILOSC, 2) else round(round(r.NETTO_WAL * r.ILOSC, 2) * r.MNOZNIK, 2) end");
};
extern thread_local Buffer<PozycjaZamowieniaV> POZZV, PZAMV2, PZAMV3;
