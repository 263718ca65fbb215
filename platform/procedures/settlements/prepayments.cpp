#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/values/pictures.hpp"
#include <algorithm>

namespace prepayments {
namespace {
using settlements::Sum, settlements::symbolOfMoney;

constexpr text ties = "INTER_FIN_ROZRACH";
enum Kind { advance = 1, otherPayment = 2 };

struct Prepayment : Group {
    COLUMN(ref,         tie, "= i.ID_POWIAZANIA");
    COLUMN(ref,         settlement, "= i.ID_ROZRACHUNKU");
    COLUMN(ref,         payment, "= i.ID_DOKUMENTU_FINANSOWEGO");
    COLUMN(ref,         invoice, "= i.ID_FAKTURY");
    COLUMN(ref,         order, "= i.ID_ZAMOWIENIA");
    COLUMN(int32,       state, "= i.FLAGA_STANU");
    COLUMN(bool,        received, "= r.RODZAJ = 'Z'");
    COLUMN(bool,        other, "= r.ID_NAG_DOK_F is not null");
    COLUMN(std::string, currency, "= rtrim(r.SYM_WAL)");
    COLUMN(decimal,     base, "= i.KWOTA");
    COLUMN(decimal,     inCurrency, "= i.KWOTA_WAL");

    decimal amount() const { return currency.empty() ? base : inCurrency; }
};
// A part that was given back is no longer free.
const std::string notReturned = " and not exists (select 1 from INTER_FIN_ROZRACH w where w.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU and"
                                " w.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement)";
const std::string fromTies = "from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU"
                             " where i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement and ";

Prepayment read(Server& db, ref settlement)
{
    auto found = readOne<Prepayment>(db, fromTies + "i.ID_ROZRACHUNKU = {}" + notReturned, settlement);
    if (!found) throw Refusal("Nie znaleziono płatności. Mogła zostać usunięta przez innego użytkownika!");
    return *found;
}

std::vector<Prepayment> linkedTo(Server& db, ref invoice)
{
    return readAll<Prepayment>(db, fromTies + "i.ID_FAKTURY = {} order by 1", invoice);
}

void setAmount(Server& db, ref settlement, const Sum& sum)
{
    db.execute("update INTER_FIN_ROZRACH set KWOTA = {}, KWOTA_WAL = {} where ID_ROZRACHUNKU = {}", sum.base, sum.currency, settlement);
    updateRow(db, "ROZRACHUNEK", settlement,
              {{"DO_ZAPLATY", sum.base},
               {"DO_ZAPLATY_WAL", sum.currency},
               {"POZOSTALO", sum.base},
               {"POZOSTALO_WAL", sum.currency},
               {"ROZLICZONY", 0}});
}

void countAsUsed(Server& db, ref settlement)
{
    updateRow(db, "ROZRACHUNEK", settlement, {{"POZOSTALO", 0}, {"POZOSTALO_WAL", 0}, {"ROZLICZONY", 2}});
}

// What is above the amount becomes a free payment, which is answered.
ref cutTo(Server& db, const Prepayment& p, decimal amount)
{
    amount = money(amount);
    if (amount <= 0 || amount > p.amount()) throw Refusal("Nie można zwiększyć kwoty rozliczenia ponad kwotę rozrachunku płatności!");
    if (amount == p.amount()) return {};
    const Sum kept = p.currency.empty() ? Sum{amount} : Sum{money(p.base * amount / p.inCurrency), amount};
    ref rest = copyRow(db, "ROZRACHUNEK", p.settlement, {});
    copyRow(db, ties, p.tie, {{"ID_ROZRACHUNKU", rest}, {"ID_FAKTURY", 0}, {"FLAGA_STANU", +stored}});
    setAmount(db, rest, {money(p.base - kept.base), money(p.inCurrency - kept.currency)});
    setAmount(db, p.settlement, kept);
    return rest;
}

// Answers the settlement of all that is free.
ref joinFreeParts(Server& db, const Prepayment& p)
{
    const auto parts = readAll<Prepayment>(
        db, fromTies + "i.ID_DOKUMENTU_FINANSOWEGO = {} and +i.ID_FAKTURY = 0 and +i.ID_ZAMOWIENIA is {}" + notReturned + " order by 1",
        p.payment, p.order);
    Sum whole;
    for (const Prepayment& part : parts) {
        whole = {money(whole.base + part.base), money(whole.currency + part.inCurrency)};
        if (part.tie != parts[0].tie) settlements::remove(db, part.settlement);
    }
    if (parts.empty()) return {};
    setAmount(db, parts[0].settlement, whole);
    return parts[0].settlement;
}

void release(Server& db, const Prepayment& p)
{
    db.execute("delete from DOK_ROZLICZ_TMP where ID_DOKUMENTU_HANDLOWEGO = {} and ID_ROZRACHUNKU = {}", p.invoice, p.settlement);
    updateRow(db, ties, p.tie, {{"ID_FAKTURY", 0}, {"FLAGA_STANU", +stored}});
    joinFreeParts(db, p);
}

void refuseUnfit(const Prepayment& p, bool sale, text currency)
{
    if (p.received != sale) throw Refusal("Ta płatność nie może rozliczać dokumentu tego rodzaju!");
    if (!same(p.currency, currency)) throw Refusal("Płatność jest w innej walucie niż dokument!");
}

// The user may lower what an other payment settles.
void offerAmount(Server& db, ref invoice, ref settlement, decimal amount)
{
    db.execute("insert or replace into DOK_ROZLICZ_TMP (ID_DOKUMENTU_HANDLOWEGO, ID_ROZRACHUNKU, KWOTA) values ({}, {}, {})", invoice,
               settlement, amount);
}

void countOnOrder(Server& db, ref order)
{
    decimal sum = 0;
    for (const Prepayment& p : readAll<Prepayment>(db, fromTies + "i.ID_ZAMOWIENIA = {}", order)) sum = money(sum + p.amount());
    updateRow(db, "ZAMOWIENIE", order, {{"ZALICZKA", sum}});
}

// What was paid for a document that goes, as its settlement counts it: change and refunds are negative.
struct Paid : Group {
    COLUMN(ref,         payment, "= i.ID_DOKUMENTU_FINANSOWEGO");
    COLUMN(date,        day, "= f.DATA");
    COLUMN(std::string, number, "= f.NUMER");
    COLUMN(std::string, form, "= iif(f.UWAGI = '', 'gotówka', f.UWAGI)");
    COLUMN(ref,         company, "= r.ID_FIRMY");
    COLUMN(ref,         warehouse, "= r.ID_MAGAZYNU");
    COLUMN(ref,         payer, "= r.ID_PLATNIKA");
    COLUMN(int32,       side, "= r.KIERUNEK_ZAPLATY");
    COLUMN(std::string, currency, "= rtrim(r.SYM_WAL)");
    COLUMN(decimal,     base, "= i.KWOTA");
    COLUMN(decimal,     inCurrency, "= iif(r.SYM_WAL = '', 0, i.KWOTA_WAL)");

    decimal amount() const { return currency.empty() ? base : inCurrency; }
};

ref settlementOfPart(Server& db, const Paid& p)
{
    if (const ref other = db.value<ref>("select i.ID_ROZRACHUNKU " + fromTies + "i.ID_DOKUMENTU_FINANSOWEGO = {}", p.payment))
        return copyRow(db, "ROZRACHUNEK", other, {{"ID_PLATNIKA", p.payer}});
    return settlements::store(db, {.kind = settlements::ofPayment,
                                   .document = p.payment,
                                   .company = p.company,
                                   .warehouse = p.warehouse,
                                   .payer = p.payer,
                                   .number = p.number,
                                   .day = p.day,
                                   .due = p.day,
                                   .paymentForm = p.form,
                                   .amount = {-p.side * p.base, -p.side * p.inCurrency},
                                   .currency = p.currency});
}

ref makeFree(Server& db, const Paid& p, ref order = 0)
{
    const ref settlement = settlementOfPart(db, p);
    insertRow(db, ties,
              {{"ID_DOKUMENTU_FINANSOWEGO", p.payment},
               {"ID_ROZRACHUNKU", settlement},
               {"ID_ZAMOWIENIA", order},
               {"CZY_POWSTAJE_ROZRACHUNEK", +settlements::makesSettlement}});
    setAmount(db, settlement, {std::fabs(p.base), std::fabs(p.inCurrency)});
    if (order) countOnOrder(db, order);
    return joinFreeParts(db, read(db, settlement));
}

// `payment` gives the amount back. Answers what is left of the free payment.
ref tieReturn(Server& db, ref settlement, decimal amount, ref payment)
{
    const Prepayment p = read(db, settlement);
    const ref rest = cutTo(db, p, amount);
    if (p.order) unlinkFromOrder(db, settlement, p.order);
    settlements::tie(db, payment, settlement, amount);
    return rest;
}

// What has gone back may have come before the document, as a payment that is free again by now.
ref otherFreePayment(Server& db, const Paid& p)
{
    return db.value<ref>(
        "select r.ID_ROZRACHUNKU from ROZRACHUNEK_OTWARTY r cross join INTER_FIN_ROZRACH i"
        " on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement and +i.ID_FAKTURY = 0"
        " where r.ID_PLATNIKA = {} and r.TYP_DOK = 'f' and r.KIERUNEK_ZAPLATY = {} and r.SYM_WAL = {} and r.ID_NAG_DOK_F is null"
            + notReturned + " order by i.ID_ZAMOWIENIA is not null, i.ID_POWIAZANIA desc limit 1",
        p.payer, -p.side, p.currency);
}

void freePayments(Server& db, ref settlement)
{
    settlements::separate(db, settlement);
    auto paid = readAll<Paid>(db,
                              "from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU"
                              " cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO"
                              " where i.ID_ROZRACHUNKU = {} and i.ID_FAKTURY = 0 order by i.KWOTA < 0, i.ID_POWIAZANIA",
                              settlement);
    std::vector<ref> free;
    for (Paid& p : paid) {
        while (p.amount() < 0) {
            if (free.empty()) free.push_back(otherFreePayment(db, p));
            if (!free.back()) break;
            const decimal given = std::min(-p.amount(), read(db, free.back()).amount()), kept = 1 + given / p.amount();
            if (const ref rest = tieReturn(db, free.back(), given, p.payment)) free.back() = rest;
            else free.pop_back();
            p.base = money(p.base * kept);
            p.inCurrency = money(p.inCurrency * kept);
        }
        if (p.amount() < 0) makeFree(db, p);
        else if (p.amount() > 0) free.push_back(makeFree(db, p));
    }
}

// Of what paid a document directly.
ref freePart(Server& db, ref tie, decimal amount)
{
    settlements::separate(db, db.value<ref>("select ID_ROZRACHUNKU from INTER_FIN_ROZRACH where ID_POWIAZANIA = {}", tie));
    Paid p = readOne<Paid>(db,
                           "from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU cross join"
                           " DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where i.ID_POWIAZANIA = {}",
                           tie)
                 .value();
    const decimal share = amount / std::fabs(p.amount());
    const Sum kept{money(p.base * (1 - share)), money(p.inCurrency * (1 - share))};
    if (share == 1) db.execute("delete from INTER_FIN_ROZRACH where ID_POWIAZANIA = {}", tie);
    else updateRow(db, ties, tie, {{"KWOTA", kept.base}, {"KWOTA_WAL", kept.currency}});
    p.base = money(p.base - kept.base);
    p.inCurrency = money(p.inCurrency - kept.currency);
    return makeFree(db, p);
}

void forgetUses(Server& db, ref invoice)
{
    db.execute("delete from INTER_FIN_ROZRACH where ID_FAKTURY = {} and CZY_POWSTAJE_ROZRACHUNEK = {}", invoice,
               +settlements::paysSettlement);
}

void forgetAmounts(Server& db, ref invoice) { db.execute("delete from DOK_ROZLICZ_TMP where ID_DOKUMENTU_HANDLOWEGO = {}", invoice); }

const std::string ownAmount = "case r.SYM_WAL when '' then i.KWOTA else i.KWOTA_WAL end";
const std::string withNumbers = " from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU"
                                " left join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO";
const std::string numbersOfLinks = "coalesce((select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = i.ID_FAKTURY), ''),"
                                   " coalesce((select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA = i.ID_ZAMOWIENIA), '')";

Rows ofDocument(Server& db, std::string family, ref, ref document, std::string)
{
    return db.query("select r.NUMER, coalesce((select t.KWOTA from DOK_ROZLICZ_TMP t where t.ID_DOKUMENTU_HANDLOWEGO = {}"
                    " and t.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU), "
                        + ownAmount + "), r.ID_ROZRACHUNKU, r.SYM_WAL, " + numbersOfLinks
                        + ", case when r.ID_NAG_DOK_F is null then 1 else 2 end, r.DATA " + fromTies
                        + (same(family, "z") ? "i.ID_ZAMOWIENIA = {}" : "i.ID_FAKTURY = {} and i.FLAGA_STANU <> InterFinRozrach::unlinked")
                        + " order by r.DATA, r.ID_ROZRACHUNKU",
                    same(family, "z") ? ref() : document, document);
}
const TableFunction registeredLinked{"HX_Func_PodajZaliczkiFaktury",
                                     "numer, kwota, id_rozrachunku, sym_wal, numer_faktury, numer_zamowienia, rodzaj, data", ofDocument};

// Of invoices that bought or sold alike: what is owed back for them.
std::string overpaidOf(ref payer, bool sale, text currency, ref document)
{
    return sqlText(
        "select r.NUMER, {} * r.KIERUNEK_ZAPLATY * iif(r.SYM_WAL = '', r.POZOSTALO, r.POZOSTALO_WAL) as AMOUNT,"
        " r.ID_ROZRACHUNKU, r.SYM_WAL, '', '', r.DATA, 'Nadpłata' from ROZRACHUNEK_OTWARTY r cross join DOKUMENT_HANDLOWY h"
        " on h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU where r.ID_PLATNIKA = {} and r.TYP_DOK = 'h' and r.ID_POZYCJI = 0"
        " and (h.TYP_DOKUMENTU = 'z') = {} and r.SYM_WAL = {} and h.FLAGA_STANU = EditState::atRest and not coalesce(h.ID_FZAL_ORG, 0)"
        " and h.ID_DOKUMENTU_HANDLOWEGO <> {} and AMOUNT > 0",
        sale ? -1 : 1, payer, !sale, currency, std::int64_t(document));
}

Rows ofPayer(Server& db, int32 kind, std::string family, ref contractor, ref document, std::string side, std::string currency)
{
    const std::string free =
        same(family, "z") ? "+i.ID_FAKTURY = 0 and +i.ID_ZAMOWIENIA is null"
                          : sqlText("(+i.ID_FAKTURY = 0 or (+i.ID_FAKTURY = {} and i.FLAGA_STANU = InterFinRozrach::unlinked))", document);
    currency = symbolOfMoney(db, currency);
    return db.query("select r.NUMER, " + ownAmount + ", r.ID_ROZRACHUNKU, r.SYM_WAL, " + numbersOfLinks + ", r.DATA, coalesce(f.OPIS, '')"
                        + withNumbers
                        + " where r.ID_PLATNIKA = {} and r.TYP_DOK = 'f' and r.RODZAJ = {} and r.SYM_WAL = {}"
                          " and (r.ID_NAG_DOK_F is not null) = {} and i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement"
                        + notReturned + " and " + free
                        + (same(family, "z") || kind == otherPayment
                               ? ""
                               : " union all " + overpaidOf(contractor, !same(side, "z"), CLIP(currency), document))
                        + " order by 7, 3",
                    contractor, same(side, "z") ? "N" : "Z", CLIP(currency), kind == otherPayment);
}
const TableFunction registeredFree{"HX_Func_PodajZaliczkiPlatnika",
                                   "numer, kwota, id_rozrachunku, sym_wal, numer_faktury, numer_zamowienia, data, opis", ofPayer};
}

ref add(Server& db, const settlements::Money& m, const settlements::Payment& how, const settlements::Cashier& cashier, ref order)
{
    if (m.amount.base <= 0) throw Refusal("Kwota zaliczki musi być większa od zera!");
    ref payment = settlements::addFinancialDocument(db, m, how, cashier);
    const auto number = db.value<std::string>("select NUMER from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO = {}", payment);
    Paid p;
    p.payment = payment;
    p.day = m.day;
    p.number = number;
    p.form = how.form;
    p.company = m.company;
    p.warehouse = m.warehouse;
    p.payer = m.contractor;
    p.side = m.incoming ? 1 : -1;
    p.currency = m.currency;
    p.base = m.amount.base;
    p.inCurrency = m.amount.currency;
    return makeFree(db, p, order);
}

void linkToInvoice(Server& db, ref settlement, decimal amount, ref invoice, bool sale, text currency)
{
    const Prepayment p = read(db, settlement);
    const bool again = p.invoice == invoice && p.state == unlinked;
    if (p.invoice && !again) throw Refusal("Płatność została już skojarzona z dokumentem handlowym!");
    refuseUnfit(p, sale, symbolOfMoney(db, currency));
    if (!again) cutTo(db, p, amount);  // else at the approval, as a cancelled edit leaves it whole
    updateRow(db, ties, p.tie, {{"ID_FAKTURY", invoice}, {"FLAGA_STANU", again ? +stored : +linked}});
    if (p.other || again) offerAmount(db, invoice, settlement, std::min(money(amount), p.amount()));
}

void linkToOrder(Server& db, ref settlement, decimal amount, ref order)
{
    const Prepayment p = read(db, settlement);
    if (p.invoice || p.order) throw Refusal("Płatność została już skojarzona z innym dokumentem!");
    auto found =
        db.select<bool, std::string>("select TYP = Zamowienie::fromCustomer, case DOK_WAL when 1 then SYM_WAL else '' end from ZAMOWIENIE"
                                     " where ID_ZAMOWIENIA = {}",
                                     order);
    if (found.empty()) throw Refusal("Nie znaleziono zamówienia!");
    refuseUnfit(p, std::get<0>(found[0]), std::get<1>(found[0]));
    cutTo(db, p, amount);
    updateRow(db, ties, p.tie, {{"ID_ZAMOWIENIA", order}});
    countOnOrder(db, order);
}

std::string ordersOfGoods(text column, ref document)
{
    return sqlText("(select o.ID_ZAMOWIENIA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join POZYCJA_ZAMOWIENIA o"
                   " on o.ID_POZYCJI_ZAMOWIENIA = coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) where p."
                       + std::string(column) + " = {})",
                   document);
}

static std::vector<Prepayment> freeOnOrders(Server& db, text column, ref document, ref payer, bool sale, text currency)
{
    return readAll<Prepayment>(db,
                               fromTies + "+i.ID_FAKTURY = 0 and i.ID_ZAMOWIENIA in " + ordersOfGoods(column, document)
                                   + " and r.ID_PLATNIKA = {} and r.RODZAJ = {} and r.SYM_WAL = {}" + notReturned + " order by 1",
                               payer, sale ? "Z" : "N", symbolOfMoney(db, currency));
}

void linkThoseOfOrders(Server& db, ref invoice, ref payer, bool sale, text currency, decimal due)
{
    for (const Prepayment& p : linkedTo(db, invoice))
        if (p.order && p.state == linked) release(db, p);
        else if (p.state != unlinked) due = money(due - p.amount());
    for (const Prepayment& p : freeOnOrders(db, "ID_DOK_HANDLOWEGO", invoice, payer, sale, currency)) {
        if (due <= 0) return;
        const decimal used = std::min(due, p.amount());
        linkToInvoice(db, p.settlement, used, invoice, sale, currency);
        due = money(due - used);
    }
}

decimal heldForOrders(Server& db, text column, ref document, ref payer, bool sale, text currency)
{
    decimal held = 0;
    for (const Prepayment& p : freeOnOrders(db, column, document, payer, sale, currency)) held = money(held + p.amount());
    return held;
}

std::string unfitForGoods(Server& db, text column, ref document, ref payer, bool sale, text currency)
{
    std::string unfit;
    for (
        const auto& [order, amount, symbol, from] : db.select<std::string, decimal, std::string, std::string>(
            "select z.NUMER, round(total(" + ownAmount
                + "), 2), iif(r.SYM_WAL <> '', r.SYM_WAL, (select SYM_WALUTY from WALUTY where NUMER = 1)),"
                  " k.NAZWA "
                + std::string(
                    "from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU"
                    " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = i.ID_ZAMOWIENIA cross join KONTRAHENT k on k.ID_KONTRAHENTA = r.ID_PLATNIKA"
                    " where i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement and +i.ID_FAKTURY = 0 and i.ID_ZAMOWIENIA in ")
                + ordersOfGoods(column, document) + " and r.RODZAJ = {} and (r.ID_PLATNIKA <> {} or r.SYM_WAL <> {})" + notReturned
                + " group by 1, 3, 4 order by 1",
            sale ? "Z" : "N", payer, symbolOfMoney(db, currency)))
        unfit += "|" + CLIP(order) + ": " + CLIP(format(toValue(amount), "@n14_`2")) + " " + CLIP(symbol) + ", " + CLIP(from);
    return unfit;
}

void unlinkFromInvoice(Server& db, ref settlement, ref invoice)
{
    const Prepayment p = read(db, settlement);
    if (p.invoice != invoice) throw Refusal("Płatność nie jest skojarzona z tym dokumentem!");
    if (p.state == linked) release(db, p);
    else updateRow(db, ties, p.tie, {{"FLAGA_STANU", +unlinked}});
}

void unlinkFromOrder(Server& db, ref settlement, ref order)
{
    const Prepayment p = read(db, settlement);
    if (p.order != order) throw Refusal("Płatność nie jest skojarzona z tym dokumentem!");
    updateRow(db, ties, p.tie, {{"ID_ZAMOWIENIA", ref()}});
    countOnOrder(db, order);
}

void beginEdit(Server& db, ref invoice)
{
    for (const Prepayment& p : linkedTo(db, invoice))
        if (p.other) offerAmount(db, invoice, p.settlement, p.amount());
}

void cancelEdit(Server& db, ref invoice)
{
    for (const Prepayment& p : linkedTo(db, invoice)) {
        if (p.state == linked) release(db, p);
        else updateRow(db, ties, p.tie, {{"FLAGA_STANU", +stored}});
    }
    forgetAmounts(db, invoice);
}

decimal approveEdit(Server& db, ref invoice, bool sale, text currency, decimal most)
{
    decimal sum = 0;
    for (const Prepayment& p : linkedTo(db, invoice)) {
        auto lowered = db.select<decimal>("select KWOTA from DOK_ROZLICZ_TMP where ID_DOKUMENTU_HANDLOWEGO = {} and ID_ROZRACHUNKU = {}",
                                          invoice, p.settlement);
        const decimal amount = std::min(lowered.empty() ? p.amount() : std::get<0>(lowered[0]), money(most - sum));
        if (p.state == unlinked || amount <= 0) {
            release(db, p);
            continue;
        }
        refuseUnfit(p, sale, symbolOfMoney(db, currency));
        if (anyRow(db,
                   "from ROZRACHUNEK r cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = {} where r.ID_ROZRACHUNKU = {}"
                   " and r.ID_PLATNIKA <> coalesce(h.ID_PLATNIKA, h.ID_KONTRAHENTA)",
                   invoice, p.settlement))
            throw Refusal("Skojarzona płatność pochodzi od innego płatnika!|Proszę ją odłączyć od dokumentu albo przywrócić płatnika.");
        if (cutTo(db, p, amount)) joinFreeParts(db, p);
        updateRow(db, ties, p.tie, {{"FLAGA_STANU", +stored}});
        countAsUsed(db, p.settlement);
        sum = money(sum + amount);
    }
    forgetAmounts(db, invoice);
    return sum;
}

void use(Server& db, ref invoice, ref settlement)
{
    forgetUses(db, invoice);
    settlements::countPaid(db, settlement);
    const bool receivable = anyRow(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {} and RODZAJ = 'N'", settlement);
    for (const Prepayment& p : linkedTo(db, invoice))
        settlements::tie(db, p.payment, settlement, p.received == receivable ? p.amount() : -p.amount(), invoice);
}

void releaseAll(Server& db, ref invoice)
{
    forgetUses(db, invoice);
    for (const Prepayment& p : linkedTo(db, invoice)) release(db, p);
    forgetAmounts(db, invoice);
}

// The latest money first.
std::vector<Part> freeOverpaid(Server& db, ref settlement, decimal amount)
{
    const std::string debt = " from ROZRACHUNEK r where r.ID_ROZRACHUNKU in " + settlements::wholeDebtOf(db, settlement),
                      side = sqlText("(select iif(TYP_DOKUMENTU = 'z', -1, 1) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO ="
                                     " (select ID_DOKUMENTU from ROZRACHUNEK where ID_ROZRACHUNKU = {} and TYP_DOK = 'h'))",
                                     settlement),
                      own = " * iif(r.SYM_WAL = '', ";
    decimal left = std::min(money(amount), db.value<decimal>("select 0 - " + side + " * round(total(r.KIERUNEK_ZAPLATY" + own
                                                             + "r.POZOSTALO, r.POZOSTALO_WAL)), 2)" + debt));
    if (left <= 0) throw Refusal("Nie ma już tej nadpłaty. Mogła zostać zwrócona przez innego użytkownika!");
    std::vector<Part> freed;
    const auto wasFreed = [&](ref free, decimal part) {  // parts of one payment grow together
        const auto known = std::ranges::find(freed, free, &Part::settlement);
        if (known == freed.end()) freed.push_back({free, part});
        else known->amount = money(known->amount + part);
    };
    for (const auto& [tie, payment, invoice, came] : db.select<ref, ref, ref, decimal>(
             "select i.ID_POWIAZANIA, i.ID_DOKUMENTU_FINANSOWEGO, i.ID_FAKTURY, round(" + side + " * r.KIERUNEK_ZAPLATY" + own
             + "i.KWOTA, i.KWOTA_WAL), 2) as CAME from (select *" + debt
             + ") r cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and"
               " i.CZY_POWSTAJE_ROZRACHUNEK <> InterFinRozrach::makesSettlement where CAME > 0 order by 1 desc")) {
        const decimal part = std::min(left, came);
        if (part <= 0) break;
        left = money(left - part);
        if (!invoice) {
            wasFreed(freePart(db, tie, part), part);
            continue;
        }
        for (const Prepayment& p : linkedTo(db, invoice)) {
            if (p.payment != payment || p.amount() != came) continue;
            if (part == came) updateRow(db, ties, p.tie, {{"ID_FAKTURY", 0}});
            else {
                cutTo(db, p, came - part);
                countAsUsed(db, p.settlement);
            }
            wasFreed(joinFreeParts(db, p), part);
            break;
        }
        use(db, invoice, settlements::find(db, settlements::ofInvoice, invoice));
    }
    settlements::countPaid(db, settlement);
    return freed;
}

void giveBack(Server& db, ref settlement, decimal amount, decimal rate, const settlements::Payment& how,
              const settlements::Cashier& cashier)
{
    const Prepayment p = read(db, settlement);
    if (p.invoice) throw Refusal("Płatność została już skojarzona z dokumentem handlowym!");
    tieReturn(db, settlement, amount, settlements::addReturn(db, settlement, amount, rate, how, cashier));
}

void removeSettlement(Server& db, ref settlement)
{
    const ref rest = settlements::restOfDebt(db, settlement);
    if (rest) {
        const int sign = db.value<int>("select r.KIERUNEK_ZAPLATY * s.KIERUNEK_ZAPLATY from ROZRACHUNEK r, ROZRACHUNEK s"
                                       " where r.ID_ROZRACHUNKU = {} and s.ID_ROZRACHUNKU = {}",
                                       rest, settlement);
        db.execute("update INTER_FIN_ROZRACH set ID_ROZRACHUNKU = {}, KWOTA = {} * KWOTA, KWOTA_WAL = {} * KWOTA_WAL"
                   " where ID_ROZRACHUNKU = {} and +ID_FAKTURY = 0",
                   rest, sign, sign, settlement);
    } else freePayments(db, settlement);
    settlements::remove(db, settlement);
    if (rest) settlements::countPaid(db, rest);
}

void removeSettlements(Server& db, ref invoice)
{
    for (ref id : readIds(db, "select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice))
        removeSettlement(db, id);
}
}
