// The list of contractors: browsed from the menu, picked from under request 4, only looked at under request 6.
#pragma once
#include "platform/common/dictionaries/listlabels.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/commands.hpp"
#include "zelkorin/contractors/kontrahent_brw/details.hpp"
#include "zelkorin/contractors/kontrahent_brw/rows.hpp"
#include "zelkorin/contractors/kontrahent_brw/treepane.hpp"
#include <utility>

namespace contractor_list {

class Contractors final : public WINDOWMANAGER {
public:
    explicit Contractors(std::optional<std::string> sought);  // in names, tax numbers and addresses
private:
    // --- window.cpp
    byte Init() override;
    void Open() override;
    byte Kill() override;
    void refresh();
    void reread();
    void widenForMarked();
    void highlightMoved();
    void followHighlight();

    // --- picking.cpp
    static ref contractorToStartOn();
    void choose();
    bool standsOnMeant(ref marked);
    bool mayChoose(ref contractor);
    bool agreesWithLocator();
    void reveal(bool blocked);
    void foundByCode();

    // --- editing.cpp
    byte beforeRequest(byte request);
    void runRequest();
    void afterRequest(byte request, byte response);
    byte remove();
    byte removeMarked();
    void copy();
    void dropped();
    void bankAccounts();

    // --- menus.cpp
    byte TakeFieldEvent() override;
    void bindKeys();
    void buildMenu();
    void addContractorItems();
    void showLabel();
    void contacts();
    void tasks();
    void webPage();
    void map();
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
    SortBox Sort{*this, Rows, [this] { Sort.Search.picture = Rows.searchPicture(); }};
    CriteriaFilter Criteria{*this, Rows, Sort};
    CodeSearch Codes{*this, Rows, &Contractors::reveal, &Contractors::foundByCode};
    Marks Marked{*this, Rows, markKind, "kontrahentów"};
    TreePane Groups{*this, Rows};
    Details Lower{*this, Rows};
    ListLabels Labels{*this, Rows, Marked, {contractorRegister, "8", "DEtykietyKontr", "UEtykietyKontr", "kontrahentów", "usuwanie"}};
    ListOperations Operations{*this, Rows, Marked, contractorListKey, "XGKL"};
    Hooks Slots{*this, "XGKLY", markKind};
    Splitter VSPLIT{*this, 260, "split"}, HSPLIT{*this, 700, "hsplit"};

    Button Refresh{*this, "", &Contractors::refresh, {.icon = "refresh2", .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Label Heading{*this, "Kartoteka kontrahentów", {.bold = true}};
    Button DRUKUJ{*this, command::printouts, [this] { print(Rows, Marked); }, {.disabled = Request == selectRecord, .hidden = fromSlot}};
    Button BUTTONEDOK{*this, command::attachments, &Contractors::attachments};
};

}
