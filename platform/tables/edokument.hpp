// An electronic document attached to an object (EDOKVIEW).
#pragma once
#include "platform/tables/record.hpp"

struct Edokument : Group {
    static constexpr auto table = "EDOKUMENT";
    COLUMN(ref,       ID_EDOKUMENTU, "key");
    COLUMN(int32,     UZYCIE);  // of the object, a MarkKind
    COLUMN(ref,       ID_OBIEKTU);
    COLUMN(Text<255>, NAZWA_PLIKU);
    COLUMN(Text<10>,  TYP);
    COLUMN(double,    DATA_CZAS);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(Blob,      TRESC);
    static constexpr TableKey keys[] = {{"EDOKUMENT_OBIEKT", "UZYCIE, ID_OBIEKTU"}};
};
