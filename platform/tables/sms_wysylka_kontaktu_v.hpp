// Recipients with names.
#pragma once
#include "platform/tables/sms_wysylka_kontaktu.hpp"

struct SmsWysylkaKontaktuV : SmsWysylkaKontaktu {
    static constexpr auto table = "SMS_WYSYLKA_KONTAKTU_V";
    static constexpr auto from = "from SMS_WYSYLKA_KONTAKTU a"
                                 " left join KONTAKT c on c.ID_KONTAKTU = a.ID_KONTAKTU"
                                 " left join KONTRAHENT k on k.ID_KONTRAHENTA = c.ID_KONTRAHENTA";
    COLUMN(Text<50>,  TEL_KOM,    "= c.TEL_KOM");
    COLUMN(Text<255>, E_MAIL,     "= c.E_MAIL");
    COLUMN(Text<50>,  NAZWISKO,   "= c.NAZWISKO");
    COLUMN(Text<50>,  IMIE,       "= c.IMIE");
    COLUMN(Text<50>,  STANOWISKO, "= c.STANOWISKO");
    COLUMN(Text<50>,  KONTRAHENT, "= k.NAZWA");
};
extern thread_local Buffer<SmsWysylkaKontaktuV> SMSWKV;
