// The form of one commercial document: its header in DOKH, its type in TYPDH, and the positions of its warehouse documents.
//
// A new document comes into being on the server as soon as its type and payer are known. From then on each position is stored at
// once; Zapisz approves the whole, and any other way out takes it back.
#include "dokument/commercial.hpp"
#include "dokument/commercial_form/approval.hpp"
#include "dokument/commercial_form/rows.hpp"
#include "dokument/commercial_form/tools.hpp"
#include "dokument/commercial_form/typed.hpp"
#include "dokument/costs/costcomponents.hpp"
#include "dokument/invoicelinks.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"
#include <fmt/format.h>

namespace commercial_form {
namespace {

ref typeSigned(text signature)
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, signature);
}

bool markedAreUnregistered()
{
    return one<byte>("select TRYBREJESTRACJI from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO in ("
                     + markedSelect(MarkKind::warehouseDocuments) + ") limit 1")
           == Registration::unregistered;
}

class Form final : public WINDOWMANAGER {
public:
    Form(FormMode request, Purpose, text argument, const NewDocument&, const OrderToRealize& = {});
private:
    Node informationPage();
    byte Init() override;
    void beginNew();
    void takeGiven();
    void takeOrder();
    void takeReceipts();
    byte takeExisting();
    void Open() override;
    void opened();
    Control& firstOfNew();
    void Reset() override;
    byte TakeWindowEvent() override;
    byte TakeCloseEvent() override;
    byte Kill() override;

    void typeApplied();
    void takeListedOrder();
    void UtworzNaglowekDokumentu();
    void contractorChosen();
    void issueDayEntered();
    void pageTurned();
    byte beforePosition(byte request);
    void rowChosen();
    void chooseRemark();
    void editAdditionalFields();
    void save();
    bool headerWasSeen();
    bool unsaved() const;
    bool rollBack();
    bool turnedAwayBySlot();
    void publish(SlotVariables&);
    void takeBack();

    Edit edit;
    const FormMode request;
    const std::string argument;  // the side, or for a copy "j" (one) or "w" (one of many)
    const NewDocument given;
    ref presetContractor, contractorOfList, mapped;
    bool headerSeen = false;
    std::vector<Value> headerAtStart;
    Texts10 additionalFieldsAtStart;
    DokumentHandlowyV beforeOpening, beforeSlot;

    FormSlots Slots{*this,
                    {.prefix = "XGHO",
                     .context = MarkKind::commercialDocuments,
                     .positionContext = MarkKind::commercialPositions,
                     .document = DOKH.ID_DOKUMENTU_HANDLOWEGO,
                     .mode = edit.mode,
                     .publish = &Form::publish,
                     .takeBack = &Form::takeBack,
                     .refresh = [this] { Positions.refresh(); }}};
    PositionRows shownRows;
    PositionList Positions{*this,
                           {.family = DocumentFamily::commercial,
                            .mode = edit.mode,
                            .columns = shownRows.columns(),
                            .row = {&shownRows, &PositionRows::fill},
                            .sum = [this] { Sums.SumujDokument(); },
                            .before = &Form::beforePosition,
                            .added =
                                [this] {
                                    Rebate.coverNewPositions();
                                    WypelnijOstatnieCeny(Positions);
                                }}};
    PositionCommands Commands{*this, Positions};
    PositionReader Reader{*this, Positions, Slots};
    PositionTools Tools{*this, edit, Positions, Commands};
    Totals Sums{*this, edit, Positions};
    Discount Rebate{*this, edit, Positions, Sums};
    BankAccount Account{*this, edit};
    Payment Paying{*this, edit, Slots, Positions, Sums, Account};
    Currency Money{*this, edit, Slots, Positions, Account};
    Dates Days{*this, edit, Positions, Paying, Money};
    TaxMarks Taxes{*this, edit, Positions, Sums, Money};
    Heading Head{*this, edit, Slots, Positions};
    Parties People{*this, edit, Slots, {Head, Money, Taxes, Rebate, Paying, Account, Positions}};
    EmployeeField Employee{*this, DOKH.ID_PRACOWNIKA, Slots, invoicesNeedEmployee};
    Sources Origins{*this, edit, Slots, Positions, Money, Rebate, Paying};
    Advances Chain{*this, edit, Positions, Sums};
    TypedValues Typed{*this, edit, Paying};
    Printing Prints{*this, edit, Paying};
    CostComponents Costs{*this,
                         {.viewOnly = [this] { return !edit.stored() || edit.frozen(); },
                          .hasPositions = [this] { return Positions.any(); },
                          .changed = [this] { Positions.wereRepriced(); }}};

    Sheet Pages{*this, {.changed = &Form::pageTurned}};
    Tab PositionsPage{*this, "&1) Pozycje dokumentu"};
    Tab InformationPage{*this, "&2) Informacje nagłówkowe"};
    Tab CostsPage{*this, "&3) Składniki zwiększające koszt zakupu"};
    Check CostsInBase{
        *this, "Pozycje kosztowe w walucie bazowej", DOKH.POZ_KOSZTOWE_BAZOWE, {.accepted = [this] { Money.ZapiszKursWaluty(); }}};
    Memo Remarks{*this, "&Uwagi", DOKH.UWAGI, {.lines = 2}};
    Button StandardRemark{*this, "Wstaw opis", &Form::chooseRemark, {.tip = "Dopisuje do uwag jeden ze stałych opisów."}};
    Button POLADODATKOWE{*this, command::additionalFields, &Form::editAdditionalFields};
    Button Save{*this, command::save, &Form::save};
    Button Cancel{*this, command::cancel, &Form::cancels};

    Approval approval{
        {edit, Slots, Positions, Head, People, Days, Taxes, Money, Sums, Rebate, Paying, Account, Chain, Prints, Employee, POLADODATKOWE}};
};

Form::Form(FormMode request, Purpose purpose, text argument, const NewDocument& given, const OrderToRealize& order)
    : WINDOWMANAGER("Dokument_handlowy_Upd", "Edycja dokumentu handlowego"), edit{.purpose = purpose, .order = order}, request(request),
      argument(argument), given(given)
{
    Money.rated = {this, &Form::takeListedOrder};
    layout(column(
        row(Head, Days.IssueDay, Days.ReceivedDay, stretch()), row(Head.modes(), Money.boxes(), Taxes.boxes(), stretch()),
        row(People, stretch()),
        tabs(Pages, tab(PositionsPage, Positions.searchRow(), Reader, Positions.Rows, row(Positions.buttons(), Commands, stretch(), Sums)),
             informationPage(), tab(CostsPage, row(CostsInBase, stretch()), Costs)),
        row(stretch(), Paying.Summary), row(Origins, Prints, POLADODATKOWE, stretch(), Save, Cancel)));
    help("han_dok.htm");
    Cancel.abandons = true;
    Employee.Has.caption = "Pracownik";  // Alt+R converts the discount
    Positions.Rows.chosen = &Form::rowChosen;
    Days.IssueDay.Value.selected = &Form::issueDayEntered;
    Commands.Operations.runsSlot = [this](text code, ref position) {
        return Slots.runForPosition(code, position, documentId(), slotFlag("$CzyKorekta", false));
    };
    Head.typeApplied = &Form::typeApplied;
    Head.registrationChanged = [this] {
        Days.followIssueDay();
        Sums.SumujDokument();
    };
    People.named = &Form::UtworzNaglowekDokumentu;
    People.chosen = &Form::contractorChosen;
    Reader.beforeAdding = [this] {
        if (isCorrected()) return refuse("Dokument posiada korekty.|Brak możliwości dodania pozycji.");
        return beforePosition(insertRecord);
    };
    Reader.beforeCollecting = [this] { return !Reader.beforeAdding(*this) && edit.store() ? goOn : notifyLevel; };
    onKey(Key::F5, [this] {
        Positions.refresh();
        Costs.reload();
    });
    onKey(Key::Alt + 'P', {&Rebate, &Discount::PokazProgiRabatowe});
    onKey(Key::Ctrl + Key::Shift + 'S', OPENDRAWER);
    onKey(Key::Ctrl + Key::Shift + Key::F12, [] { EDYTUJSLOTY("DOKHAN_BRW", "XGHO"); });
}

Node Form::informationPage()
{
    const Node basics = group("Dane podstawowe",
                              form(row(Days.SaleDay, Days.TaxPoints), Days.GoodsDay, Head.Place, Head.Distinguisher, Head.Basis,
                                   People.Receiver, row(Rebate, Chain)),
                              row(Employee, stretch()), Prints.Grouped, Prints.Transfer, stretch());
    return tab(InformationPage, row(basics, Paying),
               row(column(Money, Taxes, stretch()), column(Taxes.ofUnion(), Remarks, row(StandardRemark, stretch()))));
}

// --- Opening

byte Form::Init()
{
    Request = 0;  // the arguments alone say what the form is for
    if (auto refusal = WINDOWMANAGER::Init()) return refusal;
    if (request == FormMode::create) beginNew();
    else if (auto refusal = takeExisting()) return refusal;
    shownRows.fitColumnsToType(*this, Positions.Rows);
    Commands.offerOperations();
    remember("szybki_rozchod", Reader.Quick.kind);
    beforeOpening = DOKH;
    if (Slots.allow("O1")) return goOn;
    turnedAwayBySlot();
    return notifyLevel;
}

// What the caller has opened for this form is taken back; what was left unapproved earlier stays so.
bool Form::turnedAwayBySlot() { return (edit.resumed && edit.purpose != Purpose::duplicate) || rollBack(); }

void Form::beginNew()
{
    edit.mode = FormMode::create;
    if (!edit.overDocument()) {
        DOKH.clear();
        KON.clear();
        DOKH.ID_FIRMY = GLO::ID_FIRMY;
        DOKH.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
        DOKH.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
        DOKH.DATA_WYSTAWIENIA = DOKH.DATA_SPRZEDAZY = DOKH.DATA_WPLYWU = DOKH.TERMIN_PLAT = TODAY();
        takeGiven();
        takeOrder();
        takeReceipts();
    } else presetContractor = DOKH.ID_KONTRAHENTA;
    if (DOKH.DATA_SPRZEDAZY == 0) DOKH.DATA_SPRZEDAZY = DOKH.DATA_WYSTAWIENIA;
    DOKH.GRUPUJ_POZYCJE = settingIs("u", "GrupPozNaFak", "1");
    Head.advanceFixed = isAdvance();
    Head.beginWith(!edit.overDocument() ? argument : DOKMAG.ROZCHOD == 1 ? "s" : "z", DOKH.ID_TYPU);
}

void Form::takeGiven()
{
    constexpr byte advance = 1;
    const Purpose purpose = edit.purpose;
    const bool ofChain = purpose == Purpose::advance || purpose == Purpose::finalInvoice;
    DOKH.ID_TYPU = typeSigned(given.type == "FVZ" || given.type == "SDS" ? "FV" : given.type);
    if (DOKH.ID_TYPU > 0) presetContractor = given.contractor;
    if (!ofChain && purpose != Purpose::overMarked) contractorOfList = presetContractor;  // theirs has his goods already
    DOKH.DOK_WAL = DOKH.DOK_WAL_KRAJOWY = given.domesticInCurrency;

    auto& state = DOKH.TRYBREJESTRACJI;
    if (purpose == Purpose::unregistered || (purpose == Purpose::overMarked && markedAreUnregistered())) state = Registration::unregistered;
    else if (purpose == Purpose::pattern || given.type == "SDS") state = Registration::pattern;
    else if (given.advance == Registration::deferred) state = Registration::deferred;
    else if (purpose == Purpose::advance || (purpose == Purpose::plain && (given.advance == advance || given.type == "FVZ")))
        state = Registration::advance;

    if (!ofChain || given.firstAdvance == 0) return;
    Advances::continueChain(given.firstAdvance);
    presetContractor = DOKH.ID_KONTRAHENTA;
}

void Form::takeOrder()
{
    const OrderToRealize& order = edit.order;
    if (!order) return;
    presetContractor = order.contractor;
    DOKH.ID_TYPU = order.type;
    DOKH.ID_RACHUNKU = order.account;
    DOKH.TRYBREJESTRACJI = order.advance ? Registration::advance : Registration::ordinary;
    DOKH.DOK_WAL = DOKH.DOK_WAL_KRAJOWY = order.domestic;
    DOKH.ODWROTNY = order.reverse;
    DOKH.SYM_WAL = one<std::string>("select SYM_WAL from ZAMOWIENIE where ID_ZAMOWIENIA={} and DOK_WAL=1", order.id);
}

void Form::takeReceipts()
{
    if (edit.purpose != Purpose::forReceipts) return;
    DOKH.ID_TYPU = typeSigned("FN");
    DOKH.TRYBREJESTRACJI = Registration::nonTurnover;
    for (auto first : rows<ref, date>("select ID_KONTRAHENTA, DATA_SPRZEDAZY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO in ("
                                      + markedSelect(MarkKind::commercialDocuments) + ") order by ID_DOKUMENTU_HANDLOWEGO limit 1"))
        std::tie(presetContractor, DOKH.DATA_SPRZEDAZY) = first;
}

byte Form::takeExisting()
{
    if (DOKH.read(documentId())) return refuse("Nie znaleziono dokumentu handlowego!");
    if (TYPDH.read(DOKH.ID_TYPU)) TYPDH.clear();
    // A document that was finished meanwhile has nothing to resume.
    edit.resumed = request == FormMode::resume && isEditing(FormMode(DOKH.FLAGA_STANU));
    edit.mode = edit.resumed ? FormMode(DOKH.FLAGA_STANU) : request == FormMode::change ? request : FormMode::view;
    edit.changed = edit.resumed;
    KLASYFIKATORY_INITUSE(documentTable, documentKey, documentId(), edit.additionalFields, edit.request());
    if (edit.resumed) Typed.restore();
    if (edit.stored()) LADUJDMFAKTURY(mapped = documentId());
    return goOn;
}

void Form::Open()
{
    WINDOWMANAGER::Open();
    title = edit.adding()    ? "Dodawanie dokumentu handlowego"
            : edit.viewing() ? "Podgląd dokumentu handlowego"
                             : "Edycja dokumentu handlowego";
    if (documentId() > 0 && DOKH.ID_UZYTKOWNIKA > 0)
        title += " (" + one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", DOKH.ID_UZYTKOWNIKA) + ")";
    if (edit.viewing()) Cancel.caption = "Zamknij";
    Prints.documentOnly = edit.purpose == Purpose::duplicate && argument == "w";
    additionalFieldsAtStart = edit.additionalFields;
    Tools.buildMenu(Reader, People, Rebate);
    PositionsPage.hidden = edit.overDocument();
    if (edit.overDocument()) Pages.bringForward(InformationPage);
    headerSeen = edit.overDocument();
    if (edit.purpose == Purpose::advance || edit.purpose == Purpose::finalInvoice) Reader.searchOnly();

    const bool numberFirst = edit.adding() && !isSale() && DOKH.NUMER.blank();
    if (numberFirst) FirstField = &Head.Number;
    else if (edit.fresh() || edit.overDocument()) FirstField = &Head.Type;
    else FirstField = &Positions.Rows;
    if (documentId() == 0) return;
    Positions.refresh();
    headerAtStart = DOKH.record().values();
}

// All that may ask or warn waits until the window stands behind the box.
void Form::opened()
{
    for (Component* part : components) part->prepare();
    XFPRNSETHWND(id());
    Reader.Mode.warnOfLock();
    if (edit.fresh()) {
        Head.applyType();
        if (documentId() == 0 && !edit.overDocument()) select(firstOfNew());
    } else {
        Head.warnOfForbiddenType();
        People.followDocument();
    }
    if (edit.purpose == Purpose::duplicate && Money.proposeRates()) Money.ZapiszKursWaluty();
    if (edit.stored() && !edit.frozen() && DOKH.NARZUT_RABAT != beforeOpening.NARZUT_RABAT && request != FormMode::create)
        Rebate.RabatDokumentuNaPozycje();  // of a slot that ran before the window
    if (edit.changing() || edit.resumed) Paying.SprawdzLimitKupiecki();
    WypelnijOstatnieCeny(Positions);
    if (!Slots.allow("O2")) {
        if (turnedAwayBySlot()) edit.mode = FormMode::view;
        return cancels();
    }
    if (Prints.documentOnly) post(&Form::save);
    Reset();
    show();  // behind the windows that were posted
}

Control& Form::firstOfNew()
{
    constexpr int32 everything = 1, ofType = 4;
    if (Head.numberedByHand()) return Head.Number;
    if (!isSale() || given.treeLevel == 0 || given.treeLevel >= ofType) return People.Contractor.Value;
    return given.treeLevel == everything && Head.Side.enabled() ? Head.Side : Head.Type;
}

byte Form::TakeWindowEvent()
{
    const Event taken = event();
    const byte answer = WINDOWMANAGER::TakeWindowEvent();
    if (taken == Event::Opened) opened();
    return answer;
}

void Form::Reset()
{
    const bool open = edit.stored(), change = open && !edit.frozen() && !Chain.positionsFixed();
    Positions.setAccess({.viewing = edit.viewing(), .open = documentId() > 0, .describe = open, .change = change, .add = change});
    if (documentId() == 0) Positions.Rows.emptyText = "Wybierz typ dokumentu, a potem kontrahenta";
    Reader.Mode.Modes.Switch.disabled = !change || Reader.onlySearches();
    Reader.stepsByKey = !isAdvance();
    Employee.Has.disabled = Remarks.readOnly = StandardRemark.disabled = edit.viewing();
    CostsPage.hidden = isSale() || !inCurrency();
    CostsInBase.disabled = edit.frozen();
    Save.hidden = edit.viewing() || !Chain.approvable();
    Save.disabled = !Head.typeAllowed() || (documentId() == 0 && !edit.overDocument());
}

// --- The header

void Form::typeApplied()
{
    shownRows.fitColumnsToType(*this, Positions.Rows);
    Days.followIssueDay();
    Money.followType();
    Taxes.followType();
    Paying.OdswiezPlatnosci();
    Account.propose();
    if (!Head.typeAllowed()) return;
    if (edit.order && !isAdvance())
        DOKH.OBLICZANIE_WG_CEN = one<std::string>("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA={}", edit.order.id);
    if (edit.overDocument()) Sums.SumujDokument();
    if (std::exchange(contractorOfList, 0) && !admitsContractor(presetContractor)) presetContractor = 0;
    if (presetContractor > 0) People.take(std::exchange(presetContractor, 0));
    else if (isReceipt() && !edit.overDocument()) People.takeRetailContractor();
    else UtworzNaglowekDokumentu();
    if (documentId() == 0) {
        if (continuesChain()) cancels();  // no other contractor could be chosen
        return;
    }
    select(Head.numberedByHand() && DOKH.NUMER.blank() ? static_cast<Control&>(Head.Number) : Positions.Rows);
    if (edit.order) post({this, &Form::takeListedOrder});
    else if (!continuesChain()) post({&Origins, &Sources::offerContractors});
}

// Onto an invoice in a currency it comes as soon as that is named and has a rate.
void Form::takeListedOrder()
{
    if (edit.order) Origins.realizeOrders();
}

void Form::UtworzNaglowekDokumentu()
{
    if (!edit.fresh()) return void(edit.store());
    if (edit.overDocument() || DOKH.ID_PLATNIKA == 0 || DOKH.ID_TYPU == 0) return;
    const auto added = tryOne<ref>("call QZ_DodajParagon_Pre({},{},{},{},{},{},{})", GLO::ID_UZYTKOWNIKA, GLO::ID_MAGAZYNU, GLO::ID_FIRMY,
                                   DOKH.DATA_WYSTAWIENIA, DOKH.ID_KONTRAHENTA, DOKH.ID_TYPU, DOKH.MIEJSCE);
    if (!added) return MSG_OSTRZEZENIE(FILEERRORMSG());
    DOKH.ID_DOKUMENTU_HANDLOWEGO = mapped = *added;
    if (isAdvance() && DOKH.ID_FZAL_ORG == 0) DOKH.ID_FZAL_ORG = *added;
    if (DOKH.ID_FZAL_ORG > 0) DOKH.ID_FZAL_OST = *added;
    const auto number = DOKH.NUMER;
    if (edit.store()) DOKH.read(*added);
    DOKH.NUMER = number;

    if (edit.purpose == Purpose::forReceipts) Origins.repeatReceipts();
    Slots.run("XGHODDND2");
    Chain.headerCreated();
    if (edit.purpose == Purpose::overMarked) Origins.attachMarked();
    if (continuesChain()) Money.computeBasePrices();
    Positions.refresh();
    Reset();
    headerAtStart = DOKH.record().values();
}

void Form::contractorChosen()
{
    if (documentId() == 0) return;
    if (inCurrency() && DOKH.PRZELICZNIK_WAL_PZ <= 0) Money.select();
    else select(Positions.Rows);
    Origins.offerContractors();
}

void Form::issueDayEntered()
{
    if (Head.numberedByHand() && DOKH.NUMER.blank() && !edit.viewing()) refuse("Proszę wprowadzić numer dokumentu!", Head.Number);
}

void Form::pageTurned()
{
    help(CostsPage.on ? "koszty_ue.htm" : "han_dok.htm");
    headerSeen |= InformationPage.on;
}

void Form::chooseRemark()
{
    if (picked(OPIS_DOK_POZ_BRW, DOKH.ID_TYPU, DescriptionOf::commercialDocument)) addRemark(ODPF.OPIS);
}

void Form::editAdditionalFields()
{
    Texts10 values = edit.additionalFields;
    KLASYFIKATORY_OKNO(documentTable, documentKey, documentId(), values, edit.request());
    if (GLOBALRESPONSE == completed && !edit.viewing()) edit.additionalFields = values;
}

// --- Positions

byte Form::beforePosition(byte asked)
{
    if (!Money.named()) return notifyLevel;
    if (!inState(Registration::ordinary) && DOKH.NUMER.blank()) return refuse("Proszę wprowadzić numer dokumentu!", Head.Number);
    if (asked == changeRecord && !Chain.allowsChangeOfRow(false)) return notifyLevel;
    if (asked == insertRecord) edit.taxPointsSettled = false;
    return goOn;
}

void Form::rowChosen()
{
    Positions.Rows.UpdateViewRecord();
    if (edit.frozen() || !Chain.allowsChangeOfRow(true)) return;
    if (Positions.Change.enabled()) Positions.Change.press();
}

// --- Ending

bool Form::headerWasSeen()
{
    const text setting = isSale() ? "WerDanDokHandl" : "WerDanDokHandlZak";
    const bool warns = settingIs("s", setting, "ostrzegaj");
    if (headerSeen || !edit.adding() || edit.purpose == Purpose::duplicate || (!warns && !settingIs("s", setting, "pokaż przed zapisem")))
        return true;
    if (warns) MSG_OSTRZEZENIE("Proszę sprawdzić dane nagłówkowe dokumentu!");
    select(Days.SaleDay.Value.usable() ? static_cast<Control&>(Days.SaleDay.Value) : Remarks);
    headerSeen = true;
    return false;
}

void Form::save()
{
    if (acceptTyped() || Reader.Quick.stopsSave()) return;
    if (settingIs("s", "WerFormPlatZam", "Przed zatwierdzeniem dokumentu")) Paying.SprawdzFormePlatnosciZamowien();
    if (!headerWasSeen()) return;
    edit.changed = true;
    if (!approval.approve()) return;
    Response = completed;
    approval.followUp();
    DOKH.read(documentId());
    finish(completed);
}

bool Form::unsaved() const
{
    if (edit.overDocument()) return true;
    if (documentId() == 0) return false;
    const auto* field = dynamic_cast<const Entry*>(focused());
    if (field && field->touched() && field != &Positions.Sort.Search && field != &Reader.Quick.Code) return true;
    return edit.changed || Positions.changed || edit.additionalFields != additionalFieldsAtStart || DOKH.record().values() != headerAtStart;
}

// The header comes back from its copy too, with all that the form has written meanwhile.
bool Form::rollBack()
{
    if (edit.overDocument()) {
        Rebate.takeBack(beforeOpening.NARZUT_RABAT);
        Taxes.taxGoodsAs("");
        if (!beforeOpening.ODWROTNY && DOKH.ODWROTNY) Taxes.endReverseCharge();
        DOKH = beforeOpening;
        return edit.store();
    }
    if (!edit.stored()) return true;
    if (edit.adding())
        return voidCardCharge({documentId()})
               && runOrWarn(call(QZ_AnulujDokumentHandlowy{.invoice = documentId(), .action = "Upd", .user = GLO::ID_UZYTKOWNIKA}));
    if (!runOrWarn("call QZ_AnulujZmianyDokumentuHandlowego({},{},{})", documentId(), POBIERZPARAMKONF("s", "FIFO_LIFO"),
                   DOKH.TRYBREJESTRACJI))
        return false;
    DOKH.read(documentId());
    return true;
}

byte Form::TakeCloseEvent()
{
    if (Response != completed && !edit.viewing()) {
        if (unsaved()
            && !givesUpChanges(*this, Save, "Wartości dokumentu handlowego uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?"))
            return notifyLevel;
        if (!Slots.allow("A1") || !rollBack()) return notifyLevel;
    }
    Slots.tellOutcome("A2", Response == completed);
    return goOn;
}

// Over a warehouse document the printer and the article list are still that form's.
byte Form::Kill()
{
    if (mapped) CZYSCDMFAKTURY(mapped);
    if (edit.overDocument()) return WINDOWMANAGER::Kill();
    if (Opened) XFPRNSETHWND(0);
    if (request != FormMode::view) releaseArticleList();
    return WINDOWMANAGER::Kill();
}

// --- What the extension slots see and may change

void Form::publish(SlotVariables& slot)
{
    beforeSlot = DOKH;
    auto shareIf = [&](bool may, text name, text type, Field field) {
        may ? slot.share(name, type, field) : slot.give(name, type, field.value());
    };
    slot.give("$RodzajDokHan", "varchar(10)", DOKH.TYP_DOKUMENTU);
    shareIf(!Head.calculationFixed(), "$Brutto_Netto", "varchar(10)", DOKH.OBLICZANIE_WG_CEN);
    slot.give("$RodzajZdarzenia", "tinyint", edit.mode);
    slot.give("$TrybRejestracji", "tinyint", DOKH.TRYBREJESTRACJI);
    slot.give("$WartoscNettoPLN", "decimal(14,4)", DOKH.WARTOSC_NETTO);
    slot.give("$WartoscBruttoPLN", "decimal(14,4)", DOKH.WARTOSC_BRUTTO);
    slot.give("$WartoscNettoWal", "decimal(14,4)", DOKH.WARTOSC_NETTO_WAL);
    slot.give("$WartoscBruttoWal", "decimal(14,4)", DOKH.WARTOSC_BRUTTO_WAL);
    slot.share("$IdKontrahenta", "numeric", DOKH.ID_KONTRAHENTA);
    slot.share("$WyborIdKontrahenta", "numeric", KON.ID_KONTRAHENTA);
    slot.share("$IdPlatnika", "numeric", DOKH.ID_PLATNIKA);
    slot.give("$IdMagazynu", "numeric", DOKH.ID_MAGAZYNU);
    slot.share("$IdPracownika", "numeric", DOKH.ID_PRACOWNIKA);
    slot.share("$WyborFormaPlatnosciKontrahenta", "varchar(255)", KON.FORMA_PLATNOSCI);
    slot.give("$NumerDokHan", "varchar(50)", DOKH.NUMER);
    slot.share("$DataDokHandl", "int", DOKH.DATA_WYSTAWIENIA);
    for (std::size_t i = 0; i < edit.additionalFields.size(); ++i)
        slot.share(fmt::format("$DokHanPole{:02}", i + 1), "varchar(100)", edit.additionalFields[i]);
    slot.share("$RabatProcentowy", "decimal(14,4)", DOKH.NARZUT_RABAT);
    slot.give("$DataWystawieniaDH", "int", DOKH.DATA_WYSTAWIENIA);
    slot.give("$DataSprzedazyZakupuDH", "int", DOKH.DATA_SPRZEDAZY);
    shareIf(inCurrency(), "$SymbolWaluty", "varchar(10)", DOKH.SYM_WAL);
    shareIf(inCurrency(), "$KursWaluty", "decimal(14,6)", DOKH.PRZELICZNIK_WAL_PZ);
    shareIf(inCurrency(), "$DataKursuWaluty", "int", DOKH.DATA_KURS_WAL_PZ);
    shareIf(Slots.running().ends_with("WK2") || Slots.running().ends_with("O2"), "$IdRachunku", "numeric", DOKH.ID_RACHUNKU);
    slot.give("$PoPowieleniu", "tinyint", edit.purpose == Purpose::duplicate);
    slot.share("$PozKosztWalBazowej", "tinyint", DOKH.POZ_KOSZTOWE_BAZOWE);
    Paying.publish(slot);
    Reader.Mode.publish(slot);
}

// Once the edit has ended there is nothing left for a slot's values to change.
void Form::takeBack()
{
    if (edit.viewing() || Response == completed || Slots.running().ends_with("A2")) return;
    const DokumentHandlowy was = beforeSlot;
    if (DOKH.ID_RACHUNKU != was.ID_RACHUNKU) Account.ofSlot = DOKH.ID_RACHUNKU;
    if (DOKH.SYM_WAL != was.SYM_WAL || DOKH.PRZELICZNIK_WAL_PZ != was.PRZELICZNIK_WAL_PZ || DOKH.DATA_KURS_WAL_PZ != was.DATA_KURS_WAL_PZ)
        Money.takeFromSlot();
    if (!isOpen()) return;
    if (DOKH.OBLICZANIE_WG_CEN != was.OBLICZANIE_WG_CEN) PrzeliczPozycjeAlgorytmem(Positions);
    if (DOKH.NARZUT_RABAT != was.NARZUT_RABAT && !edit.frozen()) Rebate.RabatDokumentuNaPozycje();
    People.showNames();
    Employee.show();
    Paying.OdswiezPlatnosci();
}

}
}

void DOKUMENT_HANDLOWY_UPD(FormMode request, CommercialPurpose purpose, text kind, const NewDocument& given)
{
    commercial_form::Form{request, purpose, kind, given}.Run();
}
void newInvoiceFor(const OrderToRealize& order)
{
    const text side = order.as == RealizedAs::receipt ? "z" : "s";
    commercial_form::Form{FormMode::create, CommercialPurpose::plain, side, {}, order}.Run();
}
