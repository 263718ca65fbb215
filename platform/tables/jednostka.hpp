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
    // A barcode of a deleted unit goes on meaning the same quantity, in the unit of the stock.
    static constexpr const char* triggers[] = {
        "JEDNOSTKA_DELETED after delete on JEDNOSTKA when old.ID_ARTYKULU is not null begin"
        " update ARTYKUL set ID_JEDNOSTKI_ZAK = nullif(ID_JEDNOSTKI_ZAK, old.ID_JEDNOSTKI),"
        " ID_JEDNOSTKI_SPRZ = nullif(ID_JEDNOSTKI_SPRZ, old.ID_JEDNOSTKI), ID_JEDNOSTKI_REF = nullif(ID_JEDNOSTKI_REF, old.ID_JEDNOSTKI)"
        " where ID_ARTYKULU = old.ID_ARTYKULU;"
        " update KOD_KRESKOWY set ID_JEDNOSTKI = (select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU = old.ID_ARTYKULU),"
        " DOM_ILOSC = round(DOM_ILOSC * old.PRZELICZNIK, 4)"
        " where ID_ARTYKULU = old.ID_ARTYKULU and ID_JEDNOSTKI = old.ID_JEDNOSTKI; end",
    };
};
extern thread_local Buffer<Jednostka> JED, JED1;
