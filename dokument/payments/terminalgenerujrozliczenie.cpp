#include "dokument/payments.hpp"
#include "dokument/payments/paymentforms.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace {
// In the base currency; nothing when it cannot be read. Of listed payments the terminal takes those by card.
std::optional<decimal> toAuthorise(const DocumentPayment& payment)
{
    if (!CLIP(payment.currency).empty() && !same(payment.currency, GLO::WAL_BAZOWA))
        return tryOne<decimal>("select POZOSTALO from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={} and ID_POZYCJI=0",
                               payment.document);
    const auto listed = tryOne<int>("select count(*) from ZAPLATA_WIELO_WAL where ID_DOKUMENTU_HANDLOWEGO={}", payment.document);
    if (!listed) return std::nullopt;
    return *listed ? cardPayments(payment.document) : payment.amount;
}

bool authorised(decimal amount, ref document) { return amount == 0 || AUTHORIZATIONEFT(0, amount, document, "h") == 1; }
}

Settling TERMINALGENERUJROZLICZENIE(const DocumentPayment& payment)
{
    decimal charged = 0;
    if (payment.byTerminal && ISDEFAULTEFT() == 1) {
        const std::optional<decimal> amount = toAuthorise(payment);
        if (!amount) MSG_OSTRZEZENIE(FILEERRORMSG());
        charged = payment.refund ? -std::abs(amount.value_or(0)) : amount.value_or(0);
        // Also while the terminal asks nothing has been paid: the program may be cut off before it answers.
        const bool waits = !amount || charged != 0;
        if (waits && !runOrWarn("call HX_OdrzuconoZaplate({})", payment.document)) return Settling::failed;
        if (!amount || !authorised(charged, payment.document)) return Settling::cardRefused;
    }
    if (runOrWarn(call(HX_GenerujRozliczenieDokumentuHandlowego{.company = GLO::ID_FIRMY,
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
                                                                .charged = charged != 0})))
        return Settling::done;
    if (!authorised(-charged, payment.document))
        MSG_OSTRZEZENIE("Transakcja kartą została wykonana, ale nie zapisano jej w rozrachunkach i nie udało się jej wycofać!");
    return Settling::failed;
}
