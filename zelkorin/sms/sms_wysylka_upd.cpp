// Composes a mailing of text messages. It is sent later, from the list of mailings.
#include "platform/common/dictionaries/sms.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/sms_szablon.hpp"
#include "platform/tables/sms_tracking_url.hpp"
#include "platform/tables/sms_wysylka.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include "zelkorin/sms/modes.hpp"
#include "zelkorin/sms/recipients.hpp"
#include <algorithm>

namespace {

// A line break takes two places, however it is kept.
int32 charactersOf(text message) { return int32(lengthOf(replaced(replaced(message, "\r\n", "\n"), "\n", "\r\n") + '|')) - 1; }

int32 limitFor(text message)
{
    constexpr int32 plain = 1120, polish = 490;
    const std::string capitals = UPPER(message);
    const auto occurs = [&](text letter) { return capitals.find(letter) != capitals.npos; };
    return std::ranges::any_of(std::array<text, 6>{"Ą", "Ć", "Ś", "Ź", "Ż", "Ł"}, occurs) ? polish : plain;
}

text headingFor(int32 marks, int32 contactMarks)
{
    if (contactMarks > 0) return "Wysyłanie SMS-ów do zaznaczonych kontaktów";
    return marks == MarkKind::settlements ? "Wysyłanie SMS-ów do płatników zaznaczonych rozrachunków"
                                          : "Wysyłanie SMS-ów do kontaktów wybranych kontrahentów";
}

class SmsWysylkaUpd final : public WINDOWMANAGER {
public:
    SmsWysylkaUpd(text context, ref& id, int32 marks, MailingMode mode, int32 contactMarks)
        : WINDOWMANAGER("SMS_Wysylka_Upd", "Wysyłanie SMS-ów"), context(context), id(id), mode(mode), Recipients(*this, marks, contactMarks)
    {
        Heading.caption = headingFor(marks, contactMarks);
        Link.Pick.tip = "Wybierz śledzenie URL";
        clearsWithDelete(Link, ClearLink);
        layout(column(Heading,
                      tabs(Pages,
                           tab(Basic, form(Name, Personal, row(Link, ClearLink)), Message,
                               row(Pattern, ClearPattern, Insert, Plain, InsertLink, stretch()), row(Typed, Left, stretch(), Sent, Times)),
                           tab(People, Recipients)),
                      Buttons));
    }
private:
    byte Init() override
    {
        if (mode != MailingMode::change && !Recipients.load()) return notifyLevel;
        if (mode == MailingMode::add) return goOn;
        if (SMSW.read(id)) return refuse("Wysyłka została usunięta przez innego użytkownika!");
        mailing = SMSW;
        message = mailing.TRESC_WIADOMOSCI;
        address = one<std::string>("select ADRES_WWW from SMS_TRACKING_URL where ID_TRACKING_URL={}", mailing.ID_TRACKING_URL);
        return goOn;
    }

    void Reset() override
    {
        const text now = Message.touched() ? text(Message.shown) : text(message);
        typed = charactersOf(now);
        left = limitFor(now) - typed;
        Left.style.colour = left < 0 ? rgb(255, 0, 0) : noColour;
        Insert.disabled = !mailing.SPERSONALIZOWANA;
    }

    byte TakeEvent() override
    {
        if (const screen::Input& input = Window::message().input; input.focus == Message.number && input.caret >= 0) caret = input.caret;
        return WINDOWMANAGER::TakeEvent();
    }

    void replaceMessage(text replacement, int32 place = -1)
    {
        select(Message);
        message = replacement;
        caret = Message.caret = place;
    }

    int32 caretOrEnd() const { return caret >= 0 ? caret : int32(lengthOf(message)); }

    void pickPattern()
    {
        if (!picked(SMS_SZABLON_BRW, context)) return;
        mailing.ID_SZABLONU = SMSSZ.ID_SZABLONU;
        replaceMessage(SMSSZ.TRESC);
    }

    void clearPattern()
    {
        mailing.ID_SZABLONU = 0;
        replaceMessage("");
    }

    void pickLink()
    {
        if (!picked(SMS_URL_BRW)) return;
        mailing.ID_TRACKING_URL = SMST.ID_TRACKING_URL;
        address = SMST.ADRES_WWW;
    }

    void clearLink()
    {
        mailing.ID_TRACKING_URL = 0;
        address.clear();
    }

    void insertPlaceholder()
    {
        std::string longer = message;
        int32 place = caretOrEnd();
        SMS_POPUPSRC(context, place, longer);
        replaceMessage(longer, place);
    }

    void insertLink()
    {
        if (!mailing.ID_TRACKING_URL) {
            MSG_OSTRZEZENIE("Proszę najpierw wybrać Śledzenie URL!");
            return pickLink();
        }
        std::string longer = message;
        const int32 place = insertAtCaret(longer, caretOrEnd(), sms::linkMarker);
        replaceMessage(longer, place);
    }

    void dropPolishLetters()
    {
        if (const auto plain = tryOne<std::string>("select dbo.HX_Func_BezPolskichZnakow({})", message)) message = *plain;
    }

    byte save()
    {
        Reset();
        if (mode == MailingMode::add && !Recipients.anyMarked())
            return refuse("Musisz zaznaczyć przynajmniej jedną osobę kontaktową!", Recipients.People);
        if (Name.empty()) return refuse("Nazwa wiadomości nie może być pusta!", Name);
        if (Message.empty()) return refuse("Tekst wiadomości nie może być pusty!", Message);
        if (mailing.ID_TRACKING_URL && message.find(sms::linkMarker) == message.npos)
            return refuse("Tekst wiadomości musi zawierać znacznik {URL} !", Message);
        if (left < 0) return refuse("Wpisano za dużo znaków!", Message);
        ref stored;
        if (!inTransaction([&] { return (stored = store()) && Recipients.storeFor(stored); })) return refuse(FILEERRORMSG());
        id = stored;
        return goOn;
    }

    // 0 = failed.
    ref store() const
    {
        if (mode == MailingMode::add)
            return one<ref>(call(HX_SMS_DodajWysylke{.company = GLO::ID_FIRMY,
                                                     .context = context,
                                                     .user = GLO::ID_UZYTKOWNIKA,
                                                     .name = mailing.NAZWA,
                                                     .message = text(message),
                                                     .pattern = mailing.ID_SZABLONU,
                                                     .personal = mailing.SPERSONALIZOWANA,
                                                     .link = mailing.ID_TRACKING_URL}));
        const int32 failed = EXECSQL("call HX_SMS_PoprawWysylke({}, {}, {}, {}, {}, {}, {})", id, GLO::ID_UZYTKOWNIKA, mailing.NAZWA,
                                     message, mailing.ID_SZABLONU, mailing.SPERSONALIZOWANA, mailing.ID_TRACKING_URL);
        return failed ? ref() : id;
    }

    const std::string context;
    ref& id;
    const MailingMode mode;
    SmsWysylka mailing;
    Text<1599> message;
    std::string address;
    int32 typed = 0, left = 0, caret = -1;

    Label Heading{*this, "", {.bold = true}};
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane wysyłki"}, People{*this, "&2) Lista odbiorców SMS", {.disabled = mode == MailingMode::change}};
    Entry Name{*this, "&Nazwa", mailing.NAZWA, {.picture = "@s49", .width = 49}};
    Check Personal{*this,
                   "Wiadomość &spersonalizowana",
                   mailing.SPERSONALIZOWANA,
                   {.tip = "Każdy odbiorca dostanie własny tekst: z nazwą swojej firmy, imieniem lub nazwiskiem."}};
    PickEntry Link{*this, "Śledzenie URL", address, &SmsWysylkaUpd::pickLink, {.readOnly = true, .width = 42}};
    Button ClearLink{*this, "", &SmsWysylkaUpd::clearLink, {.icon = "czysc", .skipped = true, .tip = "Bez śledzenia URL"}};
    Memo Message{*this, "&Tekst wiadomości", message, {.changed = &SmsWysylkaUpd::Reset, .lines = 7, .tip = "Wprowadź treść wiadomości."}};
    Button Pattern{*this, "Sza&blon", &SmsWysylkaUpd::pickPattern, {.icon = "szukaj", .skipped = true, .tip = "Wybierz szablon SMS."}};
    Button ClearPattern{*this, "", &SmsWysylkaUpd::clearPattern, {.icon = "czysc", .skipped = true, .tip = "Wyczyść tekst i szablon"}};
    Button Insert{*this, "&Wstaw", &SmsWysylkaUpd::insertPlaceholder, {.skipped = true}};
    Button Plain{*this,
                 "Bez &polskich",
                 &SmsWysylkaUpd::dropPolishLetters,
                 {.skipped = true, .tip = "Zamienia ąśćż na ascz, bo już jedna polska litera skraca dozwolony tekst."}};
    Button InsertLink{
        *this, "Wstaw &URL", &SmsWysylkaUpd::insertLink, {.skipped = true, .tip = "Wstaw do treści wiadomości znacznik {URL}."}};
    Label Typed{*this, "Ilość wpisanych znaków:", typed, {.picture = "@n5"}},
        Left{*this, "Pozostało do wpisania:", left, {.picture = "@n-5"}};
    Label Sent{*this, "Wysyłkę uruchomiono", mailing.ILOSC_WYSLAN, {.picture = "@n4"}}, Times{*this, "razy"};
    RecipientChoice Recipients;
    FormButtons Buttons{*this, &SmsWysylkaUpd::save};
};

}

void SMS_WYSYLKA_UPD(text context, ref& mailing, int32 marks, byte mode, int32 contactMarks)
{
    GLOBALREQUEST = 0;
    SmsWysylkaUpd{context, mailing, marks, MailingMode(mode), contactMarks}.Run();
}
