#include "dokument/retail/desk/bill.hpp"
#include "dokument/warehouse/positioncalls.hpp"

namespace retail_desk {
namespace {

class PriceAndQuantity final : public WINDOWMANAGER {
public:
    PriceAndQuantity(decimal present, decimal itsPrice, bool priceEditable, bool correction, bool divisible)
        : WINDOWMANAGER("DlgXPOS_Price_Qty", correction ? "Edycja ilości pozycji dokumentu" : "Wprowadzanie pozycji paragonu"),
          quantity(present), price(itsPrice), present(present), correction(correction)
    {
        help("han_det.htm");
        refusesScans("Trwa wprowadzanie ilości i ceny.");
        Quantity.picture = position_calls::pictureOfUnits(divisible);
        Quantity.disabled = !divisible && present == 1 && (priceEditable || correction);
        Price.disabled = !priceEditable;
        FirstField = priceEditable ? &Price : &Quantity;
        for (Entry* field : {&Quantity, &Price}) field->onKey(Key::Enter, [this] { Buttons.Ok.press(); });
        layout(column(form(Quantity, Price), Buttons));
    }
    Decimal<4> quantity;
    Decimal<2> price;
private:
    byte Init() override
    {
        if (!Quantity.disabled || !Price.disabled) return goOn;
        return refuse("Ponieważ jednostka miary jest niepodzielna, to korekta ilości pozycji dokumentu nie jest możliwa!");
    }
    byte check()
    {
        if (correction && (quantity > present || quantity <= 0))
            return refuse("Proszę wprowadzić ilość większą od zera i nie większą niż aktualna ilość poprawianej pozycji!", Quantity);
        return quantity > 0 ? goOn : refuse("Proszę wprowadzić ilość większą od zera!", Quantity);
    }
    const Decimal<4> present;
    const bool correction;
    Entry Quantity{*this, "&Ilość", quantity};
    Entry Price{*this, "&Cena brutto", price, {.picture = "@n16_`2"}};
    FormButtons Buttons{*this, &PriceAndQuantity::check, "&Zatwierdź"};
};

}

bool DlgXPOS_Price_Qty(decimal& quantity, decimal& price, bool priceEditable, bool correction, bool divisible)
{
    PriceAndQuantity dialog(quantity, price, priceEditable, correction, divisible);
    if (dialog.Run() != completed) return false;
    quantity = dialog.quantity;
    price = dialog.price;
    return true;
}

}
