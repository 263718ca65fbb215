#include "dokument/frame.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/values/positionvalue.hpp"
#include "platform/values/wholeunits.hpp"

namespace position_form {

static decimal correctedQuantity()
{
    return one<decimal>("select ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", POZDMAG.ID_POZ_KORYGOWANEJ);
}

bool Form::sendsNoMore() const { return call.KorektaDokumentu && POZDMAG.ILOSC <= correctedQuantity(); }

byte Form::validate()
{
    if (checkQuantityAndPrice() || checkMargin()) return notifyLevel;
    reviewInstanceCodes();
    if (!salePriceAllowed() || !stockLimitsAllow() || !creditLimitAllows()) return notifyLevel;
    if (!KLASYFIKATORY_WALIDUJ(table, PozycjaPole)) return goOn;
    post(Event::Accepted, POLADODATKOWE);
    return notifyLevel;
}

byte Form::checkQuantityAndPrice()
{
    if (amounts.ILOSC < 0 || (amounts.ILOSC == 0 && !call.KorektaDokumentu))
        return refuse("Proszę wprowadzić ilość towaru/usługi!", Quantity);
    if (!JednMagPodzielna && !isWhole(POZDMAG.ILOSC))
        return refuse("Na pozycję nie można wprowadzić ułamkowej ilości asortymentu,|ponieważ podstawowa jednostka magazynowania "
                          + CLIP(JED_SKROT_ART) + " jest niepodzielna!",
                      Quantity);
    const bool negative = POZDMAG.CENA_NETTO < 0 || POZDMAG.CENA_BRUTTO < 0;
    if (negative || amounts.CENAZRABATEM < 0)
        return refuse("Cena nie może być ujemna! Proszę poprawnie wprowadzić wartość ceny.", negative ? Price : Discount);
    if (MPOdlozony && POZDMAG.ILOSC > opened.ILOSC)
        return refuse("Ilość na pozycji dokumentu MP odłożonego w czasie może być tylko zmniejszana!", Quantity);
    return goOn;
}

byte Form::checkMargin()
{
    if (!amounts.terms.margin) return goOn;
    text question;
    if (POZDMAG.CZB_MARZA == 0) question = "Cena zakupu artykułu podlegającego VAT-marża jest równa 0.|Czy kontynuować mimo to?";
    else if (POZDMAG.CZB_MARZA > amounts.CENAZRABATEM)
        question = "Cena zakupu jest wyższa niż cena sprzedaży, więc wyliczona marża będzie ujemna.|Czy kontynuować mimo to?";
    if (question.empty() || confirmed(question)) return goOn;
    select(PurchasePrice);
    return notifyLevel;
}

void Form::reviewInstanceCodes()
{
    const ref id = POZDMAG.ID_POZ_DOK_MAG;
    if (POZDMAG.ILOSC == opened.ILOSC || !id || !one<bool>("select top 1 1 from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG={}", id)) return;
    KODY_EGZEMPLARZOWE_BRW(id, CodesOf::warehousePosition, byte(call.TrybDokumentu), int32(std::lround(POZDMAG.ILOSC - opened.ILOSC)));
}

static Decimal<6> netOfStorageUnit(const PozycjaDokumentuMagazynowego& p) { return PositionValue(p, p.CENA_NETTO).price / p.PRZELICZNIK; }

// At the price that it was sold at, a position may change and come back, whatever the goods cost by now.
bool Form::salePriceAllowed()
{
    if (!documentIs("WZ") || DOKMAG.WYCENA != "S" || POZDMAG.ZNACZNIK_CENY == "p") return true;
    if (!adding() && netOfStorageUnit(POZDMAG) >= netOfStorageUnit(opened)) return true;
    const bool limited = settingIs("s", "CenaZakSprz", "Ostrzegaj") || settingIs("s", "CenaZakSprz", "Blokuj");
    const bool tooLow = limited && !amounts.terms.foreign
                        && Decimal<6>(amounts.netAfterDiscount() / POZDMAG.PRZELICZNIK)
                               < warehouse::clearance::leastPrice(database(), POZDMAG.ID_ARTYKULU, POZDMAG.ID_POZ_DOK_MAG, POZDMAG.ILOSC);
    if (tooLow && !sellsBelowPurchasePrice()) return false;
    const bool unmeant = amounts.CENANB == 0 && POZDMAG.ZNACZNIK_CENY != "m";
    if (!tooLow && (limited ? unmeant : amounts.CENAZRABATEM == 0) && !confirmed("Czy zatwierdzić pozycję z ceną 0 ?")) return false;
    if (unmeant) POZDMAG.ZNACZNIK_CENY = "m";
    return true;
}

bool Form::sellsBelowPurchasePrice()
{
    if (sendsNoMore()) return true;
    constexpr byte editionWithPasswords = 4;
    if (settingIs("s", "CenaZakSprz", "Ostrzegaj"))
        return confirmed("Cena sprzedaży netto jest mniejsza niż cena zakupu netto w kartotece asortymentowej.|"
                         "Czy kontynuować wystawianie dokumentu?");
    if (GLO::WARIANTDEDYKOWANY == editionWithPasswords) {
        const Decimal<6> price = netOfStorageUnit(POZDMAG);
        if (POZDMAG.CENA_ZA_ZGODA > 0 && price >= POZDMAG.CENA_ZA_ZGODA) return true;
        if (!HASLOFUNKCJI("BLOKADA_CENY")) return false;
        POZDMAG.ZGODA_NA_CENE = 1;
        POZDMAG.CENA_ZA_ZGODA = price;
        agreedBelowCost = true;
        return true;
    }
    MSG_OSTRZEZENIE("Cena sprzedaży netto jest niższa niż cena zakupu netto w kartotece asortymentowej!|Operacja zablokowana.");
    return false;
}

bool Form::stockLimitsAllow() const
{
    if (call.KorektaDokumentu || !stockHasLimits()) return true;
    const std::string question = stockLimitQuestion(JED_SKROT_ART);
    return question.empty() || confirmed(question);
}

// What the position adds to the debt. A new one gets the document's discount as it is stored.
decimal Form::owed() const
{
    if (!adding()) return amounts.owedInBase(POZDMAG.RABAT2);
    const bool discounted =
        DOKH.NARZUT_RABAT != 0 && prices::takesDocumentDiscount(database(), DOKMAG.ID_FIRMY, POZDMAG.ID_ARTYKULU, POZDMAG.ZNACZNIK_CENY);
    return amounts.owedInBase(discounted ? decimal(DOKH.NARZUT_RABAT) : 0);
}

bool Form::creditLimitAllows()
{
    if (!documentIs("WZ") || DOKMAG.TRYBREJESTRACJI != Registration::ordinary || context.limitLifted || sendsNoMore()) return true;
    return KontrolaLimituKupieckiegoKwoty(context.family, context.limitLifted, owed(), WartoscPrzed);
}

// The row of these is changed directly, so nobody else looks at what was already taken from it.
byte Form::checkReceiptOrService()
{
    if (disposedQuantity() > POZDMAG.ILOSC)
        return refuse("Nie możesz zmodyfikować pozycji do takiej ilości,|ponieważ rozchodowano z tej pozycji "
                          + spokenQuantity(disposedQuantity()) + " " + CLIP(JED_SKROT_ART) + " towaru!",
                      Quantity);
    if (POZDMAG.ILOSC == 0 && one<bool>("select top 1 1 from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_PRZYCH={}", POZDMAG.ID_POZ_DOK_MAG))
        return refuse("Nie możesz zmodyfikować pozycji do takiej ilości - pozycja jest powiązana z innymi pozycjami "
                      "poprzez operacje rozchodu/zwrotu.",
                      Quantity);
    if (!call.KorektaDokumentu || !isIssue()) return goOn;
    const decimal before = correctedQuantity();
    if (before == 0) return refuse("Nie można korygować zerowej pozycji!", Quantity);
    return POZDMAG.ILOSC > before ? refuse("Nie można wprowadzić ilości większej od pierwotnej!", Quantity) : goOn;
}

}
