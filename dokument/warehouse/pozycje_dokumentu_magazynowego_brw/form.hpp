// The form of one warehouse document: its header in DOKMAG, its type in TYPDMAG, and the list of its positions.
//
// A new document comes into being on the server as soon as its type and counterpart are known. From then on each
// position is stored at once; Zapisz approves the whole, and any other way out takes it back.
#pragma once
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/orders.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/rows.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/tools.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace warehouse_form {

constexpr text documentTable = "Dokument_magazynowy", documentKey = "id_dok_magazynowego";

inline bool hasDistinguisher() { return startsWith(TYPDMAG.RODZAJ, "P") || TYPDMAG.SYGNATURA == "OO"; }
ref receivingType();  // MP, the other half of a transfer

class Form final : public WINDOWMANAGER {
public:
    Form(FormMode mode, bool descriptiveOnly, const NewDocument&, const OrderToRealize& = {});
private:
    // --- window.cpp: opening, and the states of the controls
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeWindowEvent() override;
    byte Kill() override;
    Node positionsPage();
    Node informationPage();
    void beginNew();
    byte takeExisting();
    void noteAsOpen();  // so that no second form of this program takes the document
    void keepTyped();
    void resumeAdding();
    void setTitle();
    void opened();
    void resetHeader();
    void resetInformation();
    void resetPositions();
    void resetButtons();
    bool adding() const { return mode == FormMode::create; }
    bool viewing() const { return mode == FormMode::view; }
    bool sendsReceipt() const { return documentIs("MW") && (adding() || !DOKMAG.ID_MM); }  // anew, when the former one was deleted
    bool frozen() const { return viewing() || fiscal || descriptiveOnly; }

    // --- header.cpp: type, numbers, the row on the server
    void offerTypes();
    void takeGiven();
    void typeChosen();
    void leaveType();
    void takeTypesRemark();
    void setUpType();
    void takeKindOfType();
    void setUpDeferral();
    void setUpNumbers();
    void proposeDates();
    void followDay(date taxed);
    bool changeHeader(ref contractor, date);
    void showCounterpart();
    void showPackagingSettlement();
    void createHeader();
    bool storeHeader();
    bool mayLend();

    // --- counterpart.cpp: the contractor or the target warehouse
    enum class Pick { taken, givenUp, vetoed };
    byte counterpartTyped();
    void counterpartEntered();
    void pickCounterpart();
    bool chooseCounterpart(text locator);  // false = the former one stays
    void takeContractor(ref contractor);
    bool giveToContractor();
    Pick pickContractor(text locator);
    Pick pickTarget();
    void checkTargetRights();
    void afterChoice(Pick);
    void offerContractorPrices();
    void showContacts();

    // --- fields.cpp: the other fields of the header
    void dayEntered();
    void dayChanged();
    void calculationChanged();
    void deferralToggled();
    void chooseReceiver();
    void chooseRemark();
    void showSettledNumber();
    void settledNumberTyped();
    void pickSettledDocument();
    void chooseSettledDocument(text locator);
    void takePaymentForm();
    void editAdditionalFields();
    void editDelivery();

    // --- checks.cpp: each tells what is wrong
    byte numberTyped();
    bool valid();
    bool numberValid();
    bool packagingSettlementValid();
    bool rightsSuffice();
    bool peopleNamed();

    // --- saving.cpp and commercial.cpp
    void save();
    bool addedLinkedArticles();
    bool approve();
    bool saveChange();
    PricesFollowing priceRecalculation() const;
    void print(bool afterApproval);
    void printNow();
    void printingToggled();
    bool registerCommercialDocument();
    bool addCommercialDocument();
    void followCommercialDocument();
    bool vatAgrees() const;

    // --- closing.cpp
    byte TakeCloseEvent() override;
    bool unsaved() const;
    bool rollBack();

    // --- slots.cpp
    void publish(SlotVariables&);
    void runTypeSlots();

    // --- What the form is for. A resumed document becomes `create` or `change`.
    FormMode mode;
    bool descriptiveOnly, resumed = false;
    bool fiscal = false;  // its commercial document has left the fiscal printer
    bool advanceInvoice = false;
    bool otherWarehouse = false;  // resumed in a warehouse that is not its own
    const NewDocument given;
    OrderToRealize order;  // from the order list, until it is realized

    // --- What has happened
    ref heldOpen;
    bool creationTried = false, typeRefused = false, targetRefused = false;
    bool documentChanged = false, linkedArticlesAdded = false;
    bool lendingAgreed = false;
    std::vector<Value> headerAtStart;
    Texts10 additionalFields, additionalFieldsAtStart;
    std::string numberAtSetUp;
    struct {
        date vat, invoice;
    } proposed;  // a day that was typed instead stays
    BroughtCalculation broughtCalculation;
    TypedHeader typed;
    ContractorRemarks contractorRemarks{"PrzenosUwagiKonNaMag", "Czy przenieść uwagi z kartoteki kontrahenta na dokument magazynowy?"};
    Numbering numbering, distinguisherNumbering;

    // --- What the controls show besides DOKMAG
    Text<50> KONTRAHENT_MAGAZYN;
    std::string counterpartName;  // KONTRAHENT_MAGAZYN holds what is typed over it
    byte MP_ODLOZONY = 0, deferralForced = 0, CZY_FAKTURA = 0;
    bool deferralLocked = false;
    Text<3> DRUKUJPOZAPISIE = "Tak";
    Text<30> RO_NR, RO_FORMA;
    std::string typesRemark;
    int32 RO_TERMIN = 0;

    FormSlots Slots{*this,
                    {.prefix = "XGMO",
                     .context = MarkKind::warehouseDocuments,
                     .positionContext = MarkKind::warehousePositions,
                     .document = DOKMAG.ID_DOK_MAGAZYNOWEGO,
                     .mode = mode,
                     .publish = &Form::publish,
                     .refresh = [this] { Positions.refresh(); }}};

    DropList TYPDOKUMENTU{*this, "&Typ dokumentu", DOKMAG.ID_TYPU, "", {.accepted = &Form::typeChosen, .width = 32}};
    Entry Number{*this, "&Numer", DOKMAG.NUMER, {.accepted = &Form::numberTyped, .width = 18}};
    DateEntry Day{*this, "Z &dnia", DOKMAG.DATA, {.accepted = &Form::dayChanged, .selected = &Form::dayEntered}};
    DropList Calculation{*this, "Tryb sumowania", DOKMAG.BRUTTO_NETTO, "Netto|Brutto", {.accepted = &Form::calculationChanged}};
    Check Deferred{*this, "Przychód odłożony w czasie", MP_ODLOZONY, {.accepted = &Form::deferralToggled}};
    Check Margin{*this, "Marżowy", DOKMAG.MARZOWY, {.tip = "Dokument podlegający VAT-marża"}};
    PickEntry Counterpart{*this,
                          "&Kontrahent",
                          KONTRAHENT_MAGAZYN,
                          &Form::pickCounterpart,
                          {.accepted = &Form::counterpartTyped,
                           .column = DOKMAG.ID_KONTRAHENTA,
                           .tip = "Wpisz fragment nazwy, nipu lub adresu.",
                           .width = 50}};

    Sheet Pages{*this};
    Tab PositionsPage{*this, "&1) Pozycje dokumentu"};
    PositionRows shownRows;
    Totals Sums{*this};
    PositionList Positions{*this,
                           {.family = DocumentFamily::warehouse,
                            .mode = mode,
                            .columns = shownRows.columns(),
                            .row = {&shownRows, &PositionRows::fill},
                            .sum = [this] { Sums.sum(Positions.kinds()); },
                            .added = [this] { refreshLastPrices(Positions); }}};
    PositionCommands Commands{*this, Positions};
    PositionReader Reader{*this, Positions, Slots};
    PositionTools Tools{*this, Positions, Commands};

    Tab InformationPage{*this, "&2) Inne informacje"};
    DateEntry VatDay{*this, "Data VAT", DOKMAG.DATA_VAT};
    Entry Currency{*this, "Waluta", DOKMAG.SYM_WAL_VAT, {.readOnly = true, .skipped = true}};
    Entry RateDay{*this, "Data kursu", DOKMAG.DATA_KURS_WAL_VAT, {.readOnly = true, .skipped = true}};
    Entry Rate{*this, "Kurs waluty", DOKMAG.PRZELICZNIK_WAL_VAT, {.picture = "@n12_`4b", .readOnly = true, .skipped = true}};
    Entry Deviation{*this, "Wartość odchyłki", DOKMAG.ODCHYLKA, {.picture = money, .readOnly = true, .skipped = true}};
    Entry OwnBarcode{*this, "Kod kreskowy", DOKMAG.KOD_KRESKOWY, {.readOnly = true, .skipped = true}};
    EmployeeField Employee{*this, DOKMAG.ID_PRACOWNIKA, Slots, warehouseDocumentsNeedEmployee};
    Entry Distinguisher{*this, "Wyróżnik", DOKMAG.WYROZNIK};
    PickEntry Receiver{*this, "&Odebrał", DOKMAG.ODEBRAL, &Form::chooseReceiver, {.width = 30}};
    DateEntry InvoiceDue{*this, "Do kiedy wystawić dokument handlowy", DOKMAG.DATA_DH_WYMAGANA};
    Memo Remarks{*this, "&Uwagi", DOKMAG.UWAGI, {.lines = 5}};
    Button StandardRemark{*this, "Wstaw opis", &Form::chooseRemark, {.tip = "Dopisuje do uwag jeden ze stałych opisów."}};

    Tab PackagingPage{*this, "&3) Dane dokumentu RO"};
    PickEntry Settled{*this, "Do dokumentu nr", RO_NR, &Form::pickSettledDocument, {.accepted = &Form::settledNumberTyped}};
    PaymentFormEntry PaymentForm{*this, "Forma płatności", RO_FORMA, &Form::takePaymentForm};
    Entry PaymentDays{*this, "Termin &płatności [dni]", RO_TERMIN, {.picture = "@n4"}};

    OrderRealization Orders{*this, Positions, Slots};
    Check RegistersInvoice{*this, "Rejestruj dok. handl.", CZY_FAKTURA, {.key = Key::Ctrl + 'W', .tip = "Ctrl+W"}};
    Button Print{*this, command::print, &Form::printNow};
    Check PrintAfterSaving{*this, "Drukuj dokument magazynowy po zapisie", DRUKUJPOZAPISIE, "Tak",
                           "Nie", {.accepted = &Form::printingToggled}};
    Button POLADODATKOWE{*this, command::additionalFields, &Form::editAdditionalFields};
    Button Delivery{*this, "Adres dostawy", &Form::editDelivery, {.key = Key::Ctrl + Key::Shift + 'D'}};
    Button Save{*this, command::save, &Form::save};
    Button Cancel{*this, command::cancel, &Form::cancels};
};

}
