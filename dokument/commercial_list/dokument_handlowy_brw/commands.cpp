#include "dokument/commercial_list/dokument_handlowy_brw/commands.hpp"
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/commercial_list/dokument_handlowy_brw/details.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/printouts/accounting.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"

namespace commercial_list {
namespace {

using document_list::DocumentRegister;
using WithoutMarks = ListOperations::WithoutMarks;

constexpr WithoutMarks noneMarked{"Nie zaznaczono żadnych dokumentów handlowych!"};
constexpr WithoutMarks markOne{"Proszę zaznaczyć przynajmniej jeden dokument!", true};
constexpr WithoutMarks noGroup{"Aby wykonanać operację grupową należy zaznaczyć przynajmniej jeden dokument!", true};
constexpr bool withoutSlotAfter = false;

constexpr text noRightToType = "Brak uprawnień na dodawanie dokumentów wybranego typu!";

bool mayDuplicate()
{
    // In the present warehouse the copy would show him the purchase prices of the other one.
    if (DOKH.TYP_DOKUMENTU == "z" && may("ArtykCenOZ", GLO::ID_MAGAZYNU)
        && !mayOrWarned("ArtykCenOZ", "Brak uprawnień na oglądanie cen zakupu!", DOKH.ID_MAGAZYNU))
        return false;
    return mayOrWarned("DDokHandl", noRightToType, GLO::ID_MAGAZYNU, DOKH.ID_TYPU) && mayCopyGoods(DOKH.ID_DOKUMENTU_HANDLOWEGO);
}

// An open copy dated today; 0 = failed, and the user was told. Where goods are short the copy stands without them.
ref copyOf(ref document)
{
    if (auto copy = tryOne<ref>("call HX_PowielDokHandl({},{},{},{})", GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA, document, TODAY()))
        return *copy;
    const bool made = refusalKind() == refusals::done;
    MSG_OSTRZEZENIE(FILEERRORMSG());
    if (!made) return 0;
    return one<ref>(
        "select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where ID_FIRMY+0={} and SEMAFOR={} and FLAGA_STANU=EditState::added",
        GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA);
}

void printTransferOrder(ref document)
{
    if (!document) return;
    if (const ref settlement = settlementOf(document)) return POLECENIEPRZELEWU(settlement);
    MSG_OSTRZEZENIE("Dokument " + one<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", document)
                    + " nie ma rozrachunku, więc nie można wystawić polecenia przelewu!");
}

}

Commands::Commands(Window& window, Browse& list, Marks& marks, DocumentRegister& shared)
    : Component(window), list(list), marks(marks), shared(shared)
{
    list.onKey(Key::Ctrl + Key::Shift + 'F', {this, &Commands::switchFiscalFlag});
}

std::vector<ListOperations::BuiltIn> Commands::operations()
{
    const auto transfers = [this] {
        for (ref document : marks.ids()) printTransferOrder(document);
    };
    return {
        {"1111_000_FN_DO_PAR", "Faktura do zaznaczonych paragonów", needs("DDokHandl", {this, &Commands::invoiceReceipts}), noneMarked},
        {"1111_000_DRUKSERPAR", "Seryjne drukowanie paragonów", shared.on(Action::add, [] { FPRNFROMDOCH(); }), noneMarked},
        {"1111_000_PZ_W_CZASIE", "Zatwierdzanie zakupu odłożonego w czasie",
         actingOn(ActsOn::nothing, needs("ODokHandl", [] { MP_OdlozoneWCzasie(WarehouseOrCommercial::commercial); }))},
        {"1111_000_DHIKOR", "Zaznaczenie dokumentu i jego korekt",
         actingOn(ActsOn::highlighted, everybody({this, &Commands::markHighlightedChain}))},
        {"1111_000_PRZELEW", "Polecenie przelewu", shared.onHighlighted(Action::see, [this] { printTransferOrder(list.id()); })},
        {"1111_000_PRZELEWGRUP", "Polecenia przelewu do zaznaczonych", shared.on(Action::see, transfers), noGroup},
        shared.flagging("1111_000_BLOKDOK", "Zablokowanie dokumentu"),
        shared.flagging("1111_000_ODBLOKDOK", "Odblokowanie dokumentu"),
        shared.flagging("1111_000_DO_KSIEGOW", "Przekazanie do księgowania", noneMarked),
        shared.flagging("1111_000_OD_KSIEGOW", "Wycofanie z księgowania", noneMarked),
        {"0011_000_POLADOD", "Pola dodatkowe", shared.onHighlighted(Action::see, {&shared, &DocumentRegister::editAdditionalFields})},
        {"0011_000_POLADODGRUP", "Grupowa zmiana pól dodatkowych",
         shared.on(Action::change, {&shared, &DocumentRegister::changeFieldsOfMarked}), markOne},
        {"0111_000_DRUKETY", "Drukowanie etykiet", shared.on(Action::see, [] { LPRNFROMDOCH(false); }), noneMarked, withoutSlotAfter},
        {"0111_000_DRUKETYADR", "Drukowanie etykiet adresowych", shared.on(Action::see, [] { LPRNFROMDOCH(true); }), noneMarked,
         withoutSlotAfter},
        {"0011_000_UPDCOLL", "Wysłanie do kolektora danych", shared.on(Action::see, [] { DCOLLFROMDOCH(); }), noneMarked, withoutSlotAfter},
        {"0011_004_QUIVEL", "Eksport do Quivela", needs("EksportTOLVO", &EKSPORTDOQUIVELA), noneMarked},
        {"1111_000_EKSP_TOLVO", "Eksport do Tolvoa",
         needs("EksportTOLVO", "Brak uprawnień na wykonywanie funkcji eksportu do Tolvoa!", {this, &Commands::exportToTolvo})},
        {"0011_000_XMLEKS_DH", "Eksport dokumentów do pliku XML", shared.on(Action::see, [] { XMLEXPORT(XmlDocuments::commercial); }),
         markOne},
        {"0011_000_XMLIMP_DH", "Import dokumentów z pliku XML",
         actingOn(ActsOn::nothing, needs("DDokHandl", [] { XMLIMPORT(XmlDocuments::commercial); }))},
        {"0011_000_DOKDOSAKCDH", "Dokumenty dostawy akcyzowej", shared.on(Action::change, {this, &Commands::exciseDeliveries})},
    };
}

// --- Duplicating

void Commands::duplicate()
{
    if (marks.count() == 0) {
        if (shared.readHighlighted() && mayDuplicate() && confirmed("Czy powielić dokument " + CLIP(DOKH.NUMER) + " ?"))
            duplicateAndOpen("j");
    } else if (marks.meant() && confirmed("Czy powielić zaznaczone dokumenty?")) {
        for (ref document : marks.ids())
            if (DOKH.read(document) == 0 && mayDuplicate() && duplicateAndOpen("w")) ODZNACZSQL(marks.kind, document);
        marks.refresh();
        if (marks.count() > 0) MSG_OSTRZEZENIE("Nie powielono dokumentów:|" + subjectsOf("DOKUMENT_HANDLOWY A", marks.condition()));
    }
    shared.refresh();
}

bool Commands::duplicateAndOpen(text kind)
{
    const ref copy = copyOf(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    if (!copy || DOKH.read(copy) != 0) return false;
    GLOBALREQUEST = changeRecord;
    DOKUMENT_HANDLOWY_UPD(FormMode::resume, CommercialPurpose::duplicate, kind);
    list.showSaved(toValue(copy));
    return true;
}

// --- Operations

void Commands::markChain(ref original)
{
    ZaznaczDokumentyOryginalu(marks.kind, WarehouseOrCommercial::commercial, original);
    shared.showMarked();
}

void Commands::markHighlightedChain()
{
    if (shared.readHighlighted()) markChain(DOKH.ID_DOK_ORYGINALNEGO);
}

void Commands::invoiceReceipts()
{
    if (!runOrWarn("call HX_CzyWystawicFN({},{},{})", marks.count(), GLO::ID_UZYTKOWNIKA, marks.kind)) return;
    addsForReceipts = true;
    list.Ask(insertRecord);
    addsForReceipts = false;
    if (GLOBALRESPONSE == completed) marks.clear();
}

void Commands::exportToTolvo()
{
    shared.describeRows(marks.count() > 0);
    GLO::KONTEKST = "ListaDH";
    EKSPORTDOTOLVOA();
    GLO::KONTEKST = "";
}

void Commands::exciseDeliveries()
{
    if (marks.count() > 0) makeExciseDeliveriesOfMarkedInvoices(marks.kind);
    else if (shared.readHighlighted()) makeExciseDeliveriesOfInvoice(list.id());
}

// --- The administrator's way to mend the flag that the fiscal printer sets

// The last marked document decides for all. Those that somebody holds stay as they are.
void Commands::switchFiscalFlag()
{
    if (GLO::ID_UZYTKOWNIKA != builtInAdministrator || !shared.readHighlighted() || !marks.meant()) return;
    const std::vector<ref> marked = marks.ids();
    if (!marked.empty() && DOKH.read(marked.back()) != 0) return;
    if (DOKH.SEMAFOR) return MSG_OSTRZEZENIE("Dokument jest zablokowany przez innego użytkownika!" + heldBy(database(), DOKH.SEMAFOR));
    const bool fiscalised = DOKH.FISKALNY_OK;
    const std::string action = fiscalised ? "ODBLOKOWAĆ" : "USTAWIĆ", state = fiscalised ? "zafiskalizowany" : "niezafiskalizowany";
    if (!confirmed(marked.empty() ? "Dokument jest " + state + ".|Czy " + action + " znacznik fiskalizacji?"
                                  : "Czy " + action + " znacznik fiskalizacji dla zaznaczonych dokumentów?"))
        return;
    const std::string documents = marked.empty() ? sqlText("{}", list.id()) : markedSelect(marks.kind);
    runOrWarn("update DOKUMENT_HANDLOWY set FISKALNY_OK={} where SEMAFOR+0 is null and ID_DOKUMENTU_HANDLOWEGO in (" + documents + ")",
              !fiscalised);
    list.reload();
}

}
