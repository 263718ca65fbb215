// What the goods of a position will cost: first what it holds already, then what is free, and the rest the purchase price.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include <map>

namespace orders {
// Two positions of one article that are asked of one object do not count on the same free goods.
class Costing {
public:
    struct Need {
        ref article;
        decimal quantity = 0;  // storage units
        ref ordered;           // the order's position: what was issued for it and what it has reserved
        ref issue;             // the document's position: what it has taken
        ref delivery;          // to take from before the others
        bool fromStock = true;
    };
    explicit Costing(Server& db, text withdrawal = {}) : db(db), withdrawal(withdrawal) {}
    Amount costOf(const Need&);
    text remark() const;  // on the last cost; empty when it is certain
private:
    void takeHeld(const Need&);
    void takeFree(const Need&);
    decimal take(decimal offered, const Amount& price);
    Amount priceOf(ref delivery);
    Server& db;
    std::string withdrawal;
    std::map<ref, std::vector<warehouse::Share>> free;
    decimal left = 0;
    Amount cost;
    bool uncovered = false;
};
}
