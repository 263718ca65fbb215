// Messages with the company and status codes.
#pragma once
#include "platform/tables/sms_log.hpp"

struct SmsLogV : SmsLog {
    static constexpr auto table = "SMS_LOG_V";
    static constexpr auto from = "from SMS_LOG a left join SMS_WYSYLKA w on w.ID_SMS_WYSYLKI = a.ID_SMS_WYSYLKI";
    COLUMN(ref,   ID_FIRMY,          "= w.ID_FIRMY");
    COLUMN(int32, STATUS_WIADOMOSCI, "= a.KOD_STATUSU");
    COLUMN(int32, STATUS_DORECZENIA, "= a.KOD_DORECZENIA");
};
