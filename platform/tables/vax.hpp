// Result rows of EXECSQL and its kin, one a thread and free to write to. Three results may be open at once:
// VAX, VAX1 for printouts, VAX2 for EXECSQL2. No table stands behind them.
#pragma once
#include "platform/tables/record.hpp"

struct Vax : Group {
    static constexpr auto table = "VAX";
    static constexpr bool inMemory = true;
    COLUMN(Text<5000>, P1);
    COLUMN(Text<1000>, P2);
    COLUMN(Text<1000>, P3);
    COLUMN(Text<1000>, P4);
    COLUMN(Text<1000>, P5);
    COLUMN(Text<1000>, P6);
    COLUMN(Text<1000>, P7);
    COLUMN(Text<1000>, P8);
    COLUMN(Text<1000>, P9);
    COLUMN(Text<1000>, P10);
    COLUMN(Text<1000>, P11);
    COLUMN(Text<1000>, P12);
    COLUMN(Text<1000>, P13);
    COLUMN(Text<1000>, P14);
    COLUMN(Text<1000>, P15);
    COLUMN(Text<1000>, P16);
    COLUMN(Text<1000>, P17);
    COLUMN(Text<1000>, P18);
    COLUMN(Text<1000>, P19);
    COLUMN(Text<1000>, P20);
    COLUMN(Text<1000>, P21);
    COLUMN(Text<1000>, P22);
    COLUMN(Text<1000>, P23);
    COLUMN(Text<1000>, P24);
    COLUMN(Text<1000>, P25);
    COLUMN(Text<1000>, P26);
    COLUMN(Text<1000>, P27);
    COLUMN(Text<1000>, P28);
    COLUMN(Text<1000>, P29);
    COLUMN(Text<1000>, P30);
    COLUMN(Text<1000>, P31);
    COLUMN(Text<1000>, P32);
    COLUMN(Text<1000>, P33);
    COLUMN(Text<1000>, P34);
    COLUMN(Text<1000>, P35);
    COLUMN(Text<1000>, P36);
    COLUMN(Text<1000>, P37);
    COLUMN(Text<1000>, P38);
    COLUMN(Text<1000>, P39);
    COLUMN(Text<1000>, P40);
};
extern thread_local Buffer<Vax> VAX, VAX1, VAX2;
