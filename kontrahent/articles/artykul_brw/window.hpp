// The list of articles: browsed from the menu, picked from under request 4, or serving document forms from its own thread.
#pragma once
#include "kontrahent/articles/artykul_brw/details.hpp"
#include "kontrahent/articles/categorypane.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "platform/common/dictionaries/listlabels.hpp"
#include "platform/common/extensions/listoperations.hpp"
#include "platform/services/marks.hpp"
#include <utility>

namespace article_list {

inline constexpr auto picturesTable = "ARTYKUL_BLOB";
inline constexpr int32 markKind = MarkKind::articles, quantityKind = MarkKind::articleQuantities;

// What the caller handed over in the shared values, at the opening and again with each further request.
struct Caller {
    enum Document : byte { none, commercial, selection, order };
    static Caller take(bool servesDocuments);
    bool issues() const { return word == "Rozchód" || word == "MW"; }
    bool trades() const { return word == "Rozchód" || word == "Przychód"; }
    bool takesStock() const { return word == "Remanent" || word == "Bilans"; }
    bool wantsWhatRanOut() const { return word == "Przychód" || takesStock(); }
    // The one of the two conditions that suits the direction of the document, else nothing.
    std::string bySide(text issue, text receipt) const { return std::string(!trades() ? "" : issues() ? issue : receipt); }

    int32 thread = 0;
    std::string word;            // "Rozchód", "Przychód", "MW", "Remanent", "Bilans", "Przecena"
    std::optional<byte> margin;  // the kind of VAT that the document allows
    std::string condition;
    Document wholeCompany = none;  // a document that may take articles of any warehouse
    CallingDocument document;
    ref contractor;
    ref article;  // to stand on
};

class Articles final : public WINDOWMANAGER {
public:
    explicit Articles(bool servesDocuments);
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    byte Kill() override;
    byte TakeWindowEvent() override;
    byte TakeCloseEvent() override;
    void takeCaller();
    bool restStockSwitch(bool rests);
    void showWarehouse(ref warehouse);
    void chooseWarehouse();
    void refresh();
    void reread();
    void highlightMoved();
    void followHighlight();
    void showStatus(bool label = false);
    void showPictures();
    void tellViewer(text command);
    void closeViewer();

    // --- picking.cpp
    void choose();
    void take(Chosen);
    bool mayChoose(Chosen&);
    bool choosesGoods(const Chosen&);
    bool mayChooseMarked(Chosen&);
    bool mayChooseOne(const Artykul&, Chosen&);
    bool deliveryKnown(const Artykul&, Chosen&);
    bool deliveryChosen(Chosen&) const;
    bool substitutesWanted(const Artykul&);
    void takeCode(Chosen&) const;
    bool sendBackUnlessAwaited();
    void answer(const Chosen&, bool staysOpen);
    void serveAgain();
    void askForCode();
    void lookUp(text code);
    void chooseDelivery();
    void stockInWarehouses();
    void cartons();

    // --- filters.cpp
    void restoreFilters();
    void showFilters();
    bool filtered(text name) const { return !Rows.filter(name).empty(); }
    void drop(std::initializer_list<text> names);
    void applyCriteria();
    void giveWayToSought();
    void followWarehouse();
    void articleFilter();
    void savedFilter();
    void searchAnywhere();
    void applySearch();
    void nextBlockedState();
    void applyKinds();
    void promotionMenu();
    void applyPromotion();
    void applyStock();
    void enteredOnly();
    void configureStock();
    void substitutesOf(ref article);
    ref substituted() const;
    void substitutes();
    void linked();
    void showRelated(text name, ref article, text related);
    std::string contractorPrices() const;
    void individualPrices();
    void searchIndividualPrices();
    void tradeTurnover();
    void orderTurnover();
    void followContractor();
    void widenForMarked();
    void clearMenu();
    void clearAll();
    void clearArticleFilter();
    void clearSearch();
    void clearSubstitutes();
    void clearLinked();
    void clearIndividualPrices();
    void clearTurnover();

    // --- editing.cpp
    byte beforeRequest(byte request);
    void runRequest();
    void afterRequest(byte request, byte response);
    byte insert();
    byte change();
    byte remove();
    byte removeMarked();
    void offerPackagingGoods(ref packaging);
    void log(const Artykul&, byte request);
    bool mayAdd();         // both warn when they refuse
    bool mayEditMarked();  // or the highlighted one, when none is marked
    bool mayEdit();
    void view();
    void copy();

    // --- operations.cpp
    void offerOperations();
    bool maySeeStock();
    void issueEverything();
    void chooseWholeStock();
    void sendToCollector();
    void recomputeProducts();
    void additionalFields();
    void additionalFieldsOfMarked();
    void generateBarcodes();
    void deleteBarcodes();
    void pricesOfLastDeliveries();
    void changeVat();
    void exchangePrices(byte direction);
    void markNamedList();
    void block(text code);
    void dropped();
    void moveToCategory(ref article, const TreeNode&);
    void moveToBranch(ref article, const TreeNode&);

    // --- menus.cpp
    byte TakeFieldEvent() override;
    void bindKeys();
    void buildMenu();
    void addFilterItems();
    void updateMenu();
    void takeMenuItem(text name);
    void enter();
    void toggleGroupEntry();
    void showGroupEntry();
    byte storeQuantity();
    void openDrawer();
    void history();
    void attachments();
    void changeLog();

    const bool servesDocuments;
    const bool fromSlot = std::exchange(GLO::KONTEKST_GNIAZDO, 0) != 0;  // then nothing may be edited, and no slot runs
    Caller caller;
    std::string warehouseName;
    std::optional<ref> answered;  // the article that the window ends with; 0 = none but cartons
    Chosen code;                  // what the last lookup found
    bool sentBack = false;        // the person, to the document, for which his marks are meant
    std::string newCode;          // that nobody has, for the next new article
    int32 viewer = 0;             // thread
    ref requested;                // the article of the insert, change or delete in hand
    byte groupEntry = 0;
    byte blockedState = 0, marginKind = 0, promotion = 0, anyPromotion = 0;
    byte otherStockSwitch = 0;  // of browsing and selling while that of deliveries holds, else the reverse
    bool stockSwitchRests = false;
    std::string searched, individualName, individualIndex;
    bool criteriaWanted = false;  // the article filter goes along to another warehouse
    bool criteriaLeft = false;    // set in another list, so perhaps forgotten

    ArticleList Rows{*this, ART, fromSlot ? Handler() : Handler(&Articles::runRequest)};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, markKind, "artykułów"};
    MarkSet Quantities{quantityKind, MarkSet::ofPicker};
    CategoryPane Categories{*this, Rows};
    Details Lower{*this, Rows};
    ListOperations Operations{*this, Rows, Marked, "ART_BRW", "XGAL"};
    ListLabels Labels{*this, Rows, Marked, {"Artykul", "7", "DEtykietyArtyk", "DEtykietyArtyk", "artykułów"}};
    Hooks Slots{*this, "XGALY", markKind};
    Splitter VSPLIT{*this, 240, "split"}, HSPLIT{*this, 700, "hsplit"};

    Button FILTR{*this, command::filter, &Articles::articleFilter, {.tip = "Filtr artykułu."}};
    Button SavedFilters{*this, command::savedFilters, &Articles::savedFilter, {.tip = "Lista zapisanych filtrów artykułów"}};
    Button FILTRCD{*this, "abc", &Articles::searchAnywhere, {.key = Key::F10, .skipped = true, .tip = "F10 Filtr gdziekolwiek."}};
    Button FILTRKK{*this,
                   "",
                   &Articles::askForCode,
                   {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "F11 Szukaj po kodzie kreskowym."}};
    Button POKAZ_ZABLOKOWANE{*this,
                             "",
                             &Articles::nextBlockedState,
                             {.icon = "kf_blokady",
                              .skipped = true,
                              .tip = "Żółty - pokazuje artykuły niezablokowane\nCzerwony - artykuły zablokowane\nSzary - wszystkie"}};
    Check POKAZ_MARZOWE{
        *this,
        "",
        marginKind,
        {.accepted = &Articles::applyKinds, .icon = "marza", .skipped = true, .tip = "Pokaż asortyment podlegający VAT- marża."}};
    Check Promotions{
        *this,
        "",
        anyPromotion,
        {.accepted = &Articles::promotionMenu, .icon = "progi_rab", .skipped = true, .tip = "Pokaż asortyment w cenach promocyjnych."}};
    Check InStock{
        *this, "", ART_STANYZEROWE_POKAZUJ, {.accepted = &Articles::applyStock, .icon = "stannot0", .key = Key::F7, .skipped = true}};
    Button KONFIGB{*this,
                   "",
                   &Articles::configureStock,
                   {.icon = "props", .key = Key::Ctrl + Key::F7, .skipped = true, .tip = "Ctrl+F7 Konfiguracja filtra ilości dostępnej."}};
    Button FILTRKASUJ{*this, command::clearFilters, &Articles::clearAll};
    Button FILTRDROP{*this, "", &Articles::clearMenu, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Panel WarehouseGroup{*this};
    Label NAZWA_MAG{*this, "", warehouseName, {.bold = true}};
    Button OtherWarehouse{
        *this, "", &Articles::chooseWarehouse, {.icon = "magazyn", .key = Key::F9, .skipped = true, .tip = "F9 Wybór magazynu."}};
    Button OPISFILTRAB{*this, "", &Articles::searchIndividualPrices, {.skipped = true, .tip = "Ustawiono filtr dodatkowy."}};
    Button Refresh{*this, "", &Articles::refresh, {.icon = "refresh2", .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Button HISTORIA{*this, "Historia przych. i rozch.", &Articles::history, {.icon = "przychrozch", .key = Key::Ctrl + 'H'}};
    Button DOSTAWY{*this, "Dostawy", &Articles::chooseDelivery, {.icon = "dostawy", .key = Key::Ctrl + 'D'}};
    Button Attachments{*this, command::attachments, &Articles::attachments};
};

}
