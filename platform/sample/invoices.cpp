#include "platform/sample/invoices.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace sample {
namespace {
using invoices::Invoice, invoices::readInvoice;
using settlements::Means;

constexpr int daysToPay = 14, plus = 2;

bool sells(Server& db, ref type) { return anyRow(db, "from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU = {} and TYP_DOKUMENTU = 's'", type); }
ref contractorOf(Server& db, const Terms& t) { return t.contractor ? t.contractor : sells(db, t.type) ? customer : supplier; }

// The form passes the header as it holds it.
template <class Call> Call callFor(const DokumentHandlowy& h)
{
    Call a;
    a.invoice = h.ID_DOKUMENTU_HANDLOWEGO;
    a.number = h.NUMER;
    a.paymentForm = h.FORMA_PLATNOSCI;
    a.place = h.MIEJSCE;
    a.receiptDay = h.DATA_WPLYWU;
    a.issueDay = h.DATA_WYSTAWIENIA;
    a.saleDay = h.DATA_SPRZEDAZY;
    a.receivedDay = h.DATA_OTRZYMANIA;
    a.dueDay = h.TERMIN_PLAT;
    a.contractor = h.ID_KONTRAHENTA;
    a.payer = h.ID_PLATNIKA;
    a.remarks = h.UWAGI;
    a.discount = std::fabs(h.NARZUT_RABAT);
    a.discountSign = h.NARZUT_RABAT < 0 ? 0 : plus;
    a.inCurrency = h.DOK_WAL;
    a.currency = h.SYM_WAL;
    a.rate = h.PRZELICZNIK_WAL;
    a.rateDay = h.DATA_KURS_WAL;
    a.mode = h.OBLICZANIE_WG_CEN;
    a.user = h.SEMAFOR;
    a.employee = h.ID_PRACOWNIKA;
    a.registration = h.TRYBREJESTRACJI;
    a.advanceDeferred = h.ZALICZKA_ODROCZONA;
    a.confirmedInEu = true;
    return a;
}
}

ref InvoiceClerk::approved(const std::function<ref()>& enter, decimal payment)
{
    ref id;
    db.atomic([&] { approve(id = enter(), payment); });
    return id;
}

ref InvoiceClerk::invoice(const std::vector<Line>& lines, const Terms& terms)
{
    return approved([&] {
        ref id = open(terms);
        for (const Line& line : lines) add(id, line);
        return id;
    });
}

ref InvoiceClerk::invoiceOf(const std::vector<ref>& attached, const Terms& terms)
{
    const WorkingAs rights{worksAs};
    return approved([&] {
        ref id = open(terms);
        for (ref document : attached) db.call("QZ_DolaczWZdoDokumentuHandlowego", id, document, terms.user);
        if (terms.discount != 0) invoices::giveDiscount(db, company, sqlText("p.ID_DOK_HANDLOWEGO = {}", id), terms.discount);
        return id;
    });
}

ref InvoiceClerk::advance(const std::vector<Line>& lines, decimal paid, Terms terms)
{
    terms.registration = invoices::advance;
    terms.mode = "Brutto";
    return approved(
        [&] {
            ref id = open(terms);
            for (const Line& line : lines) add(id, line);
            return id;
        },
        paid);
}

ref InvoiceClerk::nextAdvance(ref first, decimal paid)
{
    return approved([&] { return openInChain(first, invoices::advance); }, paid);
}

ref InvoiceClerk::finalInvoice(ref first)
{
    return approved([&] { return openInChain(first, invoices::ordinary); });
}

ref InvoiceClerk::prepayment(decimal amount, const Terms& t)
{
    const WorkingAs rights{worksAs};
    const settlements::Sum sum = t.currency.empty() ? settlements::Sum{amount} : settlements::Sum{money(amount * t.rate), amount};
    const Means means = settlements::meansOf(db, company, t.paymentForm) == Means::cash ? Means::cash : Means::other;
    ref id;
    db.atomic([&] {
        id = prepayments::add(
            db, {company, mainWarehouse, contractorOf(db, t), t.day ? t.day : TODAY(), sells(db, t.type), sum, t.currency, "Zaliczka"},
            {means, t.paymentForm}, {till, t.user});
    });
    return id;
}

void InvoiceClerk::payInAdvance(ref order, decimal amount, ref user)
{
    const WorkingAs rights{worksAs};
    const Zamowienie z = orders::readOrder(db, order);
    db.run(call(HX_DodajZaliczke{.company = company,
                                 .warehouse = mainWarehouse,
                                 .till = till,
                                 .contractor = z.ID_KONTRAHENTA,
                                 .side = z.TYP == orders::fromCustomer ? "w" : "y",
                                 .amount = amount,
                                 .order = order,
                                 .day = TODAY(),
                                 .user = user}));
}

ref InvoiceClerk::open(const Terms& t)
{
    const WorkingAs rights{worksAs};
    const date day = t.day ? t.day : TODAY();
    const bool foreign = !t.currency.empty();
    ref id;
    db.atomic([&] {
        id = db.value<ref>("call QZ_DodajParagon_Pre({}, {}, {}, {}, {}, {}, {})", t.user, mainWarehouse, company, day, contractorOf(db, t),
                           t.type, "Poznań");
        updateRow(db, "DOKUMENT_HANDLOWY", id,
                  {
                      {"FORMA_PLATNOSCI", t.paymentForm},
                      {"TERMIN_PLAT", day + (settlements::meansOf(db, company, t.paymentForm) == Means::later ? daysToPay : 0)},
                      {"NARZUT_RABAT", t.discount},
                      {"DOK_WAL", foreign},
                      {"SYM_WAL", t.currency},
                      {"PRZELICZNIK_WAL", foreign ? t.rate : 0},
                      {"PRZELICZNIK_WAL_PZ", foreign ? t.rate : 0},
                      {"DATA_KURS_WAL", foreign ? day - 1 : 0},
                      {"TRYBREJESTRACJI", t.registration},
                      {"ID_FZAL_ORG", std::int64_t(t.firstAdvance)},
                      {"ID_PRACOWNIKA", db.value<ref>("select ID_PRACOWNIKA from UZYTKOWNIK where ID_UZYTKOWNIKA = {}", t.user)},
                  });
        if (!t.mode.empty()) updateRow(db, "DOKUMENT_HANDLOWY", id, {{"OBLICZANIE_WG_CEN", t.mode}});
    });
    return id;
}

ref InvoiceClerk::openInChain(ref first, int registration, ref user)
{
    const WorkingAs rights{worksAs};
    ref id;
    db.atomic([&] {
        const Invoice f = readInvoice(db, first);
        id = open(
            {f.ID_TYPU, f.ID_KONTRAHENTA, 0, f.FORMA_PLATNOSCI, "Brutto", 0, f.currency(), f.PRZELICZNIK_WAL, registration, first, user});
        const Invoice h = readInvoice(db, id);
        invoices::copyPositions(db, first, [&](ref place, bool services) { return invoices::documentFor(db, h, place, services); });
    });
    return id;
}

ref InvoiceClerk::add(ref invoice, const Line& line)
{
    const WorkingAs rights{worksAs};
    ref id;
    db.atomic([&] {
        const Invoice h = invoices::openInvoice(db, invoice);
        auto [place, service, code, listed] =
            db.select<ref, bool, std::string, decimal>(
                  "select a.ID_MAGAZYNU, a.RODZAJ = 'Usługa', case when {} then a.VAT_SPRZEDAZY else a.VAT_ZAKUPU end,"
                  " case when {} then c.CENA_NETTO else a.CENA_ZAKUPU_NETTO end from ARTYKUL a"
                  " left join CENA_ARTYKULU c on c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = a.ID_CENY_DOM where a.ID_ARTYKULU = {}",
                  h.sells(), h.sells(), line.article)
                .at(0);
        const decimal tax = vatRate(db, code), rate = h.DOK_WAL ? h.costRate : 1;
        const Amount own =
            line.price == 0 ? fromNet(money(listed / rate), tax) : bothSides({line.price, line.price}, h.OBLICZANIE_WG_CEN, tax);
        id = warehouse::addPosition(db, invoices::documentFor(db, h, place, service),
                                    {.article = line.article,
                                     .quantity = line.quantity,
                                     .vatCode = code,
                                     .price = {money(own.net * rate), money(own.gross * rate)},
                                     .currencyPrice = h.DOK_WAL ? own : Amount(),
                                     .documentDiscount = db.value<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY" + h.where()),
                                     .byHand = true});
    });
    return id;
}

ref InvoiceClerk::correct(ref invoice, ref user)
{
    const WorkingAs rights{worksAs};
    return db.value<ref>("call HX_DodajKorekteDokHandl({},{},{},0)", invoice, TODAY(), user);
}

void InvoiceClerk::change(ref invoice, ref user)
{
    const WorkingAs rights{worksAs};
    if (readInvoice(db, invoice).DOK_KOREKTY) db.call("HX_PoprawKorekteDokHandl", invoice, user);
    else db.call("QZ_PoprawDokumentHandlowyPre", invoice, 0, user);
}

void InvoiceClerk::approve(ref invoice, decimal payment)
{
    const WorkingAs rights{worksAs};
    const Invoice h = readInvoice(db, invoice);
    if (h.DOK_KOREKTY)
        return void(
            db.run(call(HX_ZatwierdzKorekteDokHandl{.correction = invoice,
                                                    .day = h.DATA_WYSTAWIENIA,
                                                    .due = h.TERMIN_PLAT,
                                                    .paymentForm = h.FORMA_PLATNOSCI,
                                                    .remarks = db.value<Text<1000>>("select UWAGI from DOKUMENT_HANDLOWY" + h.where()),
                                                    .user = h.SEMAFOR})));
    const auto header = db.records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY" + h.where()).at(0);
    if (h.FLAGA_STANU == warehouse::changed) return void(db.run(call(callFor<QZ_ZatwierdzZmianyDokumentuHandlowego>(header))));
    if (payment < 0 && settlements::meansOf(db, company, h.FORMA_PLATNOSCI) == Means::later) payment = 0;
    auto a = callFor<QZ_ZatwierdzDokumentHandlowy>(header);
    const numbering::Format format = numbering::formatOf(db, h.subject());
    a.format = format.pattern;
    a.perWarehouse = format.perWarehouse;
    a.numberingMode = format.mode;
    a.restart = format.restart;
    a.payment = a.currencyPayment = std::max(payment, 0.0);
    db.run(call(a));
    if (payment < 0)
        payment =
            db.value<decimal>("select case DOK_WAL when 1 then POZOSTALO_WAL else POZOSTALO end from DOKUMENT_HANDLOWY_V" + h.where());
    db.run(call(HX_GenerujRozliczenieDokumentuHandlowego{
        .invoice = invoice, .amount = payment, .till = till, .user = a.user, .employee = a.employee}));
}

void InvoiceClerk::cancel(ref invoice)
{
    const WorkingAs rights{worksAs};
    const Invoice h = readInvoice(db, invoice);
    if (h.DOK_KOREKTY) db.call("HX_AnulujKorekteDokHandl", invoice, h.SEMAFOR);
    else if (h.FLAGA_STANU == warehouse::changed) db.call("QZ_AnulujZmianyDokumentuHandlowego", invoice, "", h.TRYBREJESTRACJI);
    else db.run(call(QZ_AnulujDokumentHandlowy{.invoice = invoice, .action = "Upd", .user = h.SEMAFOR}));
}

void InvoiceClerk::remove(ref invoice, bool keepDocuments, ref user)
{
    const WorkingAs rights{worksAs};
    if (readInvoice(db, invoice).DOK_KOREKTY) return void(db.call("HX_UsunKorekteDokHandl", invoice, user));
    db.run(call(QZ_AnulujDokumentHandlowy{.invoice = invoice, .action = "Del", .keepDocuments = keepDocuments, .user = user}));
}

std::vector<ref> InvoiceClerk::documents(ref invoice)
{
    return readIds(db, "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO = {} order by 1", invoice);
}

std::vector<ref> InvoiceClerk::positions(ref invoice)
{
    return readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {} order by 1", invoice);
}
}
