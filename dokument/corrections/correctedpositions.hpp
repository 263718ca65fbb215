// The positions of a correction, each before and after it, with the value of the whole change. They change in their ordinary form.
#pragma once
#include "dokument/frame.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

class CorrectedPositions {
public:
    struct Terms {
        bool viewing = false, issue = true, gross = false, pricesVisible = true;
        std::string currency;  // empty: the base currency
        decimal rate = 0;
    };
    // `parent` is the column of POZKOR that names the correction. `changed` runs after a position was stored.
    CorrectedPositions(WINDOWMANAGER&, DocumentFamily, Field parent, ref& correction, std::function<void()> changed);
    Node place() { return column(Rows, row(Change, Zero, ZeroAll, stretch(), group(Totals, row(Net, Gross)))); }
    void show(const Terms&);  // when the window opens

    Decimal<2> net, gross;
    byte limitLifted = 0;
private:
    // A position in its own unit and on the document's basis. The price is the one typed in its form, before discounts.
    struct Side {
        Decimal<4> quantity, price;
        Decimal<2> discount, value;
    };
    Side sideOf(const PozycjaDokumentuMagazynowego&) const;
    void fill(Row&);
    bool runForm(ref position, bool toZero);
    void change();
    void zero(bool all);
    void showLinked();

    Window& owner;
    const DocumentFamily family;
    const std::function<void()> changed;
    Terms terms;
    Side before, after;
    Decimal<4> quantityChange;
    Decimal<2> valueChange;
public:
    Browse Rows;
private:
    Button Change, Zero, ZeroAll;
    Panel Totals;
    Entry Net, Gross;
};
