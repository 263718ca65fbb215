// A position in a user's clipboard.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanSchowekPozycjiDokumentu : Group {
    static constexpr auto table = "TORVAN_SCHOWEK_POZYCJI_DOKUMENTU";
    COLUMN(ref,        ID_POZYCJI_SCHOWKA, "key");
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<5>,    RODZAJ_DOKUMENTU);  // 'ZAM', 'DM', 'DH'
    COLUMN(ref,        ID_DOKUMENTU_ZRODLOWEGO);
    COLUMN(Text<30>,   NUMER_DOKUMENTU);
    COLUMN(ref,        ID_UZYTKOWNIKA_DOKUMENTU);
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);

    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
    COLUMN(Decimal<4>, ILOSC);  // storage units
    COLUMN(Decimal<4>, NIEZREALIZOWANO);

    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<4>, CZB_MARZA);  // as on a document
    COLUMN(Decimal<2>, RABAT);
    COLUMN(Decimal<4>, WARTOSC_NETTO);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO);
    COLUMN(Text<1>,    WYCENA);  // 'Z' or 'S'
    COLUMN(Text<500>,  OPIS);

    // As a position of a document has them.
    COLUMN(Text<50>,   NR_SERII);
    COLUMN(date,       DATA_WAZNOSCI);
    COLUMN(Decimal<2>, CN_SPRZ_PZ);
    COLUMN(Decimal<2>, CB_SPRZ_PZ);
    COLUMN(Decimal<2>, CENA_N_KGO);
    COLUMN(Decimal<2>, CENA_B_KGO);
    COLUMN(byte,       I_PODLEGA_DEKLARACJI);
    COLUMN(Text<3>,    I_KOD_KRAJU_PRZEZ_WYS);
    COLUMN(Text<10>,   I_KOD_DOSTAWY);
    COLUMN(Text<10>,   I_KOD_TRANSAKCJI);
    COLUMN(Text<10>,   I_KOD_CN);
    COLUMN(Text<10>,   I_KOD_TRANSPORTU);
    COLUMN(Text<3>,    I_KOD_KRAJU_POCH);
    COLUMN(Text<100>,  POLE1);
    COLUMN(Text<100>,  POLE2);
    COLUMN(Text<100>,  POLE3);
    COLUMN(Text<100>,  POLE4);
    COLUMN(Text<100>,  POLE5);
    COLUMN(Text<100>,  POLE6);
    COLUMN(Text<100>,  POLE7);
    COLUMN(Text<100>,  POLE8);
    COLUMN(Text<100>,  POLE9);
    COLUMN(Text<100>,  POLE10);
    COLUMN(std::int64_t, PROGRAM);  // that filled it; the user may have two
};
