// A commercial document.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct DokumentHandlowy : Group {
    static constexpr auto table = "DOKUMENT_HANDLOWY";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_TYPU);
    COLUMN(Text<2>,    TYP_DOKUMENTU);  // 's' sale, 'z' purchase; the same on corrections
    COLUMN(double,     AUTONUMER);       // number within its series

    COLUMN(Text<30>,   NUMER);           // '' or '<auto>' until approved
    COLUMN(Text<30>,   NUMER_PARAGONU);  // receipt number or basis

    COLUMN(date,       DATA_WYSTAWIENIA);
    COLUMN(date,       DATA_SPRZEDAZY);
    COLUMN(date,       DATA_WPLYWU);  // date given to receipts made from it
    COLUMN(date,       DATA_OTRZYMANIA);
    COLUMN(date,       TERMIN_PLAT);

    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_PLATNIKA);              // a contractor
    COLUMN(Text<50>,   KONTRAHENT, "kept");  // their names
    COLUMN(Text<50>,   PLATNIK, "kept");
    COLUMN(Text<71>,   PRACOWNIK, "kept");
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_UZYTKOWNIKA);  // author
    COLUMN(ref,        ID_RACHUNKU);     // own account for a sale, the contractor's for a purchase
    COLUMN(int32,      ID_BANKU);      // rate table used: -2 typed rate, -1, 0, or a row of BANKI
    COLUMN(ref,        ID_ETYKIETY);

    COLUMN(Text<6>,    OBLICZANIE_WG_CEN);  // 'Netto' or 'Brutto'
    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(Text<50>,   MIEJSCE);
    COLUMN(Text<50>,   ODEBRAL);
    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<20>,   WYROZNIK);
    COLUMN(Text<20>,   KOD_KRESKOWY);

    COLUMN(Decimal<2>, NARZUT_RABAT);  // negative = discount
    COLUMN(Decimal<4>, WARTOSC_NETTO);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO);
    COLUMN(Decimal<4>, WARTOSC_NETTO_WAL);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO_WAL);
    COLUMN(Decimal<4>, ZALICZKA);   // linked payments
    COLUMN(Decimal<4>, ZAPLACONO);  // paid at approval, with ZALICZKA
    COLUMN(Decimal<4>, ZAPLACONO_WAL);

    COLUMN(byte,       DOK_WAL);
    COLUMN(byte,       DOK_WAL_KRAJOWY);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);  // rate for VAT
    COLUMN(date,       DATA_KURS_WAL);
    COLUMN(Decimal<8>, PRZELICZNIK_WAL_PZ);  // rate for income tax
    COLUMN(date,       DATA_KURS_WAL_PZ);

    COLUMN(byte,       TRYBREJESTRACJI);  // a Registration
    COLUMN(byte,       FLAGA_STANU);      // an EditState
    COLUMN(ref,        SEMAFOR);           // who holds it open
    COLUMN(byte,       DOK_HANDLOWY);     // 1 = approved and registered

    COLUMN(byte,       DOK_KOREKTY, "null");  // 1 = correction, else NULL
    COLUMN(ref,        ID_DOK_ORYGINALNEGO);   // start of the correction chain; own id when not a correction
    COLUMN(ref,        ID_OST_KOREKTY);        // last correction; own id when there is none
    COLUMN(ref,        ID_KOREKTY_ZBIORCZEJ);  // collective correction it belongs to; own id on the collective one

    COLUMN(ref,        ID_FZAL_ORG, "zero");  // first and last document of the advance chain
    COLUMN(ref,        ID_FZAL_OST, "zero");
    COLUMN(ref,        ID_SZABDOKSER);  // template it was made from

    COLUMN(byte,       FISKALNY_OK);
    COLUMN(byte,       DOK_ZAKSIEGOWANY);
    COLUMN(byte,       DOK_ZABLOKOWANY);
    COLUMN(byte,       DO_KSIEGOWANIA);
    COLUMN(byte,       MP);
    COLUMN(byte,       GRUPUJ_POZYCJE);
    COLUMN(byte,       POTWIERDZONY_UE);
    COLUMN(byte,       TROJSTRONNY_UE);
    COLUMN(byte,       POZ_KOSZTOWE_BAZOWE);
    COLUMN(byte,       WEWNETRZNY);
    COLUMN(byte,       MARZOWY);
    COLUMN(Text<50>,   MARZOWY_OPIS);
    COLUMN(byte,       UPROSZCZONY);
    COLUMN(byte,       METODA_KASOWA);
    COLUMN(byte,       ODWROTNY);
    COLUMN(byte,       ZALICZKA_ODROCZONA);
    COLUMN(byte,       PROPORCJA_ZAL_AUTO_NETTO_BRUTTO);  // 1 by net, 2 by gross, 3 highest rate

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

    // As a condition it takes the keys of the unusual documents. They begin with it, or the planner might as well take the whole ones.
#define UNUSUAL "(TRYBREJESTRACJI or DOK_KOREKTY or ID_FZAL_ORG or DOK_WAL or WEWNETRZNY)"
    static constexpr auto unusual = UNUSUAL " and " UNUSUAL "=1";
    static constexpr TableKey keys[] = {
        {"DOKHANDL_NUMER", "NUMER"},
        {"DOKHANDL_IDFIRMY_NUMER", "ID_FIRMY, NUMER"},
        {"DOKHANDL_SPRZEDAZ", "DATA_SPRZEDAZY, ID_FIRMY"},
        {"DOKHANDL_DATA", "DATA_WYSTAWIENIA"},
        {"DOKHANDL_KWOTA", "WARTOSC_NETTO"},
        {"DOK_HANDL_WYROZNIK", "WYROZNIK"},
        {"DOKHANDL_KOD_KRESKOWY", "KOD_KRESKOWY"},
        {"DOKHANDL_DATA_OTRZYMANIA", "DATA_OTRZYMANIA"},
        {"DOK_KONTR_DATA", "ID_KONTRAHENTA, DATA_WYSTAWIENIA"},
        {"DOKHANDL_IDDORYG_DATA", "ID_DOK_ORYGINALNEGO, DATA_WYSTAWIENIA"},
        {"DOKHANDL_IDFZALORG_DATAWYS_IDDOK", "ID_FZAL_ORG, DATA_WYSTAWIENIA"},
        {"DOKHANDL_KONTRAHENT", "KONTRAHENT"},
        {"DOKHANDL_PLATNIK", "PLATNIK"},
        {"DOKHANDL_PRACOWNIK", "PRACOWNIK"},
        {"DOKHANDL_SEMAFOR", "SEMAFOR"},
        {"DOKHANDL_IDPLATNIKA", "ID_PLATNIKA"},
        {"DOKHANDL_IDKONTR_NUMER", "ID_KONTRAHENTA, NUMER"},
        {"DOKHANDL_ETYKIETY", "ID_ETYKIETY, NUMER", TableKey::Index, "ID_ETYKIETY is not null"},
        {"DOKHANDL_ZABLOKOWANE", "DOK_ZABLOKOWANY, NUMER", TableKey::Index, "DOK_ZABLOKOWANY"},
        {"DOKHANDL_RZADKIE", "ID_SZABDOKSER", TableKey::Index,  // leads the filter to what few documents are
         "MARZOWY or UPROSZCZONY or ODWROTNY or TROJSTRONNY_UE or POTWIERDZONY_UE or ZALICZKA_ODROCZONA or ID_SZABDOKSER or FLAGA_STANU"
         " or ID_OST_KOREKTY <> ID_DOKUMENTU_HANDLOWEGO"},
        // Every order of the list once more for a side, for a type and for the unusual documents: the nodes of its tree.
        {"DOKHANDL_STRONA_NUMER", "TYP_DOKUMENTU, NUMER"},
        {"DOKHANDL_STRONA_DATA", "TYP_DOKUMENTU, DATA_WYSTAWIENIA"},
        {"DOKHANDL_STRONA_KONTRAHENT", "TYP_DOKUMENTU, KONTRAHENT"},
        {"DOKHANDL_STRONA_KWOTA", "TYP_DOKUMENTU, WARTOSC_NETTO"},
        {"DOKHANDL_STRONA_PLATNIK", "TYP_DOKUMENTU, PLATNIK"},
        {"DOKHANDL_STRONA_WYROZNIK", "TYP_DOKUMENTU, WYROZNIK"},
        {"DOKHANDL_STRONA_KOD_KRESKOWY", "TYP_DOKUMENTU, KOD_KRESKOWY"},
        {"DOKHANDL_STRONA_DATA_OTRZYMANIA", "TYP_DOKUMENTU, DATA_OTRZYMANIA"},
        {"DOKHANDL_STRONA_PRACOWNIK", "TYP_DOKUMENTU, PRACOWNIK"},
        {"DOKHANDL_IDTYPU_NUMER", "ID_TYPU, NUMER"},
        {"DOKHANDL_IDTYPU_DATA", "ID_TYPU, DATA_WYSTAWIENIA"},
        {"DOKHANDL_IDTYPU_KONTRAHENT", "ID_TYPU, KONTRAHENT"},
        {"DOKHANDL_IDTYPU_KWOTA", "ID_TYPU, WARTOSC_NETTO"},
        {"DOKHANDL_IDTYPU_PLATNIK", "ID_TYPU, PLATNIK"},
        {"DOKHANDL_IDTYPU_WYROZNIK", "ID_TYPU, WYROZNIK"},
        {"DOKHANDL_IDTYPU_KOD_KRESKOWY", "ID_TYPU, KOD_KRESKOWY"},
        {"DOKHANDL_IDTYPU_DATA_OTRZYMANIA", "ID_TYPU, DATA_OTRZYMANIA"},
        {"DOKHANDL_IDTYPU_PRACOWNIK", "ID_TYPU, PRACOWNIK"},
        {"DOKHANDL_NIETYPOWE_NUMER", UNUSUAL ", NUMER", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_DATA", UNUSUAL ", DATA_WYSTAWIENIA", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_KONTRAHENT", UNUSUAL ", KONTRAHENT", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_KWOTA", UNUSUAL ", WARTOSC_NETTO", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_PLATNIK", UNUSUAL ", PLATNIK", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_WYROZNIK", UNUSUAL ", WYROZNIK", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_KOD_KRESKOWY", UNUSUAL ", KOD_KRESKOWY", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_DATA_OTRZYMANIA", UNUSUAL ", DATA_OTRZYMANIA", TableKey::Index, UNUSUAL},
        {"DOKHANDL_NIETYPOWE_PRACOWNIK", UNUSUAL ", PRACOWNIK", TableKey::Index, UNUSUAL},
    };
#undef UNUSUAL
    // The first holds the rule of the names; writing a column to itself sets it off, as the next does and ZMIANA_NAZWY.
    static constexpr const char* triggers[] = {
        "DOKHANDL_NAMES after update of ID_KONTRAHENTA, ID_PLATNIKA, ID_PRACOWNIKA on DOKUMENT_HANDLOWY begin"
        " update DOKUMENT_HANDLOWY set"
        " KONTRAHENT = ifnull((select NAZWA from KONTRAHENT where ID_KONTRAHENTA = new.ID_KONTRAHENTA), ''),"
        " PLATNIK = ifnull((select NAZWA from KONTRAHENT where ID_KONTRAHENTA = new.ID_PLATNIKA), ''),"
        " PRACOWNIK = ifnull((select NAZWISKO || ' ' || IMIE_1 from PRACOWNIK where ID_PRACOWNIKA = new.ID_PRACOWNIKA), '')"
        " where ID_DOKUMENTU_HANDLOWEGO = new.ID_DOKUMENTU_HANDLOWEGO; end",
        "DOKHANDL_ADDED after insert on DOKUMENT_HANDLOWY begin"
        " update DOKUMENT_HANDLOWY set ID_PLATNIKA = ID_PLATNIKA where ID_DOKUMENTU_HANDLOWEGO = new.ID_DOKUMENTU_HANDLOWEGO; end",
    };
};

// The same with names and the settlement.
struct DokumentHandlowyV : DokumentHandlowy {
    static constexpr auto table = "DOKUMENT_HANDLOWY_V";
    static constexpr auto writes = "DOKUMENT_HANDLOWY";
    static constexpr auto from =
        "from DOKUMENT_HANDLOWY a"
        " left join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = a.ID_TYPU"
        " left join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
        " left join ETYKIETA_DOKUMENTU e on e.ID_ETYKIETY = a.ID_ETYKIETY"
        " left join ROZRACHUNEK r on r.TYP_DOK = 'h' and r.ID_DOKUMENTU = a.ID_DOKUMENTU_HANDLOWEGO and r.ID_POZYCJI = 0";
    COLUMN(Text<5>,    SYGNATURA,          "= t.SYGNATURA");
    COLUMN(Text<50>,   MAGAZYN,            "= m.NAZWA");
    COLUMN(Decimal<4>, POZOSTALO,          "= coalesce(r.POZOSTALO, 0)");
    COLUMN(Decimal<4>, POZOSTALO_WAL,      "= coalesce(iif(a.DOK_WAL and r.SYM_WAL = '', r.POZOSTALO, r.POZOSTALO_WAL), 0)");
    COLUMN(byte,       ROZLICZONY,         "= coalesce(r.ROZLICZONY, 0)");  // 0 no, 1 partly, 2 wholly
    COLUMN(int32,      LICZBA_ZALACZNIKOW,
        "= (select count(*) from EDOKUMENT z where z.UZYCIE = MarkKind::commercialDocuments and z.ID_OBIEKTU = a.ID_DOKUMENTU_HANDLOWEGO)");
    COLUMN(Text<50>,   ET_NAZWA,           "= coalesce(e.NAZWA, '')");
    COLUMN(int32,      ET_KOLOR_NAPISU,    "= coalesce(e.KOLOR_NAPISU, 0)");
    COLUMN(int32,      ET_KOLOR_TLA,       "= coalesce(e.KOLOR_TLA, 0)");
};
extern thread_local Buffer<DokumentHandlowyV> DOKH, DOKH1, KOR, FZAL, DOKHV;
