// The terms agreed with the contractor: who ordered, how and where it is paid.
#pragma once
#include "dokument/frame/headerparts.hpp"
#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

class Terms : public Component {
public:
    Terms(Window&, Edit&, FormSlots&);
    Node place() override { return form(OwnNumber, Person, row(PaymentForm, Usual), row(PaymentDays, stretch()), Preferred, Account); }
    void open() override { chosenPerson = CLIP(ZAM.OSOBA_ZAMAWIAJACA); }
    void prepare() override;
    void checkOwnNumber();  // only warns
    void proposeAccount();  // the company's, for a customer's order in its currency
    void publish(SlotVariables&, text slot);
    void takeBack();
private:
    void choosePerson();
    void typedPerson();
    void takePaymentForm();
    void takeUsual();
    void setPayment(text paymentForm, int32 days);
    void chooseAccount();

    Edit& edit;
    FormSlots& slots;
    ref ofSlot, presetAccount, accountShown;
    Text<80> account;
    std::string chosenPerson;
    std::pair<ref, std::string> checked{-1, ""};

    Entry OwnNumber{owner, "", ZAM.NR_ZAMOWIENIA_KLIENTA, {.accepted = {this, &Terms::checkOwnNumber}, .width = 30}};
    PickEntry Person{owner,
                     "Osoba zamawiająca",
                     ZAM.OSOBA_ZAMAWIAJACA,
                     {this, &Terms::choosePerson},
                     {.accepted = {this, &Terms::typedPerson}, .width = 30}};
    PaymentFormEntry PaymentForm{owner, "Forma płatności", ZAM.FORMA_PLATNOSCI, {this, &Terms::takePaymentForm}, 24};
    Button Usual{owner,
                 "",
                 {this, &Terms::takeUsual},
                 {.icon = "refresh2", .skipped = true, .tip = "Ustaw domyślne warunki płatności dla kontrahenta"}};
    Entry PaymentDays{owner, "Termin płatności [dni]", ZAM.DNI_PLATNOSCI, {.picture = "@n4"}};
    DropList Preferred{owner, "Preferowany dokument", ZAM.FAKTURA_DO_ZAMOWIENIA, "brak|#0|paragon|#2|faktura|#1"};
    PickEntry Account{owner, "Rachunek bankowy", account, {this, &Terms::chooseAccount}, {.width = 44}};
};

}
