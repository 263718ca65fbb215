#include "dokument/frame/lists/filters.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"
#include <utility>

namespace document_list {
namespace {

constexpr text allContractors = "Wszyscy kontrahenci", markedContractors = "Zaznaczeni kontrahenci";
constexpr byte withWindow = 0, silently = 1;

void showState(Button& filter, bool on, text iconOn, text iconOff)
{
    filter.on = on;
    filter.icon = on ? iconOn : iconOff;
}

ref idIn(const Field& field) { return field ? fromValue<ref>(field.value()) : ref(); }

}

std::string permittedContractors()
{
    std::string listed = FILTRUPRAWTYLKOWGLISTZAZN("OKontr", true);
    return listed.empty() ? "" : "(" + listed + ") or A.ID_KONTRAHENTA is null";
}

// --- The contractor

ContractorFilter::ContractorFilter(Window& window, Browse& list)
    : ListFilter(window, list, "contractor"), callersCondition(CLIP(std::exchange(GLO::KONTEKST, ""))),
      KONTR(window, "", shown, {.readOnly = true, .skipped = true, .tip = "Wybrany kontrahent", .width = 22}),
      WYBORKONTR(window, "", {this, &ContractorFilter::choose}, {.key = Key::F7, .skipped = true, .tip = "F7 Filtr kontrahenta."})
{
    list.onKey(Key::Shift + Key::F7, {this, &ContractorFilter::takeHighlighted});
    window.onKey(Key::Ctrl + Key::F7, {this, &ContractorFilter::clear});
}

void ContractorFilter::open()
{
    if (callersCondition.empty()) clear();
    else show(one<std::string>("select NAZWA from KONTRAHENT A where " + callersCondition), callersCondition);
}

void ContractorFilter::prepare() { showState(WYBORKONTR, narrows(), "filtr_kontrah_on", "filtr_kontrah"); }
void ContractorFilter::clear() { show(allContractors, ""); }

void ContractorFilter::show(text label, text condition, ref contractor)
{
    shown = CLIP(label);
    chosen = contractor;
    narrow(condition);
}

void ContractorFilter::showContractor(ref contractor, text label)
{
    if (contractor) show(label, sqlText("A.ID_KONTRAHENTA={}", contractor), contractor);
    else clear();
}

void ContractorFilter::choose()
{
    if (KON.read(idIn(list.buffer.record().field("ID_KONTRAHENTA"))) != 0) KON.clear();
    if (!picked([&] { KONTRAHENT_BRW(); })) return;
    if (GLO::KONTRAHENT_RESPONSE.blank()) showContractor(KON.ID_KONTRAHENTA, KON.NAZWA);
    else show(markedContractors, "A.ID_KONTRAHENTA " + GLO::KONTRAHENT_RESPONSE);
}

void ContractorFilter::takeHighlighted()
{
    if (list.empty()) return;
    const Record document = list.buffer.record();
    const ref contractor = idIn(document.field("ID_KONTRAHENTA"));
    if (const ref warehouse = idIn(document.field("ID_MAGAZYNU_DOCELOWEGO")))
        show(document.field("KONTRAHENT").asText(), sqlText("A.ID_MAGAZYNU_DOCELOWEGO={}", warehouse));
    else showContractor(contractor, one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor));
}

// --- The filter window

CriteriaFilter::CriteriaFilter(Window& window, Browse& list, KeptCriteria kept)
    : ListFilter(window, list, "criteria"),
      FILTR(window, "", {this, &CriteriaFilter::edit}, {.key = Key::F8, .skipped = true, .tip = "F8 Filtr dokumentu."}),
      LISTAFILTROWBUTTON(window, "", {this, &CriteriaFilter::chooseSaved},
                         {.icon = "rozwin2", .key = Key::Shift + Key::F8, .skipped = true, .tip = kept.savedTip}),
      kept(kept)
{
    window.onKey(Key::Ctrl + Key::F8, {this, &CriteriaFilter::clear});
}

void CriteriaFilter::open() { narrow(kept.condition(silently)); }
void CriteriaFilter::prepare() { showState(FILTR, narrows(), "filtryes", "filtrno"); }

void CriteriaFilter::clear()
{
    kept.clear();
    narrow("");
}

void CriteriaFilter::edit()
{
    const std::string condition = kept.condition(withWindow);
    if (GLOBALRESPONSE == completed) narrow(condition);
}

void CriteriaFilter::chooseSaved()
{
    if (kept.chooseSaved()) narrow(kept.condition(silently));
}

// --- Blocked documents

BlockedFilter::BlockedFilter(Window& window, Browse& list)
    : ListFilter(window, list, "blocking"),
      FILTRBLOKADY(window, "", {this, &BlockedFilter::choose}, {.skipped = true, .tip = "Dokumenty zablokowane."})
{}

void BlockedFilter::prepare() { showState(FILTRBLOKADY, narrows(), "kf_blokady_on", "kf_blokady"); }

void BlockedFilter::choose()
{
    POPUPCLASS menu(owner);
    auto offer = [&](text shown, text condition) {
        menu.add(shown, [this, condition] { narrow(condition); }).checked = list.filter(name) == condition;
    };
    offer("Pokaż wszystkie", "");
    menu.separator();
    offer("Pokaż zablokowane", "A.DOK_ZABLOKOWANY and A.DOK_ZABLOKOWANY=1");  // the bare column is the term of a partial key
    offer("Pokaż niezablokowane", "A.DOK_ZABLOKOWANY=0");
    menu.ASK(&FILTRBLOKADY);
}

// --- What is due

DueFilter::DueFilter(Window& window, Browse& list, Due& last, Subject subject)
    : ListFilter(window, list, "due"), DueToday(window, "", [this] { toggle(Due::today); }, {.skipped = true, .tip = subject.todayTip}),
      Overdue(window, "", [this] { toggle(Due::overdue); }, {.skipped = true, .tip = subject.overdueTip}), subject(subject), last(last)
{}

void DueFilter::prepare()
{
    showState(DueToday, due == Due::today, "filtrrealizacjanadzis_on", "filtrrealizacjanadzis_off");
    showState(Overdue, due == Due::overdue, "filtrrealizacjaprzeterm_on", "filtrrealizacjaprzeterm_off");
}

void DueFilter::show(Due wanted)
{
    due = last = wanted;
    if (due == Due::any) return narrow("");
    narrow(std::string(subject.waiting) + " and " + std::string(subject.dayColumn) + sqlText(due == Due::today ? "={}" : "<{}", TODAY()));
}

// --- Barcodes

BarcodeSearch::BarcodeSearch(WINDOWMANAGER& window, Browse& list)
    : Component(window), among([] { return sqlText("A.ID_FIRMY+0={}", GLO::ID_FIRMY); }),
      FILTRKK(window, "", [this] { ask(""); },
              {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true, .tip = "F11 Szukaj po kodzie kreskowym."}),
      list(list)
{
    window.takesScans({this, &BarcodeSearch::takeScan});
}

void BarcodeSearch::takeScan(text code)
{
    if (!show(code)) ask(std::string(code));
}

void BarcodeSearch::ask(std::string code)
{
    if (OKNOKODUKRESKOWEGO(code, code.empty()) && !show(code))
        MSG_OSTRZEZENIE("Dokument o wprowadzonym kodzie kreskowym " + CLIP(code) + " nie został znaleziony!");
}

// False = there is no such document.
bool BarcodeSearch::show(text code)
{
    if (CLIP(code).empty()) return false;  // it would match every document without a code
    const std::string key(list.buffer.record().nameOf(list.key));
    const ref document = one<ref>("select A." + key + " from " + list.buffer.source() + " A where A.KOD_KRESKOWY={} and " + among(), code);
    if (!document) return false;
    owner.select(list);
    if (!list.locate(document)) MSG_INFORMACJA("Dokument o kodzie kreskowym " + CLIP(code) + " nie spełnia warunków ustawionych filtrów.");
    return true;
}

// --- All of them

DocumentFilters::DocumentFilters(WINDOWMANAGER& window, Browse& list, ListLabels& labels, Subject subject, DueFilter* due)
    : Component(window), Contractor(window, list), Criteria(window, list, subject.criteria), Barcode(window, list),
      Dates(window, list, subject.dateColumn), Blocked(window, list),
      FILTRKASUJ(window, "", {this, &DocumentFilters::clearAll},
                 {.icon = "czysc", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}),
      FILTRDROP(window, "", {this, &DocumentFilters::chooseWhatToClear},
                {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}),
      list(list), labels(labels), due(due), access(subject.access), noun(subject.noun)
{
    window.onKey(Key::Ctrl + Key::F9, {&Dates, &DateRangeFilter::clear});
}

Node DocumentFilters::place()
{
    Node bar = row(Contractor, Criteria, Barcode, Dates, FILTRKASUJ, FILTRDROP);
    if (due) bar.parts.emplace_back(*due);
    bar.parts.emplace_back(Blocked);
    return bar;
}

void DocumentFilters::open()
{
    list.setFilter(access, "access");
    list.setFilter(permittedContractors(), "permitted contractors");
}

void DocumentFilters::prepare()
{
    const bool narrowed = Contractor.narrows() || Criteria.narrows() || Blocked.narrows() || (due && due->narrows()) || Dates.FILTRCZASU.on
                          || labels.narrows();
    list.emptyText = "Brak " + noun + (narrowed ? " spełniających warunki filtrów (Ctrl+F10 kasuje filtry)" : "");
}

void DocumentFilters::refresh()
{
    Dates.follow();
    if (Criteria.narrows()) Criteria.refresh();
    if (due) due->refresh();
}

void DocumentFilters::clearAll()
{
    Contractor.clear();
    Criteria.clear();
    Dates.clear();
    if (due) due->clear();
    labels.clearFilter();
    Blocked.clear();
}

void DocumentFilters::addTo(POPUPCLASS& menu)
{
    constexpr int subMenu = 2;
    menu.add(Contractor.WYBORKONTR, "Filtr kontrahenta");
    menu.add("Filtr podświetlonego kontrahenta <Shift+F7>", {&Contractor, &ContractorFilter::takeHighlighted}, "filtrkontr");
    menu.add(Criteria.FILTR, "Filtr dokumentu");
    menu.add(Dates.FILTRCZASU, "Filtr zakresu dat");
    menu.add("Kasuj filtr", {}, "kasuj_filtry");
    addClearingItems(menu, subMenu);
}

void DocumentFilters::addClearingItems(POPUPCLASS& menu, int level)
{
    menu.add(FILTRKASUJ, "Kasuj wszystkie filtry", level);
    menu.separator(level);
    menu.add("Kasuj filtr zakresu dat <Ctrl+F9>", {&Dates, &DateRangeFilter::clear}, "", level);
    menu.add("Kasuj filtr dokumentu <Ctrl+F8>", {&Criteria, &CriteriaFilter::clear}, "", level);
    menu.add("Kasuj filtr kontrahenta <Ctrl+F7>", {&Contractor, &ContractorFilter::clear}, "", level);
}

void DocumentFilters::chooseWhatToClear()
{
    POPUPCLASS menu(owner);
    addClearingItems(menu, 1);
    menu.ASK(&FILTRDROP);
}

}
