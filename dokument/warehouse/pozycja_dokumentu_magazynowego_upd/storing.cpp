#include "dokument/frame.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "platform/common/production.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace position_form {

// The fields are not walked again, as other forms do it: each of them is derived from the one typed last.
void Form::save()
{
    if (acceptTyped() || !runSlots("Z1")) return;
    PozycjaZapisana = store();
    runSlots("Z2");
    if (PozycjaZapisana) finish(completed);
}

// What fails after the position itself is stored is told, and undoes nothing.
bool Form::store()
{
    if (validate() || !(adding() ? add() : change("Upd"))) return false;
    useCreditLimit(owed() - WartoscPrzed);
    const ref id = POZDMAG.ID_POZ_DOK_MAG;
    if (POZDMAG.ID_DOK_HANDLOWEGO && DOKH.DOK_WAL == 1)
        runOrWarn("call HX_WyliczCenyBazowe({},{},{},{},0)", POZDMAG.ID_DOK_HANDLOWEGO, id, DOKH.OBLICZANIE_WG_CEN, amounts.terms.rate);
    writeDetails();
    offerSalePriceChange();
    KLASYFIKATORY_ZAPISZ(table, keyColumn, id, PozycjaPole);
    if (call.chosen.delivery && !call.chosen.instanceCode.empty())
        runOrWarn("call HX_PowiazKodEgzRozch(1,{},{})", id, call.chosen.instanceCode);
    return true;
}

bool Form::add()
{
    if (storeNew(true, DOKH.NARZUT_RABAT, call.chosen.delivery)) return true;
    if (!takeRefusal()) return false;
    POZDMAG.ID_POZ_DOK_MAG = one<ref>("select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}",
                                      POZDMAG.ID_DOK_MAGAZYNOWEGO);
    return true;
}

bool Form::change(text action)
{
    if (POZDMAG.RODZAJ_ARTYKULU == "O" && (documentIs("MW") || documentIs("MP")))
        (isIssue() ? POZDMAG.OPAKOWANIA_WYDANO : POZDMAG.OPAKOWANIA_PRZYJETO) = POZDMAG.ILOSC;
    if (isReceipt() || POZDMAG.RODZAJ_ARTYKULU == "U") {
        if (checkReceiptOrService()) return false;
        keepUntouchedPrices();
        byte failed = 0;
        prices::changeSources(database(), DOKMAG.ID_FIRMY, sqlText("p.ID_POZ_DOK_MAG={}", POZDMAG.ID_POZ_DOK_MAG),
                              [&] { failed = POZDMAG.update(); });
        return !failed || !refuse(FILEERRORMSG(), Quantity);
    }
    if (!call.KorektaDokumentu) POZDMAG.ID_POZ_KORYGOWANEJ = 0;
    if (storeChange(action, Request == deleteRecord ? 0 : +opened.ILOSC, agreedBelowCost)) return true;
    display().beep(48, 16);
    return takeRefusal();
}

// True = it was only a warning, and the position is stored.
bool Form::takeRefusal()
{
    const Refusal::Kind why = refusalKind();
    MSG_OSTRZEZENIE(FILEERRORMSG());
    if (why == refusals::done) return true;
    ART.read(POZDMAG.ID_ARTYKULU);
    if (why == refusals::shortage && POZDMAG.RODZAJ_ARTYKULU == "P" && settingIs("s", "AutoZlecDokMag")) orderProduction();
    showAvailable();
    select(Quantity);
    return false;
}

// The user saves again and again until the goods are there, and that must not order them again.
void Form::orderProduction()
{
    const Decimal<6> missing = POZDMAG.ILOSC - (adding() ? 0 : +opened.ILOSC) - availableQuantity() - orderedFromProduction;
    if (missing <= 0) return;
    REALIZUJZLECENIEWTLE(ART.ID_ARTYKULU, missing, 0, DOKMAG.ID_KONTRAHENTA, 0);
    orderedFromProduction += missing;
}

// Base prices may hold costs or more places than the form shows; a price that nobody changed keeps them.
void Form::keepUntouchedPrices()
{
    const auto& now = POZDMAG;
    const bool untouched =
        amounts.terms.foreign
            ? now.CENA_NETTO_WAL > 0 && now.CENA_NETTO_WAL == opened.CENA_NETTO_WAL && now.CENA_BRUTTO_WAL == opened.CENA_BRUTTO_WAL
            : now.KOD_VAT == opened.KOD_VAT && now.CZB_MARZA == opened.CZB_MARZA
                  && amounts.CENANB == ROUND(amounts.terms.gross ? opened.CENA_BRUTTO : opened.CENA_NETTO, grosz);
    if (!untouched) return;
    POZDMAG.CENA_NETTO = opened.CENA_NETTO;
    POZDMAG.CENA_BRUTTO = opened.CENA_BRUTTO;
    POZDMAG.CENA_NETTO_WAL = opened.CENA_NETTO_WAL;
    POZDMAG.CENA_BRUTTO_WAL = opened.CENA_BRUTTO_WAL;
}

// What the procedures do not take. Where the server describes the position, only the excise data is the form's, and what the code of the
// goods said.
void Form::writeDetails()
{
    const auto& p = POZDMAG;
    std::string columns = sqlText("AKCYZA={}, I_KOD_CN={}", p.AKCYZA, p.I_KOD_CN);
    const bool describedByServer = documentIs("MP") || (adding() && issuesAtPurchasePrices());
    if (describedByServer && !call.chosen.description.empty())
        columns += sqlText(", OPIS=ltrim(rtrim(OPIS) || ' ' || {})", call.chosen.description);
    if (!describedByServer)
        columns += sqlText(", OPIS={}, NR_SERII={}, DATA_WAZNOSCI={}, I_PODLEGA_DEKLARACJI={}, I_KOD_TRANSPORTU={}, I_KOD_TRANSAKCJI={},"
                           " I_KOD_DOSTAWY={}, I_KOD_KRAJU_PRZEZ_WYS={}, I_KOD_KRAJU_POCH={}, I_MASA_NETTO={}, AKT_CEN_PRZY_DOSTAWIE={},"
                           " CN_SPRZ_PZ={}, CB_SPRZ_PZ={}, CENA_N_KGO={}, CENA_B_KGO={}, ZNACZNIK_CENY={}, OPIS_CENY={}",
                           CLIP(p.OPIS), CLIP(p.NR_SERII), p.DATA_WAZNOSCI, p.I_PODLEGA_DEKLARACJI, p.I_KOD_TRANSPORTU, p.I_KOD_TRANSAKCJI,
                           p.I_KOD_DOSTAWY, p.I_KOD_KRAJU_PRZEZ_WYS, p.I_KOD_KRAJU_POCH, p.I_MASA_NETTO, p.AKT_CEN_PRZY_DOSTAWIE,
                           p.CN_SPRZ_PZ, p.CB_SPRZ_PZ, p.CENA_N_KGO, p.CENA_B_KGO, p.ZNACZNIK_CENY, p.OPIS_CENY);
    runOrWarn("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + columns + sqlText(" where ID_POZ_DOK_MAG={}", p.ID_POZ_DOK_MAG));
}

void Form::offerSalePriceChange()
{
    const bool takenBack = POZDMAG.CN_SPRZ_PZ == opened.CN_SPRZ_PZ && POZDMAG.CB_SPRZ_PZ == opened.CB_SPRZ_PZ;
    if (takenBack || POZDMAG.CN_SPRZ_PZ <= 0) return;
    if (!ZmianaCenySprzedazy || !confirmed("Czy zmienić domyślną cenę sprzedaży w kartotece asortymentowej?")) return;
    if (!mayOrWarned("ArtykCenES", "Brak uprawnień na modyfikację cen sprzedaży!", ART.ID_MAGAZYNU)) return;
    chooseSalePrices(sqlText("call HX_ZmienCeneDomPZ({})", POZDMAG.ID_POZ_DOK_MAG));
}

void Form::useCreditLimit(decimal amount) const
{
    if (context.family != DocumentFamily::order) PozostalyLimitKupiecki[context.family] -= amount;
}

// On a document that was approved before, the row stays with quantity 0, so that the change can still be cancelled.
bool Form::remove()
{
    if (!call.ZapiszOdRazu && !confirmedFor("Czy usunąć podświetloną pozycję dokumentu?", subjectOf(ART))) return false;
    if (call.TrybDokumentu == FormMode::change && (isReceipt() || (isIssue() && POZDMAG.RODZAJ_ARTYKULU != "U"))) {
        POZDMAG.ILOSC = 0;
        if (!change("Del")) return false;
    } else if (documentReceives() && DOKMAG.TRYBREJESTRACJI == Registration::ordinary && disposedQuantity() > 0)
        return !refuse("Nie można usunąć pozycji ponieważ towar został z niej rozdysponowany lub zarezerowowany!");
    else if (!cancelStored()) return !refuse(FILEERRORMSG());
    useCreditLimit(-WartoscPrzed);
    return true;
}

}
