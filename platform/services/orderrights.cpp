#include "platform/services/orderrights.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie_v.hpp"

namespace {

constexpr text onlyOwnChanged = "Twoje uprawnienia pozwalają na edycję jedynie własnych zamówień!";

bool reaches(text right, const ZamowienieV& order, ref type, text refusal)
{
    if (order.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA || !DOSTEPDOWLASNYCHDOKUMENTOW(right, order.ID_MAGAZYNU, type)) return true;
    MSG_OSTRZEZENIE(refusal);
    return false;
}

}

ref typeOfOrders(byte side)
{
    return one<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY,
                    side == orders::fromCustomer ? "ZO" : "ZD");
}

bool maySeeOrderPrices(byte side, ref warehouse)
{
    return POBIERZUPRAWNIENIE(side == orders::fromCustomer ? "ArtykCenSprz" : "ArtykCenOZ", warehouse);
}

bool maySeePrices(const ZamowienieV& order) { return maySeeOrderPrices(order.TYPNUM, order.ID_MAGAZYNU); }

std::string orderPricesVisible()
{
    std::string condition = "1=1";
    for (auto [warehouse] : database().select<ref>("select ID_MAGAZYNU from MAGAZYN"))
        for (byte side : {orders::fromCustomer, orders::toSupplier})
            if (!maySeeOrderPrices(side, warehouse)) condition += sqlText(" and not (A.ID_MAGAZYNU={} and A.TYPNUM={})", warehouse, side);
    return condition;
}

bool mayChangeOrder(const ZamowienieV& order)
{
    const ref type = typeOfOrders(order.TYPNUM);
    if (isOwnNew("ZAMOWIENIE", order.ID_ZAMOWIENIA)) return permitted("DZam", "Brak uprawnień na dodawanie zamówień!", 0, type);
    return permitted("EZam", "Brak uprawnień na edycję zamówień!", 0, type) && reaches("EZam", order, type, onlyOwnChanged)
           && (!order.DOK_ZABLOKOWANY || permitted("EZamBlok", "Twoje uprawnienia nie pozwalają na edycję zablokowanych zamówień!"))
           && (order.STAN_ZAM != "Y" || permitted("EZamZamk", "Twoje uprawnienia nie pozwalają na edycję zamkniętych zamówień!"));
}

bool mayTakePresentPrices(const ZamowienieV& order)
{
    return reaches("EZamCen", order, 0, onlyOwnChanged)
           && permitted("EZamCen", "Brak uprawnień na zmianę cen na zamówieniach w tym magazynie!", order.ID_MAGAZYNU);
}

bool mayDeleteOrder(const ZamowienieV& order)
{
    const ref type = typeOfOrders(order.TYPNUM);
    return permitted("UZam", "Brak uprawnień na usuwanie zamówień!", 0, type)
           && reaches("UZam", order, type, "Twoje uprawnienia pozwalają na kasowanie jedynie własnych zamówień!")
           && (!order.DOK_ZABLOKOWANY || permitted("UZamBlok", "Twoje uprawnienia nie pozwalają na usuwanie zablokowanych zamówień!"));
}

bool mayReserveGoods() { return permitted("RezTowZam", "Brak uprawnień na rezerwację towaru!"); }
