// The excise delivery document of a WZ or PZ with excise goods: made once, numbered "7/2024" within the company's year.
// Both procedures answer its id and number, a row a warehouse document.
#include "platform/procedures/common/rows.hpp"

namespace {

struct Asked : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(int32, unused, "optional");
};

void generate(Server& db, const Asked& a, ref document, date day)
{
    int year = calendarOf(day).year;
    int last = db.value<int>("select max(cast(NUMER as integer)) from AKCYZA_DOSTAWA where ID_FIRMY = {} and DATA between {} and {}",
                             a.company, dateOf(year, 1, 1), dateOf(year, 12, 31));
    insertRow(db, "AKCYZA_DOSTAWA",
              {{"ID_FIRMY", a.company},
               {"ID_DOK_MAGAZYNOWEGO", document},
               {"DATA", day},
               {"ID_UZYTKOWNIKA", a.user},
               {"NUMER", std::to_string(last + 1) + "/" + std::to_string(year)}});
}

// `key` is the column of the warehouse documents that holds the id asked for.
Rows generateFor(Server& db, const Asked& a, const std::string& key)
{
    Rows made;
    if (a.document == 0) return made;
    for (auto [document, day] :
         db.select<ref, date>("select d.ID_DOK_MAGAZYNOWEGO, d.DATA from DOKUMENT_MAGAZYNOWY d where d." + key
                                  + " = {} "
                                    "and d.RODZAJ_DOKUMENTU in ('WZ','PZ') and exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p "
                                    "where p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO and p.AKCYZA = 1) order by 1",
                              a.document)) {
        std::string own = sqlText("from AKCYZA_DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", document);
        if (!anyRow(db, own)) generate(db, a, document, day);
        made.rows.push_back(db.run("select ID_DOK_DOSTAWY, NUMER " + own).rows.at(0));
    }
    return made;
}

Rows forWarehouseDocument(Server& db, const Asked& a) { return generateFor(db, a, "ID_DOK_MAGAZYNOWEGO"); }
Rows forCommercialDocument(Server& db, const Asked& a) { return generateFor(db, a, "ID_DOKUMENTU_HANDLOWEGO"); }
const Procedure registered{"HX_GenerujDostaweAkcyzowa", forWarehouseDocument};
const Procedure registeredCommercial{"HX_GenerujDostaweAkcyzowaDH", forCommercialDocument};

}
