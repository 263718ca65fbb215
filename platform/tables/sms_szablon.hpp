// A text template.
#pragma once
#include "platform/tables/record.hpp"

struct SmsSzablon : Group {
    static constexpr auto table = "SMS_SZABLON";
    COLUMN(ref,        ID_SZABLONU, "key");
    COLUMN(Text<49>,   KONTEKST);
    COLUMN(Text<100>,  NAZWA);
    COLUMN(Text<2000>, TRESC);
};
extern thread_local Buffer<SmsSzablon> SMSSZ;
