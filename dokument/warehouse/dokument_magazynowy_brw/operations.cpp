// The built-in operations on the highlighted and on the marked documents.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_list {
namespace {

using WithoutMarks = ListOperations::WithoutMarks;

constexpr WithoutMarks noneMarked{"Nie zaznaczono żadnych dokumentów magazynowych!"};
constexpr WithoutMarks noIssues{"Proszę zaznaczyć dokumenty rozchodu, dla których chcesz wystawić/poprawić dokument RO!"};
constexpr WithoutMarks noReceipts{"Proszę zaznaczyć przynajmniej jeden dokument przychodowy!"};
constexpr WithoutMarks noGroup{"Aby wykonanać operację grupową należy zaznaczyć przynajmniej jeden dokument!", true};
constexpr WithoutMarks nothingToExport{"Aby wykonanać eksport należy zaznaczyć przynajmniej jeden dokument!", true};
constexpr bool withoutSlotAfter = false;

constexpr text keyColumn = "ID_DOK_MAGAZYNOWEGO";

std::string amongMarked() { return std::string(keyColumn) + " in (" + markedSelect(markKind) + ")"; }

void settlePackaging()
{
    if (runOrWarn("call HX_CzyWystawicRODoWieluWZ({},{},{})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, markKind))
        WYSTAWRODOZAZNACZONYCHDOK(markKind);
}

void printAddresses() { LPRNFROMDOCM(true); }
void printLabels() { LPRNFROMDOCM(false); }
void feedCollector() { DCOLLFROMDOCM(); }
void exportDocuments() { IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, 0, Exchange::exportDocuments); }
void importDocuments() { IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, 0, Exchange::importDocuments); }
void approveDeferred() { MP_OdlozoneWCzasie(WarehouseOrCommercial::warehouse); }

// Empty = cancelled.
std::string chooseInvoiceType(bool sale)
{
    const text types = sale ? "A.SYGNATURA in ('FV','PR','RZ','FUE','FW')" : "A.SYGNATURA in ('FZ','FZUE','FR')";
    return picked([&] { TYP_DOKUMENTU_HANDLOWEGO_BRW(types); }) ? CLIP(TYPDH.SYGNATURA) : "";
}

// --- Excise

void printExciseDelivery(ref delivery)
{
    PARAMETRYRPORTUG = {};
    WYBIERZ_RAPORT("HX_AkcyzaDom", "HX_AkcyzaDom", delivery);
}

std::string exciseCall()
{
    return sqlText("call HX_GenerujDostaweAkcyzowa({},{},{})", GLO::ID_FIRMY, DOKMAG.ID_DOK_MAGAZYNOWEGO, GLO::ID_UZYTKOWNIKA);
}

void makeExciseDelivery()
{
    if (!ofKind(DOKMAG, {"WZ", "PZ"})) return;
    auto made = tryRows<ref, std::string>(exciseCall());
    if (made.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (made.empty()) return;
    const auto& [delivery, number] = made[0];
    MSG_INFORMACJA("Wygenerowano dokument dostawy wyrobów węglowych zwolnionych z akcyzy numer " + number);
    if (confirmed("Czy wydrukować dokument dostawy akcyzowej?")) printExciseDelivery(delivery);
}

void makeExciseDeliveriesOfMarked()
{
    if (!confirmed("Czy wystawić dokumenty dostawy akcyzowej dla zaznaczonych dokumentów?")) return;
    for (ref document : markedIds(markKind)) {
        if (DOKMAG.read(document) != 0 || !ofKind(DOKMAG, {"WZ", "PZ"})) continue;
        if (!EXECSQLWIN(exciseCall(), "Generacja dostawy akcyzowej " + CLIP(DOKMAG.NUMER))
            && confirmed("Czy przerwać generowanie dokumentów dostawy wyrobów węglowych zwolnionych z akcyzy?"))
            break;
    }
    if (!confirmed("Czy wydrukować dokumenty dostaw wyrobów węglowych zwolnionych z akcyzy?")) return;
    for (auto [delivery] : rows<ref>("select ID_DOK_DOSTAWY from AKCYZA_DOSTAWA where " + amongMarked())) printExciseDelivery(delivery);
}

}

void Documents::offerOperations()
{
    Operations.offer({
        {"1111_000_DM_NA_DH", "Faktura do zaznaczonych dokumentów", needs("DDokHandl", &Documents::invoiceAsUsual)},
        {"1111_000_DM_NA_TYPDH", "Dokument handlowy wybranego typu", needs("DDokHandl", &Documents::invoiceAsChosenType)},
        {"1111_000_DM_NA_DM", "Przesunięcie zaznaczonych przychodów", needs("DDokMag", &Documents::realizeAsTransfer), noReceipts},
        {"1111_000_DM_NA_TYPDM", "Rozchód zaznaczonych przychodów", needs("DDokMag", &Documents::realizeAsChosenType), noReceipts},
        {"1111_000_DM_ZM_ROZCH", "Przeliczenie rozchodów w cenach zakupu",
         Register.onHighlighted(Action::change, &Documents::revalueIssues)},
        {"1111_000_PZ_W_CZASIE", "Zatwierdzanie MM odłożonego w czasie", actingOn(ActsOn::nothing, needs("DokMag", &approveDeferred))},
        {"1111_000_RO", "Dokument RO do zaznaczonych rozchodów", needs("DDokMag", &settlePackaging), noIssues},
        {"1111_000_FAKT_RO", "Fakturowanie dokumentów RO", needs("DDokHandl", &Documents::invoicePackaging)},
        {"1111_000_DMIKOR", "Zaznaczenie dokumentu i jego korekt", actingOn(ActsOn::highlighted, everybody(&Documents::markChain))},
        Register.flagging("1111_000_BLOKDOK", "Zablokowanie dokumentu"),
        Register.flagging("1111_000_ODBLOKDOK", "Odblokowanie dokumentu"),
        Register.flagging("1111_000_DO_KSIEGOW", "Przekazanie do księgowania", noneMarked),
        Register.flagging("1111_000_OD_KSIEGOW", "Wycofanie z księgowania", noneMarked),
        {"0011_000_POLADOD", "Pola dodatkowe", Register.onHighlighted(Action::see, {&Register, &DocumentRegister::editAdditionalFields})},
        {"0011_000_POLADODGRUPA", "Grupowa zmiana pól dodatkowych",
         Register.on(Action::change, {&Register, &DocumentRegister::changeFieldsOfMarked}), noGroup},
        {"0111_000_DRUKETY", "Drukowanie etykiet", Register.on(Action::see, &printLabels), noneMarked, withoutSlotAfter},
        {"0111_000_DRUKETYADR", "Drukowanie etykiet adresowych", Register.on(Action::see, &printAddresses), noneMarked, withoutSlotAfter},
        {"0011_000_UPDCOLL", "Wysłanie do kolektora danych", Register.on(Action::see, &feedCollector), noneMarked, withoutSlotAfter},
        {"0111_000_EKS_DOK_MW", "Eksport dokumentów MW", Register.on(Action::see, &exportDocuments), nothingToExport},
        {"0111_000_IMP_DOK_MW", "Import dokumentów MW", actingOn(ActsOn::nothing, needs("DDokMag", &importDocuments))},
        {"0111_000_EKS_POZYCJI", "Eksport pozycji dokumentu", Register.onHighlighted(Action::see, &Documents::exportPositions)},
        {"0011_000_DOKDOSAKC", "Dokumenty dostawy akcyzowej", Register.on(Action::change, &Documents::exciseDeliveries)},
    });
}

void Documents::invoicePackaging()
{
    if (FAKTURUJRO(markKind)) Marked.clear();
}

// The marks are the result here, so nothing after the operation may clear them.
byte Documents::markChain()
{
    if (!Register.readHighlighted()) return goOn;
    showChain(DOKMAG.ID_DOK_ORYGINALNEGO);
    return Marked.count() > 0 ? notifyLevel : goOn;
}

void Documents::exportPositions()
{
    if (!Rows.empty()) IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, Rows.id(), Exchange::exportPositions);
}

void Documents::exciseDeliveries()
{
    if (Marked.count() > 0) makeExciseDeliveriesOfMarked();
    else if (Register.readHighlighted()) makeExciseDelivery();
}

// --- One commercial document for the marked ones

void Documents::invoiceAsUsual() { invoice(false); }
void Documents::invoiceAsChosenType() { invoice(true); }

void Documents::invoice(bool choosesType)
{
    if (Marked.count() == 0) return explainInvoicing();
    auto verdict =
        tryRows<Text<4>, ref, byte>("call HX_CzyWystawicFaktureZWieleDM({},{},{})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, markKind);
    if (verdict.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (verdict.empty()) return;
    const auto& [kind, contractor, advance] = verdict[0];
    const bool sale = kind == "WZ" || kind == "SU";
    if (!sale && kind != "PZ" && kind != "ZU") return;
    const std::string signature = choosesType ? chooseInvoiceType(sale) : sale ? "FV" : "FZ";
    if (signature.empty()) return;
    DOKH.clear();
    GLOBALREQUEST = invoiceMarked;
    DOKUMENT_HANDLOWY_UPD_PRE({.added = {.type = signature, .contractor = contractor, .advance = advance}});
    if (GLOBALRESPONSE == completed) Marked.clear();
}

void Documents::explainInvoicing()
{
    const std::string impossible = "Nie można wystawić faktury do dokumentu magazynowego, ponieważ ";
    const bool highlighted = Register.readHighlighted();
    if (highlighted && DOKMAG.ID_DOKUMENTU_HANDLOWEGO)
        return MSG_OSTRZEZENIE(impossible + "dokument ten powiązany jest z innym dokumentem handlowym " + CLIP(DOKMAG.NUMERDH) + "!");
    if (!highlighted || !isCorrected(DOKMAG))
        return MSG_OSTRZEZENIE("Proszę zaznaczyć dokumenty magazynowe, dla których zamierzasz wystawić dokument handlowy!");
    const ref last = DOKMAG.ID_OST_KOREKTY;
    MSG_OSTRZEZENIE(impossible + "do dokumentu tego wystawiono już korekty. Fakturę można wystawić tylko dla ostatniej korekty "
                    + numberOfDocument(last) + " do tego dokumentu!");
    Rows.locate(last);
}

// --- Issuing what the marked receipts brought

void Documents::realizeAsTransfer()
{
    realize(one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and RODZAJ='MW'", GLO::ID_FIRMY), 0);
}

void Documents::realizeAsChosenType()
{
    if (!picked([&] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW("A.RODZAJ='Rozchód'"); })) return;
    const ref type = TYPDMAG.ID_TYPU;
    if (!startsWith(TYPDMAG.WYCENA, "S")) return realize(type, 0);
    if (pickContractorFor("Sprzedaż")) realize(type, KON.ID_KONTRAHENTA);
}

void Documents::realize(ref type, ref contractor)
{
    if (!type || !mayAdd(GLO::ID_MAGAZYNU, type)) return;
    const ref issue = madeDocument(sqlText("call HX_RealizujPZnaMM({},{},{},{},{},{},{})", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, type, TODAY(),
                                           markKind, GLO::ID_UZYTKOWNIKA, contractor));
    if (!issue || DOKMAG.read(issue) != 0) return;
    TYPDMAG.read(DOKMAG.ID_TYPU);
    GLOBALREQUEST = changeRecord;
    POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::resume);
    Rows.locate(issue);
}

// The procedure tells its result by way of an error.
void Documents::revalueIssues()
{
    if (!Register.readHighlighted()) return;
    if (DOKMAG.PRZYCHOD != 1 || DOKMAG.DOK_KOREKTY) return MSG_OSTRZEZENIE("Operacja możliwa tylko dla dokumentu przychodu!");
    const std::string issues =
        sqlText("A.WYCENA='Z' and A.ID_DOK_MAGAZYNOWEGO in (select r.ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
                " join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_PRZYCH=coalesce(s.ID_OST_KOREKTY, s.ID_POZ_DOK_MAG)"
                " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG=l.ID_POZ_DOK_ROZCH where s.ID_DOK_MAGAZYNOWEGO={})",
                Rows.id());
    if (!mayAllOrWarned(Action::change, DocumentFamily::warehouse, issues)) return;
    if (runSql(sqlText("call HX_PrzeliczRozchodyWcenachZakupu(1,{},{})", Rows.id(), GLO::ID_UZYTKOWNIKA))) return;
    if (refusalKind() == refusals::done) MSG_INFORMACJA(FILEERRORMSG());
    else MSG_OSTRZEZENIE(FILEERRORMSG());
}

}
