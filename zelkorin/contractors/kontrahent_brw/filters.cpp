// Narrowing the list, and finding a contractor in it.
#include "platform/services/filters.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/commands.hpp"

namespace contractor_list {
namespace {
constexpr byte loadFilter = 14;  // request
constexpr byte showingCode = 0, startingEmpty = 1;
constexpr text byCriteria = "criteria";
}

CriteriaFilter::CriteriaFilter(WINDOWMANAGER& w, Browse& list, SortBox& sort)
    : Component(w),
      FILTR(w, "", {this, &CriteriaFilter::edit}, {.icon = "filtrno", .key = Key::F8, .skipped = true, .tip = "F8 Filtr kontrahenta."}),
      LISTAFILTROWBUTTON(
          w, "", {this, &CriteriaFilter::load},
          {.icon = "filtry_lista", .key = Key::Shift + Key::F8, .skipped = true, .tip = "Shift+F8 Lista zapisanych filtrów kontrahenta"}),
      FILTRKASUJ(w, "", {this, &CriteriaFilter::clearAll},
                 {.icon = "kasuj_filtry", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj wszystkie filtry."}),
      FILTRDROP(w, "", {this, &CriteriaFilter::askWhatToClear}, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}),
      list(list), sort(sort)
{
    list.onKey(Key::Ctrl + Key::F8, {this, &CriteriaFilter::clear});
}

void CriteriaFilter::open() { list.setFilter(BUDUJFILTRKONTRAHENTA(), byCriteria); }

void CriteriaFilter::prepare()
{
    FILTR.on = !list.filter(byCriteria).empty();
    FILTR.icon = FILTR.on ? "filtryes" : "filtrno";
}

void CriteriaFilter::addTo(POPUPCLASS& menu)
{
    constexpr int inner = 2;
    menu.add(FILTR, "Filtr kontrahenta <F8>");
    menu.add("Kasuj filtr", {}, "kasuj_filtry");
    menu.add(FILTRKASUJ, "Kasuj wszystkie filtry <Ctrl+F10>", inner);
    menu.separator(inner);
    menu.add("Kasuj filtr kontrahenta <Ctrl+F8>", {this, &CriteriaFilter::clear}, "", inner);
}

void CriteriaFilter::apply(text condition)
{
    list.setFilter(condition, byCriteria);
    list.first();
}

void CriteriaFilter::giveWay()
{
    if (!list.filter(byCriteria).empty()) list.setFilter("", byCriteria);
}

void CriteriaFilter::edit()
{
    owner.select(list);
    std::string condition = FILTRKONTRAHENTA();
    if (GLOBALRESPONSE == completed) apply(condition);
}

void CriteriaFilter::load()
{
    owner.select(list);
    GLOBALREQUEST = loadFilter;
    LISTAFILTROWAPLIKACJI_BRW(contractorListKey, FK);
    if (GLOBALRESPONSE == completed) apply(BUDUJFILTRKONTRAHENTA());
}

void CriteriaFilter::clear()
{
    FK = {};
    apply("");
    owner.select(list);
}

void CriteriaFilter::clearAll()
{
    clearing(owner);
    list.search("");
    if (sort.Search.hasFocus()) sort.Search.revert();
    clear();
}

void CriteriaFilter::askWhatToClear()
{
    POPUPCLASS menu(owner);
    menu.add("Kasuj wszystkie filtry <Ctrl+F10>", {this, &CriteriaFilter::clearAll});
    menu.separator();
    menu.add("Kasuj filtr kontrahenta <Ctrl+F8>", {this, &CriteriaFilter::clear});
    menu.ASK(&FILTRDROP);
}

CodeSearch::CodeSearch(WINDOWMANAGER& window, Browse& list, Callback<bool> reveal, Handler typedAndFound)
    : owner(window), list(list), reveal(std::move(reveal)), typedAndFound(std::move(typedAndFound))
{
    window.takesScans({this, &CodeSearch::takeScanned});
    window.onKey(Key::F11, {this, &CodeSearch::ask});
}

void CodeSearch::ask()
{
    std::string code;
    if (OKNOKODUKRESKOWEGO(code, startingEmpty) != 1) return;
    if (standOn(code)) typedAndFound(owner);
    else MSG_OSTRZEZENIE("Kontrahent o wprowadzonym kodzie kreskowym " + code + " nie został znaleziony!");
}

void CodeSearch::takeScanned(text scanned)
{
    for (std::string code(scanned); !code.empty() && !standOn(code);)
        if (OKNOKODUKRESKOWEGO(code, showingCode) != 1) return;
}

bool CodeSearch::standOn(text code)
{
    std::string condition = DODAJKOMPONENTFILTRA(sqlText("A.ID_FIRMY={} and A.KOD_KRESKOWY={}", GLO::ID_FIRMY, code), contractorAccess());
    auto found = rows<ref, bool>("select top 1 ID_KONTRAHENTA, ZABLOKOWANY from KONTRAHENT A where " + condition);
    if (CLIP(code).empty() || found.empty()) return false;
    auto [contractor, blocked] = found[0];
    owner.select(list);
    list.search("");
    if (list.locate(contractor)) return true;
    reveal(owner, blocked);
    return list.locate(contractor);
}

}
