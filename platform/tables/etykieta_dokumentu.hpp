// A coloured label.
#pragma once
#include "platform/tables/record.hpp"

struct EtykietaDokumentu : Group {
    static constexpr auto table = "ETYKIETA_DOKUMENTU";
    COLUMN(ref,      ID_ETYKIETY, "key");
    COLUMN(Text<50>, NAZWA);
    COLUMN(int32,    KOLOR_NAPISU);
    COLUMN(int32,    KOLOR_TLA);
    COLUMN(Text<5>,  RODZAJ);  // '1' warehouse documents, '2' orders, '3' commercial documents, '7' articles, '8' contractors
    static constexpr TableKey keys[] = {{"ETYKIETA_DOKUMENTU_NAZWA", "RODZAJ, NAZWA"}};
};
extern thread_local Buffer<EtykietaDokumentu> ETYD;
