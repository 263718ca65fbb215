// The tab of positions: the list with its orders, filters, marks and totals, and every way to add, change or delete one.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/frame/positionparts.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/entry.hpp"
#include "dokument/order_form/zamowienie_upd/edit.hpp"
#include <map>

namespace order_form {

class Positions : public Component {
public:
    // `beforeAdding` may refuse with 5.
    Positions(WINDOWMANAGER&, Edit&, FormSlots&, Handler beforeAdding);
    Node page(Tab&, Component& tools);
    void open() override;
    void prepare() override;
    void fitToSide();  // each side keeps its own columns and order
    void publish(SlotVariables&, text slot);
    ref highlightedArticle();  // and its position is in POZZV
    void showPointedArticle();
    bool mayAdd() { return !beforeAdding(owner); }
    static bool rightCovers(const std::string& positions);  // "4,7": those that are realized need a right; a refusal is told
private:
    void fill(Row&);
    void wereRead();
    int numberOf(ref position);
    void filterChosen();
    void add();
    void change();
    void remove();
    void removeMarked();
    void takeScanned(text code);
    void scan(text code);
    void step(int units);
    void openCollector();
    bool allows(byte request, ref position);
    PositionOutcome run(const PositionRequest&);
    std::vector<Column> columns();

    WINDOWMANAGER& window;
    Edit& edit;
    FormSlots& slots;
    Handler beforeAdding;
    bool scanning = false;
    int shown = 1;
    Decimal<4> discounted;
    std::string description;
    std::map<ref, int> numbers;  // LP
    std::string numbered;        // the select that gave them
public:
    Browse Rows;
    SortBox Sort{window, Rows};
    PositionMarks Marked;
    PositionFilter Filter{owner, Rows, Marked, PositionsOf::orders};
    Button Add{owner, command::add, {this, &Positions::add}};
    Button Change{
        owner, command::change, {this, &Positions::change}, {.tip = "Shift+Plus zwiększa ilość o 1\nShift+Minus zmniejsza ilość o 1"}};
    Button Delete{owner, command::remove, {this, &Positions::remove}};
    Button Barcode{owner, "Kod kreskowy", [this] { scan(""); }, {.icon = "kod_kreskowy", .key = Key::F11, .skipped = true}};
    Button Collector{
        owner, "Kolektor", {this, &Positions::openCollector}, {.icon = "kolektor", .key = Key::Ctrl + Key::F11, .skipped = true}};
    QuickCode Quick{owner,
                    DocumentFamily::order,
                    [this](const Chosen& chosen) {
                        return run({.request = insertRecord, .by = PositionRequest::By::quickCode, .chosen = chosen}).done;
                    },
                    {this, &Positions::takeScanned}};
private:
    DropList Shown{owner,
                   "Pokaż",
                   shown,
                   "wszystkie pozycje|tylko niezrealizowane|tylko zrealizowane|zrealizowane < 100%|niezarezerwowane|zarezerwowane",
                   {.accepted = {this, &Positions::filterChosen}, .key = Key::F7, .skipped = true}};
    ReaderSwitch Reader{owner};
    Panel Totals{owner};
    Label Title{owner, "RAZEM", {.bold = true}};
    Entry Net{owner, "Netto", edit.net, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 12}};
    Entry Vat{owner, "VAT", edit.vat, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 11}};
    Entry Gross{owner, "Brutto", edit.gross, {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = 12}};
    Label Currency{owner, "", {.bold = true}};
};

}
