// The window itself: its layout, how it opens in each mode, and which controls may be used when.
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include <utility>

namespace warehouse_form {
namespace {

bool maySeeContractor()
{
    if (DOKMAG.PRZYCHOD == 1 && !may("OKontrD")) return false;
    if (DOKMAG.ROZCHOD == 1 && !may("OKontrO")) return false;
    return may("OKontr");
}

}

Form::Form(FormMode mode, bool descriptiveOnly, const NewDocument& given, const OrderToRealize& order)
    : WINDOWMANAGER("Pozycje_Dokumentu_Magazynowego_Brw", "Edycja dokumentu magazynowego"), mode(mode), descriptiveOnly(descriptiveOnly),
      given(given), order(order)
{
    layout(column(form(row(TYPDOKUMENTU, Number, Day, Calculation, stretch()), row(Deferred, Margin, Counterpart, stretch())),
                  tabs(Pages, positionsPage(), informationPage(),
                       tab(PackagingPage, row(form(Settled, PaymentForm, PaymentDays), stretch()), stretch())),
                  row(Orders, RegistersInvoice, Print, PrintAfterSaving, POLADODATKOWE, Delivery, stretch(), Save, Cancel)));
    help("dok_mag_formatka.htm");
    Counterpart.Value.onKey(Key::Enter, &Form::counterpartEntered);
    onKey(Key::F5, {&Positions, &PositionList::refresh});
    onKey(Key::Ctrl + Key::Alt + 'K', &Form::showContacts);
    onKey(Key::Ctrl + Key::Shift + 'S', OPENDRAWER);
    onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("DOKMAG_BRW", "XGMO"); });
}

Node Form::positionsPage()
{
    return tab(PositionsPage, Positions.searchRow(), Reader, Positions.Rows, row(Positions.buttons(), Commands, stretch(), Sums));
}

Node Form::informationPage()
{
    return tab(InformationPage,
               row(group("Moment obowiązku podatkowego VAT", form(VatDay, Currency, RateDay, Rate)),
                   group("Dokument", form(Deviation, OwnBarcode, Employee))),
               row(column(group("Odbiór i fakturowanie", form(Distinguisher, Receiver, InvoiceDue)), stretch()),
                   column(Remarks, row(StandardRemark, stretch()))));
}

byte Form::Init()
{
    Request = 0;  // the mode alone says what the form is for
    if (auto refusal = WINDOWMANAGER::Init()) return refusal;
    if (adding()) beginNew();
    else if (auto refusal = takeExisting()) return refusal;
    shownRows.fitColumnsToKind(*this, Positions.Rows);
    Tools.offerOperations();
    remember("szybki_rozchod", Reader.Quick.kind);
    if (Slots.allow("O1")) return goOn;
    if (!adding() && !resumed) rollBack();  // the caller has locked the document for this form
    return notifyLevel;
}

void Form::beginNew()
{
    if (documentId() > 0) DOKMAG.clear();
    TYPDMAG.clear();
    KON.clear();
    DOKH.clear();
    DOKMAG.DATA = TODAY();
    DOKMAG.ID_FIRMY = GLO::ID_FIRMY;
    DOKMAG.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    DOKMAG.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    DRUKUJPOZAPISIE = POBIERZPARAMKONF("u", "WydrDokMagPoZap");
}

byte Form::takeExisting()
{
    if (DOKMAG.read(documentId())) return refuse("Nie znaleziono dokumentu magazynowego!");
    TYPDMAG.clear();
    TYPDMAG.read(DOKMAG.ID_TYPU);
    creationTried = true;
    if (mode == FormMode::resume) {
        // A document that was finished meanwhile has nothing to resume.
        const bool pending = isEditing(FormMode(DOKMAG.FLAGA_STANU));
        mode = pending ? FormMode(DOKMAG.FLAGA_STANU) : FormMode::view;
        resumed = documentChanged = pending;
        otherWarehouse = pending && DOKMAG.ID_MAGAZYNU != GLO::ID_MAGAZYNU;
    }
    if (!viewing()) noteAsOpen();
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    CZY_FAKTURA = invoice > 0 && (viewing() || may(adding() ? "DDokHandl" : "EDokHandl", DOKMAG.ID_MAGAZYNU));
    fiscal = mode == FormMode::change && invoice > 0 && !DOKH.read(invoice) && DOKH.FISKALNY_OK == 1;
    advanceInvoice = invoice == 0 && DOKMAG.ID_FZAL_ORG > 0
                     && one<bool>("select 1 from DOKUMENT_HANDLOWY h join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = h.ID_TYPU"
                                  " where h.ID_DOKUMENTU_HANDLOWEGO={} and t.SYGNATURA='FUE'",
                                  DOKMAG.ID_FZAL_ORG);
    KLASYFIKATORY_INITUSE(documentTable, documentKey, documentId(), additionalFields, int32(mode));
    return goOn;
}

void Form::Open()
{
    WINDOWMANAGER::Open();
    if (resumed && adding()) resumeAdding();
    setTitle();
    offerTypes();
    additionalFieldsAtStart = additionalFields;
    Employee.show();
    if (frozen()) Cancel.caption = descriptiveOnly ? "&Anuluj" : "&Zamknij";
    showCounterpart();
    if (DOKMAG.ID_KONTRAHENTA > 0) contractorRemarks.recognizeIn(DOKMAG.UWAGI);
    proposed = {adding() ? date(DOKMAG.DATA) : date(), DOKMAG.DATA_DH_WYMAGANA};
    Tools.buildMenu(Reader, &Form::showContacts, advanceInvoice && !viewing());
    FirstField = &TYPDOKUMENTU;
    if (documentId() == 0) return;

    FirstField = &Positions.Rows;
    setUpNumbers();
    setUpDeferral();
    proposeDates();
    showPackagingSettlement();
    Positions.refresh();
    headerAtStart = DOKMAG.record().values();
}

// The discount of a commercial document that was only begun for it does not outlive that attempt.
void Form::resumeAdding()
{
    if (DOKMAG.ID_DOKUMENTU_HANDLOWEGO == 0) runOrWarn("call HX_RabatDokumentuNaPozycje({},{},0)", ref(), documentId());
    DOKMAG.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
}

void Form::setTitle()
{
    title = std::string(adding() ? "Dodawanie" : viewing() ? "Podgląd" : "Edycja") + " dokumentu magazynowego";
    if (!adding() && DOKMAG.SEMAFOR > 0)
        title += " (" + one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", DOKMAG.SEMAFOR) + ")";
}

// All that may ask or warn waits until the window stands behind the box.
void Form::opened()
{
    XFPRNSETHWND(id());
    Reader.Mode.warnOfLock();
    if (otherWarehouse) {
        const auto name = one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", DOKMAG.ID_MAGAZYNU);
        MSG_OSTRZEZENIE("Edytujesz dokument niezatwierdzony pochodzący z magazynu " + name
                        + "|W celu wprowadzenia nowych pozycji proszę go zatwierdzić i przełączyc się na magazyn " + name + ".");
    }
    if (!viewing()) {
        PozostalyLimitKupiecki[DocumentFamily::warehouse] = unlimitedCredit;
        creditAllows(Positions.limitLifted);
    }
    if (documentId() == 0) takeGiven();
    Slots.allow("O2");
    refreshLastPrices(Positions);
    if (adding() && !resumed) {  // what the form proposed is no change by the user
        documentChanged = false;
        headerAtStart = DOKMAG.record().values();
    }
    if (!order) return;
    DOKMAG.ID_TYPU = order.type;
    post(Event::Accepted, TYPDOKUMENTU);
}

byte Form::TakeWindowEvent()
{
    const Event taken = event();
    const byte answer = WINDOWMANAGER::TakeWindowEvent();
    if (taken == Event::Opened) opened();
    return answer;
}

void Form::keepTyped()
{
    if (!adding() || documentId() == 0) return;
    typed.keep(sqlText("update DOKUMENT_MAGAZYNOWY set UWAGI={}, ODEBRAL={}, DATA_VAT={}, ID_RO={} where ID_DOK_MAGAZYNOWEGO={}"
                       " and FLAGA_STANU={} and SEMAFOR={}",
                       CLIP(DOKMAG.UWAGI), CLIP(DOKMAG.ODEBRAL), DOKMAG.DATA_VAT, DOKMAG.ID_RO, documentId(), EditState::added,
                       GLO::ID_UZYTKOWNIKA));
}

byte Form::Kill()
{
    if (Opened) XFPRNSETHWND(0);
    releaseArticleList();
    DELKOO(heldOpen, openInForm);
    return WINDOWMANAGER::Kill();
}

void Form::noteAsOpen()
{
    heldOpen = documentId();
    ADDKOO(heldOpen, openInForm);
}

void Form::Reset()
{
    resetHeader();
    resetInformation();
    resetPositions();
    resetButtons();
    keepTyped();
}

void Form::resetHeader()
{
    const bool typed = DOKMAG.ID_TYPU > 0, invoiced = DOKMAG.ID_DOKUMENTU_HANDLOWEGO > 0;
    TYPDOKUMENTU.disabled = creationTried;
    Number.disabled = frozen() || numbering.automatic();
    Day.Value.disabled = frozen();
    Calculation.disabled = frozen() || !typed || invoiced;
    Deferred.hidden = !(documentIs("MW") || (documentIs("PZ") && adding()) || isDeferred());
    Deferred.disabled = !(adding() || sendsReceipt()) || frozen() || deferralLocked || deferralForced || invoiced;
    Margin.hidden = !documentIs("PZ") && !documentIs("MW");
    Margin.disabled = creationTried;

    const bool invoiceFollows = adding() && CZY_FAKTURA;
    const bool settled = (!adding() && (isTransfer() || isDeferred())) || (invoiced && !invoiceFollows);
    Counterpart.Value.caption = isTransfer() ? "&Magazyn docelowy" : "&Kontrahent";
    Counterpart.Pick.tip = isTransfer() ? "Wybierz: Magazyn docelowy" : "Wybierz: Kontrahent";
    Counterpart.Value.disabled = frozen() || !typed || typeRefused || settled;
    Counterpart.Value.password = frozen() && !maySeeContractor();
}

void Form::resetInformation()
{
    const bool invoiceable = TYPDMAG.FAKTURA == 1;
    VatDay.Value.disabled = Day.Value.disabled || !invoiceable || DOKMAG.ID_DOKUMENTU_HANDLOWEGO > 0;
    InvoiceDue.Value.disabled = frozen() || !invoiceable;
    Employee.Has.disabled = frozen();
    Distinguisher.hidden = !hasDistinguisher();
    Distinguisher.disabled = frozen() || distinguisherNumbering.automatic();
    Receiver.Value.disabled = frozen() || documentId() == 0;
    Remarks.readOnly = StandardRemark.disabled = frozen() && !descriptiveOnly;
    PackagingPage.hidden = !documentIs("RO");
    Settled.Value.disabled = PaymentForm.Value.disabled = PaymentDays.disabled = frozen();
}

void Form::resetPositions()
{
    const bool open = documentId() > 0 && !targetRefused && !viewing(), change = open && !frozen();
    Positions.setAccess(
        {.viewing = viewing(), .open = open, .describe = !viewing() && !fiscal, .change = change, .add = change && !otherWarehouse});
    if (documentId() == 0) Positions.Rows.emptyText = "Wybierz typ dokumentu, a potem kontrahenta lub magazyn docelowy";
    if (documentIs("MP") && isDeferred()) Positions.Add.disabled = true;
    Positions.Filter.Edit.disabled = Positions.Filter.Clear.disabled = Positions.Marked.Only.disabled = frozen();
    Reader.Mode.Modes.Switch.disabled = frozen();
    Reader.verifies = isDeferred() && !adding();  // there is nothing to compare with while it is being entered
}

void Form::resetButtons()
{
    const bool hasOrders = !documentIs("RO") && !documentIs("MP");  // those of its contractor
    const bool takesOrders = hasOrders && (DOKMAG.TRYBREJESTRACJI == Registration::ordinary || isDeferred());
    Orders.REALIZACJAZAM.disabled = !Positions.access().add || !takesOrders;
    RegistersInvoice.disabled = !adding() || TYPDMAG.FAKTURA != 1 || DOKMAG.ID_DOKUMENTU_HANDLOWEGO > 0 || (creationTried && DOKMAG.MARZOWY)
                                || !may("DDokHandl", DOKMAG.ID_MAGAZYNU);
    Print.disabled = documentId() == 0 || DRUKUJPOZAPISIE != "Tak";
    PrintAfterSaving.disabled = !adding() || resumed;
    PrintAfterSaving.icon = DRUKUJPOZAPISIE == "Tak" ? "ico_wz_on" : "druk_mag";
    Delivery.disabled = frozen() || documentId() == 0 || !documentIs("WZ");
    Save.hidden = frozen() && !descriptiveOnly;
    Save.disabled = !Positions.any() || targetRefused;
}

}

void POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode mode, byte descriptiveOnly, const NewDocument& given)
{
    warehouse_form::Form{mode, descriptiveOnly == 1, given}.Run();
}
void newWarehouseDocumentFor(const OrderToRealize& order)
{
    DOKMAG.clear();
    warehouse_form::Form{FormMode::create, false, {}, order}.Run();
}
