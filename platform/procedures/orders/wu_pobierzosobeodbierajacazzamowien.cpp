// Who placed the orders that a document realizes; empty when they name different persons.
#include "platform/engine/server.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {

struct Document : Group {
    COLUMN(ref,   id);
    COLUMN(int32, family);
};

Rows orderingPerson(Server& db, const Document& a)
{
    const std::string owner = a.family == warehouse::ofWarehouse ? "p.ID_DOK_MAGAZYNOWEGO" : "p.ID_DOK_HANDLOWEGO";
    const auto persons = db.select<Text<50>>(
        "select distinct z.OSOBA_ZAMAWIAJACA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
        " join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA = p.ID_POZ_ZAM join ZAMOWIENIE z on z.ID_ZAMOWIENIA = pz.ID_ZAMOWIENIA"
        " where "
            + owner + " = {} and p.ILOSC <> 0 and z.OSOBA_ZAMAWIAJACA <> ''",
        a.id);
    return Rows::of(persons.size() == 1 ? std::get<0>(persons[0]) : "");
}
const Procedure registered{"WU_PobierzOsobeOdbierajacazZamowien", orderingPerson};

}
