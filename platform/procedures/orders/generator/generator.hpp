// The generator of orders to suppliers: its settings, which window and procedures share, and the calls of a run.
//
// The window stores the settings for its user, and the procedures read them there; the preparation answers article, supplier and quantity.
// Selections by marks are copied to ZAZNACZONE_ZACHOWANE, which outlives the program. Suppliers are sought only for what is short, among
// each one's latest deliveries (HISTORIA_DOSTAW). A run's unapproved orders are those that its own program holds.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/procedures/common/batch.hpp"

namespace orders::generator {
enum Proposal { latest, cheapest, fastest, fastestOfCheapest, cheapestOfFastest, producer, preferred };
enum CustomerOrders { allOrders, dueOrders, markedOrders };
enum Shortage { stockBelowMinimum, stockBelowLevel, availableBelowMinimum, availableBelowLevel };
enum Reduction { byOrdered, notReduced, byStock, byBoth };
enum Warehouses { presentWarehouse, allWarehouses, markedWarehouses };

// Names in TORVAN_DEFINICJA_FILTRA. The settings are the row that has the subsystem's name.
inline constexpr text subsystem = "genzam", oneChosen = "jeden wybrany", byFilter = "wg filtra", byMarks = "wg zaznaczenia";

struct Settings : Group {
    COLUMN(byte,       RODZAJ_DOSTAWCY);       // 1 = only those of the selection ID_FILTRA
    COLUMN(byte,       PROPOZYCJE_DOSTAWCOW);  // Proposal
    COLUMN(ref,        ID_FILTRA);
    COLUMN(byte,       TOWAR_OD_DOSTAWCOW);  // 0 = the one chosen supplier is also asked for what he never delivered
    COLUMN(Text<5>,    RODZAJE_TOWAROW);  // '1' or '0' for goods, services, products, materials, packaging
    COLUMN(byte,       FILTR_TOWAROW);
    COLUMN(ref,        ID_FILTRA_ARTYKULU);
    COLUMN(byte,       ZAM_OD_ODBIORCOW);
    COLUMN(byte,       ZAPASOW_MIN_MAX);
    COLUMN(byte,       JAKIE_ZAM_OD_ODBIORCOW);  // CustomerOrders
    COLUMN(date,       TERMIN_REALIZACJI);
    COLUMN(byte,       POZIOM_ZAMAWIANIA_ZAMODB);  // per cent
    COLUMN(byte,       POZIOM_ZAMAWIANIA_MINMAX);
    COLUMN(byte,       ZAM_TOWARY_MINMAX);     // Shortage
    COLUMN(byte,       SPOSOB_POMNIEJSZANIA);  // Reduction
    COLUMN(date,       DATA_OD);
    COLUMN(date,       DATA_DO);
    COLUMN(byte,       UWZGLEDNIAJ_ZAKRES);
    COLUMN(byte,       ANALIZA_ROZCHODOW);
    COLUMN(date,       OKRES_ANALIZY_OD);
    COLUMN(date,       OKRES_ANALIZY_DO);
    COLUMN(int32,      DNI_PROGNOZY);
    COLUMN(Text<50>,   DOK_ROZCHODU);  // "(0,2,7)": types of documents
    COLUMN(byte,       W_WALUCIE);
    COLUMN(Text<3>,    SYMWAL);
    COLUMN(Decimal<6>, PRZELICZNIKWAL);
    COLUMN(date,       DATAWAL);
    COLUMN(byte,       BEZVAT);
    COLUMN(byte,       DOWOLNY_WZOR);
    COLUMN(byte,       ZLECENIA_PROD);
    COLUMN(Text<255>,  WZOR);
    COLUMN(byte,       MAGAZYNY);  // Warehouses
    COLUMN(ref,        ID_FILTRA_MAGAZYNOW);
};

std::vector<ref> idsIn(text list);  // of "(0,2,7)", without the 0
std::string listOf(const std::vector<ref>&);
std::string generatedOrders(ref user);  // selects the ids of those that this program's run has made and not yet approved
inline Batch orderLines() { return {"ARTICLE", "QUANTITY"}; }
}

// Answers article, supplier and quantity in storage units for the user's stored settings, by supplier; none = nobody is known.
struct WU_GenZam_Przygotowanie : Group {
    static constexpr auto procedure = "WU_GenZam_Przygotowanie";
    COLUMN(ref, company);
    COLUMN(ref, warehouse);
    COLUMN(ref, user);
};

// Adds a position, not yet priced, to the supplier's generated order, which it opens when there is none.
struct WU_GenZam_DodajAsortyment : Group {
    static constexpr auto procedure = "WU_GenZam_DodajAsortyment";
    COLUMN(ref,     user);
    COLUMN(ref,     article);
    COLUMN(ref,     supplier);
    COLUMN(Text<3>, currency);
    COLUMN(decimal, rate);
    COLUMN(date,    rateDay);
    COLUMN(Text<3>, vatCode);  // empty = the article's
    COLUMN(decimal, quantity);
};

// The same for many articles of one warehouse at once.
struct WU_GenZam_DodajPartie : Group {
    static constexpr auto procedure = "WU_GenZam_DodajPartie";
    COLUMN(ref,         user);
    COLUMN(ref,         supplier);
    COLUMN(Text<3>,     currency);
    COLUMN(decimal,     rate);
    COLUMN(date,        rateDay);
    COLUMN(Text<3>,     vatCode);
    COLUMN(std::string, lines);  // `orderLines`, packed
};
