// A financial document (till, bank, offset).
#pragma once
#include "platform/tables/record.hpp"

struct DokumentFinansowy : Group {
    static constexpr auto table = "DOKUMENT_FINANSOWY";
    COLUMN(ref,        ID_DOKUMENTU_FINANSOWEGO, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_TYPU);
    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<1>,    TYP_PLATNIKA);  // 'k' contractor

    COLUMN(Decimal<2>, KWOTA);
    COLUMN(Decimal<2>, KWOTA_WAL);
    COLUMN(Text<3>,    SYM_WAL);  // '' = base
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);

    COLUMN(ref,        ID_KASY);
    COLUMN(ref,        ID_RACHUNKU);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(Text<50>,   OPIS);
    COLUMN(Text<1000>, UWAGI);
    COLUMN(byte,       ZBIORCZY);  // 1 takes more receipts of its day, 2 has some and takes no more

    static constexpr TableKey keys[] = {{"DOKF_DATA", "DATA"}, {"DOKF_NUMER", "NUMER"}, {"DOKF_IDKONTR_DATA", "ID_KONTRAHENTA, DATA"}};
};
extern thread_local Buffer<DokumentFinansowy> DOKF;
