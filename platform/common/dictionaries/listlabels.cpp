#include "platform/common/dictionaries/listlabels.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"

namespace {

constexpr text byLabel = "label";

}

ListLabels::ListLabels(WINDOWMANAGER& window, Browse& list, Marks& marks, Subject subject)
    : Component(window), list(list), marks(marks), subject(subject)
{}

void ListLabels::addToPopup()
{
    POPUPADDETYKIETY("", list.Popup);
    const std::pair<text, Handler> items[] = {
        {"PrzypiszE", [this] { assign(highlightedRow); }},   {"PrzypiszZE", [this] { assign(markedRows); }},
        {"SkasujE", [this] { remove(highlightedRow); }},     {"SkasujZE", [this] { remove(markedRows); }},
        {"FiltrujE", [this] { narrow("A.ID_ETYKIETY>0"); }}, {"SzukajE", [this] { narrowToChosen(); }},
        {"SzukajEKasuj", [this] { clearFilter(); }},
    };
    for (const auto& [name, handler] : items) list.Popup.find(name)->chosen = handler;
}

void ListLabels::prepare()
{
    if (auto* head = list.Popup.find("EtykietyE")) head->icon = narrows() ? "etyk_yes" : "etykieta";
}

bool ListLabels::narrows() const { return !list.filter(byLabel).empty(); }

void ListLabels::assign(Target target)
{
    if (!mayChange(target, subject.addRight, "dodawania")) return;
    if (ref label = chooseLabel()) store(target, label);
}

void ListLabels::remove(Target target)
{
    if (mayChange(target, subject.removeRight, target == markedRows ? "usuwania" : subject.removingOne)) store(target, 0);
}

bool ListLabels::mayChange(Target target, CompanyRight right, text action)
{
    if (target == markedRows ? marks.count() == 0 || !marks.meant() : list.empty()) return false;
    return mayOrWarned(right, "Brak uprawnień do " + std::string(action) + " etykiet dla " + std::string(subject.noun) + "!");
}

void ListLabels::store(Target target, ref label)
{
    const Register& labelled = registerOf(subject.table);
    std::string ids = target == markedRows ? markedSelect(marks.kind) : sqlText("{}", list.id());
    runOrWarn("update " + std::string(labelled.table) + " set ID_ETYKIETY={} where " + std::string(labelled.keyColumn) + " in (" + ids
                  + ")",
              label);
    list.reload();
}

ref ListLabels::chooseLabel() { return picked(ETYKIETA_DOKUMENTU_BRW, subject.kind) ? ETYD.ID_ETYKIETY : ref(); }

void ListLabels::narrowToChosen()
{
    if (ref label = chooseLabel()) narrow(sqlText("A.ID_ETYKIETY={}", label));
}

void ListLabels::narrow(text condition)
{
    list.setFilter(condition, byLabel);
    filtered(owner);
}
