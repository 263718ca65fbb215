// The one profile of XML exchange that a contractor may have.
#include "platform/procedures/common/rows.hpp"

namespace {

struct Tie : Group {
    COLUMN(ref,         contractor);
    COLUMN(ref,         profile);
    COLUMN(std::string, action);
};

Rows tie(Server& db, const Tie& a)
{
    if (a.action != "zapisz" && a.action != "skasuj") throw Refusal("Nieznana operacja na profilu: " + a.action + "!");
    db.execute("delete from TORVAN_PROFIL_USTAWIEN_KONTRAHENTA where ID_KONTRAHENTA = {}", a.contractor);
    if (a.action == "zapisz")
        db.execute("insert into TORVAN_PROFIL_USTAWIEN_KONTRAHENTA (ID_KONTRAHENTA, ID_PROFILU) values ({}, {})", a.contractor, a.profile);
    return {};
}
const Procedure registered{"WU_ProfilXMLKontrahenta", tie};

Rows profileOf(Server& db, ref contractor)
{
    return db.query("select p.ID_PROFILU, p.NAZWA from TORVAN_PROFIL_USTAWIEN_KONTRAHENTA k"
                    " join TORVAN_PROFILE_USTAWIEN p on p.ID_PROFILU = k.ID_PROFILU where k.ID_KONTRAHENTA = {}",
                    contractor);
}
const TableFunction function{"WU_Func_PodajProfilXMLKontrahenta", "id_profilu, nazwa", profileOf};

}
