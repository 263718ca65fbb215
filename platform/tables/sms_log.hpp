// A message that was to be sent, and what became of it.
#pragma once
#include "platform/tables/record.hpp"

struct SmsLog : Group {
    static constexpr auto table = "SMS_LOG";
    COLUMN(ref,       ID_SMS_LOG, "key");
    COLUMN(ref,       ID_SMS_WYSYLKI);
    COLUMN(Text<50>,  NADAWCA_WIADOMOSCI);
    COLUMN(Text<50>,  ODBIORCA_WIADOMOSCI);
    COLUMN(double,    DATA_CZAS);
    COLUMN(ref,       ID_UZYTKOWNIKA);
    COLUMN(Text<200>, OPIS_STATUSU);     // of the message
    COLUMN(Text<200>, OPIS_DORECZENIA);  // of its delivery
    COLUMN(int32,     KOD_STATUSU);
    COLUMN(int32,     KOD_DORECZENIA);
    COLUMN(Text<50>,  NUMER_U_DOSTAWCY);  // by which the provider knows a message that it took
    static constexpr TableKey keys[] = {{"SMS_LOG_IDSMS_WYSYLKI", "ID_SMS_WYSYLKI"}};
};
extern thread_local Buffer<SmsLog> SMSL;
