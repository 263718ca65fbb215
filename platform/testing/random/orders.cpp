// Orders: made, changed, reserved and realized onto the documents that the user's other work has open.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {
using namespace sample;

class OrderWork final : public Work {
public:
    using Work::Work;
    // Cancelling is never refused.
    bool step() override
    {
        const ref id =
            any("select ID_ZAMOWIENIA from ZAMOWIENIE where SEMAFOR = {} and FLAGA_STANU in (EditState::added, EditState::changed)", user);
        if (!id) return attempt([&] { db.atomic([&] { begin(); }); });
        if (roll(8) > 0) return attempt([&] { db.atomic([&] { goOn(id); }); });
        db.atomic([&] { orders::cancelEdit(db, orders::openOrder(db, id, user)); });
        return true;
    }
private:
    decimal someQuantity() { return decimal(1 + roll(12)); }
    ref someArticle() { return std::array{cement, paint, soldOut, transport}[roll(4)]; }
    // Screws come in boxes.
    orders::Position somePosition(const Zamowienie& order)
    {
        return roll(4) ? orders::proposed(db, order, someArticle(), Quantity::inUsualUnits(someQuantity()))
                       : orders::proposed(db, order, screws, Quantity::kept(100 * someQuantity(), "op"));
    }

    ref someDelivery(ref article)
    {
        return any("select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where POZ_PRZYCHODU_OK = 1"
                   " and ILOSC > WYDANO + ZAREZERWOWANO and ID_ARTYKULU = {}",
                   article);
    }

    void begin()
    {
        const ref order =
            any("select ID_ZAMOWIENIA from ZAMOWIENIE where DATA = {} and STAN_REALIZ <> 'Z' and TRYBREJESTRACJI <> Zamowienie::buffer",
                TODAY());
        switch (roll(18)) {
        case 0:
        case 1: return void(clerk.order({{someArticle(), someQuantity()}, {someArticle(), someQuantity()}}, roll(3) ? customer : supplier));
        case 2: return orders::beginChange(db, orders::freeOrder(db, order), user);
        case 3: return orders::deleteOrder(db, orders::freeOrder(db, order));
        case 4: return void(db.call(roll(2) ? "WU_ZarezerwujDlaZazZamowien" : "WU_WycofajRezerwacjeDlaZaznZamowien", order, user));
        case 5: return void(db.call("WU_UstawStanZamowien", order, user, company, roll(2) ? "Y" : "A"));
        case 6: return reopen(any("select ID_ZAMOWIENIA from ZAMOWIENIE where STATUS_ZAM in ('A', 'Y')"));
        case 7: return void(db.call("WU_PowielZamowienia", company, mainWarehouse, user, order, false));
        case 8:
            return void(db.call("WU_PrzeniesZaznZamZbufora", company, mainWarehouse, user,
                                any("select ID_ZAMOWIENIA from ZAMOWIENIE where TRYBREJESTRACJI = Zamowienie::buffer"), 10));
        case 9: return biller.payInAdvance(orders::freeOrder(db, order).ID_ZAMOWIENIA, someQuantity(), user);
        default: return realize(order);
        }
    }

    void reopen(ref ended)
    {
        const auto status = db.value<std::string>("select STATUS_ZAM from ZAMOWIENIE where ID_ZAMOWIENIA = {}", ended);
        db.call("WU_PrzywrocStanZamowien", ended, user, company, status);
    }

    void goOn(ref id)
    {
        const Zamowienie order = orders::openOrder(db, id, user);
        const ref position = any("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", id);
        const ref article = db.value<ref>("select ID_ARTYKULU from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}", position);
        switch (position ? roll(8) : 0) {
        case 0: {
            const orders::Position added = somePosition(order);
            return void(orders::addPosition(db, order, added, roll(2) ? ref() : someDelivery(added.article)));
        }
        case 1:
            return orders::changePosition(db, position, orders::proposed(db, order, article, Quantity::inUsualUnits(someQuantity())),
                                          std::array{ref(), ref(), ref(-1), someDelivery(article)}[roll(4)]);
        case 2: return orders::removePosition(db, position);
        case 3: return convert(order);
        case 4: return void(db.call("WU_UstawCenyAktualne", id, user, 233));
        default: return orders::approve(db, id);
        }
    }

    // Advances hold the order to its currency.
    void convert(const Zamowienie& order)
    {
        const bool toEuro = order.ZALICZKA == 0 ? roll(2) == 0 : order.DOK_WAL != 0;
        db.call("WU_PrzeliczWalutyPozycjiZamowienia", order.ID_ZAMOWIENIA, "EUR", toEuro, TODAY(), 4 + decimal(roll(3)) / 10, 4);
    }

    void realize(ref order)
    {
        constexpr int forRealization = 3;
        const ref invoice = any("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where SEMAFOR = {} and"
                                " FLAGA_STANU in (EditState::added, EditState::changed)",
                                user);
        const ref document =
            any("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where SEMAFOR = {} and ID_DOKUMENTU_HANDLOWEGO is null"
                " and coalesce(DOK_KOREKTY, 0) = 0 and ID_MAGAZYNU = {}",
                user, mainWarehouse);
        db.call("WU_AutoRezerwacja", order, "FIFO", forRealization, user);
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = min(DO_REALIZACJI, {}) where ID_ZAMOWIENIA = {}", someQuantity(), order);
        db.execute(
            "insert or ignore into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select MarkKind::positionsToRealize, ID_POZYCJI_ZAMOWIENIA, {} from"
            " POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}",
            user, order);
        Value leftOut;
        if (invoice && roll(2))
            db.run(call(QZ_RealizacjaZamowien{
                       .document = invoice, .order = order, .day = TODAY(), .company = company, .warehouse = mainWarehouse, .user = user}),
                   [&](text) { return &leftOut; });
        else if (document) db.call("WU_DodajPozycjeZamowieniaNaDok", order, document, TODAY(), 1, 1, user, "");
        else db.call("WU_WycofajrezerwacjePrzyRealizacji", order, 1, user);
    }

    InvoiceClerk biller{db};
};
const Subject registered{"orders", make<OrderWork>};
}
}
