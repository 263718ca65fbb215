// A transmission confirms the quantities of a document, or those to be realized of an order.
//
// Until the last call all is noted in marks alone, so a verification that is stopped has changed nothing. It never raises a quantity.
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using namespace collector;

enum Notes {
    confirmedByLine = 502,  // ID the line, ILOSC what it has confirmed
    underWay = 503,         // ID the transmission, ID2 the document or order
    unconfirmed = 504,      // ID the article, ID2 its position, ILOSC what no line has confirmed yet
};

void forgetNotes(Server& db, ref user)
{
    db.execute("delete from ZAZNACZONE where UZYCIE between {} and {} and ID_SESJI = {}", +confirmedByLine, +unconfirmed, user);
}

struct Start : Group {
    COLUMN(ref, buffer);
    COLUMN(ref, target);
    COLUMN(ref, user);
};

// `positions` selects article, position and quantity.
void start(Server& db, const Start& a, const std::string& positions)
{
    chooseLines(db, a.buffer, a.user);
    forgetNotes(db, a.user);
    db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID, ID2) values ({}, {}, {}, {})", +underWay, a.user, a.buffer, a.target);
    db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID, ID2, ILOSC) select {}, {}, " + positions, +unconfirmed, a.user);
}

ref targetOf(Server& db, ref buffer, ref user)
{
    const ref target = db.value<ref>("select ID2 from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID = {}", +underWay, user, buffer);
    if (!target) throw Refusal("Weryfikacja tej transmisji nie została rozpoczęta!");
    return target;
}

struct OfLine : Group {
    COLUMN(ref, line);
    COLUMN(ref, target);
    COLUMN(ref, user);
};

// The oldest positions of the article first.
Rows confirm(Server& db, const OfLine& a)
{
    const Line line = readLine(db, a.line);
    refuseUnfit(db, line);
    if (anyRow(db, "from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID = {}", +confirmedByLine, a.user, a.line)) return {};
    decimal left = line.quantity;
    for (auto [note, open] :
         db.select<ref, decimal>("select ID_AUTO, ILOSC from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID = {} order by ID2",
                                 +unconfirmed, a.user, line.article)) {
        const decimal taken = std::min(left, open);
        if (taken == open) db.execute("delete from ZAZNACZONE where ID_AUTO = {}", note);
        else db.execute("update ZAZNACZONE set ILOSC = {} where ID_AUTO = {}", quantityOf(open - taken), note);
        if ((left = quantityOf(left - taken)) == 0) break;
    }
    db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID, ILOSC) values ({}, {}, {}, {})", +confirmedByLine, a.user, a.line,
               quantityOf(line.quantity - left));
    return {};
}

// `lower` gets each position with what was not confirmed of it. Goods on a line that was left out have come, though nobody has
// compared them yet: their positions stay.
void finish(Server& db, ref buffer, ref user, bool deleting, const std::function<void(ref position, decimal by)>& lower)
{
    const std::string notes = ", ILOSC from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}";
    const std::string compared = sqlText("(select ID from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {})", +confirmedByLine, user);
    const std::string leftOut =
        sqlText("(select ID_ARTYKULU from BUFOR_POZYCJA where ID_BUFORA = {} and ID_ARTYKULU > 0 and ID_POZYCJI not in ", buffer) + compared
        + ")";
    for (auto [position, by] :
         db.select<ref, decimal>("select ID2" + notes + " and ID not in " + leftOut + " order by 1", +unconfirmed, user))
        lower(position, by);
    for (auto [line, quantity] : db.select<ref, decimal>("select ID" + notes + " order by 1", +confirmedByLine, user))
        settle(db, line, quantity);
    if (deleting) deleteSettled(db, buffer);
    forgetNotes(db, user);
}

Rows startDocument(Server& db, const Start& a)
{
    warehouse::openDocument(db, a.target, a.user);
    start(db, a,
          sqlText("ID_ARTYKULU, ID_POZ_DOK_MAG, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and ILOSC > 0",
                  a.target));
    return {};
}

struct EndOfDocument : Group {
    COLUMN(ref,  document);
    COLUMN(ref,  buffer);
    COLUMN(ref,  user);
    COLUMN(bool, deleteSettled);
};

Rows endDocument(Server& db, const EndOfDocument& a)
{
    warehouse::openDocument(db, targetOf(db, a.buffer, a.user), a.user);
    finish(db, a.buffer, a.user, a.deleteSettled, [&](ref position, decimal by) {
        const decimal had = db.value<decimal>("select ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", position);
        if (quantityOf(had - by) <= 0) return warehouse::removePosition(db, position, {});
        db.execute(
            "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = ILOSC - {},"
            " OPAKOWANIA_WYDANO = OPAKOWANIA_WYDANO - (RODZAJ_ARTYKULU = 'O' and RODZAJ_POZYCJI = 'R') * {},"
            " OPAKOWANIA_PRZYJETO = OPAKOWANIA_PRZYJETO - (RODZAJ_ARTYKULU = 'O' and RODZAJ_POZYCJI = 'P') * {} where ID_POZ_DOK_MAG = {}",
            by, by, by, position);
        warehouse::followPosition(db, position, {});
    });
    return {};
}

void requireHeld(Server& db, ref order, ref user)
{
    if (!anyRow(db, "from ZAMOWIENIE where ID_ZAMOWIENIA = {} and SEMAFOR = {}", order, user))
        throw Refusal("Zamówienie nie jest realizowane przez tego użytkownika!");
    holdHere(db, "ZAMOWIENIE", order);
}

Rows startOrder(Server& db, const Start& a)
{
    requireHeld(db, a.target, a.user);
    start(
        db, a,
        sqlText("ID_ARTYKULU, ID_POZYCJI_ZAMOWIENIA, DO_REALIZACJI from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} and DO_REALIZACJI > 0",
                a.target));
    return {};
}

struct EndOfOrder : Group {
    COLUMN(ref,  buffer);
    COLUMN(ref,  user);
    COLUMN(bool, deleteSettled);
};

Rows endOrder(Server& db, const EndOfOrder& a)
{
    requireHeld(db, targetOf(db, a.buffer, a.user), a.user);
    finish(db, a.buffer, a.user, a.deleteSettled, [&](ref position, decimal by) {
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = max(0, round(DO_REALIZACJI - {}, 6)) where ID_POZYCJI_ZAMOWIENIA = {}",
                   by, position);
    });
    return {};
}

const Procedure registered[] = {
    {"HX_BuforNaDokumentWeryfikacja_Start", startDocument}, {"HX_WeryfikacjaBuforNaDokument_Pozycja", confirm},
    {"HX_BuforNaDokumentWeryfikacja_Koniec", endDocument},  {"WU_BuforNaZamowienieWeryfikacja_Start", startOrder},
    {"WU_WeryfikacjaBuforNaZamowienie_Pozycja", confirm},   {"WU_BuforNaZamowienieWeryfikacja_Koniec", endOrder},
};
}
