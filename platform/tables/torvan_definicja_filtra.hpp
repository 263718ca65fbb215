// A saved filter or settings definition.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanDefinicjaFiltra : Group {
    static constexpr auto table = "TORVAN_DEFINICJA_FILTRA";
    COLUMN(ref,         ID_FILTRA, "key");
    COLUMN(Text<50>,    NAZWA);
    COLUMN(Text<5000>,  DEFINICJA_SYSTEMOWA);
    COLUMN(int32,       KONTEKST_UZYCIA_SYS);
    COLUMN(Text<30>,    NAZWA_KONTEKSTU);  // key of its list: 'ART_BRW', 'KONTR_BRW' …
    COLUMN(Text<30>,    TYP);
    COLUMN(Text<30>,    PODSYSTEM);
    COLUMN(std::string, GRUPA);  // the whole filter as XML
    COLUMN(ref,         ID_UZYTKOWNIKA);
    static constexpr TableKey keys[] = {
        {"TORVAN_DEFINICJA_FILTRA_NAZWA_KONTEKSTU_NAZWA", "NAZWA_KONTEKSTU, NAZWA"},
    };
};
extern thread_local Buffer<TorvanDefinicjaFiltra> MDF, MDF2;
