// Mailings of text messages.
#pragma once
#include "platform/engine/server.hpp"

namespace sms {

constexpr int32 thisProgram = 3;  // PRGKOD

// The codes of SMS_LOG: first those of a message, then those of its delivery.
enum class Status : int32 { sent = 1, rejected, noConsent, badNumber, practice, unconfirmed, delivered = 11, undelivered };

constexpr text linkMarker = "{URL}";

struct Placeholder {
    text marker, caption;
};
constexpr Placeholder contractorName{"{KONTRAHENT}", "Nazwa kontrahenta"}, firstName{"{IMIE}", "Imię"}, surname{"{NAZWISKO}", "Nazwisko"};

std::string mobileNumber(text written);  // its nine digits; empty when it is no Polish number

struct Sent {
    int messages = 0, recipients = 0;
};
// Sends a mailing and logs what became of each message. The provider may take long, so he is asked outside any transaction, and by
// `aside`, where the work touches nothing but him. That a message goes is noted before: whoever sends the mailing on after a break,
// or beside another program, writes to nobody twice. Refuses when nothing has gone.
Sent sendMailing(Server&, ref mailing, ref user, const std::function<void(const std::function<void()>&)>& aside);

}

struct HX_SMS_DodajWysylke : Group {
    static constexpr auto procedure = "HX_SMS_DodajWysylke";
    COLUMN(ref,        company);
    COLUMN(Text<49>,   context);
    COLUMN(ref,        user);
    COLUMN(Text<100>,  name);
    COLUMN(Text<2000>, message);
    COLUMN(ref,        pattern);
    COLUMN(byte,       personal);
    COLUMN(ref,        link);
};
