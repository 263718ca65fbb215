#include "dokument/order_form/zamowienie_upd/discount.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/services/amounts.hpp"
#include "platform/tables/kontrahent.hpp"

namespace order_form {
namespace {
using prices::Joining;

class WayOfDiscount final : public WINDOWMANAGER {
public:
    explicit WayOfDiscount(decimal percent)
        : WINDOWMANAGER("ZapytajoRabat", percent < 0 ? "Sposób zmiany rabatu" : "Sposób zmiany narzutu"), less(percent < 0)
    {
        const std::string change = "zmień na " + replaced(textOf(toValue(Decimal<2>(percent))), ".", ",");
        Prompt.caption =
            less ? "Wybierz sposób zmiany rabatu na pozycjach zamówienia:" : "Wybierz sposób zmiany narzutu na pozycjach zamówienia:";
        All.caption = change + " % dla wszystkich pozycji";
        Zeros.caption = change + " % dla pozycji gdy " + (less ? "rabat" : "narzut") + " = 0 %";
        Both.caption = less ? "kumuluj z istniejącym na pozycji rabatem" : "kumuluj z istniejącym na pozycji narzutem";
        FirstField = way == byte(Joining::compounds) ? &Both : way == byte(Joining::fillsZeros) ? &Zeros : &All;
        layout(column(Prompt, All, Zeros, Both, Buttons));
    }
    byte way = byte(discountWay());
private:
    byte TakeCloseEvent() override
    {
        if (Response != completed) MSG_OSTRZEZENIE(less ? "Uwaga! Rabat nie zostanie zmieniony!" : "Uwaga! Narzut nie zostanie zmieniony!");
        return goOn;
    }
    const bool less;
    Label Prompt{*this, ""};
    Radio All{*this, "", way, byte(Joining::replaces)};
    Radio Zeros{*this, "", way, byte(Joining::fillsZeros)};
    Radio Both{*this, "", way, byte(Joining::compounds)};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

// True: discountWay() is the chosen one.
bool ZapytajoRabat(decimal percent)
{
    WayOfDiscount window{percent};
    if (window.Run() != completed) return false;
    discountWay() = Joining(window.way);
    return true;
}

// Over positions `p`.
std::string keepsSpecialPrice() { return sqlText("{} and p.ZNACZNIK_CENY in ('p', 'i', 'g')", settingIs("s", "DeaktywCenIndPromo")); }

bool ZmienRabatPozycjiZamowienia(Joining way)
{
    const decimal percent = ZAM.RABAT_NARZUT;
    const std::string changed = way == Joining::compounds
                                    ? sqlText("round(NARZUT + ({}) + round(NARZUT * ({}) / 100.0, 2), 4)", percent, percent)
                                : way == Joining::fillsZeros ? sqlText("case NARZUT when 0 then {} else NARZUT end", percent)
                                                             : sqlText("{}", percent);
    return runSql(std::string("update POZYCJA_ZAMOWIENIA as p set NARZUT = case when not ") + prices::takesDiscounts + " then 0" + " when "
                  + keepsSpecialPrice() + " then NARZUT else " + changed + sqlText(" end where ID_ZAMOWIENIA={}", orderId())
                  + orders::changeablePositions(database(), ZAM))
        .has_value();
}

}

void Discount::prepare()
{
    Percent.disabled = !edit.writable;
    Convert.hidden = !Percent.enabled() || !maySeePrices();
    Configure.disabled = !edit.writable;
}

void Discount::ZmianaRabatuNaPozycjach()
{
    if (ZAM.RABAT_NARZUT < -100) {
        ZAM.RABAT_NARZUT = applied;
        return WALIDACJA("Rabat nie może być większy niż 100%!", &Percent);
    }
    if (edit.net > 0) applyChosenWay();
    else applied = ZAM.RABAT_NARZUT;
}

void Discount::applyChosenWay()
{
    if (ZAM.RABAT_NARZUT == applied) return;
    if (!ZapytajoRabat(ZAM.RABAT_NARZUT)) ZAM.RABAT_NARZUT = applied;
    else if (ZmienRabatPozycjiZamowienia(discountWay())) {
        applied = ZAM.RABAT_NARZUT;
        edit.positionsChanged();
    } else {
        MSG_OSTRZEZENIE("Błąd przy zmianie rabatu dla pozycji zamówienia!");
        ZAM.RABAT_NARZUT = applied;
    }
}

std::optional<Decimal<2>> Discount::agreedWithContractor() const
{
    const Decimal<2> given = ZAM.RABAT_NARZUT, usual = KON.DOMYSLNY_RABAT;
    if (!fromCustomer() || given == 0 || usual == 0 || given == usual) return {};
    return confirmed("Domyślny narzut/rabat kontrahenta|jest inny niż na dokumencie!|Czy zmienić?") ? usual : given;
}

void Discount::takeContractors()
{
    if (ZAM.RABAT_NARZUT == 0) applied = 0;
    else ZmianaRabatuNaPozycjach();
}

void Discount::convert()
{
    if (owner.acceptTyped()) return;
    const std::string worth = std::string(isGross() ? "p.WARTOSC_BRUTTO" : "p.WARTOSC_NETTO") + (inCurrency() ? "_WAL" : "");
    decimal percent = ZAM.RABAT_NARZUT,
            value = one<decimal>("select round(total(" + worth + "), 2) from POZYCJA_ZAMOWIENIA_V p where p.ID_ZAMOWIENIA={} and not ("
                                     + keepsSpecialPrice() + ") and " + prices::takesDiscounts,
                                 orderId());
    PRZELICZNIKRABATU(percent, value, "wartość", isGross() ? "Brutto" : "Netto");
    ZAM.RABAT_NARZUT = percent;
    applyChosenWay();
}

void Discount::configure()
{
    if (!owner.acceptTyped()) ZapytajoRabat(ZAM.RABAT_NARZUT);
}

}
