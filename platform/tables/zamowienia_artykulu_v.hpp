// Orders of an article: a row for each order and article on it.
#pragma once
#include "platform/tables/zamowienie_v.hpp"

struct ZamowieniaArtykuluV : ZamowienieV {
    static constexpr auto table = "ZAMOWIENIA_ARTYKULU_V";
    static constexpr auto from = "from POZYCJA_ZAMOWIENIA p"
                                 " join ZAMOWIENIE a on a.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
                                 " left join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
                                 " left join ETYKIETA_DOKUMENTU e on e.ID_ETYKIETY = a.ID_ETYKIETY"
                                 " where p.ID_POZYCJI_ZAMOWIENIA = (select min(x.ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA x"
                                 " where x.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA and x.ID_ARTYKULU = p.ID_ARTYKULU)";
    COLUMN(ref, ID_ARTYKULU, "= p.ID_ARTYKULU");
};
extern thread_local Buffer<ZamowieniaArtykuluV> ZAV;
