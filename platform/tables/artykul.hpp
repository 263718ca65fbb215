// An article of one warehouse; the same catalogue index is the same article elsewhere.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct Artykul : Group {
    static constexpr auto table = "ARTYKUL";
    COLUMN(ref,        ID_ARTYKULU, "key");
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_KATEGORII);
    COLUMN(ref,        ID_KATEGORII_TREE);
    COLUMN(ref,        ID_ARTYKULU_PROD);   // product whose definition it uses; own id by default
    COLUMN(ref,        ID_OPAKOWANIA_REF);  // goods invoiced for this packaging
    COLUMN(ref,        ID_CENY_DOM);        // default price column
    COLUMN(ref,        ID_JEDNOSTKI);       // storage unit
    COLUMN(ref,        ID_JEDNOSTKI_ZAK);   // default units: purchase, sale, reference
    COLUMN(ref,        ID_JEDNOSTKI_SPRZ);
    COLUMN(ref,        ID_JEDNOSTKI_REF);
    COLUMN(ref,        ID_ETYKIETY);
    COLUMN(ref,        ID_PRODUCENTA);              // a contractor
    COLUMN(ref,        ID_DOSTAWCY_PREFEROWANEGO);  // a contractor
    COLUMN(ref,        ID_FPROM);

    COLUMN(Text<40>,   NAZWA);
    COLUMN(Text<40>,   NAZWA2);
    COLUMN(Text<100>,  NAZWA_CALA, "kept");  // NAZWA, a blank, NAZWA2
    COLUMN(Text<100>,  NAZWA_ORYG);
    // 'Towar', 'Usługa', 'Produkt', 'Opakowanie', 'Materiał'; many compare the first letter only
    COLUMN(Text<10>,   RODZAJ);

    COLUMN(Text<20>,   INDEKS_KATALOGOWY);
    COLUMN(Text<20>,   INDEKS_HANDLOWY);
    COLUMN(Text<20>,   KOD_KRESKOWY);  // default barcode
    COLUMN(int32,      PLU);
    COLUMN(Text<30>,   LOKALIZACJA);
    COLUMN(Text<20>,   IND_KAT_TOWAR_ZAST);  // catalogue index of the first substitute
    COLUMN(Text<14>,   PKWIU);
    COLUMN(Text<10>,   SWWKU);

    COLUMN(Text<20>,   KOD_CN);
    COLUMN(Text<50>,   NAZWA_INTRASTAT);
    COLUMN(Text<3>,    KRAJ_POCHODZENIA);
    COLUMN(Text<50>,   PRODUCENT);
    COLUMN(Text<50>,   WYROZNIK);

    COLUMN(Text<1000>, OPIS);
    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<500>,  OSTRZEZENIE);
    COLUMN(byte,       POKAZUJ_OSTRZEZENIE);

    COLUMN(Decimal<6>, STAN);  // available = STAN - ILOSC_EDYTOWANA - ZAREZERWOWANO
    COLUMN(Decimal<6>, ILOSC_EDYTOWANA);
    COLUMN(Decimal<6>, ZAREZERWOWANO);
    COLUMN(Decimal<6>, STAN_MINIMALNY);
    COLUMN(Decimal<6>, STAN_MAKSYMALNY);
    COLUMN(Decimal<6>, OD_DOSTAWCOW);  // open supplier orders
    COLUMN(Decimal<6>, DO_ODBIORCOW);  // open customer orders

    COLUMN(Text<3>,    VAT_ZAKUPU);
    COLUMN(Text<3>,    VAT_SPRZEDAZY);
    COLUMN(Decimal<4>, CENA_ZAKUPU_NETTO);
    COLUMN(Decimal<4>, CENA_ZAKUPU_BRUTTO);
    COLUMN(Text<3>,    SYM_WAL);  // purchase currency, '' = base
    COLUMN(Decimal<4>, C_ZAKUPU_NETTO_WAL);
    COLUMN(Decimal<4>, C_ZAKUPU_BRUTTO_WAL);
    COLUMN(date,       DATA_ZM_CZ);  // last change of the purchase price

    COLUMN(Decimal<4>, CENA_PROMOCJI_N);
    COLUMN(Decimal<4>, CENA_PROMOCJI_B);
    COLUMN(date,       PROMOCJA_OD);
    COLUMN(date,       PROMOCJA_DO);
    COLUMN(Decimal<2>, PROMOCJA_PROCENT);
    COLUMN(byte,       PROMOCJA_RABAT);  // 1 = discounts apply to the promotional price

    COLUMN(Decimal<2>, CENA_N_KGO);  // waste-management cost
    COLUMN(Decimal<2>, CENA_B_KGO);
    COLUMN(Decimal<2>, MIN_NARZUT);
    COLUMN(byte,       PODLEGA_RABATOWANIU);
    COLUMN(byte,       AKT_CEN_PRZY_DOSTAWIE);  // 1 = deliveries change the purchase prices
    COLUMN(byte,       WYLACZ_CENY_IND);

    COLUMN(byte,       MARZOWY);   // VAT margin
    COLUMN(byte,       ODWROTNY);  // 0 no, 1 reverse charge, 2 above a limit
    COLUMN(byte,       DOMYSLNY_VAT_ZA_GRANICA);
    COLUMN(byte,       ZABLOKOWANY);
    COLUMN(byte,       WYMUSZAJ_DOSTAWY);                 // 1 = the user always picks the delivery to issue from
    COLUMN(Text<20>,   ZASADA_ZDEJMOWANIA_ZE_STANU);  // DOMYSLNIE FIFO LIFO DWFIFO DWLIFO

    COLUMN(byte,       JEST_ZDJECIE);
    COLUMN(byte,       DOSTEPNY_W_SKLEPIE_INTER);  // 0 to 3
    COLUMN(byte,       DOSTEPNY_W_AUKCJACH);
    COLUMN(byte,       AKTYWNY_DLA_SYS_ZEW);

    COLUMN(byte,       CERTYFIKAT);
    COLUMN(Text<50>,   NAZWA_CERTYFIKATU);
    COLUMN(date,       DATA_CERTYFIKATU);

    COLUMN(Text<10>,   JED_WAGI);
    COLUMN(Decimal<3>, WAGA);
    COLUMN(Text<10>,   JED_WYMIARU);
    COLUMN(Decimal<3>, WYMIAR_W);
    COLUMN(Decimal<3>, WYMIAR_S);
    COLUMN(Decimal<3>, WYMIAR_G);

    COLUMN(byte,       PRG_LOJAL);
    COLUMN(Decimal<2>, PRG_ILOSC);

    COLUMN(byte,       AKCYZA);
    COLUMN(Text<10>,   AKCYZA_JM);
    COLUMN(Decimal<4>, AKCYZA_STAWKA_ZA_JM);
    COLUMN(Decimal<6>, AKCYZA_PRZELICZNIK);
    COLUMN(Decimal<6>, AKCYZA_PRZELICZNIK_JM_JA);

    COLUMN(Text<10>,   JEDNOSTKA_PROD);
    COLUMN(Decimal<6>, PRZELICZNIK_PROD);
    COLUMN(Decimal<6>, ILOSC_PROD);

    COLUMN(Text<20>,   TARYFA_EX);
    COLUMN(Text<3>,    KATALOG);
    COLUMN(Text<5>,    NR_STR_KATALOG);

    COLUMN(ref,        SEMAFOR);       // who holds the record
    COLUMN(byte,       FLAGA_STANU);  // an EditState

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

    // The usual orders carry categories and kind, so that a list of a rare one skips the other articles without reading them.
    static constexpr TableKey keys[] = {
        {"ARTYKUL_NAZWA", "ID_MAGAZYNU, NAZWA, ID_ARTYKULU, ID_KATEGORII, ID_KATEGORII_TREE, RODZAJ"},
        {"ARTYKUL_NAZWA_CALA", "ID_MAGAZYNU, NAZWA_CALA, ID_ARTYKULU, ID_KATEGORII, ID_KATEGORII_TREE"},
        {"ARTYKUL_IDMAG_NRKAT", "ID_MAGAZYNU, INDEKS_KATALOGOWY, ID_ARTYKULU, ID_KATEGORII, ID_KATEGORII_TREE, RODZAJ"},
        {"ARTYKUL_IDMAG_NRHANDL", "ID_MAGAZYNU, INDEKS_HANDLOWY"},
        {"ARTYKUL_IDMAG_PLU", "ID_MAGAZYNU, PLU"},
        {"ARTYKUL_IDMAG_KODKRESKOWY", "ID_MAGAZYNU, KOD_KRESKOWY"},
        {"ARTYKUL_IDMAG_NAZWA_ORYG", "ID_MAGAZYNU, NAZWA_ORYG"},
        {"ARTYKUL_CENA_ZAKUPU", "ID_MAGAZYNU, CENA_ZAKUPU_NETTO"},
        {"ARTYKUL_IDMAG_ID_ARTYKULU", "ID_MAGAZYNU"},
        {"ARTYKUL_IDMAG_WYROZNIK", "ID_MAGAZYNU, WYROZNIK"},
        {"ARTYKUL_IDMAG_LOKAL", "ID_MAGAZYNU, LOKALIZACJA"},
        {"ARTYKUL_OPAKOWANIE_REF", "ID_OPAKOWANIA_REF", TableKey::Index, "ID_OPAKOWANIA_REF is not null"},
    };
    static constexpr const char* triggers[] = {
        "ARTYKUL_WHOLE_NAME after update of NAZWA, NAZWA2 on ARTYKUL begin"
        " update ARTYKUL set NAZWA_CALA = rtrim(rtrim(NAZWA) || ' ' || NAZWA2) where ID_ARTYKULU = new.ID_ARTYKULU; end",
        "ARTYKUL_ADDED after insert on ARTYKUL begin"
        " update ARTYKUL set NAZWA_CALA = rtrim(rtrim(NAZWA) || ' ' || NAZWA2) where ID_ARTYKULU = new.ID_ARTYKULU; end",
    };
};
extern thread_local Buffer<Artykul> ART, ART1, ART2;
