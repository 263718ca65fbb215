// Gives a position the instance codes, separated by commas, by which its delivery was found.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
struct Arguments : Group {
    COLUMN(int32,     family);  // 1 position of a document, 2 of an order
    COLUMN(ref,       position);
    COLUMN(Text<100>, codes);
};

Rows tie(Server& db, const Arguments& a)
{
    bool ofDocument = a.family == 1;
    std::string owner = ofDocument ? "ID_POZYCJI_DOK_MAG" : "ID_POZYCJI_ZAMOWIENIA";
    auto open = db.select<bool>(
        ofDocument ? "select d.FLAGA_STANU in (EditState::added, EditState::changed) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join"
                     " DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where p.ID_POZ_DOK_MAG = {}"
                   : "select z.FLAGA_STANU in (EditState::added, EditState::changed) from POZYCJA_ZAMOWIENIA p join ZAMOWIENIE z"
                     " on z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA where p.ID_POZYCJI_ZAMOWIENIA = {}",
        a.position);
    if (open.empty()) throw Refusal("Nie znaleziono pozycji!");
    if (ofDocument) warehouse::demandChange(db, sqlText("p.ID_POZ_DOK_MAG = {}", a.position));
    for (std::string code : split(a.codes, ',')) {
        code = CLIP(code.erase(0, code.find_first_not_of(' ')));
        if (code.empty()
            || anyRow(db,
                      "from KOD_EGZEMPLARZA where " + owner + " = {} and KOD_EGZEMPLARZA = {} and FLAGA_STANU <> KodEgzemplarza::deleted",
                      a.position, code))
            continue;
        insertRow(db, "KOD_EGZEMPLARZA", {{owner, a.position}, {"KOD_EGZEMPLARZA", code}, {"FLAGA_STANU", std::get<0>(open[0])}});
    }
    return {};
}
const Procedure registered{"HX_PowiazKodEgzRozch", tie};
}
