// A warehouse document.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct DokumentMagazynowy : Group {
    static constexpr auto table = "DOKUMENT_MAGAZYNOWY";
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_MAGAZYNU_DOCELOWEGO);  // the other warehouse of an MW or MP
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_KONTRAHENTA2);          // stands in when ID_KONTRAHENTA is none
    COLUMN(Text<50>,   KONTRAHENT, "kept");  // name of the contractor, else of the other warehouse
    COLUMN(ref,        ID_TYPU);

    COLUMN(Text<3>,    RODZAJ_DOKUMENTU);  // PZ WZ MW MP RO REM BO RT BT
    COLUMN(double,     AUTONUMER);          // number within its series
    COLUMN(Text<30>,   NUMER);            // '<auto>' until approved
    COLUMN(date,       DATA);
    COLUMN(date,       DATA_VAT);
    COLUMN(date,       DATA_DH_WYMAGANA);  // last day for the invoice

    COLUMN(Text<1>,    WYCENA);         // 'Z' purchase, 'S' sale prices
    COLUMN(Text<10>,   BRUTTO_NETTO);  // 'Netto' or 'Brutto'
    COLUMN(int32,      PRZYCHOD);         // 1 = receipt (PZ MP RO)
    COLUMN(int32,      ROZCHOD);          // 1 = issue (WZ MW RO)
    COLUMN(Decimal<4>, WARTOSC_NETTO);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO);
    COLUMN(Decimal<2>, KOSZT_NETTO,  "null");  // of what it issued, as booked; read WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO
    COLUMN(Decimal<2>, KOSZT_BRUTTO, "null");

    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO, "also ID_DOK_HANDLOWEGO");  // none = not invoiced
    COLUMN(ref,        ID_FZAL_ORG);                                        // first advance invoice of the chain it belongs to

    COLUMN(ref,        ID_DOK_ORYGINALNEGO);   // start of the correction chain; own id when not a correction
    COLUMN(ref,        ID_DOK_KORYGOWANEGO);   // document corrected by this one; own id when not a correction
    COLUMN(ref,        ID_OST_KOREKTY);        // last correction, on every document of the chain; own id when there is none
    COLUMN(byte,       DOK_KOREKTY, "null");  // 1 = correction, else NULL

    COLUMN(ref,        ID_MM);                  // the other half of a transfer
    COLUMN(ref,        ID_RO);                  // RO: the document whose packaging it settles
    COLUMN(ref,        ID_FAKTURY_RO, "zero");  // invoice for the packaging of an RO
    COLUMN(ref,        ID_ZLECENIA);
    COLUMN(ref,        ID_SADU);

    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_UZYTKOWNIKA);  // author
    COLUMN(ref,        ID_ETYKIETY);

    COLUMN(byte,       TRYBREJESTRACJI);  // a Registration
    COLUMN(int16,      FLAGA_STANU);     // an EditState
    COLUMN(ref,        SEMAFOR);           // who holds it open
    COLUMN(byte,       DOK_ZAKSIEGOWANY);
    COLUMN(byte,       DOK_ZABLOKOWANY);
    COLUMN(byte,       DO_KSIEGOWANIA);
    COLUMN(byte,       MARZOWY);

    COLUMN(Text<20>,   WYROZNIK);  // '<auto>' until numbered
    COLUMN(Text<50>,   ODEBRAL);
    COLUMN(Text<20>,   KOD_KRESKOWY);
    COLUMN(Text<1000>, UWAGI);

    COLUMN(Text<3>,    SYM_WAL_VAT);  // currency, rate and rate date for VAT
    COLUMN(Decimal<8>, PRZELICZNIK_WAL_VAT);
    COLUMN(date,       DATA_KURS_WAL_VAT);
    COLUMN(Text<3>,    SYM_WAL_DM);  // currency and rate the document was made with
    COLUMN(Decimal<8>, PRZELICZNIK_WAL_DM);
    COLUMN(Decimal<4>, ODCHYLKA);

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

    static constexpr TableKey keys[] = {
        {"DOKMAG_IDMAG_DATA", "ID_MAGAZYNU, DATA"},
        {"DOKMAG_IDMAG_NUMER", "ID_MAGAZYNU, NUMER"},
        {"DOKMAG_IDMAG_KONTRAHENT", "ID_MAGAZYNU, KONTRAHENT"},
        {"DOKMAG_IDMAG_KWOTA", "ID_MAGAZYNU, WARTOSC_NETTO"},
        {"DOKMAG_IDMAG_KOD_KRESKOWY", "ID_MAGAZYNU, KOD_KRESKOWY"},
        {"DOKMAG_IDMAG_IDTYPU_DATA", "ID_MAGAZYNU, ID_TYPU, DATA"},
        {"DOKMAG_IDMAG_IDKONTR_DATA", "ID_MAGAZYNU, ID_KONTRAHENTA, DATA"},
        {"DOKMAG_IDMAG_RODZAJ_DATA", "ID_MAGAZYNU, RODZAJ_DOKUMENTU, DATA"},
        {"DOKMAG_PRZYCHODY", "ID_MAGAZYNU, DATA", TableKey::Index, "PRZYCHOD"},
        {"DOKMAG_KOREKTY", "ID_MAGAZYNU, DOK_KOREKTY, DATA", TableKey::Index, "DOK_KOREKTY is not null"},
        {"DOKMAG_ETYKIETY", "ID_MAGAZYNU, ID_ETYKIETY, DATA", TableKey::Index, "ID_ETYKIETY is not null"},
        {"DOKMAG_TRYBY", "ID_MAGAZYNU, TRYBREJESTRACJI, DATA", TableKey::Index, "TRYBREJESTRACJI"},
        {"DOKMAG_ZABLOKOWANE", "ID_MAGAZYNU, DOK_ZABLOKOWANY, DATA", TableKey::Index, "DOK_ZABLOKOWANY"},
        {"DOKMAG_TERMINY", "ID_MAGAZYNU, ID_DOKUMENTU_HANDLOWEGO, DATA", TableKey::Index, "DATA_DH_WYMAGANA"},
        {"DOKMAG_DOCELOWY", "ID_MAGAZYNU, ID_MAGAZYNU_DOCELOWEGO, DATA", TableKey::Index, "ID_MAGAZYNU_DOCELOWEGO is not null"},
        {"DOKMAG_MARZOWE", "ID_MAGAZYNU, MARZOWY, DATA", TableKey::Index, "MARZOWY"},
        {"DOKMAG_DATA", "DATA"},
        {"DOKMAG_NUMER", "NUMER"},
        {"DOKMAG_KWOTA", "WARTOSC_NETTO"},
        {"DOKMAG_KOD_KRESKOWY", "KOD_KRESKOWY"},
        {"DOKMAG_IDDOKHANDL_DATA",
         "ID_DOKUMENTU_HANDLOWEGO, DATA, ID_DOK_MAGAZYNOWEGO, KOSZT_NETTO, KOSZT_BRUTTO"},  // all that the totals of invoices ask
        {"DOKMAG_IDDOKORG_DATA", "ID_DOK_ORYGINALNEGO, DATA"},
        {"DOKMAG_KONTRAHENT", "KONTRAHENT"},
        {"DOKMAG_IDKONTR_IDDOKHANDL", "ID_KONTRAHENTA, ID_DOKUMENTU_HANDLOWEGO"},
        {"DOKMAG_RO", "ID_RO", TableKey::Index, "ID_RO is not null"},
        {"DOKMAG_FAKTURA_RO", "ID_FAKTURY_RO", TableKey::Index, "ID_FAKTURY_RO"},
        {"DOKMAG_ZALICZKI", "ID_FZAL_ORG, DATA", TableKey::Index, "ID_FZAL_ORG is not null"},
        {"DOKMAG_SAD", "ID_SADU", TableKey::Index, "ID_SADU is not null"},
        {"DOKMAG_SEMAFOR", "SEMAFOR"},
        {"DOKMAG_POZA_HISTORIA", "ID_KONTRAHENTA", TableKey::Index, "FLAGA_STANU or TRYBREJESTRACJI"},
        {"DOKMAG_IDKONTR_DATA", "ID_KONTRAHENTA, DATA"},
        {"DOKMAG_IDKONTR2", "ID_KONTRAHENTA2"},
    };
    // The first holds the rule of the names; writing a column to itself sets it off, as the next does and ZMIANA_NAZWY.
    static constexpr const char* triggers[] = {
        "DOKMAG_NAMES after update of ID_KONTRAHENTA, ID_KONTRAHENTA2, ID_MAGAZYNU_DOCELOWEGO on DOKUMENT_MAGAZYNOWY begin"
        " update DOKUMENT_MAGAZYNOWY set KONTRAHENT = coalesce("
        " (select NAZWA from KONTRAHENT where ID_KONTRAHENTA = ifnull(new.ID_KONTRAHENTA, new.ID_KONTRAHENTA2)),"
        " (select NAZWA from MAGAZYN where ID_MAGAZYNU = new.ID_MAGAZYNU_DOCELOWEGO), '')"
        " where ID_DOK_MAGAZYNOWEGO = new.ID_DOK_MAGAZYNOWEGO; end",
        "DOKMAG_ADDED after insert on DOKUMENT_MAGAZYNOWY begin"
        " update DOKUMENT_MAGAZYNOWY set ID_KONTRAHENTA = ID_KONTRAHENTA where ID_DOK_MAGAZYNOWEGO = new.ID_DOK_MAGAZYNOWEGO; end",
        "DOKMAG_DEFERRED after update of TRYBREJESTRACJI on DOKUMENT_MAGAZYNOWY when new.TRYBREJESTRACJI <> old.TRYBREJESTRACJI begin"
        " insert or ignore into POZYCJA_ZMIENIONA select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " where ID_DOK_MAGAZYNOWEGO = new.ID_DOK_MAGAZYNOWEGO; end",
    };
};

// The same with names and the invoice's number.
struct DokumentMagazynowyV : DokumentMagazynowy {
    static constexpr auto table = "DOKUMENT_MAGAZYNOWY_V";
    static constexpr auto writes = "DOKUMENT_MAGAZYNOWY";
    static constexpr auto from =
        "from DOKUMENT_MAGAZYNOWY a"
        " left join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
        " left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = coalesce(a.ID_DOKUMENTU_HANDLOWEGO, a.ID_FZAL_ORG)"
        " left join ETYKIETA_DOKUMENTU e on e.ID_ETYKIETY = a.ID_ETYKIETY";
    COLUMN(Text<50>, MAGAZYN,            "= m.NAZWA");
    COLUMN(Text<30>, NUMERDH,            "= h.NUMER");
    COLUMN(date,     DATADH,             "= coalesce(h.DATA_WYSTAWIENIA, 0)");
    COLUMN(int32,    LICZBA_ZALACZNIKOW,
        "= (select count(*) from EDOKUMENT z where z.UZYCIE = MarkKind::warehouseDocuments and z.ID_OBIEKTU = a.ID_DOK_MAGAZYNOWEGO)");
    COLUMN(Text<50>, ET_NAZWA,           "= coalesce(e.NAZWA, '')");
    COLUMN(int32,    ET_KOLOR_NAPISU,    "= coalesce(e.KOLOR_NAPISU, 0)");
    COLUMN(int32,    ET_KOLOR_TLA,       "= coalesce(e.KOLOR_TLA, 0)");
};
extern thread_local Buffer<DokumentMagazynowyV> DOKMAG, DOKMAG1, KORDM, DOKMAGV;
