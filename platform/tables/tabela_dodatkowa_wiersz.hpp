// A row of an additional table.
#pragma once
#include "platform/tables/record.hpp"

struct TabelaDodatkowaWiersz : Group {
    static constexpr auto table = "TABELA_DODATKOWA_WIERSZ";
    COLUMN(ref,       IDENTYFIKATOR, "key");
    COLUMN(ref,       ID_TABELI);
    COLUMN(Text<100>, ID_NADRZEDNEGO);  // number or text
    COLUMN(ref,       ID_ETYKIETY_SYS, "zero");
    COLUMN(Text<50>, P1);
    COLUMN(Text<50>, P2);
    COLUMN(Text<50>, P3);
    COLUMN(Text<50>, P4);
    COLUMN(Text<50>, P5);
    COLUMN(Text<50>, P6);
    COLUMN(Text<50>, P7);
    COLUMN(Text<50>, P8);
    COLUMN(Text<50>, P9);
    COLUMN(Text<50>, P10);
    COLUMN(Text<50>, P11);
    COLUMN(Text<50>, P12);
    COLUMN(Text<50>, P13);
    COLUMN(Text<50>, P14);
    COLUMN(Text<50>, P15);
    COLUMN(Text<50>, P16);
    COLUMN(Text<50>, P17);
    COLUMN(Text<50>, P18);
    COLUMN(Text<50>, P19);
    COLUMN(Text<50>, P20);
    COLUMN(Text<50>, P21);
    COLUMN(Text<50>, P22);
    COLUMN(Text<50>, P23);
    COLUMN(Text<50>, P24);
    COLUMN(Text<50>, P25);
    COLUMN(Text<50>, P26);
    COLUMN(Text<50>, P27);
    COLUMN(Text<50>, P28);
    COLUMN(Text<50>, P29);
    COLUMN(Text<50>, P30);
    static constexpr TableKey keys[] = {{"TABELA_DODATKOWA_WIERSZ_NAD", "ID_TABELI, ID_NADRZEDNEGO"}};
};
