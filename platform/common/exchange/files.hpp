// The files that documents of all kinds are exchanged in. <DOKUMENTY> holds <DOKUMENT>s, each a <NAGLOWEK> and its <POZYCJA>s.
// Everything here throws a Refusal or a BadFile with a text for the user.
#pragma once
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/values/xml.hpp"
#include <functional>

namespace exchange_file {
inline constexpr text root = "DOKUMENTY";
// `positions` is a condition on those of a document.
struct MaySee {
    bool prices = true, purchasePrices = true;  // of goods taxed by their margin
};
void writePositions(const Xml& document, const std::string& positions, const MaySee&);
void save(const Xml& file, text proposedName);  // asks where

std::optional<std::vector<Xml>> askAndRead();  // the documents of a file; nothing = cancelled
std::vector<ForeignPosition> positionsIn(const std::vector<Xml>& documents);
ref contractorOf(text name, text nip);  // 0 for no name
void refuseUnfitCurrency(text symbol, decimal rate);
// All documents or none, as rows of the table; `add` answers what became of the positions. What the firm has already is asked about.
// Documents stay open, so that the checks of the form decide about their approval; `whatNext` tells the user.
void addDocuments(std::vector<Xml>, text table, const std::function<Imported(const Xml&)>& add,
                  text whatNext = "Są niezatwierdzone: proszę każdy otworzyć przyciskiem Popraw i zatwierdzić.");

void exchangeOrders(ref order, Exchange);  // tells its failures itself
}
