// Storing mailings. Their recipients are stored by the caller.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sms/sms.hpp"

namespace {

struct OneMailing : Group {
    COLUMN(ref, mailing);
    COLUMN(ref, user);
};

struct Change : OneMailing {
    COLUMN(Text<100>,  name);
    COLUMN(Text<2000>, message);
    COLUMN(ref,        pattern);
    COLUMN(byte,       personal);
    COLUMN(ref,        link);
};

double now(Server& db) { return db.value<double>("select getdate()"); }

void requireMailing(Server& db, ref mailing)
{
    if (!anyRow(db, "from SMS_WYSYLKA where ID_SMS_WYSYLKI = {}", mailing))
        throw Refusal("Wysyłka została usunięta przez innego użytkownika!");
}

Rows add(Server& db, const HX_SMS_DodajWysylke& a)
{
    return Rows::of(insertRow(db, "SMS_WYSYLKA",
                              {
                                  {"ID_FIRMY", a.company},
                                  {"KONTEKST", a.context},
                                  {"PRGKOD", sms::thisProgram},
                                  {"DATA_CZAS", now(db)},
                                  {"ID_UZYTKOWNIKA", a.user},
                                  {"NAZWA", a.name},
                                  {"TRESC_WIADOMOSCI", a.message},
                                  {"ID_SZABLONU", a.pattern},
                                  {"SPERSONALIZOWANA", a.personal},
                                  {"ID_TRACKING_URL", a.link},
                              }));
}

Rows change(Server& db, const Change& a)
{
    requireMailing(db, a.mailing);
    updateRow(db, "SMS_WYSYLKA", a.mailing,
              {
                  {"NAZWA", a.name},
                  {"TRESC_WIADOMOSCI", a.message},
                  {"ID_SZABLONU", a.pattern},
                  {"SPERSONALIZOWANA", a.personal},
                  {"ID_TRACKING_URL", a.link},
              });
    return {};
}

// The log stays: it shows who was written to.
Rows removeMailing(Server& db, const OneMailing& a)
{
    db.execute("delete from SMS_WYSYLKA where ID_SMS_WYSYLKI = {}", a.mailing);
    return {};
}

Rows duplicate(Server& db, const OneMailing& a)
{
    requireMailing(db, a.mailing);
    return Rows::of(copyRow(db, "SMS_WYSYLKA", a.mailing, {{"ILOSC_WYSLAN", 0}, {"DATA_CZAS", now(db)}, {"ID_UZYTKOWNIKA", a.user}}));
}

const Procedure registered[] = {
    {add},
    {"HX_SMS_PoprawWysylke", change},
    {"HX_SMS_UsunWysylke", removeMailing},
    {"HX_SMS_PowielWysylke", duplicate},
};

}
