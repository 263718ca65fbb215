#include "zelkorin/sms/sending.hpp"
#include "platform/common/dialogs/outside.hpp"
#include "platform/common/dictionaries/sms.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/tasks.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/sms_wysylka.hpp"
#include "platform/values/pictures.hpp"
#include "zelkorin/contractors.hpp"
#include <fmt/format.h>

namespace {

constexpr auto paymentsTip = "Brak kredytu na wysyłanie SMS-ów?\nPrzejdź do płatności.";

// Nothing when it has failed, and the user was told.
std::optional<Rows> askProvider(text meanwhile, text call)
{
    std::optional<Rows> answer;
    {
        PleaseWait wait("SMS", meanwhile);
        answer = runSql(call);
    }
    if (!answer) MSG_OSTRZEZENIE(FILEERRORMSG());
    return answer;
}

void requestTask(const SmsWysylka& mailing)
{
    GENNOSTREL = {};
    GENNOSTREL.TEMAT = "Wysyłka SMS";
    GENNOSTREL.OPIS = CLIP(mailing.NAZWA) + " z dnia:" + format(toValue(mailing.DATA), "@d17");
    post(Event::Chosen, GLO::WATEKAPP);
}

void showBalance()
{
    if (!onlineOrTold()) return;
    if (const auto answer = askProvider("Proszę czekać. Trwa sprawdzenie stanu konta SMS ...",
                                        sqlText("call NQ_SMS_SPRAWDZ_STAN_KONTA({})", GLO::ID_FIRMY)))
        MSG_INFORMACJA(CLIP(textOf(answer->rows.at(0).at(0))));
}

void openPayments()
{
    if (onlineOrTold()) openConfiguredPage("URLPlatnosciSMS");
}

}

SmsSending::SmsSending(Window& w, Browse& mailings, Handler logChanged)
    : Component(w), Send(w, "Wyślij", {this, &SmsSending::send}, {.icon = "sms", .key = Key::Ctrl + 'W'}),
      Tasks(w, "", [] { NOSTRELKONFIG(1); }, {.icon = "zegarek", .tip = "Utwórz zadanie NOSTREL."}),
      Check(w, "Sprawdź doręczenie", {this, &SmsSending::checkDelivery},
            {.key = Key::Ctrl + 'S', .tip = "Sprawdz status doręczenia wysyłki."}),
      Payments(w, "Płatności", openPayments, {.key = Key::Ctrl + 'P', .tip = paymentsTip}),
      Balance(w, "Stan konta", showBalance, {.key = Key::Ctrl + 'K', .tip = paymentsTip}),
      Link(w, "Sprawdź URL", {this, &SmsSending::showLink},
           {.key = Key::Ctrl + 'U', .tip = "Sprawdź stan konwersji wysyłek SMS ze zdefiniowaną opcją śledzenia."}),
      mailings(mailings), logChanged(std::move(logChanged))
{}

void SmsSending::send()
{
    if (!mailings.stillThere() || !mailings.refreshRow() || !onlineOrTold()) return;
    const SmsWysylka mailing = SMSW;
    if (!confirmed("Czy uruchomić wysłanie bieżącej wysyłki SMS?")) return;
    if (mailing.ILOSC_WYSLAN > 0
        && !confirmed("Wiadomość SMS " + CLIP(mailing.NAZWA) + " była już wysłana. Czy chcesz ją wysłać ponownie?"))
        return;
    sms::Sent sent;
    const bool done = doneOrWarned([&] {
        PleaseWait wait("SMS", "Trwa wysyłka SMS-ów. Proszę czekać... ");
        sent = sms::sendMailing(database(), mailing.ID_SMS_WYSYLKI, GLO::ID_UZYTKOWNIKA, withoutTurn);
    });
    mailings.reload();
    logChanged(owner);  // also a sending that has failed may have left its reasons
    if (!done) return;
    const std::string gaps = sent.messages == sent.recipients
                                 ? ""
                                 : fmt::format("|Pominięto odbiorców: {} z {}. Przyczyny podaje dziennik wykonania wysyłki.",
                                               sent.recipients - sent.messages, sent.recipients);
    MSG_INFORMACJA("Wiadomość SMS została wysłana." + gaps);
    if (settingNumber("u", "nostrelkonfgensms") == 1) requestTask(mailing);
}

void SmsSending::checkDelivery()
{
    if (!mailings.id() || !onlineOrTold()) return;
    if (!askProvider("Proszę czekać. Trwa sprawdzenie stanu doręczenia SMS ...",
                     sqlText("call NQ_SMS_SPRAWDZ_STATUS_DORECZENIA({}, {})", GLO::ID_FIRMY, mailings.id())))
        return;
    MSG_INFORMACJA("Sprawdzono status doręczenia SMS.|Sprawdź dziennik wykonania wysyłki.");
    logChanged(owner);
}

void SmsSending::showLink()
{
    if (mailings.id() && SMSW.ID_TRACKING_URL) SMS_URL_HISTORIA_BRW(SMSW.ID_TRACKING_URL);
    owner.select(mailings);
}
