// Around a document: shipping, excise, margins, the filter and the exchange of positions.
#pragma once
#include "platform/values/family.hpp"

enum class FormMode : int16;

// --- Shipping and excise
// Gives a document the contractor's default delivery address.
void DodajDomyslnaDostaweDokumentu(ref document, DocumentFamily, ref contractor);
// The excise delivery document of DOKMAG, or of DOKH for the commercial family; `single` 0 takes the marked ones. 0 = nothing was done.
byte GENERUJDOKDOSTAWYAKCYZOWEJ(ref document, DocumentFamily, int32 marks, byte single);
// The same for a list's operation, whatever the contractor's usual choice. The first takes DOKH and answers false for a failure.
bool makeExciseDeliveriesOfInvoice(ref document);
void makeExciseDeliveriesOfMarkedInvoices(int32 marks);

// Delivery addresses and shipping data of a document.
void DOSTAWA_BRW(ref document, DocumentFamily, ref contractor, FormMode);
enum class IntrastatOf : byte { invoice = 0, warehouseDocument = 1, declaration = 15 };
// Intrastat data of the marked or of all positions. Response 1 = changed.
void GRUPOWAZMIANAINTRASTAT(ref document, int32 marks, byte markedOnly, IntrastatOf);

// --- Positions
enum class PositionsOf : byte { documents = 1, orders = 2 };
// SQL condition on positions; with `silent` 1 from the criteria kept, without a window.
std::string FILTRPOZDOK(PositionsOf = PositionsOf::documents, byte silent = 0);
// The criteria that FILTRPOZDOK keeps; clearing the filter empties them.
struct PositionCriteria : Group {
    COLUMN(ref,       ASORTYMENT);
    COLUMN(ref,       KATEGORIA);
    COLUMN(Text<200>, UWAGI_POZYCJI);
    COLUMN(Texts10,   TAB_USE_POZ);
    COLUMN(Texts10,   TAB_OPER);
    COLUMN(Text<100>, KOD_EGZEMPLARZOWY);
    COLUMN(Text<29>,  NR_SERII);
    COLUMN(date,      DATA_WAZNOSCI);
    COLUMN(ref,       ID_PRODUCENTA);
    COLUMN(Text<4>,   KOD_VAT);
    COLUMN(byte,      VAT_ODWROTNY);  // 0 any, 1 reverse charge, 2 the same with a limit, 3 none
};
extern PositionCriteria GLOFP, GLOFPZ;  // of documents, of orders
enum class Specified : byte { invoice = 1, warehouseDocument = 2, order = 3 };
// Quantities by unit.
void SpecyfikacjaJednostek(Specified, ref document);
// Positions from and to an exchange file, for DOKMAG.
void ImportZPeltraDos();
void EksportDoPeltraDos();

// --- Margins
// Margin and markup of one position or (0) of all; not for orders.
void SpecyfikacjaMarzy(Specified, ref document, ref position, text order);

// A position as it stands in its form, not yet stored.
struct ForecastPosition {
    date day;
    byte registrationMode = 0;  // TRYBREJESTRACJI
    ref delivery;               // position to issue from, 0 = any
    byte ofOrder = 0;
    ref position, warehouse, document, article;
    decimal factor = 1, quantity = 0, packagingIssued = 0;  // quantity in storage units
    decimal net = 0, gross = 0;                             // in the base currency
    std::string transaction;                                // "s" sale, "z" purchase
    std::string side;                                       // "P" receipt, "R" issue
    std::string valuation;                                  // WYCENA
    std::string calculation;                                // "Netto" or "Brutto"
};
void PokazPrognozeMarzyPozycji(const ForecastPosition& position);
bool PrognozaMarzyPozycjiFunc(const ForecastPosition& position);  // false = below the least markup of its article, and told

// What the position form tells the window below, which runs on a thread of its own; event 1024 makes it look again.
struct MarkupForecast {
    Text<5> currency;  // empty = the base currency
    Decimal<4> rate;
    Decimal<4> purchasePrice;  // per storage unit; -1 closes the window, which leaves 0
};
extern MarkupForecast ParametryPrognozyNarzutu;
void DOMYSLNA_CENA_SPRZEDAZY(text calculation, ref article);

// --- Serial documents, from the marked templates. True = some were made.
bool GENERUJDOKSERYJNE();
