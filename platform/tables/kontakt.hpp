// A contact person.
#pragma once
#include "platform/tables/record.hpp"

struct Kontakt : Group {
    static constexpr auto table = "KONTAKT";
    COLUMN(ref,       ID_KONTAKTU, "key");
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(Text<50>,  NAZWISKO);
    COLUMN(Text<50>,  IMIE);
    COLUMN(Text<20>,  TYTUL);
    COLUMN(Text<50>,  STANOWISKO);
    COLUMN(Text<50>,  TEL);
    COLUMN(Text<50>,  TEL_KOM);
    COLUMN(Text<50>,  FAX);
    COLUMN(Text<255>, E_MAIL);
    COLUMN(Text<255>, E_MAIL_DW);
    COLUMN(Text<200>, UWAGI);
    COLUMN(byte,      DOMYSLNY);
    COLUMN(Text<30>,  GG_NR);
    COLUMN(Text<30>,  SKYPE_NR);
    COLUMN(byte,      SMS_ZGODA);
    static constexpr TableKey keys[] = {{"KONTAKT_IDKONTR_NAZWISKO", "ID_KONTRAHENTA, NAZWISKO"}, {"KONTAKT_EMAIL", "E_MAIL"}};
    // A contractor has one default contact at most, and nothing names a contact that is gone.
    static constexpr const char* triggers[] = {
        "KONTAKT_MADE_DEFAULT after update of DOMYSLNY on KONTAKT when new.DOMYSLNY = 1 begin"
        " update KONTAKT set DOMYSLNY = 0 where ID_KONTRAHENTA = new.ID_KONTRAHENTA and ID_KONTAKTU <> new.ID_KONTAKTU; end",
        "KONTAKT_ADDED after insert on KONTAKT when new.DOMYSLNY = 1 begin"
        " update KONTAKT set DOMYSLNY = 1 where ID_KONTAKTU = new.ID_KONTAKTU; end",
        "KONTAKT_DELETED after delete on KONTAKT begin"
        " delete from SMS_WYSYLKA_KONTAKTU where ID_KONTAKTU = old.ID_KONTAKTU;"
        " delete from NOSTREL_INTER_KONTAKT where ID_KONTAKTU = old.ID_KONTAKTU;"
        " update ZAMOWIENIE set ID_KONTAKTU = null where ID_KONTRAHENTA = old.ID_KONTRAHENTA and ID_KONTAKTU = old.ID_KONTAKTU; end",
    };
};
extern thread_local Buffer<Kontakt> KNTK;
