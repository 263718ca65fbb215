// Who placed the orders that a document realizes; empty when they name different persons.
#include "platform/server/engine/server.hpp"

namespace {

struct Document : Group {
    COLUMN(ref,   id);
    COLUMN(int32, family);                           // 1 warehouse document, else commercial
};

Rows orderingPerson(Server& db, const Document& a)
{
    const std::string owner = a.family == 1 ? "p.ID_DOK_MAGAZYNOWEGO" : "p.ID_DOK_HANDLOWEGO";
    return db.query(sqlText("select case count(distinct z.OSOBA_ZAMAWIAJACA) when 1 then substr(min(z.OSOBA_ZAMAWIAJACA), 1, 50) else '' end"
                            " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA = p.ID_POZ_ZAM"
                            " join ZAMOWIENIE z on z.ID_ZAMOWIENIA = pz.ID_ZAMOWIENIA"
                            " where " + owner + " = {} and p.ILOSC <> 0 and z.OSOBA_ZAMAWIAJACA <> ''", std::int64_t(a.id)));
}
const Procedure registered{"WU_PobierzOsobeOdbierajacazZamowien", orderingPerson};

}
