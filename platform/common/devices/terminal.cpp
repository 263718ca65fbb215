#include "platform/common/devices/fiscal.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/devices/slips.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"

using namespace simulation;

namespace {

// Less refunds.
decimal chargedToCard(ref document)
{
    return database().value<decimal>(
        "select round(total(BRUTTO), 2) from WYDRUK_FISKALNY where ID_DOKUMENTU_HANDLOWEGO={} and RODZAJ={} and STAN={}", document,
        byte(Entry::card), byte(Entry::finished));
}

void log(ref document, decimal amount, bool accepted)
{
    const text title = !accepted ? "ODMOWA TERMINALA" : amount < 0 ? "ZWROT NA KARTĘ" : "PŁATNOŚĆ KARTĄ";
    database().atomic([&] {
        record({.ID_DOKUMENTU_HANDLOWEGO = document,
                .BRUTTO = amount,
                .RODZAJ = Entry::card,
                .STAN = accepted ? Entry::finished : Entry::cancelled,
                .TRESC = slips::note(title, amount)});
        database().commitDurably();
    });
}

}

int32 ISDEFAULTEFT() { return devices().TERMINAL != Devices::noTerminal; }

int32 AUTHORIZATIONEFT(int32, decimal amount, ref document, text)
{
    const byte terminal = devices().TERMINAL;
    if (terminal == Devices::noTerminal) {
        MSG_OSTRZEZENIE("Nie wybrano terminala płatniczego!");
        return 0;
    }
    const std::string heading = "SYMULACJA terminala, kwota " + amountText(amount) + "|";
    const text question = amount < 0 ? "Czy zwrot na kartę przyjęty?" : "Czy płatność kartą przyjęta?";
    const bool accepted = terminal == Devices::accepts || (terminal == Devices::asks && confirmed(heading + std::string(question)));
    if (terminal == Devices::refuses) MSG_OSTRZEZENIE(heading + "Terminal odrzucił transakcję.");
    return doneOrWarned([&] { log(document, amount, accepted); }) && accepted;
}

bool chargeCard(int32 window, ref document, decimal amount)
{
    if (!ISDEFAULTEFT()) amount = 0;
    if (chargedToCard(document) == ROUND(amount, 0.01)) return true;
    return voidCardCharge(document) && (amount == 0 || AUTHORIZATIONEFT(window, amount, document) == 1);
}

bool voidCardCharge(ref document)
{
    decimal charged = 0;
    if (!doneOrWarned([&] {
            charged = chargedToCard(document);
            if (charged != 0) log(document, -charged, true);
        }))
        return false;
    if (charged != 0) MSG_INFORMACJA("SYMULACJA terminala: płatność kartą " + amountText(charged) + " została zwrócona.");
    return true;
}
