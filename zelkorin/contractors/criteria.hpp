// The criteria of the contractor filter. Saved filters keep the fields by name. 0 or an empty text = not set.
#pragma once
#include "platform/values/fields.hpp"

inline constexpr auto contractorListKey = "KONTR_BRW", contractorRegister = "Kontrahent";

struct ContractorCriteria : Group {
    enum Registration : byte { byNip = 1, anyRegistration, byPesel };
    enum Address : byte { mainAddress, correspondence, deliveryPlaces };
    ContractorCriteria() { PLATNIKVAT = anyRegistration; }

    COLUMN(byte,       DOST_ODB);    // 1 suppliers, 2 customers, 3 those that are both
    COLUMN(byte,       PLATNIKVAT);  // Registration
    COLUMN(Text<20>,   ID_KONTRAHENTA);
    COLUMN(Text<49>,   NAZWA);
    COLUMN(ref,        ID_KLAS);
    COLUMN(ref,        ID_GRUP);
    COLUMN(ref,        ID_PLATNIKA);

    COLUMN(byte,       TYP_ADRESU);  // Address
    COLUMN(Text<20>,   KOD);
    COLUMN(Text<30>,   WOJEWODZTWO);
    COLUMN(Text<30>,   POWIAT);
    COLUMN(Text<29>,   MIASTO);
    COLUMN(Text<29>,   ULICA);
    COLUMN(Text<4>,    KRAJ);

    COLUMN(byte,       CZY_LIMIT);
    COLUMN(Decimal<2>, LIMIT);
    COLUMN(Decimal<2>, LIMIT_DO);
    COLUMN(byte,       CZY_TERMINNAL);
    COLUMN(int32,      TERMINNAL);
    COLUMN(int32,      TERMINNAL_DO);
    COLUMN(byte,       CZY_TERMINZOB);
    COLUMN(int32,      TERMINZOB);
    COLUMN(int32,      TERMINZOB_DO);

    COLUMN(Text<50>,   WYROZNIK);
    COLUMN(ref,        ID_HANDLOWCA);
    COLUMN(Texts10,    TAB_USE);  // additional fields and their operators
    COLUMN(Texts10,    TAB_OPER);
    COLUMN(Text<49>,   NUMER_KONTA);
    COLUMN(Text<100>,  NAZWA_PELNA);
    COLUMN(byte,       KONTRAHENTUE);
    COLUMN(byte,       ZABLOKOWANY);  // 1 sales blocked without condition, 2 no block of sales
    COLUMN(Text<99>,   UWAGI);
    COLUMN(Text<99>,   OSTRZEZENIE);
    COLUMN(ref,        ID_PROFILU_XML);

    COLUMN(byte,       PRG_LOJAL);
    COLUMN(byte,       PRG_LOJAL_PKT);  // the bounds are 1 points, 2 a value
    COLUMN(int32,      PRG_LOJAL_PKT_OD);
    COLUMN(int32,      PRG_LOJAL_PKT_DO);

    COLUMN(ref,        ID_TABELI);  // an additional table and the condition on it
    COLUMN(std::string, FILTRTABELI);
    COLUMN(Decimal<2>, RABAT);
    COLUMN(byte,       CZY_EMAIL);  // this and the consents: 1 yes, 2 no
    COLUMN(Text<199>,  E_MAIL);
    COLUMN(byte,       CZY_ZGODA);

    COLUMN(Text<50>,   KON_NAZWISKO);  // of a contact person
    COLUMN(Text<50>,   KON_IMIE);
    COLUMN(Text<50>,   KON_STANOWISKO);
    COLUMN(Text<50>,   KON_TEL);
    COLUMN(Text<50>,   KON_TEL_KOM);
    COLUMN(Text<199>,  KON_E_MAIL);
    COLUMN(byte,       KON_ZWOLNIONY_Z_AKCYZY);  // the contractor's AKCYZA_ZWOLNIONY + 1
    COLUMN(byte,       KON_ZGODA_SMS);

    COLUMN(byte,       CZY_ZGODA_NA_FAKT);
    COLUMN(byte,       KONTRAHENTBRIVEL);
    COLUMN(byte,       BEZDANYCHADRESOWYCH);
    COLUMN(int32,      ID_FILTRAF8);  // the saved filter that these values came from
    COLUMN(Text<30>,   FORMA_PLATNOSCI);
    COLUMN(byte,       BEZ_DOKUMENTOW);  // 1 warehouse documents, 2 orders, 3 financial, 4 commercial documents
    COLUMN(byte,       KONTRAHENTBRIVELB2B);
    COLUMN(Text<50>,   LOGIN_ALLEGRO);
    COLUMN(byte,       KONTRAHENT_ALLEGRO);
    COLUMN(byte,       CENY_INDYWIDUALNE);  // 1 has some, 2 has none
};

extern ContractorCriteria FK;  // one for all contractor lists
