// The filter of orders, shared by the lists of orders and by the orders of an article.
#pragma once
#include "platform/values/fields.hpp"

// Saved filters keep the fields by name. 0 or an empty text = not set; texts are looked for as parts.
struct OrderCriteria : Group {
    static constexpr auto listKey = "ZAM_BRW";
    static constexpr auto anyForeignCurrency = "obcej", noState = "-";
    static constexpr byte fromCustomers = 1, toSuppliers = 2, anyReserving = 2;

    COLUMN(byte,       ZAMTYP);
    COLUMN(byte,       PRIORYTET);
    COLUMN(byte,       TRYBREZ);      // 0 by hand, 1 automatic; counts only for orders from customers
    COLUMN(Text<50>,   STANZAM);  // the chosen letters at their places in Q_STATUSY; empty = all, or `noState`
    COLUMN(ref,        ASORTYMENT);    // -1 = the marked articles
    COLUMN(ref,        KATEGORIA);
    COLUMN(byte,       FLAGADATARLZ);  // the period of the due date, as `Period` numbers them
    COLUMN(date,       DATARLZOD);
    COLUMN(date,       DATARLZDO);
    COLUMN(byte,       FLAGAPRZETERM);  // unrealized and overdue by PRZETERM days
    COLUMN(int32,      PRZETERM);
    COLUMN(byte,       FLAGAKWOTAZAM);
    COLUMN(byte,       BRUTTO);
    COLUMN(Decimal<2>, KWOTAZAMOD);
    COLUMN(Decimal<2>, KWOTAZAMDO);
    COLUMN(byte,       FLAGAZAL);
    COLUMN(Decimal<2>, KWOTAZALOD);
    COLUMN(Decimal<2>, KWOTAZALDO);
    COLUMN(Text<200>,  UWAGI);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(byte,       FLAGAKONTR);
    COLUMN(byte,       ZAMWALUTOWE);
    COLUMN(Text<9>,    SYMWALUTY);
    COLUMN(Text<200>,  OPIS_POZYCJI);
    COLUMN(Text<50>,   OSOBA_ZAMAWIAJACA);
    COLUMN(int32,      ID_FILTRAF8);  // the saved filter that these values came from

    // Only for the orders of an article. Against its name, 0 leaves out the realized positions.
    COLUMN(byte, TYLKO_POZ_NIEZREALIZOWANE);

    // Only for the lists of orders.
    COLUMN(Texts10,     TAB_USE);  // additional fields of orders and of positions, and their operators
    COLUMN(Texts10,     TAB_USE_POZ);
    COLUMN(Texts10,     TAB_OPER);
    COLUMN(Texts10,     TAB_OPER_POZ);
    COLUMN(Text<100>,   KOD_EGZEMPLARZOWY);  // its beginning
    COLUMN(Text<30>,    NR_ZAM_KLIENTA);
    COLUMN(byte,        NADOKONUMERZE);  // NUMERDOKMH is that of: 1 a commercial, 2 a warehouse document, 3 an advance invoice
    COLUMN(Text<20>,    NUMERDOKMH);
    COLUMN(byte,        FZALBEZKON);
    COLUMN(byte,        DOKMAGBEZHANDL);
    COLUMN(byte,        GOTOWEDOREALIZ);
    COLUMN(byte,        CALEGOTOWEDOREALIZ);
    COLUMN(byte,        FZALNA100PROC);
    COLUMN(byte,        CZESCOWOGOTOWEDOREALIZ);
    COLUMN(ref,         KATEGORIA_TREE);
    COLUMN(ref,         ID_TABELI);  // an additional table and the condition on it
    COLUMN(std::string, FILTRTABELI);
    COLUMN(byte,        ZAMOWIENIE_INTERNETOWE);  // 1 web shop, 2 auctions, 3 either
    COLUMN(Text<50>,    FORMA_PLATNOSCI);
    COLUMN(byte,        FAKTURA_DO_ZAMOWIENIA);  // 1 invoice, 2 receipt, 3 none stated
};
extern OrderCriteria GLOFZ;  // of the lists of orders

byte LADUJKOLEJKESTATUSOW();  // fills Q_STATUSY; 1 = there are states

// An SQL condition over ZAMOWIENIE_V as A, empty = all. With `silent` 1 it is built from GLOFZ, else it counts when the response is 1.
// Mode 0 is for a list with its own filter of contractors, 1 for one whose article is fixed.
std::string FiltrZamowien(byte silent = 0, byte mode = 0);
void clearOrderCriteria();
bool chooseSavedOrderCriteria();  // true = one has replaced GLOFZ
