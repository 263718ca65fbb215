// A cost component of a purchase; ILOSC 0 = deleted.
#pragma once
#include "platform/tables/record.hpp"

struct KosztDokHandl : Group {
    static constexpr auto table = "KOSZT_DOK_HANDL";
    COLUMN(ref,        ID_KOSZTU, "key");
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Decimal<4>, ILOSC);
    COLUMN(Decimal<2>, CENA_NETTO);
    COLUMN(Decimal<2>, CENA_BRUTTO);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<2>, WARTOSC_NETTO);
    COLUMN(Decimal<2>, WARTOSC_BRUTTO);
    enum Effect : byte { onNone = 0, onAll = 1, onChosen = 2 };  // on positions; the chosen ones are those of INTER_KOSZT_POZ
    COLUMN(byte,       RODZAJ_KOSZTU);
    COLUMN(byte,       BEZ_WPLYWU_NA_VAT);

    COLUMN(ref,        ID_PLATNIKA);  // none = no settlement of its own
    COLUMN(Text<30>,   NUMER);
    COLUMN(Text<50>,   FORMA_PLAT);
    COLUMN(date,       TERMIN_PLAT);
    COLUMN(date,       DATA_WYST_FAK);
    COLUMN(date,       DATA_OTRZ_FAK);
    COLUMN(date,       DATA_OPER_GOSP);
    COLUMN(byte,       ROZRACH_NB);  // 0 net, 1 gross

    COLUMN(ref,        ID_KOSZTU_KORYGOWANEGO);  // of a correction: the same cost before it

    static constexpr TableKey keys[] = {
        {"KOSZT_DOK_HANDL_IDDOKUMENTU_HANDLOWEGO_NAZWA", "ID_DOKUMENTU_HANDLOWEGO, NAZWA"},
    };
};
extern thread_local Buffer<KosztDokHandl> KOSDH;
