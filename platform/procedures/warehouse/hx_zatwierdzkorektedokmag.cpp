// Approves a new or a changed correction. The number given counts only where its type is numbered by hand.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/corrections.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,        correction);
    COLUMN(date,       day);
    COLUMN(Text<30>,   number);
    COLUMN(Text<1000>, remarks);
    COLUMN(ref,        user);
};

Rows approveCorrection(Server& db, const Arguments& a)
{
    Document d = openDocument(db, corrections::readCorrection(db, a.correction).id(), a.user);
    if (a.day < readDocument(db, d.ID_DOK_KORYGOWANEGO).DATA)
        throw Refusal("Data korekty nie może być wcześniejsza niż data korygowanego dokumentu!");
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(), {{"DATA", a.day}, {"DATA_VAT", a.day}, {"UWAGI", CLIP(a.remarks)}});
    if (numbering::formatOf(db, d.subject()).mode != numbering::automatic)
        renumberByHand(db, d.id(), a.number == numbering::pending ? text() : text(a.number));
    else if (d.FLAGA_STANU == changed) numbering::refuseTaken(db, readDocument(db, d.id()).subject(), d.NUMER, d.id());
    if (d.FLAGA_STANU == added) numberDocument(db, d.id());
    corrections::approve(db, d);
    return {};
}
const Procedure registered{"HX_ZatwierdzKorekteDokMag", approveCorrection};
}
