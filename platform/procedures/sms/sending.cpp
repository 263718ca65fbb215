// What needs the provider of text messages. Only what it has accepted counts as sent.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/outside/provider.hpp"
#include "platform/procedures/sms/sms.hpp"

namespace {
using sms::Status;

struct Sending : Group {
    COLUMN(ref, mailing);
    COLUMN(ref, user);
};

struct Mailing : Group {
    COLUMN(ref,         company,  "= w.ID_FIRMY");
    COLUMN(std::string, message,  "= w.TRESC_WIADOMOSCI");
    COLUMN(byte,        personal, "= w.SPERSONALIZOWANA");
    COLUMN(std::string, link,     "= u.ADRES_WWW");
};

struct Recipient : Group {
    COLUMN(std::string, number,     "= c.TEL_KOM");
    COLUMN(byte,        consents,   "= c.SMS_ZGODA");
    COLUMN(std::string, firstName,  "= c.IMIE");
    COLUMN(std::string, surname,    "= c.NAZWISKO");
    COLUMN(std::string, contractor, "= k.NAZWA");
};

struct Outcome {
    Status status;
    outside::Receipt receipt;
};

std::string messageFor(const Mailing& mailing, const Recipient& to)
{
    std::string message = mailing.link.empty() ? mailing.message : replaced(mailing.message, sms::linkMarker, CLIP(mailing.link));
    if (!mailing.personal) return message;
    message = replaced(message, sms::contractorName.marker, CLIP(to.contractor));
    return replaced(replaced(message, sms::firstName.marker, CLIP(to.firstName)), sms::surname.marker, CLIP(to.surname));
}

// A provider that breaks down halfway must not undo the log of the messages that have gone.
Outcome sendTo(outside::Provider& provider, const Mailing& mailing, const Recipient& to)
{
    const std::string number = sms::mobileNumber(to.number);
    if (to.consents != 1) return {Status::noConsent, {.remark = "Nie wysłano: brak zgody na SMS-y"}};
    if (number.empty()) return {Status::badNumber, {.remark = "Nie wysłano: brak poprawnego numeru komórkowego"}};
    outside::Receipt receipt;
    try {
        receipt = provider.send(number, messageFor(mailing, to));
    } catch (const Refusal& refusal) {
        receipt.remark = refusal.what();
    }
    if (provider.forPractice()) return {Status::practice, receipt};
    receipt.remark = receipt.accepted ? "Wysłano" : "Nie wysłano: " + receipt.remark;
    return {receipt.accepted ? Status::sent : Status::rejected, receipt};
}

// Answers how many messages have gone, and to how many they were to go.
Rows send(Server& db, const Sending& a)
{
    const auto mailing = readOne<Mailing>(
        db, "from SMS_WYSYLKA w left join SMS_TRACKING_URL u on u.ID_TRACKING_URL = w.ID_TRACKING_URL where w.ID_SMS_WYSYLKI = {}",
        a.mailing);
    if (!mailing) throw Refusal("Wysyłka została usunięta przez innego użytkownika!");
    outside::Provider& provider = outside::requireProvider(db, mailing->company, "Nic nie zostało wysłane.");
    const auto recipients = readAll<Recipient>(db,
                                               "from SMS_WYSYLKA_KONTAKTU r join KONTAKT c on c.ID_KONTAKTU = r.ID_KONTAKTU"
                                               " join KONTRAHENT k on k.ID_KONTRAHENTA = c.ID_KONTRAHENTA"
                                               " where r.ID_SMS_WYSYLKI = {} order by r.ID_SMS_WYSYLKI_KONTAKTU",
                                               a.mailing);
    if (recipients.empty()) throw Refusal("Wysyłka nie ma odbiorców. Nic nie zostało wysłane.");

    // Up to its first write a procedure may start over, and no message must go twice.
    db.execute("update SMS_WYSYLKA set ILOSC_WYSLAN = ILOSC_WYSLAN where ID_SMS_WYSYLKI = {}", a.mailing);
    int sent = 0;
    for (const Recipient& to : recipients) {
        const auto [status, receipt] = sendTo(provider, *mailing, to);
        db.execute("insert into SMS_LOG (ID_SMS_WYSYLKI, NADAWCA_WIADOMOSCI, ODBIORCA_WIADOMOSCI, DATA_CZAS, ID_UZYTKOWNIKA, KOD_STATUSU,"
                   " OPIS_STATUSU, NUMER_U_DOSTAWCY) values ({}, {}, {}, getdate(), {}, {}, {}, {})",
                   a.mailing, Text<50>(receipt.sender), to.number, a.user, int32(status), Text<200>(receipt.remark), receipt.id);
        sent += status == Status::sent;
    }
    if (provider.forPractice()) throw Done("PRÓBA: nic nie zostało wysłane.|Przebieg próby pokazuje dziennik wykonania wysyłki.");
    if (!sent) throw Done("Nic nie zostało wysłane.|Przyczyny podaje dziennik wykonania wysyłki.");
    db.execute("update SMS_WYSYLKA set ILOSC_WYSLAN = ILOSC_WYSLAN + 1 where ID_SMS_WYSYLKI = {}", a.mailing);
    db.commitDurably();
    return Rows::of(sent, recipients.size());
}

struct OfCompany : Group {
    COLUMN(ref, company);
};

struct OfMailing : OfCompany {
    COLUMN(ref, mailing);
};

Rows checkDelivery(Server& db, const OfMailing& a)
{
    outside::Provider& provider = outside::requireProvider(db, a.company, "Nic nie zostało sprawdzone.");
    if (provider.forPractice()) throw Refusal("PRÓBA: nic nie zostało wysłane, więc nie ma czego sprawdzać.");
    for (const auto& [entry, id] : db.select<ref, std::string>(
             "select ID_SMS_LOG, NUMER_U_DOSTAWCY from SMS_LOG where ID_SMS_WYSYLKI = {} and KOD_STATUSU = {} and KOD_DORECZENIA = 0",
             a.mailing, int32(Status::sent))) {
        const outside::Delivery delivery = provider.deliveryOf(id);
        if (delivery == outside::Delivery::unknown) continue;
        const bool arrived = delivery == outside::Delivery::delivered;
        updateRow(db, "SMS_LOG", entry,
                  {{"KOD_DORECZENIA", int32(arrived ? Status::delivered : Status::undelivered)},
                   {"OPIS_DORECZENIA", arrived ? "Dostarczony" : "Nie dostarczony"}});
    }
    return {};
}

Rows balance(Server& db, const OfCompany& a)
{
    return Rows::of(outside::requireProvider(db, a.company, "Stan konta nie został sprawdzony.").balance());
}

const Procedure registered[] = {
    {"HX_SMS_Wysylka", send},
    {"NQ_SMS_SPRAWDZ_STATUS_DORECZENIA", checkDelivery},
    {"NQ_SMS_SPRAWDZ_STAN_KONTA", balance},
};

}
