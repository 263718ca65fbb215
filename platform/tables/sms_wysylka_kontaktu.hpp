// A recipient of a mailing.
#pragma once
#include "platform/tables/record.hpp"

struct SmsWysylkaKontaktu : Group {
    static constexpr auto table = "SMS_WYSYLKA_KONTAKTU";
    COLUMN(ref, ID_SMS_WYSYLKI_KONTAKTU, "key");
    COLUMN(ref, ID_SMS_WYSYLKI);
    COLUMN(ref, ID_KONTAKTU);
    static constexpr TableKey keys[] = {
        {"SMS_WYSYLKA_KONTAKTU_IDWYS", "ID_SMS_WYSYLKI, ID_KONTAKTU"},
        {"SMS_WYSYLKA_KONTAKTU_KONTAKT", "ID_KONTAKTU"},
    };
};
