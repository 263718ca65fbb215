#include "zelkorin/contacts/contactlist.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/kontakt.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace {

std::vector<Column> usualColumns(text mobileHeader)
{
    return {{"Nazwisko", KNTK.NAZWISKO, "", 16}, {"Imię", KNTK.IMIE, "", 12},
            {"Telefon", KNTK.TEL, "", 14},       {"Uwagi", KNTK.UWAGI, "", 16},
            {"E-mail", KNTK.E_MAIL, "", 24},     {std::string(mobileHeader), KNTK.TEL_KOM, "", 13},
            {"FAX", KNTK.FAX, "", 10},           {"Stanowisko", KNTK.STANOWISKO, "", 16},
            {"Tytuł", KNTK.TYTUL, "", 6},        {"GG", KNTK.GG_NR, "", 8},
            {"Skype", KNTK.SKYPE_NR, "", 8}};
}

void fillIcons(const std::vector<Column>& columns, Row& row)
{
    for (std::size_t place = 0; const Column& column : columns) {
        std::string& icon = row.cells[place++].icon;
        if (column.field == Field(KNTK.DOMYSLNY) && KNTK.DOMYSLNY == 1) icon = "32redchk";
        if (column.field == Field(KNTK.SMS_ZGODA) && KNTK.SMS_ZGODA == 1) icon = "sms";
        if (column.field == Field(KNTK.GG_NR) && !KNTK.GG_NR.blank()) icon = "gg";
        if (column.field == Field(KNTK.SKYPE_NR) && !KNTK.SKYPE_NR.blank()) icon = "skype";
    }
}

bool hasTasks() { return one<bool>("select top 1 1 from NOSTREL_INTER_KONTAKT where ID_KONTAKTU={}", KNTK.ID_KONTAKTU); }

}

ContactList::ContactList(WINDOWMANAGER& window, ref& contractor, std::vector<Column> shown)
    : Browse(window, KNTK, std::move(shown),
             {.sorts = {{"nazwisko", {KNTK.NAZWISKO}, Locator::Step}}, .range = {{KNTK.ID_KONTRAHENTA, contractor}}})
{
    emptyText = "Brak osób kontaktowych";
    fill = [this](Row& row) { fillIcons(columns, row); };
}

ContactList::ContactList(WINDOWMANAGER& window, ref& contractor, Handler editor, text mobileHeader)
    : ContactList(window, contractor, usualColumns(mobileHeader))
{
    form = {askedByWindow, std::move(editor)};
    layoutKey = "Kontakt";
}

// The action for the highlighted contact, when it has that field.
Handler ContactList::with(Field needed, void (*action)())
{
    return [this, needed, action] {
        UpdateViewRecord();
        if (id() && !CLIP(needed.asText()).empty()) action();
    };
}

void ContactList::addLaunchers()
{
    Popup.add("Wyślij e-mail", with(KNTK.E_MAIL, [] { WYSLIJEMAIL(KNTK.E_MAIL, "KONTAKT", KNTK.ID_KONTAKTU); }), "sendmail");
    Popup.add("GG", with(KNTK.GG_NR, [] { GG_RUN(KNTK.GG_NR); }), "gg");
    Popup.add("Skype", with(KNTK.SKYPE_NR, [] { SKYPE_RUN(KNTK.SKYPE_NR, 0); }), "skype");
    const auto call = [this] {
        UpdateViewRecord();
        dialContact(phoneOf(KNTK));
    };
    Popup.add("Zadzwoń", call, "telefon2").disabled = ISDEFAULTPBX() != 1;
}

void ContactList::addColumnSetup()
{
    const auto configure = [this] { KONFIGURACJA_KOLUMN(*this); };
    Popup.separator();
    Popup.add("Konfiguracja kolumn", configure, "_konfkol");
}

bool keptForItsTasks()
{
    return hasTasks()
           && !confirmedAgainstDefault("Kontakt, który chcesz usunąć posiada przypisane zadania NOSTREL.|Czy usunąć kontakt?|"
                                       + subjectOf(KNTK));
}

void editContact()
{
    if (GLOBALREQUEST != deleteRecord || !hasTasks()) return KONTAKT_KONTRAHENTA_UPD();
    const bool deleted = !keptForItsTasks() && runOrWarn("delete from KONTAKT where ID_KONTAKTU={}", KNTK.ID_KONTAKTU);
    GLOBALRESPONSE = deleted ? completed : cancelled;
}

std::string phoneOf(const Kontakt& contact) { return CLIP(contact.TEL.blank() ? contact.TEL_KOM : contact.TEL); }

void dial(ref contractor, ref contact, text number)
{
    PBXFROMKONT(
        contractor, contact, number,
        one<std::string>("select TELEFON from PRACOWNIK where ID_UZYTKOWNIKA={} and ID_FIRMY={}", GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY));
}

void dialContact(text number)
{
    if (!KNTK.ID_KONTAKTU || CLIP(number).empty())
        return MSG_OSTRZEZENIE("Wskazana osoba kontaktowa nie ma uzupełnionych numerów telefonów.");
    dial(KNTK.ID_KONTRAHENTA, KNTK.ID_KONTAKTU, number);
}
