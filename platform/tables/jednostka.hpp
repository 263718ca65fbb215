// A unit: of an article, or of the company's dictionary when it has no article.
#pragma once
#include "platform/tables/record.hpp"

struct Jednostka : Group {
    static constexpr auto table = "JEDNOSTKA";
    COLUMN(ref,        ID_JEDNOSTKI, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Text<10>,   SKROT);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");  // storage units in one unit
    COLUMN(int32,      PODZIELNA);
    COLUMN(byte,       WZORZEC_INNEJ);  // dictionary: 1 = pattern for other units
    static constexpr TableKey keys[] = {
        {"JEDNOSTKA_ARTYKUL_SKROT", "ID_ARTYKULU, SKROT"},
        {"JEDNOSTKA_IDFIRMY_SKROT", "ID_FIRMY, SKROT"},
    };
};
extern thread_local Buffer<Jednostka> JED, JED1;
