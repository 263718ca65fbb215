// The excise delivery document of a WZ or PZ with excise goods: made once, numbered "7/2024" within the company's year.
// Both procedures answer its id and number, a row a warehouse document.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/shipping/excise.hpp"
#include "platform/tables/numeracja.hpp"

namespace {

struct Asked : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(int32, unused, "optional");
};

// A number that was given once stays with its document, even a deleted one: an office may have it on paper.
std::string nextNumber(Server& db, ref company, date day)
{
    const int year = calendarOf(day).year;
    const int present = db.value<int>("select max(cast(NUMER as integer)) from AKCYZA_DOSTAWA where ID_FIRMY = {} and NUMER like {}",
                                      company, "%/" + std::to_string(year));
    const int given = db.value<int>("select NUMER from NUMERACJA where ID_FIRMY = {} and ID_MAGAZYNU = 0 and RODZAJ = {} and ID_TYPU = 0"
                                    " and OKRES = {}",
                                    company, +Numeracja::exciseDelivery, year);
    const int next = std::max(present, given) + 1;
    db.execute("insert or replace into NUMERACJA (ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES, NUMER) values ({}, 0, {}, 0, {}, {})",
               company, +Numeracja::exciseDelivery, year, next);
    return std::to_string(next) + "/" + std::to_string(year);
}

void generate(Server& db, const Asked& a, ref document, date day)
{
    insertRow(db, "AKCYZA_DOSTAWA",
              {{"ID_FIRMY", a.company},
               {"ID_DOK_MAGAZYNOWEGO", document},
               {"DATA", day},
               {"ID_UZYTKOWNIKA", a.user},
               {"NUMER", nextNumber(db, a.company, day)}});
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

void moveExciseDelivery(Server& db, ref document, date day)
{
    for (const auto& [id, company, former] : db.select<ref, ref, date>(
             "select ID_DOK_DOSTAWY, ID_FIRMY, DATA from AKCYZA_DOSTAWA where ID_DOK_MAGAZYNOWEGO = {} and DATA <> {}", document, day)) {
        updateRow(db, "AKCYZA_DOSTAWA", id, {{"DATA", day}});
        if (calendarOf(former).year != calendarOf(day).year) updateRow(db, "AKCYZA_DOSTAWA", id, {{"NUMER", nextNumber(db, company, day)}});
    }
}
