#include "zelkorin/sms/recipients.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <set>

namespace {

// The contractors behind the marked objects; empty = all.
std::string contractorsOf(int32 marks)
{
    constexpr int32 serviceOrders = 551;
    const std::string marked = "(" + markedSelect(marks) + ")";
    switch (marks) {
    case MarkKind::contractors: return marked;
    case MarkKind::orders: return "(select ID_KONTRAHENTA from ZAMOWIENIE where ID_ZAMOWIENIA in " + marked + ")";
    case MarkKind::settlements: return "(select ID_PLATNIKA from ROZRACHUNEK where TYP_PLATNIKA='k' and ID_ROZRACHUNKU in " + marked + ")";
    case serviceOrders: return "(select ID_KONTRAHENTA from SERWIS_ZLECENIE where ID_SERWIS_ZLECENIE in " + marked + ")";
    default: return "";
    }
}

}

RecipientChoice::RecipientChoice(Window& w, int32 marks, int32 contactMarks)
    : Component(w), marks(marks), contactMarks(contactMarks),
      Which(w, "&Osoby odbierające", option,
            contactMarks > 0 ? "zaznaczone kontakty" : "wszyscy z listy kontaktów|pierwszy z listy kontaktów|kontakty domyślne",
            {.accepted = [this] { load(); }, .disabled = contactMarks > 0}),
      Toggle(w, "Zaznacz/Odznacz", {this, &RecipientChoice::toggle}, {.icon = "boxon", .skipped = true}),
      Repeated(w, "Odznacz powtórzone", {this, &RecipientChoice::unmarkRepeated}, {.icon = "_odznacz", .key = Key::Ctrl + 'P'}),
      People(w, all, current,
             {{"", current.ZAZNACZONY, Column::iconOnly},
              {"Nr tel. kom.", current.TEL_KOM, "", 15},
              {"Nazwisko i imię adresata", current.ADRESAT, "", 28},
              {"Kontrahent", current.KONTRAHENT, "", 32}},
             [this](Row& row) { row[current.ZAZNACZONY].icon = current.ZAZNACZONY ? "boxon" : "boxoff"; })
{
    Toggle.keyHint = keyName(Key::Space);
    People.chosen = {this, &RecipientChoice::toggle};
    People.clicked = [this](const Column& column) {
        if (column.field == Field(current.ZAZNACZONY)) toggle();
    };
    People.onKey(Key::Space, [this] {
        toggle();
        People.move(1);
    });
}

Node RecipientChoice::place() { return column(form(Which), People, row(Toggle, Repeated, stretch())); }

std::string RecipientChoice::condition() const
{
    std::string sql = DODAJKOMPONENTFILTRA(sqlText("A.ID_FIRMY={} and k.SMS_ZGODA=1 and k.TEL_KOM<>''", GLO::ID_FIRMY), contractorAccess());
    if (contactMarks > 0) return sql + " and k.ID_KONTAKTU in (" + markedSelect(contactMarks) + ")";
    if (const std::string chosen = contractorsOf(marks); !chosen.empty()) sql += " and A.ID_KONTRAHENTA in " + chosen;
    return option == defaults ? sql + " and k.DOMYSLNY=1" : sql;
}

bool RecipientChoice::load()
{
    const auto found = tryRecords<Recipient>(
        "select k.ID_KONTAKTU, k.ID_KONTRAHENTA, k.TEL_KOM, rtrim(k.NAZWISKO)+' '+rtrim(k.IMIE) ADRESAT, A.NAZWA KONTRAHENT, 1 ZAZNACZONY"
        " from KONTRAHENT A join KONTAKT k on k.ID_KONTRAHENTA=A.ID_KONTRAHENTA where "
        + condition() + " order by k.NAZWISKO, k.IMIE, k.ID_KONTAKTU");
    all.clear();
    std::set<std::int64_t> served;
    for (const Recipient& one : found)
        if (served.insert(one.ID_KONTRAHENTA).second || option != firstOfContractor) all.push_back(one);
    People.reload();
    if (!all.empty()) return true;
    MSG_OSTRZEZENIE(found.failed ? FILEERRORMSG()
                                 : "Lista odbiorców z wprowadzonym nr. telefonu przeznaczonym do wysyłki SMS-ów jest pusta!");
    return false;
}

bool RecipientChoice::anyMarked() const { return std::ranges::any_of(all, &Recipient::ZAZNACZONY); }

bool RecipientChoice::storeFor(ref mailing) const
{
    return std::ranges::all_of(all, [mailing](const Recipient& one) {
        return !one.ZAZNACZONY
               || EXECSQL("insert into SMS_WYSYLKA_KONTAKTU (ID_SMS_WYSYLKI, ID_KONTAKTU) values ({}, {})", mailing, one.ID_KONTAKTU) == 0;
    });
}

void RecipientChoice::toggle()
{
    if (const int row = People.selectedRow(); row >= 0) all[std::size_t(row)].ZAZNACZONY ^= 1;
    People.reload();
}

void RecipientChoice::unmarkRepeated()
{
    constexpr std::size_t compared = 29;
    std::set<std::string> numbers;
    for (Recipient& one : all)
        if (one.ZAZNACZONY) one.ZAZNACZONY = numbers.insert(CLIP(cut(one.TEL_KOM, compared))).second;
    People.reload();
}
