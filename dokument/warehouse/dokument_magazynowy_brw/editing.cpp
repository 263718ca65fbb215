// Adding, changing, deleting, viewing and duplicating: rights and slots around the dispatcher and the forms.
#include "dokument/analyses.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/admission.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/ruskel/stocktaking.hpp"
#include <utility>

namespace warehouse_list {
namespace {

constexpr text noRightToCorrections = "Brak uprawnień na dostęp do korekt dokumentów magazynowych!";

void dispatch(byte request)
{
    GLOBALREQUEST = request;
    DOKUMENT_MAGAZYNOWY_UPD_PRE();
}

void deliverExciseGoods(ref document)
{
    if (settingIs("s", "AutoGenDokAkcyza") && DOKMAG.read(document) == 0
        && one<bool>("select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={} and AKCYZA=1", document))
        GENERUJDOKDOSTAWYAKCYZOWEJ(document, markKind, 0, true);
}

// An approved copy dated today; 0 = failed, and the user was told.
ref copyDocument(ref document)
{
    auto copy = tryOne<ref>("call HX_PowielDokMagazynowy({},{},{},{})", GLO::ID_FIRMY, document, TODAY(), GLO::ID_UZYTKOWNIKA);
    if (copy) deliverExciseGoods(*copy);
    else MSG_OSTRZEZENIE(FILEERRORMSG());
    return copy.value_or(0);
}

// False = the user gives up the rest.
bool duplicateOneOfMarked(ref document)
{
    if (DOKMAG.read(document) != 0 || !mayAdd(DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)) return true;
    return copyDocument(document) || !confirmed("Czy przerwać powielanie dokumentów?");
}

std::string duplicating(ref document) { return "Powielanie dokumentu " + numberOfDocument(document); }

}

bool mayAdd(ref warehouse, ref type)
{
    return permitted(POBIERZUPRAWNIENIE("DDokMag", warehouse, type), "Brak uprawnień na dodawanie dokumentów magazynowych!");
}

byte Documents::beforeRequest(byte request)
{
    requested = Rows.id();
    return Slots.run(Hooks::actionOf(request), "1", requested) ? goOn : notifyLevel;
}

void Documents::runRequest()
{
    const byte request = std::exchange(GLOBALREQUEST, 0);
    if (GLO::BRWOPENING || Request == viewRecord) return;
    if (request == insertRecord) add();
    else if (request == changeRecord) change();
    else dispatch(deleteRecord);
}

void Documents::afterRequest(byte request, byte response)
{
    Slots.afterRequest(request, response, requested);
    Marked.refresh();  // the slots may have changed rows and marks
    showDetails();
}

void Documents::add()
{
    requested = 0;
    if (!mayAdd()) return;
    UstawieniaNowegoDokumentu = {};
    UstawieniaNowegoDokumentu.SYGNATURA = Kinds.signature();
    UstawieniaNowegoDokumentu.ID_KONTRAHENTA = filteredContractor;
    if (Kinds.showsDeferred()) UstawieniaNowegoDokumentu.FZAL = deferredReceipt;
    dispatch(insertRecord);
    requested = DOKMAG.ID_DOK_MAGAZYNOWEGO;
}

void Documents::change()
{
    ZmianaCenNaAktualneDM = atCurrentPrices;
    if (mayChangeWarehouseDocument()) dispatch(changeRecord);
    ZmianaCenNaAktualneDM = 0;
}

void Documents::changeAtCurrentPrices()
{
    if (!Buttons.Change.usable()) return;
    atCurrentPrices = true;
    Rows.Ask(changeRecord);
    atCurrentPrices = false;
}

void Documents::view()
{
    if (!readHighlighted() || !mayViewWarehouseDocument()) return;
    GLOBALREQUEST = changeRecord;
    if (DOKMAG.DOK_KOREKTY) {
        if (permitted(POBIERZUPRAWNIENIE("KorDokMag"), noRightToCorrections)) KOREKTADOKMAG_PRE(viewRecord);
    } else if (ofKind(DOKMAG, {"PZ", "WZ", "MW", "MP", "RO"})) POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::view);
    else if (isStocktaking(DOKMAG)) ARTYKUL_REMANENTU_BRW(DOKMAG.ID_DOK_MAGAZYNOWEGO, true);
    GLOBALREQUEST = 0;
}

// --- Corrections

void Documents::corrections()
{
    if (!permitted(POBIERZUPRAWNIENIE("KorDokMag"), noRightToCorrections) || !readHighlighted()) return;
    KOREKTADOKMAG_PRE();
    if (std::exchange(OdswiezZaznaczeniaDM, 0)) showMarked();
    else Marked.refresh();
    showDetails();
}

void Documents::markCorrections()
{
    if (!Lower.Corrections.empty()) showChain(KORDM.ID_DOK_ORYGINALNEGO);
}

void Documents::showChain(ref original)
{
    constexpr byte ofWarehouseDocuments = 1;
    ZaznaczDokumentyOryginalu(markKind, ofWarehouseDocuments, original);
    showMarked();
}

// --- Duplicating

void Documents::duplicate()
{
    if (Marked.count() > 0) {
        if (confirmed("Czy powielić zaznaczone dokumenty?")) Marked.walk("Powielanie dokumentów", duplicateOneOfMarked, duplicating);
        return Rows.reload();
    }
    if (!readHighlighted() || !confirmed("Czy powielić dokument " + CLIP(DOKMAG.NUMER) + "?")) return;
    if (mayAdd(DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)) Rows.locate(copyDocument(Rows.id()));
}

// The company may add a step of its own to this key.
void Documents::duplicateByKey()
{
    if (Buttons.Insert.usable()) duplicate();
    Rows.takeCompanyKey(Key::Shift + Key::Insert);
}

// --- The administrator's way to mend the flag that the accounts set

void Documents::switchPosted()
{
    if (GLO::ID_UZYTKOWNIKA != builtInAdministrator || !readHighlighted()) return;
    const bool posted = DOKMAG.DOK_ZAKSIEGOWANY, marked = Marked.count() > 0;
    std::string question = marked ? (posted ? "Zaznaczone dokumenty są zaksięgowane." : "Zaznaczone dokumenty nie są zaksięgowane.")
                                  : (posted ? "Dokument jest zaksięgowany." : "Dokument nie jest zaksięgowany.");
    question += posted ? "|Czy odblokować znacznik księgowania?" : "|Czy ustawić znacznik księgowania?";
    if (MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) != BUTTON::YES) return;
    std::string documents = marked ? markedSelect(markKind) : sqlText("{}", Rows.id());
    runOrWarn("update DOKUMENT_MAGAZYNOWY set DOK_ZAKSIEGOWANY={} where ID_DOK_MAGAZYNOWEGO in (" + documents + ")", !posted);
    Rows.reload();
}

}
