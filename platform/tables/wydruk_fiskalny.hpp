// An entry on the roll of the simulated devices: a slip of the printer, a charge of the terminal, an opening of the drawer.
#pragma once
#include "platform/tables/record.hpp"

struct WydrukFiskalny : Group {
    static constexpr auto table = "WYDRUK_FISKALNY";
    enum Kind : byte { sale, repeatedSale, payout, card, drawer };
    enum State : byte { finished, open, cancelled };  // a card's charge is open until what it pays is booked
    COLUMN(ref,         ID_WYDRUKU, "key");                   // the slip's number
    COLUMN(ref,         ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,         ID_DOK_MAGAZYNOWEGO);       // whose deposit a card pays
    COLUMN(ref,         ID_DOKUMENTU_FINANSOWEGO);  // a free payment that goes back to a card
    COLUMN(date,        DATA);
    COLUMN(Decimal<2>,  BRUTTO);  // a refund to a card is negative
    COLUMN(ref,         ID_FIRMY);
    COLUMN(ref,         ID_UZYTKOWNIKA);
    COLUMN(byte,        RODZAJ);  // a Kind
    COLUMN(byte,        STAN);    // a State; a refused charge is cancelled
    COLUMN(int32,       LINIE);  // of an open bill
    COLUMN(std::string, TRESC);
    static constexpr TableKey keys[] = {{"WYDRUK_FISKALNY_DOKUMENT", "ID_DOKUMENTU_HANDLOWEGO"},
                                        {"WYDRUK_FISKALNY_STAN", "STAN", TableKey::Index, "STAN"}};
};
extern thread_local Buffer<WydrukFiskalny> WYDF;
