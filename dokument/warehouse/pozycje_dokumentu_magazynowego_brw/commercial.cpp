// The commercial document that is registered together with the warehouse document.
#include "dokument/commercial.hpp"
#include "dokument/analyses.hpp"
#include "dokument/vat.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontrahent.hpp"

namespace warehouse_form {
namespace {

void primeCommercialDocument()
{
    const ref named = one<ref>("select ID_PLATNIKA from KONTRAHENT where ID_KONTRAHENTA={}", DOKMAG.ID_KONTRAHENTA);
    const ref payer = named > 0 ? named : DOKMAG.ID_KONTRAHENTA;
    KON.read(payer);
    DOKH.clear();
    DOKH.ID_FIRMY = GLO::ID_FIRMY;
    DOKH.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    DOKH.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    DOKH.ID_PRACOWNIKA = DOKMAG.ID_PRACOWNIKA;
    DOKH.ID_KONTRAHENTA = DOKMAG.ID_KONTRAHENTA;
    DOKH.ID_PLATNIKA = payer;
    DOKH.DATA_SPRZEDAZY = DOKMAG.DATA_VAT;
    DOKH.DATA_WPLYWU = DOKH.DATA_WYSTAWIENIA = DOKMAG.DATA;
    DOKH.FORMA_PLATNOSCI = KON.FORMA_PLATNOSCI;
    DOKH.TERMIN_PLAT = DOKMAG.DATA + (documentIs("WZ") ? KON.TERMIN_NALEZNOSCI : KON.TERMIN_ZOBOWIAZAN);
    DOKH.OBLICZANIE_WG_CEN = DOKMAG.BRUTTO_NETTO;
    DOKH.WARTOSC_NETTO = DOKMAG.WARTOSC_NETTO;
    DOKH.WARTOSC_BRUTTO = DOKMAG.WARTOSC_BRUTTO;
}

// After a saving that was stopped later on.
bool changeCommercialDocument()
{
    DOKUMENT_HANDLOWY_UPD(FormMode::change, CommercialPurpose::overDocument);
    return GLOBALRESPONSE == completed;
}

}

bool Form::registerCommercialDocument()
{
    const bool exists = DOKMAG.ID_DOKUMENTU_HANDLOWEGO > 0 && !DOKH.read(DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    const bool registered = exists ? changeCommercialDocument() : addCommercialDocument();
    Positions.refresh();
    return registered;
}

bool Form::addCommercialDocument()
{
    primeCommercialDocument();
    storeHeader();
    DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::overDocument);
    const bool added = GLOBALRESPONSE == completed;
    if (added) followCommercialDocument();
    KON.read(DOKMAG.ID_KONTRAHENTA);
    return added;
}

void Form::followCommercialDocument()
{
    DOKMAG.ID_DOKUMENTU_HANDLOWEGO = DOKH.ID_DOKUMENTU_HANDLOWEGO;
    if (DOKH.read(DOKMAG.ID_DOKUMENTU_HANDLOWEGO)) MSG_OSTRZEZENIE(FILEERRORMSG());
    DOKMAG.DATA_VAT = DOKH.DATA_SPRZEDAZY;
    if (DOKMAG.BRUTTO_NETTO != DOKH.OBLICZANIE_WG_CEN) {
        DOKMAG.BRUTTO_NETTO = DOKH.OBLICZANIE_WG_CEN;
        repricePositions();
    }
    if (DOKH.TRYBREJESTRACJI == Registration::deferred) MP_ODLOZONY = 1;
    storeHeader();
}

// The user compares the VAT of an invoiced receipt with the supplier's document.
bool Form::vatAgrees() const
{
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO;
    if (invoice == 0 || !(documentIs("PZ") || documentIs("MP"))) return true;
    if (EXECSQL("call QZ_ObliczVATDokumentuHandlowego({},{},{})", invoice, documentId(), DOKMAG.BRUTTO_NETTO)) STOP(FILEERRORMSG());
    if (DOKMAG.DATA_VAT >= dateOf(2014, 1, 1) && !MP_ODLOZONY) KONTROLAVATZPZ_2014(invoice);
    else KONTROLAVATZPZ(invoice);
    return GLOBALRESPONSE == completed;
}

}
