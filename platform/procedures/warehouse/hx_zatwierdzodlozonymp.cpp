// The goods of a deferred receipt come in: of one warehouse document, or of all those under a commercial one. A commercial document
// is deferred for as long as one of its receipts is.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/procedures/warehouse/transfers.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   document);
    COLUMN(ref,   user);
    COLUMN(ref,   employee);  // none keeps it
    COLUMN(date,  day);      // none keeps it
    COLUMN(int32, family);
    COLUMN(int32, prices, "optional");  // a PriceUpdate
};

void takeIn(Server& db, const Document& d, const Arguments& a)
{
    if (d.isOpen())
        throw Refusal(Refusal::held, "Dokument " + documentName(db, "DOKUMENT_MAGAZYNOWY", d.id()) + " jest właśnie modyfikowany"
                                         + heldBy(db, d.SEMAFOR) + "!");
    if (d.TRYBREJESTRACJI != deferred) throw Refusal("Dokument " + CLIP(d.NUMER) + " nie jest odłożony w czasie!");
    refuseOpenHalf(db, d);
    demand(db, Action::add, d);
    updateRow(
        db, "DOKUMENT_MAGAZYNOWY", d.id(),
        {{"TRYBREJESTRACJI", +ordinary}, {"DATA", a.day ? a.day : d.DATA}, {"ID_PRACOWNIKA", a.employee ? a.employee : d.ID_PRACOWNIKA}});
    const int prices = a.prices ? a.prices : +unasked;
    const bool transferred = d.RODZAJ_DOKUMENTU == "MP";
    if (transferred) leaveUnwantedPrices(db, d, prices);
    book(db, d.id(), prices);
    if (transferred && companySetting(db, d.ID_FIRMY, "DodajRubrykiMM") == "Tak") addMissingPrices(db, d);
}

// Goods come in today; another day is typed.
void refuseTypedDay(const Arguments& a, text table, text column, ref warehouse, ref type)
{
    if (a.day && a.day != TODAY() && !mayWrite(table, column, warehouse, type))
        throw Refusal(withMissingRight("Brak uprawnień na zmianę daty dokumentu!", rightOfColumn(table, column)));
}

Rows receive(Server& db, const Arguments& a)
{
    db.commitDurably();
    if (a.family == ofWarehouse) {
        const Document d = readDocument(db, a.document);
        refuseTypedDay(a, "DOKUMENT_MAGAZYNOWY", "DATA", d.ID_MAGAZYNU, d.ID_TYPU);
        takeIn(db, d, a);
        if (!anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO = {} and TRYBREJESTRACJI = {}", d.ID_DOKUMENTU_HANDLOWEGO,
                    +deferred))
            db.execute("update DOKUMENT_HANDLOWY set TRYBREJESTRACJI = {} where ID_DOKUMENTU_HANDLOWEGO = {} and TRYBREJESTRACJI = {}",
                       +ordinary, d.ID_DOKUMENTU_HANDLOWEGO, +deferred);
        return {};
    }
    ::demand(db, Action::add, DocumentFamily::commercial, a.document);
    const invoices::Invoice h = invoices::readInvoice(db, a.document);
    refuseTypedDay(a, "DOKUMENT_HANDLOWY", "DATA_WPLYWU", h.ID_MAGAZYNU, h.ID_TYPU);
    if (!db.execute("update DOKUMENT_HANDLOWY set TRYBREJESTRACJI = {} where ID_DOKUMENTU_HANDLOWEGO = {} and TRYBREJESTRACJI = {}"
                    " and FLAGA_STANU = {}",
                    +ordinary, a.document, +deferred, +atRest))
        throw Refusal("Dokument handlowy nie jest odłożony w czasie albo jest właśnie modyfikowany!");
    for (const Document& d : readAll<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO = {} and TRYBREJESTRACJI = {}",
                                               a.document, +deferred))
        takeIn(db, d, a);
    return {};
}
const Procedure registered{"HX_ZatwierdzOdlozonyMP", receive};
}
