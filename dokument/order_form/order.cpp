#include "dokument/order_form/order.hpp"
#include "platform/services/orderrights.hpp"

namespace order_form {

ref orderType(byte side)
{
    INITTYPOWZAMOWIEN();
    return side == Zamowienie::fromCustomer ? TypyZamowien.ZO : TypyZamowien.ZD;
}

bool maySeePrices() { return maySeeOrderPrices(ZAM.TYP, ZAM.ID_MAGAZYNU); }

bool mayChangeRealized()
{
    if (!mayOrWarned("EZamPozZ", "Brak uprawnień na edycję zrealizowanych pozycji zamówień!", ZAM.ID_MAGAZYNU, orderType())) return false;
    if (ZAM.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA || !mayOnlyOwn("EZamPozZ", ZAM.ID_MAGAZYNU, orderType())) return true;
    MSG_OSTRZEZENIE("Twoje uprawnienia pozwalają na edycję jedynie pozycji zrealizowanych własnych zamówień!");
    return false;
}

void reserveEverything() { runOrWarn("call WU_AutoRezerwacja({},{},0)", orderId(), POBIERZPARAMKONF("s", "FIFO_LIFO")); }

bool setListPrices(TypedPrices typed)
{
    constexpr int32 ofOrderForm = 233;
    return runOrWarn("call WU_UstawCenyAktualne({},{},{},{},{})", orderId(), GLO::ID_UZYTKOWNIKA, ofOrderForm, ZAM.ID_KONTRAHENTA,
                     typed == TypedPrices::stay);
}

bool surely(text question)
{
    return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES;
}

}
