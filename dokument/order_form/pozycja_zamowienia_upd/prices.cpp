#include "dokument/order_form/pozycja_zamowienia_upd/fields.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/amounts.hpp"
#include "platform/tables/stawka_vat.hpp"

namespace order_form {

Prices::Prices(WINDOWMANAGER& window, Draft& draft) : Component(window), draft(draft) {}

Node Prices::place()
{
    return group(Whole, form(row(Name, Choose, ListCurrency, Source, stretch())),
                 formOf(2, row(Price, Currency), row(Vat, ChooseVat), OtherPrice, row(Discount, Percent, Convert), StorageNet, StorageGross,
                        DiscountedNet, DiscountedGross, NetValue, GrossValue));
}

void Prices::open()
{
    for (Entry* price : {&Price, &OtherPrice, &StorageNet, &StorageGross, &DiscountedNet, &DiscountedGross})
        price->picture = draft.terms.step == grosz ? "@n16_`2" : "@n16_`4";
    if (draft.terms.gross) std::swap(Price.caption, OtherPrice.caption);
    (draft.terms.gross ? StorageNet : StorageGross).disabled = true;
    Currency.hidden = !draft.terms.foreign;
}

void Prices::prepare()
{
    const bool markup = POZZ.NARZUT > 0;
    Source.caption = POZZ.ZNACZNIK_CENY == "k" ? "Cena z kartoteki" : priceSourceName(POZZ.ZNACZNIK_CENY);
    ListCurrency.hidden = draft.WAL_CENY.blank();
    Discount.disabled = Convert.disabled = draft.discountLocked || (POZZ.ZNACZNIK_CENY == "p" && !ART.PROMOCJA_RABAT);
    StorageNet.skipped = StorageGross.skipped = POZZ.PRZELICZNIK == 1;
    DiscountedNet.caption = markup ? "C. netto z narzutem" : "C. netto z rabatem";
    DiscountedGross.caption = markup ? "C. brutto z narzutem" : "C. brutto z rabatem";
}

byte Prices::takePrice()
{
    draft.notePriceByHand();
    draft.compute();
    return check();
}

byte Prices::takeOtherPrice()
{
    const bool reached = draft.terms.takeOtherPrice(draft.price, draft.otherPrice, POZZ.KOD_VAT);
    if (takePrice()) return notifyLevel;
    if (reached) return goOn;
    display().beep(150, 16);
    return notifyLevel;
}

void Prices::takeStoragePrice()
{
    draft.notePriceByHand();
    draft.takeStoragePrice();
}

void Prices::chooseVat()
{
    if (owner.acceptTyped()) return;
    VAT.KOD_VAT = POZZ.KOD_VAT;
    if (!picked(WYBIERZVAT)) return;
    POZZ.KOD_VAT = VAT.KOD_VAT;
    draft.compute();
    owner.select(OtherPrice);
}

void Prices::convertDiscount()
{
    if (owner.acceptTyped()) return;
    decimal percent = POZZ.NARZUT, price = draft.terms.gross ? draft.CENA_BRUTTO_ZRABATEM : draft.CENA_NETTO_ZRABATEM;
    PRZELICZNIKRABATU(percent, price, "cena", draft.terms.gross ? "Brutto" : "Netto");
    POZZ.NARZUT = percent;
    draft.compute();
}

void Prices::show(byte request)
{
    if (owner.acceptTyped()) return;
    ChosenPrice chosen{draft.net(), draft.gross()};
    const bool taken = picked(
        [&] { WYBIERZCENEARTYKULU(request, ART.ID_ARTYKULU, ZAM.ID_KONTRAHENTA, chosen, fromCustomer() ? "R" : "P", POZZ.PRZELICZNIK); });
    if (taken && request == selectRecord) draft.takeChosenPrice(chosen);
}

byte Prices::check()
{
    if (!fromCustomer()) return goOn;
    const decimal price = ROUND(draft.CENANETTOJM + draft.CENANETTOJM * POZZ.NARZUT / 100, grosz);
    const bool boughtInCurrency = draft.terms.foreign && ART.C_ZAKUPU_NETTO_WAL > 0 && ART.SYM_WAL == ZAM.SYM_WAL;
    const decimal purchase = boughtInCurrency ? +ART.C_ZAKUPU_NETTO_WAL : ROUND(ART.CENA_ZAKUPU_NETTO / draft.terms.rate, grosz);
    const bool tooLow = price < purchase && !draft.isPackaging() && settingIs("s", "CenaZakSprz", "Ostrzegaj");  // packaging is only lent
    const bool unmeant = draft.net() == 0 && POZZ.ZNACZNIK_CENY != "m";
    const auto stands = [&] {
        if (!tooLow) return !unmeant || confirmed("Czy zatwierdzić pozycję z ceną 0 ?");
        return price == agreed
               || surely("UWAGA!|Cena na pozycji zamówienia jest mniejsza niż cena zakupu netto w kartotece asortymentowej.|"
                         "Czy kontynuować wystawianie zamówienia? ");
    };
    if (!stands()) {
        if (Whole.visible()) owner.select(draft.terms.gross ? OtherPrice : Price);
        return notifyLevel;
    }
    if (tooLow) agreed = price;
    if (unmeant) POZZ.ZNACZNIK_CENY = "m";
    return goOn;
}

}
