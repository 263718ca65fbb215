// An SMS mailing.
#pragma once
#include "platform/tables/record.hpp"

struct SmsWysylka : Group {
    static constexpr auto table = "SMS_WYSYLKA";
    COLUMN(ref,        ID_SMS_WYSYLKI, "key");
    COLUMN(Text<49>,   KONTEKST);
    COLUMN(int32,      PRGKOD);
    COLUMN(ref,        ID_FIRMY);
    COLUMN(double,     DATA_CZAS);
    COLUMN(date,       DATA, "kept");  // the day of DATA_CZAS
    COLUMN(Text<100>,  NAZWA);
    COLUMN(Text<2000>, TRESC_WIADOMOSCI);
    COLUMN(ref,        ID_SZABLONU);  // SMS_SZABLON
    COLUMN(int32,      ILOSC_WYSLAN);
    COLUMN(byte,       SPERSONALIZOWANA);
    COLUMN(ref,        ID_TRACKING_URL);  // SMS_TRACKING_URL
    COLUMN(ref,        ID_UZYTKOWNIKA);
    static constexpr TableKey keys[] = {
        {"SMS_WYSYLKA_PO_NAZWIE", "ID_FIRMY, KONTEKST, NAZWA"},
        {"SMS_WYSYLKA_PO_DACIE", "ID_FIRMY, KONTEKST, DATA, DATA_CZAS"},
    };
    static constexpr const char* triggers[] = {
        "SMS_WYSYLKA_DAY after update of DATA_CZAS on SMS_WYSYLKA begin"
        " update SMS_WYSYLKA set DATA = cast(DATA_CZAS as integer) + 36163 where ID_SMS_WYSYLKI = new.ID_SMS_WYSYLKI; end",
        "SMS_WYSYLKA_ADDED after insert on SMS_WYSYLKA begin"
        " update SMS_WYSYLKA set DATA_CZAS = DATA_CZAS where ID_SMS_WYSYLKI = new.ID_SMS_WYSYLKI; end",
        "SMS_WYSYLKA_DELETED after delete on SMS_WYSYLKA begin"
        " delete from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI = old.ID_SMS_WYSYLKI; end",
    };
};
extern thread_local Buffer<SmsWysylka> SMSW;
