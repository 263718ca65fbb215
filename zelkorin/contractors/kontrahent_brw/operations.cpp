// The operations that the list carries out itself.
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include "zelkorin/contractors/kontrahent_brw/commands.hpp"
#include <utility>

namespace contractor_list {
namespace {

using WithoutMarks = ListOperations::WithoutMarks;
constexpr WithoutMarks groupOfNone{"Aby wykonać operację grupową należy zaznaczyć przynajmniej jednego kontrahenta!", true};
constexpr WithoutMarks markOne{"Aby wykonać operację należy zaznaczyć przynajmniej jednego kontrahenta!"};

void showAdditionalFields(ref contractor) { editFieldsOfRow(contractorRegister, contractor, viewRecord); }

// Whoever has marked others expects something to happen.
bool takesOperations(Browse& list, ActsOn rows)
{
    list.UpdateViewRecord();
    if (!list.id() || KON.NAZWA != retailContractor) return bool(list.id());
    return rows != ActsOn::highlighted
           && refused("Operacji nie wykonuje się, gdy podświetlony jest kontrahent Sprzedaż detaliczna.|Proszę przejść na innego.");
}

void changeAdditionalFields()
{
    if (!mayEditContractors()) return;
    Texts10 values, flags;
    KLASYFIKATORY_OKNO(contractorRegister, "", 0, values, FieldsMode::groupChange, &flags);
    if (GLOBALRESPONSE == completed
        && KLASYFIKATORY_ZAPISZ(contractorRegister, markedAndFree("ID_KONTRAHENTA", markKind), 0, values, &flags))
        tellSkipped("KONTRAHENT", "ID_KONTRAHENTA", markKind);
}

void creditLimit(Browse& list)
{
    list.UpdateViewRecord();
    LIMITKUPIECKI(1, KON.ID_KONTRAHENTA, KON.ID_PLATNIKA);
}

// Marks are printed, mailed to and deleted unseen, so none goes to a contractor that the list would not show.
void markNamedList(Marks& marks)
{
    LISTY_OBIEKTOW("120", "4");
    if (GLOBALRESPONSE != completed) return;
    Conditions listed;
    listed.equals("A.ID_FIRMY", GLO::ID_FIRMY)
        .add("A.ID_KONTRAHENTA in (select ID_ELEMENTU from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={})",
             std::exchange(MLO.ID_LISTY, 0))
        .add(contractorAccess());
    ZAZNACZALLSQL(markKind, "select A.ID_KONTRAHENTA from KONTRAHENT A where " + listed.sql(), "A.ID_KONTRAHENTA");
    marks.refresh();
    if (marks.count() > 0) marks.showOnly(true);
}

}

void offerOperations(ListOperations& operations, Browse& list, Marks& marks)
{
    operations.rowTakesAny = [&](ActsOn rows) { return takesOperations(list, rows); };
    operations.offer({
        {"1111_000_GRUPZMKONTR", "Grupowa zmiana danych handlowych", needs("EKontr", [] { GrupowaZmianaKontr(markKind); })},
        {"0011_002_HASLO_INTER", "Hasło do sklepu internetowego",
         actingOn(ActsOn::highlighted, needs("EKontr", [&] { HASLO_INTER_0001_002_BRW(list.id()); }))},
        {"0001_002_HASLO_INTER", "", actingOn(ActsOn::highlighted, needs("EKontr", [&] { HASLO_INTER_0001_002_BRW(list.id()); }))},
        {"1111_000_LIMIT", "Limit kupiecki", actingOn(ActsOn::highlighted, everybody([&] { creditLimit(list); }))},
        {"1111_000_REJPRGLOJAL", "Rejestr programu lojalnościowego",
         actingOn(ActsOn::highlighted, needs("ProgLojal", [&] { showLoyaltyRegister(list.id()); }))},
        {"0011_000_POLADOD", "Pola dodatkowe", actingOn(ActsOn::highlighted, needs("OKontr", [&] { showAdditionalFields(list.id()); }))},
        {"0011_000_POLADODGRUP", "Grupowa zmiana pól dodatkowych",
         needs("EKontr", "Brak uprawnień na edytowanie kontrahentów!", &changeAdditionalFields), groupOfNone},
        {"1111_000_EMAILKONTR", "E-mail do zaznaczonych", everybody([] { EMAIL(markKind); }), groupOfNone},
        {"1111_000_SMSKONTR", "SMS do zaznaczonych", everybody([] { SMS_WYSYLKA_BRW(contractorListKey, markKind); }), groupOfNone},
        {"1111_000_OCENAKONTR", "Ocena wiarygodności", actingOn(ActsOn::highlighted, everybody([&] { COFACETEASER(list.id()); }))},
        {"1111_000_LISTKON", "Zaznaczenie według listy kontrahentów", actingOn(ActsOn::nothing, everybody([&] { markNamedList(marks); }))},
        {"0111_000_DRUKETYADR", "Drukowanie etykiet adresowych", everybody([] { LPRNFROMKART(1); }), markOne, false},
    });
}

}
