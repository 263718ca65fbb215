// Reservations of an article move between one position of an order and those of others. All quantities are in storage units.
#include "dokument/frame/figures.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/orders/orderedpositions.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/zamowienie.hpp"

namespace {

constexpr int32 enough = rgb(0, 128, 0), tooLittle = rgb(255, 0, 0);
constexpr auto quantityText = OrderedPositions::quantityText;

struct Unit {
    std::string abbreviation;
    bool divisible = false;
};

Unit unitOf(ref article, text abbreviation)
{
    for (auto [name, factor, divisible] :
         rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu(0, {}, {}, {})", GLO::ID_FIRMY, article, abbreviation))
        return {name, divisible};
    return {};
}

class ReservationTransfer final : public WINDOWMANAGER {
public:
    explicit ReservationTransfer(ref position)
        : WINDOWMANAGER("PrzenoszenieRezerwacji", "Zarządzanie rezerwacjami wybranej pozycji zamówienia " + CLIP(ZAM.NUMER)),
          position(position)
    {
        help("zarzadzanie_rezerwacjami.htm");
        Listed.Reserved.caption = "Rezerwacje";
        Rows.setFilter(sqlText("A.ZAMOWIONO>A.ZREALIZOWANO and A.ID_POZYCJI_ZAMOWIENIA<>{}", position), "others");
        Rows.chosen = Change.accepted;
        Rows.onKey(Key::F10, [this] { Rows.editing() ? void(acceptTyped()) : move(); });
        Listed.addMenuItems();
        Rows.Popup.add(Change);
        Listed.addShowingItems();
        layout(column(Listed, group("Parametry wybranej pozycji", row(Ordered, Realized, Wanted, Held, UnitName, stretch()), From, Onto),
                      row(Listed.Sort, stretch(), Listed.filters()), Rows, row(Listed.Marked, stretch(), Total),
                      row(Change, stretch(), Move, Close)));
    }
private:
    void Open() override
    {
        ODZNACZALLSQL(MarkKind::reservationQuantities);
        WINDOWMANAGER::Open();
        readChosen();
        sum();
    }

    void Reset() override
    {
        Change.disabled = Rows.empty();
        Move.disabled = Rows.editing();
    }

    byte TakeCloseEvent() override
    {
        if (!Rows.editing()) return WINDOWMANAGER::TakeCloseEvent();
        acceptTyped();
        return notifyLevel;
    }

    byte TakeEvent() override
    {
        if (event() == Event::Reload) Listed.refresh();
        return WINDOWMANAGER::TakeEvent();
    }

    void readChosen()
    {
        for (auto [ordered, realized, wished, held] : rows<decimal, decimal, decimal, decimal>(
                 "select ZAMOWIONO, ZREALIZOWANO, DO_REZERWACJI, ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA={}",
                 position)) {
            chosen = {quantityText(ordered), quantityText(realized), quantityText(wished), quantityText(held)};
            heldByChosen = held;
            Wanted.style.colour = wished > 0 ? enough : tooLittle;
            Held.style.colour = held > 0 ? enough : tooLittle;
        }
        From.disabled = heldByChosen == 0;
        if (From.disabled) ontoChosen = 1;
    }

    void sum()
    {
        total = one<decimal>("call WU_SumujRezerwacjeDoPrzeniesienia({}, {})", position, GLO::ID_UZYTKOWNIKA);
        totalShown = quantityText(total);
    }

    static decimal notedForRow()
    {
        return one<decimal>("select ILOSC from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID={}", MarkKind::reservationQuantities,
                            GLO::ID_UZYTKOWNIKA, PZAV.ID_POZYCJI_ZAMOWIENIA);
    }

    void fillRow(Row& row)
    {
        wanted = one<decimal>("select DO_REZERWACJI from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA={}", PZAV.ID_POZYCJI_ZAMOWIENIA);
        const decimal noted = notedForRow();
        toMove = offered.value_or(noted);
        row[wanted].shown = quantityText(wanted);
        row[toMove] = {.shown = quantityText(noted), .colour = noted > 0 ? enough : tooLittle, .bold = true};
        if (noted <= 0) return;
        row.colour = row.selectedColour = enough;
        row.background = rgb(255, 255, 185);
        row.selectedBackground = rgb(192, 192, 192);
    }

    // --- The quantity of a row

    void edit(std::optional<decimal> instead = {})
    {
        if (Rows.empty()) return;
        offered = instead;
        Rows.refreshRow();
        offered.reset();
        const bool divisible =
            unit.divisible
            && unitOf(Listed.article,
                      one<std::string>("select JEDNOSTKA from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA={}", Rows.id()))
                   .divisible;
        Rows.columnOf(toMove).picture = divisible ? "@n14_`4" : "@n14_`0";
        Rows.edit(toMove, &ReservationTransfer::entered);
    }

    // The editor stays open with the most that can be moved.
    byte limit(const std::string& why, decimal stated, decimal most)
    {
        MSG_OSTRZEZENIE(why + " która wynosi " + quantityText(stated) + ".");
        edit(most);
        return notifyLevel;
    }

    byte entered()
    {
        const decimal quantity = toMove, held = PZAV.ZAREZERWOWANO, room = std::max(toPlaces(wanted - held, 6), 0.0);
        if (ontoChosen && quantity > held)
            return limit("Ilość do przeniesienia nie może przekraczać ilości zarezerwowanej w pozycji zamówienia nr " + CLIP(PZAV.NUMER),
                         held, held);
        if (!ontoChosen && quantity > room)
            return limit("Ilość do przeniesienia nie może przekraczać różnicy (Do rezerwacji - Zarezerwowano) w pozycji zamówienia nr "
                             + CLIP(PZAV.NUMER),
                         room, std::min(room, heldByChosen));
        if (!ontoChosen && quantity > heldByChosen)
            return limit(
                "Ilość do przeniesienia z wybranej pozycji zamówienia nie może przekraczać (Zarezerwowano) tej pozycji zamówienia ",
                heldByChosen, heldByChosen);
        if (quantity == notedForRow()) return goOn;  // and keeps its turn
        if (!runOrWarn("call WU_ZapiszPozycjeDoPrzeniesieniaRezerwacji({}, {}, {}, {})", PZAV.ID_POZYCJI_ZAMOWIENIA, position, quantity,
                       GLO::ID_UZYTKOWNIKA))
            return notifyLevel;
        sum();
        return goOn;
    }

    void move()
    {
        if (total <= 0) return MSG_OSTRZEZENIE("Proszę określić ilość do przeniesienia rezerwacji!");
        const decimal asked = total, heldBefore = heldByChosen;
        const bool done = EXECSQLWIN(
            sqlText("call WU_PrzeniesRezerwacjewgKierunku(#1#, {}, {})", GLO::ID_UZYTKOWNIKA, ontoChosen),
            std::string("Przenoszenie rezerwacji ") + (ontoChosen ? "na wybraną pozycję zamówienia " : "z wybranej pozycji zamówienia ")
                + number + " ...",
            "Zamówienie nr #2#",
            sqlText("select z.ID, o.NUMER from ZAZNACZONE z cross join POZYCJA_ZAMOWIENIA p on p.ID_POZYCJI_ZAMOWIENIA=z.ID"
                    " cross join ZAMOWIENIE o on o.ID_ZAMOWIENIA=p.ID_ZAMOWIENIA where z.ILOSC>0 and z.UZYCIE={} and z.ID_SESJI={}"
                    " order by z.ID_AUTO",
                    MarkKind::reservationQuantities, GLO::ID_UZYTKOWNIKA),
            "przenoszenie rezerwacji");
        Listed.refresh();
        readChosen();
        sum();
        if (const decimal moved = toPlaces(std::fabs(heldByChosen - heldBefore), 6); done && moved < asked)
            MSG_INFORMACJA("Przeniesiono " + quantityText(moved) + " z " + quantityText(asked)
                           + ".|Pozycja nie może oddać więcej, niż ma zarezerwowane, ani przyjąć więcej, niż jej brakuje.");
        select(Rows);
    }

    const ref position;
    const std::string number = CLIP(ZAM.NUMER), name = CLIP(Text<30>(CLIP(ART.NAZWA)));
    Unit unit = unitOf(ART.ID_ARTYKULU, "");
    struct {
        std::string ordered, realized, wanted, held;
    } chosen;
    decimal heldByChosen = 0, total = 0;
    std::string totalShown;
    byte ontoChosen = 0;
    Decimal<6> wanted, toMove;       // of a row
    std::optional<decimal> offered;  // to the editor, in place of the row's quantity

    OrderedPositions Listed{*this,
                            {.side = OrderCriteria::fromCustomers,
                             .marks = MarkKind::reservationRows,
                             .layoutKey = "PrzenoszenieRezerwacji",
                             .seesNames = may("OKontr") && may("OKontrO"),
                             .reservations = {{"Do rezerwacji", wanted, quantityPicture, 11},
                                              {"Zarezerwow.", PZAV.ZAREZERWOWANO, quantityPicture, 11},
                                              {"Do przeniesienia", toMove, quantityPicture, 14}},
                             .row = &ReservationTransfer::fillRow}};
    Browse& Rows = Listed.Rows;
    Label Ordered{*this, "Zamówiono", chosen.ordered};
    Label Realized{*this, "Zrealizowano", chosen.realized};
    Label Wanted{*this, "Do rezerwacji", chosen.wanted, {.bold = true}};
    Label Held{*this, "Zarezerwowano", chosen.held, {.bold = true}};
    Label UnitName{*this, "J.miary", unit.abbreviation};
    Radio From{*this, "przenieś rezerwacje &Z artykułu " + name + " z " + number, ontoChosen, 0};
    Radio Onto{*this, "przenieś rezerwacje &NA artykuł " + name + " na " + number, ontoChosen, 1};
    Label Total{*this, "RAZEM do przeniesienia", totalShown, {.bold = true}};
    Button Change{*this, "Zmień ilość do przeniesienia", [this] { edit(); }, {.icon = "popraw2", .key = Key::F2}};
    Button Move{*this, "Przenieś rezerwacje", &ReservationTransfer::move, {.icon = "zapisz", .key = Key::F10}};
    Button Close{*this, {"Zamknij", command::close.icon, command::close.key}, &ReservationTransfer::closes};
};

}

void PrzenoszenieRezerwacji(ref position, ref article)
{
    GLOBALREQUEST = GLOBALRESPONSE = 0;
    const KeptBuffers kept{ART};
    if (!ART.read(article) && !startsWith(ART.RODZAJ, "U")) ReservationTransfer(position).Run();
}
