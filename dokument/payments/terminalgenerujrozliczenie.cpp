#include "dokument/frame/headerparts.hpp"
#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/wydruk_fiskalny.hpp"

void settle(const DocumentPayment& payment)
{
    database().run(call(HX_GenerujRozliczenieDokumentuHandlowego{.company = GLO::ID_FIRMY,
                                                                 .warehouse = GLO::ID_MAGAZYNU,
                                                                 .invoice = payment.document,
                                                                 .amount = payment.amount,
                                                                 .currency = payment.currency,
                                                                 .advances = std::abs(payment.advances),
                                                                 .till = payment.cashRegister,
                                                                 .account = payment.account,
                                                                 .user = GLO::ID_UZYTKOWNIKA,
                                                                 .employee = GLO::ID_PRACOWNIKA,
                                                                 .sign = payment.refund ? 0 : 2}));
}

Settling approveAndSettle(const DocumentPayment& asked, const std::function<void(decimal payment)>& approve, RefusedCard refusedCard)
{
    DocumentPayment payment = asked;
    std::string otherForm;
    bool refused = false;
    const auto book = [&] {
        approve(otherForm.empty() ? payment.amount : 0);
        if (!otherForm.empty()) database().call("HX_ZmienFormePlatnosci", GLO::ID_FIRMY, payment.document, otherForm);
        if (refused) dropCardPayments(payment.document);
        settle(payment);
    };
    for (;;) {
        const Settling outcome = bookWithCard({.paid = {payment.document}, .byTerminal = payment.byTerminal, .book = book});
        if (outcome != Settling::cardRefused) return outcome == Settling::done && refused ? Settling::cardRefused : outcome;
        refused =
            refusedCard == RefusedCard::leavesUnpaid || !confirmed("Czy zmienić formę płatności na inną?") || !pickPaymentFormOfInvoice();
        if (!refused) otherForm = CLIP(FORP.NAZWA);
        if (refused || FORP.DNI_NALEZNOSCI > 0) payment.amount = 0;
    }
}

bool approveWithDeposit(ref document, const std::function<void()>& approve)
{
    return bookWithCard({.paid = {document, "m"}, .book = approve}) == Settling::done;
}

Settling TERMINALGENERUJROZLICZENIE(const DocumentPayment& payment)
{
    return bookWithCard({.paid = {payment.document}, .byTerminal = payment.byTerminal, .book = [&] { settle(payment); }});
}

// What was charged for a document that is gone, or has been paid otherwise since, goes back at once.
void remindOfUnbookedCharges()
{
    std::string charges;
    for (const auto& [amount, invoice, document, waits, number, contractor] : rows<decimal, ref, ref, bool, std::string, std::string>(
             "select round(total(w.BRUTTO), 2) as amount, w.ID_DOKUMENTU_HANDLOWEGO, w.ID_DOK_MAGAZYNOWEGO,"
             " h.FLAGA_STANU or m.FLAGA_STANU or exists (select 1 from ROZRACHUNEK r where r.POZOSTALO<>0"
             " and (r.TYP_DOK='h' and r.ID_DOKUMENTU=w.ID_DOKUMENTU_HANDLOWEGO or r.TYP_DOK='m' and r.ID_DOKUMENTU=w.ID_DOK_MAGAZYNOWEGO)),"
             " coalesce(h.NUMER, m.NUMER, ''), coalesce(h.KONTRAHENT, m.KONTRAHENT, '')"
             " from WYDRUK_FISKALNY w left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO=w.ID_DOKUMENTU_HANDLOWEGO"
             " left join DOKUMENT_MAGAZYNOWY m on m.ID_DOK_MAGAZYNOWEGO=w.ID_DOK_MAGAZYNOWEGO"
             " where w.STAN and w.STAN={} and w.RODZAJ={} and w.ID_UZYTKOWNIKA={}"
             " group by w.ID_DOKUMENTU_HANDLOWEGO, w.ID_DOK_MAGAZYNOWEGO having amount<>0",
             byte(WydrukFiskalny::open), byte(WydrukFiskalny::card), GLO::ID_UZYTKOWNIKA)) {
        if (!waits) voidCardCharge(invoice ? PaidDocument{invoice} : PaidDocument{document, "m"});
        else
            charges += "|" + amountText(amount) + " – " + (CLIP(number).empty() ? "dokument bez numeru" : CLIP(number)) + ", " + contractor;
    }
    if (!charges.empty())
        MSG_OSTRZEZENIE("Program przerwał pracę po płatności kartą, zanim ją zaksięgował:" + charges
                        + "|Dokończ ten dokument albo zapłatę w rozrachunkach. Jeśli je anulujesz, kwota wróci na kartę.");
}
