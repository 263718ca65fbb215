// A settlement: what is due for a document.
#pragma once
#include "platform/tables/record.hpp"

struct Rozrachunek : Group {
    static constexpr auto table = "ROZRACHUNEK";
    COLUMN(ref,        ID_ROZRACHUNKU, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);       // none = not of a warehouse
    COLUMN(ref,        ID_PLATNIKA);       // a contractor
    COLUMN(Text<1>,    TYP_PLATNIKA);  // 'k'
    COLUMN(Text<1>,    TYP_DOK);       // 'h' commercial, 'm' warehouse, 'f' financial document
    COLUMN(ref,        ID_DOKUMENTU);
    COLUMN(ref,        ID_POZYCJI, "zero");  // cost component that has its own settlement; 0 = the document
    COLUMN(ref,        ID_NAG_DOK_F);        // document of the accounting program

    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(Text<1>,    RODZAJ);          // 'N' receivable, 'Z' liability
    COLUMN(int16,      KIERUNEK_ZAPLATY);  // 1 receivable, -1 liability

    COLUMN(Decimal<4>, DO_ZAPLATY);
    COLUMN(Decimal<4>, POZOSTALO);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<4>, DO_ZAPLATY_WAL);
    COLUMN(Decimal<4>, POZOSTALO_WAL);

    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(date,       TERMIN_PLATNOSCI);
    enum Settled : byte { open = 0, partly = 1, wholly = 2 };
    COLUMN(byte,       ROZLICZONY);

    static constexpr TableKey keys[] = {
        {"DOKHANDL_IDFIR_TERMIN", "ID_FIRMY, TERMIN_PLATNOSCI"},
        {"ROZRACHUNEK_OTWARTE", "ID_PLATNIKA, TERMIN_PLATNOSCI", TableKey::Index,
         "ROZLICZONY < Rozrachunek::wholly"},  // for ROZRACHUNEK_OTWARTY
        {"ROZRACHUNEK_DOKUMENT", "TYP_DOK, ID_DOKUMENTU, ID_POZYCJI"},
        {"ROZRACHUNEK_ZALICZKI", "ID_PLATNIKA, TYP_DOK, ROZLICZONY"},
        {"ROZRACHUNEK_PLATNIK", "ID_PLATNIKA, TYP_PLATNIKA, ID_FIRMY, TERMIN_PLATNOSCI"},
    };
};
extern thread_local Buffer<Rozrachunek> ROZ, ROZ1;
