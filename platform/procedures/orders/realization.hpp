// Carrying an order's positions onto documents. While a user chooses what to take, he holds the order's lock (5), DO_REALIZACJI says
// how much and his marks which positions. Once they are on the document DO_REALIZACJI is 0 again; the lock lasts while it is open.
//
// What an order has realized is counted from the positions that name it, so cancelling or deleting a document gives it back. `carryOver`
// serves every kind of document; the windows are dokument/order_list/realization/.
#pragma once
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include <optional>

namespace orders {
// Takes the lock unless the user has it. Refuses an order that is somebody else's, in the form or not in the main register.
Zamowienie lockForRealization(Server&, ref order, ref user);
// Reserves all that is free for the order, whatever it wishes, and chooses all that can go.
void chooseAll(Server&, const Zamowienie& locked, text withdrawal = {});

struct Destination {
    // The open document for the order's services or for its goods; none when they have no place.
    std::function<std::optional<warehouse::Document>(bool services)> documentFor;
    // Of a commercial document. Prices in another currency than the order's follow from the base ones.
    struct Currency {
        std::string symbol;
        decimal rate = 0;
    };
    std::optional<Currency> currency;
    bool advance = false;  // the whole open quantity is named and nothing realized
};
// Puts the chosen positions there, those that the user has marked or all. Answers the names of the articles that did not go whole.
enum class Chosen { marked, all };
std::string carryOver(Server&, const Zamowienie& locked, const Destination&, Chosen = Chosen::marked);
std::string leftOutMessage(const std::string& names);  // empty for none
}
