// What needs the provider of text messages. Only what it has accepted counts as sent.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/outside/provider.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/sms/sms.hpp"

namespace {
using sms::Status;

constexpr text nothingSent = "Nic nie zostało wysłane.";

struct Opening : Group {
    COLUMN(ref, mailing);
    COLUMN(ref, user);
};

struct Mailing : Group {
    COLUMN(ref,         company,  "= w.ID_FIRMY");
    COLUMN(int32,       times,    "= w.ILOSC_WYSLAN");
    COLUMN(std::string, message,  "= w.TRESC_WIADOMOSCI");
    COLUMN(byte,        personal, "= w.SPERSONALIZOWANA");
    COLUMN(std::string, link,     "= u.ADRES_WWW");
};

struct Recipient : Group {
    COLUMN(ref,         id,         "= r.ID_SMS_WYSYLKI_KONTAKTU");
    COLUMN(int32,       times,      "= r.ILOSC_WYSLAN");
    COLUMN(std::string, number,     "= c.TEL_KOM");
    COLUMN(byte,        consents,   "= c.SMS_ZGODA");
    COLUMN(std::string, firstName,  "= c.IMIE");
    COLUMN(std::string, surname,    "= c.NAZWISKO");
    COLUMN(std::string, contractor, "= k.NAZWA");
};

std::string messageFor(const Mailing& mailing, const Recipient& to)
{
    std::string message = mailing.link.empty() ? mailing.message : replaced(mailing.message, sms::linkMarker, CLIP(mailing.link));
    if (!mailing.personal) return message;
    message = replaced(message, sms::contractorName.marker, CLIP(to.contractor));
    return replaced(replaced(message, sms::firstName.marker, CLIP(to.firstName)), sms::surname.marker, CLIP(to.surname));
}

struct Message : Group {
    COLUMN(ref,         recipient);
    COLUMN(int32,       time);  // which sending of the mailing it belongs to: the first, the second …
    COLUMN(std::string, number);
    COLUMN(std::string, words);
    COLUMN(int32,       obstacle);  // a Status, 0 = none
};

// Answers a message for every recipient but those who had theirs before this sending broke off.
Rows open(Server& db, const Opening& a)
{
    const auto mailing = readOne<Mailing>(
        db, "from SMS_WYSYLKA w left join SMS_TRACKING_URL u on u.ID_TRACKING_URL = w.ID_TRACKING_URL where w.ID_SMS_WYSYLKI = {}",
        a.mailing);
    if (!mailing) throw Refusal("Wysyłka została usunięta przez innego użytkownika!");
    outside::requireProvider(db, mailing->company, nothingSent);
    const auto recipients = readAll<Recipient>(db,
                                               "from SMS_WYSYLKA_KONTAKTU r join " + savedRows("KONTAKT")
                                                   + " c on c.ID_KONTAKTU = r.ID_KONTAKTU"
                                                     " join KONTRAHENT k on k.ID_KONTRAHENTA = c.ID_KONTRAHENTA"
                                                     " where r.ID_SMS_WYSYLKI = {} order by r.ID_SMS_WYSYLKI_KONTAKTU",
                                               a.mailing);
    if (recipients.empty()) throw Refusal("Wysyłka nie ma odbiorców. Nic nie zostało wysłane.");
    Rows messages{.names = {"recipient", "time", "number", "words", "obstacle"}};
    for (const Recipient& to : recipients) {
        if (to.times > mailing->times) continue;
        const std::string number = sms::mobileNumber(to.number);
        const Status obstacle = to.consents != 1 ? Status::noConsent : number.empty() ? Status::badNumber : Status();
        messages.add(to.id, mailing->times + 1, number.empty() ? to.number : number, messageFor(*mailing, to), int32(obstacle));
    }
    return messages;
}

class Sending {
public:
    Sending(Server& db, ref mailing, ref user) : db(db), mailing(mailing), user(user) {}

    ref log(const Message& message, Status status, text remark)
    {
        return insertRow(db, "SMS_LOG",
                         {{"ID_SMS_WYSYLKI", mailing},
                          {"ODBIORCA_WIADOMOSCI", message.number},
                          {"DATA_CZAS", db.value<double>("select getdate()")},
                          {"ID_UZYTKOWNIKA", user},
                          {"KOD_STATUSU", int32(status)},
                          {"OPIS_STATUSU", remark}});
    }

    // 0 = another program has begun with it.
    ref begin(const Message& message)
    {
        ref entry;
        db.atomic([&] {
            if (!db.execute("update SMS_WYSYLKA_KONTAKTU set ILOSC_WYSLAN = {} where ID_SMS_WYSYLKI_KONTAKTU = {} and ILOSC_WYSLAN < {}",
                            message.time, message.recipient, message.time))
                return;
            entry = log(message, Status::unconfirmed, "Przekazano dostawcy, brak potwierdzenia");
            db.commitDurably();
        });
        return entry;
    }

    void end(const Message& message, ref entry, Status status, const outside::Receipt& receipt)
    {
        db.atomic([&] {
            updateRow(db, "SMS_LOG", entry,
                      {{"NADAWCA_WIADOMOSCI", Text<50>(receipt.sender)},
                       {"KOD_STATUSU", int32(status)},
                       {"OPIS_STATUSU", Text<200>(receipt.remark)},
                       {"NUMER_U_DOSTAWCY", receipt.id}});
            if (status != Status::sent) updateRow(db, "SMS_WYSYLKA_KONTAKTU", message.recipient, {{"ILOSC_WYSLAN", message.time - 1}});
        });
    }

    // Everybody has been dealt with, so the next sending reaches all of them again.
    void count()
    {
        db.execute(
            "update SMS_WYSYLKA set ILOSC_WYSLAN = (select max(ILOSC_WYSLAN) from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI = {})"
            " where ID_SMS_WYSYLKI = {} and ILOSC_WYSLAN < (select max(ILOSC_WYSLAN) from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI = {})",
            mailing, mailing, mailing);
    }
private:
    Server& db;
    ref mailing, user;
};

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
    std::vector<std::pair<ref, outside::Delivery>> answers;  // all of them before the first write, which keeps other programs from writing
    for (const auto& [entry, id] : db.select<ref, std::string>(
             "select ID_SMS_LOG, NUMER_U_DOSTAWCY from SMS_LOG where ID_SMS_WYSYLKI = {} and KOD_STATUSU = {} and KOD_DORECZENIA = 0",
             a.mailing, int32(Status::sent)))
        answers.emplace_back(entry, provider.deliveryOf(id));
    for (const auto& [entry, delivery] : answers) {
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
    {"HX_SMS_Wysylka", open},
    {"NQ_SMS_SPRAWDZ_STATUS_DORECZENIA", checkDelivery},
    {"NQ_SMS_SPRAWDZ_STAN_KONTA", balance},
};

}

sms::Sent sms::sendMailing(Server& db, ref mailing, ref user, const std::function<void(const std::function<void()>&)>& aside)
{
    const std::vector<Message> messages = db.records<Message>("call HX_SMS_Wysylka({}, {})", mailing, user);
    outside::Provider& provider =
        outside::requireProvider(db, db.value<ref>("select ID_FIRMY from SMS_WYSYLKA where ID_SMS_WYSYLKI = {}", mailing), nothingSent);
    const bool practice = provider.forPractice();
    Sending sending(db, mailing, user);
    Sent result{.recipients = int(messages.size())};
    for (const Message& message : messages) {
        if (message.obstacle) {
            sending.log(message, Status(message.obstacle),
                        Status(message.obstacle) == Status::noConsent ? "Nie wysłano: brak zgody na SMS-y"
                                                                      : "Nie wysłano: brak poprawnego numeru komórkowego");
            continue;
        }
        const ref entry = sending.begin(message);
        if (!entry) continue;
        outside::Receipt receipt;
        try {
            aside([&] { receipt = provider.send(message.number, message.words); });
        } catch (const Refusal& refusal) {
            receipt.remark = refusal.what();
        }
        if (!practice) receipt.remark = receipt.accepted ? "Wysłano" : "Nie wysłano: " + receipt.remark;
        sending.end(message, entry, practice ? Status::practice : receipt.accepted ? Status::sent : Status::rejected, receipt);
        result.messages += receipt.accepted && !practice;
    }
    sending.count();
    if (practice) throw Refusal("PRÓBA: nic nie zostało wysłane.|Przebieg próby pokazuje dziennik wykonania wysyłki.");
    if (!result.messages) throw Refusal("Nic nie zostało wysłane.|Przyczyny podaje dziennik wykonania wysyłki.");
    return result;
}
