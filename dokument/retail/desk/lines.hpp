// The positions of the receipt with their totals, and the fields in which quantity and price of the current one are typed.
#pragma once
#include "dokument/frame/positioncommands.hpp"
#include "dokument/frame/positionreader.hpp"
#include "dokument/retail/desk/bill.hpp"

namespace retail_desk {

class Lines : public Component {
public:
    Lines(WINDOWMANAGER&, FormSlots&, Bill&, bool simplified);
    Node tools();
    Node quickIssue() { return group(QuickBox, row(Reader.Quick)); }
    Node focusOption() { return KeepFocus; }
    Node buttons();
    void follow();  // for the window's Reset

    void begin();  // of each receipt, once the bill has begun
    bool printsLineByLine();
    void focusStart();
    void awaitQuantity();  // of the line that was just added or scanned
    void endTyping();      // before a scan
    void addItems(POPUPCLASS&);

    void step(int by);
    void askQuantity();
    void typeInto(Entry&, decimal value);
    void giveDiscount();  // the document's
    bool putOnPositions(decimal discount, decimal threshold = 0);
    void takeOverDiscount();  // the same after documents were attached, which may have brought one
    void applyDiscount();     // and holds the rise against the credit limit
    void recalculate();
    void showThresholds();

    Entry* target = nullptr;  // of the touch keyboard: the field that had the focus last
    Decimal<2> net, vat, gross;
    std::string article;       // name and index of the current position
    std::string pictureIndex;  // empty = it has no picture
private:
    std::vector<Column> columns();
    void bindKeys();
    void fill(Row&);
    void sum();
    void takeCurrent();
    byte before(byte request);
    byte typed();
    bool store(decimal newQuantity, decimal newPrice);
    void askPrice();
    void presetNext(bool withPrice);
    void lowerPrinted();
    void changePrices();
    void holdAgainstLimit(decimal grossBefore);
    void returnPackaging();

    Bill& bill;
    const bool simplified;
    const FormMode mode = FormMode::create;
    struct {
        std::string kind;
        Decimal<4> quantity;
        Decimal<2> discount, price, value, vat;
    } shown;
    ref current;
    bool currentIsStale = true;
    Decimal<4> quantity;
    Decimal<2> price;
    Text<3> focusOnCode = "Nie";
public:
    PositionList List;
    PositionReader Reader;
    PositionCommands Commands;
    Entry Quantity{owner, "", quantity, {.accepted = {this, &Lines::typed}, .bold = true, .tip = "Ilość na pozycji", .width = 9}};
    Entry Price{owner,
                "",
                price,
                {.accepted = {this, &Lines::typed}, .bold = true, .picture = "@n14_`2", .tip = "Cena brutto pozycji", .width = 9}};
private:
    Panel CollectorBox{owner}, QuickBox{owner};
    Check KeepFocus{owner, "Kursor", focusOnCode, "Tak", "Nie", {.skipped = true, .tip = "Po otwarciu okna ustaw kursor na pole kodu."}};
    Button ToQuantity{owner, "Ilość", {this, &Lines::askQuantity}, {.key = Key::Multiply, .skipped = true, .tip = "Zmień ilość."}};
    Button Up{owner,
              "",
              [this] { step(1); },
              {.icon = "_plus", .key = Key::Plus, .skipped = true, .tip = "Zwiększ o 1 ilość na pozycji <Plus numeryczny>."}};
    Button Down{owner,
                "",
                [this] { step(-1); },
                {.icon = "_minus", .key = Key::Minus, .skipped = true, .tip = "Zmniejsz o 1 ilość na pozycji <Minus numeryczny>."}};
    Button ToPrice{owner, "Cena", {this, &Lines::askPrice}, {.key = Key::Divide, .skipped = true, .tip = "Zmień cenę."}};
    Button Packaging{owner, "Opak.", {this, &Lines::returnPackaging}, {.key = Key::Ctrl + 'O', .skipped = true, .tip = "Zwrot opakowań."}};
};

}
