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
    COLUMN(byte,       CZY_POWSTAJE_ROZRACHUNEK);  // 1 advance: makes a settlement, 2 pays one
    COLUMN(byte,       FLAGA_STANU);               // 0 stored, 11 linked and 12 unlinked in the invoice's pending edit
    static constexpr TableKey keys[] = {
        {"INTFR_DOKF", "ID_DOKUMENTU_FINANSOWEGO"},
        {"INTFR_ROZRACH", "ID_ROZRACHUNKU"},
        {"INTFR_FAKTURA", "ID_FAKTURY"},
        {"INTFR_ZAMOWIENIE", "ID_ZAMOWIENIA"},
    };
};
extern thread_local Buffer<InterFinRozrach> INTFR;
