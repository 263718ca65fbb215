#include "dokument/frame/positionlist.hpp"
#include "dokument/commercial.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

using namespace position_calls;

namespace {

std::vector<SortOrder> ordersOf(bool ofWarehouse)
{
    auto& p = POZDOKMAGV;
    std::vector<SortOrder> orders{{"wg porządku dodawania", {p.ID_POZ_DOK_MAG}, Locator::None},
                                  {"wg nazwy", {p.NAZWA}},
                                  {"wg indeksu katalogowego", {p.INDEKS_KATALOGOWY}},
                                  {"wg indeksu handlowego", {p.INDEKS_HANDLOWY}},
                                  {"wg lokalizacji", {p.LOKALIZACJA}}};
    if (!ofWarehouse) orders.push_back({"wg daty VAT", {p.DATA_VAT}});
    orders.push_back({"wg kodu kreskowego", {p.KOD_KRESKOWY}});
    return orders;
}

Range rangeOf(bool ofWarehouse)
{
    if (ofWarehouse) return {POZDOKMAGV.ID_DOK_MAGAZYNOWEGO, DOKMAG.ID_DOK_MAGAZYNOWEGO};
    return {POZDOKMAGV.ID_DOK_HANDLOWEGO, DOKH.ID_DOKUMENTU_HANDLOWEGO};
}

}

PositionList::PositionList(WINDOWMANAGER& window, Form given)
    : Component(window), form(std::move(given)), Rows(window, POZDOKMAGV, std::move(form.columns),
                                                      {.sorts = ordersOf(ofWarehouse()),
                                                       .range = {rangeOf(ofWarehouse())},
                                                       .filter = "A.ILOSC <> 0",
                                                       .row = {this, &PositionList::fill},
                                                       .chosen = {this, &PositionList::change},
                                                       .updated = {this, &PositionList::wereRead},
                                                       .whole = true}),
      Sort(window, Rows), Marked(window, Rows, ofWarehouse() ? MarkKind::warehousePositions : MarkKind::commercialPositions, "pozycji",
                                 [this] { return ownPositions(); })
{
    Marked.box = POZDOKMAGV.ID_POZ_DOK_MAG;
}

Field PositionList::documentField() const { return ofWarehouse() ? DOKMAG.ID_DOK_MAGAZYNOWEGO : DOKH.ID_DOKUMENTU_HANDLOWEGO; }
ref PositionList::document() const { return ofWarehouse() ? DOKMAG.ID_DOK_MAGAZYNOWEGO : DOKH.ID_DOKUMENTU_HANDLOWEGO; }
ref PositionList::contractor() const { return ofWarehouse() ? DOKMAG.ID_KONTRAHENTA : DOKH.ID_KONTRAHENTA; }
ref PositionList::warehouse() const { return ofWarehouse() ? DOKMAG.ID_MAGAZYNU : DOKH.ID_MAGAZYNU; }
date PositionList::day() const { return ofWarehouse() ? DOKMAG.DATA : DOKH.DATA_SPRZEDAZY; }
ref PositionList::employee() const { return ofWarehouse() ? DOKMAG.ID_PRACOWNIKA : DOKH.ID_PRACOWNIKA; }
bool PositionList::issues() const { return ofWarehouse() ? DOKMAG.ROZCHOD == 1 : DOKH.TYP_DOKUMENTU == "s"; }

std::string PositionList::ownPositions() const
{
    return "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where "
           + sqlText(ofWarehouse() ? "ID_DOK_MAGAZYNOWEGO={}" : "ID_DOK_HANDLOWEGO={}", document());
}

void PositionList::setAccess(const PositionAccess& access)
{
    allowed = access;
    Rows.disabled = document() == 0;
    if (document() > 0) Rows.emptyText = hasPositions ? "Żadna pozycja nie spełnia warunków filtra" : "Dokument nie ma jeszcze pozycji";
    Add.disabled = !allowed.add;
    Change.disabled = Delete.disabled = !onRow() || !Rows.finds() || !allowed.change;
}

void PositionList::addItems(POPUPCLASS& menu)
{
    for (Button* button : {&Add, &Change, &Delete}) menu.add(*button);
}

void PositionList::fill(Row& row)
{
    row[POZDOKMAGV.ID_POZ_DOK_MAG].shown = std::to_string(Rows.rowNumber);
    row[POZDOKMAGV.NAZWA].shown = CLIP(CLIP(POZDOKMAGV.NAZWA) + " " + POZDOKMAGV.NAZWA2);
    form.row(owner, row);
}

void PositionList::kindsChosen()
{
    const text condition = kinds() == goodsAndServices ? "A.RODZAJ_ARTYKULU <> 'O'"
                           : kinds() == packagingOnly  ? "A.RODZAJ_ARTYKULU = 'O'"
                                                       : "";
    Rows.setFilter(condition, "2RodzFiltr");
    refresh();
}

ref PositionList::highlightedArticle()
{
    Rows.UpdateViewRecord();
    return Rows.id() > 0 ? POZDOKMAGV.ID_ARTYKULU : ref();
}

void PositionList::refresh()
{
    if (document() == 0) return;
    Rows.reload();
    hasPositions = one<ref>(ownPositions() + " and ILOSC <> 0 limit 1") > 0;
    form.sum(owner);
}

// A view follows what others change.
void PositionList::wereRead()
{
    if (form.mode == FormMode::view) form.sum(owner);
}

void PositionList::wereDescribed()
{
    changed = true;
    Rows.reload();
}

void PositionList::wereRepriced()
{
    changed = true;
    refresh();
}

void PositionList::wereChanged()
{
    goodsChanged = true;
    wereRepriced();
}

void PositionList::wereAdded()
{
    wereChanged();
    form.added(owner);
}

bool PositionList::alters(const std::function<void()>& run)
{
    const auto goods = [this] {
        return one<std::string>("select count(*) || ' ' || max(ID_POZ_DOK_MAG) || ' ' || total(ILOSC) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                " where ID_POZ_DOK_MAG in ("
                                + ownPositions() + ")");
    };
    const std::string before = goods();
    run();
    return goods() != before;
}

bool PositionList::dispatch(byte request, FormMode asMode, ArticleSource source, const Chosen& chosen)
{
    GLOBALREQUEST = request;
    GLOBALRESPONSE = 0;
    KontekstPozycjiDokumentu = {form.atDesk ? DocumentFamily::retail : form.family, limitLifted, next};
    const bool altered = alters([&] {
        if (ofWarehouse()) POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(asMode, source, chosen);
        else {
            GLO::KONTEKST = "ArtykułNaDH";
            POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(asMode, source, chosen, form.atDesk);
            GLO::KONTEKST = "";
        }
    });
    const bool done = GLOBALRESPONSE == completed;
    const ref stored = POZDOKMAGV.ID_POZ_DOK_MAG;
    limitLifted = KontekstPozycjiDokumentu.limitLifted;
    next = KontekstPozycjiDokumentu.next;
    if (!done && !altered) refresh();
    else if (request == insertRecord) wereAdded();
    else wereChanged();
    if (done && request != deleteRecord) Rows.locate(stored);
    return done;
}

bool PositionList::refuses(byte request)
{
    if (owner.acceptTyped()) return true;
    Rows.UpdateViewRecord();
    return form.before(owner, request) != goOn;
}

void PositionList::add()
{
    if (refuses(insertRecord)) return;
    owner.select(Rows);
    bool again = true;
    while (again) {
        again = dispatch(insertRecord, form.mode) && settingIs("s", ofWarehouse() ? "AutomatArtykMag" : "AutomatArtykHan");
        static_cast<WINDOWMANAGER&>(owner).Reset();
        owner.show();
    }
}

void PositionList::change()
{
    if (Change.enabled()) dispatchHighlighted(changeRecord);
}

void PositionList::remove()
{
    if (!Marked.any()) return dispatchHighlighted(deleteRecord);
    const std::vector<ref> marked = Marked.own();
    if (refuses(deleteRecord)
        || !confirmedFor("Czy usunąć zaznaczone pozycje dokumentu?",
                         subjectsOf("POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V", "ID_POZ_DOK_MAG in (" + Marked.ownList() + ")")))
        return;
    for (ref position : marked)
        if (!POZDOKMAGV.read(position)) dispatch(deleteRecord, form.mode, ArticleSource::buffer);
    Marked.clear();
    owner.select(Rows);
}

void PositionList::dispatchHighlighted(byte request)
{
    if (refuses(request) || Rows.id() == 0) return;
    Rows.UpdateViewRecord();
    dispatch(request, form.mode);
    owner.select(Rows);
}

std::vector<Column> columnsOfAdditionalFields()
{
    std::vector<Column> columns;
    for (std::size_t i = 1; i <= Texts10().size(); ++i) {
        const auto number = std::to_string(i);
        columns.push_back({.header = "POLE " + number, .field = POZDOKMAGV.record().field("POLE" + number), .width = 12});
    }
    return columns;
}

decimal inUnitOfPosition(decimal stored) { return POZDOKMAGV.PRZELICZNIK == 0 ? stored : stored / POZDOKMAGV.PRZELICZNIK; }

std::string orderNumberOf(ref orderPosition)
{
    if (orderPosition <= 0) return "";
    return one<std::string>("select z.NUMER from POZYCJA_ZAMOWIENIA p join ZAMOWIENIE z on z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
                            " where p.ID_POZYCJI_ZAMOWIENIA={}",
                            orderPosition);
}

const char* priceTrendIcon(decimal present, decimal last, bool sale)
{
    if (present == last) return "c_z_poz";
    if (sale) return present < last ? "c_c_down" : "c_z_up";
    return present < last ? "c_z_down" : "c_c_up";
}
