// The form of a contact person.
#include "platform/common/devices/collector.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/stanowisko.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/formparts.hpp"

namespace {

class KontaktKontrahenta final : public WINDOWMANAGER {
public:
    KontaktKontrahenta()
        : WINDOWMANAGER("Kontakt_Kontrahenta_Upd", titleFor(GLOBALREQUEST, "Dodawanie kontaktu kontrahenta", "Edycja kontaktu kontrahenta",
                                                            "Podgląd kontaktu kontrahenta"))
    {
        edits(KNTK);
        help("kar_kon.htm");
        Buttons.Ok.hidden = viewing;
        if (viewing) Buttons.Cancel.caption = "&Zamknij";
        layout(
            column(Heading,
                   tabs(Pages,
                        tab(Basic, form(FirstName, Surname, Position, row(Phone, DialPhone), row(Mobile, DialMobile), Consent, Title, Fax,
                                        row(Email, Send), row(CopyEmail, SendCopy), row(Gg, OpenGg), row(Skype, OpenSkype), Default)),
                        tab(Remarked, Remarks)),
                   Buttons));
    }
private:
    void pickPosition()
    {
        Update();
        STA.NAZWA = KNTK.STANOWISKO;
        if (picked(STANOWISKO_BRW)) KNTK.STANOWISKO = STA.NAZWA;
        select(Phone);
    }

    // A doubtful address is only pointed out.
    void emailTyped()
    {
        if (const std::string address = CLIP(field()->variable.asText()); !acceptingAll && !address.empty()) emailPasses(address);
    }

    byte check()
    {
        if (Surname.empty() && FirstName.empty() && Phone.empty() && Mobile.empty() && Email.empty())
            return refuse("Jedno z pól: nazwisko, imię, telefon, e-mail musi być wypełnione.");
        if (!Mobile.empty() && KNTK.SMS_ZGODA && checkMobile()) return notifyLevel;
        return Surname.empty() ? goOn : checkDoubles();
    }

    byte checkMobile()
    {
        const std::string warning = one<std::string>("select dbo.NQ_ufn_SMS_SprawdzNrTel({})", KNTK.TEL_KOM);
        if (!warning.empty() && askOrStay(warning + "|Wysyłanie SMS-ów może być niemożliwe.|Czy zapisać mimo ostrzeżenia?", Mobile))
            return notifyLevel;
        if (const std::string plain = CLIP(one<std::string>("select dbo.WU_Func_NrTelKomSMSPL_OK({})", KNTK.TEL_KOM)); !plain.empty())
            KNTK.TEL_KOM = plain;
        return goOn;
    }

    byte checkDoubles()
    {
        const bool namesake = one<bool>("select top 1 1 from KONTAKT where ID_KONTRAHENTA={} and NAZWISKO={} and ID_KONTAKTU is not {}",
                                        KNTK.ID_KONTRAHENTA, KNTK.NAZWISKO, KNTK.ID_KONTAKTU);
        if (namesake && askOrStay("Osoba kontaktowa o podanym nazwisku już istnieje.|Czy kontynuować?", Surname)) return notifyLevel;
        if (Email.empty()) return goOn;
        const std::string holder =
            one<std::string>("select top 1 a.NAZWA from KONTAKT k cross join KONTRAHENT a where a.ID_KONTRAHENTA=k.ID_KONTRAHENTA"
                             " and a.ID_FIRMY={} and k.E_MAIL={} and k.ID_KONTAKTU is not {}",
                             GLO::ID_FIRMY, KNTK.E_MAIL, KNTK.ID_KONTAKTU);
        if (holder.empty()) return goOn;
        return askOrStay("Osoba kontaktowa o podanym e-mailu jest już przypisana do kontrahenta " + holder + "|Czy kontynuować?", Email);
    }

    static Setup beside(const char* icon, const char* tip, bool disabled)
    {
        return {.disabled = disabled, .icon = icon, .skipped = true, .tip = tip};
    }

    const bool viewing = Request == viewRecord, noExchange = ISDEFAULTPBX() != 1;
    Label Heading{*this, "Dane kontaktu", {.bold = true}};
    Sheet Pages{*this};
    Tab Basic{*this, "&1) Dane podstawowe"}, Remarked{*this, "&2) Uwagi"};
    Entry FirstName{*this, "&Imię", KNTK.IMIE, {.width = 36}}, Surname{*this, "&Nazwisko", KNTK.NAZWISKO, {.width = 36}};
    PickEntry Position{*this, "&Stanowisko", KNTK.STANOWISKO, &KontaktKontrahenta::pickPosition, {.width = 36}};
    Entry Phone{*this, "T&elefon", KNTK.TEL, {.width = 20}}, Mobile{*this, "Telefon kom.", KNTK.TEL_KOM, {.width = 20}};
    Button DialPhone{*this, "", [] { dialContact(KNTK.TEL); }, beside("telefon2", "Telefon", noExchange)};
    Button DialMobile{*this, "", [] { dialContact(KNTK.TEL_KOM); }, beside("telefon2", "Komórka", noExchange)};
    Check Consent{*this, "Zgoda na wysyłanie SMS-ów", KNTK.SMS_ZGODA, {.tip = "Zgoda na użycie nr komórkowego do wysyłki SMS"}};
    Entry Title{*this, "&Tytuł", KNTK.TYTUL, {.width = 20}}, Fax{*this, "Fax", KNTK.FAX, {.width = 20}};
    Entry Email{*this, "E-&mail", KNTK.E_MAIL, {.accepted = &KontaktKontrahenta::emailTyped, .width = 36}};
    Entry CopyEmail{*this, "E-mail DW", KNTK.E_MAIL_DW, {.accepted = &KontaktKontrahenta::emailTyped, .width = 36}};
    Button Send{*this, "", [] { WYSLIJEMAIL(KNTK.E_MAIL, "KONTAKT", KNTK.ID_KONTAKTU); }, beside("sendmail", "Wyślij e-mail", false)};
    Button SendCopy{*this, "", [] { WYSLIJEMAIL(KNTK.E_MAIL_DW, "KONTAKT", KNTK.ID_KONTAKTU); },
                    beside("sendmail", "Wyślij e-mail DW", viewing)};
    Entry Gg{*this, "GaduGadu", KNTK.GG_NR, {.width = 20}}, Skype{*this, "Skype", KNTK.SKYPE_NR, {.width = 20}};
    Button OpenGg{*this, "", [] { GG_RUN(KNTK.GG_NR); }, beside("gg", "Rozmowa w GG", viewing)};
    Button OpenSkype{*this, "", [] { SKYPE_RUN(KNTK.SKYPE_NR, 0); }, beside("skype", "Rozmowa w Skype", viewing)};
    Check Default{*this, "Kontakt domyślny", KNTK.DOMYSLNY};
    Memo Remarks{*this, "Uwagi", KNTK.UWAGI, {.lines = 8}};
    FieldHistory Recalled{*this};
    FormButtons Buttons{*this, &KontaktKontrahenta::check};
};

}

void KONTAKT_KONTRAHENTA_UPD() { KontaktKontrahenta{}.Run(); }
