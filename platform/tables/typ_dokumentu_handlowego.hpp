// A type of commercial document, one set a company.
#pragma once
#include "platform/tables/record.hpp"

struct TypDokumentuHandlowego : Group {
    static constexpr auto table = "TYP_DOKUMENTU_HANDLOWEGO";
    COLUMN(ref,      ID_TYPU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<5>,  SYGNATURA);      // FV FVk FW FUE FZ FZk FZUE FR FRk PR PRk FM FMk PM PMk FN FNk RZ RZk DRS N
    COLUMN(Text<2>,  TYP_DOKUMENTU);  // 's' sale, 'z' purchase; 'ks', 'kz' their corrections
    COLUMN(Text<15>, SUMOWANIE);     // 'Netto' or 'Brutto'
    COLUMN(int32,    KOLEJNOSC);        // 0 hidden, 1 2 3 4 101 group of the tree
    COLUMN(byte,     AKTYWNY);
    COLUMN(byte,     SYSTEMOWY);
    static constexpr TableKey keys[] = {
        {"TYPDH_IDFIRMY_SYGNATURA", "ID_FIRMY, SYGNATURA", TableKey::Unique},
        {"TYPDH_IDFIRMY_NAZWA", "ID_FIRMY, NAZWA"},
    };
};
extern thread_local Buffer<TypDokumentuHandlowego> TYPDH;
