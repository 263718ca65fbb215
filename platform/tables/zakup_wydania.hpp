// What issue positions took from deliveries, at the cost of that moment.
#pragma once
#include "platform/tables/record.hpp"

struct ZakupWydania : Group {
    static constexpr auto table = "ZAKUP_WYDANIA";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a"
                                 " join TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH = a.ID_POZ_DOK_MAG"
                                 " join A1_POZYCJA p on p.ID_POZ_DOK_MAG = t.ID_POZ_DOK_PRZYCH";
    COLUMN(ref,        ID_POZ_DOK_MAG);
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,        ID_DOK_HANDLOWEGO);
    COLUMN(ref,        ID_POZ_DOK_PRZYCH, "= t.ID_POZ_DOK_PRZYCH");
    COLUMN(Decimal<6>, ILOSC,             "= t.ILOSC");
    COLUMN(Decimal<2>, NETTO,             "= ifnull(t.KOSZT_NETTO, round(p.CENA_NETTO_R * t.ILOSC / p.PRZELICZNIK, 2))");
    COLUMN(Decimal<2>, BRUTTO,            "= ifnull(t.KOSZT_BRUTTO, round(p.CENA_BRUTTO_R * t.ILOSC / p.PRZELICZNIK, 2))");
};
