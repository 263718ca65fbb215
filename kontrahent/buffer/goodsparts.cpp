#include "kontrahent/buffer/goodsparts.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/pracownik.hpp"
#include <fmt/format.h>

namespace goods_buffer {

GoodsFilters::GoodsFilters(WINDOWMANAGER& window, Browse& list, Switch option)
    : Component(window), Only(window, option.caption, ART_STANYZEROWE_POKAZUJ,
                              {.accepted = {this, &GoodsFilters::followSwitch}, .key = Key::F7, .skipped = true, .tip = option.tip}),
      Filter(window, "", {this, &GoodsFilters::edit}, {.icon = "filtrno", .key = Key::F8, .skipped = true, .tip = "F8 Filtr artykułu."}),
      Clear(window, "",
            [this] {
                clearAll();
                clearedByButton(owner);
            },
            {.icon = "kasuj_filtry", .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}),
      Variants(window, "", [this] { menu.ASK(&Variants); }, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}),
      list(list), option(option), menu(window)
{
    menu.add("Kasuj wszystkie filtry <Ctrl+F10>", {this, &GoodsFilters::clearAll}, "kasuj_filtry");
    menu.add("Kasuj filtr artykułu <Ctrl+F8>", {this, &GoodsFilters::clearArticleFilter}, "czysc");
    list.onKey(Key::Ctrl + Key::F10, {this, &GoodsFilters::clearAll});
    window.onKey(Key::Ctrl + Key::F8, {this, &GoodsFilters::clearArticleFilter});
}

void GoodsFilters::open()
{
    take(BUDUJFILTRARTYKULU());
    followSwitch();
}

// The article list shares the switch.
void GoodsFilters::prepare() { followSwitch(); }
void GoodsFilters::followSwitch() { list.setFilter(ART_STANYZEROWE_POKAZUJ ? option.condition : "", "switch"); }

void GoodsFilters::addTo(POPUPCLASS& popup)
{
    popup.add("Podgląd pozycji asortymentowej", {this, &GoodsFilters::viewArticle}, "podgl_pozycji_asort");
    popup.separator();
    popup.add(Filter, "Filtr artykułu <F8>");
    popup.ADDITEM("Kasuj filtr", "kasuj", 1);
    popup.add(Clear, "Kasuj wszystkie filtry <Ctrl+F10>", 2);
    popup.add("Kasuj filtr artykułu <Ctrl+F8>", {this, &GoodsFilters::clearArticleFilter}, "czysc", 2);
    popup.add(
        "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(list); }, "sheet");
}

void GoodsFilters::edit()
{
    const std::string condition = FILTRARTYKULU();
    if (GLOBALRESPONSE == completed) take(condition);
}

// The filter speaks of the article as A.
void GoodsFilters::take(const std::string& condition)
{
    list.setFilter(condition.empty() ? "" : "exists (select 1 from ARTYKUL A where A.ID_ARTYKULU=B.ID_ARTYKULU and (" + condition + "))",
                   "article");
    Filter.on = !condition.empty();
    Filter.icon = Filter.on ? "filtryes" : "filtrno";
}

void GoodsFilters::clearArticleFilter()
{
    USTAWFA("");
    take("");
}

void GoodsFilters::clearAll()
{
    clearArticleFilter();
    ART_STANYZEROWE_POKAZUJ = 0;
    followSwitch();
    cleared(owner);
}

void GoodsFilters::viewArticle()
{
    const ref article = list.empty() ? ref() : ART1.ID_ARTYKULU;
    if (!article) return;
    if (ART.read(article)) return MSG_OSTRZEZENIE("Nie znaleziono artykułu!");
    if (!mayOrWarned("OArtyk", "Brak uprawnień na oglądanie artykułu!", ART.ID_MAGAZYNU)) return;
    GLOBALREQUEST = viewRecord;
    ARTYKUL_UPD();
}

std::vector<Join> articleJoins() { return {{ART1, "B.ID_ARTYKULU=A.ID_ARTYKULU"}, {JEDPOD, "C.ID_JEDNOSTKI=B.ID_JEDNOSTKI"}}; }
decimal freeStock() { return toPlaces(ART1.STAN - ART1.ILOSC_EDYTOWANA - ART1.ZAREZERWOWANO, 6); }

void findTypedCode(const std::function<bool(const std::string&)>& find, text notFound)
{
    std::string code;
    if (OKNOKODUKRESKOWEGO(code, true) && !find(code)) MSG_OSTRZEZENIE(fmt::format(fmt::runtime(notFound), code));
}

void findScannedCode(const std::function<bool(const std::string&)>& find, text scanned)
{
    std::string code(scanned);
    while (!find(code) && OKNOKODUKRESKOWEGO(code, false)) {}
}

bool deleteRows(Browse& list, Marks& marks, text table, text key, text name, text askCurrent, text askMarked)
{
    if (!marks.meant()) return false;
    const bool marked = marks.count() > 0;
    const std::string chosen = std::string(key) + (marked ? " in (" + markedSelect(marks.kind) + ")" : sqlText("={}", list.id()));
    list.window().select(list);
    if ((!marked && !list.id()) || !confirmedFor(marked ? askMarked : askCurrent, subjectsOf(table, chosen, name))
        || !runOrWarn(fmt::format("delete from {} where {}", table, chosen)))
        return false;
    if (marked) marks.clear();
    list.reload();
    return true;
}

EmployeeCriterion::EmployeeCriterion(Window& window, byte& on, Field name, ref& id, bool asUser)
    : Component(window), on(on), name(name), id(id), asUser(asUser),
      On(window, "&Pracownik", on, {.accepted = {this, &EmployeeCriterion::toggled}}),
      Name(window, "", name, {this, &EmployeeCriterion::choose}, {.tip = "Wybierz pracownika", .width = 30})
{
    Name.typing = false;
}

void EmployeeCriterion::prepare()
{
    Name.Value.disabled = !on;
    Name.prepare();
}

void EmployeeCriterion::toggled()
{
    if (on) return;
    name.clear();
    id = 0;
}

void EmployeeCriterion::choose()
{
    if (!picked(PRACOWNIK_BRW)) return;
    id = asUser ? PRA.ID_UZYTKOWNIKA : PRA.ID_PRACOWNIKA;
    name.set(toValue(CLIP(PRA.NAZWISKO) + " " + PRA.IMIE_1));
}

}
