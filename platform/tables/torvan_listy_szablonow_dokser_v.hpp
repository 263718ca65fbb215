// Marked templates with their lists; ID_LISTY 0 when a template has none.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanListySzablonowDokserV : Group {
    static constexpr auto table = "TORVAN_LISTY_SZABLONOW_DOKSER_V";
    static constexpr auto from = "from ZAZNACZONE z"
                                 " join DOKUMENT_HANDLOWY a on a.ID_DOKUMENTU_HANDLOWEGO = z.ID"
                                 " left join TORVAN_LISTY_SZABLONOW_DOKSER s on s.ID_SZABLONU = a.ID_DOKUMENTU_HANDLOWEGO"
                                 " left join TORVAN_LISTA_OBIEKTOW l on l.ID_LISTY = s.ID_LISTY"
                                 " where z.UZYCIE = MarkKind::commercialDocuments and a.TRYBREJESTRACJI = Registration::pattern";
    COLUMN(Text<30>, SZABLON,     "= a.NUMER");
    COLUMN(Text<50>, NAZWA_LISTY, "= coalesce(l.NAZWA_LISTY, '')");
    COLUMN(ref,      ID_LISTY,    "= coalesce(s.ID_LISTY, 0)");
    COLUMN(ref,      ID_SZABLONU, "= a.ID_DOKUMENTU_HANDLOWEGO");
    COLUMN(int32,    UZYCIE,      "= z.UZYCIE");
    COLUMN(ref,      ID_SESJI,    "= z.ID_SESJI");  // limit the list to the current user by it
};
extern thread_local Buffer<TorvanListySzablonowDokserV> LSDV;
