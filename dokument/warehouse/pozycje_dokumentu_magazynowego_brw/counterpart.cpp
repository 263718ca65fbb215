// Who the goods come from or go to: a contractor, or the target warehouse of a transfer.
#include "dokument/analyses.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/contractors/contractors.hpp"
#include "platform/services/command.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/magazyn.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_form {
namespace {

constexpr text retailCustomer = "Sprzedaż detaliczna";

void findRetailCustomer()
{
    GLO::ID_KONTR_SPRZEDAZY =
        one<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA={}", GLO::ID_FIRMY, retailCustomer);
    if (GLO::ID_KONTR_SPRZEDAZY == 0)
        MSG_OSTRZEZENIE("Brak kontrahenta SPRZEDAŻ DETALICZNA!|Proszę dodać do kartoteki kontrahenta o nazwie SPRZEDAŻ DETALICZNA");
}

void takeDefaultReceiver()
{
    if (const std::string receiver = contractors::usualReceiver(database(), DOKMAG.ID_KONTRAHENTA); !receiver.empty())
        DOKMAG.ODEBRAL = receiver;
}

}

ref receivingType()
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA='MP'", GLO::ID_FIRMY);
}

byte Form::counterpartTyped()
{
    const std::string typed = CLIP(KONTRAHENT_MAGAZYN);
    KONTRAHENT_MAGAZYN = counterpartName;
    return typed.empty() || typed == counterpartName || chooseCounterpart(typed) ? goOn : notifyLevel;
}

// Nothing can follow before there is a counterpart, so Enter asks for one.
void Form::counterpartEntered()
{
    if (Counterpart.Value.touched() && !Counterpart.Value.empty()) acceptTyped();
    else if (documentId() == 0) pickCounterpart();
    else press(Key::Tab);
}

void Form::pickCounterpart()
{
    Update();
    chooseCounterpart("");
}

bool Form::chooseCounterpart(text locator)
{
    const Pick pick = documentIs("MW") ? pickTarget() : pickContractor(locator);
    showCounterpart();
    if (pick != Pick::vetoed) afterChoice(pick);
    return pick == Pick::taken;
}

void Form::takeContractor(ref contractor)
{
    if (KON.read(contractor) || !giveToContractor()) return;
    showCounterpart();
    afterChoice(Pick::taken);
}

Form::Pick Form::pickContractor(text locator)
{
    bool chosen = order && !KON.read(order.contractor);
    if (!order) {
        chosen = Slots.allow("WK1")
                 && pickContractorFor(documentIs("WZ")   ? "Sprzedaż"
                                      : documentIs("PZ") ? "Zakup"
                                                         : "Opakowania",
                                      locator);
        if (!Slots.allow("WK2", slotFlag("$CzyWybranoKontr", chosen))) return Pick::vetoed;
    }
    if (!chosen) return Pick::givenUp;

    if (!giveToContractor()) return Pick::givenUp;
    const bool byGross = KON.NAZWA == retailCustomer && documentIs("WZ") && TYPDMAG.FAKTURA == 1;
    if (adding() && broughtCalculation.follow(DOKMAG.BRUTTO_NETTO, byGross)) calculationChanged();
    return Pick::taken;
}

// The one in KON. What was meant for the one before goes with him.
bool Form::giveToContractor()
{
    const ref contractor = KON.ID_KONTRAHENTA;
    if (contractor == DOKMAG.ID_KONTRAHENTA) return true;
    if (documentId() > 0 && DOKMAG.ID_KONTRAHENTA > 0 && !mayLeaveContractor(DocumentFamily::warehouse, documentId())) return false;
    if (!changeHeader(contractor, DOKMAG.DATA)) return false;
    DOKMAG.ID_KONTRAHENTA = contractor;
    DOKMAG.ID_RO = 0;
    DOKMAG.ODEBRAL.clear();
    showSettledNumber();
    Positions.limitLifted = 0;  // the password was given for him
    lendingAgreed = false;
    return true;
}

Form::Pick Form::pickTarget()
{
    bool chosen = false;
    if (Slots.allow("WM1")) {
        GLO::KONTEKST = "MM";
        chosen = picked([] { MAGAZYN_BRW(GLO::ID_FIRMY); });
        GLO::KONTEKST = "";
    }
    ref target = MAG.ID_MAGAZYNU;
    auto variables = [&](SlotVariables& slot) {
        slot.share("$WyborIdMagazynu", "numeric", target);
        slot.give("$CzyWybranoMagazyn", "tinyint", chosen);
    };
    if (!Slots.allow("WM2", variables)) return Pick::vetoed;
    if (!chosen || MAG.read(target)) return Pick::givenUp;
    if (target == DOKMAG.ID_MAGAZYNU) {
        MSG_OSTRZEZENIE("Magazynem docelowym dokumentu MM nie może być aktualny magazyn!");
        return Pick::givenUp;
    }
    DOKMAG.ID_MAGAZYNU_DOCELOWEGO = target;
    checkTargetRights();
    return Pick::taken;
}

// Who may not receive goods in the warehouse in MAG may at most announce them.
void Form::checkTargetRights()
{
    const ref target = MAG.ID_MAGAZYNU;
    targetRefused = false;
    deferralLocked = true;
    if (may("DDokMag", target, receivingType()) && may("SYS", target)) {
        deferralLocked = MAG.STAN_MAGAZYNU != "Praca";
        if (deferralLocked)
            MSG_OSTRZEZENIE("Wybrany magazyn jest w stanie remanentu/bilansu.|"
                            "Można w nim wystawić tylko dokument MP odłożony w czasie!");
    } else if (may("DokMagMMOdlozony", target))
        MSG_INFORMACJA(withMissingRight("Brak uprawnień na dodawanie dokumentów MP w magazynie " + MAG.NAZWA
                                            + ".|Możesz wystawić tylko MP odłożone w czasie.",
                                        "DDokMag"));
    else {
        MSG_INFORMACJA(withMissingRight("Brak uprawnień na dodawanie dokumentów MP odłożonych w czasie w magazynie " + MAG.NAZWA + ".",
                                        "DokMagMMOdlozony"));
        targetRefused = true;
    }
    if (deferralLocked || deferralForced) MP_ODLOZONY = 1;
}

void Form::afterChoice(Pick pick)
{
    const bool hasContractor = DOKMAG.ID_KONTRAHENTA > 0;
    if (targetRefused || (!hasContractor && DOKMAG.ID_MAGAZYNU_DOCELOWEGO == 0)) return;
    creditAllows(Positions.limitLifted);
    if (KONTRAHENT_MAGAZYN == retailCustomer && GLO::ID_KONTR_SPRZEDAZY == 0) findRetailCustomer();
    if (hasContractor && pick == Pick::taken) contractorRemarks.carryInto(DOKMAG.UWAGI);
    createHeader();
    if (documentId() == 0) return;

    if (pick == Pick::taken) offerContractorPrices();
    refreshLastPrices(Positions);
    Reset();
    if (const OrderToRealize listed = std::exchange(order, {}); listed && Orders.REALIZACJAZAM.enabled()) {
        show();  // behind the questions of the realization
        Orders.realize(listed);
    }
    if (documentIs("WZ")) DodajDomyslnaDostaweDokumentu(documentId(), DocumentFamily::warehouse, DOKMAG.ID_KONTRAHENTA);
    if (pick == Pick::taken) takeDefaultReceiver();
    select(Positions.Rows);
}

void Form::offerContractorPrices()
{
    if (!Positions.any() || DOKMAG.ID_KONTRAHENTA <= 0) return;
    if (!settingOrAnswer("PrzelDokPoZmKontr", "Na dokumencie z wprowadzonymi pozycjami zmieniono kontrahenta.|"
                                              "Czy dla tego kontrahenta zaproponować ceny zgodnie z jego cennikiem?"))
        return;
    Commands.setListPrices(true);
}

void Form::showContacts()
{
    if (DOKMAG.ID_KONTRAHENTA > 0)
        KONTAKT_BRW(DOKMAG.ID_KONTRAHENTA, ContactRole::own, ContactAccess::readOnly, Counterpart.Value.password ? "" : counterpartName);
}

}
