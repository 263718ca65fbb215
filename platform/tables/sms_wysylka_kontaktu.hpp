// A recipient of a mailing.
#pragma once
#include "platform/tables/record.hpp"

struct SmsWysylkaKontaktu : Group {
    static constexpr auto table = "SMS_WYSYLKA_KONTAKTU";
    COLUMN(ref, ID_SMS_WYSYLKI_KONTAKTU, "key");
    COLUMN(ref, ID_SMS_WYSYLKI);
    COLUMN(ref, ID_KONTAKTU);
    COLUMN(int32, ILOSC_WYSLAN);  // the last sending of the mailing that reached out for him, the first being 1
    static constexpr TableKey keys[] = {
        {"SMS_WYSYLKA_KONTAKTU_IDWYS", "ID_SMS_WYSYLKI, ID_KONTAKTU"},
        {"SMS_WYSYLKA_KONTAKTU_KONTAKT", "ID_KONTAKTU"},
    };
};
