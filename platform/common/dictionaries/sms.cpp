#include "platform/common/dictionaries/sms.hpp"
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/sms_szablon.hpp"
#include "platform/tables/sms_tracking_url.hpp"
#include "platform/tables/sms_wysylka.hpp"

namespace {

std::string withoutPolishLetters(Server&, std::string message) { return TEKSTZPOLNAANG(message); }
const ScalarFunction registered{"HX_Func_BezPolskichZnakow", withoutPolishLetters};

}

void SMS_SZABLON_BRW(text context)
{
    const auto prime = [context](byte request) {
        if (request == insertRecord) SMSSZ.KONTEKST = context;
    };
    DictionaryWindow(
        {.procedure = "SMS_Szablon_Brw",
         .title = "Szablony SMS",
         .formTitle = "Szablon SMS",
         .record = SMSSZ,
         .columns = {{"Nazwa", SMSSZ.NAZWA, "", 24}, {"Treść", SMSSZ.TRESC, "", 70}},
         .list = {.sorts = {{"nazwa", {SMSSZ.NAZWA}}}, .filter = context.empty() ? "" : sqlText("A.KONTEKST in ('', {})", context)},
         .inputs = {{"&Nazwa", SMSSZ.NAZWA, Dictionary::required}, {"&Treść", SMSSZ.TRESC, Dictionary::required}},
         .rights = only("EKontr"),
         .uses = {{"ID_SZABLONU", "SMS_WYSYLKA"}},
         .prepare = prime})
        .Run();
}

void SMS_URL_BRW()
{
    DictionaryWindow({.procedure = "SMS_Url_Brw",
                      .title = "Śledzone adresy URL",
                      .formTitle = "Śledzony adres URL",
                      .record = SMST,
                      .columns = {{"Nazwa", SMST.NAZWA, "", 24}, {"Adres", SMST.ADRES_WWW, "", 60}},
                      .list = {.sorts = {{"nazwa", {SMST.NAZWA}}}},
                      .inputs = {{"&Nazwa", SMST.NAZWA, Dictionary::unique}, {"A&dres", SMST.ADRES_WWW, Dictionary::required}},
                      .rights = only("EKontr"),
                      .uses = {{"ID_TRACKING_URL"}}})
        .Run();
}

void SMS_URL_HISTORIA_BRW(ref link)
{
    GLOBALREQUEST = 0;
    Picker{"SMS_Url_Historia_Brw",
           "Wysyłki z tym adresem URL",
           SMSW,
           {{"Data", SMSW.DATA}, {"Nazwa", SMSW.NAZWA, "", 50}, {"Wysłano", SMSW.ILOSC_WYSLAN, "@n4", 8}},
           {.sorts = {{"data", {SMSW.DATA}}}, .range = {{SMSW.ID_FIRMY, GLO::ID_FIRMY}, {SMSW.ID_TRACKING_URL, link}}}}
        .Run();
}

int32 SMS_POPUPSRC(text, int32& caret, std::string& message)
{
    const sms::Placeholder offered[] = {sms::contractorName, sms::firstName, sms::surname};
    std::vector<std::string> captions;
    for (const sms::Placeholder& one : offered) captions.emplace_back(one.caption);
    if (const int chosen = askMenu(captions)) caret = insertAtCaret(message, caret, offered[chosen - 1].marker);
    return caret;
}

// A field drops its last blanks when it is left, and the caret may stand behind them.
int32 insertAtCaret(std::string& message, int32 caret, text inserted)
{
    std::string before = cut(message, std::size_t(caret));
    const std::string after = message.substr(before.size());
    before.append(std::size_t(caret) - (lengthOf(before + '|') - 1), ' ');
    message = before + std::string(inserted) + after;
    return caret + int32(lengthOf(inserted));
}
