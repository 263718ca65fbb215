// The mailings made from one list, with their recipients and the log of their sending.
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/sms_log.hpp"
#include "platform/tables/sms_wysylka.hpp"
#include "platform/tables/sms_wysylka_kontaktu_v.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include "zelkorin/sms/modes.hpp"
#include "zelkorin/sms/sending.hpp"
#include <utility>

namespace {

struct Moment {
    void take(double databaseTime)
    {
        const auto parts = split(momentOf(databaseTime), ' ');
        day = parts.front();
        time = parts.back();
    }
    std::string day, time;
};

// The recipients and the log of the mailing in SMSW.
class MailingDetails : public Component {
public:
    explicit MailingDetails(WINDOWMANAGER& window) : Component(window), w(window)
    {
        People.emptyText = "Brak odbiorców";
        Log.emptyText = "Wysyłki jeszcze nie uruchomiono";
        People.Popup.add(Add, "Dodaj odbiorcę <Ctrl+Ins>");
        People.Popup.add(Remove, "Usuń odbiorcę <Ctrl+Del>");
    }
    Node place() override { return tabs(Pages, tab(PeoplePage, People, row(Add, Remove, stretch())), tab(LogPage, Log)); }
    void showLog()
    {
        Log.reload();
        Pages.bringForward(LogPage);
    }
private:
    void fillLog(Row&)
    {
        logged.take(SMSL.DATA_CZAS);
        sender = one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", SMSL.ID_UZYTKOWNIKA);
    }

    void add()
    {
        const ref mailing = SMSW.ID_SMS_WYSYLKI;
        if (!mailing) return MSG_OSTRZEZENIE("Przed dodaniem odbiorcy należy dodać wysyłkę!");
        if (!picked(KONTRAHENTKONTAKT_BRW)) return;
        const bool single = GLO::KONTRAHENT_RESPONSE.blank();
        if (single && one<bool>("select 1 from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI={} and ID_KONTAKTU={}", mailing, KNTK.ID_KONTAKTU))
            return MSG_OSTRZEZENIE("Odbiorca został już dodany do wysyłki!");
        const std::string chosen =
            single ? sqlText("k.ID_KONTAKTU={}", KNTK.ID_KONTAKTU) : "k.DOMYSLNY=1 and k.ID_KONTRAHENTA " + GLO::KONTRAHENT_RESPONSE;
        runOrWarn(
            "insert into SMS_WYSYLKA_KONTAKTU (ID_SMS_WYSYLKI, ID_KONTAKTU) select w.ID_SMS_WYSYLKI, k.ID_KONTAKTU from SMS_WYSYLKA w, KONTAKT k"
            " where w.ID_SMS_WYSYLKI={} and k.ID_KONTAKTU not in (select ID_KONTAKTU from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI={}) and "
                + chosen,
            mailing, mailing);
        People.reload();
    }

    void remove()
    {
        if (const ref recipient = People.id();
            recipient && confirmedFor("Czy chcesz usunąć przypisanego odbiorcę?", subjectOf(People.buffer.record())))
            runOrWarn("delete from SMS_WYSYLKA_KONTAKTU where ID_SMS_WYSYLKI_KONTAKTU={}", recipient);
        People.reload();
    }

    WINDOWMANAGER& w;
    Moment logged;
    std::string sender;
    Sheet Pages{w, {.changed = [this] { Log.reload(); }}};
    Tab PeoplePage{w, "&1) Odbiorcy SMS-ów"}, LogPage{w, "&2) Dziennik wykonania wysyłki"};
    Browse People{w,
                  SMSWKV,
                  {{"Telefon kom.", SMSWKV.TEL_KOM, "", 12},
                   {"Nazwisko", SMSWKV.NAZWISKO, "", 13},
                   {"Imię", SMSWKV.IMIE, "", 10},
                   {"Firma", SMSWKV.KONTRAHENT, "", 20},
                   {"Stanowisko", SMSWKV.STANOWISKO, "", 14},
                   {"E-mail", SMSWKV.E_MAIL, "", 20}},
                  {.range = {{SMSWKV.ID_SMS_WYSYLKI, SMSW.ID_SMS_WYSYLKI}}}};
    Browse Log{w,
               SMSL,
               {{"Nadawca", SMSL.NADAWCA_WIADOMOSCI, "", 8},
                {"Odbiorca", SMSL.ODBIORCA_WIADOMOSCI, "", 10},
                {"Data", logged.day, "", 10},
                {"Czas", logged.time, "", 5},
                {"Wysyłający", sender, "", 12},
                {"Status SMS", SMSL.OPIS_STATUSU, "", 28},
                {"Status doręczenia", SMSL.OPIS_DORECZENIA, "", 16}},
               {.range = {{SMSL.ID_SMS_WYSYLKI, SMSW.ID_SMS_WYSYLKI}}, .row = {this, &MailingDetails::fillLog}}};
    Button Add{w, "Dodaj", {this, &MailingDetails::add}, {.icon = "dodaj2", .key = Key::Ctrl + Key::Insert, .tip = "Dodaj odbiorcę"}};
    Button Remove{w, "Usuń", {this, &MailingDetails::remove}, {.icon = "usun2", .key = Key::Ctrl + Key::Delete, .tip = "Usuń odbiorcę"}};
};

class SmsWysylkaBrw final : public WINDOWMANAGER {
public:
    SmsWysylkaBrw(text context, int32 marks, int32 contactMarks)
        : WINDOWMANAGER("SMS_Wysylka_Brw", "Wysyłanie SMS"), fkontekst(context), marks(marks), contactMarks(contactMarks)
    {
        help("sms.htm");
        FirstField = &Mailings;
        Sort.kept = false;
        Mailings.emptyText = "Brak wysyłek";
        Mailings.Popup.add("Powiel", &SmsWysylkaBrw::duplicate, "powiel");
        Mailings.Popup.separator();
        Mailings.Popup.add(Provider.Send);
        Mailings.Popup.add(Provider.Check, "Sprawdź");
        Mailings.Popup.add(Provider.Payments);
        Buttons.needRows({&Provider.Send, &Provider.Check, &Provider.Link});
        onKey(Key::F5, [this] { Mailings.reload(); });
        layout(column(row(Sort, Search, ClearSearch, Sent, Status, stretch()), beside(VSPLIT, column(Mailings, Message), Details),
                      row(Provider, stretch()), Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        std::vector<Choice> groups{{"Wszystkie", ""}};
        for (const auto& [name, place] : rows<std::string, int32>(
                 "select distinct OPIS_FILTR, KOLEJNOSC_FILTR from SMS_STATUSY_WIADOMOSCI where JEZYK='PL' order by KOLEJNOSC_FILTR"))
            groups.push_back({name, name});
        Status.setChoices(std::move(groups));
        if (contactMarks > 0) post([this] { Buttons.Insert.press(); });
    }

    void Reset() override { message = replaced(SMSW.TRESC_WIADOMOSCI, "\r", " "); }

    void fill(Row& row)
    {
        created.take(SMSW.DATA_CZAS);
        if (SMSW.SPERSONALIZOWANA) row[SMSW.SPERSONALIZOWANA].icon = "32redchk";
        if (SMSW.ID_TRACKING_URL) row[SMSW.ID_TRACKING_URL].icon = "32redchk";
    }

    void applyFilters()
    {
        const std::string column = status == "Dostarczony" || status == "Nie dostarczony" ? "STATUS_DORECZENIA" : "STATUS_WIADOMOSCI";
        const std::string logged = "exists (select 1 from SMS_LOG_V l where l.ID_SMS_WYSYLKI=A.ID_SMS_WYSYLKI and l." + column
                                   + sqlText(" in (select KOD_STATUSU from SMS_STATUSY_WIADOMOSCI where OPIS_FILTR={}))", status);
        Mailings.setFilter(status.empty() ? "" : logged, "FStatus");
        Mailings.setFilter(sentCondition, "FWyslane");
        select(Mailings);
    }

    void search()
    {
        std::string sought;
        if (SZUKAJGDZIEKOLWIEK(sought, "Wprowadź treść SMS-a") == 1) narrowTo(CLIP(sought));
    }

    void narrowTo(text sought)
    {
        const std::string pattern = "%" + likeEscaped(sought) + "%";
        Mailings.setFilter(sought.empty() ? "" : sqlText("(A.TRESC_WIADOMOSCI like {} or A.NAZWA like {})", pattern, pattern), "search");
        Search.on = !sought.empty();
    }

    void edit()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        ref mailing = SMSW.ID_SMS_WYSYLKI;
        if (request == deleteRecord) {
            if (confirmedFor("Czy usunąć bieżącą wysyłkę SMS?", subjectOf(SMSW)))
                runOrWarn("call HX_SMS_UsunWysylke({}, {})", mailing, GLO::ID_UZYTKOWNIKA);
            return;
        }
        const MailingMode mode = request == insertRecord ? MailingMode::add : MailingMode::change;
        SMS_WYSYLKA_UPD(fkontekst, mailing, marks, byte(mode), std::exchange(contactMarks, 0));
        SMSW.ID_SMS_WYSYLKI = mailing;
    }

    void duplicate()
    {
        if (!Mailings.id()) return;
        auto copy = tryOne<ref>("call HX_SMS_PowielWysylke({}, {})", Mailings.id(), GLO::ID_UZYTKOWNIKA);
        if (!copy) return MSG_OSTRZEZENIE(FILEERRORMSG());
        SMS_WYSYLKA_UPD(fkontekst, *copy, marks, byte(MailingMode::completeCopy));
        if (GLOBALRESPONSE != completed) runOrWarn("call HX_SMS_UsunWysylke({}, {})", *copy, GLO::ID_UZYTKOWNIKA);
        if (!Mailings.locate(*copy)) Mailings.reload();
    }

    Text<49> fkontekst;
    const int32 marks;
    int32 contactMarks;  // only for the mailing with which the window opens
    Moment created;
    std::string message, sentCondition, status;
    Browse Mailings{*this,
                    SMSW,
                    {{"Nazwa", SMSW.NAZWA, "", 22},
                     {"Data", SMSW.DATA},
                     {"Czas", created.time, "", 5},
                     {.header = "S", .field = SMSW.SPERSONALIZOWANA, .picture = Column::iconOnly, .tip = "Spersonalizowana"},
                     {.header = "URL", .field = SMSW.ID_TRACKING_URL, .picture = Column::iconOnly, .width = 4, .tip = "Ze śledzeniem URL"},
                     {"Wysłano", SMSW.ILOSC_WYSLAN, "@n4", 8}},
                    {.sorts = {{"nazwa", {SMSW.NAZWA}}, {"data i czas", {SMSW.DATA, SMSW.DATA_CZAS}}},
                     .range = {{SMSW.ID_FIRMY, GLO::ID_FIRMY}, {SMSW.KONTEKST, fkontekst}},
                     .filter = sqlText("A.PRGKOD={}", sms::thisProgram),
                     .row = &SmsWysylkaBrw::fill,
                     .form = {askedByWindow, &SmsWysylkaBrw::edit}}};
    ListButtons Buttons{*this, Mailings};
    SortBox Sort{*this, Mailings};
    Button Search{
        *this, "", &SmsWysylkaBrw::search, {.icon = "szukaj", .key = Key::F10, .skipped = true, .tip = "F10 Filtr gdziekolwiek."}};
    Button ClearSearch{*this,
                       "",
                       [this] { narrowTo(""); },
                       {.icon = "czysc", .key = Key::Ctrl + Key::F10, .skipped = true, .tip = "Ctrl+F10 Kasuj filtr gdziekolwiek."}};
    DropList Sent{*this,
                  "&Wysyłki",
                  sentCondition,
                  "Wszystkie|#|Wysłane|#A.ILOSC_WYSLAN>0|Do wysyłki|#A.ILOSC_WYSLAN=0",
                  {.accepted = &SmsWysylkaBrw::applyFilters, .skipped = true}};
    DropList Status{*this, "&Status", status, "", {.accepted = &SmsWysylkaBrw::applyFilters, .skipped = true}};
    Splitter VSPLIT{*this, 430};
    Memo Message{*this, "Treść", message, {.readOnly = true, .skipped = true, .width = 30}};
    MailingDetails Details{*this};
    SmsSending Provider{*this, Mailings, {&Details, &MailingDetails::showLog}};
};

}

void SMS_WYSYLKA_BRW(text context, int32 marks, int32 contactMarks) { SmsWysylkaBrw{context, marks, contactMarks}.Run(); }
