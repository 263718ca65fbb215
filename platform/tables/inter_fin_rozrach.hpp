// What a financial document pays or advances.
#pragma once
#include "platform/tables/record.hpp"

struct InterFinRozrach : Group {
    static constexpr auto table = "INTER_FIN_ROZRACH";
    COLUMN(ref,        ID_POWIAZANIA, "key");
    COLUMN(ref,        ID_DOKUMENTU_FINANSOWEGO);
    COLUMN(ref,        ID_ROZRACHUNKU);
    COLUMN(ref,        ID_FAKTURY, "zero");  // invoice an advance is linked to
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(Decimal<2>, KWOTA);
    COLUMN(Decimal<2>, KWOTA_WAL);
    enum Tie : byte { makesSettlement = 1, paysSettlement = 2 };  // the first is an advance
    COLUMN(byte,       CZY_POWSTAJE_ROZRACHUNEK);
    enum State : byte { stored = 0, linked = 11, unlinked = 12 };  // the last two in the invoice's open edit
    COLUMN(byte,       FLAGA_STANU);
    static constexpr TableKey keys[] = {
        {"INTFR_DOKF", "ID_DOKUMENTU_FINANSOWEGO"},
        {"INTFR_ROZRACH", "ID_ROZRACHUNKU"},
        {"INTFR_FAKTURA", "ID_FAKTURY"},
        {"INTFR_ZAMOWIENIE", "ID_ZAMOWIENIA"},
    };
};
extern thread_local Buffer<InterFinRozrach> INTFR;
