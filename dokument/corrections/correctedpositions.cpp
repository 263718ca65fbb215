#include "dokument/corrections/correctedpositions.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include "platform/values/positionvalue.hpp"

namespace {
constexpr auto quantity = "@n-12_`4", percent = "@n-6_`2b";
}

CorrectedPositions::CorrectedPositions(WINDOWMANAGER& window, DocumentFamily family, Field parent, ref& correction,
                                       std::function<void()> changed)
    : owner(window), family(family), changed(std::move(changed)),
      Rows(window, POZKOR,
           {{"Nazwa artykułu", POZKOR.NAZWA, "", 28},
            {"j.m.", POZKOR.JEDNOSTKA, "", 5},
            {"Ilość przed", before.quantity, quantity},
            {"Ilość po", after.quantity, quantity},
            {"Zmiana ilości", quantityChange, quantity},
            {"Cena przed", before.price, amountPicture, 15},
            {"Cena po", after.price, amountPicture, 13},
            {.header = "Rabat przed", .field = before.discount, .picture = percent, .tip = "W procentach, razem z rabatem dokumentu"},
            {.header = "Rabat po", .field = after.discount, .picture = percent, .tip = "W procentach, razem z rabatem dokumentu"},
            {"VAT", POZKOR.KOD_VAT},
            {"Zmiana wartości", valueChange, amountPicture}},
           {.range = {{parent, correction}}, .row = {this, &CorrectedPositions::fill}, .chosen = {this, &CorrectedPositions::change}}),
      Change(window, "&Popraw", {this, &CorrectedPositions::change}, {.icon = "popraw2", .key = Key::F2}),
      Zero(window, "Z&eruj", [this] { zero(false); }, {.icon = "usun2", .key = Key::Delete, .tip = "Ilość po korekcie równa 0"}),
      ZeroAll(window, "Zeruj &wszystkie", [this] { zero(true); }, {.tip = "Zwrot całości"}), Totals(window),
      Net(window, "Wartość korekty netto", net, {.picture = amountPicture, .readOnly = true, .skipped = true}),
      Gross(window, "brutto", gross, {.bold = true, .picture = amountPicture, .readOnly = true, .skipped = true})
{
    Rows.emptyText = "Brak pozycji";
    for (Button* button : {&Change, &Zero, &ZeroAll}) Rows.Popup.add(*button);
    Rows.Popup.separator();
    Rows.Popup.add("Lista powiązanych pozycji <Ctrl+A>", {this, &CorrectedPositions::showLinked}, "powiazane_pozycje");
    Rows.onKey(Key::Ctrl + 'A', {this, &CorrectedPositions::showLinked});
}

void CorrectedPositions::show(const Terms& given)
{
    terms = given;
    if (terms.viewing) {
        Change.caption = "&Pokaż";
        Change.icon = "pokaz2";
    }
    Zero.hidden = ZeroAll.hidden = terms.viewing;
    Totals.hidden = !terms.pricesVisible;
    for (Field price : std::initializer_list<Field>{before.price, after.price, before.discount, after.discount, valueChange})
        Rows.columnOf(price).forbidden = Totals.hidden;
    const std::string basis = terms.gross ? "brutto" : "netto";
    Rows.columnOf(before.price).header = "Cena " + basis + " przed";
    Rows.columnOf(after.price).header = "Cena " + basis + " po";
    if (terms.currency.empty()) return;
    Gross.caption = "brutto " + terms.currency;
    if (!terms.issue) Rows.columnOf(before.price).picture = Rows.columnOf(after.price).picture = "@n-14_`4";
}

CorrectedPositions::Side CorrectedPositions::sideOf(const PozycjaDokumentuMagazynowego& p) const
{
    const decimal base = terms.gross ? p.CENA_BRUTTO : p.CENA_NETTO, foreign = terms.gross ? p.CENA_BRUTTO_WAL : p.CENA_NETTO_WAL;
    const decimal price = terms.currency.empty() ? base : foreign;
    const PositionValue worth(p, price);
    const bool against = p.RODZAJ_POZYCJI == (terms.issue ? "P" : "R");
    return {worth.quantity, price, -worth.discount, against ? -worth.value : worth.value};
}

void CorrectedPositions::fill(Row& row)
{
    auto found = records<PozycjaDokumentuMagazynowego>("select * from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}",
                                                       POZKOR.ID_POZ_KORYGOWANEJ);
    before = found.empty() ? Side() : sideOf(found[0]);
    after = sideOf(POZKOR);
    quantityChange = after.quantity - before.quantity;
    valueChange = after.value - before.value;
    const bool repriced = terms.pricesVisible && (after.price != before.price || after.discount != before.discount);
    row.bold = quantityChange != 0 || repriced || (!found.empty() && found[0].KOD_VAT != POZKOR.KOD_VAT);
}

// The position's form looks at DOKMAG, DOKH, KON and TYPDMAG. The header that is not the correction's belongs to whoever opened it.
bool CorrectedPositions::runForm(ref position, bool toZero)
{
    if (POZDMAG.read(position)) return false;
    const bool commercial = family == DocumentFamily::commercial;
    FILEMANAGER& other = commercial ? static_cast<FILEMANAGER&>(DOKMAG) : DOKH;
    const short kept = other.saveBuffer();
    other.clear();
    if (commercial) DOKMAG.read(POZDMAG.ID_DOK_MAGAZYNOWEGO);
    KON.clear();
    KON.read(DOKMAG.ID_KONTRAHENTA);
    TYPDMAG.read(one<ref>("select ID_TYPU from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_DOK_ORYGINALNEGO));
    KontekstPozycjiDokumentu = {family, limitLifted};
    GLOBALREQUEST = terms.viewing ? viewRecord : changeRecord;
    POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(terms.viewing ? FormMode::view : FormMode::change, 0, "", true, terms.currency, terms.rate, "",
                                       toZero);
    const bool stored = GLOBALRESPONSE == completed;
    limitLifted = KontekstPozycjiDokumentu.limitLifted;
    other.restoreBuffer(kept);
    return stored;
}

void CorrectedPositions::change()
{
    if (owner.acceptTyped() || Rows.empty()) return;
    if (runForm(Rows.id(), false)) changed();
    Rows.reload();
    owner.select(Rows);
}

// A position that cannot be 0, as when its goods were issued, shows its form; cancelling that leaves the rest alone.
void CorrectedPositions::zero(bool all)
{
    if (owner.acceptTyped() || Rows.empty()) return;
    const auto warehouse = one<ref>("select ID_MAGAZYNU from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", POZKOR.ID_DOK_MAGAZYNOWEGO);
    if ((terms.issue || family == DocumentFamily::commercial)
        && !mayOrWarned("KorDokHandlIlosc", "Brak uprawnień na korygowanie ilości!", warehouse))
        return;
    const std::string chosen = !all                                   ? sqlText("ID_POZ_DOK_MAG={}", Rows.id())
                               : family == DocumentFamily::commercial ? sqlText("ID_DOK_HANDLOWEGO={}", POZKOR.ID_DOK_HANDLOWEGO)
                                                                      : sqlText("ID_DOK_MAGAZYNOWEGO={}", POZKOR.ID_DOK_MAGAZYNOWEGO);
    if (all && !confirmed("Czy wyzerować ilości wszystkich pozycji?")) return;
    bool any = false;
    for (auto [position] :
         rows<ref>("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where " + chosen + " and ILOSC>0 order by 1")) {
        if (!runForm(position, true)) break;
        any = true;
    }
    if (any) changed();
    Rows.reload();
    owner.select(Rows);
}

void CorrectedPositions::showLinked()
{
    if (!Rows.empty()) POWIAZANEPOZYCJE(std::string(POZKOR.RODZAJ_POZYCJI), POZKOR.ID_OST_KOREKTY);
}
