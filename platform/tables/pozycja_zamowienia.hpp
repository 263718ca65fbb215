// A position of an order; quantities in storage units, prices per JEDNOSTKA.
#pragma once
#include "platform/tables/record.hpp"

// What the positions share with their view, which has other quantities under the same names.
struct PozycjaZamowieniaBase : Group {
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA, "key");
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_WARIANTU);
    COLUMN(byte,       TYP);                // the order's
    COLUMN(byte,       TRYBREJESTRACJI);    // the order's
    COLUMN(Decimal<6>, DO_REZ_USER);  // quantity to reserve as the user set it
    COLUMN(Decimal<6>, DO_REZ_POP);   // the same before a realization began

    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<4>, CENA_NETTO_WAL);
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL);
    COLUMN(Decimal<8>, CENA_UZGODNIONA);  // as on a document
    COLUMN(Decimal<8>, CENA_UZGODNIONA_WAL);
    COLUMN(Decimal<4>, NARZUT);  // negative = discount
    COLUMN(Text<1>,    ZNACZNIK_CENY);

    COLUMN(Text<500>,  OPIS);

    COLUMN(Text<100>, POLE1);
    COLUMN(Text<100>, POLE2);
    COLUMN(Text<100>, POLE3);
    COLUMN(Text<100>, POLE4);
    COLUMN(Text<100>, POLE5);
    COLUMN(Text<100>, POLE6);
    COLUMN(Text<100>, POLE7);
    COLUMN(Text<100>, POLE8);
    COLUMN(Text<100>, POLE9);
    COLUMN(Text<100>, POLE10);
};

struct PozycjaZamowienia : PozycjaZamowieniaBase {
    static constexpr auto table = "POZYCJA_ZAMOWIENIA";
    COLUMN(Text<3>,    KOD_VAT);

    COLUMN(Decimal<6>, ZAMOWIONO);
    COLUMN(Decimal<6>, ZREALIZOWANO);
    COLUMN(Decimal<6>, ZAREZERWOWANO);
    COLUMN(Decimal<6>, DO_REZERWACJI);
    COLUMN(Decimal<6>, DO_REALIZACJI);
    COLUMN(ref,        ID_POZ_DOSTAWY);  // the delivery that somebody has chosen, by its original position: nothing is reserved elsewhere

    static constexpr TableKey keys[] = {
        {"POZYCJA_ZAMOWIENIA_IDZAM", "ID_ZAMOWIENIA"},
        {"POZYCJA_ZAMOWIENIA_IDART", "ID_ARTYKULU, ID_ZAMOWIENIA"},
        {"POZYCJA_ZAMOWIENIA_IDWARIANTU", "ID_WARIANTU"},
        {"POZYCJA_ZAMOWIENIA_OPIS", "ID_ZAMOWIENIA", TableKey::Index, "length(OPIS)"},
        {"POZYCJA_ZAMOWIENIA_OTWARTE", "ID_ZAMOWIENIA", TableKey::Index, "ZAMOWIONO > ZREALIZOWANO"},
        {"POZYCJA_ZAMOWIENIA_OTWARTE_ART", "ID_ARTYKULU", TableKey::Index, "ZAMOWIONO > ZREALIZOWANO"},
    };
    // What is open in the main register counts in the article's DO_ODBIORCOW or OD_DOSTAWCOW.
#define COUNT_OPEN(ROW, SIGN)                                                                                                              \
    " update ARTYKUL set DO_ODBIORCOW = round(DO_ODBIORCOW " SIGN " (" ROW ".TYP = Zamowienie::fromCustomer) * (" ROW ".ZAMOWIONO - " ROW  \
    ".ZREALIZOWANO), 6),"                                                                                                                  \
    " OD_DOSTAWCOW = round(OD_DOSTAWCOW " SIGN " (" ROW ".TYP = Zamowienie::toSupplier) * (" ROW ".ZAMOWIONO - " ROW ".ZREALIZOWANO), 6)"  \
    " where ID_ARTYKULU = " ROW ".ID_ARTYKULU and " ROW ".TRYBREJESTRACJI = Zamowienie::mainRegister and " ROW ".ZAMOWIONO > " ROW         \
    ".ZREALIZOWANO;"
    static constexpr const char* triggers[] = {
        "POZYCJA_ZAMOWIENIA_ADDED after insert on POZYCJA_ZAMOWIENIA begin" COUNT_OPEN("new", "+") " end",
        "POZYCJA_ZAMOWIENIA_DELETED after delete on POZYCJA_ZAMOWIENIA begin" COUNT_OPEN("old", "-") " end",
        "POZYCJA_ZAMOWIENIA_CHANGED after update of ID_ARTYKULU, TYP, TRYBREJESTRACJI, ZAMOWIONO, ZREALIZOWANO on POZYCJA_ZAMOWIENIA"
        " when (new.ID_ARTYKULU, new.TYP, new.TRYBREJESTRACJI, new.ZAMOWIONO, new.ZREALIZOWANO)"
        " <> (old.ID_ARTYKULU, old.TYP, old.TRYBREJESTRACJI, old.ZAMOWIONO, old.ZREALIZOWANO)"
        " begin" COUNT_OPEN("old", "-") COUNT_OPEN("new", "+") " end",
    };
#undef COUNT_OPEN
};
extern thread_local Buffer<PozycjaZamowienia> POZZ;
