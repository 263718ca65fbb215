// The list of contractors: browsed from the menu, picked from under request 4, only looked at under request 6.
#pragma once
#include "platform/services/vestran/marks.hpp"
#include "platform/siblings/mirsalo/listlabels.hpp"
#include "platform/siblings/peldor/listoperations.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/details.hpp"
#include "zelkorin/contractors/kontrahent_brw/rows.hpp"
#include "zelkorin/contractors/kontrahent_brw/treepane.hpp"
#include <utility>

namespace contractor_list {

inline constexpr int32 markKind = MarkKind::contractors;
inline constexpr text byCriteria = "criteria";  // name of a condition

class Contractors final : public WINDOWMANAGER {
public:
    explicit Contractors(std::optional<std::string> sought);  // in names, tax numbers and addresses
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    void Reset() override;
    void sortChanged();
    void refresh();
    void reread();
    bool anyMarked();
    void highlightMoved();
    void followHighlight();

    // --- picking.cpp
    static ref contractorToStartOn();
    void choose();
    bool mayChoose(ref contractor);
    bool agreesWithLocator();
    void askForCode();
    void takeScanned(text code);
    bool standOnCode(text code);

    // --- filters.cpp
    void applyCriteria(text condition);
    void editCriteria();
    void loadCriteria();
    void clearCriteria();
    void clearAll();
    void clearMenu();
    void switchMarkedOnly();
    void widenForMarked();

    // --- editing.cpp
    static bool mayEdit();
    byte beforeRequest(byte request);
    void runRequest();
    void afterRequest(byte request, byte response);
    byte edit(byte request);
    byte remove();
    byte removeMarked();
    void view();
    void copy();
    void dropped();
    void bankAccounts();

    // --- operations.cpp
    void offerOperations();
    byte takesOperations();
    void changeAdditionalFields();
    void creditLimit();
    void loyaltyRegister();
    void markNamedList();

    // --- menus.cpp
    byte TakeFieldEvent() override;
    void bindKeys();
    void buildMenu();
    void addContractorItems();
    void addFilterItems();
    void showLabel();
    void contacts();
    void tasks();
    void webPage();
    void map();
    void print();
    void attachments();
    void changeLog();

    const std::optional<std::string> sought;
    const std::string purpose = CLIP(std::exchange(GLO::KONTEKST, ""));  // "Sprzedaż", "Zakup"
    const bool fromSlot = std::exchange(GLO::KONTEKST_GNIAZDO, 0) > 0;   // then nothing may be edited, and no slot runs
    const bool editable = !fromSlot && Request != viewRecord;
    const ref startOn = contractorToStartOn();
    ref requested;   // the contractor of the insert, change or delete in hand
    ref labelShown;  // the contractor whose label a click has put into the status line

    ContractorList Rows{*this, editable ? Handler(&Contractors::runRequest) : Handler()};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows, &Contractors::sortChanged};
    Marks Marked{*this, Rows, markKind, "kontrahentów"};
    TreePane Groups{*this, Rows};
    Details Lower{*this, Rows};
    ListLabels Labels{*this, Rows, Marked, {contractorRegister, "8", "DEtykietyKontr", "UEtykietyKontr", "kontrahentów", "usuwanie"}};
    ListOperations Operations{*this, Rows, Marked, contractorListKey, "XGKL"};
    Hooks Slots{*this, "XGKLY", markKind};
    Splitter VSPLIT{*this, 260, "split"}, HSPLIT{*this, 700, "hsplit"};

    Button FILTR{
        *this, "", &Contractors::editCriteria, {.icon = "filtrno", .key = Key::F8, .skipped = true, .tip = "F8 Filtr kontrahenta."}};
    Button LISTAFILTROWBUTTON{
        *this,
        "",
        &Contractors::loadCriteria,
        {.icon = "filtry_lista", .key = Key::Shift + Key::F8, .skipped = true, .tip = "Shift+F8 Lista zapisanych filtrów kontrahenta"}};
    Button FILTRKASUJ{*this,
                      "",
                      &Contractors::clearAll,
                      {.icon = "kasuj_filtry", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}};
    Button FILTRDROP{*this, "", &Contractors::clearMenu, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Refresh{*this, "", &Contractors::refresh, {.icon = "refresh2", .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Label Heading{*this, "Kartoteka kontrahentów", {.bold = true}};
    Button DRUKUJ{*this,
                  "Wydruki",
                  &Contractors::print,
                  {.disabled = Request == selectRecord, .hidden = fromSlot, .icon = "wydruki2", .key = Key::Ctrl + 'D'}};
    Button BUTTONEDOK{*this, "e-Dokumenty", &Contractors::attachments, {.icon = "zalaczniki", .key = Key::Ctrl + 'E'}};
};

}
