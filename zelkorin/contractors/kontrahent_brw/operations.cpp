// The operations that the list carries out itself.
#include "platform/services/vestran/additionalfields.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/services/vestran/conditions.hpp"
#include "platform/services/vestran/filters.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/siblings/folmera/labels.hpp"
#include "platform/siblings/halveto/printouts.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/kontrahent_brw/window.hpp"

namespace contractor_list {
namespace {

using WithoutMarks = ListOperations::WithoutMarks;
constexpr WithoutMarks groupOfNone{"Aby wykonać operację grupową należy zaznaczyć przynajmniej jednego kontrahenta!", true};
constexpr WithoutMarks markOne{"Aby wykonać operację należy zaznaczyć przynajmniej jednego kontrahenta!"};
constexpr text keyColumn = "id_kontrahenta";

void showAdditionalFields(ref contractor)
{
    Texts10 values;
    KLASYFIKATORY_INITUSE(contractorRegister, keyColumn, contractor, values, FieldsMode::view);
    KLASYFIKATORY_OKNO(contractorRegister, keyColumn, contractor, values, FieldsMode::view);
}

}

void Contractors::offerOperations()
{
    Operations.Choose.hidden = fromSlot;
    Operations.applies = &Contractors::takesOperations;
    Operations.finished = &Contractors::reread;
    Operations.offer({
        {"1111_000_GRUPZMKONTR", "Grupowa zmiana danych handlowych", [] { GrupowaZmianaKontr(markKind); }},
        {"0011_002_HASLO_INTER", "Hasło do sklepu internetowego", [this] { HASLO_INTER_0001_002_BRW(Rows.id()); }},
        {"1111_000_LIMIT", "Limit kupiecki", &Contractors::creditLimit},
        {"1111_000_REJPRGLOJAL", "Rejestr programu lojalnościowego", &Contractors::loyaltyRegister},
        {"0011_000_POLADOD", "Pola dodatkowe", [this] { showAdditionalFields(Rows.id()); }},
        {"0011_000_POLADODGRUP", "Grupowa zmiana pól dodatkowych", &Contractors::changeAdditionalFields, groupOfNone},
        {"1111_000_EMAILKONTR", "E-mail do zaznaczonych", [] { EMAIL(markKind); }, groupOfNone},
        {"1111_000_SMSKONTR", "SMS do zaznaczonych", [] { SMS_WYSYLKA_BRW(contractorListKey, markKind); }, groupOfNone},
        {"1111_000_OCENAKONTR", "Ocena wiarygodności", [this] { COFACETEASER(Rows.id()); }},
        {"1111_000_LISTKON", "Zaznaczenie według listy kontrahentów", &Contractors::markNamedList},
        {"0111_000_DRUKETYADR", "Drukowanie etykiet adresowych", [] { LPRNFROMKART(1); }, markOne, false},
    });
}

byte Contractors::takesOperations()
{
    Rows.UpdateViewRecord();
    return Rows.id() && KON.NAZWA != "Sprzedaż detaliczna" ? goOn : notifyLevel;
}

void Contractors::changeAdditionalFields()
{
    if (!mayEdit()) return;
    Texts10 values, flags;
    KLASYFIKATORY_OKNO(contractorRegister, "", 0, values, FieldsMode::groupChange, &flags);
    if (GLOBALRESPONSE == completed)
        KLASYFIKATORY_ZAPISZ(contractorRegister, "id_kontrahenta in (" + markedSelect(markKind) + ")", 0, values, &flags);
}

void Contractors::creditLimit()
{
    Rows.UpdateViewRecord();
    LIMITKUPIECKI(1, KON.ID_KONTRAHENTA, KON.ID_PLATNIKA);
}

void Contractors::loyaltyRegister()
{
    if (POBIERZUPRAWNIENIE("ProgLojal")) PRGLOJAL_BRW(Rows.id());
    else MSG_OSTRZEZENIE("Brak uprawnień na dostęp do rejestru programu lojalnościowego!");
}

// Marks are printed, mailed to and deleted unseen, so none goes to a contractor that the list would not show.
void Contractors::markNamedList()
{
    LISTY_OBIEKTOW("120", "4");
    if (GLOBALRESPONSE != completed) return;
    Conditions listed;
    listed.equals("A.ID_FIRMY", GLO::ID_FIRMY)
        .add("A.ID_KONTRAHENTA in (select ID_ELEMENTU from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={})",
             std::exchange(MLO.ID_LISTY, 0))
        .add(contractorAccess());
    ZAZNACZALLSQL(markKind, "select A.ID_KONTRAHENTA from KONTRAHENT A where " + listed.sql(), "A.ID_KONTRAHENTA");
    Marked.refresh();
    if (Marked.count() > 0) Marked.showOnly(true);
}

}
