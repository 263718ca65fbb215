#include "dokument/retail/desk/header.hpp"
#include "dokument/frame/discounts.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontrahent.hpp"

namespace retail_desk {

Header::Header(WINDOWMANAGER& window, Receipt& receipt, FormSlots& slots, Lines& lines, Terms& terms, const Bill& bill,
               const Options& options)
    : Component(window), receipt(receipt), slots(slots), lines(lines), terms(terms), bill(bill), options(options)
{
    Buyer.typing = false;
    Employee.Has.caption = "Pracownik (F8)";
    Buyer.Pick.skipped = Employee.Name.Pick.skipped = Employee.Has.skipped = Employee.Name.Value.skipped = true;
    Employee.Name.Value.width = 18;
    Employee.Name.Pick.tip = "F8 Wybór pracownika.";
    window.onKey(Key::F8, [this] {
        if (!owner.acceptTyped()) Employee.choose();
    });
    window.onKey(Key::Ctrl + 'N', [this] {
        if (!Mode.usable() || owner.acceptTyped()) return;
        Mode.choose(Mode.choice() % int(Mode.choices.size()) + 1);
        this->lines.recalculate();
    });
    Discount.onKey(Key::Enter, [this] {
        if (!owner.acceptTyped()) this->lines.focusStart();
    });
}

void Header::begin()
{
    remarks.emplace("PrzenosUwagiKonNaHan", "Czy przenieść uwagi z kartoteki kontrahenta na dokument handlowy?");
    remarks->recognizeIn(DOKH.UWAGI);
    givenTerms.reset();
    givenDiscount.reset();
    Employee.changed = false;
    show();
}

void Header::show()
{
    buyer = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_KONTRAHENTA);
    Employee.show();
}

void Header::follow()
{
    Number.disabled = receipt.numbering.automatic();
    Day.Value.disabled = bill.isOpen();
    Mode.disabled = DiscountByAmount.disabled = bill.isLineByLine();
    Discount.disabled = bill.isLineByLine();
    DiscountByAmount.hidden = !Discount.forbidden.empty();
}

bool Header::chooseBuyer(bool forInvoice)
{
    if (owner.acceptTyped()) return false;
    bool chosen = false;
    while (!chosen && slots.allow("WK1")) {
        chosen = pickContractorFor("Sprzedaż");
        slots.tell("WK2", slotFlag("$CzyWybranoKontr", chosen));
        if (!chosen) break;
        chosen = !forInvoice || KON.ID_KONTRAHENTA != GLO::ID_KONTR_SPRZEDAZY;
        if (!chosen) MSG_OSTRZEZENIE("Aby wystawić fakturę proszę wybrać innego kontrahenta niż Sprzedaż detaliczna!");
    }
    if (chosen && KON.ID_KONTRAHENTA != DOKH.ID_KONTRAHENTA)
        chosen = mayLeaveContractor(DocumentFamily::commercial, Receipt::id()) && takeBuyer();
    KON.read(DOKH.ID_KONTRAHENTA);
    lines.focusStart();
    return chosen;
}

void Header::giveTo(ref contractor)
{
    if (KON.read(contractor) == 0) takeBuyer();
}

// The one in KON. Terms and discount that came with the former buyer go with him, those that the cashier has given stay, the discount after
// a question where the buyer has one of his own. Lines that are on the printer keep their prices and their discount. False = the buyer stays.
bool Header::takeBuyer()
{
    const ref contractor = KON.ID_KONTRAHENTA;
    if (KON.read(DOKH.ID_KONTRAHENTA)) return false;
    // What the cashier has given stays his where it happens to agree with a buyer's.
    const std::pair presentTerms{CLIP(DOKH.FORMA_PLATNOSCI), DOKH.TERMIN_PLAT - DOKH.DATA_SPRZEDAZY};
    if (!terms.cameWithBuyer()) givenTerms = presentTerms;
    if (DOKH.NARZUT_RABAT != 0 && DOKH.NARZUT_RABAT != KON.DOMYSLNY_RABAT) givenDiscount = DOKH.NARZUT_RABAT;
    const bool hisTerms = givenTerms != presentTerms, hisDiscount = givenDiscount != DOKH.NARZUT_RABAT;
    if (KON.read(contractor)) return false;
    DOKH.ID_KONTRAHENTA = contractor;
    if (hisTerms) DOKH.FORMA_PLATNOSCI = Receipt::usualForm();
    terms.forgetLimit();
    terms.followContractor(!hisTerms);
    show();
    const decimal usual = KON.DOMYSLNY_RABAT;
    const auto another = [&] { return usual != 0 && usual != DOKH.NARZUT_RABAT && contractorsHaveDiscounts(); };
    if (!bill.isOpen() && (hisDiscount || (another() && prefersContractorsDiscount(DOKH.NARZUT_RABAT)))) terms.takeDiscount();
    Receipt::storeHeader();
    if (!bill.isOpen() && lines.List.any()) {
        if (settingOrAnswer("PrzelDokPoZmKontr", "Na dokumencie z wprowadzonymi pozycjami zmieniono kontrahenta.|"
                                                 "Czy dla tego kontrahenta zaproponować ceny zgodnie z jego cennikiem?"))
            lines.Commands.setListPrices(true);
        lines.giveDiscount();
    }
    terms.withinLimit();
    carryRemarks();
    Receipt::storeHeader();
    return true;
}

// They are meant for commercial documents, so a bare issue gives them back.
void Header::carryRemarks()
{
    if (KON.read(DOKH.ID_KONTRAHENTA)) return;
    if (options.issueOnly()) KON.UWAGI.clear();
    remarks->carryInto(DOKH.UWAGI);
    KON.read(DOKH.ID_KONTRAHENTA);
}

void Header::dayTyped()
{
    Receipt::followIssueDay();
    lines.List.refresh();
}

void Header::convertDiscount()
{
    if (owner.acceptTyped()) return;
    decimal percent = DOKH.NARZUT_RABAT,
            value = one<decimal>("select dbo.HX_Func_WartoscDoRabatu({},0,{})", Receipt::id(), DOKH.OBLICZANIE_WG_CEN);
    PRZELICZNIKRABATU(percent, value, "wartość", DOKH.OBLICZANIE_WG_CEN);
    if (GLOBALRESPONSE != completed) return;
    DOKH.NARZUT_RABAT = percent;
    lines.applyDiscount();
}

void Header::editRemarks()
{
    if (owner.acceptTyped() || !Receipt::storeHeader()) return;
    if (UWAGIDOKUMENTU(MarkKind::commercialDocuments, DOKH.ID_TYPU, Receipt::id()) == 1)
        DOKH.UWAGI = one<std::string>("select UWAGI from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", Receipt::id());
}

void Header::editFields()
{
    KLASYFIKATORY_OKNO("Dokument_handlowy", "id_dokumentu_handlowego", Receipt::id(), receipt.fields, insertRecord);
    if (GLOBALRESPONSE == completed) receipt.storeFields();
}

}
