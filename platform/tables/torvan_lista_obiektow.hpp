// A named list of articles or contractors.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanListaObiektow : Group {
    static constexpr auto table = "TORVAN_LISTA_OBIEKTOW";
    COLUMN(ref,      ID_LISTY, "key");
    COLUMN(Text<50>, NAZWA_LISTY);
    COLUMN(int32,    UZYCIE);  // 102 or 120
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU, "zero");  // 0 = articles match by catalogue index
    // The next list gets the same id, and must not find what this one held.
    static constexpr const char* triggers[] = {
        "LISTA_OBIEKTOW_DELETED after delete on TORVAN_LISTA_OBIEKTOW begin"
        " delete from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY = old.ID_LISTY;"
        " delete from TORVAN_LISTY_SZABLONOW_DOKSER where ID_LISTY = old.ID_LISTY;"
        " delete from TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW where ID_LISTY = old.ID_LISTY; end",
    };
};
extern thread_local Buffer<TorvanListaObiektow> MLO;
