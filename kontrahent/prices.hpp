// Prices, price lists, price groups and flat categories. Forms take request 1 add, 2 change, 6 view; response 1 = saved.
#pragma once
#include "platform/values/fields.hpp"
#include <optional>

// --- Pickers: request 4, response 1, the row in its table's buffer
void KATEGORIA_ARTYKULOW_BRW(ref warehouse, text condition = "");
// Company 0 = the current one.
void GRUPA_KONTRAHENTA_BRW(ref company);

void editPriceColumns();
void editDiscountThresholds();

// --- One price, in the buffer of its table
struct TypedPrice {
    std::optional<bool> gross;  // typed so, and the net one followed; nothing = neither has changed
    bool byMarkup = false;      // or by a margin: it is to follow the purchase price
};
// A sale price (CENA_ARTYKULU) of the article in ART, with and without a currency.
TypedPrice CENAWAL_ARTYKULU_UPD();
void CENA_ARTYKULU_UPD();
// A price group's terms for a category (CENA_GRUPY).
void CENA_GRUPY_UPD();
// An article's price for a contractor (CENNIK_KONTRAHENTA), for a price group (CENNIK_INDYWIDUALNY).
void CENNIK_KONTRAHENTA_UPD();
void INDEKSY_ARTYKULU_UPD();

// --- Individual prices
// Of the article in ART: for price groups, for contractors.
void INDEKSY_ARTYKULU_BRW();
void CENNIK_KONTRAHENTA_BRW();
// Of the contractor in KON.
void CENNIK_ARTYKULU_BRW();
// Asks for a name and an index to look for in them; 1 = confirmed.
byte SZUKAJCENNIKINDYWIDUALNY(std::string& name, std::string& index);

// --- Many prices at once
// Context 102: the marked articles, with the current one and the setting AlgOblCenSprz. 11 the marked and 21 all
// positions of a warehouse document, with its id, WYCENA and BRUTTO_NETTO; 14 and 24 the same of a commercial one,
// with its id, kind (s, z) and OBLICZANIE_WG_CEN; 212 likewise the marked ones of an order. Response 1 = changed.
void GRUPOWAZMIANACENY(int32 context, ref id = 0, text basis = "", text calculation = "", decimal rate = 0);
// Spreadsheet of the prices of the articles that PARAMETRYRPORTUG describes: 1 import, 2 export.
void IMPORTEKSPORTCENEXCEL(byte direction);
// Copies one price of the marked articles into another.
void AKTUALIZUJ_CENY_CROSS(ref warehouse);
