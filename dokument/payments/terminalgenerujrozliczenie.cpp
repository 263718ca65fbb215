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
                                                                 .sign = payment.refund ? 0 : 2,
                                                                 .atDesk = payment.atDesk}));
}

Settling approveAndSettle(const DocumentPayment& asked, const std::function<void(decimal payment)>& approve, RefusedCard refusedCard)
{
    DocumentPayment payment = asked;
    std::string otherForm;
    bool refused = false;
    const auto book = [&] {
        approve(otherForm.empty() ? payment.amount : 0);
        if (!otherForm.empty() || (refused && refusedCard == RefusedCard::offersOtherForm))
            database().call("HX_ZmienFormePlatnosci", GLO::ID_FIRMY, payment.document, otherForm);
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
    for (const auto& [amount, kind, document, waits, number, contractor] : rows<decimal, std::string, ref, bool, std::string, std::string>(
             "select w.BRUTTO, w.KIND, w.DOCUMENT, h.FLAGA_STANU or m.FLAGA_STANU or exists (select 1 from ROZRACHUNEK r"
             " where r.TYP_DOK=w.KIND and r.ID_DOKUMENTU=w.DOCUMENT and r.POZOSTALO<>0),"
             " coalesce(h.NUMER, m.NUMER, f.NUMER, ''), coalesce(h.KONTRAHENT, m.KONTRAHENT, k.NAZWA, '')"
             " from (select round(total(BRUTTO), 2) as BRUTTO, case when ID_DOKUMENTU_HANDLOWEGO>0 then 'h'"
             " when ID_DOK_MAGAZYNOWEGO>0 then 'm' else 'f' end as KIND,"
             " coalesce(ID_DOKUMENTU_HANDLOWEGO, ID_DOK_MAGAZYNOWEGO, ID_DOKUMENTU_FINANSOWEGO) as DOCUMENT from WYDRUK_FISKALNY"
             " where STAN and STAN={} and RODZAJ={} and ID_UZYTKOWNIKA={} group by KIND, DOCUMENT) w"
             " left join DOKUMENT_HANDLOWY h on w.KIND='h' and h.ID_DOKUMENTU_HANDLOWEGO=w.DOCUMENT"
             " left join DOKUMENT_MAGAZYNOWY m on w.KIND='m' and m.ID_DOK_MAGAZYNOWEGO=w.DOCUMENT"
             " left join DOKUMENT_FINANSOWY f on w.KIND='f' and f.ID_DOKUMENTU_FINANSOWEGO=w.DOCUMENT"
             " left join KONTRAHENT k on k.ID_KONTRAHENTA=f.ID_KONTRAHENTA where w.BRUTTO<>0",
             byte(WydrukFiskalny::open), byte(WydrukFiskalny::card), GLO::ID_UZYTKOWNIKA)) {
        if (!waits) voidCardCharge({document, kind});
        else
            charges += "|" + amountText(amount) + " – " + (CLIP(number).empty() ? "dokument bez numeru" : CLIP(number)) + ", " + contractor;
    }
    if (!charges.empty())
        MSG_OSTRZEZENIE("Program przerwał pracę po płatności kartą, zanim ją zaksięgował:" + charges
                        + "|Dokończ ten dokument albo zapłatę w rozrachunkach. Jeśli je anulujesz, kwota wróci na kartę.");
}
