#include "dokument/commercial.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <utility>

namespace position_form {

Form::Form(const Call& given)
    : WINDOWMANAGER("Pozycja_Dokumentu_Magazynowego_Upd", "Edycja pozycji dokumentu"), call(given),
      Slots(*this, isCommercial() ? "XGHP" : "XGMP", isCommercial() ? MarkKind::commercialPositions : MarkKind::warehousePositions,
            &Form::publish)
{
    if (Request == byte(FormMode::view)) Request = viewRecord;
    if (adding()) title = "Dodawanie pozycji dokumentu";
    if (viewing()) title = "Podgląd pozycji dokumentu";
    help("mag_dok_lis.htm");
    takesScans(&Form::takeScan);
    onKey(Key::Ctrl + Key::Shift + Key::F12, &Form::editSlots);
    VatCode.onKey(Key::Ctrl + Key::Down, &Form::chooseVat);
    Description.onKey(Key::Ctrl + Key::Down, &Form::chooseDescription);
    Save.standard = true;
    layout(column(form(Name, row(Index, Available)),
                  tabs(Pages, basicPage(), otherPage(),
                       tab(Intrastat, Declared,
                           group(Declaration, formOf(2, Destination, DeliveryTerms, Transaction, DeclaredCn, Transport, Origin, Mass))),
                       tab(Excise, Exempt, form(ExciseCn))),
                  row(SwitchLayout, PreviewPrices, POLADODATKOWE, TABELE, Forecast, stretch(), Save, Cancel)));
}

Node Form::basicPage()
{
    return tab(Basic, formOf(2, row(Quantity, PRZELICZ_ZWROT, ZWROT_DO_DOSTAW), row(Unit, ChooseUnit), StorageQuantity, StorageUnit),
               group(Prices, form(row(PriceName, ChoosePrice, PriceCurrency, PriceSource, stretch(), ShowMarkup)),
                     formOf(2, row(Price, Currency), StoragePrice, DiscountedPrice, row(VatCode, ChooseVat), OtherPrice, NetValue,
                            row(Discount, Percent, ConvertDiscount), GrossValue, PurchasePrice, Margin)),
               form(Parcel, AdvanceRate));
}

Node Form::otherPage()
{
    return tab(Other, form(row(Description, ChooseDescription), row(Serial, Expiry)), UpdatesPrices,
               row(group(SalePrices, form(SaleNet, SaleGross)), group(Waste, form(WasteNet, WasteGross))), form(PriceNote));
}

bool Form::isCommercial() { return DOKH.ID_DOKUMENTU_HANDLOWEGO > 0; }
bool Form::mayHere(text right) { return ::may(right, ART.ID_MAGAZYNU); }

byte Form::Init()
{
    takeCommercialContext();
    takeDirection();
    if (POZDMAG.PRZELICZNIK == 0) POZDMAG.PRZELICZNIK = 1;
    const bool foreign = !call.SymbolWaluty.blank();
    amounts.terms = {.gross = documentIsGross(),
                     .foreign = foreign,
                     .rate = call.KursWaluty != 0 ? call.KursWaluty : 1,
                     .step = foreign && isReceipt() ? finePrice : grosz};
    opened = POZDMAG;
    if (adding()) prepareNew();
    else prepareStored();
    readUnits();
    if (Request == deleteRecord) {
        Response = remove() ? completed : cancelled;
        return notifyLevel;
    }
    showAvailable();
    prepareMargin();
    presetDetails();
    recompute();
    if (call.ZapiszOdRazu && !viewing() && store()) {
        Response = completed;
        return notifyLevel;
    }
    return runSlots("O1") ? goOn : notifyLevel;
}

// A warehouse document of an export invoice keeps its own currency and rate.
void Form::takeCommercialContext()
{
    if (!DOKH.OBLICZANIE_WG_CEN.blank()) DOKMAG.BRUTTO_NETTO = text(DOKH.OBLICZANIE_WG_CEN);
    const ref invoice = isCommercial() ? DOKH.ID_DOKUMENTU_HANDLOWEGO : POZDMAG.ID_DOK_HANDLOWEGO ? ref() : DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    if (!invoice) return;
    const Text<10> signature = one<std::string>("select t.SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO t, DOKUMENT_HANDLOWY h"
                                                " where t.ID_TYPU=h.ID_TYPU and h.ID_DOKUMENTU_HANDLOWEGO={}",
                                                invoice);
    PozycjaIntrastat = signature == "FUE" || (isCommercial() && signature == "FZUE");
    if (isCommercial() || !PozycjaIntrastat) return;
    for (const auto& found : rows<std::string, decimal>(
             "select SYM_WAL_DM, PRZELICZNIK_WAL_DM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", POZDMAG.ID_DOK_MAGAZYNOWEGO))
        std::tie(call.SymbolWaluty, call.KursWaluty) = found;
}

void Form::takeDirection()
{
    if (call.KorektaDokumentu) return;  // packaging may go against its document
    if (documentReceives()) POZDMAG.RODZAJ_POZYCJI = "P";
    if (documentIssues()) POZDMAG.RODZAJ_POZYCJI = "R";
    MPOdlozony = documentIs("MP") && DOKMAG.TRYBREJESTRACJI == Registration::deferred;
}

void Form::prepareNew()
{
    opened.ILOSC = 0;
    std::string code;
    const decimal scanned = GETBARCODE(code) ? scannedQuantity(code) : 0;
    amounts.ILOSC = scanned > 0 ? scanned : POZDMAG.ILOSC > 0 ? POZDMAG.ILOSC / POZDMAG.PRZELICZNIK : 1;
    amounts.PoprzedniPrzelicznik = POZDMAG.PRZELICZNIK;
    amounts.takeStoredPrice();
    if (call.IdCeny)
        WAL_CENY = one<std::string>("select SYM_WAL from CENA_ARTYKULU where ID_ARTYKULU={} and ID_CENY={}", ART.ID_ARTYKULU, call.IdCeny);
    else if (documentReceives()) call.NazwaCeny = "Cena zakupu";
    POZDMAG.AKT_CEN_PRZY_DOSTAWIE = ART.AKT_CEN_PRZY_DOSTAWIE;
    fetchSalePrices();
    if (call.chosen.delivery && isIssue()) takeDeliveryDetails();
}

void Form::prepareStored()
{
    ART.read(POZDMAG.ID_ARTYKULU);
    KLASYFIKATORY_INITUSE(table, keyColumn, POZDMAG.ID_POZ_DOK_MAG, PozycjaPole, Request);
    amounts.PoprzedniPrzelicznik = POZDMAG.PRZELICZNIK;
    amounts.takeStoredPrice();
    amounts.compute(Entered::storageQuantity);
    WartoscPrzed = owed();
    if (call.KorektaDokumentu && call.ZapiszOdRazu) amounts.ILOSC = 0;
    PoprzedniaIlosc = amounts.ILOSC;
}

void Form::Open()
{
    WINDOWMANAGER::Open();
    GLO::KONTEKST = "";
    returnsSetQuantity = call.KorektaDokumentu && isIssue() && hasReturns();
    StorageQuantity.skipped = !settingIs("u", "OmijajIloscJedMag", "Nie");
    Save.disabled = viewing();
    chooseLayout();
    openDetails();
    openPrices();
}

void Form::Reset()
{
    arrangeQuantities();
    arrangePrices();
    arrangeLayout();
    Declaration.disabled = !POZDMAG.I_PODLEGA_DEKLARACJI;
}

// Where the server sets the price there is none to type for a new position; who may not see prices never gets them.
void Form::chooseLayout()
{
    const bool pricedByServer = documentIs("MP") || issuesAtPurchasePrices(), secret = !maySeePrices(DOKMAG);
    compact = pricedByServer || secret || settingIs("u", "FormPozDokMag", "bez cen");
    SwitchLayout.hidden = secret || (pricedByServer && adding());
    SwitchLayout.disabled = MPOdlozony;
}

void Form::switchLayout()
{
    if (acceptTyped()) return;
    compact = !compact;
    USTAWPARAMKONF("u", "FormPozDokMag", compact ? "bez cen" : "z cenami");
    select(Quantity);
}

void Form::arrangeLayout()
{
    constexpr byte editionWithParcels = 1;
    Prices.hidden = Other.hidden = compact;
    Parcel.hidden = !AdvanceRate.hidden || (!ofFarmer && (compact || GLO::WARIANTDEDYKOWANY != editionWithParcels));
    SwitchLayout.caption = compact ? "Rozwiń" : "Zwiń";
    SwitchLayout.icon = compact ? "dn" : "up";
    Forecast.disabled = compact;
}

byte Form::TakeWindowEvent()
{
    if (byte result = WINDOWMANAGER::TakeWindowEvent()) return result;
    if (event() == Event::Close && !PozycjaZapisana) runSlots("A2");
    if (event() != Event::Opened || runSlots("O2")) return goOn;
    Response = cancelled;
    return notifyLevel;
}

byte Form::TakeCloseEvent()
{
    if (PozycjaZapisana) return goOn;
    Update();
    return runSlots("A1") ? goOn : notifyLevel;
}

byte Form::Kill()
{
    KontekstPozycjiDokumentu.limitLifted = context.limitLifted;
    tellMarkupWindow(-1);
    if (ZwrotyDoWycofania && Response != completed) clearReturns();
    return WINDOWMANAGER::Kill();
}

}

void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(FormMode TrybDokumentu, ref IdCeny, text NazwaCeny, byte KorektaDokumentu, text SymbolWaluty,
                                        decimal KursWaluty, text, byte ZapiszOdRazu, const Chosen& chosen)
{
    position_form::Form({TrybDokumentu, IdCeny, NazwaCeny, KorektaDokumentu == 1, SymbolWaluty, KursWaluty, ZapiszOdRazu == 1, chosen})
        .Run();
}
