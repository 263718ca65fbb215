// An address that replaces {URL}.
#pragma once
#include "platform/tables/record.hpp"

struct SmsTrackingUrl : Group {
    static constexpr auto table = "SMS_TRACKING_URL";
    COLUMN(ref,       ID_TRACKING_URL, "key");
    COLUMN(Text<100>, NAZWA);
    COLUMN(Text<255>, ADRES_WWW);
};
extern thread_local Buffer<SmsTrackingUrl> SMST;
