// A position of a warehouse document, a commercial document or both.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct PozycjaDokumentuMagazynowego : Group {
    static constexpr auto table = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";
    COLUMN(ref,        ID_POZ_DOK_MAG, "key");
    COLUMN(ref,        ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,        ID_DOK_HANDLOWEGO);
    COLUMN(ref,        ID_ARTYKULU);

    COLUMN(date,       DATA);                // the document's; in a correction that of the first document
    COLUMN(Text<1>,    RODZAJ_POZYCJI);   // 'P' receipt, 'R' issue
    COLUMN(Text<1>,    RODZAJ_ARTYKULU);  // T goods, U service, O packaging, P product, M material

    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");  // storage units in one JEDNOSTKA
    COLUMN(Decimal<6>, ILOSC);                     // in storage units
    COLUMN(Decimal<6>, WYDANO);                    // receipt: issued from it
    COLUMN(Decimal<6>, ZAREZERWOWANO);             // receipt: reserved on it
    COLUMN(Decimal<6>, OPAKOWANIA_WYDANO);
    COLUMN(Decimal<6>, OPAKOWANIA_PRZYJETO);

    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, CENA_NETTO);  // per JEDNOSTKA
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<4>, CENA_NETTO_WAL);
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL);
    COLUMN(Decimal<8>, CENA_DOKLADNA);  // the exact net price, of transfers, issues at purchase prices and receipts by gross prices
    // The exact net price under the VAT code that it was agreed with, while another one stands that may be taken back.
    COLUMN(Decimal<8>, CENA_UZGODNIONA);
    COLUMN(Decimal<8>, CENA_UZGODNIONA_WAL);
    COLUMN(Decimal<2>, RABAT);       // negative = discount
    COLUMN(Decimal<2>, RABAT2);      // the document's, on top of RABAT
    COLUMN(Decimal<4>, CZB_MARZA);   // gross purchase price of a VAT-margin sale
    COLUMN(Text<1>,    ZNACZNIK_CENY);  // price source m k i o g p
    COLUMN(Text<50>,   OPIS_CENY);
    COLUMN(byte,       ZGODA_NA_CENE);        // 1 = a password allows it under the purchase price, but no lower than at
    COLUMN(Decimal<6>, CENA_ZA_ZGODA);  // net, of a storage unit, after discounts

    COLUMN(Decimal<2>, OST_CENA_NETTO);  // contractor's last prices, filled by HX_WypelnijCenyArtKontrZOstDok
    COLUMN(Decimal<2>, OST_CENA_BRUTTO);
    COLUMN(Decimal<4>, OST_CENA_NETTO_WAL);
    COLUMN(Decimal<4>, OST_CENA_BRUTTO_WAL);
    COLUMN(Text<3>,    OST_SYM_WAL);

    COLUMN(Text<20>,   NR_PACZKI);
    COLUMN(Text<50>,   NR_SERII);
    COLUMN(date,       DATA_WAZNOSCI);
    COLUMN(Text<500>,  OPIS);

    COLUMN(ref,        ID_POZ_KORYGOWANEJ, "zero");  // position corrected by this one
    COLUMN(ref,        ID_POZ_ORYGINALNEJ);          // first position of the chain; own id when not a correction
    COLUMN(ref,        ID_OST_KOREKTY);              // last correction; own id when there is none
    COLUMN(ref,        ID_POW_KOREKTY);              // own id; none = hidden among the document's positions
    COLUMN(ref,        ID_POZ_OBROTOWEJ);            // position of the turnover document behind a non-turnover one
    COLUMN(byte,       POZ_KOREKTY, "null");        // 1 = of a correction, else NULL

    COLUMN(ref,        ID_POZ_ZAM);      // order position it realizes
    COLUMN(ref,        ID_POZ_ZAM_ZAL);  // order position of an advance invoice
    COLUMN(ref,        ID_POZ_DOSTAWY);  // the delivery that somebody has chosen, by its original position: it takes from no other

    COLUMN(byte,       POZ_PRZYCHODU_OK);  // 1 = delivery that may be issued from
    COLUMN(byte,       TRYBREJESTRACJI);   // the document's
    COLUMN(byte,       FLAGA_STANU);       // an EditState

    COLUMN(byte,       AKCYZA);
    COLUMN(byte,       WPISANE);  // what a person typed and no other contractor changes in this edit: 1 AKCYZA, 2 I_KOD_KRAJU_PRZEZ_WYS
    COLUMN(byte,       AKT_CEN_PRZY_DOSTAWIE);
    COLUMN(Decimal<2>, CN_SPRZ_PZ);  // default sale prices typed on the receipt
    COLUMN(Decimal<2>, CB_SPRZ_PZ);
    COLUMN(byte,       USTALA_CENE_SPRZ);  // 1 = on approval they become the article's
    COLUMN(Decimal<2>, CENA_N_KGO);
    COLUMN(Decimal<2>, CENA_B_KGO);

    COLUMN(byte,       I_PODLEGA_DEKLARACJI);
    COLUMN(Text<3>,    I_KOD_KRAJU_PRZEZ_WYS);
    COLUMN(Text<10>,   I_KOD_DOSTAWY);
    COLUMN(Text<10>,   I_KOD_TRANSAKCJI);
    COLUMN(Text<10>,   I_KOD_CN);
    COLUMN(Text<10>,   I_KOD_TRANSPORTU);
    COLUMN(Text<3>,    I_KOD_KRAJU_POCH);
    COLUMN(Decimal<3>, I_MASA_NETTO);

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
        {"POZDMAG_IDDOK", "ID_DOK_MAGAZYNOWEGO"},
        {"POZDMAG_IDDOKH", "ID_DOK_HANDLOWEGO"},
        {"POZDMAG_IDART", "ID_ARTYKULU, DATA"},
        {"POZDMAG_OBROTOWE", "ID_POZ_OBROTOWEJ", TableKey::Index, "ID_POZ_OBROTOWEJ is not null"},
        {"POZDMAG_NRSERII", "NR_SERII"},
        {"POZDMAG_IDPOZZAM", "ID_POZ_ZAM"},
        {"POZDMAG_IDPOZZAMZAL", "ID_POZ_ZAM_ZAL"},
        // The second column makes it a better key than POZDMAG_IDART in the planner's eyes. The others are the order of issue.
        {"POZDMAG_DOSTAWY", "ID_ARTYKULU, POZ_PRZYCHODU_OK, DATA, coalesce(ID_POZ_ORYGINALNEJ, ID_POZ_DOK_MAG)", TableKey::Index,
         "POZ_PRZYCHODU_OK and ILOSC > WYDANO"},
        // The latest delivery that an article's prices follow.
        {"POZDMAG_CENNIK", "ID_ARTYKULU, DATA, coalesce(ID_POZ_ORYGINALNEJ, ID_POZ_DOK_MAG)", TableKey::Index,
         "AKT_CEN_PRZY_DOSTAWIE and RODZAJ_POZYCJI = 'P'"},
        {"POZDMAG_WAZNOSC", "DATA_WAZNOSCI", TableKey::Index, "DATA_WAZNOSCI"},
        {"POZDMAG_OPIS", "ID_DOK_MAGAZYNOWEGO", TableKey::Index, "length(OPIS)"},
        {"POZDMAG_AKCYZA", "AKCYZA, ID_DOK_MAGAZYNOWEGO", TableKey::Index, "AKCYZA"},
    };
    static constexpr const char* triggers[] = {
        "POZDMAG_ZMIANA after update of ILOSC, PRZELICZNIK, CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, RABAT, RABAT2,"
        " KOD_VAT on POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " when (old.ILOSC, old.PRZELICZNIK, old.CENA_NETTO, old.CENA_BRUTTO, old.CENA_NETTO_WAL, old.CENA_BRUTTO_WAL, old.RABAT,"
        " old.RABAT2, old.KOD_VAT) <> (new.ILOSC, new.PRZELICZNIK, new.CENA_NETTO, new.CENA_BRUTTO, new.CENA_NETTO_WAL,"
        " new.CENA_BRUTTO_WAL, new.RABAT, new.RABAT2, new.KOD_VAT)"
        " begin insert or ignore into POZYCJA_ZMIENIONA values (new.ID_POZ_DOK_MAG); end",
        "POZDMAG_HISTORIA after update of WYDANO, ID_DOK_HANDLOWEGO on POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " begin update HISTORIA_MAGAZYNU set ID_DOK_HANDLOWEGO = new.ID_DOK_HANDLOWEGO,"
        " POZOSTALO = case when RODZAJ = 'P' and KOREKTA = HistoriaMagazynu::movement then round(ILOSC2 - new.WYDANO, 6) else 0 end"
        " where ID_DOKUMENTU = new.ID_DOK_MAGAZYNOWEGO and ID_POZYCJI = new.ID_POZ_DOK_MAG; end",
        // What is left of a corrected delivery shows in the row that brought it in.
        "POZDMAG_HISTORIA_KOREKTY after update of WYDANO on POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " when new.POZ_KOREKTY = 1 and new.RODZAJ_POZYCJI = 'P' and new.RODZAJ_ARTYKULU <> 'U'"
        " begin update HISTORIA_MAGAZYNU set POZOSTALO = round(new.ILOSC - new.WYDANO, 6) where ID_POZYCJI = new.ID_POZ_ORYGINALNEJ"
        " and KOREKTA = HistoriaMagazynu::movement and ID_DOKUMENTU = (select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
        " where ID_POZ_DOK_MAG = new.ID_POZ_ORYGINALNEJ); end",
    };
};
extern thread_local Buffer<PozycjaDokumentuMagazynowego> POZDMAG, POZDMAG1;
