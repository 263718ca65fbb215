#include "platform/services/orderrights.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie_v.hpp"

ref typeOfOrders(byte side)
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY,
                    side == orders::fromCustomer ? "ZO" : "ZD");
}

bool maySeeOrderPrices(byte side, ref warehouse) { return may(side == orders::fromCustomer ? "ArtykCenSprz" : "ArtykCenOZ", warehouse); }

bool maySeePrices(const ZamowienieV& order) { return maySeeOrderPrices(order.TYPNUM, order.ID_MAGAZYNU); }

std::string orderPricesVisible()
{
    std::string condition = "1=1";
    for (auto [warehouse] : database().select<ref>("select ID_MAGAZYNU from MAGAZYN"))
        for (byte side : {orders::fromCustomer, orders::toSupplier})
            if (!maySeeOrderPrices(side, warehouse)) condition += sqlText(" and not (A.ID_MAGAZYNU={} and A.TYPNUM={})", warehouse, side);
    return condition;
}

bool mayChangeOrder(const ZamowienieV& order) { return mayOrWarned(Action::change, DocumentFamily::order, order.ID_ZAMOWIENIA); }
bool mayDeleteOrder(const ZamowienieV& order) { return mayOrWarned(Action::remove, DocumentFamily::order, order.ID_ZAMOWIENIA); }

bool mayTakePresentPrices(const ZamowienieV& order)
{
    if (!mayOrWarned("EZamCen", "Brak uprawnień na zmianę cen na zamówieniach w tym magazynie!", order.ID_MAGAZYNU)) return false;
    return order.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA || !mayOnlyOwn("EZamCen", order.ID_MAGAZYNU)
           || refused("Twoje uprawnienia pozwalają na edycję jedynie własnych zamówień!");
}
