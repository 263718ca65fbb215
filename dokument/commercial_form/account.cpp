#include "dokument/commercial_form/payment.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/rachunek_firmy.hpp"
#include "platform/tables/rachunek_kontrahenta.hpp"

namespace commercial_form {
namespace {

std::string currencyOr(text symbol) { return CLIP(CLIP(symbol).empty() ? text(GLO::WAL_BAZOWA) : symbol); }

}

BankAccount::BankAccount(Window& window, const Edit& edit) : Component(window), edit(edit) { Number.typing = false; }

void BankAccount::read()
{
    const std::pair wanted{DOKH.ID_RACHUNKU, isSale()};
    if (std::exchange(readFor, wanted) == wanted) return;
    const auto found = isSale() ? rows<std::string, std::string>(
                           "select LK || ' ' || NUMER_RACHUNKU, SYM_WAL from RACHUNEK_FIRMY where ID_RACHUNKU={}", DOKH.ID_RACHUNKU)
                                : rows<std::string, std::string>("select LK || ' ' || NUMER_RACHUNKU, SYM_WAL from "
                                                                     + savedRows("RACHUNEK_KONTRAHENTA") + " a where ID_RACHUNKU={}",
                                                                 DOKH.ID_RACHUNKU);
    std::tie(NUMER_KONTA, currency) = found.empty() ? std::tuple<std::string, std::string>() : found[0];
}

void BankAccount::prepare()
{
    read();
    Number.Value.hidden = DOKH.FORMA_PLATNOSCI == "przedpłata";
    Number.Value.disabled = edit.viewing();
}

void BankAccount::propose()
{
    if (DOKH.ID_RACHUNKU == 0 && !edit.viewing() && (edit.adding() || !isSale())) proposeAnew();
}

void BankAccount::proposeAnew()
{
    DOKH.ID_RACHUNKU =
        ofSlot > 0 ? ofSlot
        : !isSale()
            ? one<ref>("select " + savedColumn("KONTRAHENT", "ID_RACHUNKU") + " from KONTRAHENT where ID_KONTRAHENTA={}", DOKH.ID_PLATNIKA)
        : edit.order.account > 0 ? edit.order.account
                                 : usualCompanyAccount(DOKH.SYM_WAL);
}

void BankAccount::choose()
{
    if (isSale()) {
        if (RACHFIR.read(DOKH.ID_RACHUNKU)) RACHFIR.clear();
        if (picked(RACHUNKI_FIRMY_BRW)) DOKH.ID_RACHUNKU = RACHFIR.ID_RACHUNKU;
        return;
    }
    if (KON.read(DOKH.ID_PLATNIKA)) return;
    if (picked(RACHUNKI_KONTRAHENTA_BRW, selectRecord)) DOKH.ID_RACHUNKU = RACHKON.ID_RACHUNKU;
    KON.read(DOKH.ID_KONTRAHENTA);
}

bool BankAccount::suits()
{
    read();
    text doubt;
    if (DOKH.ID_RACHUNKU == 0 && DOKH.FORMA_PLATNOSCI == "przelew")
        doubt = issuedByUs() ? "Nie wybrano numeru rachunku bankowego wystawcy.|Czy kontynuować?"
                             : "Nie wybrano numeru rachunku bankowego odbiorcy.|Czy kontynuować?";
    if (DOKH.ID_RACHUNKU > 0 && currencyOr(currency) != currencyOr(DOKH.SYM_WAL))
        doubt = issuedByUs() ? "Waluta dokumentu i rachunku konta wystawcy nie jest zgodna!|Czy kontynuować?"
                             : "Waluta dokumentu i rachunku konta odbiorcy nie jest zgodna!|Czy kontynuować?";
    if (doubt.empty() || confirmed(doubt)) return true;
    owner.select(Number.Pick);
    return false;
}

}
