#include "platform/common/devices/fiscal.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/devices/slips.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/globals.hpp"

using simulation::devices, simulation::Devices, simulation::record;
namespace slips = simulation::slips;

namespace {

WydrukFiskalny entryOf(const PaidDocument& paid, decimal amount, WydrukFiskalny::State state)
{
    const text title = state == WydrukFiskalny::cancelled ? "ODMOWA TERMINALA" : amount < 0 ? "ZWROT NA KARTĘ" : "PŁATNOŚĆ KARTĄ";
    WydrukFiskalny entry{.BRUTTO = amount, .RODZAJ = WydrukFiskalny::card, .STAN = state, .TRESC = slips::note(title, amount)};
    (paid.kind == "h"   ? entry.ID_DOKUMENTU_HANDLOWEGO
     : paid.kind == "m" ? entry.ID_DOK_MAGAZYNOWEGO
                        : entry.ID_DOKUMENTU_FINANSOWEGO) = paid.id;
    return entry;
}

// The charges, less refunds, for which nothing is booked yet.
std::string openCharges(const PaidDocument& paid)
{
    return sqlText(paid.kind == "h"   ? " where ID_DOKUMENTU_HANDLOWEGO={} and RODZAJ={} and STAN={}"
                   : paid.kind == "m" ? " where STAN and ID_DOK_MAGAZYNOWEGO={} and RODZAJ={} and STAN={}"
                                      : " where STAN and ID_DOKUMENTU_FINANSOWEGO={} and RODZAJ={} and STAN={}",
                   paid.id, byte(WydrukFiskalny::card), byte(WydrukFiskalny::open));
}

decimal chargedFor(const PaidDocument& paid)
{
    return database().value<decimal>("select round(total(BRUTTO), 2) from WYDRUK_FISKALNY" + openCharges(paid));
}

void closeCharges(const PaidDocument& paid)
{
    if (database().value<bool>("select 1 from WYDRUK_FISKALNY" + openCharges(paid)))
        database().execute("update WYDRUK_FISKALNY set STAN={}" + openCharges(paid), byte(WydrukFiskalny::finished));
}

bool authorised(const PaidDocument& paid, decimal amount)
{
    const byte terminal = devices().TERMINAL;
    if (terminal == Devices::noTerminal) {
        MSG_OSTRZEZENIE("Nie wybrano terminala płatniczego!");
        return false;
    }
    const std::string heading = "SYMULACJA terminala, kwota " + amountText(amount) + "|";
    const text question = amount < 0 ? "Czy zwrot na kartę przyjęty?" : "Czy płatność kartą przyjęta?";
    const bool accepted = terminal == Devices::accepts || (terminal == Devices::asks && confirmed(heading + std::string(question)));
    if (terminal == Devices::refuses) MSG_OSTRZEZENIE(heading + "Terminal odrzucił transakcję.");
    return doneOrWarned([&] {
               database().atomic([&] {
                   record(entryOf(paid, amount, accepted ? WydrukFiskalny::open : WydrukFiskalny::cancelled));
                   database().commitDurably();
               });
           })
           && accepted;
}

}

int32 ISDEFAULTEFT() { return devices().TERMINAL != Devices::noTerminal; }

int32 AUTHORIZATIONEFT(int32, decimal amount, ref document, text kind) { return authorised({document, kind}, amount); }

bool voidCardCharge(const PaidDocument& paid)
{
    decimal charged = 0;
    if (!doneOrWarned([&] {
            database().atomic([&] {
                charged = chargedFor(paid);
                if (charged == 0) return;
                record(entryOf(paid, -charged, WydrukFiskalny::open));
                closeCharges(paid);
                database().commitDurably();
            });
        }))
        return false;
    if (charged > 0) MSG_INFORMACJA("SYMULACJA terminala: płatność kartą " + amountText(charged) + " została zwrócona.");
    if (charged < 0) MSG_INFORMACJA("SYMULACJA terminala: zwrot na kartę " + amountText(-charged) + " został wycofany.");
    return true;
}

Settling bookWithCard(const CardBooking& booking)
{
    struct NotCharged {};
    const PaidDocument& paid = booking.paid;
    decimal onCard = 0;
    const auto book = [&] {
        refuseBlockedUser();
        const settlements::CardMoney money(database(), paid.kind, paid.id);
        booking.book();
        onCard = booking.byTerminal && ISDEFAULTEFT() ? money.change() : 0;
        if (chargedFor(paid) != onCard) throw NotCharged{};
        closeCharges(paid);
        if (booking.print) booking.print();
    };
    for (;;) {
        try {
            if (doneOrWarned([&] { database().atomic(book); })) return Settling::done;
            if (booking.undone) doneOrWarned(booking.undone);
            voidCardCharge(paid);
            return Settling::failed;
        } catch (const NotCharged&) {
        } catch (const Done& remark) {
            MSG_OSTRZEZENIE(remark.what());
            return Settling::done;
        }
        if (chargedFor(paid) != 0 && !voidCardCharge(paid)) return Settling::failed;
        if (onCard != 0 && !authorised(paid, onCard)) return Settling::cardRefused;
    }
}
