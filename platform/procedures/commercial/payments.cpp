#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/prepayments.hpp"

namespace invoices::payments {
namespace {
using settlements::ofInvoice, settlements::Sum;

struct Cost : Group {
    COLUMN(ref,         ID_KOSZTU);
    COLUMN(ref,         ID_PLATNIKA);
    COLUMN(std::string, NUMER);
    COLUMN(std::string, FORMA_PLAT);
    COLUMN(date,        DATA_WYST_FAK);
    COLUMN(date,        TERMIN_PLAT);
    COLUMN(decimal,     amount);
};

Sum lessOthersCosts(Server& db, const Invoice& h, warehouse::Totals value)
{
    const warehouse::Totals others = vat::sumOf(vat::costsOf(db, h, " and BEZ_WPLYWU_NA_VAT = 0 and ID_PLATNIKA > 0"));
    value.base += others.base * -1;
    value.currency += others.currency * -1;
    return h.isSelfAssessed() ? Sum{value.base.net, value.currency.net} : Sum{value.base.gross, value.currency.gross};
}

void settleCosts(Server& db, const Invoice& h)
{
    // A correction owes only what it adds to a cost.
    const std::string value = "(ILOSC <> 0) * case ROZRACH_NB when 1 then WARTOSC_BRUTTO else WARTOSC_NETTO end";
    const std::string owed = "from (select *, round(" + value + " - (select total(" + value
                             + ") from KOSZT_DOK_HANDL where ID_KOSZTU = k.ID_KOSZTU_KORYGOWANEGO), 2) as amount from KOSZT_DOK_HANDL k"
                             + h.where() + " and ID_PLATNIKA > 0) where amount <> 0";
    for (ref gone : readIds(db,
                            "select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {} and ID_POZYCJI > 0"
                            " and ID_POZYCJI not in (select ID_KOSZTU "
                                + owed + ")",
                            h.id()))
        prepayments::removeSettlement(db, gone);
    const bool inCurrency = h.DOK_WAL && !h.POZ_KOSZTOWE_BAZOWE;
    for (const Cost& c : readAll<Cost>(db, owed))
        settlements::store(db, {ofInvoice, h.id(), h.ID_FIRMY, h.ID_MAGAZYNU, c.ID_PLATNIKA, c.NUMER,
                                c.DATA_WYST_FAK ? c.DATA_WYST_FAK : h.DATA_WYSTAWIENIA, c.TERMIN_PLAT, c.FORMA_PLAT,
                                inCurrency ? Sum{-money(c.amount * h.costRate), -c.amount} : Sum{-c.amount}, inCurrency ? h.currency() : "",
                                c.ID_KOSZTU});
}

// Whoever pays a document pays its corrections, which cannot choose another.
void givePayerToCorrections(Server& db, const Invoice& h)
{
    for (ref id : readIds(db,
                          "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO = {} and DOK_KOREKTY = 1"
                          " and coalesce(ID_PLATNIKA, ID_KONTRAHENTA) <> {}",
                          h.id(), h.payer)) {
        updateRow(db, "DOKUMENT_HANDLOWY", id, {{"ID_PLATNIKA", h.payer}});
        settle(db, readInvoice(db, id));
    }
}

decimal listedPayments(Server& db, const Invoice& h)
{
    return db.value<decimal>("select round(total(KWOTA), 2) from ZAPLATA_WIELO_WAL" + h.where());
}
}

Sum dueFor(Server& db, const Invoice& h) { return lessOthersCosts(db, h, vat::sumOf(vat::entriesOf(db, h))); }

// What payments that came before may cover.
static decimal leftOfDeposits(Server& db, const Invoice& h)
{
    const decimal deposits = std::max(0.0, settlements::paidDeposits(db, h.id()));
    if (h.isAdvance()) return money(vat::sumOf(advances::rest(db, h)).gross - deposits);
    const Sum due = dueFor(db, h);
    return money((h.DOK_WAL ? due.currency : due.base) - deposits);
}

void takeAdvancesOfOrders(Server& db, ref invoice)
{
    const Invoice h = readInvoice(db, invoice);
    if (!h.hasSettlement() || h.inCorrectionChain()) return;
    prepayments::linkThoseOfOrders(db, invoice, h.payer, h.sells(), h.currency(), leftOfDeposits(db, h));
}

void recordPaidAtOnce(Server& db, const Invoice& h, decimal amount)
{
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(),
              {{"ZALICZKA", h.ZALICZKA},
               {"ZAPLACONO", h.DOK_WAL ? money((h.ZALICZKA + amount) * h.PRZELICZNIK_WAL) : money(h.ZALICZKA + amount)},
               {"ZAPLACONO_WAL", h.DOK_WAL ? money(h.ZALICZKA + amount) : 0}});
}

// A changed document may ask for less than was linked to it.
static decimal mostLinked(Server& db, const Invoice& h)
{
    constexpr decimal all = 1e12;
    if (h.isAdvance() || h.inCorrectionChain() || !anyRow(db, "from INTER_FIN_ROZRACH where ID_FAKTURY = {}", h.id())) return all;
    const ref settlement = settlements::find(db, ofInvoice, h.id());
    return money(leftOfDeposits(db, h) - (settlement ? settlements::paidDirectly(db, settlement) : 0));
}

void recordLinked(Server& db, Invoice& h)
{
    if (!h.hasSettlement()) prepayments::releaseAll(db, h.id());
    const decimal before = h.ZALICZKA;
    const bool isNew = h.FLAGA_STANU == warehouse::added;
    h.ZALICZKA = prepayments::approveEdit(db, h.id(), h.sells(), h.currency(), mostLinked(db, h));
    if (h.isAdvance() && isNew) {
        const decimal listed = listedPayments(db, h);
        const decimal most = vat::sumOf(advances::rest(db, h)).gross;
        h.ownGross = listed > 0 ? std::min(most, money(listed + h.ZALICZKA)) : money(h.paidAtOnce + h.ZALICZKA);
        if (h.ZALICZKA_ODROCZONA) h.paidAtOnce = 0;
    } else if (h.isAdvance() && !h.ZALICZKA_ODROCZONA) h.ownGross = money(h.ownGross - before + h.ZALICZKA);
    recordPaidAtOnce(db, h, h.paidAtOnce);
}

void settle(Server& db, const Invoice& h)
{
    if (!h.hasSettlement()) {
        prepayments::releaseAll(db, h.id());
        if (settlements::find(db, ofInvoice, h.id()))
            updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"ZALICZKA", 0}, {"ZAPLACONO", 0}, {"ZAPLACONO_WAL", 0}});
        return prepayments::removeSettlements(db, h.id());
    }
    auto [net, gross, currencyNet, currencyGross] =
        db.select<decimal, decimal, decimal, decimal>(
              "select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL from DOKUMENT_HANDLOWY" + h.where())
            .at(0);
    const Sum due = lessOthersCosts(db, h, {{net, gross}, {currencyNet, currencyGross}});
    const int sign = h.sells() ? 1 : -1;
    ref settlement = settlements::store(db, {ofInvoice,
                                             h.id(),
                                             h.ID_FIRMY,
                                             h.ID_MAGAZYNU,
                                             h.payer,
                                             h.NUMER,
                                             h.DATA_WYSTAWIENIA,
                                             h.TERMIN_PLAT,
                                             h.FORMA_PLATNOSCI,
                                             {sign * due.base, sign * due.currency},
                                             h.currency(),
                                             0,
                                             h.sells()});
    prepayments::use(db, h.id(), settlement);
    if (!h.sells()) settleCosts(db, h);
    givePayerToCorrections(db, h);
}

void taxWhenPaid(Server& db, ref settlement)
{
    const ref invoice = db.value<ref>(
        "select h.ID_DOKUMENTU_HANDLOWEGO from ROZRACHUNEK r cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU"
        " where r.ID_ROZRACHUNKU = {} and r.TYP_DOK = 'h' and h.TRYBREJESTRACJI = {} and h.ZALICZKA_ODROCZONA = 1 and"
        " h.FLAGA_STANU = EditState::atRest",
        settlement, +advance);
    if (!invoice || readInvoice(db, invoice).inCorrectionChain()) return;
    const auto came = db.value<date>("select min(f.DATA) from INTER_FIN_ROZRACH i cross join DOKUMENT_FINANSOWY f"
                                     " on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where i.ID_ROZRACHUNKU = {}",
                                     settlement);
    if (!came) return;
    updateRow(db, "DOKUMENT_HANDLOWY", invoice, {{"DATA_SPRZEDAZY", came}});
    const Invoice h = readInvoice(db, invoice);
    vat::store(db, h, vat::entriesOf(db, h));
}

void payAtOnce(Server& db, const Invoice& h, decimal amount, const settlements::Cashier& from)
{
    const ref settlement = settlements::find(db, ofInvoice, h.id());
    if (!settlement || settlements::paidDirectly(db, settlement) != 0) return;
    const bool books = h.isAdvance() ? !h.ZALICZKA_ODROCZONA : settlements::areAutomatic(db, h.ID_FIRMY);
    settlements::Cashier cashier = from;
    const bool ofReceipt = h.firstSignature == "PR" || h.firstSignature == "PM";  // or its correction
    cashier.collects = ofReceipt && settlements::collectsReceipts(db, h.ID_FIRMY, h.payer);
    if (books && !h.DOK_WAL && listedPayments(db, h) > 0) settlements::payAsListed(db, settlement, h.where(), h.isAdvance(), cashier);
    else if (books) {
        settlements::Payment payment{settlements::meansOf(db, h.ID_FIRMY, h.FORMA_PLATNOSCI), CLIP(h.FORMA_PLATNOSCI)};
        // Beside a form that pays later only what was entered on the document is money in hand; an advance has come by its form.
        if (payment.means == settlements::Means::later) {
            amount = std::min(amount, h.paidAtOnce);
            payment.means = h.isAdvance() ? settlements::Means::other : settlements::Means::cash;
        }
        if (!h.DOK_KOREKTY || h.ownGross >= 0) settlements::pay(db, settlement, amount, payment, cashier);
        else if (amount > 0) settlements::giveBack(db, settlement, payment, cashier);
    }
    const decimal paid = settlements::paidDirectly(db, settlement);
    recordPaidAtOnce(db, h, h.DOK_KOREKTY ? std::min(paid, std::fabs(h.ownGross)) : paid);  // it may have settled others too
}
}
