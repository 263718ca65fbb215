// A payment of a settlement.
#pragma once
#include "platform/tables/record.hpp"

struct Rozliczenie : Group {
    static constexpr auto table = "ROZLICZENIE";
    static constexpr auto from = "from INTER_FIN_ROZRACH a"
                                 " join DOKUMENT_FINANSOWY d on d.ID_DOKUMENTU_FINANSOWEGO = a.ID_DOKUMENTU_FINANSOWEGO"
                                 " where a.ID_ROZRACHUNKU is not null and a.CZY_POWSTAJE_ROZRACHUNEK <> InterFinRozrach::makesSettlement";
    COLUMN(ref,        ID_ROZLICZENIA,  "= a.ID_POWIAZANIA");
    COLUMN(ref,        ID_ROZRACHUNKU);
    COLUMN(Text<30>,   NR_DOK,          "= d.NUMER");
    COLUMN(date,       DATA_DOK,        "= d.DATA");
    COLUMN(Decimal<2>, KWOTA);
    COLUMN(Decimal<2>, KWOTA_W,         "= a.KWOTA_WAL");
    COLUMN(Text<3>,    SYM_WALUTY,      "= d.SYM_WAL");
    COLUMN(Decimal<8>, PRZELICZNIK_WAL, "= d.PRZELICZNIK_WAL");
    COLUMN(Text<50>,   OPIS,            "= d.OPIS");
    COLUMN(Text<1000>, UWAGI,           "= d.UWAGI");
};
extern thread_local Buffer<Rozliczenie> ROZV;
