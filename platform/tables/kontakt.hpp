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
    static constexpr TableKey keys[] = {{"KONTAKT_IDKONTR_NAZWISKO", "ID_KONTRAHENTA, NAZWISKO"}};
};
extern thread_local Buffer<Kontakt> KNTK;
