#include "zelkorin/contractors/kontrahent_upd/checks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <fmt/format.h>

namespace contractor_form {
namespace {

// The name of another contractor of the company that has the same in that field.
std::optional<std::string> otherWith(Field field)
{
    const auto found = rows<std::string>("select top 1 NAZWA from KONTRAHENT where ID_FIRMY={} and "
                                             + std::string(KON.record().nameOf(field)) + "={} and ID_KONTRAHENTA<>{}",
                                         KON.ID_FIRMY, field.value(), KON.ID_KONTRAHENTA);
    return found.empty() ? std::nullopt : std::optional(std::get<0>(found[0]));
}

}

byte Checks::ofFields(bool nameIsNew) const
{
    if (KON.NAZWA.blank() && askOrStay("Nazwa kontrahenta powinna być wypełniona.|Czy mimo to chcesz kontynuować?", names.Name))
        return notifyLevel;
    if (nameIsNew && ofName()) return notifyLevel;
    if (!KON.KOD_KRESKOWY.blank() && otherWith(KON.KOD_KRESKOWY))
        return window.refuse("Istnieje już kontrahent o wprowadzonym kodzie kreskowym!", names.Name);
    if (ofEmail() || ofRoles() || ofNip() || ofPesel() || ofAccount()) return notifyLevel;
    if (!defaults.Priority.choice()) return window.refuse("Proszę poprawnie wypełnić pole priorytet!", defaults.Priority);
    if (credit.HasSalesman.variable.asNumber() != 0 && credit.Salesman.Value.empty())
        return window.refuse("Proszę wybrać handlowca!", credit.Salesman.Pick);
    return goOn;
}

byte Checks::ofName() const
{
    if (KON.NAZWA.blank() || !otherWith(KON.NAZWA)) return goOn;
    return window.refuse("Kontrahent " + CLIP(KON.NAZWA) + " już istnieje w kartotece! Proszę poprawić nazwę.", names.Name);
}

byte Checks::ofEmail() const
{
    if (KON.ADRES_EMAIL.blank()) return goOn;
    if (!emailPasses(KON.ADRES_EMAIL)) {
        window.select(communication.Email);
        return notifyLevel;
    }
    const auto other = otherWith(KON.ADRES_EMAIL);
    return other ? askOrStay("Istnieje już kontrahent " + *other + " o wprowadzonym adresie e-mail!|Czy kontynuować?", communication.Email)
                 : goOn;
}

byte Checks::ofRoles() const
{
    if (!KON.DOSTAWCA && !KON.ODBIORCA && !KON.OPERATOR_PLATNOSCI)
        return window.refuse("Proszę zaznaczyć pole Dostawca, Odbiorca lub Operator płatności!", names.Supplier);
    if (!KON.ID_KLASYFIKACJI)
        return window.refuse("Kontrahent musi zostać zakwalifikowany do jednej z klasyfikacji!", names.Classification.Pick);
    if (KON.ID_GRUPY) return goOn;
    if (KON.ODBIORCA) return window.refuse("Kontrahent będący odbiorcą musi należeć do jednej z grup!", names.Group.Pick);
    return KON.DOSTAWCA ? askOrStay("Czy kontynuować pomimo braku wybrania grupy cenowej?", names.Group.Pick) : goOn;
}

byte Checks::ofNip() const
{
    if (KON.NIP.blank()) return KON.PLATNIK_VAT == 1 ? askOrStay("Nie wprowadzono NIP-u kontrahenta.|Czy zapisać?", tax.Nip) : goOn;
    const bool polish = KON.SYM_KRAJU == "PL" || KON.SYM_KRAJU.blank();
    if (polish && !NIPOK(KON.NIP) && askOrStay("Numer NIP jest niepoprawny.|Czy zapisać dane kontrahenta?", tax.Nip)) return notifyLevel;
    if (EXECSQL("call HX_CzyNipJestUnikalny({}, {}, {}, 'kontrahent')", KON.ID_FIRMY, KON.NIP, KON.ID_KONTRAHENTA) == 0) return goOn;
    return confirmed(FILEERRORMSG() + "|Czy zapisać dane kontrahenta?") ? goOn : notifyLevel;
}

byte Checks::ofPesel() const
{
    if (KON.PLATNIK_VAT != 0) return goOn;
    if (KON.PESEL.blank())
        return askOrStay("Kontrahent podlega ewidencji PESEL. Proszę wprowadzić PESEL.|"
                         "Od 1.01.2012 dla tego typu kontrahentów obowiązkowym identyfikatorem podatkowym jest numer PESEL.|"
                         "Czy kontynuować mimo braku numeru PESEL?",
                         tax.Pesel);
    return otherWith(KON.PESEL) ? askOrStay("Istnieje już kontrahent o podanym numerze PESEL!|Czy kontynuować?", tax.Pesel) : goOn;
}

byte Checks::ofAccount() const
{
    constexpr byte editionWithSharedAccounts = 4;
    const int32 account = KON.KOD_KONTRAHENTA;
    if (account == 0) return window.refuse("Konto FK kontrahenta nie może być zerowe!", codes.Account);
    if (tryOne<int>("select count(*) from FIRMA where ID_FIRMY={} and {} between NR_FK_PULA_OD and NR_FK_PULA_DO", KON.ID_FIRMY, account)
        == 0)
        return window.refuse(
            fmt::format("Numer konta finansowo-księgowego {} spoza zakresu puli!|"
                        "Proszę ustawić w parametrach konfiguracyjnych firmy prawidłowy zakres puli lub zmienić numer konta FK.",
                        account),
            codes.Account);
    if (!otherWith(KON.KOD_KONTRAHENTA)) return goOn;
    if (GLO::WARIANTDEDYKOWANY == editionWithSharedAccounts)
        return askOrStay("Istnieje już kontrahent o podanym numerze konta FK.|Czy kontynuować?", codes.Account);
    return window.refuse("Istnieje już kontrahent o podanym numerze konta FK!|Proszę zmienić numer konta FK.", codes.Account);
}

byte Checks::ofShop() const
{
    if (KON.DOSTEPNY_W_B2B != 1) return goOn;
    if (KON.ADRES_EMAIL.blank()) return window.refuse(Communication::shopNeedsEmail, communication.Email);
    return KON.NIP.blank() ? window.refuse(Communication::shopNeedsNip, tax.Nip) : goOn;
}

}
