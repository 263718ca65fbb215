// The tree of categories of a warehouse, and the form that names a branch.
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/articles/categorytree.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/kategoria_artykulu_tree.hpp"
#include "platform/tables/magazyn.hpp"
#include <utility>

namespace {

constexpr int upwards = 1, downwards = 2;
constexpr auto moveQuestion = "Czy przesunąć kategorię wielopoziomową";

bool mayAdd() { return mayOrWarned("DKatAsortTree", "Brak uprawnień na dodawanie kategorii wielopoziomowych!"); }
bool mayEdit() { return mayOrWarned("EKatAsortTree", "Brak uprawnień na edycję kategorii wielopoziomowych!"); }
bool mayDelete() { return mayOrWarned("UKatAsortTree", "Brak uprawnień na usuwanie kategorii wielopoziomowych!"); }

// For the branch in KATTREE; a new one has only its warehouse there.
class BranchForm final : public WINDOWMANAGER {
public:
    BranchForm() : WINDOWMANAGER("Kategoria_artykulow_tree_upd", "")
    {
        title = Request == insertRecord ? "Dodawanie kategorii" : "Edycja kategorii";
        help("kar_tow.htm");
        if (Request != insertRecord) edits(KATTREE);
        layout(column(group("Kategoria wielopoziomowa", form(Name)), Buttons));
    }
private:
    byte check()
    {
        if (!mayEdit()) return notifyLevel;
        if (KATTREE.NAZWA.blank()) return refuse("Proszę wypełnić nazwę!", Name);
        bool taken =
            KATTREE.NAZWA != nameAtOpening
            && one<bool>("select 1 from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU={} and NAZWA={}", KATTREE.ID_MAGAZYNU, KATTREE.NAZWA);
        if (taken && !confirmed("W magazynie istnieje już kategoria wielopoziomowa o wprowadzonej nazwie.|Czy kontynuować?")) {
            select(Name);
            return notifyLevel;
        }
        if (Request != insertRecord) return goOn;
        bool added = runOrWarn("call HX_TreeDodajGalaz({}, {}, {}, '', 0)", GLO::ID_FIRMY, KATTREE.ID_MAGAZYNU, KATTREE.NAZWA);
        return added ? goOn : notifyLevel;
    }
    const Text<50> nameAtOpening = KATTREE.NAZWA;
    Entry Name{*this, "&Nazwa:", KATTREE.NAZWA, {.width = 40}};
    FormButtons Buttons{*this, &BranchForm::check};
};

class Categories final : public WINDOWMANAGER {
public:
    explicit Categories(ref warehouse) : WINDOWMANAGER("Kategoria_Artykulow_Tree_Brw", "Kategorie wielopoziomowe"), warehouse(warehouse)
    {
        help("kar_towpom_kat.htm");
        registeredAs("KatAsortTree");
        keepsUnlessChosen(KATTREE);
        leastHeight = 24;
        FirstField = &Branches;
        Branches.columns[0].header = "Nazwa";
        Branches.emptyText = "Brak kategorii wielopoziomowych";
        Branches.iconNames = {"folder", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10"};
        Branches.toggled = &Categories::keepToggled;
        Branches.chosen = picking ? &Categories::choose : &Categories::change;
        Search.onKey(Key::Enter, &Categories::search);
        onKey(Key::F5, &Categories::refresh);
        Select.standard = true;
        Select.hidden = !picking;
        for (Button* button : {&Insert, &Change, &Delete, &Up, &Down, &Out, &In}) button->hidden = picking;
        if (!picking) offerEditing();
        Branches.Popup.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Branches); }, "export");
        layout(column(row(Search, stretch(), Up, Down, Out, In), Branches, row(Insert, Change, Delete, Select, stretch(), Close)));
    }
private:
    void offerEditing()
    {
        Branches.dragIdentifier = Branches.dropIdentifiers = "tree";
        Branches.dropped = &Categories::dropped;
        POPUPCLASS& menu = Branches.Popup;
        for (Button* button : {&Insert, &Change, &Delete}) menu.add(*button);
        menu.separator();
        menu.add("Usuń wszystkie", &Categories::removeAll);
        menu.separator();
        menu.add("Zwiń wszystko", [this] { unfold(collapsedBranch); });
        menu.add("Rozwiń wszystko", [this] { unfold(expandedBranch); });
        menu.separator();
        menu.add("Importuj kategorie asortymentowe", &Categories::importFlat);
        menu.add("Importuj kategorie wielopoziomowe z magazynu", &Categories::importTree);
        menu.separator();
    }
    byte Init() override
    {
        if (!mayOrWarned("KatAsortTree", "Brak uprawnień na dostęp do kategorii wielopoziomowych!")) return notifyLevel;
        load(picking ? KATTREE.ID_KATEGORII_TREE : ref());
        return WINDOWMANAGER::Init();
    }
    void Reset() override
    {
        for (Button* button : {&Change, &Delete, &Select, &Up, &Down, &Out, &In}) button->disabled = nodes.empty();
    }

    ref current() { return Branches.node() ? Branches.node()->ID : ref(); }
    void load(ref standOn)
    {
        auto found = records<TreeNode>("select ID_KATEGORII_TREE ID, NAZWA, KOD_TREE KOD, POZIOM+1 IKONA,"
                                       " case ROZWIN_ZWIN when -1 then -POZIOM else POZIOM end POZIOM"
                                       " from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU={} order by KOD_TREE",
                                       warehouse);
        nodes.assign(found.begin(), found.end());
        const TreeNode* node = nodes.find(&TreeNode::ID, standOn);
        Branches.selectPlace(node ? int(node - nodes.data()) + 1 : 1);
    }
    void refresh() { load(current()); }
    void changedTree(ref standOn)
    {
        ART_DRZEWKO_LOADED = 0;
        load(standOn);
        select(Branches);
    }
    void search()
    {
        if (message().input.row >= 0) return Search.revert();  // left by a click on a branch, which is the one that is meant
        Update();
        if (sought.blank()) return;
        ref found = one<ref>("select top 1 id_kategorii_tree from kategoria_artykulu_tree where id_magazynu={} and nazwa like {}"
                             " order by kod_tree",
                             warehouse, likeEscaped(CLIP(sought)) + "%");
        if (!found) return;
        load(found);
        sought = "";
        select(Branches);
    }
    void choose()
    {
        if (KATTREE.read(current()) == 0) finish(completed);
        else refresh();
    }

    // --- Open and closed branches, for all and for this user
    void storeState(int state, const std::string& branches)
    {
        ART_DRZEWKO_LOADED = 0;
        if (!runOrWarn(sqlText("update KATEGORIA_ARTYKULU_TREE set ROZWIN_ZWIN={} where ", state) + branches)) return;
        runOrWarn(sqlText("update INTER_UZYTKOWNIK_KAT_TREE set ROZWIN_ZWIN={} where ID_UZYTKOWNIKA={} and ID_KATEGORII_TREE in"
                          " (select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE where ",
                          state, GLO::ID_UZYTKOWNIKA)
                  + branches + ")");
    }
    void keepToggled()
    {
        storeState(Branches.node()->POZIOM < 0 ? collapsedBranch : expandedBranch, sqlText("ID_KATEGORII_TREE={}", current()));
    }
    void unfold(int state)
    {
        const TreeNode* node = Branches.node();
        if (!node) return;
        storeState(state,
                   sqlText("ID_MAGAZYNU={} and KOD_TREE like {}", warehouse, articles::codesFrom(node->KOD, std::abs(node->POZIOM))));
        refresh();
    }

    // --- Changes
    void insert()
    {
        if (!mayAdd()) return;
        KATTREE.clear();
        KATTREE.ID_MAGAZYNU = warehouse;
        GLOBALREQUEST = insertRecord;
        if (BranchForm{}.Run() == completed)
            changedTree(one<ref>("select max(ID_KATEGORII_TREE) from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU={}", warehouse));
    }
    void change()
    {
        if (KATTREE.read(current()) || !mayOrWarned("OKatAsortTree", "Brak uprawnień na oglądanie kategorii wielopoziomowych!")) return;
        GLOBALREQUEST = changeRecord;
        if (BranchForm{}.Run() == completed) changedTree(current());
    }
    void remove()
    {
        if (!confirmedFor("Czy usunąć kategorię wielopoziomową?", nodes[std::size_t(Branches.place() - 1)].NAZWA) || !mayDelete()) return;
        ref before = Branches.place() > 1 ? nodes[std::size_t(Branches.place() - 2)].ID : ref();
        if (runOrWarn("call HX_TreeUsunGalaz({}, {})", current(), GLO::ID_UZYTKOWNIKA)) changedTree(before);
    }
    void removeAll()
    {
        if (!confirmed("Czy usunąć wszystkie kategorie wielopoziomowe?") || !mayDelete()) return;
        if (runOrWarn("call HX_TreeUsunGalazWszystkie({}, {})", warehouse, GLO::ID_UZYTKOWNIKA)) changedTree(0);
    }
    // Only the window's first move asks.
    void move(const std::string& question, int direction, bool changesLevel, ref target = 0)
    {
        if ((!std::exchange(askedAboutMoving, true) && !confirmed(question)) || !mayEdit()) return;
        if (runOrWarn("call HX_TreePrzesunGalaz({}, {}, {}, {}, {})", current(), GLO::ID_UZYTKOWNIKA, direction, changesLevel, target))
            changedTree(current());
    }
    void moveUp() { move(moveQuestion + std::string(" na wyższy poziom?"), upwards, false); }
    void moveDown() { move(moveQuestion + std::string(" na niższy poziom?"), downwards, false); }
    void moveOut() { move(moveQuestion + std::string(" do niższej podgałęzi?"), downwards, true); }
    void moveIn() { move(moveQuestion + std::string(" do wyższej podgałęzi?"), upwards, true); }
    void dropped()
    {
        if (!Branches.node()) return;
        const TreeNode target = *Branches.node();
        Branches.selectRow(message().input.fromRow);
        if (current() != target.ID)
            move("Czy przesunąć wybraną gałąź " + Branches.node()->NAZWA + " do gałęzi " + target.NAZWA + " ?", upwards, true, target.ID);
    }
    void importFlat()
    {
        if (!mayAdd() || !confirmed("Czy zaimportować kategorie asortymentowe z bieżącego magazynu?")) return;
        if (runOrWarn("call HX_TreeImportujKategorie({}, {})", warehouse, GLO::ID_UZYTKOWNIKA)) changedTree(current());
    }
    void importTree()
    {
        if (!mayAdd() || !confirmed("Czy zaimportować kategorie wielopoziomowe?")) return;
        if (!picked(MAGAZYN_BRW, GLO::ID_FIRMY)) return;
        if (MAG.ID_MAGAZYNU == warehouse) return MSG_OSTRZEZENIE("Proszę wybrać inny magazyn niż bieżący!");
        const auto tie = answered("Czy powiązać artykuły w bieżącym magazynie z zaimportowanymi kategoriami wielopoziomowymi?");
        if (tie
            && runOrWarn("call HX_TreeImportujKategorieWielopoziomowe({}, {}, {}, {})", warehouse, MAG.ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA,
                         *tie))
            changedTree(current());
    }

    const ref warehouse;
    const bool picking = Request == selectRecord;
    bool askedAboutMoving = false;
    Text<30> sought;
    Queue<TreeNode> nodes;
    Entry Search{*this, "&Szukaj", sought, {.accepted = &Categories::search, .seeks = true, .width = 24}};
    Tree Branches{*this, nodes};
    Button Up{*this,
              "",
              &Categories::moveUp,
              {.icon = "up", .key = Key::Ctrl + Key::Up, .skipped = true, .tip = "Ctrl+Up Przesuń gałąź na wyższy poziom."}};
    Button Down{*this,
                "",
                &Categories::moveDown,
                {.icon = "dn", .key = Key::Ctrl + Key::Down, .skipped = true, .tip = "Ctrl+Down Przesuń gałąź na niższy poziom."}};
    Button Out{
        *this,
        "",
        &Categories::moveOut,
        {.icon = "poprzedni", .key = Key::Ctrl + Key::Left, .skipped = true, .tip = "Ctrl+Left Przesuń gałąź do niższej podgałęzi."}};
    Button In{
        *this,
        "",
        &Categories::moveIn,
        {.icon = "nastepny", .key = Key::Ctrl + Key::Right, .skipped = true, .tip = "Ctrl+Right Przesuń gałąź do wyższej podgałęzi."}};
    Button Insert{*this, command::add, &Categories::insert};
    Button Change{*this, command::change, &Categories::change};
    Button Delete{*this, command::remove, &Categories::remove};
    Button Select{*this, command::choose, &Categories::choose};
    Button Close{*this, command::close, &WINDOWMANAGER::closes};
};

}

void KATEGORIA_ARTYKULOW_TREE_BRW(ref warehouse) { Categories{warehouse}.Run(); }

void KATEGORIA_ARTYKULOW_SRC_BRW() { KATEGORIA_ARTYKULOW_BRW(GLO::ID_MAGAZYNU); }
