// Templates, and serial documents from them.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class SerialWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        const ref pattern = any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where TRYBREJESTRACJI = {}", +invoices::pattern);
        if (!pattern || roll(8) == 0) return attempt([&] { db.atomic([&] { addTemplate(); }); });
        if (roll(20) == 0) return attempt([&] { biller.remove(pattern, false, user); });
        if (roll(30) == 0) return attempt([&] { db.atomic([&] { changeThresholds(); }); });
        return attempt([&] { generate(pattern); });
    }
private:
    // None, or one that most documents reach.
    void changeThresholds()
    {
        db.execute("delete from PROGI_RABATOWE");
        if (roll(2))
            insertRow(db, "PROGI_RABATOWE",
                      {{"ID_FIRMY", company}, {"WARTOSC_OD", decimal(roll(100))}, {"RABAT", 1 - decimal(roll(1200)) / 100}});
    }

    void addTemplate()
    {
        const decimal price = decimal(1 + roll(9000)) / 100;
        biller.invoice({{roll(2) ? cable : screws, decimal(1 + roll(3)), price}, {transport, 1, price}},
                       {.paymentForm = roll(2) ? "przelew" : "gotówka",
                        .mode = roll(2) ? "Netto" : "Brutto",
                        .currency = roll(5) ? "" : "EUR",
                        .registration = invoices::pattern,
                        .user = user});
    }

    void generate(ref pattern)
    {
        const ref recipients[] = {ref(), regularCustomer, blockedCustomer};
        const ref made = db.value<ref>(call(WU_GenerujDokSeryjne{.user = user,
                                                                 .pattern = pattern,
                                                                 .day = TODAY(),
                                                                 .contractor = recipients[roll(std::size(recipients))],
                                                                 .currentPrices = roll(2) != 0,
                                                                 .skipIssued = true,
                                                                 .pay = roll(2) != 0}));
        if (made) db.call("WU_GenAktRozrach", user, made);
    }

    InvoiceClerk biller{db};
};
const Subject registered{"serial", make<SerialWork>};
}
}
