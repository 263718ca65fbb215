#include "dokument/order_list/zamowienie_brw/commands.hpp"
#include "dokument/order_list/dialogs.hpp"
#include "dokument/order_list/markedorders.hpp"
#include "dokument/order_list/zamowienie_brw/realizing.hpp"
#include "dokument/orders.hpp"
#include "dokument/payments.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/partner.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/common/production.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/values/nouns.hpp"
#include "zelkorin/contractors.hpp"

namespace order_list {

struct Commands::Ending {
    text letter, question, onlySuch, reopening;
};

namespace {

using document_list::DocumentRegister;
using BuiltIn = ListOperations::BuiltIn;
using WithoutMarks = ListOperations::WithoutMarks;

constexpr WithoutMarks noneMarked{"Nie zaznaczono żadnych zamówień!"};
constexpr bool withoutSlotAfter = false;
const std::string inBuffer = sqlText("A.TRYBREJESTRACJI={}", Zamowienie::buffer);
constexpr text notOfBuffer = "Proszę zaznaczyć tylko zamówienia, które nie znajdują się w buforze!";

std::string markedOrdersInWords(int32 count)
{
    return counted(count, {"zaznaczone zamówienie", "zaznaczone zamówienia", "zaznaczonych zamówień"});
}

}

Commands::Commands(Window& window, Browse& list, Marks& marks, DocumentRegister& shared)
    : Component(window), list(list), marks(marks), shared(shared)
{}

std::vector<BuiltIn> Commands::operations(Handler changeAtPresentPrices)
{
    constexpr ref ofMarked = -1;
    const auto toClipboard = [this, ofMarked] {
        if (marks.count() > 0 || !list.empty()) SCHOWEKPOZYCJI("C", marks.count() > 0 ? ofMarked : list.id(), "ZAM", true);
    };
    const std::vector<BuiltIn> others{
        {"1111_000_CENAKTZAM",
         "Zmiana cen na aktualne z cennika",
         actingOn(ActsOn::highlighted,
                  needs("EZamCen", "Brak uprawnień na zmianę cen na zamówieniach w tym magazynie!", std::move(changeAtPresentPrices))),
         {},
         withoutSlotAfter},
        {"0111_000_KOPZAMMAG", "Kopiowanie do innego magazynu", shared.on(Action::add, {this, &Commands::copyToWarehouse})},
        {"1111_000_SCHOWCZAM", "Kopiowanie pozycji do schowka", shared.on(Action::see, toClipboard)},
        {"1111_000_SCHOWVZAM", "Schowek pozycji", actingOn(ActsOn::nothing, everybody([] { SCHOWEKPOZYCJI("V", 0, "ZAM"); }))},
        {"0011_000_GENMONTZAM", "Generowanie zleceń produkcyjnych", shared.on(Action::change, {this, &Commands::orderProduction})},
        {"0011_000_POLADOD", "Pola dodatkowe", shared.onHighlighted(Action::see, {this, &Commands::viewAdditionalFields})},
        {"0011_000_POLADODGRUP",
         "Grupowa zmiana pól dodatkowych",
         shared.on(Action::change, {&shared, &DocumentRegister::changeFieldsOfMarked}),
         {"Aby wykonanać operację grupową należy zaznaczyć przynajmniej jeden dokument!", true}},
    };
    std::vector<BuiltIn> all;
    for (const auto& some : {realizations(), ofStates(), others, exchanges()}) all.insert(all.end(), some.begin(), some.end());
    return all;
}

std::vector<BuiltIn> Commands::realizations()
{
    const auto into = [this](Into target, Type type) {
        const bool warehouse = target == Into::warehouseDocument;
        return actingOn(ActsOn::highlighted, needs(warehouse ? "DokMagRealZam" : "DokHandlRealZam",
                                                   warehouse ? "Brak uprawnień na realizację zamówień na dokumenty magazynowe!"
                                                             : "Brak uprawnień na realizację zamówień na dokumenty handlowe!",
                                                   [=, this] {
                                                       if (shared.readHighlighted()) realize(ZAMV, target, type);
                                                   }));
    };
    return {{"1111_000_DMZAM_R", "Realizacja na dokument magazynowy", into(Into::warehouseDocument, Type::usual)},
            {"1111_000_DMWZAM_R", "Realizacja na dokument magazynowy wybranego typu", into(Into::warehouseDocument, Type::asked)},
            {"1111_000_DHZAM_R", "Realizacja na dokument handlowy", into(Into::commercialDocument, Type::usual)},
            {"1111_000_DHWZAM_R", "Realizacja na dokument handlowy wybranego typu", into(Into::commercialDocument, Type::asked)}};
}

std::vector<BuiltIn> Commands::ofStates()
{
    static constexpr Ending cancelling{"A",
                                       "Uwaga! Anulowanie zamówień spowoduje, że nie będzie możliwa ich realizacja a rezerwacje zostaną "
                                       "wycofane!|Czy oznaczyć zaznaczone zamówienia jako anulowane (status A)?",
                                       "Proszę zaznaczyć tylko zamówienia anulowane!",
                                       "Czy wycofać status anulowania zaznaczonych zamówień?"};
    static constexpr Ending closing{"Y",
                                    "Uwaga! Zamknięcie zamówień spowoduje, że nie będzie możliwa ich realizacja a rezerwacje zostaną "
                                    "wycofane!|Czy oznaczyć zaznaczone zamówienia jako zamknięte (status Y)?",
                                    "Proszę zaznaczyć tylko zamówienia zamknięte!", "Czy wycofać status zamknięcia zaznaczonych zamówień?"};
    const auto onMarked = [this](text right, const std::string& refusal, Handler run) {
        Command command = needs(right, refusal, std::move(run));
        command.asked = [this, own = command.asked] { return own() && mayHandleMarked(); };
        return command;
    };
    const auto reserving = [=](Handler run) { return onMarked("RezTowZam", "Brak uprawnień na rezerwację towaru!", std::move(run)); };
    const auto ofState = [=](Handler run) {
        return onMarked("UstStatusZam", "Brak uprawnień na zmianę statusu zamówień!", std::move(run));
    };
    return {{"0111_000_ZARREZZAZ", "Rezerwowanie asortymentu", reserving({this, &Commands::reserve}), noneMarked},
            {"0111_000_ODREZZAZ", "Wycofanie rezerwacji", reserving({this, &Commands::withdrawReservations}), noneMarked},
            {"1111_000_ZMSTATZAM", "Zmiana statusu", ofState({this, &Commands::changeStatus})},
            {"1111_000_ZAMKZAM", "Zamknięcie zamówień", ofState([this] { end(closing); })},
            {"1111_000_WZAMKZAM", "Wycofanie zamknięcia", ofState([this] { reopen(closing); })},
            {"1111_000_ANULZAM", "Anulowanie zamówień", ofState([this] { end(cancelling); })},
            {"1111_000_WANULZAM", "Wycofanie anulowania", ofState([this] { reopen(cancelling); })},
            shared.flagging("1111_000_BLOKDOK", "Zablokowanie zamówienia"),
            shared.flagging("1111_000_ODBLOKDOK", "Odblokowanie zamówienia")};
}

std::vector<BuiltIn> Commands::exchanges()
{
    const auto exporting = [](Handler run) { return needs("ImportEksport", "Brak uprawnień na wykonanie eksportu!", std::move(run)); };
    const auto importing = [](Handler run) { return needs("ImportEksport", "Brak uprawnień na wykonanie importu!", std::move(run)); };
    const auto exportPositions = [this] {
        if (mayExport()) IMPORT_EKSPORT_POZYCJE(DocumentFamily::order, 0, Exchange::exportDocuments);
    };
    const auto importPositions = [] { IMPORT_EKSPORT_POZYCJE(DocumentFamily::order, 0, Exchange::importDocuments); };
    const auto exportXml = [this] {
        if (mayExport()) XMLEXPORT(XmlDocuments::orders);
    };
    return {{"0111_000_DRUKETY", "Drukowanie etykiet", shared.on(Action::see, [] { LPRNFROMORDER(false); }), noneMarked, withoutSlotAfter},
            {"0111_000_DRUKETYADR", "Drukowanie etykiet adresowych", shared.on(Action::see, [] { LPRNFROMORDER(true); }), noneMarked,
             withoutSlotAfter},
            {"0011_000_UPDCOLL", "Wysłanie do kolektora danych", shared.on(Action::see, [] { DCOLLFROMORDER(); }), noneMarked,
             withoutSlotAfter},
            {"1111_000_SMSZAM",
             "Wysyłka SMS",
             shared.on(Action::see, [] { SMS_WYSYLKA_BRW("ZAM_BRW", MarkKind::orders); }),
             {"Aby wykonać operację grupową należy zaznaczyć przynajmniej jeden dokument!", true}},
            {"0111_000_EKS_ZAM",
             "Eksport zamówień",
             exporting(exportPositions),
             {"Aby wykonanać eksport należy zaznaczyć przynajmniej jeden dokument!", true}},
            {"0111_000_IMP_ZAM", "Import zamówień", actingOn(ActsOn::nothing, importing(importPositions))},
            {"0011_000_XMLEKS_ZAM",
             "Eksport dokumentów do pliku XML",
             exporting(exportXml),
             {"Proszę zaznaczyć przynajmniej jeden dokument!", true}},
            {"0011_000_XMLIMP_ZAM", "Import dokumentów z pliku XML",
             actingOn(ActsOn::nothing, importing([] { XMLIMPORT(XmlDocuments::orders); }))},
            {"0001_001_VOKORDER", "Wysłanie zamówień do partnera", exporting(&ORDERCE)},
            {"0001_001_VOKFBACK", "Wczytanie potwierdzeń partnera", actingOn(ActsOn::nothing, needs("EZam", &FEEDBACKCE))}};
}

bool Commands::noneMarkedWhere(text condition, text refusal)
{
    const auto found = tryOne<bool>("select 1 from ZAMOWIENIE A where " + marks.condition() + " and " + std::string(condition));
    if (found != false) MSG_OSTRZEZENIE(found ? std::string(refusal) : FILEERRORMSG());
    return found == false;
}

bool Commands::mayHandleMarked() { return marks.count() == 0 || shared.may(Action::handle); }

bool Commands::mayExport()
{
    return noneMarkedWhere(inBuffer, "Nie można eksportować zamówień znajdujących się w buforze! Proszę odznaczyć zamówienia z bufora!");
}

// --- Reservations. The most urgent order is served first, and lets go last.

void Commands::reserve()
{
    if (!confirmed("Zarezerwowanie wiąże się ze zmianą trybu rezerwacji na automatyczny i ustawieniem maksymalnej ilości do rezerwacji na "
                   "pozycjach zamówień.|Czy wykonać rezerwację dla wszystkich zaznaczonych zamówień?"))
        return;
    forMarkedOrders(
        "Rezerwowanie asortymentu dla zaznaczonych zamówień ...",
        [](ref order) { return sqlText("call WU_ZarezerwujDlaZazZamowien({},{},{})", order, GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY); },
        "DATA_REALIZACJI, PRIORYTET_ZAMOWIENIA, ID_ZAMOWIENIA");
}

void Commands::withdrawReservations()
{
    if (!confirmed("Wycofanie rezerwacji wiąże się ze zmianą trybu rezerwacji na ręczny i wyzerowaniem ilości do rezerwacji na pozycjach "
                   "zamówień.|Czy wycofać rezerwacje ze wszystkich zaznaczonych zamówień?"))
        return;
    forMarkedOrders(
        "Wycofanie rezerwacji z zaznaczonych zamówień ...",
        [](ref order) { return sqlText("call WU_WycofajRezerwacjeDlaZaznZamowien({},{})", order, GLO::ID_UZYTKOWNIKA); },
        "DATA_REALIZACJI desc, PRIORYTET_ZAMOWIENIA desc, ID_ZAMOWIENIA");
}

// --- States

bool Commands::anyMarked()
{
    if (marks.count() == 0) MSG_OSTRZEZENIE(noneMarked.warning);
    return marks.count() > 0;
}

void Commands::changeStatus()
{
    if (!GLO::SKLEPINTERNETOWY)
        return MSG_INFORMACJA("Grupowa zmiana statusu wymaga włączenia obsługi sklepu internetowego w konfiguracji.");
    if (anyMarked() && noneMarkedWhere(inBuffer, notOfBuffer)) GrupowaZmianaStatusuZamowien();
}

void Commands::end(const Ending& ending)
{
    if (!anyMarked() || !noneMarkedWhere(inBuffer, notOfBuffer)
        || !confirmed(std::string(ending.question) + advancesThatStay(marks.condition())))
        return;
    if (!runOrWarn("call WU_UstawStanZamowien(0,{},0,{})", GLO::ID_UZYTKOWNIKA, ending.letter)) return;
    const std::string leftOut = subjectsOf("ZAMOWIENIE A", marks.condition() + sqlText(" and A.STATUS_ZAM<>{}", ending.letter),
                                           namesOf("ZAMOWIENIE") + " || HX_Func_KtoOtworzyl(SEMAFOR)");
    if (leftOut.empty()) return;
    unmarkAmong(marks.kind, sqlText("select ID_ZAMOWIENIA from ZAMOWIENIE where STATUS_ZAM={}", ending.letter));
    marks.refresh();
    MSG_OSTRZEZENIE("Pominięto zamówienia, które są właśnie zmieniane lub realizowane albo zostały już zamknięte lub anulowane:|"
                    + leftOut);
}

void Commands::reopen(const Ending& ending)
{
    if (anyMarked() && noneMarkedWhere(sqlText("A.STATUS_ZAM<>{}", ending.letter), ending.onlySuch) && confirmed(ending.reopening))
        runOrWarn("call WU_PrzywrocStanZamowien(0,{},{},{})", GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY, ending.letter);
}

void Commands::leaveBuffer()
{
    if (!mayOrWarned("BuforZamPrzen", "Brak uprawnień na przenoszenie zamówień z bufora do głównego rejestru!") || !mayHandleMarked())
        return;
    const auto waiting = rows<ref>("select ID_ZAMOWIENIA from ZAMOWIENIE A where " + inBuffer + " and " + marks.condition());
    if (waiting.empty()) return MSG_OSTRZEZENIE("Proszę zaznaczyć zamówienia do przeniesienia z bufora do głównego rejestru!");
    const bool single = waiting.size() == 1;
    if (!confirmed("Czy zatwierdzić " + std::string(single ? "zamówienie" : "zamówienia") + " i przenieść z bufora do głównego rejestru?"))
        return;

    Hooks slots(owner, "XGZL", marks.kind);
    const ref highlighted = list.id();
    if (!slots.runSlot("XGZLFB1", highlighted, 0, [&](SlotVariables& given) { given.give("$IleZaznZamowien", "int", waiting.size()); }))
        return;
    const bool moved = EXECSQLWIN(sqlText("call WU_PrzeniesZaznZamZbufora({},{},{},{},{})", GLO::ID_FIRMY, GLO::ID_MAGAZYNU,
                                          GLO::ID_UZYTKOWNIKA, single ? std::get<0>(waiting[0]) : ref(), +orders::buffer),
                                  "Przenoszenie zamówień z bufora do głównego rejestru ... ", "Proszę czekać ...");
    unmarkAmong(marks.kind, "select ID_ZAMOWIENIA from ZAMOWIENIE A where not " + inBuffer);
    slots.runSlot("XGZLFB2", highlighted, 0, [&](SlotVariables& given) { given.give("$ZBuforaOK", "tinyint", int(moved)); });
}

// --- Copies

void Commands::copyToWarehouse()
{
    const bool marked = marks.count() > 0;
    if (!marked && !shared.readHighlighted()) return;
    const ref highlighted = list.id();
    if (!confirmed(marked ? "Czy skopiować zaznaczone zamówienia?" : "Czy skopiować zamówienie nr " + CLIP(ZAMV.NUMER) + "?")) return;
    if (!KOPIOWANIEZAMOWIEN()) return;
    const auto copying = [KZGRS = keptOrderCopying()](ref order) {
        return call(WU_KopiujZamowieniaDoMagazynu{.company = GLO::ID_FIRMY,
                                                  .target = KZGRS.ID_MAGAZYNU_DOCELOWEGO,
                                                  .warehouse = GLO::ID_MAGAZYNU,
                                                  .user = GLO::ID_UZYTKOWNIKA,
                                                  .order = order,
                                                  .numbering = KZGRS.NUMERACJA_ZRODL_DOCELOWY,
                                                  .noteSource = KZGRS.DODAJ_DO_OPISU != 0,
                                                  .copyBarcode = KZGRS.KOPIUJ_KOD_KRESKOWY != 0,
                                                  .mayNotReserve = !may("RezTowZam")});
    };
    if (marked) forMarkedOrders("Kopiowanie zaznaczonych zamówień ... ", copying);
    else EXECSQLWIN(copying(highlighted), "Kopiowanie zamówienia ... ");
}

ref Commands::duplicate()
{
    const auto duplicating = [](ref order, bool single = false) {
        return sqlText("call WU_PowielZamowienia({},{},{},{},{},{})", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA, order, single,
                       !may("RezTowZam"));
    };
    if (marks.count() > 0) {
        if (confirmed("Czy powielić zaznaczone zamówienia?")) forMarkedOrders("Powielanie zaznaczonych zamówień ... ", duplicating);
        return 0;
    }
    const ref source = list.id();
    if (!shared.readHighlighted() || !confirmed("Czy powielić zamówienie nr " + CLIP(ZAMV.NUMER) + "?")) return 0;
    EXECSQLWIN(duplicating(source, true), "Powielanie zamówienia ... ");  // the copy may stand without positions that were refused
    const ref copy =
        one<ref>("select ID from ZAZNACZONE where UZYCIE={} and ID2={} and ID_SESJI={}", marks.kind, source, GLO::ID_UZYTKOWNIKA);
    if (copy) ODZNACZSQL(marks.kind, copy);
    return copy;
}

// --- The rest

bool Commands::deleteMarked()
{
    if (!marks.meant() || !mayAllOrWarned(Action::remove, DocumentFamily::order, marks.condition())) return false;
    const std::string question =
        "Czy na pewno chcesz usunąć " + markedOrdersInWords(marks.count()) + "?" + advancesThatStay(marks.condition());
    const std::string unseen = marks.count() > 1 ? "Nie wszystkie zaznaczone zamówienia mogą być aktualnie widoczne na liście! " : "";
    return confirmedFor(question, subjectsOf("ZAMOWIENIE A", marks.condition()))
           && confirmed("UWAGA! " + unseen + "Usunięcie zaznaczonych dokumentów jest nieodwracalne.|" + question)
           && EXECSQLWIN(
               sqlText("call WU_KasujGrupowoZamowienia({},{},{},{})", GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY, GLO::ID_MAGAZYNU, marks.kind),
               "Trwa usuwanie zamówień", "Proszę czekać ...");
}

void Commands::viewAdditionalFields()
{
    if (!list.empty()) editFieldsOfRow("Zamowienie", list.id(), viewRecord);
}

void Commands::orderProduction()
{
    if (marks.count() > 0) GENERUJZLECENIEZZAM(0, marks.kind);
    else if (!list.empty()) GENERUJZLECENIEZZAM(list.id(), 0);
}

}
