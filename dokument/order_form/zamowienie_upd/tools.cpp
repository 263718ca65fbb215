#include "dokument/order_form/zamowienie_upd/tools.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/form.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/command.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/tables/pozycja_zamowienia_v.hpp"

namespace order_form {
namespace {
constexpr text listKey = "POZ_ZAM";

}

PositionTools::PositionTools(WINDOWMANAGER& window, Edit& edit, Positions& list, Handler showContacts)
    : Component(window), edit(edit), list(list), showContacts(std::move(showContacts)),
      Operations(window, list.Rows, list.Marked, listKey, "XGZO")
{
    list.Marked.Only.key = 0;  // Shift+F5 imports here
}

void PositionTools::offerOperations()
{
    constexpr byte plannedIssues = 11, plannedDeliveries = 12;
    constexpr ListOperations::WithoutMarks needsMarks{"Proszę zaznaczyć pozycje!"};
    const auto planned = [this](byte which) {
        return [this, which] {
            const KeptBuffers kept{ZAM};
            PokazHistorieZamowienArtykulu(list.highlightedArticle(), which);
        };
    };
    Operations.parent = ZAM.ID_ZAMOWIENIA;
    Operations.applies = [this] {
        if (owner.acceptTyped()) return notifyLevel;
        edit.ZapiszZmianyNaglowka();
        return goOn;
    };
    Operations.finished = {&edit, &Edit::positionsChanged};
    Operations.offer(
        {{"1111_000_ZARZREZPOZ", "Zarządzanie rezerwacjami pozycji",
          actingOn(ActsOn::highlighted,
                   needs("RezTowZam", "Brak uprawnień na rezerwację towaru!", {this, &PositionTools::manageReservations}))},
         {"1111_000_SCHOWCPZAM", "Kopiuj pozycje do schowka", everybody([this] { useClipboard("C"); }), needsMarks},
         {"1111_000_SCHOWXPZAM", "Wytnij pozycje do schowka", everybody([this] { useClipboard("X"); }), needsMarks},
         {"1111_000_SCHOWVPZAM", "Wklej pozycje ze schowka", actingOn(ActsOn::nothing, everybody([this] { useClipboard("V"); }))},
         {"0111_000_PZPLANODB1", "Planowane odbiory artykułu", actingOn(ActsOn::highlighted, everybody(planned(plannedIssues)))},
         {"0111_000_PZPLANDOST2", "Planowane dostawy artykułu", actingOn(ActsOn::highlighted, everybody(planned(plannedDeliveries)))}});
    Operations.Choose.disabled = !edit.writable;
}

std::vector<PositionTools::Command> PositionTools::describing()
{
    using namespace Key;
    return {
        {"Kontakty kontrahenta <Ctrl+Alt+K>", 0, "kf_kontrahenta", Needs::contractor, showContacts},
        {"Kody egzemplarzowe <Ctrl+E>", Ctrl + 'E', "kod_egzemplarzowy", Needs::row, {this, &PositionTools::editCodes}},
    };
}

std::vector<PositionTools::Command> PositionTools::ofFields()
{
    using namespace Key;
    return {
        {"Pola dodatkowe pozycji <Ctrl+Shift+P>", Ctrl + Shift + 'P', "pola_dodat", Needs::row, {this, &PositionTools::editFields}},
        {"Grupowa zmiana pól dodatkowych <Ctrl+Shift+G>",
         Ctrl + Shift + 'G',
         "pola_dodat_zmiana",
         Needs::changing,
         {this, &PositionTools::editMarkedFields}},
    };
}

std::vector<PositionTools::Command> PositionTools::exchanging()
{
    using namespace Key;
    return {
        {"Import pozycji <Shift+F5>", Shift + F5, "import", Needs::adding, {this, &PositionTools::importPositions}},
        {"Eksport pozycji <Shift+F6>", Shift + F6, "eksport", Needs::row, {this, &PositionTools::exportPositions}},
    };
}

std::vector<PositionTools::Command> PositionTools::looking()
{
    using namespace Key;
    return {
        {"Przewidywana marża i narzut dla pozycji", 0, "marza", Needs::row, {this, &PositionTools::showMargin}},
        {"Lista powiązanych realizacji", 0, "powiazane_pozycje", Needs::row,
         [this] { POWIAZANEPOZYCJE(fromCustomer() ? "REALIZ_ZO" : "REALIZ_ZD", position()); }},
        {"Lista pozycji rezerwacji", 0, "powiazane_pozycje", Needs::reservations, [this] { POWIAZANEPOZYCJE("REZ", position()); }},
        {"Podgląd pozycji asortymentowej <Shift+F2>", Shift + F2, "podgl_pozycji_asort", Needs::row,
         [this] { showArticleCard(list.highlightedArticle()); }},
        {"Historia przychodów i rozchodów pozycji <Ctrl+H>", 0, "przychrozch", Needs::row, [this] { showHistory("RapObrStanMag"); }},
        {"Stany w magazynach <Ctrl+M>", Ctrl + 'M', "magazyn", Needs::row, {this, &PositionTools::showStock}},
    };
}

std::vector<PositionTools::Command> PositionTools::summing()
{
    using namespace Key;
    return {
        {"Grupowa zmiana ceny <Ctrl+Z>", Ctrl + 'Z', "cen_grup", Needs::changing, {this, &PositionTools::changePrices}},
        {"Specyfikacja ilościowa <Ctrl+S>", Ctrl + 'S', "specilosc", Needs::row,
         [] { SpecyfikacjaJednostek(Specified::order, orderId()); }},
        {"Specyfikacja marży zamówienia <Ctrl+Shift+M>", Ctrl + Shift + 'M', "marza", Needs::row,
         [this] { PrognozaMarzyZamowienia(orderId(), position(), list.Rows.condition()); }},
        {"Rozrachunki płatnika <Ctrl+Shift+R>", 0, "rozlicz2", Needs::contractor, [this] { openSettlementsOf(edit.payer); }},
    };
}

void PositionTools::addItems(const std::vector<Command>& commands)
{
    for (const Command& command : commands) {
        const Handler run = [this, command] {
            if (!possible(command.needs) || owner.acceptTyped()) return;
            {
                const KeptBuffers kept{ZAM};
                command.run(owner);
            }
            if (command.needs == Needs::changing || command.needs == Needs::adding) edit.PrzeliczSumyZamowienia();
        };
        list.Rows.Popup.add(command.caption, run, command.icon).name = command.caption;
        if (command.key) list.Rows.onKey(command.key, run);
        items.emplace_back(command.caption, command.needs);
    }
}

void PositionTools::buildMenu()
{
    auto& menu = list.Rows.Popup;
    Tables.hidden = SPRAWDZTABELEDODATKOWE(positionTable) <= 0;
    for (Button* button : {&list.Add, &list.Change, &list.Delete}) menu.add(*button);
    menu.separator();
    menu.add(Describe);
    addItems(describing());
    for (Button* button : {&list.Barcode, &list.Collector}) menu.add(*button);
    addItems(ofFields());
    menu.separator();
    list.Filter.addItems(menu);
    menu.separator();
    for (const auto& commands : {exchanging(), looking(), summing()}) {
        addItems(commands);
        menu.separator();
    }
    list.Rows.onKey(Key::Ctrl + 'H', [this] { showHistory("ArtykHist"); });
    list.Marked.addTo(menu);
    Operations.addTo(menu);
    menu.separator();
    menu.add(
        "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(list.Rows); }, "export");
    menu.add(
        "Konfiguracja kolumn", [this] { KONFIGURACJA_KOLUMN(list.Rows); }, "_konfkol");
}

bool PositionTools::possible(Needs needs) const
{
    switch (needs) {
    case Needs::row: return !list.Rows.empty();
    case Needs::contractor: return ZAM.ID_KONTRAHENTA > 0;
    case Needs::reservations: return !list.Rows.empty() && fromCustomer();
    case Needs::changing: return !list.Rows.empty() && edit.mayChangePositions();
    case Needs::adding: return edit.mayAddPositions();
    }
    return false;
}

void PositionTools::prepare()
{
    Describe.disabled = Tables.disabled = !possible(Needs::row);
    for (const auto& [name, needs] : items) list.Rows.Popup.enable(name, possible(needs));
}

void PositionTools::describe()
{
    if (!edit.viewing() && !edit.writable) return MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na edycję zamówienia!", "EZam"));
    if (POZZ.read(position())) return;
    pozycja_zamowienia_opis_upd(edit.request(), list.Marked.ownList());
    if (GLOBALRESPONSE == completed) edit.positionsChanged();
    owner.select(list.Rows);
}

void PositionTools::editCodes()
{
    edit.watching(sqlText("select * from KOD_EGZEMPLARZA where ID_POZYCJI_ZAMOWIENIA={}", position()),
                  [this] { KODY_EGZEMPLARZOWE_BRW(position(), CodesOf::orderPosition, edit.allowedRequest()); });
}

void PositionTools::editFields()
{
    if (POLA_DODATKOWE_POZ_MAG(position(), edit.writable ? changeRecord : viewRecord, positionTable, positionKey)) edit.positionsChanged();
}

void PositionTools::editMarkedFields()
{
    if (!list.Marked.any()) return MSG_OSTRZEZENIE("Proszę zaznaczyć przynajmniej jedną pozycję dokumentu!");
    if (editFieldsOfMarked(positionTable, positionKey, list.Marked)) edit.positionsChanged();
}

void PositionTools::openTables() { openTablesOfPosition(positionTable, list.Rows, POZZV, edit.allowedRequest()); }

void PositionTools::importPositions()
{
    if (!list.mayAdd()) return;
    edit.ZapiszZmianyNaglowka();
    const auto newest = [] {
        return one<ref>("select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId());
    };
    const ref before = newest();
    IMPORT_EKSPORT_POZYCJE(DocumentFamily::order, orderId(), Exchange::importPositions);
    if (newest() == before) return;
    edit.positionsChanged();
    edit.creditAllows();
}

void PositionTools::exportPositions()
{
    edit.ZapiszZmianyNaglowka();
    IMPORT_EKSPORT_POZYCJE(DocumentFamily::order, orderId(), Exchange::exportPositions);
}

void PositionTools::showHistory(text right)
{
    const KeptBuffers kept{ZAM};
    if (mayOrWarned(right, "Brak uprawnień na oglądanie historii artykułu!", ZAM.ID_MAGAZYNU) && !ART.read(list.highlightedArticle()))
        HISTORIA_ARTYKULU_BRW(0);
}

void PositionTools::showStock()
{
    if (!ART.read(list.highlightedArticle())) STANYWMAGAZYNACH();
}

void PositionTools::showMargin()
{
    if (!POZZ.read(position()) && !POZZV.read(position())) PokazPrognozeMarzyPozycji(forecastOf(POZZV.WARTOSC_NETTO, POZZV.WARTOSC_BRUTTO));
}

void PositionTools::changePrices()
{
    if (!list.Marked.any()) return MSG_OSTRZEZENIE("Brak zaznaczonych pozycji zamówienia!");
    if (!list.rightCovers(list.Marked.ownList())) return;
    edit.ZapiszZmianyNaglowka();
    GRUPOWAZMIANACENY(list.Marked.kind, orderId(), tradeLetter(), ZAM.OBLICZANIE_WG_CEN);
    if (GLOBALRESPONSE == completed) edit.positionsChanged();
}

void PositionTools::manageReservations()
{
    if (POZZ.read(position())) return MSG_OSTRZEZENIE("Operacja działa tylko dla wybranej pozycji zamówienia!");
    if (!fromCustomer()) return MSG_OSTRZEZENIE("Operacja działa tylko dla zamówień od odbiorców!");
    if (POZZ.DO_REZERWACJI == 0)
        return MSG_OSTRZEZENIE(
            "Zarządzanie rezerwacjami jest możliwe tylko dla pozycji, której ilość Do rezerwacji jest większa niż zero!");
    const KeptBuffers kept{ZAM};
    PrzenoszenieRezerwacji(POZZ.ID_POZYCJI_ZAMOWIENIA, POZZ.ID_ARTYKULU);
}

void PositionTools::useClipboard(text mode)
{
    if (orderId() == 0) return MSG_OSTRZEZENIE("Proszę wypełnić dane nagłówkowe zamówienia!");
    if (mode == "V" && !list.mayAdd()) return;
    if (mode == "X" && !list.rightCovers(list.Marked.ownList())) return;
    const KeptBuffers kept{ZAM};
    SCHOWEKPOZYCJI(mode, orderId(), "ZAM");
    if (mode != "V") list.Marked.clear();
}

}
