// The form of one warehouse document: its header in DOKMAG, its type in TYPDMAG, and the list of its positions.
//
// A new document comes into being on the server as soon as its type and counterpart are known. From then on each
// position is stored at once; Zapisz approves the whole, and any other way out takes it back.
#pragma once
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/services/quentis/scanner.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/peldor/listoperations.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace warehouse_form {
using namespace position_calls;

constexpr byte warehouseFamily = 1;  // how procedures that serve all kinds of documents name this one
constexpr int32 positionMarks = MarkKind::warehousePositions;
constexpr text documentTable = "Dokument_magazynowy", documentKey = "id_dok_magazynowego";
constexpr text positionTable = "Pozycja_dokumentu_magazynowego";
constexpr text autoNumber = "<auto>";

namespace Registration {
constexpr byte ordinary = 0, deferred = deferredReceipt;  // TRYBREJESTRACJI
}
enum PositionKinds : int { allKinds = 1, goodsAndServices, packagingOnly };
enum ReaderMode : int { adds, subtracts, searches, overwrites, addsNew, readerModes };

inline ref documentId() { return DOKMAG.ID_DOK_MAGAZYNOWEGO; }
inline bool isTransfer() { return documentIs("MW") || documentIs("MP"); }
inline bool isDeferred() { return DOKMAG.TRYBREJESTRACJI == Registration::deferred; }
inline bool hasDistinguisher() { return startsWith(TYPDMAG.RODZAJ, "P") || TYPDMAG.SYGNATURA == "OO"; }
void addRemark(text remark);
ref receivingType();                           // MP, the other half of a transfer
Hooks::Variables flag(text name, bool value);  // one more variable for a slot
// A setting of the company that is "Tak", "Nie" or "Pytaj".
inline bool settingOrAnswer(text key, text question)
{
    return settingIs("s", key) || (settingIs("s", key, "Pytaj") && confirmed(question));
}

struct Numbering {
    static constexpr byte byServer = 1, byHand = 2;
    static Numbering of(int32 documentClass);  // for the type and warehouse of DOKMAG
    bool automatic() const { return mode == byServer; }
    std::string format;
    byte flag1 = 0, mode = byServer, flag3 = 0;
};

// A code and what the barcode look-up made of it.
struct Scan {
    bool unresolved() const { return result == ScanResult::failed || result == ScanResult::unknown; }
    std::string code, description;
    BARCODE_INFO info;
    ref position;
    byte result = ScanResult::failed;
};

class Form final : public WINDOWMANAGER {
public:
    Form(int16 mode, bool descriptiveOnly);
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
    void resumeAdding();
    void setTitle();
    void opened();
    void resetHeader();
    void resetInformation();
    void resetPositions();
    void resetButtons();
    bool adding() const { return mode == FormMode::create; }
    bool viewing() const { return mode == FormMode::view; }
    bool frozen() const { return viewing() || fiscal || descriptiveOnly; }
    bool positionsOpen() const { return documentId() > 0 && !targetRefused && !viewing(); }
    bool mayChangePositions() const { return positionsOpen() && !frozen(); }
    bool mayAddPositions() const { return mayChangePositions() && !otherWarehouse; }

    // --- header.cpp: type, numbers, the row on the server
    void offerTypes();
    void takePresets();
    void typeChosen();
    void setUpType();
    void takeKindOfType();
    void setUpDeferral();
    void setUpNumbers();
    void proposeDates();
    void showCounterpart();
    void showPackagingSettlement();
    void createHeader();
    void storeHeader();
    void storeDeferral();
    void repricePositions();
    bool creditAllows();

    // --- counterpart.cpp: the contractor or the target warehouse
    enum class Pick { taken, givenUp, vetoed };
    void counterpartTyped();
    void counterpartEntered();
    void pickCounterpart();
    void chooseCounterpart(text locator);
    void takeContractor(ref contractor);
    Pick pickContractor(text locator);
    Pick pickTarget();
    void checkTargetRights();
    void afterChoice(Pick);
    void carryRemarksOver();
    void offerContractorPrices();

    // --- fields.cpp: the other fields of the header
    void dayEntered();
    void dayChanged();
    void calculationChanged();
    void deferralToggled();
    void employeeToggled();
    void chooseEmployee();
    void chooseReceiver();
    void chooseRemark();
    void showSettledNumber();
    void settledNumberTyped();
    void pickSettledDocument();
    void chooseSettledDocument(text locator);
    void choosePaymentForm();
    void editAdditionalFields();
    void editDelivery();

    // --- positions.cpp: the list
    std::vector<Column> positionColumns();
    static std::vector<SortOrder> positionOrders();
    void fitColumnsToKind();
    void fill(Row&);
    void computeQuantities();
    void computeValues();
    void compareWithLastPrice(Cell&);
    void refreshPositions();
    void positionsWereChanged();
    void sumHeader();
    void refreshLastPrices();
    void kindsChosen();
    void editFilter();
    void clearFilter();
    void setPositionFilter(text condition);
    void marksChanged();
    void rereadMarks();
    void restoreMarks();
    bool dispatch(byte request, int16 asMode, byte source = ArticleSource::list, decimal quantity = 0, decimal grossPrice = 0);
    void addPositions();
    void changePosition();
    void deletePositions();
    void dispatchHighlighted(byte request);

    // --- menu.cpp: the popup and the keys of the list
    void buildMenu();
    void resetMenu();
    void bindKeys();

    // --- operations.cpp: what they start
    void describePositions();
    void editPositionFields();
    void editMarkedFields();
    void openTables();
    void offerOperations();
    void showCustomerOrders();
    void showSupplierOrders();
    void listArticles();
    void setSalePrices();
    void generateBarcodes();
    ref highlightedArticle();
    void showArticleHistory();
    void showArticle();
    void showContacts();
    void showSettlements();
    void changePrices();
    void takeCurrentPrices();
    void setListPrices(int32 markKind);
    void changeIntrastat();
    void showQuantities();
    void showMargins();
    void showInstanceCodes();
    void showLinkedPositions();
    void importXml();
    void exportXml();
    void importDbase();
    void exportDbase();
    void exportToSpreadsheet();
    void arrangeColumns();

    // --- reader.cpp: barcodes, quick issue, the collector
    static std::vector<ScannerMode::Mode> modesOfReader();
    void showReaderMode();
    void readerSwitched();
    void warnOfReaderLock() const;
    void takeScanned(text code);
    void askForCode();
    Scan resolve(text code);
    void lookUp(Scan&);
    void runScanSlots(Scan&);
    void changeScanned(const Scan&);
    void addScanned(const Scan&);
    void raiseByOne();
    void lowerByOne();
    void stepQuantity(int step);
    void storeQuantity(decimal quantity);
    void nextQuickKind();
    void quickKindChosen();
    byte quickCodeTyped();
    void askForQuickCode();
    bool issueQuickly(text code);
    void openCollector();

    // --- orders.cpp
    void realizationAsked();
    void realizeOrders();
    ref realizeIntoTransfer();
    ref realizeForContractor();
    void takeOrderRemark();
    void proposeOrderingPerson();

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
    byte priceRecalculation() const;
    void print(bool afterApproval);
    void printNow();
    void printingToggled();
    bool registerCommercialDocument();
    bool addCommercialDocument();
    void followCommercialDocument();
    bool vatAgrees() const;

    // --- closing.cpp
    void leave();
    byte TakeCloseEvent() override;
    bool unsaved() const;
    bool rollBack();

    // --- slots.cpp
    void publish(SlotVariables&);
    std::vector<std::string> slotCodes(text event) const;
    bool runSlot(Hooks&, text code, ref id, ref id2, const Hooks::Variables& more = {});
    bool slotsAllow(text event, const Hooks::Variables& more = {});
    void tellSlots(text event, ref id2, const Hooks::Variables& more = {});
    void runTypeSlots();
    void runOutcomeSlots(text event, bool succeeded);

    // --- What the form is for. A resumed document becomes `create` or `change`.
    int16 mode;
    bool descriptiveOnly, resumed = false;
    bool fiscal = false;  // its commercial document has left the fiscal printer
    bool advanceInvoice = false;
    bool otherWarehouse = false;  // resumed in a warehouse that is not its own
    NewDocumentPresets presets;
    struct {
        ref order, contractor, type;
    } realized;  // when the order list opened the form

    // --- What has happened
    ref heldOpen;
    bool creationTried = false, typeRefused = false, targetRefused = false;
    bool documentChanged = false, positionsChanged = false, linkedArticlesAdded = false;
    bool hasPositions = false;
    byte limitLifted = 0;
    std::vector<Value> headerAtStart;
    Texts10 additionalFields, additionalFieldsAtStart;
    std::string distinguisherAtStart, numberAtSetUp, contractorRemarks;
    Numbering numbering, distinguisherNumbering;
    std::vector<ref> marks;  // this form's; the table has one set for all forms of the user
    byte readerLocked = 0, refreshAsked = 0;

    // --- What the controls show besides DOKMAG
    Text<50> KONTRAHENT_MAGAZYN, NAZWAPRACOWNIKA;
    std::string counterpartName;  // KONTRAHENT_MAGAZYN holds what is typed over it
    byte MP_ODLOZONY = 0, deferralForced = 0, CZY_FAKTURA = 0, CZY_PRAC = 0;
    bool deferralLocked = false;
    Text<3> DRUKUJPOZAPISIE = "Tak";
    Text<30> RO_NR, RO_FORMA;
    int32 RO_TERMIN = 0;
    int kinds = allKinds;
    Text<20> quickKind = "Indeks katalogowy";
    Text<29> quickCode;
    Decimal<2> WAR_DOK_NETTO, WAR_DOK_VAT, WAR_DOK_BRUTTO;

    // --- Computed for each row
    std::string NRZAM, description;
    Decimal<4> ILOSC, ILOSC_OPAK_W, ILOSC_OPAK_P, POZOSTALO, WAR_NETTO, WAR_BRUTTO;

    static constexpr auto money = "@n-17_`2";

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
                          {.accepted = &Form::counterpartTyped, .tip = "Wpisz fragment nazwy, nipu lub adresu.", .width = 50}};

    Sheet Pages{*this};
    Tab PositionsPage{*this, "&1) Pozycje dokumentu"};
    Browse Positions{*this,
                     POZDOKMAGV,
                     positionColumns(),
                     {.sorts = positionOrders(),
                      .range = {{POZDOKMAGV.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_DOK_MAGAZYNOWEGO}},
                      .filter = "A.ILOSC <> 0",
                      .row = &Form::fill,
                      .chosen = &Form::changePosition,
                      .whole = true}};
    SortBox Sort{*this, Positions};
    Marks Marked{*this, Positions, positionMarks, "pozycji"};
    DropList Kinds{*this,
                   "Pokaż",
                   kinds,
                   "Wszystkie pozycje|Towary i usługi|Opakowania",
                   {.accepted = &Form::kindsChosen, .key = Key::F7, .skipped = true, .tip = "F7 Rodzaj pozycji."}};
    Button Filter{*this, "", &Form::editFilter, {.icon = "filtrno", .key = Key::F8, .skipped = true, .tip = "F8 Filtr pozycji."}};
    Button NoFilter{*this,
                    "",
                    &Form::clearFilter,
                    {.icon = "czysc", .key = Key::Ctrl + Key::F8, .skipped = true, .tip = "Ctrl+F8 Kasuj filtr pozycji."}};
    Button Barcode{*this, "", &Form::askForCode, {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "F11 Kod kreskowy."}};
    ScannerMode Reader{*this, modesOfReader(), Key::F9, &Form::readerSwitched};
    Button Collector{*this,
                     "Kolektor",
                     &Form::openCollector,
                     {.icon = "kolektor", .key = Key::Ctrl + Key::F11, .skipped = true, .tip = "Ctrl+F11 Kolektor."}};
    Panel QuickIssue{*this};
    Button QuickWindow{
        *this, "", &Form::askForQuickCode, {.icon = "ico_kod_kreskowy", .key = Key::F3, .skipped = true, .tip = "F3 Otworz okno kodu"}};
    DropList QuickKind{*this,
                       "Szybki rozchód",
                       quickKind,
                       "Indeks katalogowy|Indeks handlowy|Kod egzemplarzowy|Nr serii",
                       {.accepted = &Form::quickKindChosen, .key = Key::F4, .skipped = true, .tip = "Zmiana szybkiego rozchodu <F4>"}};
    Entry QuickCode{*this, "", quickCode, {.accepted = &Form::quickCodeTyped, .tip = "Wpisz szukany kod.", .width = 18}};
    Button Add{*this, "Dodaj", &Form::addPositions, {.icon = "dodaj2", .key = Key::Insert}};
    Button Change{*this,
                  "Popraw",
                  &Form::changePosition,
                  {.icon = "popraw2",
                   .key = Key::F2,
                   .tip = "Szybka zmiana ilości możliwa za pomocą\nklawiatury numerycznej:\n"
                          "Shift+Plus zwiększa ilość o 1 \nShift+Minus zmniejsza ilość o 1"}};
    Button Delete{*this, "Usuń", &Form::deletePositions, {.icon = "usun2", .key = Key::Delete}};
    ListOperations Operations{*this, Positions, Marked, "POZ_DOKMAG", "XGMO"};
    Button Describe{*this, "Opis/Nr serii", &Form::describePositions, {.icon = "opis_nrserii", .key = Key::Ctrl + Key::Shift + 'O'}};
    Button Tables{*this, "Tabele", &Form::openTables, {.key = Key::Ctrl + 'T'}};
    Panel Totals{*this};
    Label TotalsTitle{*this, "RAZEM", {.bold = true}};
    Entry Net{*this, "Netto", WAR_DOK_NETTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};
    Entry Vat{*this, "VAT", WAR_DOK_VAT, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 12}};
    Entry Gross{*this, "Brutto", WAR_DOK_BRUTTO, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 13}};

    Tab InformationPage{*this, "&2) Inne informacje"};
    DateEntry VatDay{*this, "Data VAT", DOKMAG.DATA_VAT};
    Entry Currency{*this, "Waluta", DOKMAG.SYM_WAL_VAT, {.readOnly = true, .skipped = true}};
    Entry RateDay{*this, "Data kursu", DOKMAG.DATA_KURS_WAL_VAT, {.readOnly = true, .skipped = true}};
    Entry Rate{*this, "Kurs waluty", DOKMAG.PRZELICZNIK_WAL_VAT, {.picture = "@n12_`4b", .readOnly = true, .skipped = true}};
    Entry Deviation{*this, "Wartość odchyłki", DOKMAG.ODCHYLKA, {.picture = money, .readOnly = true, .skipped = true}};
    Entry OwnBarcode{*this, "Kod kreskowy", DOKMAG.KOD_KRESKOWY, {.readOnly = true, .skipped = true}};
    Check HasEmployee{*this, "P&racownik", CZY_PRAC, {.accepted = &Form::employeeToggled}};
    PickEntry Employee{*this, "", NAZWAPRACOWNIKA, &Form::chooseEmployee, {.tip = "Pracownik przypisany do dokumentu", .width = 26}};
    Entry Distinguisher{*this, "Wyróżnik", DOKMAG.WYROZNIK};
    PickEntry Receiver{*this, "&Odebrał", DOKMAG.ODEBRAL, &Form::chooseReceiver, {.width = 30}};
    DateEntry InvoiceDue{*this, "Do kiedy wystawić dokument handlowy", DOKMAG.DATA_DH_WYMAGANA};
    Memo Remarks{*this, "&Uwagi", DOKMAG.UWAGI, {.lines = 5}};
    Button StandardRemark{*this, "Wstaw opis", &Form::chooseRemark, {.tip = "Dopisuje do uwag jeden ze stałych opisów."}};

    Tab PackagingPage{*this, "&3) Dane dokumentu RO"};
    PickEntry Settled{*this, "Do dokumentu nr", RO_NR, &Form::pickSettledDocument, {.accepted = &Form::settledNumberTyped}};
    PickEntry PaymentForm{*this, "Forma płatności", RO_FORMA, &Form::choosePaymentForm};
    Entry PaymentDays{*this, "Termin &płatności [dni]", RO_TERMIN, {.picture = "@n4"}};

    Button REALIZACJAZAM{*this, "Realizacja zamówień", &Form::realizationAsked, {.key = Key::Ctrl + 'R'}};
    Check RegistersInvoice{*this, "Rejestruj dok. handl.", CZY_FAKTURA, {.key = Key::Ctrl + 'W', .tip = "Ctrl+W"}};
    Button Print{*this, "Drukuj", &Form::printNow, {.icon = "wydruki2", .key = Key::Ctrl + 'D'}};
    Check PrintAfterSaving{*this, "Drukuj dokument magazynowy po zapisie", DRUKUJPOZAPISIE, "Tak",
                           "Nie", {.accepted = &Form::printingToggled}};
    Button POLADODATKOWE{*this, "Pola dodatkowe", &Form::editAdditionalFields, {.key = Key::Ctrl + 'P'}};
    Button Delivery{*this, "Adres dostawy", &Form::editDelivery, {.key = Key::Ctrl + Key::Shift + 'D'}};
    Button Save{*this, "Zapisz", &Form::save, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, "Anuluj", &Form::leave, {.icon = "anuluj", .key = Key::Esc}};

    Hooks Slots{*this, "XGMO", warehouseFamily, &Form::publish};
    Hooks ScanSlots{*this, "XGMO", positionMarks, &Form::publish};
};

}
