// An additional table of a register (PODAJNAZWYTABDOD).
#pragma once
#include "platform/tables/record.hpp"

struct TabelaDodatkowa : Group {
    static constexpr auto table = "TABELA_DODATKOWA";
    COLUMN(ref,         ID_TABELI, "key");
    COLUMN(Text<50>,    TABELA);      // register: 'Artykul', 'Kontrahent', 'Zamowienie', 'Dokument_magazynowy', 'Dokument_handlowy'
    COLUMN(Text<50>,    NAZWA);       // caption
    COLUMN(Text<50>,    KLUCZ);       // expression over the register's view that gives ID_NADRZEDNEGO; '' = its id
    COLUMN(Text<20>,    TYP_KLUCZA);  // 'tekst' or ''
    COLUMN(std::string, FORMAT);   // list format of the columns (HX_PodajFormatListyMAGGEN_VP)
    COLUMN(int32,       KLAWISZ);
};
