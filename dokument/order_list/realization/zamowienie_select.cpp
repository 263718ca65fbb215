// Picks the order to realize onto the document being edited, and locks it.
#include "dokument/frame.hpp"
#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/order_list/admission.hpp"
#include "dokument/order_list/realization/steps.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/magazyn.hpp"
#include "platform/tables/zamowienie_v.hpp"

namespace realization {
namespace {

constexpr auto layoutName = "Wybor_zamowienia_do_realizacji";
constexpr int everyContractorVariant = 6;

std::string hasOpenPosition(const std::string& condition)
{
    return "exists (select 1 from POZYCJA_ZAMOWIENIA pz cross join ARTYKUL x on x.ID_ARTYKULU=pz.ID_ARTYKULU"
           " where pz.ID_ZAMOWIENIA=A.ID_ZAMOWIENIA and pz.ZAMOWIONO>pz.ZREALIZOWANO and "
           + condition + ")";
}

// The open orders that still have something for this document.
std::string offeredOrders(byte direction, bool takesAll, DocumentToFill document, ref contractor)
{
    const std::string open = ordersToRealize + sqlText(" and A.TYPNUM+0={} and ", direction);
    const std::string somethingLeft = hasOpenPosition("pz.ID_POZYCJI_ZAMOWIENIA not in " + positionsOnDocument(document, "ID_POZ_ZAM"));
    if (GLO::WARIANTDEDYKOWANY == everyContractorVariant) return open + somethingLeft;
    const std::string own = sqlText("A.ID_KONTRAHENTA+0={} and ", contractor) + open;
    if (direction == orders::fromCustomer)
        return own
               + (takesAll ? "not " + hasOpenPosition("pz.ID_POZYCJI_ZAMOWIENIA in " + positionsOnDocument(document, "ID_POZ_ZAM_ZAL"))
                           : somethingLeft);
    const std::string onAnotherOpenDocument = sqlText(
        "exists (select 1 from POZYCJA_ZAMOWIENIA pz cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM=pz.ID_POZYCJI_ZAMOWIENIA"
        " cross join DOKUMENT_MAGAZYNOWY dm on dm.ID_DOK_MAGAZYNOWEGO=p.ID_DOK_MAGAZYNOWEGO where pz.ID_ZAMOWIENIA=A.ID_ZAMOWIENIA"
        " and p.FLAGA_STANU<>EditState::atRest and dm.SEMAFOR=A.SEMAFOR and case {} when 1 then p.ID_DOK_MAGAZYNOWEGO else"
        " p.ID_DOK_HANDLOWEGO end is not {})",
        document.kind, document.id);
    return own + "not " + onAnotherOpenDocument + (takesAll ? "" : " and " + somethingLeft);
}

// Two buttons, of which one at most is on: only orders whose goods are there, in part or whole.
class Readiness : public Component {
public:
    Readiness(Window& window, bool offered) : Component(window)
    {
        Partly.hidden = Fully.hidden = !offered;
        partly = offered && settingIs("u", "SprGotZamRlz", "1");
        fully = offered && !partly && settingIs("u", "SprGotCaleZamRlz", "1");
    }
    Node place() override { return row(Partly, Fully); }
    void prepare() override
    {
        Partly.icon = partly ? "zam_part_wl" : "zam_part";
        Fully.icon = fully ? "zam_full_wl" : "zam_full";
    }
    void close() override
    {
        if (Partly.hidden) return;
        USTAWPARAMKONF("u", "SprGotZamRlz", partly ? "1" : "0");
        USTAWPARAMKONF("u", "SprGotCaleZamRlz", fully ? "1" : "0");
    }
    bool narrows() const { return partly || fully; }  // perhaps since another day
    std::string condition() const
    {
        const std::string lacking = "round(pz.ZAMOWIONO-pz.ZREALIZOWANO-pz.ZAREZERWOWANO-(x.STAN-x.ILOSC_EDYTOWANA-x.ZAREZERWOWANO),6)>0";
        if (fully)
            return " and " + hasOpenPosition("not " + lacking) + " and not " + hasOpenPosition(lacking + " and x.RODZAJ not like 'U%'");
        return partly ? " and " + hasOpenPosition("not " + lacking) : "";
    }
private:
    bool partly, fully;
    Button Partly{owner,
                  "",
                  [this] { std::tie(partly, fully) = std::pair(!partly, false); },
                  {.key = Key::Ctrl + Key::Shift + 'R',
                   .skipped = true,
                   .tip = "<Ctrl+Shift+R> Pokazuj zamówienia przynajmniej częściowo gotowe do realizacji"}};
    Button Fully{owner,
                 "",
                 [this] { std::tie(partly, fully) = std::pair(false, !fully); },
                 {.key = Key::Ctrl + Key::Shift + 'G',
                  .skipped = true,
                  .tip = "<Ctrl+Shift+G> Pokazuj tylko zamówienia całkowicie gotowe do realizacji"}};
};

class WarehouseFilter : public Component {
public:
    WarehouseFilter(Window& window, bool fixed) : Component(window) { Name.disabled = Choose.hidden = Clear.hidden = fixed; }
    Node place() override { return row(Name, Choose, Clear); }
    std::string condition() const
    {
        return id ? sqlText(" and A.ID_MAGAZYNU={}", id) : " and A.ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN)";
    }
private:
    void choose()
    {
        const KeptBuffers kept(MAG);
        if (!pickWorkingWarehouse("Sprzedaż zabroniona.")) return;
        id = MAG.ID_MAGAZYNU;
        name = CLIP(MAG.NAZWA);
    }
    void clear()
    {
        id = 0;
        name = "Wszystkie magazyny";
    }
    ref id = GLO::ID_MAGAZYNU;
    std::string name = CLIP(GLO::NAZWA_MAGAZYNU);
    Label Name{owner, "Magazyn", name, {.bold = true}};
    Button Choose{owner,
                  "",
                  {this, &WarehouseFilter::choose},
                  {.icon = "magazyn", .key = Key::F9, .skipped = true, .tip = "<F9> Filtruj zamówienia z wybranego magazynu"}};
    Button Clear{
        owner,
        "",
        {this, &WarehouseFilter::clear},
        {.icon = "kasuj_filtry", .key = Key::Ctrl + Key::F9, .skipped = true, .tip = "<Ctrl+F9> Usuń filtr zamówień z wybranego magazynu"}};
};

class OrderChoice final : public WINDOWMANAGER {
public:
    OrderChoice(byte direction, bool takesAll, DocumentToFill document, ref contractor)
        : WINDOWMANAGER("Zamowienie_Select", "Wybór zamówienia do realizacji"),
          offered(offeredOrders(direction, takesAll, document, contractor)),
          name(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor)),
          Ready(*this, direction == orders::fromCustomer && !takesAll), Warehouse(*this, document.kind == WarehouseOrCommercial::warehouse),
          onto(document)
    {
        help("mag_zam.htm");
        parameters = layoutName;
        Party.caption = direction == orders::fromCustomer ? "Odbiorca" : "Dostawca";
        Watching.hidden = document.kind == WarehouseOrCommercial::warehouse;
        Rows.Popup.add(
            "Wybierz", [this] { choose(); }, "wybierz");
        Rows.Popup.add(
            "Pokaż", [this] { showOrder(); }, "pokaz2");
        Rows.Popup.add(
            "Popraw", [this] { changeOrder(); }, "popraw2");
        Rows.Popup.separator();
        Rows.Popup.add(
            "Konfiguracja kolumn", [this] { KONFIGURACJA_KOLUMN(Rows); }, "_konfkol");
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(row(Party, stretch(), Warehouse), row(Sort, stretch(), Ready), Rows,
                      tabs(Notes, tab(RemarksTab, Remarks), tab(InformationTab, Information)), Watching,
                      row(Choose, View, Change, stretch(), Close)));
    }
    void Reset() override
    {
        if (const std::string wanted = offered + Warehouse.condition() + Ready.condition(); wanted != applied)
            Rows.setFilter(applied = wanted);
        Rows.emptyText = Ready.narrows() ? "Brak zamówień, na które jest towar w magazynie" : "Brak zamówień do realizacji";
        Choose.disabled = View.disabled = Change.disabled = Rows.empty() || !Rows.finds();
    }
    RealizedOrder chosen;
private:
    void choose()
    {
        const ref order = Rows.id();
        if (order <= 0) return cancels();
        const auto remarks = remarksToCopy(order);
        if (!remarks) return;
        if (!lockOrder(order, true)) return Rows.reload();
        chosen = {.order = order, .onto = onto, .remarks = *remarks};
        finish(completed);
    }
    void showOrder()
    {
        const KeptBuffers kept(KON, ART);
        if (Rows.id()) openOrder(Rows.id(), false);
        Rows.reload();
    }
    // One that is already being realized onto the user's document gets that lock back from the form.
    void changeOrder()
    {
        const KeptBuffers kept(KON, ART);
        const ref order = Rows.id(), user = GLO::ID_UZYTKOWNIKA;
        if (order && ZAMV.read(order) == 0 && ZAM.read(order) == 0 && mayChangeOrder(ZAMV)) {
            const bool realizing = ZAM.FLAGA_STANU == orders::beingRealized && ZAM.SEMAFOR == user;
            GLOBALREQUEST = changeRecord;
            if (isHeldByAnother(ZAMV)) MSG_OSTRZEZENIE(heldByAnother(ZAMV));
            else ZAMOWIENIE_UPD_TRYB(1);
            if (realizing) runOrWarn("call WU_UstawBlokadeNaZamowieniu({},{},{},1)", order, user, +orders::beingRealized);
        }
        Rows.reload();
    }

    std::string offered, applied, name;
    Text<1> watching = POBIERZPARAMKONF("u", "SprNFZamKon");
    Label Party{*this, "", name, {.bold = true}};
    Browse Rows{*this,
                ZAMV,
                {{"Numer", ZAMV.NUMER, "", 16},
                 {"Data", ZAMV.DATA},
                 {"Nr zam. klienta", ZAMV.NR_ZAMOWIENIA_KLIENTA, "", 14},
                 {"Termin realizacji", ZAMV.DATA_REALIZACJI},
                 {.header = "S", .field = ZAMV.STAN_ZAM, .tip = "Stan zamówienia"},
                 {.header = "R", .field = ZAMV.STAN_REALIZ, .tip = "Stan realizacji"},
                 {"Priorytet", ZAMV.PRIORYTET},
                 {"Wartość netto", ZAMV.WARTOSC_NETTO, amountPicture},
                 {"Wartość brutto", ZAMV.WARTOSC_BRUTTO, amountPicture},
                 {"Nazwa magazynu", ZAMV.MAGAZYN, "", 16},
                 {"Zaliczka", ZAMV.ZALICZKA, amountPicture},
                 {"Wal.", ZAMV.SYM_WAL},
                 {"Wartość netto wal.", ZAMV.WARTOSC_NETTO_WAL, amountPicture},
                 {"Wartość brutto wal.", ZAMV.WARTOSC_BRUTTO_WAL, amountPicture},
                 {"Uwagi", ZAMV.UWAGI, "@s255", 20}},
                {.sorts = {{"wg daty wystawienia", {ZAMV.DATA}},
                           {"wg numeru", {ZAMV.NUMER}},
                           {"wg terminu realizacji", {ZAMV.DATA_REALIZACJI}},
                           {"wg nr zam. klienta", {ZAMV.NR_ZAMOWIENIA_KLIENTA}}},
                 .row = [](Row& row) { fillPickersRow(row, ZAMV); },
                 .chosen = [this] { choose(); },
                 .layoutKey = layoutName}};
    SortBox Sort{*this, Rows};
    Readiness Ready;
    WarehouseFilter Warehouse;
    const DocumentToFill onto;
    Sheet Notes{*this};
    Tab RemarksTab{*this, "&1) Uwagi"}, InformationTab{*this, "&2) Informacje dodatkowe"};
    Memo Remarks{*this, "", ZAMV.UWAGI, {.lines = 2, .readOnly = true, .skipped = true}};
    Memo Information{*this, "", ZAMV.INFORMACJE_DODATKOWE, {.lines = 2, .readOnly = true, .skipped = true}};
    Check Watching{*this, "Sprawdzaj czy są niezrealizowane zamówienia podczas wyboru &kontrahenta", watching, "1",
                   "0",   {.accepted = [this] { USTAWPARAMKONF("u", "SprNFZamKon", watching); }}};
    Button Choose{*this, command::choose, [this] { choose(); }};
    Button View{*this, command::view, [this] { showOrder(); }};
    Button Change{*this, command::change, [this] { changeOrder(); }};
    Button Close{*this, command::close, [this] { cancels(); }};
};

}
}

RealizedOrder Zamowienie_Select(RealizedAs direction, RealizationMode mode, DocumentToFill document, ref contractor)
{
    GLOBALREQUEST = 0;
    realization::OrderChoice window(byte(direction), mode == RealizationMode::allOpen, document, contractor);
    window.Run();
    return window.chosen;
}
