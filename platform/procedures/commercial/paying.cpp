// The procedures and functions that pay a commercial document, or link to it and to orders what was paid before.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/prepayments.hpp"

namespace invoices::payments {
namespace {
Invoice approved(Server& db, ref invoice)
{
    Invoice h = readInvoice(db, invoice);
    if (h.isOpen()) throw Refusal("Dokument handlowy nie jest zatwierdzony!");
    return h;
}

Rows pay(Server& db, const HX_GenerujRozliczenieDokumentuHandlowego& a)
{
    payAtOnce(db, approved(db, a.invoice), std::fabs(a.amount),
              {.till = a.till, .user = a.user, .employee = a.employee, .account = a.account, .sells = a.atDesk});
    return {};
}

// The agent of a card does not owe what it has refused.
Invoice withoutAgent(Server& db, const Invoice& h)
{
    const ref payer = settlements::payerBesideCard(db, h.ID_FIRMY, h.FORMA_PLATNOSCI, h.ID_KONTRAHENTA, h.payer);
    if (payer == h.payer || h.ZALICZKA != 0) return h;
    const int32 days = db.value<int32>("select TERMIN_NALEZNOSCI from KONTRAHENT where ID_KONTRAHENTA = {}", payer);
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"ID_PLATNIKA", payer}, {"TERMIN_PLAT", h.DATA_WYSTAWIENIA + days}});
    const Invoice released = readInvoice(db, h.id());
    settle(db, released);
    return released;
}

struct NewForm : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      invoice);
    COLUMN(Text<50>, form);
};
// After the terminal has refused: what was to be paid on it goes by the new form, or stays open without one.
Rows changeForm(Server& db, const NewForm& a)
{
    const Invoice h = withoutAgent(db, approved(db, a.invoice));
    if (a.form.blank()) return {};
    updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"FORMA_PLATNOSCI", CLIP(a.form)}});
    const ref settlement = settlements::find(db, settlements::ofInvoice, h.id());
    if (!settlement) return {};
    updateRow(db, "ROZRACHUNEK", settlement, {{"FORMA_PLATNOSCI", CLIP(a.form)}});
    const date begins = termBegins(companySetting(db, h.ID_FIRMY, "TermPlatOdDaty"), h.isAdvance() || h.signature == "FR",
                                   h.DATA_WYSTAWIENIA, h.DATA_SPRZEDAZY);
    if (settlements::meansOf(db, h.ID_FIRMY, a.form) == settlements::Means::later && h.TERMIN_PLAT <= begins) {
        const date due = begins
                         + db.value<int32>("select iif({}, DNI_NALEZNOSCI, DNI_ZOBOWIAZAN) from FORMA_PLATNOSCI where ID_FIRMY in (0, {})"
                                           " and NAZWA = {} order by ID_FIRMY desc",
                                           h.sells(), h.ID_FIRMY, a.form);
        updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"TERMIN_PLAT", due}});
        updateRow(db, "ROZRACHUNEK", settlement, {{"TERMIN_PLATNOSCI", due}});
    }
    if (settlements::paidDirectly(db, settlement) != 0) return {};
    db.execute("update ZAPLATA_WIELO_WAL set FORMA_PLAT = {}" + h.where()
                   + " and FORMA_PLAT in (select NAZWA from FORMA_PLATNOSCI where TERMINAL = 1 and ID_FIRMY in (0, {}))",
               CLIP(a.form), h.ID_FIRMY);
    if (settlements::meansOf(db, h.ID_FIRMY, a.form) == settlements::Means::later) recordPaidAtOnce(db, h, 0);
    return {};
}

enum Family { toInvoice = 1, toOrder = 2 };

// The documents that were overpaid no longer say that they have the money.
std::vector<prepayments::Part> takeOverpaid(Server& db, ref settlement, decimal amount)
{
    std::vector<Invoice> paid = readAll<Invoice>(
        db,
        "from DOKUMENT_HANDLOWY h where ID_DOK_ORYGINALNEGO = (select o.ID_DOK_ORYGINALNEGO from ROZRACHUNEK r cross join DOKUMENT_HANDLOWY o"
        " on o.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU where r.ID_ROZRACHUNKU = {} and r.TYP_DOK = 'h')",
        settlement);
    for (const Invoice& h : paid)
        if (h.isOpen())
            throw Refusal(Refusal::held, "Dokument handlowy " + documentName(db, "DOKUMENT_HANDLOWY", h.id()) + " jest właśnie modyfikowany"
                                             + heldBy(db, h.SEMAFOR) + "!");
    const std::vector<prepayments::Part> taken = prepayments::freeOverpaid(db, settlement, amount);
    for (Invoice& h : paid) {
        h.ZALICZKA = db.value<decimal>("select round(total(abs(kwota)), 2) from dbo.HX_Func_PodajZaliczkiFaktury('f', 0, {}, '')", h.id());
        const ref own = settlements::find(db, settlements::ofInvoice, h.id());
        recordPaidAtOnce(db, h, own ? std::min(h.paidAtOnce, std::fabs(settlements::paidDirectly(db, own))) : 0);
    }
    return taken;
}

void link(Server& db, ref document, decimal amount, ref settlement, int family, ref user)
{
    if (family == toOrder) return prepayments::linkToOrder(db, settlement, amount, document);
    const Invoice h = openInvoice(db, document, user);
    if (!h.hasSettlement()) throw Refusal("Z tym dokumentem nie można kojarzyć płatności!");
    if (!anyRow(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {} and TYP_DOK = 'h'", settlement))
        return prepayments::linkToInvoice(db, settlement, amount, document, h.sells(), h.currency());
    for (const auto& [free, part] : takeOverpaid(db, settlement, amount))
        prepayments::linkToInvoice(db, free, part, document, h.sells(), h.currency());
}

struct Link : Group {
    COLUMN(ref,     document);
    COLUMN(decimal, amount);
    COLUMN(ref,     settlement);
    COLUMN(int32,   family);
    COLUMN(ref,     user);
};
Rows linkWhole(Server& db, const Link& a)
{
    link(db, a.document, a.amount, a.settlement, a.family, a.user);
    return {};
}

struct PartLink : Group {
    COLUMN(ref,     document);
    COLUMN(decimal, amount);
    COLUMN(decimal, needed);
    COLUMN(ref,     settlement);
    COLUMN(int32,   family);
    COLUMN(ref,     user);
};
Rows linkPart(Server& db, const PartLink& a)
{
    link(db, a.document, std::min(a.amount, a.needed), a.settlement, a.family, a.user);
    return {};
}

struct Unlink : Group {
    COLUMN(ref,     document);
    COLUMN(Text<1>, family);  // f invoice, z order
    COLUMN(ref,     settlement);
    COLUMN(ref,     user);
};
Rows unlink(Server& db, const Unlink& a)
{
    if (a.family == "z") prepayments::unlinkFromOrder(db, a.settlement, a.document);
    else prepayments::unlinkFromInvoice(db, a.settlement, openInvoice(db, a.document, a.user).id());
    return {};
}

struct OfOrders : Group {
    COLUMN(ref, document);
    COLUMN(ref, user);
};
// Answers their sum, in the document's currency. For a form whose document is worth something else since its goods came.
Rows linkThoseOfOrders(Server& db, const OfOrders& a)
{
    takeAdvancesOfOrders(db, openInvoice(db, a.document, a.user).id());
    return db.query("select round(total(abs(kwota)), 2) from dbo.HX_Func_PodajZaliczkiFaktury('f', 0, {}, '')", a.document);
}

Rows addAdvance(Server& db, const HX_DodajZaliczke& a)
{
    auto found = db.select<std::string, std::string, decimal>(
        "select NUMER, case DOK_WAL when 1 then rtrim(SYM_WAL) else '' end, PRZELICZNIK_WAL from ZAMOWIENIE where ID_ZAMOWIENIA = {}",
        a.order);
    if (found.empty()) throw Refusal("Nie znaleziono zamówienia!");
    auto& [number, currency, rate] = found[0];
    const settlements::Sum amount =
        currency.empty() ? settlements::Sum{money(a.amount)} : settlements::Sum{money(a.amount * rate), money(a.amount)};
    const ref payer = db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", a.contractor);
    prepayments::add(db, {a.company, a.warehouse, payer, a.day, a.side != "y", amount, currency, "Zaliczka do " + number},
                     {settlements::Means::cash, "gotówka"}, {a.till, a.user}, a.order);
    return {};
}

struct Rating : Group {
    COLUMN(ref, company);
    COLUMN(ref, contractor);
};
Rows rating(Server& db, const Rating& a)
{
    Rows found = db.query("select POZIOM, LICZBA, OPIS from OCENA_WIARYGODNOSCI where ID_KONTRAHENTA = {}", a.contractor);
    return found.empty() ? Rows::of(0, 0, "") : found;
}

const Procedure registered[] = {
    {pay},
    {"HX_ZmienFormePlatnosci", changeForm},
    {"HX_PodlaczZaliczkeDo", linkWhole},
    {"HX_PodlaczZaliczkeZRozbiciemDo", linkPart},
    {"HX_OdlaczZaliczkeOd", unlink},
    {"HX_PodlaczZaliczkiZamowien", linkThoseOfOrders},
    {addAdvance},
    {"WU_PobierzOceneWiarygodnosci", rating},
};

decimal dueForPurchase(Server& db, ref invoice, bool inCurrency, std::string, bool reverseCharge)
{
    if (!invoice) return 0;
    Invoice h = readInvoice(db, invoice);
    if (h.ODWROTNY) h.WEWNETRZNY = 0;  // the form sets both, and may have cleared them since
    h.ODWROTNY = reverseCharge;
    const settlements::Sum due = dueFor(db, h);
    return inCurrency ? due.currency : due.base;
}

decimal dueForReceipt(Server& db, ref document, bool inCurrency, std::string, bool reverseCharge)
{
    if (!document) return 0;
    const warehouse::Totals totals = warehouse::totalsOf(db, document, warehouse::readDocument(db, document).BRUTTO_NETTO);
    const Amount& amount = inCurrency ? totals.currency : totals.base;
    return reverseCharge ? amount.net : amount.gross;
}
const ScalarFunction functions[] = {{"HX_Func_PodajDoZaplatyRoznice", dueForPurchase},
                                    {"HX_Func_PodajDoZaplatyRozniceDokMag", dueForReceipt}};

Rows paymentsOf(Server& db, ref invoice)
{
    return db.query(
        "select f.ID_DOKUMENTU_FINANSOWEGO, f.ID_TYPU, t.SYGNATURA from INTER_FIN_ROZRACH i"
        " cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO"
        " cross join TYP_DOKUMENTU_FINANSOWEGO t on t.ID_TYPU = f.ID_TYPU where i.ID_ROZRACHUNKU = {} and +i.ID_FAKTURY = 0 order by 1",
        settlements::find(db, settlements::ofInvoice, invoice));
}
const TableFunction registeredPayments{"HX_Func_PodajZaplatyRozrachunku", "id_dokumentu_finansowego, id_typu, sygnatura", paymentsOf};
}
}
