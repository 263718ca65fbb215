#include "dokument/order_generator/selections.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include <algorithm>
#include <utility>

namespace order_generator {
namespace {
// Stores the present marks; answers what selects them, nothing when there are none.
std::string keptMarks(int32 source, int32 target)
{
    if (one<int>("call WU_ZachowajFiltrZaznaczonych({}, {}, {}, {})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, source, target) < 1) return {};
    return sqlText("(select ID from ZAZNACZONE_ZACHOWANE where UZYCIE={} and ID_UZYTKOWNIKA={} and ID_FIRMY={})", target,
                   GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY);
}
}

SelectionList::SelectionList(Window& window, Of of, ref& chosen, Handler changed)
    : Component(window), ofSuppliers(of == Of::Suppliers), chosen(chosen), changed(std::move(changed)),
      Ways(window, ways, current, {{ofSuppliers ? "Wybór dostawców" : "Wybór asortymentu", current.shown, "", 36}},
           [this](Row& row) { row[current.shown].icon = current.condition.empty() ? "" : "filtryes"; }),
      Define(window, ofSuppliers ? "Wybierz dostawców" : "Wybierz asortyment", {this, &SelectionList::define}),
      Clear(window, "Kasuj filtr", [this] { store("", ""); }, {.key = Key::Ctrl + (ofSuppliers ? Key::F7 : Key::F8)})
{
    Ways.chosen = {this, &SelectionList::define};
    Ways.changed = [this] {
        if (current.id && std::exchange(this->chosen, current.id) != current.id) this->changed(owner);
    };
}

const SelectionList::Way& SelectionList::highlighted() const
{
    const auto found = std::ranges::find(ways, chosen, &Way::id);
    return found == ways.end() ? current : *found;
}

void SelectionList::load()
{
    ways.clear();
    for (text name : {oneChosen, byFilter, byMarks}) {
        if (name == oneChosen && !ofSuppliers) continue;
        Way way{POBIERZIDFILTRAXML(name, ofSuppliers ? "kontrahent" : "asortyment", name == byFilter ? "filtr" : "zaznaczenie", subsystem),
                std::string(name), std::string(name), "", ""};
        for (const auto& stored : rows<std::string, std::string>(
                 "select DEFINICJA, OPIS_DEFINICJI from TORVAN_FILTR_UZYTKOWNIKA where ID_FILTRA={} and ID_FIRMY={} and ID_UZYTKOWNIKA={}",
                 way.id, GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA))
            std::tie(way.condition, way.description) = stored;
        if (name == oneChosen) way.shown = CLIP(way.name + "  " + way.description);
        ways.push_back(way);
    }
    if (!std::ranges::count(ways, chosen, &Way::id)) chosen = ways[0].id;
    const int place = int(std::ranges::find(ways, chosen, &Way::id) - ways.begin());
    Ways.reload();
    Ways.selectRow(place);
}

void SelectionList::store(text condition, text description)
{
    if (!ZAPISZXMLFILTRUZYTKOWNIKA(chosen, condition, description)) return;
    load();
    if (defined()) changed(owner);
}

// The list of contractors or articles keeps its own criteria.
void SelectionList::defineByFilter()
{
    const auto criteria = ofSuppliers ? POBIERZFK : POBIERZFA;
    const auto setCriteria = ofSuppliers ? USTAWFK : USTAWFA;
    const std::string kept = criteria();
    if (!highlighted().description.empty()) setCriteria(highlighted().description);
    const std::string condition = ofSuppliers ? FILTRKONTRAHENTA() : FILTRARTYKULU();
    if (GLOBALRESPONSE == completed) {
        if (contains(condition, "from ZAZNACZONE"))  // they would be gone with the program
            MSG_OSTRZEZENIE("W filtrze zaznaczono zbyt wielu kontrahentów, aby generator mógł ich zapamiętać.|Proszę zaznaczyć ich mniej.");
        else store(condition, criteria());
    }
    setCriteria(kept);
}

void SelectionList::define()
{
    if (highlighted().name == byFilter) return defineByFilter();
    const MarkSet chosen(ofSuppliers ? MarkKind::contractors : MarkKind::articles);
    if (!ofSuppliers) {
        if (picked(ARTYKUL_BRW)) store(keptMarks(MarkKind::articles, MarkKind::generatorArticles), "");
        return;
    }
    if (isOneChosen() && defined()) KON.ID_KONTRAHENTA = idsIn(highlighted().condition).at(0);
    if (isOneChosen()) {
        if (pickOneContractor()) store(std::to_string(KON.ID_KONTRAHENTA), "(" + CLIP(KON.NAZWA) + ")");
        return;
    }
    if (!picked([] { KONTRAHENT_BRW(); })) return;
    store(keptMarks(MarkKind::contractors, MarkKind::generatorContractors), "");
    if (!defined()) MSG_OSTRZEZENIE("Aby umożliwić wybór dostawców wg zaznaczenia należy ich zaznaczyć w kartotece kontrahentów!");
}

WarehouseSelection::WarehouseSelection(Window& window, Settings& settings)
    : Component(window), Which(window, "Magazyny", settings.MAGAZYNY, "aktualny|#0|wszystkie|#1|wg zaznaczenia|#2"), GZC(settings),
      Define(window, "Wybierz magazyny",
             [this] {
                 const MarkSet chosen(MarkKind::warehouses);
                 GLO::KONTEKST = "GENZAM";
                 if (picked(MAGAZYN_BRW, GLO::ID_FIRMY)) keep(MarkKind::warehouses);
             }),
      Clear(window, "Kasuj filtr", [this] { keep(0); }, {.key = Key::Ctrl + Key::F6})
{}

void WarehouseSelection::prepare()
{
    Define.disabled = Clear.disabled = GZC.MAGAZYNY != markedWarehouses;
    Define.icon = !Define.disabled && defined() ? "filtryes" : "filtrno";
}

void WarehouseSelection::load()
{
    condition.clear();
    if (settingIs("s", "SynchroArt", "Rozłączne")) {
        GZC.ID_FILTRA_MAGAZYNOW = 0;
        GZC.MAGAZYNY = presentWarehouse;
        Which.disabled = true;
        Frame.caption = "Uwzględniane magazyny (opcja aktywna gdy dane artykułów wspólne)";
        return;
    }
    GZC.ID_FILTRA_MAGAZYNOW = POBIERZIDFILTRAXML(byMarks, "magazyn", "zaznaczenie", subsystem);
    POBIERZXMLFILTRUZYTKOWNIKA(GZC.ID_FILTRA_MAGAZYNOW, condition);
}

void WarehouseSelection::keep(int32 marks)
{
    condition = keptMarks(marks, MarkKind::generatorWarehouses);
    ZAPISZXMLFILTRUZYTKOWNIKA(GZC.ID_FILTRA_MAGAZYNOW, condition, condition);
}
}
