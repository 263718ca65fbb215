// The list of warehouse documents: worked in, only browsed, or picked from under request 4.
#pragma once
#include "dokument/filters.hpp"
#include "dokument/frame/lists/filters.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/details.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/kindtree.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/session.hpp"

namespace warehouse_list {

using document_list::DocumentRegister, document_list::DueFilter;

inline constexpr auto listKey = "DOKMAG_BRW", registerName = "Dokument_magazynowy";
inline constexpr int32 markKind = MarkKind::warehouseDocuments;

// What the caller opens the list for.
struct Context {
    static Context of(text argument);
    ref warehouse;
    bool browsing = false;         // nothing can be edited, and the user chooses the warehouse
    bool startsOnMarked = false;   // the documents of an advance invoice
    bool picksForAdvance = false;  // only issues that an advance invoice may still take
};

std::string numberOfDocument(ref);
bool mayAdd(ref warehouse, ref type = 0);  // a refusal is told
// The document that a call made of others, 0 = none. The user is told why, or which positions it lacks.
ref madeDocument(const std::string& call);

class Documents final : public WINDOWMANAGER {
public:
    explicit Documents(Context);
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte TakeEvent() override;
    void applyMode();
    void refresh();

    // --- filters.cpp
    void restoreFilters();
    void followKind();
    void showWarehouse(ref);
    void chooseWarehouse();
    void widenForMarked();

    // --- editing.cpp
    void runRequest();
    void add();
    void change();
    void changeAtPresentPrices();
    void view();
    void corrections();
    void markCorrections();
    void showChain(ref original);
    void duplicate();
    void duplicateByKey();

    // --- commands.cpp
    void print();
    void sum();
    void viewInvoice();

    // --- operations.cpp
    void offerOperations();
    void invoicePackaging();
    byte markChain();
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
    void buildMenu();

    static inline DueFilter::Due lastDue = DueFilter::Due::any;
    static inline const OfUser dueOfUser{lastDue};
    const Context context;
    std::string warehouseName;
    bool atPresentPrices = false;  // for the change in hand

    DocumentList Rows{*this, &Documents::runRequest};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, markKind, "dokumentów"};
    KindTree Kinds{*this};
    Details Lower{*this, Rows};
    ListLabels Labels{*this, Rows, Marked, {registerName, "1", "DEtykietyDokMag", "UEtykietyDokMag", "dokumentów magazynowych"}};
    ListOperations Operations{*this, Rows, Marked, listKey, "XGML"};
    DueFilter Due{*this,
                  Rows,
                  lastDue,
                  {.waiting = "A.ID_DOKUMENTU_HANDLOWEGO is null and A.NUMERDH is null and A.DATA_DH_WYMAGANA",
                   .dayColumn = "A.DATA_DH_WYMAGANA",
                   .todayTip = "Dokumenty magazynowe, dla których trzeba dziś wystawić dokument handlowy.",
                   .overdueTip = "Dokumenty magazynowe po terminie wystawienia dokumentu handlowego."}};
    document_list::DocumentFilters Filters{
        *this,
        Rows,
        Labels,
        {"A.DATA", {FiltrDokMag, chooseSavedWarehouseCriteria, clearWarehouseCriteria}, FILTRYDOSTEPU.DOKUMENTY_MAGAZYNOWE},
        &Due};
    DocumentRegister Register{*this,
                              Rows,
                              Marked,
                              Lower,
                              {.table = registerName,
                               .listKey = listKey,
                               .slotPrefix = "XGMLY",
                               .noun = "Dokument magazynowy",
                               .linked = DocumentRegister::Linked::warehouseDocument,
                               .exportKey = "DOK_MAG",
                               .columnsRight = "KonfKolDokMag",
                               .family = DocumentFamily::warehouse}};
    Splitter VSPLIT{*this, 210, "split"}, HSPLIT{*this, 660, "hsplit"};

    Panel WarehouseGroup{*this, "Magazyn"};
    Label WarehouseName{*this, "", warehouseName, {.bold = true}};
    Button BUTTONM{
        *this, "", &Documents::chooseWarehouse, {.icon = "folder", .key = Key::F9, .skipped = true, .tip = "F9 Wybór magazynu."}};

    Button Sum{*this, command::sum, &Documents::sum};
    Button Corrections{*this, "Korekty", &Documents::corrections, {.icon = "korekta2", .key = Key::Ctrl + 'K'}};
    Button Printouts{*this, command::printouts, &Documents::print};
};

}
