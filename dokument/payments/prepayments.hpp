// The payments that came before an invoice or an order: the free ones beside those linked to it. A link is stored at once.
#pragma once
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"

struct Prepayment {
    enum class Kind : byte { advance = 1, other = 2 };
    ref settlement;
    Text<30> number, invoice, order;
    date day;
    Decimal<2> amount;
    Text<3> currency;
    Text<50> description;
    Kind kind = Kind::advance;
};

class Prepayments : public Component {
public:
    struct Document {
        bool isOrder = false;
        ref id, contractor, payer;
        bool sale = true;
        std::string currency;  // empty = the base currency
        bool viewOnly = false;
    };
    // `howMuch` of the payment is to be linked; it may ask, and 0 links nothing.
    Prepayments(WINDOWMANAGER&, Document, std::function<decimal(const Prepayment&)> howMuch);
    Node place() override;
    void open() override;
    void prepare() override;
    void readLinked();
    const Prepayment* highlightedLink();  // null = there is none

    Decimal<2> linkedSum;
    std::string whose = "p";  // the free payments shown: "p" the payer's, "k" the contractor's
    std::vector<Node> furtherButtons;
private:
    void readFree();
    void link();
    void unlink();
    static void highlight(MemoryList&, const std::vector<Prepayment>&, ref settlement);
    const Document document;
    const std::function<decimal(const Prepayment&)> howMuch;
    std::vector<Prepayment> free, linked;
    Prepayment freeRow, linkedRow;
    Label Whose;
    Radio OfPayer, OfContractor;
    Sheet Kinds;
    Tab Advances, Others;
    Button Link, Unlink;
public:
    MemoryList Free, Linked;
};
