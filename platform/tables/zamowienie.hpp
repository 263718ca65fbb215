// An order.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

// What orders share with their view, which tells the kind in words.
struct ZamowienieBase : Group {
    COLUMN(ref,        ID_ZAMOWIENIA, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<50>,   KONTRAHENT, "kept");  // its name

    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(date,       DATA_REALIZACJI);
    COLUMN(int32,      AUTONUMER);  // number within its series

    COLUMN(int32,      PRIORYTET_ZAMOWIENIA, "also PRIORYTET");  // 1 high, 2, 3 low
    enum Reserving : byte { byHand = 0, automatic = 1, never = 2 };
    COLUMN(int32,      AUTO_REZERWACJA);
    COLUMN(Text<30>,   NR_ZAMOWIENIA_KLIENTA);  // 'wygenerowane…' on orders of the generator

    COLUMN(Decimal<4>, ZALICZKA);
    COLUMN(Decimal<4>, WARTOSC_NETTO);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO);
    COLUMN(Decimal<4>, WARTOSC_NETTO_WAL);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO_WAL);
    COLUMN(byte,       DOK_WAL);
    COLUMN(Text<3>,    SYM_WAL);  // '' = base
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);
    COLUMN(date,       DATA_KURS_WAL);
    COLUMN(Text<6>,    OBLICZANIE_WG_CEN);  // 'Netto' or 'Brutto'
    COLUMN(Decimal<2>, RABAT_NARZUT);    // negative = discount

    static constexpr text unrealized = "N", partlyRealized = "C", realized = "Z";
    COLUMN(Text<1>,    STAN_REALIZ);
    static constexpr text closedStatus = "Y", cancelledStatus = "A";  // '' none, others of SLOWNIK_STATUSOW
    COLUMN(Text<1>,    STATUS_ZAM);
    enum Register : byte { mainRegister = 0, closed = 1, cancelled = 2, buffer = 10 };
    COLUMN(byte,       TRYBREJESTRACJI);
    enum OrderState : byte { abandoned = 3, beingRealized = 5 };  // the first stays in the form, as new and changed ones do
    COLUMN(byte,       FLAGA_STANU);                                    // an EditState, or those
    COLUMN(ref,        SEMAFOR);                                         // who holds it open
    COLUMN(byte,       DOK_ZABLOKOWANY);
    COLUMN(byte,       WPISANE);  // what a person typed and no other contractor changes in this edit: 1 terms of payment, 2 priority, 4 discount
    COLUMN(byte,       NIETYPOWE, "kept");  // 0 = like most: wholly realized, without a status, of the ordinary priority

    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<1000>, INFORMACJE_DODATKOWE);

    COLUMN(ref,        ID_UZYTKOWNIKA);  // owner
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(Text<71>,   PRACOWNIK, "kept");  // surname and first name
    COLUMN(ref,        ID_RACHUNKU);             // company account for a customer order, contractor's for a supplier order
    COLUMN(ref,        ID_KONTAKTU);
    COLUMN(Text<101>,  OSOBA_ZAMAWIAJACA);

    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(int32,      DNI_PLATNOSCI);
    COLUMN(byte,       FAKTURA_DO_ZAMOWIENIA);   // 0 none, 1 invoice, 2 receipt
    COLUMN(byte,       ZAMOWIENIE_INTERNETOWE);  // 0 to 2
    COLUMN(Text<20>,   KOD_KRESKOWY);
    COLUMN(ref,        ID_ETYKIETY);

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

struct Zamowienie : ZamowienieBase {
    static constexpr auto table = "ZAMOWIENIE";
    enum Side : byte { fromCustomer = 1, toSupplier = 2 };
    COLUMN(byte, TYP);

    static constexpr TableKey keys[] = {
        {"ZAMOWIENIE_V_IDMAGAZYNU_DATA", "ID_MAGAZYNU, DATA"},
        {"ZAMOWIENIE_V_IDMAGAZYNU_NUMER", "ID_MAGAZYNU, NUMER"},
        {"ZAMOWIENIE_V_IDMAGAZYNU_DATA_REALIZ", "ID_MAGAZYNU, DATA_REALIZACJI"},
        {"ZAMOWIENIE_V_IDMAGAZYNU_NRZAMKON", "ID_MAGAZYNU, NR_ZAMOWIENIA_KLIENTA"},
        {"ZAMOWIENIE_V_NAZWA", "ID_MAGAZYNU, KONTRAHENT"},
        {"ZAMOWIENIE_V_KWOTA", "ID_MAGAZYNU, WARTOSC_NETTO"},
        {"ZAMOWIENIE_V_PRACOWNIK", "ID_MAGAZYNU, PRACOWNIK"},
        {"ZAMOWIENIE_V_NUMER2", "NUMER"},
        {"ZAMOWIENIE_SEMAFOR", "SEMAFOR"},
        {"ZAMOWIENIE_V_ID_MAGAZYNU_KOD_KRES", "KOD_KRESKOWY"},
        {"ZAMOWIENIE_V_ID_KONTR_DATA", "ID_KONTRAHENTA, DATA"},
        {"ZAMOWIENIE_IDMAG_KOD_KRES", "ID_MAGAZYNU, KOD_KRESKOWY"},
        // Every order of the list once more for a side, and for the unusual orders with all that its tree asks of them.
        {"ZAMOWIENIE_STRONA_DATA", "ID_MAGAZYNU, TYP, DATA"},
        {"ZAMOWIENIE_STRONA_NUMER", "ID_MAGAZYNU, TYP, NUMER"},
        {"ZAMOWIENIE_STRONA_TERMIN", "ID_MAGAZYNU, TYP, DATA_REALIZACJI"},
        {"ZAMOWIENIE_STRONA_NRZAMKON", "ID_MAGAZYNU, TYP, NR_ZAMOWIENIA_KLIENTA"},
        {"ZAMOWIENIE_STRONA_NAZWA", "ID_MAGAZYNU, TYP, KONTRAHENT"},
        {"ZAMOWIENIE_STRONA_KWOTA", "ID_MAGAZYNU, TYP, WARTOSC_NETTO"},
        {"ZAMOWIENIE_STRONA_KOD_KRES", "ID_MAGAZYNU, TYP, KOD_KRESKOWY"},
        {"ZAMOWIENIE_STRONA_PRACOWNIK", "ID_MAGAZYNU, TYP, PRACOWNIK"},
#define UNUSUAL(SORTED)                                                                                                                    \
    "ID_MAGAZYNU, NIETYPOWE, " SORTED ", ID_ZAMOWIENIA, TYP, TRYBREJESTRACJI, STATUS_ZAM, STAN_REALIZ, PRIORYTET_ZAMOWIENIA",              \
        TableKey::Index, "NIETYPOWE"
        {"ZAMOWIENIE_NIETYPOWE_DATA", UNUSUAL("DATA")},
        {"ZAMOWIENIE_NIETYPOWE_NUMER", UNUSUAL("NUMER")},
        {"ZAMOWIENIE_NIETYPOWE_TERMIN", UNUSUAL("DATA_REALIZACJI")},
        {"ZAMOWIENIE_NIETYPOWE_NRZAMKON", UNUSUAL("NR_ZAMOWIENIA_KLIENTA")},
        {"ZAMOWIENIE_NIETYPOWE_NAZWA", UNUSUAL("KONTRAHENT")},
        {"ZAMOWIENIE_NIETYPOWE_KWOTA", UNUSUAL("WARTOSC_NETTO")},
        {"ZAMOWIENIE_NIETYPOWE_KOD_KRES", UNUSUAL("KOD_KRESKOWY")},
        {"ZAMOWIENIE_NIETYPOWE_PRACOWNIK", UNUSUAL("PRACOWNIK")},
#undef UNUSUAL
        {"ZAMOWIENIE_NIETYPOWE_IDKONTR", "ID_KONTRAHENTA", TableKey::Index, "NIETYPOWE"},
    };
    // The first holds the rule of the names; writing a column to itself sets it off, as the next does and ZMIANA_NAZWY.
    static constexpr const char* triggers[] = {
        "ZAMOWIENIE_NAMES after update of ID_KONTRAHENTA, ID_PRACOWNIKA on ZAMOWIENIE begin"
        " update ZAMOWIENIE set"
        " KONTRAHENT = ifnull((select NAZWA from KONTRAHENT where ID_KONTRAHENTA = new.ID_KONTRAHENTA), ''),"
        " PRACOWNIK = ifnull((select NAZWISKO || ' ' || IMIE_1 from PRACOWNIK where ID_PRACOWNIKA = new.ID_PRACOWNIKA), '')"
        " where ID_ZAMOWIENIA = new.ID_ZAMOWIENIA; end",
        "ZAMOWIENIE_ADDED after insert on ZAMOWIENIE begin"
        " update ZAMOWIENIE set ID_PRACOWNIKA = ID_PRACOWNIKA, STATUS_ZAM = STATUS_ZAM where ID_ZAMOWIENIA = new.ID_ZAMOWIENIA; end",
        "ZAMOWIENIE_UNUSUAL after update of STAN_REALIZ, STATUS_ZAM, TRYBREJESTRACJI, PRIORYTET_ZAMOWIENIA on ZAMOWIENIE begin"
        " update ZAMOWIENIE set NIETYPOWE = not NIETYPOWE where ID_ZAMOWIENIA = new.ID_ZAMOWIENIA and NIETYPOWE <>"
        " (STAN_REALIZ <> 'Z' or STATUS_ZAM <> '' or TRYBREJESTRACJI <> Zamowienie::mainRegister or PRIORYTET_ZAMOWIENIA in (1, 3)); end",
        "ZAMOWIENIE_MOVED after update of TYP, TRYBREJESTRACJI on ZAMOWIENIE"
        " when (new.TYP, new.TRYBREJESTRACJI) <> (old.TYP, old.TRYBREJESTRACJI) begin"
        " update POZYCJA_ZAMOWIENIA set TYP = new.TYP, TRYBREJESTRACJI = new.TRYBREJESTRACJI where ID_ZAMOWIENIA = new.ID_ZAMOWIENIA; end",
        "ZAMOWIENIE_DELETED after delete on ZAMOWIENIE begin"
        " update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZAREZERWOWANO = round(ZAREZERWOWANO - held.quantity, 6)"
        " from (select ID_POZ_DOK_MAG as delivery, sum(ZAREZERWOWANO) as quantity from TABELA_POWIAZAN_ZAMOWIEN"
        " where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA and REZ_REALIZ = TabelaPowiazanZamowien::reservation group by 1) held where"
        " ID_POZ_DOK_MAG = held.delivery; update ARTYKUL set ZAREZERWOWANO = round(ZAREZERWOWANO - held.quantity, 6)"
        " from (select p.ID_ARTYKULU as article, sum(t.ZAREZERWOWANO) as quantity from TABELA_POWIAZAN_ZAMOWIEN t"
        " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = t.ID_POZ_DOK_MAG"
        " where t.ID_ZAMOWIENIA = old.ID_ZAMOWIENIA and t.REZ_REALIZ = TabelaPowiazanZamowien::reservation group by 1) held where"
        " ID_ARTYKULU = held.article; delete from TABELA_POWIAZAN_ZAMOWIEN where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA;"
        " delete from KOD_EGZEMPLARZA where ID_POZYCJI_ZAMOWIENIA in"
        " (select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA);"
        " update INTER_FIN_ROZRACH set ID_ZAMOWIENIA = null where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA;"
        " delete from DOSTAWA where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA;"
        " delete from EDOKUMENT where UZYCIE = MarkKind::orders and ID_OBIEKTU = old.ID_ZAMOWIENIA;"
        " delete from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA;"
        " delete from ZAMOWIENIE_STATUS where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA; end",
    };
};
extern thread_local Buffer<Zamowienie> ZAM;
