#include "dokument/commercial_form/typed.hpp"
#include "platform/services/session.hpp"
#include "platform/values/xml.hpp"

namespace commercial_form {
namespace {

// Not what the positions follow: that reaches the row together with them.
struct Values : Group {
    COLUMN(Text<30>,   NUMER);
    COLUMN(Text<30>,   NUMER_PARAGONU);
    COLUMN(Text<20>,   WYROZNIK);
    COLUMN(date,       DATA_WYSTAWIENIA);
    COLUMN(date,       DATA_SPRZEDAZY);
    COLUMN(date,       DATA_WPLYWU);
    COLUMN(date,       DATA_OTRZYMANIA);
    COLUMN(date,       TERMIN_PLAT);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_PLATNIKA);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_RACHUNKU);
    COLUMN(Text<50>,   FORMA_PLATNOSCI);
    COLUMN(Text<50>,   MIEJSCE);
    COLUMN(Text<50>,   ODEBRAL);
    COLUMN(Text<1000>, UWAGI);
    COLUMN(Text<50>,   MARZOWY_OPIS);
    COLUMN(byte,       MP);
    COLUMN(byte,       METODA_KASOWA);
    COLUMN(byte,       UPROSZCZONY);
    COLUMN(byte,       POTWIERDZONY_UE);
    COLUMN(byte,       GRUPUJ_POZYCJE);
    COLUMN(byte,       ZALICZKA_ODROCZONA);
    COLUMN(decimal,    payment);
    COLUMN(Texts10,    additionalFields);
};

Values typedIn(const Payment& payment, const Edit& edit)
{
    Values typed;
    Record(typed).copyFrom(DOKH.record());
    typed.payment = payment.typed();
    typed.additionalFields = edit.additionalFields;
    return typed;
}

}

std::string TypedValues::values() const
{
    Values typed = typedIn(payment, edit);
    return toXml(typed);
}

void TypedValues::restore()
{
    const auto found = one<std::string>("select WARTOSCI from DOKUMENT_WPISANY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
    if (found.empty()) return;
    Values typed = typedIn(payment, edit);  // the retail desk has kept the number alone
    fromXml(found, typed);
    DOKH.record().copyFrom(typed);
    payment.resumeWith(typed.payment);
    edit.additionalFields = typed.additionalFields;
}

// An answer of the person must not wait for another program, and this may reach the file only when the edit has ended.
void TypedValues::prepare()
{
    if (!edit.stored()) return;
    std::string now = values();
    if (now == kept) return;
    kept = std::move(now);
    storeWindowState(
        {sqlText("insert or replace into DOKUMENT_WPISANY (ID_DOKUMENTU_HANDLOWEGO, WARTOSCI) select ID_DOKUMENTU_HANDLOWEGO, {}"
                 " from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={} and FLAGA_STANU <> EditState::atRest and SEMAFOR={}",
                 kept, documentId(), GLO::ID_UZYTKOWNIKA)});
}

}
