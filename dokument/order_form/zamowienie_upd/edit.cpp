#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

// Not the number, which is checked at the approval, nor the lock and the sums, which are the server's.
WU_ZmienNaglowekZamowienia Edit::typed()
{
    WU_ZmienNaglowekZamowienia header;
    Record(header).copyFrom(ZAM.record());
    return header;
}

std::vector<Value> Edit::header()
{
    auto now = typed();
    now.ID_ZAMOWIENIA = 0;  // its birth changes nothing
    return Record(now).values();
}

bool Edit::ZapiszZmianyNaglowka()
{
    auto now = typed();
    if (!writable || Record(now).values() == written) return true;
    now.formerContractor = contractor;
    now.formerDay = day;
    const auto stored = records<WU_ZmienNaglowekZamowienia>(call(now));
    if (stored.empty()) return false;
    ZAM.record().copyFrom(stored[0]);
    contractor = ZAM.ID_KONTRAHENTA;
    day = ZAM.DATA;
    now = typed();
    written = Record(now).values();
    return true;
}

void Edit::PrzeliczSumyZamowienia()
{
    if (orderId() == 0) return;
    ZapiszZmianyNaglowka();
    const auto sums = tryRows<decimal, decimal, decimal, decimal>(
        writable ? "call WU_SumujZamowienie({})"
                 : "select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from ZAMOWIENIE where ID_ZAMOWIENIA={}",
        orderId());
    if (sums.failed) MSG_OSTRZEZENIE("Błąd wykonania sumowania dokumentu!|" + FILEERRORMSG());
    if (sums.empty()) return;
    std::tie(ZAM.WARTOSC_NETTO, ZAM.WARTOSC_BRUTTO, ZAM.WARTOSC_NETTO_WAL, ZAM.WARTOSC_BRUTTO_WAL) = sums[0];
    net = inCurrency() ? +ZAM.WARTOSC_NETTO_WAL : +ZAM.WARTOSC_NETTO;
    gross = inCurrency() ? +ZAM.WARTOSC_BRUTTO_WAL : +ZAM.WARTOSC_BRUTTO;
    vat = gross - net;
}

void Edit::refresh()
{
    hasPositions = one<bool>("select top 1 1 from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId());
    PrzeliczSumyZamowienia();
    reloads();
}

void Edit::positionsChanged()
{
    modified = true;
    refresh();
}

void Edit::watching(const std::string& select, const std::function<void()>& window)
{
    const auto before = database().run(select).rows;
    window();
    if (writable && database().run(select).rows != before) modified = true;
}

bool Edit::creditAllows(bool onlyRead)
{
    if (!fromCustomer() || inBuffer() || limitLifted) return true;
    // What was realized is owed for on its documents. An order that asks for no more than before is not held up.
    const auto open = one<Decimal<2>>("select total(WARTOSC_BRUTTO * (ZAMOWIONO - ZREALIZOWANO) / ZAMOWIONO) from POZYCJA_ZAMOWIENIA_V"
                                      " where ID_ZAMOWIENIA={} and ZAMOWIONO > ZREALIZOWANO",
                                      orderId());
    const bool asksNoMore = one<bool>("select 1 from T_ZAMOWIENIE where ID_ZAMOWIENIA={} and WARTOSC_BRUTTO>={} and ID_KONTRAHENTA={}",
                                      orderId(), ZAM.WARTOSC_BRUTTO, ZAM.ID_KONTRAHENTA);
    return KontrolaLimituKupieckiego(payer, LimitObject::order, ZAM.DATA, DocumentFamily::order, 0, open, onlyRead || asksNoMore,
                                     limitLifted);
}

}
