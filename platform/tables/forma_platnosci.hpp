// A payment form; documents and contractors keep its name, not its id.
#pragma once
#include "platform/tables/record.hpp"

struct FormaPlatnosci : Group {
    static constexpr auto table = "FORMA_PLATNOSCI";
    COLUMN(ref,      ID_FORMY_PLATNOSCI, "key");
    COLUMN(ref,      ID_FIRMY, "zero");  // 0 = all companies
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<5>,  KOD);  // 'g' cash, 'k' card
    COLUMN(byte,     AKTYWNA);
    COLUMN(int32,    DNI_NALEZNOSCI);
    COLUMN(int32,    DNI_ZOBOWIAZAN);
    enum class Means : byte { later = 0, cash = 1, other = 2 };  // how it is settled at once: by a cash or another financial document
    COLUMN(byte,     GEN_AUTO_ROZLICZ);
    COLUMN(byte,     TERMINAL);   // 1 = paid on the card terminal
    COLUMN(byte,     WYMUSZONA);  // above 0 = settled by force once the document is approved
    static constexpr TableKey keys[] = {{"FORMA_PLATNOSCI_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<FormaPlatnosci> FORP;
