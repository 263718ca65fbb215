// The list of warehouse documents: worked in, only browsed, or picked from under request 4.
#pragma once
#include "dokument/warehouse/dokument_magazynowy_brw/details.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/kindtree.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/siblings/mirsalo/listlabels.hpp"
#include "platform/siblings/peldor/listoperations.hpp"
#include "platform/siblings/vestran/daterange.hpp"

namespace warehouse_list {

inline constexpr auto listKey = "DOKMAG_BRW", registerName = "Dokument_magazynowy";
inline constexpr int32 markKind = MarkKind::warehouseDocuments;

// What the caller opens the list for.
struct Context {
    static Context of(text argument);
    ref warehouse;
    bool browsing = false;         // nothing can be edited, and the user chooses the warehouse
    bool startsOnMarked = false;   // the documents of an advance invoice
    bool picksForAdvance = false;  // only issues that an advance invoice may still take
    std::string contractor;        // SQL over alias A
};

std::string numberOfDocument(ref);
// Both tell the user of a refusal.
bool permitted(bool granted, text refusal);
bool mayAdd(ref warehouse = 0, ref type = 0);

class Documents final : public WINDOWMANAGER {
public:
    explicit Documents(Context);
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeWindowEvent() override;
    byte TakeAccepted() override;
    void applyMode();
    void refresh();
    void highlightMoved();
    void showDetails();
    void showStatus();
    void cellClicked(const Column&);

    // --- filters.cpp
    enum class Due : byte { any, today, overdue };
    void restoreFilters();
    void showFilters();
    void followKind();
    void showWarehouse(ref);
    void chooseWarehouse();
    void filterByCounterpart(text name, text condition, ref contractor = 0);
    void filterByContractor(ref contractor, text name);
    void chooseContractor();
    void filterByHighlighted();
    void editCriteria();
    void chooseSavedCriteria();
    void filterByDue(Due);
    void toggleDueToday();
    void toggleOverdue();
    void chooseBlocked();
    void widenForMarked();
    void showMarked();
    void clearContractor();
    void clearCriteria();
    void clearDates();
    void clearAll();

    // --- editing.cpp
    byte beforeRequest(byte request);
    void runRequest();
    void afterRequest(byte request, byte response);
    void add();
    void change();
    void changeAtCurrentPrices();
    void view();
    void corrections();
    void markCorrections();
    void showChain(ref original);
    void duplicate();
    void duplicateByKey();
    void switchPosted();

    // --- commands.cpp
    bool readHighlighted();
    void describeRows(bool marked);
    void print();
    void sum();
    void attachments();
    void viewInvoice();
    void contacts();
    void addTask();
    void linkedDocuments();
    void changeLog();
    void exportRows();
    void arrangeColumns();
    void askForBarcode();
    void takeScan(text code);
    void searchBarcode(std::string code);
    bool showBarcode(text code);

    // --- operations.cpp
    void offerOperations();
    void invoicePackaging();
    byte markChain();
    void editAdditionalFields();
    void exportPositions();
    void invoiceAsUsual();
    void invoiceAsChosenType();
    void invoice(bool choosesType);
    void explainInvoicing();
    void realizeAsTransfer();
    void realizeAsChosenType();
    void realize(ref type, ref contractor);
    void revalueIssues();
    void exciseDeliveries();

    // --- menus.cpp
    void bindKeys();
    void buildMenu();
    void addFilterItems();
    void addClearingItems(POPUPCLASS&, int level);
    void chooseWhatToClear();

    static inline Due lastDue = Due::any;  // the next list starts with it
    const Context context;
    std::string warehouseName, counterpartName;
    ref filteredContractor;  // 0 = all, several, or a warehouse
    Due due = Due::any;
    int32 kindPlace = 1;
    ref requested;                 // the document of the insert, change or delete in hand
    ref labelAskedOf;              // the status line tells this document's label in place of its state
    bool atCurrentPrices = false;  // for the change in hand

    DocumentList Rows{*this, &Documents::runRequest};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, markKind, "dokumentów"};
    KindTree Kinds{*this};
    Details Lower{*this, Rows};
    DateRangeFilter Dates{*this, Rows, "A.DATA"};
    ListLabels Labels{*this, Rows, Marked, {registerName, "1", "DEtykietyDokMag", "UEtykietyDokMag", "dokumentów magazynowych"}};
    ListOperations Operations{*this, Rows, Marked, listKey, "XGML"};
    Hooks Slots{*this, "XGMLY", markKind};
    Splitter VSPLIT{*this, 210, "split"}, HSPLIT{*this, 660, "hsplit"};

    Panel WarehouseGroup{*this, "Magazyn"};
    Label WarehouseName{*this, "", warehouseName, {.bold = true}};
    Button BUTTONM{
        *this, "", &Documents::chooseWarehouse, {.icon = "folder", .key = Key::F9, .skipped = true, .tip = "F9 Wybór magazynu."}};

    Entry KONTR{*this, "", counterpartName, {.readOnly = true, .skipped = true, .tip = "Wybrany kontrahent", .width = 22}};
    Button WYBORKONTR{*this, "", &Documents::chooseContractor, {.key = Key::F7, .skipped = true, .tip = "F7 Filtr kontrahenta."}};
    Button FILTR{*this, "", &Documents::editCriteria, {.key = Key::F8, .skipped = true, .tip = "F8 Filtr dokumentu."}};
    Button LISTAFILTROWBUTTON{
        *this,
        "",
        &Documents::chooseSavedCriteria,
        {.icon = "rozwin2", .key = Key::Shift + Key::F8, .skipped = true, .tip = "Shift+F8 Lista zapisanych filtrów dokumentu"}};
    Button FILTRKK{*this,
                   "",
                   &Documents::askForBarcode,
                   {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "F11 Szukaj po kodzie kreskowym."}};
    Button DueToday{*this,
                    "",
                    &Documents::toggleDueToday,
                    {.skipped = true, .tip = "Dokumenty magazynowe, dla których trzeba dziś wystawić dokument handlowy."}};
    Button Overdue{*this,
                   "",
                   &Documents::toggleOverdue,
                   {.skipped = true, .tip = "Dokumenty magazynowe po terminie wystawienia dokumentu handlowego."}};
    Button FILTRBLOKADY{*this, "", &Documents::chooseBlocked, {.skipped = true, .tip = "Dokumenty zablokowane."}};
    Button FILTRKASUJ{*this,
                      "",
                      &Documents::clearAll,
                      {.icon = "czysc", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}};
    Button FILTRDROP{*this, "", &Documents::chooseWhatToClear, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button ODSWIEZB{*this, "", &Documents::refresh, {.icon = "refresh2", .key = Key::F5, .skipped = true, .tip = "Odswieżenie kartoteki."}};

    Button Sum{*this, "Suma", &Documents::sum, {.icon = "suma", .key = Key::Ctrl + 'S'}};
    Button Corrections{*this, "Korekty", &Documents::corrections, {.icon = "korekta2", .key = Key::Ctrl + 'K'}};
    Button Printouts{*this, "Wydruki", &Documents::print, {.icon = "wydruki2", .key = Key::Ctrl + 'D'}};
    Button Attachments{*this, "e-Dokumenty", &Documents::attachments, {.icon = "zalaczniki", .key = Key::Ctrl + 'E'}};
};

}
