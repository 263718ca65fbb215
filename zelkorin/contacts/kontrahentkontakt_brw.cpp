// Contractors above the contacts of the highlighted one. It shares its order, columns and splitter with the list of contractors.
#include "platform/kadris/lists.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include "zelkorin/contractors/kontrahent_brw/commands.hpp"
#include "zelkorin/contractors/kontrahent_brw/rows.hpp"
#include "zelkorin/contractors/kontrahent_brw/treepane.hpp"
#include <utility>

namespace {
using namespace contractor_list;

class KontrahentKontakt final : public WINDOWMANAGER {
public:
    KontrahentKontakt() : WINDOWMANAGER("KontrahentKontakt_Brw", "Kontrahenci/Kontakty")
    {
        parameters = windowName;
        GLO::KONTRAHENT_RESPONSE = "";
        help("kar_kon.htm");
        FirstField = &Rows;
        Rows.reduce();
        Rows.changed = [] { POKAZSTATUSDOK("Kontrahent", KON.SEMAFOR, KON.FLAGA_STANU); };
        Rows.before = [this](byte request) { return mayBegin(request, Rows.id()) ? goOn : notifyLevel; };
        Rows.onKey(Key::Shift + Key::Space, [this] { Marked.toggle(); });
        Contacts.before = [](byte) { return may("EKontr") && KON.ID_KONTRAHENTA ? goOn : notifyLevel; };
        Contacts.columnOf(KNTK.GG_NR).forbidden = Contacts.columnOf(KNTK.SKYPE_NR).forbidden = true;
        Contacts.addColumnSetup();
        if (Request == selectRecord) Rows.chosen = Contacts.chosen = &KontrahentKontakt::chooseContact;
        if (Request == selectRecord) Contacts.onKey(Key::Enter, &KontrahentKontakt::chooseContact);  // also while it is empty
        Criteria.LISTAFILTROWBUTTON.hidden = true;
        Operations.Choose.skipped = true;  // Tab leads from the contractors to their contacts
        Marked.narrowed = &KontrahentKontakt::widen;
        layout(column(row(Sort, Criteria, Refresh, stretch(), Heading),
                      above(HSPLIT, beside(VSPLIT, Roles, column(Rows, row(RowCommands, View, Print, Operations, stretch(), Marked))),
                            column(ContactsHeading, Contacts)),
                      row(ContactCommands, Choose, ChooseDefaults, stretch(), Close)));
    }
private:
    byte Init() override
    {
        if (!mayInCompany("Kontr", "Brak uprawnień na dostęp do kontrahentów!")) return notifyLevel;
        offerOperations(Operations, Rows, Marked);
        return WINDOWMANAGER::Init();
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        buildMenu();
        const text role = GLO::KONTEKST == "Sprzedaż" ? "Odbiorcy" : GLO::KONTEKST == "Zakup" ? "Dostawcy" : "";
        if (const TreeNode* node = roles.find(&TreeNode::NAZWA, role)) {
            Roles.selectPlace(int(node - roles.data()) + 1);
            Rows.setFilter(node->WARUNEK, "tree");
            GLO::KONTEKST = "";
        }
        if (!Rows.locate(startOn)) Rows.first();
    }

    byte Kill() override
    {
        if (Opened) POKAZSTATUSDOK("Kontrahent");
        return WINDOWMANAGER::Kill();
    }

    void buildMenu()
    {
        POPUPCLASS& menu = Rows.Popup;
        const auto accounts = [this] { editBankAccounts(Rows); };
        menu.add(View);
        menu.separator();
        menu.add("Rachunki bankowe", accounts, "rachbank");
        menu.separator();
        menu.add(Print);
        menu.separator();
        addMarkItems(menu, Marked);
        menu.separator();
        Criteria.addTo(menu);
        Operations.addTo(menu);
        menu.separator();
        addExportItems(Rows);
    }

    void applyRole()
    {
        Rows.setFilter(Roles.node()->WARUNEK, "tree");
        Rows.first();
    }

    void widen()
    {
        Roles.selectPlace(1);
        Rows.setFilter("", "tree");
        Criteria.clearAll();
    }

    void reveal(bool)
    {
        Marked.showOnly(false);
        widen();
    }

    void editContractor()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        ref contractor = KON.ID_KONTRAHENTA;
        if (request != deleteRecord) GLOBALRESPONSE = editAndLog(request, contractor);
        else if (mayDelete() && confirmedAgainstDefault("Czy usunąć bieżącego kontrahenta?|" + subjectOf(KON)))
            GLOBALRESPONSE = deleteAndLog();
    }

    void chooseContact()
    {
        if (Contacts.empty()) return void(refuse("Nie znaleziono kontaktu!", Rows));
        GLO::KONTRAHENT_RESPONSE = "";  // another picker may have answered since this one opened
        Contacts.pick();
    }

    void chooseMarked()
    {
        if (Marked.count() == 0) return void(refuse("Nie zaznaczono kontrahentów z domyślnymi kontaktami!", Rows));
        GLO::KONTRAHENT_RESPONSE = " in (" + selectMarkedThen(markKind, rowsMarkedNow(markKind)) + ")";
        finish(completed);
    }

    const ref startOn = KON.ID_KONTRAHENTA;
    const bool browsing = Request != selectRecord;
    Queue<TreeNode> roles{nodeOf("Wszystko", 0, ""), nodeOf("Dostawcy", 1, "A.DOSTAWCA=1"), nodeOf("Odbiorcy", 1, "A.ODBIORCA=1"),
                          nodeOf("Dostawcy i Odbiorcy", 1, "A.ODBIORCA=1 and A.DOSTAWCA=1"),
                          nodeOf("Kontrahent UE", 1, "A.KontrahentUE=1")};
    Tree Roles{*this, roles, &KontrahentKontakt::applyRole};
    Splitter VSPLIT{*this, 200, "split"}, HSPLIT{*this, 700};
    ContractorList Rows{*this, &KontrahentKontakt::editContractor};
    RowButtons RowCommands{*this, Rows, "kontrahenta"};
    SortBox Sort{*this, Rows, [this] { Sort.Search.picture = Rows.searchPicture(); }};
    CriteriaFilter Criteria{*this, Rows, Sort};
    CodeSearch Codes{*this, Rows, &KontrahentKontakt::reveal};
    Marks Marked{*this, Rows, markKind, "kontrahentów"};
    ListOperations Operations{*this, Rows, Marked, contractorListKey, "XGKK"};
    Button Refresh{*this, "", [this] { Rows.reload(); }, {.icon = "refresh2", .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Label Heading{*this, "Kartoteka kontrahentów", {.bold = true}}, ContactsHeading{*this, "Lista kontaktów kontrahenta", {.bold = true}};
    Button View{*this, command::view, [this] { view(Rows); }, {.skipped = true}};
    Button Print{*this, command::printouts, [this] { print(Rows, Marked); }, {.skipped = true}};
    ContactList Contacts{*this, KON.ID_KONTRAHENTA, Handler(editContact)};
    RowButtons ContactCommands{*this, Contacts, "kontakt"};
    Button Choose{*this, command::choose, &KontrahentKontakt::chooseContact, {.hidden = browsing}};
    Button ChooseDefaults{*this,
                          "Wybierz domyślne kontakty",
                          &KontrahentKontakt::chooseMarked,
                          {.hidden = browsing, .key = Key::Ctrl + 'K', .tip = "Wybierz domyślne kontakty zaznaczonych kontrahentów."}};
    Button Close{*this, command::close, &KontrahentKontakt::closes};
};

}

void KONTRAHENTKONTAKT_BRW() { KontrahentKontakt{}.Run(); }
