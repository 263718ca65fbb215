// A type of warehouse document or order, one set a company.
#pragma once
#include "platform/tables/record.hpp"

struct TypDokumentuMagazynowego : Group {
    static constexpr auto table = "TYP_DOKUMENTU_MAGAZYNOWEGO";
    COLUMN(ref,      ID_TYPU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    // 'Przychód', 'Rozchód', 'Zakup usług', 'Sprzedaż usług', 'MW', 'MP', 'Opakowanie', 'Zamówienie', 'Zlecenie'
    COLUMN(Text<20>, RODZAJ);
    COLUMN(Text<5>,  SYGNATURA);   // PZ WZ MW MP RW SU ZU RO OO ZO ZD WZk PZk SUk ZUk REM BO
    COLUMN(Text<15>, SUMOWANIE);  // 'Netto', 'Brutto' or ''
    COLUMN(Text<15>, WYCENA);     // 'Zakup…' or 'Sprzedaż'; the first letter counts
    COLUMN(int16,    FAKTURA);       // 1 = may be invoiced
    COLUMN(int32,    KOLEJNOSC);     // 0 hidden, 1 to 5 group of the tree
    COLUMN(byte,     SYSTEMOWY);
    static constexpr TableKey keys[] = {
        {"TYPDMAG_IDFIRMY_IDTYPU", "ID_FIRMY"},
        {"TYPDMAG_IDFIRMY_NAZWA", "ID_FIRMY, NAZWA"},
        {"TYPDMAG_IDFIRMY_SYGNATURA", "ID_FIRMY, SYGNATURA", TableKey::Unique},
        {"TYPDMAG_IDFIRMY_RODZAJ", "ID_FIRMY, RODZAJ"},
    };
};
extern thread_local Buffer<TypDokumentuMagazynowego> TYPDMAG;
