// VAT, currencies, units and numbers of documents.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

constexpr decimal grosz = 0.01;
// `step` is the unit of rounding (0.01, 0.0001); 0 keeps ten places. With `marginPurchase` only what exceeds it bears VAT.
decimal OBLICZBRUTTO(decimal net, text vatCode, decimal step = 0);
decimal OBLICZNETTO(decimal gross, text vatCode, decimal step = 0, decimal marginPurchase = 0);
decimal POBIERZSTAWKEVAT(text vatCode);  // percent; "ZW" and "NP" give 0

// What an amount in `source` is multiplied by to give `target`; an empty symbol is the base currency. The last rate up to
// `day` (0 = today) counts, unless `rate` is given. 0 = no rate is known. `bank` gets the number of the rate table used.
decimal WAL_POBIERZPRZELICZNIK(text target, text source, date day = 0, decimal rate = 0, int32* bank = nullptr);
int32 AKTUALIZACJAKURSUWAL(text currency, decimal rate, date day, int32 bank = 0);  // the company's own, none typed on a document
// The purchase price in the currency of the sale, so that the two prices can be compared.
decimal WAL_WYLICZCENEZAKUPU(text purchaseCurrency, decimal priceInBase, decimal priceInCurrency, text saleCurrency, decimal saleRate,
                             byte byPurchasePrice);

std::string JEDDOKNAJEDMAG(ref article, text unit = "", decimal quantity = 0);  // abbreviation of the article's storage unit

// `documentClass` 1 warehouse, 2 order, 4 commercial; 21 and 24 the distinguishers of 1 and 4. `mode` 1 = the server
// numbers, 2 = by hand with a check. false = no format: numbered by hand.
bool POBIERZFORMATNUMERACJI(int32 documentClass, ref type, ref warehouse, std::string& format, byte& flag1, byte& mode, byte& flag3);

// --- Windows
// Turns an amount of discount into a percentage. `percent` is negative for a discount, `amount` is the price or value
// after it. `what` "cena" or "wartość", `prices` "Netto" or "Brutto". Response 1: both are the new ones.
void PRZELICZNIKRABATU(decimal& percent, decimal& amount, text what, text prices);
void LIMITKUPIECKI(byte mode, ref contractor, ref payer, decimal = 0, decimal = 0);  // shows limit, used and left
