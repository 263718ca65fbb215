#include "dokument/order_form/zamowienie_upd/currency.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/answers.hpp"
#include "platform/services/dates.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/waluty.hpp"

namespace order_form {
namespace {

std::string foreign(text symbol) { return same(CLIP(symbol), CLIP(GLO::WAL_BAZOWA)) ? "" : CLIP(symbol); }

std::string usualOf(ref contractor)
{
    return foreign(one<std::string>("select DOM_SYM_WAL from KONTRAHENT where ID_KONTRAHENTA={}", contractor));
}

date proposedRateDay()
{
    const date working = settingIs("s", "PropKursDzienRob") ? PODAJOSTATNIDZIENROBOCZY(ZAM.DATA) : date();
    return working > 0 ? working : ZAM.DATA;
}

}

Currency::Currency(Window& window, Edit& edit, Handler switched) : Component(window), edit(edit), switched(std::move(switched))
{
    Symbol.typing = false;
    Symbol.Pick.tip = "Wybierz walutę i kurs";
}

void Currency::open()
{
    ZAMWAL = inCurrency();
    SYMWAL = ZAM.SYM_WAL;
    PRZELICZNIKWAL = ZAMWAL ? +ZAM.PRZELICZNIK_WAL : 0;
    DATAKURSWAL = ZAM.DATA_KURS_WAL;
}

void Currency::prepare()
{
    Whole.hidden = !ZAMWAL;
    On.disabled = Symbol.Value.disabled = !edit.writable;
    Rate.disabled = Day.Value.disabled = !edit.writable || SYMWAL.blank();
}

bool Currency::complete() const
{
    if (!ZAMWAL || (!SYMWAL.blank() && PRZELICZNIKWAL > 0)) return true;
    MSG_OSTRZEZENIE(SYMWAL.blank() ? "Proszę wprowadzić walutę zamówienia!" : "Proszę wprowadzić przelicznik waluty zamówienia!");
    return false;
}

void Currency::readRate() { PRZELICZNIKWAL = WAL_POBIERZPRZELICZNIK("", SYMWAL, DATAKURSWAL); }

void Currency::propose(text currency)
{
    ZAMWAL = 1;
    SYMWAL = currency;
    DATAKURSWAL = proposedRateDay();
    if (!SYMWAL.blank()) readRate();
}

bool Currency::fixedByAdvances(text currency)
{
    if (ZAM.ZALICZKA == 0 || same(CLIP(currency), CLIP(ZAM.SYM_WAL))) return false;
    MSG_OSTRZEZENIE(currency.empty() ? "Nie można zmienić waluty zamówienia dopóki podczepione są zaliczki w walucie!"
                                     : "Nie można zmienić waluty zamówienia jeśli podczepione zostały zaliczki w innej walucie!");
    open();
    return true;
}

// Without a rate nothing can be converted: the order stays as it is priced, and takes no position, until one is given.
void Currency::apply(Keeps keeps)
{
    const bool on = ZAMWAL && !SYMWAL.blank(), other = !same(CLIP(SYMWAL), CLIP(ZAM.SYM_WAL));
    if (on && !complete()) return;
    const decimal rate = on ? +PRZELICZNIKWAL : 1;
    if (orderId() > 0) {
        // The procedure keeps the prices in the currency when the two rates are equal.
        edit.ZapiszZmianyNaglowka();
        if (!runOrWarn("call WU_PrzeliczWalutyPozycjiZamowienia({},{},{},{},{},{})", orderId(), CLIP(SYMWAL), on, DATAKURSWAL, rate,
                       keeps == Keeps::currencyPrices ? rate : +ZAM.PRZELICZNIK_WAL))
            return open();
    }
    ZAM.DOK_WAL = on;
    ZAM.SYM_WAL = SYMWAL;
    ZAM.PRZELICZNIK_WAL = rate;
    ZAM.DATA_KURS_WAL = on ? DATAKURSWAL : date();
    if (other) switched(owner);
    if (orderId() > 0) edit.positionsChanged();
}

void Currency::toggled()
{
    if (ZAMWAL) {
        const auto usual = usualOf(ZAM.ID_KONTRAHENTA);
        propose(usual.empty() ? foreign(POBIERZPARAMKONF("s", "WalDomDokWal")) : usual);
    } else SYMWAL.clear();
    if (fixedByAdvances(CLIP(SYMWAL))) return;
    apply(Keeps::basePrices);
    prepare();
    if (ZAMWAL && SYMWAL.blank()) owner.select(Symbol.Pick);
}

void Currency::takeContractors(ref former)
{
    const std::string usual = foreign(KON.DOM_SYM_WAL);
    if (!fromCustomer() || usual == CLIP(SYMWAL) || usualOf(former) != CLIP(SYMWAL) || fixedByAdvances(usual)) return;
    if (!usual.empty()) propose(usual);
    else {
        ZAMWAL = 0;
        SYMWAL.clear();
    }
    apply(Keeps::basePrices);
}

// The rate goes with its day, and stays where the new one has none; the prices agreed in the currency stay.
void Currency::followOrderDay()
{
    if (!ZAMWAL || !settingIs("s", "PropKursDzienRob") || DATAKURSWAL == proposedRateDay()) return;
    const std::tuple before{DATAKURSWAL, PRZELICZNIKWAL};
    DATAKURSWAL = proposedRateDay();
    if (SYMWAL.blank()) return;
    readRate();
    if (PRZELICZNIKWAL == 0 && std::get<1>(before) > 0) std::tie(DATAKURSWAL, PRZELICZNIKWAL) = before;
    applyRateOfDay();
}

void Currency::applyRateOfDay() { apply(same(CLIP(SYMWAL), CLIP(ZAM.SYM_WAL)) ? Keeps::currencyPrices : Keeps::basePrices); }

void Currency::choose()
{
    GLOBALREQUEST = selectRecord;
    WAL.SYM_WALUTY = SYMWAL;
    WALUTY_BRW();
    const std::string chosen = foreign(WAL.SYM_WALUTY);
    if (GLOBALRESPONSE != completed || fixedByAdvances(chosen)) return;
    SYMWAL = chosen;
    ZAMWAL = !chosen.empty();
    if (ZAMWAL) readRate();
    const bool asks = ZAMWAL && chosen != CLIP(ZAM.SYM_WAL) && edit.net != 0 && PRZELICZNIKWAL > 0;
    convert(asks, "Czy przeliczyć ceny walutowe dla wybranej waluty " + chosen + "?");
}

void Currency::convert(bool asks, text question)
{
    const auto converts = asks ? answered(question) : true;
    if (!converts) return open();
    apply(*converts ? Keeps::basePrices : Keeps::currencyPrices);
}

void Currency::rateTyped()
{
    convert(PRZELICZNIKWAL > 0 && ZAM.PRZELICZNIK_WAL != 1 && edit.net != 0, "Czy przeliczyć ceny walutowe wg podanego kursu?");
}

void Currency::dayTyped()
{
    if (confirmed("Czy pobrać aktualny przelicznik z tabeli kursów walut?")) readRate();
    applyRateOfDay();
}

}
