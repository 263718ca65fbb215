// Reservations moved between the positions of customers' orders.
#include "platform/procedures/orders/orders.hpp"
#include "platform/testing/random/work.hpp"
#include <stdexcept>

namespace random_work {
namespace {
class ReservationWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        const std::string open =
            "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ARTYKULU = {} and TYP = Zamowienie::fromCustomer"
            " and ZAMOWIONO > ZREALIZOWANO and ID_POZYCJI_ZAMOWIENIA is not {}";
        const ref chosen = any(open, sample::paint, ref()), listed = any(open, sample::paint, chosen);
        return attempt([&] {
            db.atomic([&] {
                if (listed) return move(listed, chosen);
                clerk.order({{sample::paint, decimal(1 + roll(30))}});
            });
        });
    }
private:
    // The goods only change hands.
    void move(ref listed, ref chosen)
    {
        const auto reserved = [&] { return db.value<decimal>("select ZAREZERWOWANO from ARTYKUL where ID_ARTYKULU = {}", sample::paint); };
        const decimal before = reserved();
        db.call("WU_ZapiszPozycjeDoPrzeniesieniaRezerwacji", listed, chosen, decimal(1 + roll(8)), user);
        db.call("WU_PrzeniesRezerwacjewgKierunku", listed, user, roll(2) == 1);
        if (reserved() != before) throw std::logic_error("moving a reservation changed how much is reserved");
    }
};
const Subject registered{"reservations", make<ReservationWork>};
}
}
