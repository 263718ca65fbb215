// Adding, changing, deleting, viewing and duplicating: rights around the dispatcher and the forms.
#include "dokument/analyses.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/admission.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include <utility>

namespace warehouse_list {
namespace {

void dispatch(byte request, const DocumentRequest& details = {})
{
    GLOBALREQUEST = request;
    DOKUMENT_MAGAZYNOWY_UPD_PRE(details);
}

void deliverExciseGoods(ref document)
{
    if (settingIs("s", "AutoGenDokAkcyza") && DOKMAG.read(document) == 0
        && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and AKCYZA=1", document))
        GENERUJDOKDOSTAWYAKCYZOWEJ(document, DocumentFamily::warehouse, 0, true);
}

// An approved copy dated today; 0 = failed, and the user was told.
ref copyDocument(ref document)
{
    const ref copy =
        madeDocument(sqlText("call HX_PowielDokMagazynowy({},{},{},{})", GLO::ID_FIRMY, document, TODAY(), GLO::ID_UZYTKOWNIKA));
    if (!copy) return copy;
    deliverExciseGoods(copy);
    if (DOKMAG.read(copy) == 0 && DOKMAG.RODZAJ_DOKUMENTU == "WZ" && settingIs("s", "OpakowaniaPowiazane"))
        SprzedazWiazana(DocumentFamily::warehouse, DOKMAG.DATA, Linked::packaging, 0, copy, DOKMAG.ID_KONTRAHENTA);
    return copy;
}

bool mayCopy() { return mayAdd(DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU) && lendingConfirmed(ref()); }

Marks::Step duplicateOneOfMarked(ref document)
{
    using enum Marks::Step;
    if (DOKMAG.read(document) != 0 || !mayCopy()) return leftOut;
    return copyDocument(document) ? done : confirmed("Czy przerwać powielanie dokumentów?") ? stop : leftOut;
}

std::string duplicating(ref document) { return "Powielanie dokumentu " + numberOfDocument(document); }

}

// The document, or the invoice alone. Which of them is to go is asked afterwards.
bool mayDeleteOneOfBoth()
{
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    return (invoice && may(Action::remove, DocumentFamily::commercial, invoice))
           || mayOrWarned(Action::remove, DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO);
}

bool mayAdd(ref warehouse, ref type)
{
    return mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", warehouse, type);
}

ref madeDocument(const std::string& call)
{
    const auto made = tryRows<ref, std::string>(call);
    if (made.failed || made.empty()) return MSG_OSTRZEZENIE(FILEERRORMSG()), 0;
    const auto& [document, leftOut] = made[0];
    if (!leftOut.empty()) MSG_OSTRZEZENIE("Na nowy dokument nie przeniesiono pozycji:|" + leftOut);
    return document;
}

void Documents::runRequest()
{
    const byte request = std::exchange(GLOBALREQUEST, 0);
    if (!Register.takesRequests()) return;
    if (request == insertRecord) add();
    else if (request == changeRecord) change();
    else if (mayDeleteOneOfBoth()) dispatch(deleteRecord);
}

void Documents::add()
{
    if (!mayAdd(GLO::ID_MAGAZYNU) || !Kinds.offersAdding()) return;
    dispatch(insertRecord, {.added = {.type = Kinds.newSignature(),
                                      .contractor = Filters.Contractor.contractor(),
                                      .advance = Kinds.named("odłożony") ? byte(Registration::deferred) : byte()}});
    Register.requested = DOKMAG.ID_DOK_MAGAZYNOWEGO;
}

void Documents::change()
{
    if (mayChangeWarehouseDocument() && (!atPresentPrices || mayReprice(DocumentFamily::warehouse)))
        dispatch(changeRecord, {.atPresentPrices = atPresentPrices});
}

void Documents::changeAtPresentPrices()
{
    if (!Buttons.Change.usable()) return;
    atPresentPrices = true;
    Rows.Ask(changeRecord);
    atPresentPrices = false;
}

void Documents::view()
{
    if (Register.readHighlighted()) viewWarehouseDocument();
}

// --- Corrections

void Documents::corrections()
{
    if (!mayOpenWarehouseCorrections() || !Register.readHighlighted()) return;
    if (KOREKTADOKMAG_PRE()) Register.showMarked();
    else Marked.refresh();
    Lower.show();
}

void Documents::markCorrections()
{
    if (!Lower.Corrections.empty()) showChain(KORDM.ID_DOK_ORYGINALNEGO);
}

void Documents::showChain(ref original)
{
    ZaznaczDokumentyOryginalu(markKind, WarehouseOrCommercial::warehouse, original);
    Register.showMarked();
}

// --- Duplicating

void Documents::duplicate()
{
    if (Marked.count() > 0) {
        if (Marked.meant() && confirmed("Czy powielić zaznaczone dokumenty?"))
            Marked.walk("Powielanie dokumentów", duplicateOneOfMarked, duplicating);
        return Rows.reload();
    }
    if (!Register.readHighlighted() || !confirmed("Czy powielić dokument " + CLIP(DOKMAG.NUMER) + "?")) return;
    if (!mayCopy()) return;
    if (const ref copy = copyDocument(Rows.id())) Rows.showSaved(toValue(copy));
}

// The company may add a step of its own to this key.
void Documents::duplicateByKey()
{
    if (Buttons.Insert.usable()) duplicate();
    Rows.takeCompanyKey(Key::Shift + Key::Insert);
}

}
