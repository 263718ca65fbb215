#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/tables/kurs_waluty.hpp"
#include "platform/values/pictures.hpp"

namespace settlements {
namespace {
struct Settlement : Group {
    COLUMN(ref,         ID_ROZRACHUNKU);
    COLUMN(ref,         ID_FIRMY);
    COLUMN(ref,         ID_MAGAZYNU);
    COLUMN(ref,         ID_PLATNIKA);
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA);
    COLUMN(int32,       KIERUNEK_ZAPLATY);
    COLUMN(bool,        isPayment, "= TYP_DOK = 'f'");  // which whoever gives it back pays
    COLUMN(std::string, currency, "= rtrim(SYM_WAL)");
    COLUMN(decimal,     DO_ZAPLATY);
    COLUMN(decimal,     DO_ZAPLATY_WAL);
    COLUMN(decimal,     POZOSTALO);
    COLUMN(decimal,     POZOSTALO_WAL);

    // A currency is paid at the rate at which it is owed.
    Sum sumOf(decimal amount) const
    {
        if (currency.empty()) return {amount};
        if (POZOSTALO_WAL != 0) return {money(amount * POZOSTALO / POZOSTALO_WAL), amount};
        return {DO_ZAPLATY_WAL > 0 ? money(amount * DO_ZAPLATY / DO_ZAPLATY_WAL) : 0, amount};
    }
    Money moneyOf(const Sum& amount, text symbol) const
    {
        return {ID_FIRMY, ID_MAGAZYNU, ID_PLATNIKA, DATA, KIERUNEK_ZAPLATY > 0, amount, std::string(symbol), "Zapłata za " + NUMER};
    }
};

Settlement read(Server& db, ref id) { return readOne<Settlement>(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {}", id).value(); }

std::optional<Settlement> settlementOf(Server& db, text kind, ref document, ref cost = 0)
{
    return readOne<Settlement>(db, "from ROZRACHUNEK where TYP_DOK = {} and ID_DOKUMENTU = {} and ID_POZYCJI = {}", kind, document,
                               std::int64_t(cost));
}

void addTie(Server& db, ref payment, ref settlement, const Sum& amount, ref invoice = 0)
{
    insertRow(db, "INTER_FIN_ROZRACH",
              {{"ID_DOKUMENTU_FINANSOWEGO", payment},
               {"ID_ROZRACHUNKU", settlement},
               {"ID_FAKTURY", std::int64_t(invoice)},
               {"KWOTA", amount.base},
               {"KWOTA_WAL", amount.currency},
               {"CZY_POWSTAJE_ROZRACHUNEK", +paysSettlement}});
    countPaid(db, settlement);
}

void setDeposits(Server& db, ref invoice, bool due)
{
    for (auto [settlement, deposit] : db.select<ref, decimal>(
             "select r.ID_ROZRACHUNKU, abs(d.WARTOSC_BRUTTO) from DOKUMENT_MAGAZYNOWY d cross join ROZRACHUNEK r on r.TYP_DOK = {}"
             " and r.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO where d.ID_FAKTURY_RO and d.ID_FAKTURY_RO = {}",
             ofWarehouseDocument, invoice)) {
        updateRow(db, "ROZRACHUNEK", settlement, {{"DO_ZAPLATY", due ? deposit : 0}});
        countPaid(db, settlement);
    }
}
}

std::string symbolOfMoney(Server& db, text currency)
{
    const std::string symbol = CLIP(currency);
    return symbol.empty() || anyRow(db, "from WALUTY where NUMER = 1 and SYM_WALUTY = {}", symbol) ? "" : symbol;
}

Means meansOf(Server& db, ref company, text form)
{
    if (same(form, "gotówka") || CLIP(form).empty()) return Means::cash;
    const auto means = db.value<byte>("select case when WYMUSZONA > 0 then {} else GEN_AUTO_ROZLICZ end from FORMA_PLATNOSCI"
                                      " where ID_FIRMY in (0, {}) and NAZWA = {} order by ID_FIRMY desc",
                                      int(Means::cash), company, form);
    return std::min(Means(means), Means::other);
}

bool goesByCard(Server& db, ref company, text form)
{
    return anyRow(db, "from FORMA_PLATNOSCI where ID_FIRMY in (0, {}) and NAZWA = {} and TERMINAL = 1", company, form);
}

bool areAutomatic(Server& db, ref company) { return !same(companySetting(db, company, "RozDokGot"), "ręcznie"); }

ref agentOf(Server& db, ref company, text form)
{
    const text setting = same(form, "kredyt gotówkowy")   ? "PłatnikKredyt"
                         : same(form, "karta kredytowa")  ? "PłatnikKarta"
                         : same(form, "sprzedaż ratalna") ? "PłatnikSprzRat"
                                                          : "";
    return setting.empty() ? 0 : std::max<std::int64_t>(0, fromValue<ref>(companySetting(db, company, setting)));
}

ref payerBesideCard(Server& db, ref company, text form, ref buyer, ref payer)
{
    return payer && payer == agentOf(db, company, form) && meansOf(db, company, form) != Means::later ? credit::payerOf(db, buyer) : payer;
}

ref find(Server& db, text kind, ref document) { return settlementOf(db, kind, document).value_or(Settlement()).ID_ROZRACHUNKU; }

ref store(Server& db, const Debt& debt)
{
    auto known = settlementOf(db, debt.kind, debt.document, debt.cost);
    ref id =
        known
            ? known->ID_ROZRACHUNKU
            : insertRow(
                db, "ROZRACHUNEK",
                {{"TYP_DOK", debt.kind}, {"ID_DOKUMENTU", debt.document}, {"ID_POZYCJI", std::int64_t(debt.cost)}, {"TYP_PLATNIKA", "k"}});
    const std::string currency = symbolOfMoney(db, debt.currency);
    const decimal own = currency.empty() ? debt.amount.base : debt.amount.currency;
    const int side = own > 0 || (own == 0 && debt.receivableAtZero) ? 1 : -1;
    if (known && known->KIERUNEK_ZAPLATY != side)
        db.execute("update INTER_FIN_ROZRACH set KWOTA = -KWOTA, KWOTA_WAL = -KWOTA_WAL where ID_ROZRACHUNKU = {}", id);
    if (known && known->ID_PLATNIKA != debt.payer) {  // what was paid for the document goes along with it
        separate(db, id);
        if (anyRow(db,
                   "from INTER_FIN_ROZRACH i cross join INTER_FIN_ROZRACH o on o.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO"
                   " and o.ID_ROZRACHUNKU <> i.ID_ROZRACHUNKU where i.ID_ROZRACHUNKU = {} and +i.ID_FAKTURY = 0",
                   id))
            throw Refusal("Nie można zmienić płatnika dokumentu " + CLIP(debt.number)
                          + ", ponieważ jego wpłata rozlicza też inny dokument!");
        db.execute("update DOKUMENT_FINANSOWY set ID_KONTRAHENTA = {} where ID_DOKUMENTU_FINANSOWEGO in"
                   " (select ID_DOKUMENTU_FINANSOWEGO from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {} and +ID_FAKTURY = 0)",
                   debt.payer, id);
    }
    updateRow(db, "ROZRACHUNEK", id,
              {
                  {"ID_FIRMY", debt.company},
                  {"ID_MAGAZYNU", debt.warehouse},
                  {"ID_PLATNIKA", debt.payer},
                  {"NUMER", CLIP(debt.number)},
                  {"DATA", debt.day},
                  {"RODZAJ", side > 0 ? "N" : "Z"},
                  {"KIERUNEK_ZAPLATY", side},
                  {"DO_ZAPLATY", money(side * debt.amount.base)},
                  {"SYM_WAL", currency},
                  {"DO_ZAPLATY_WAL", currency.empty() ? 0 : money(side * debt.amount.currency)},
                  {"FORMA_PLATNOSCI", CLIP(debt.paymentForm)},
                  {"TERMIN_PLATNOSCI", debt.due},
              });
    countPaid(db, id);
    return id;
}

decimal leftToPay(Server& db, ref settlement)
{
    const Settlement s = read(db, settlement);
    return s.currency.empty() ? s.POZOSTALO : s.POZOSTALO_WAL;
}

decimal paidDirectly(Server& db, ref settlement)
{
    return db.value<decimal>("select round(total(case when {} then KWOTA else KWOTA_WAL end), 2) from INTER_FIN_ROZRACH"
                             " where ID_ROZRACHUNKU = {} and +ID_FAKTURY = 0",
                             read(db, settlement).currency.empty(), settlement);
}

// The document that already collects the same: whatever it shows must be true of each receipt.
static ref collectingDocument(Server& db, const Money& m, ref type, date day, ref till, const Cashier& cashier)
{
    return db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY where ID_KONTRAHENTA = {} and DATA = {}"
                         " and ZBIORCZY = {} and ID_FIRMY = {} and ID_MAGAZYNU is {} and ID_TYPU = {} and ID_KASY is {}"
                         " and ID_UZYTKOWNIKA is {} and ID_PRACOWNIKA is {}",
                         m.contractor, day, +collecting, m.company, m.warehouse, type, till, cashier.user, cashier.employee);
}

ref addFinancialDocument(Server& db, const Money& m, const Payment& payment, const Cashier& cashier)
{
    const bool byCard = goesByCard(db, m.company, payment.form), cash = payment.means == Means::cash && !byCard;
    const date day = cashier.day ? cashier.day : m.day;
    const std::string signature = cash ? (m.incoming ? "KP" : "KW") : (m.incoming ? "IW" : "IY");
    ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_FINANSOWEGO where ID_FIRMY = {} and SYGNATURA = {}", m.company, signature);
    if (!type) throw Refusal("W firmie nie zdefiniowano typu dokumentu finansowego " + signature + "!");
    ref till = cashier.till ? cashier.till : db.value<ref>("select min(ID_KASY) from KASA where ID_FIRMY = {}", m.company);
    if (cash && !cashier.sells) demandCash(till, type);
    const bool collects = cash && cashier.collects && m.currency.empty();
    if (const ref known = collects ? collectingDocument(db, m, type, day, till, cashier) : ref()) {
        db.execute("update DOKUMENT_FINANSOWY set KWOTA = round(KWOTA + {}, 2) where ID_DOKUMENTU_FINANSOWEGO = {}", m.amount.base, known);
        db.commitDurably();
        return known;
    }
    numbering::Number number = numbering::take(db, {numbering::financialDocument, m.company, m.warehouse, type, day});
    db.commitDurably();
    return insertRow(
        db, "DOKUMENT_FINANSOWY",
        {
            {"ID_FIRMY", m.company},
            {"ID_MAGAZYNU", m.warehouse},
            {"ID_TYPU", type},
            {"NUMER", number.shown},
            {"DATA", day},
            {"ID_KONTRAHENTA", m.contractor},
            {"TYP_PLATNIKA", "k"},
            {"KWOTA", m.amount.base},
            {"KWOTA_WAL", m.amount.currency},
            {"SYM_WAL", m.currency},
            {"PRZELICZNIK_WAL", m.rate > 0 || m.amount.currency <= 0 ? m.rate : toPlaces(m.amount.base / m.amount.currency, 4)},
            {"ID_KASY", cash ? till : ref()},
            {"ID_RACHUNKU", cash || !m.incoming ? ref() : cashier.account},
            {"ID_UZYTKOWNIKA", cashier.user},
            {"ID_PRACOWNIKA", cashier.employee},
            {"OPIS", Text<50>(collects ? "Zbiorcze płatności z dnia" : (byCard ? "SYMULACJA: " : "") + m.description)},
            {"UWAGI", cash ? "" : CLIP(payment.form)},
            {"ZBIORCZY", +(collects ? collecting : alone)},
        });
}

static decimal onCards(Server& db, const std::string& payments)
{
    return db.value<decimal>("select round(total(case when t.SYGNATURA in ('KP', 'IW') then f.KWOTA else -f.KWOTA end), 2)"
                             " from DOKUMENT_FINANSOWY f cross join TYP_DOKUMENTU_FINANSOWEGO t on t.ID_TYPU = f.ID_TYPU where f.UWAGI in"
                             " (select NAZWA from FORMA_PLATNOSCI where TERMINAL = 1 and ID_FIRMY in (0, f.ID_FIRMY)) and ("
                             + payments + ")");
}

// A payment that the transaction removes is counted too, and so is one that then takes its id.
CardMoney::CardMoney(Server& db, text kind, ref document) : db(db)
{
    std::string known = "0";
    for (ref payment : readIds(db,
                               "select i.ID_DOKUMENTU_FINANSOWEGO from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i"
                               " on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU where r.TYP_DOK = {} and r.ID_DOKUMENTU = {}",
                               kind, document))
        known += sqlText(", {}", payment);
    counted = "f.ID_DOKUMENTU_FINANSOWEGO in (" + known + ")";
    before = onCards(db, counted);
    counted += sqlText(" or f.ID_DOKUMENTU_FINANSOWEGO > {}",
                       db.value<std::int64_t>("select coalesce(max(ID_DOKUMENTU_FINANSOWEGO), 0) from DOKUMENT_FINANSOWY"));
}

decimal CardMoney::change() const { return money(onCards(db, counted) - before); }

void tie(Server& db, ref payment, ref settlement, decimal amount, ref invoice)
{
    addTie(db, payment, settlement, read(db, settlement).sumOf(amount), invoice);
}

void pay(Server& db, ref settlement, decimal amount, const Payment& payment, const Cashier& cashier)
{
    book(db, settlement, std::min(money(amount), leftToPay(db, settlement)), payment, cashier);
}

void refuseBeyondCard(Server& db, ref settlement, decimal amount, text form)
{
    if (!goesByCard(db, read(db, settlement).ID_FIRMY, form)) return;
    const decimal most = paidByCard(db, settlement, form);
    if (amount > most)
        throw Refusal("Na kartę można zwrócić najwyżej tyle, ile nią zapłacono: " + CLIP(format(toValue(most), "@n14_`2"))
                      + ".|Resztę proszę zwrócić w innej formie.");
}

// Of a purchase it is our own card that pays.
static bool refundsSale(Server& db, const Settlement& s)
{
    return s.KIERUNEK_ZAPLATY < 0
           && anyRow(db,
                     "from ROZRACHUNEK r left join DOKUMENT_HANDLOWY h on r.TYP_DOK = 'h' and h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU"
                     " where r.ID_ROZRACHUNKU = {} and (r.TYP_DOK = 'm' or h.TYP_DOKUMENTU <> 'z')",
                     s.ID_ROZRACHUNKU);
}

void book(Server& db, ref settlement, decimal amount, const Payment& payment, const Cashier& cashier)
{
    const Settlement s = read(db, settlement);
    if (amount <= 0 || (!cashier.hasCard && goesByCard(db, s.ID_FIRMY, payment.form))) return;
    if (refundsSale(db, s)) refuseBeyondCard(db, settlement, amount, payment.form);
    tie(db, addFinancialDocument(db, s.moneyOf(s.sumOf(amount), s.currency), payment, cashier), settlement, amount);
}

decimal rateOn(Server& db, ref settlement, text currency, date day)
{
    for (auto [rate, rateDay] : db.select<decimal, date>(
             "select coalesce(h.PRZELICZNIK_WAL, f.PRZELICZNIK_WAL), coalesce(h.DATA_KURS_WAL, f.DATA) from ROZRACHUNEK r"
             " left join DOKUMENT_HANDLOWY h on r.TYP_DOK = 'h' and h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU"
             " left join DOKUMENT_FINANSOWY f on r.TYP_DOK = 'f' and f.ID_DOKUMENTU_FINANSOWEGO = r.ID_DOKUMENTU"
             " where r.ID_ROZRACHUNKU = {} and r.SYM_WAL = {}",
             settlement, currency))
        if (rate > 0
            && !anyRow(db, "from KURS_WALUTY where SYM_WALUTY = {} and DATA > {} and DATA <= {} and KURS > 0 and ID_BANKU <> {}", currency,
                       rateDay, day, KursWaluty::ofDocument))
            return rate;
    return prices::rateOn(db, currency, day);
}

ref addReturn(Server& db, ref settlement, decimal amount, decimal rate, const Payment& payment, const Cashier& cashier)
{
    const Settlement s = read(db, settlement);
    const bool foreign = !s.currency.empty();
    Money back = s.moneyOf({foreign ? money(amount * rate) : amount, foreign ? amount : 0}, s.currency);
    back.incoming = back.incoming == s.isPayment;
    back.description = "Zwrot nadpłaty: " + s.NUMER;
    return addFinancialDocument(db, back, payment, cashier);
}

void returnOverpaid(Server& db, ref settlement, decimal amount, decimal rate, const Payment& payment, const Cashier& cashier)
{
    if (amount <= 0 || money(amount + leftToPay(db, settlement)) > 0) throw Refusal("Można zwrócić najwyżej kwotę nadpłaty!");
    const Sum sum = read(db, settlement).sumOf(amount);
    addTie(db, addReturn(db, settlement, amount, rate, payment, cashier), settlement, {-sum.base, -sum.currency});
}

void payInCurrencyAsListed(Server& db, ref settlement, const std::string& where, decimal rate, const Cashier& cashier)
{
    if (rate <= 0) throw Refusal("Nie podano kursu waluty z dnia zapłaty!");
    // Of an amount that was proposed in other money: a grosz buys several hundredths of a weak currency.
    const decimal rounding = std::max(0.01, money(0.01 / rate));
    const Settlement s = read(db, settlement);
    decimal dueInBase = money(leftToPay(db, settlement) * rate);
    for (
        const auto& [form, base, currency, inCurrency, rateOfRow] : db.select<std::string, decimal, std::string, decimal, decimal>(
            "select FORMA_PLAT, KWOTA, case when SYM_WAL in (select SYM_WALUTY from WALUTY where NUMER = 1) then '' else rtrim(SYM_WAL) end,"
            " KWOTA_WAL, PRZELICZNIK_WAL from ZAPLATA_WIELO_WAL"
            + where + " and KWOTA > 0 order by ID_ZAPLATY")) {
        const bool sameMoney = same(currency, s.currency);
        const decimal left = leftToPay(db, settlement);
        decimal paid = sameMoney ? inCurrency : money(base / rate);
        if (money(paid - left) > rounding) throw Refusal("Suma wpłat jest większa niż kwota pozostała do zapłaty!");
        dueInBase = money(dueInBase - base);
        if (paid > left || (dueInBase == 0 && money(left - paid) <= rounding)) paid = left;
        if (refundsSale(db, s)) refuseBeyondCard(db, settlement, paid, form);
        const Means means = meansOf(db, s.ID_FIRMY, form);
        Money given = s.moneyOf({base, sameMoney ? paid : currency.empty() ? 0 : inCurrency}, currency);
        given.rate = currency.empty() ? 0 : rateOfRow;
        tie(db, addFinancialDocument(db, given, {means == Means::later ? Means::other : means, form}, cashier), settlement, paid);
    }
}

// Of a settlement in the base currency. Change that is not too small gets a cash document of its own.
static void payInForeignMoney(Server& db, ref settlement, const Sum& amount, text currency, decimal rate, decimal wanted,
                              const Payment& payment, const Cashier& cashier)
{
    const Settlement s = read(db, settlement);
    const decimal surplus = std::max(0.0, money(amount.base - wanted));
    const bool changeGiven = surplus > numberOf(toValue(companySetting(db, s.ID_FIRMY, "PomijajKWWielowal"))) / 100;
    Money given = s.moneyOf(amount, currency);
    given.rate = rate;
    ref taken = addFinancialDocument(db, given, payment, cashier);
    addTie(db, taken, settlement, {changeGiven ? amount.base : money(amount.base - surplus), amount.currency});
    if (!changeGiven) return;
    Money change = s.moneyOf({surplus}, "");
    change.incoming = !change.incoming;
    change.description = "Reszta z zapłaty za " + s.NUMER;
    Cashier giving = cashier;
    giving.collects = false;  // it goes with the money that it was given for
    addTie(db, addFinancialDocument(db, change, {}, giving), settlement, {-surplus});
}

// Change comes out of cash: that pays only what the other forms leave. Foreign money is taken whole and last.
void payAsListed(Server& db, ref settlement, const std::string& where, bool allHaveCome, const Cashier& cashier)
{
    const ref company = read(db, settlement).ID_FIRMY;
    auto listed = db.select<std::string, decimal, std::string, decimal, decimal>(
        "select FORMA_PLAT, KWOTA, case when SYM_WAL in (select SYM_WALUTY from WALUTY where NUMER = 1) then '' else rtrim(SYM_WAL) end,"
        " KWOTA_WAL, PRZELICZNIK_WAL from ZAPLATA_WIELO_WAL"
        + where + " and KWOTA > 0 order by 3, ID_ZAPLATY");
    decimal withoutCash = 0;  // of the rows not booked yet, and of those that stay open
    for (const auto& [form, amount, currency, currencyAmount, rate] : listed)
        if (currency.empty() && meansOf(db, company, form) != Means::cash) withoutCash += amount;
    for (const auto& [form, amount, currency, currencyAmount, rate] : listed) {
        Means means = meansOf(db, company, form);
        if (means == Means::later && allHaveCome) means = Means::other;
        if (means == Means::later) continue;
        const decimal wanted = std::max(0.0, money(leftToPay(db, settlement) - withoutCash));
        if (!currency.empty()) payInForeignMoney(db, settlement, {amount, currencyAmount}, currency, rate, wanted, {means, form}, cashier);
        else pay(db, settlement, means == Means::cash ? std::min(amount, wanted) : amount, {means, form}, cashier);
        if (currency.empty() && means != Means::cash) withoutCash -= amount;
    }
}

void remove(Server& db, ref settlement)
{
    const ref rest = restOfDebt(db, settlement);
    std::vector<ref> payments = readIds(db, "select ID_DOKUMENTU_FINANSOWEGO from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", settlement);
    db.execute("delete from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", settlement);
    for (ref payment : payments) dropOrLower(db, payment);
    db.execute("delete from ZAPLATA_WIELO_WAL where ID_ROZRACHUNKU = {}", settlement);
    db.execute("delete from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement);
    if (rest) countPaid(db, rest);
}

void remove(Server& db, text kind, ref document)
{
    for (ref id : readIds(db, "select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK = {} and ID_DOKUMENTU = {}", kind, document))
        remove(db, id);
}

decimal paidDeposits(Server& db, ref invoice)
{
    return db.value<decimal>("select round(total(r.KIERUNEK_ZAPLATY * i.KWOTA), 2) from DOKUMENT_MAGAZYNOWY d cross join ROZRACHUNEK r"
                             " on r.TYP_DOK = {} and r.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO cross join INTER_FIN_ROZRACH i"
                             " on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU where d.ID_FAKTURY_RO and d.ID_FAKTURY_RO = {}",
                             ofWarehouseDocument, invoice);
}

void lapseDeposits(Server& db, ref invoice) { setDeposits(db, invoice, false); }
void restoreDeposits(Server& db, ref invoice) { setDeposits(db, invoice, true); }

// After a change only the difference changes hands.
void settlePackaging(Server& db, ref document, text paymentForm, int days, const Cashier& cashier)
{
    const warehouse::Document d = warehouse::readDocument(db, document);
    const ref known = find(db, ofWarehouseDocument, document);
    const bool paid = known && anyRow(db, "from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = {}", known);
    if (d.WARTOSC_BRUTTO == 0 && !paid) return remove(db, ofWarehouseDocument, document);
    const ref payer =
        db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", d.ID_KONTRAHENTA);
    const ref id = store(db, {ofWarehouseDocument,
                              document,
                              d.ID_FIRMY,
                              d.ID_MAGAZYNU,
                              payer,
                              d.NUMER,
                              d.DATA,
                              d.DATA + days,
                              std::string(paymentForm),
                              {d.WARTOSC_BRUTTO}});
    const Payment how{days == 0 && cashier.settles && areAutomatic(db, d.ID_FIRMY) ? meansOf(db, d.ID_FIRMY, paymentForm) : Means::later,
                      std::string(paymentForm)};
    if (how.means == Means::later) return;
    Cashier now = cashier;
    if (known) now.day = TODAY();
    if (!now.till)
        now.till = db.value<ref>("select max(f.ID_KASY) from INTER_FIN_ROZRACH i cross join DOKUMENT_FINANSOWY f"
                                 " on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where i.ID_ROZRACHUNKU = {}",
                                 id);
    if (leftToPay(db, id) < 0) giveBack(db, id, how, now);
    else pay(db, id, leftToPay(db, id), how, now);
}
}
