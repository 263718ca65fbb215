// Who the order is from or to: the field, its picker between the slots WK1 and WK2, and his credit rating.
#pragma once
#include "dokument/frame/headerparts.hpp"
#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

class Contractor : public Component {
public:
    // `taken`: the order has the contractor in KON from now on.
    Contractor(Window&, Edit&, FormSlots&, Handler taken);
    Node place() override { return row(Name, Rating); }
    void open() override
    {
        show();
        remarks.recognizeIn(ZAM.UWAGI);
    }
    void show();                     // the one of ZAM, who is left in KON
    bool choose(text locator = "");  // false = the former one stays
    void showContacts();
    void offerHisPrices();
    void carryRemarks() { remarks.carryInto(ZAM.UWAGI); }
private:
    byte typed();
    void entered();
    bool pick(text locator);
    void askForRating();

    Edit& edit;
    FormSlots& slots;
    Handler taken;
    Text<50> NazwaKontrahenta;
    std::string name;  // the field holds what is typed over it
    ContractorRemarks remarks{"PrzenosUwagiNaZam", "Czy przenieść uwagi z kartoteki kontrahenta na zamówienie ?"};
public:
    PickEntry Name{owner,
                   "&Kontrahent",
                   NazwaKontrahenta,
                   [this] { choose(); },
                   {.accepted = {this, &Contractor::typed}, .tip = "Wpisz fragment nazwy, nipu lub adresu.", .width = 40}};
private:
    Button Rating{owner,
                  "",
                  {this, &Contractor::askForRating},
                  {.skipped = true, .tip = "Poziom wysoki, średni, niski - poziom ryzyka wg wiarygodności Coface"}};
};

}
