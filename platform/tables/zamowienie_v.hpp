// Orders with names and shown states.
#pragma once
#include "platform/tables/zamowienie.hpp"

struct ZamowienieV : ZamowienieBase {
    static constexpr auto table = "ZAMOWIENIE_V";
    static constexpr auto from = "from ZAMOWIENIE a"
                                 " left join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
                                 " left join ETYKIETA_DOKUMENTU e on e.ID_ETYKIETY = a.ID_ETYKIETY";
    COLUMN(byte,     TYPNUM,             "= a.TYP");
    COLUMN(Text<11>, TYP,                "= case a.TYP when Zamowienie::fromCustomer then 'od odbiorcy' else 'do dostawcy' end");
    COLUMN(Text<1>,  STAN_ZAM,           "= case when a.STATUS_ZAM <> '' then a.STATUS_ZAM else a.STAN_REALIZ end");
    COLUMN(byte,     TRYBREZ,            "= a.AUTO_REZERWACJA");
    COLUMN(Text<12>, TRYB_REZERWACJI,    "= case a.AUTO_REZERWACJA when 1 then 'automatyczny' else 'ręczny' end");
    COLUMN(Text<6>,  PRIORYTET,
        "= case a.PRIORYTET_ZAMOWIENIA when 1 then 'wysoki' when 3 then 'niski' else 'średni' end");
    COLUMN(Text<50>, NAZWA,              "= a.KONTRAHENT");  // contractor
    COLUMN(Text<50>, MAGAZYN,            "= m.NAZWA");
    COLUMN(int32,    LICZBA_ZALACZNIKOW,
        "= (select count(*) from EDOKUMENT z where z.UZYCIE = MarkKind::orders and z.ID_OBIEKTU = a.ID_ZAMOWIENIA)");
    COLUMN(Text<50>, ET_NAZWA,           "= coalesce(e.NAZWA, '')");
    COLUMN(int32,    ET_KOLOR_NAPISU,    "= coalesce(e.KOLOR_NAPISU, 0)");
    COLUMN(int32,    ET_KOLOR_TLA,       "= coalesce(e.KOLOR_TLA, 0)");
};
extern thread_local Buffer<ZamowienieV> ZAMV;
