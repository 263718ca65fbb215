// A payment that was entered wrongly is taken back while nothing stands on it, and an overpayment is given back.
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/prepayments.hpp"

namespace invoices::payments {
namespace {
struct TakingBack : Group {
    COLUMN(ref, payment);
    COLUMN(ref, user);
    COLUMN(ref, settlement, "optional");  // of a collected payment only what it holds for this one
};

struct Tie : Group {
    COLUMN(ref,         settlement, "= r.ID_ROZRACHUNKU");
    COLUMN(ref,         invoice, "= iif(r.TYP_DOK = 'h', r.ID_DOKUMENTU, 0)");
    COLUMN(ref,         order, "= i.ID_ZAMOWIENIA");
    COLUMN(bool,        free, "= i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement");
    COLUMN(std::string, builtUpon, "= case when r.ID_NAG_DOK_F is not null then 'Płatność zarejestrował program księgowy!'"
        " when i.ID_FAKTURY > 0 then 'Płatność rozlicza dokument ' || (select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO ="
        " i.ID_FAKTURY) || '!|Proszę ją najpierw od niego odłączyć.'"
        " when r.TYP_DOK = 'h' and exists (select 1 from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU and"
        " TRYBREJESTRACJI = Registration::advance) then 'Z tej wpłaty powstała faktura zaliczkowa ' || r.NUMER || '!'"
        " when i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement and exists (select 1 from INTER_FIN_ROZRACH w"
        " where w.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and w.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement)"
        " then 'Część tej płatności została już zwrócona!' else '' end");
};

// More cannot have gone back than came.
void refuseStrayRefund(Server& db, ref settlement)
{
    if (settlements::paidTowards(db, settlement) < 0)
        throw Refusal("Z tej płatności wydano już resztę albo zwrot!|Proszę najpierw cofnąć tamten dokument.");
}

Rows takeBack(Server& db, const TakingBack& a)
{
    std::string taken = sqlText(" where ID_DOKUMENTU_FINANSOWEGO = {}", a.payment);
    if (a.settlement && settlements::isCollected(db, a.payment)) taken += sqlText(" and +ID_ROZRACHUNKU = {}", a.settlement);
    const auto ties = readAll<Tie>(db, "from (select * from INTER_FIN_ROZRACH" + taken
                                           + ") i cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU");
    if (ties.empty()) throw Refusal("Nie znaleziono płatności. Mogła zostać usunięta przez innego użytkownika!");
    for (const Tie& tie : ties)
        if (!tie.builtUpon.empty()) throw Refusal(tie.builtUpon);
    const auto [company, place, number] = db.select<ref, ref, std::string>("select ID_FIRMY, ID_MAGAZYNU, NUMER from DOKUMENT_FINANSOWY"
                                                                           " where ID_DOKUMENTU_FINANSOWEGO = {}",
                                                                           a.payment)
                                              .at(0);
    for (const Tie& tie : ties)
        if (tie.order) prepayments::unlinkFromOrder(db, tie.settlement, tie.order);
    db.execute("delete from INTER_FIN_ROZRACH" + taken);
    settlements::dropOrLower(db, a.payment);
    for (const Tie& tie : ties) {
        if (tie.free) {
            db.execute("delete from ROZRACHUNEK where ID_ROZRACHUNKU = {}", tie.settlement);
            continue;
        }
        settlements::countPaid(db, tie.settlement);
        refuseStrayRefund(db, tie.settlement);
        if (!tie.invoice) continue;
        const Invoice h = readInvoice(db, tie.invoice);
        recordPaidAtOnce(db, h, std::min(h.paidAtOnce, std::max(0.0, settlements::paidDirectly(db, tie.settlement))));
    }
    db.run(call(HX_ZapiszDoLogu{.company = company,
                                .warehouse = place,
                                .user = a.user,
                                .row = a.payment,
                                .table = "DOKUMENT_FINANSOWY",
                                .request = 3,
                                .label = number,
                                .description = "Cofnięcie płatności"}));
    return {};
}

struct GivingBack : Group {
    COLUMN(ref,      settlement);
    COLUMN(decimal,  amount);  // in its currency
    COLUMN(decimal,  rate);    // of the day, for a currency
    COLUMN(Text<50>, form);
    COLUMN(date,     day);
    COLUMN(ref,      till);
    COLUMN(ref,      user);
};

Rows giveBack(Server& db, const GivingBack& a)
{
    const auto found = db.select<ref, bool, bool, int>(
        "select ID_FIRMY, TYP_DOK = 'f', SYM_WAL <> '', KIERUNEK_ZAPLATY from ROZRACHUNEK where ID_ROZRACHUNKU = {}", a.settlement);
    if (found.empty()) throw Refusal("Nie znaleziono rozrachunku!");
    const auto [company, free, currency, side] = found[0];
    if (currency && a.rate <= 0) throw Refusal("Nie podano kursu waluty z dnia zwrotu!");
    if (free ? side < 0 : side > 0) settlements::refuseBeyondCard(db, a.settlement, a.amount, a.form);
    const settlements::Means means = settlements::meansOf(db, company, a.form);
    const settlements::Payment how{means == settlements::Means::later ? settlements::Means::other : means, CLIP(a.form)};
    const auto employee = db.value<ref>("select ID_PRACOWNIKA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", a.user);
    const settlements::Cashier cashier{.till = a.till, .user = a.user, .employee = employee, .day = a.day};
    if (free) prepayments::giveBack(db, a.settlement, a.amount, a.rate, how, cashier);
    else settlements::returnOverpaid(db, a.settlement, a.amount, a.rate, how, cashier);
    return {};
}

const Procedure registered[] = {{"HX_CofnijPlatnosc", takeBack}, {"HX_ZwrocNadplate", giveBack}};
}
}
