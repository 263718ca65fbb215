// Which simulated devices a company has, and how they behave. Without a row it has none.
#pragma once
#include "platform/tables/record.hpp"

struct UrzadzeniaSymulowane : Group {
    static constexpr auto table = "URZADZENIA_SYMULOWANE";
    enum Printer : byte { noPrinter, receipts, receiptsAndInvoices };
    enum Fault : byte { sound, atLine, atEnd };
    enum Terminal : byte { noTerminal, asks, accepts, refuses };
    COLUMN(ref,   ID_FIRMY, "key");
    COLUMN(byte,  DRUKARKA);  // with the drawer
    COLUMN(byte,  AWARIA);
    COLUMN(int32, LINIA_AWARII);
    COLUMN(byte,  TERMINAL);
};
