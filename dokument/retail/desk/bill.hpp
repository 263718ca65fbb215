// The receipt on the fiscal printer: whether it goes there, and in line-by-line mode what has been printed of it.
#pragma once
#include "platform/common/devices/fiscal.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include <map>

namespace retail_desk {

// The line that prints `quantity` storage units of a position, or takes them off again.
BILL_ITEM billItem(const PozycjaDokumentuMagazynowegoV&, decimal quantity, bool takenOff);
bool hasDivisibleUnit(const PozycjaDokumentuMagazynowego&);

// Quantity and price of the next line, or with `correction` the lower quantity of a printed one. True = confirmed.
bool DlgXPOS_Price_Qty(decimal& quantity, decimal& price, bool priceEditable, bool correction, bool divisible);

class Bill : public Component {
public:
    explicit Bill(Window& window) : Component(window) {}
    Node place() override { return Fiscal; }
    void prepare() override;

    void begin(bool lineByLine);  // of each receipt
    bool isLineByLine() const { return lineByLine; }
    bool isFiscal() const { return fiscal && Fiscal.visible(); }
    bool isOpen() const { return opened; }
    bool hasFailed() const { return failed; }
    bool inStorno() const { return storno; }

    void followPositions();  // prints what was added since, and takes off what was lowered or deleted
    BillEnd end(const SaleSteps&);
    bool breakOff();  // the receipt goes on without the printer
    void enterStorno();
private:
    void send(const BILL_ITEM&);
    std::map<ref, PozycjaDokumentuMagazynowegoV> printed;
    byte fiscal = 0;
    bool lineByLine = false, opened = false, failed = false, storno = false;
public:
    Check Fiscal{owner,
                 "Fiskalizuj",
                 fiscal,
                 {.icon = "fiskal", .key = Key::Ctrl + 'F', .skipped = true, .tip = "Ctrl+F Drukuj na drukarce fiskalnej."}};
};

}
