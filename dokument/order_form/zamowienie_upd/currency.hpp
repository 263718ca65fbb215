// The order's currency. ZAM holds the one that its positions are priced in; every change here converts them at once.
#pragma once
#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

class Currency : public Component {
public:
    // `switched`: the order is in another currency now.
    Currency(Window&, Edit&, Handler switched);
    Node place() override { return group(Whole, row(Symbol, Rate, Day, stretch())); }
    void open() override;
    void prepare() override;
    void takeContractors(ref former);  // the usual one of the customer in KON, in place of his
    void followOrderDay();
    bool complete() const;  // else the user is told what is missing
private:
    enum class Keeps { basePrices, currencyPrices };
    void toggled();
    void choose();
    void rateTyped();
    void dayTyped();
    void propose(text currency);
    void readRate();
    bool fixedByAdvances(text currency);
    void convert(bool asks, text question);
    void apply(Keeps);
    void applyRateOfDay();

    Edit& edit;
    Handler switched;
    byte ZAMWAL = 0;
    Text<3> SYMWAL;
    Decimal<6> PRZELICZNIKWAL;
    date DATAKURSWAL;
public:
    Check On{owner, "za&mówienie walutowe", ZAMWAL, {.accepted = {this, &Currency::toggled}}};
private:
    Panel Whole{owner, "Waluta, kurs, z dnia"};
    PickEntry Symbol{owner, "Waluta", SYMWAL, {this, &Currency::choose}, {.key = Key::Alt + 'W', .width = 5}};
    Entry Rate{owner, "Kurs", PRZELICZNIKWAL, {.accepted = {this, &Currency::rateTyped}, .picture = "@n12_`4", .width = 10}};
    DateEntry Day{owner, "Kurs z dnia", DATAKURSWAL, {.accepted = {this, &Currency::dayTyped}}};
};

}
