// An entry of the VAT registers.
#pragma once
#include "platform/tables/record.hpp"

struct InterDokVat : Group {
    static constexpr auto table = "INTER_DOK_VAT";
    COLUMN(ref,        ID_INTER_DOK_VAT, "key");
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO);  // set for the tax point of one warehouse document
    COLUMN(date,       DATA_VAT);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, NETTO);
    COLUMN(Decimal<4>, VAT);
    COLUMN(Decimal<4>, NETTO_WAL);
    COLUMN(Decimal<4>, VAT_WAL);
    COLUMN(byte,       SPRZEDAZ);  // the flags S, Z and M of the register
    COLUMN(byte,       ZAKUP);
    COLUMN(byte,       MODYFIKOWANY);
    COLUMN(byte,       MIESIAC);
    COLUMN(byte,       KWARTAL);
    COLUMN(int32,      ROK);
    COLUMN(date,       DATA_KURS_WAL);
    COLUMN(Decimal<4>, PRZELICZNIK_WAL);
    static constexpr TableKey keys[] = {{"INTER_DOK_VAT_IDDOKUMENTU_HANDLOWEGO", "ID_DOKUMENTU_HANDLOWEGO"},
                                        {"INTER_DOK_VAT_DATA", "DATA_VAT"}};
};
extern thread_local Buffer<InterDokVat> INTDV;
