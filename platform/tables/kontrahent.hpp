// A contractor; every company needs one named 'Sprzedaż detaliczna'.
#pragma once
#include "platform/tables/record.hpp"
#include "platform/tables/states.hpp"

struct Kontrahent : Group {
    static constexpr auto table = "KONTRAHENT";
    COLUMN(ref,        ID_KONTRAHENTA, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(int32,      KOD_KONTRAHENTA);  // account in the accounting program, taken from the company's pool
    COLUMN(Text<70>,   RAKS_KOD_KONTRAHENTA);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Text<200>,  NAZWA_PELNA);
    COLUMN(Text<50>,   WYROZNIK);
    COLUMN(Text<20>,   KOD_KRESKOWY);

    COLUMN(Text<50>,   KTO_WPISAL);
    COLUMN(Text<50>,   KTO_POPRAWIL);
    COLUMN(ref,        ID_UZYTKOWNIKA_POPRAWIL);

    COLUMN(byte,       DOSTAWCA);
    COLUMN(byte,       ODBIORCA);
    COLUMN(byte,       OPERATOR_PLATNOSCI);
    COLUMN(byte,       WEWNETRZNY);
    COLUMN(byte,       PLATNIK_VAT);  // 1 NIP, 0 PESEL
    COLUMN(Text<30>,   NIP);
    COLUMN(byte,       KONTRAHENTUE);
    COLUMN(byte,       VAT_CZYNNY);
    COLUMN(byte,       MP);  // small taxpayer

    COLUMN(Text<20>,   PESEL);
    COLUMN(Text<20>,   REGON);
    COLUMN(Text<50>,   DOKUMENT_TOZSAMOSCI_NAZWA);
    COLUMN(Text<30>,   DOKUMENT_TOZSAMOSCI_NUMER);
    COLUMN(Text<100>,  DOKUMENT_WYDANY_PRZEZ);
    COLUMN(date,       DOKUMENT_DATA_WYDANIA);
    COLUMN(byte,       ZGODA_NA_FAKTURY_ELEKTRONICZNE);  // 0 not stated, 1 yes, 2 no
    COLUMN(byte,       ZGODA_NA_PRZETWARZANIE);
    COLUMN(byte,       AKCYZA_ZWOLNIONY);  // 0 not exempt, 1 exempt, 2 intermediary: no excise delivery documents

    COLUMN(Text<3>,    SYM_KRAJU);
    COLUMN(Text<20>,   KOD_POCZTOWY);
    COLUMN(Text<50>,   MIEJSCOWOSC);
    COLUMN(Text<50>,   ULICA_LOKAL);
    COLUMN(Text<30>,   WOJEWODZTWO);
    COLUMN(Text<50>,   POWIAT);

    COLUMN(Text<3>,    SYM_KRAJU_KOR);  // correspondence address
    COLUMN(Text<20>,   KOD_POCZTOWY_KOR);
    COLUMN(Text<50>,   MIEJSCOWOSC_KOR);
    COLUMN(Text<50>,   ULICA_LOKAL_KOR);
    COLUMN(Text<30>,   WOJEWODZTWO_KOR);
    COLUMN(Text<50>,   POWIAT_KOR);

    COLUMN(Text<20>,   TELEFON_FIRMOWY);
    COLUMN(Text<255>,  ADRES_EMAIL);
    COLUMN(byte,       KTORY_MAIL_DO_RAPORTOW);  // 0 to 4
    COLUMN(Text<50>,   ADRES_WWW);
    COLUMN(Text<50>,   LOGIN_ALLEGRO);
    COLUMN(Text<30>,   ID_ALLEGRO);

    COLUMN(ref,        ID_KLASYFIKACJI);
    COLUMN(ref,        ID_GRUPY);
    COLUMN(ref,        ID_PLATNIKA);   // own id or none when it pays itself
    COLUMN(ref,        ID_HANDLOWCA);  // an employee

    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(int32,      TERMIN_NALEZNOSCI);  // days
    COLUMN(int32,      TERMIN_ZOBOWIAZAN);
    COLUMN(Decimal<2>, DOMYSLNY_RABAT);  // negative = discount
    COLUMN(Text<3>,    DOM_SYM_WAL);

    enum Blocking : byte { unblocked, blocked, whenOverdue, overdueAboveLimit, allAboveLimit, allAboveLimitOrOverdue };
    COLUMN(byte,       BLOKOWANIE);
    COLUMN(Decimal<4>, LIMIT_KUPIECKI);
    COLUMN(int32,      DNI_PO_TERMINIE);
    COLUMN(byte,       ZABLOKOWANY);  // 1 = no warehouse turnover
    COLUMN(ref,        ID_TABELI_ODSETEK);
    COLUMN(int16,      PRIORYTET);  // 1 high, 2, 3 low

    COLUMN(ref,        ID_FORMY_DOSTAWY_DOM);
    COLUMN(ref,        ID_MIEJSCA_DOSTAWY_DOM);
    COLUMN(byte,       PODLEGA_PROMOCJI);
    COLUMN(byte,       AUTOFISKALIZACJA);
    COLUMN(byte,       ZBIORCZE_PLATNOSCI);

    COLUMN(byte,       PRG_LOJAL);
    COLUMN(Decimal<2>, PRG_LOJAL_KWOTA);
    COLUMN(int32,      LOJAL_PKT, "kept");  // sums of PROGRAM_LOJAL
    COLUMN(Decimal<2>, LOJAL_WARTOSC, "kept");

    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<500>,  OSTRZEZENIE);
    COLUMN(byte,       POKAZUJ_OSTRZEZENIE);
    COLUMN(byte,       UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM);
    COLUMN(byte,       DOSTEPNY_W_B2B);

    COLUMN(ref,        ID_RACHUNKU);  // default account
    COLUMN(ref,        ID_ETYKIETY);

    COLUMN(ref,        SEMAFOR);              // who holds the record
    COLUMN(byte,       FLAGA_STANU);         // an EditState
    COLUMN(Text<200>,  KLUCZ, "kept");  // NAZWA, NIP and address in one

    COLUMN(Text<30>,   SAM_NIP, "kept");  // without hyphens, blanks and the country's letters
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

    // With the roles at their end, a list of few suppliers among many customers passes over the others without reading their rows.
    static constexpr TableKey keys[] = {
        {"KONTRAHENT_IDFIRMY_NAZWA", "ID_FIRMY, NAZWA, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIR_NIP", "ID_FIRMY, NIP, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_MEJSCOWOSC", "ID_FIRMY, MIEJSCOWOSC, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_KODPOCZTOWY", "ID_FIRMY, KOD_POCZTOWY, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_ID_FIRMY_ID_KONTRAHENTA", "ID_FIRMY"},
        {"KONTRAHENT_IDFIRMY_WYROZNIK", "ID_FIRMY, WYROZNIK, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_KODKONTR", "ID_FIRMY, KOD_KONTRAHENTA, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_KOD_KRESKOWY", "ID_FIRMY, KOD_KRESKOWY, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_REGON", "ID_FIRMY, REGON, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_ULICA", "ID_FIRMY, ULICA_LOKAL"},
        {"KONTRAHENT_IDFIRMY_KLUCZ", "ID_FIRMY, KLUCZ"},
        {"KONTRAHENT_RAKS", "ID_FIRMY, RAKS_KOD_KONTRAHENTA, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_PESEL", "ID_FIRMY, PESEL, ID_KONTRAHENTA, DOSTAWCA, ODBIORCA"},
        {"KONTRAHENT_IDFIRMY_SAM_NIP", "ID_FIRMY, SAM_NIP"},
        {"KONTRAHENT_IDFIRMY_EMAIL", "ID_FIRMY, ADRES_EMAIL"},
        {"KONTRAHENT_IDPLATNIKA", "ID_PLATNIKA"},
    };
    // A new one gets the account after the pool's highest, at the pool's end its lowest free one, and 0 when all are taken.
    static constexpr const char* triggers[] = {
        "KONTRAHENT_SEARCH_KEY after update of NAZWA, NIP, KOD_POCZTOWY, MIEJSCOWOSC, ULICA_LOKAL on KONTRAHENT begin"
        " update KONTRAHENT set KLUCZ = rtrim(substr(rtrim(rtrim(rtrim(rtrim(NAZWA) || ' ' || NIP) || ' ' || KOD_POCZTOWY)"
        " || ' ' || MIEJSCOWOSC) || ' ' || ULICA_LOKAL, 1, 200)) where ID_KONTRAHENTA = new.ID_KONTRAHENTA; end",
        "KONTRAHENT_BARE_NIP after update of NIP on KONTRAHENT begin"
        " update KONTRAHENT set SAM_NIP = ltrim(upper(replace(replace(NIP, '-', ''), ' ', '')), 'ABCDEFGHIJKLMNOPQRSTUVWXYZ')"
        " where ID_KONTRAHENTA = new.ID_KONTRAHENTA; end",
        "KONTRAHENT_ADDED after insert on KONTRAHENT begin"
        " update KONTRAHENT set KOD_KONTRAHENTA = (select coalesce("
        " (select nullif(ifnull(max(k.KOD_KONTRAHENTA) + 1, max(f.NR_FK_PULA_OD, 1)), f.NR_FK_PULA_DO + 1) from KONTRAHENT k"
        " where k.ID_FIRMY = f.ID_FIRMY and k.KOD_KONTRAHENTA between max(f.NR_FK_PULA_OD, 1) and f.NR_FK_PULA_DO),"
        " (select min(free) from (select max(f.NR_FK_PULA_OD, 1) as free union all select KOD_KONTRAHENTA + 1 from KONTRAHENT"
        " where ID_FIRMY = f.ID_FIRMY) where free between f.NR_FK_PULA_OD and f.NR_FK_PULA_DO"
        " and not exists (select 1 from KONTRAHENT where ID_FIRMY = f.ID_FIRMY and KOD_KONTRAHENTA = free)))"
        " from FIRMA f where f.ID_FIRMY = new.ID_FIRMY) where ID_KONTRAHENTA = new.ID_KONTRAHENTA and KOD_KONTRAHENTA = 0;"
        " update KONTRAHENT set NIP = NIP,"
        " RAKS_KOD_KONTRAHENTA = iif(RAKS_KOD_KONTRAHENTA = '' and KOD_KONTRAHENTA > 0, KOD_KONTRAHENTA, RAKS_KOD_KONTRAHENTA)"
        " where ID_KONTRAHENTA = new.ID_KONTRAHENTA; end",
    };
};
extern thread_local Buffer<Kontrahent> KON, KON1, KON3;
