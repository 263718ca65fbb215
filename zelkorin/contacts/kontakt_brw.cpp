// The contacts of one contractor. Changing one counts as changing the contractor: it takes its lock and goes into its log.
#include "platform/procedures/common/calls.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/kontakt.hpp"
#include "zelkorin/contacts/contactlist.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/formparts.hpp"
#include <fmt/format.h>

namespace {

class KontaktBrw final : public WINDOWMANAGER {
public:
    KontaktBrw(ref contractor, ContactRole role, bool readOnly, text name)
        : WINDOWMANAGER("Kontakt_Brw", "Lista kontaktów kontrahenta " + CLIP(name)), contractor(contractor), role(role)
    {
        GLO::KONTRAHENT_RESPONSE = "";
        help("kar_kon.htm");
        Contacts.sorts[0].locator = Locator::WhileTyping;
        Sort.kept = false;
        Sort.Order.hidden = Sort.Direction.hidden = true;
        Sort.Search.tip = "Szukaj wg nazwiska";
        Buttons.Insert.hidden = Buttons.Change.hidden = Buttons.Delete.hidden = readOnly || Request == viewRecord;
        Buttons.View.hidden = false;
        Contacts.addLaunchers();
        Contacts.addColumnSetup();
        layout(column(row(Sort, Refresh, stretch()), Contacts, Buttons));
    }
private:
    byte Init() override
    {
        if (!mayOrWarned("Kontr", "Brak uprawnień na dostęp do kontrahentów!")) return notifyLevel;
        if (role == ContactRole::own)
            role = ContactRole(one<byte>("select ODBIORCA*2+DOSTAWCA from KONTRAHENT where ID_KONTRAHENTA={}", contractor));
        const auto is = [this](ContactRole one) { return role == one || role == ContactRole::both; };
        if ((is(ContactRole::supplier) && !mayOrWarned("OKontrD", "Brak uprawnień na dostęp do kontrahentów (dostawców)!"))
            || (is(ContactRole::customer) && !mayOrWarned("OKontrO", "Brak uprawnień na dostęp do kontrahentów (odbiorców)!")))
            return notifyLevel;
        return WINDOWMANAGER::Init();
    }

    void edit()
    {
        const byte request = GLOBALREQUEST;
        if (request == viewRecord) return KONTAKT_KONTRAHENTA_UPD();
        if (!mayInCompany("EKontr", "Brak uprawnień na edytowanie danych kontrahentów!") || (request == deleteRecord && keptForItsTasks()))
            return;
        if (isOpenInAnotherWindow("KONTRAHENT", contractor) || !lockContractor(contractor)) return;
        KONTAKT_KONTRAHENTA_UPD();
        unlockContractor(contractor);
        if (GLOBALRESPONSE == completed) log(request);
    }

    void log(byte request) const
    {
        const text action = request == insertRecord ? "Dodawanie" : request == changeRecord ? "Edycja" : "Usunięcie";
        runOrWarn(call(HX_ZapiszDoLogu{
            .company = GLO::ID_FIRMY,
            .user = GLO::ID_UZYTKOWNIKA,
            .row = contractor,
            .table = "KONTRAHENT",
            .request = 2,
            .label = one<std::string>("select rtrim(NAZWA)+'-'+rtrim(NIP) from KONTRAHENT where ID_KONTRAHENTA={}", contractor),
            .description = fmt::format("{} kontaktu {} {} {}", action, CLIP(KNTK.NAZWISKO), CLIP(KNTK.IMIE), CLIP(KNTK.E_MAIL))}));
    }

    ref contractor;
    ContactRole role;
    ContactList Contacts{*this, contractor, Handler(&KontaktBrw::edit)};
    SortBox Sort{*this, Contacts};
    Button Refresh{
        *this, "", [this] { Contacts.reload(); }, {.icon = "refresh2", .key = Key::F5, .skipped = true, .tip = "Odswieżenie kartoteki."}};
    ListButtons Buttons{*this, Contacts};
};

}

void KONTAKT_BRW(ref contractor, ContactRole role, ContactAccess access, text title)
{
    KontaktBrw{contractor, role, access == ContactAccess::readOnly, title}.Run();
}
