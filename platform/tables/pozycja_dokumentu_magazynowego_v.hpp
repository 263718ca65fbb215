// Positions with the article's data.
#pragma once
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

struct PozycjaDokumentuMagazynowegoV : PozycjaDokumentuMagazynowego {
    static constexpr auto table = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU"
                                 " left join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = a.ID_DOK_MAGAZYNOWEGO";
    COLUMN(Text<40>, NAZWA,             "= b.NAZWA");
    COLUMN(Text<40>, NAZWA2,            "= b.NAZWA2");
    COLUMN(Text<20>, INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<20>, INDEKS_HANDLOWY,   "= b.INDEKS_HANDLOWY");
    COLUMN(Text<20>, KOD_KRESKOWY,      "= b.KOD_KRESKOWY");
    COLUMN(int32,    PLU,               "= b.PLU");
    COLUMN(Text<30>, LOKALIZACJA,       "= b.LOKALIZACJA");
    COLUMN(byte,     ODWROTNY,          "= b.ODWROTNY");
    COLUMN(byte,     JEST_ZDJECIE,      "= b.JEST_ZDJECIE");
    COLUMN(Text<20>, OPIS_KLASY,        "= ''");
    COLUMN(date,     DATA_VAT,          "= coalesce(d.DATA_VAT, 0)");
};
extern thread_local Buffer<PozycjaDokumentuMagazynowegoV> POZDOKMAGV, POZKOR, POZO;
