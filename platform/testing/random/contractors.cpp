// Contractors that nobody trades with, and all that hangs on them; and new names of one that has documents.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/testing/random/work.hpp"

namespace random_work {
namespace {

class ContractorWork final : public Work {
public:
    using Work::Work;
    bool step() override
    {
        return attempt([&] {
            db.atomic([&] {
                const ref contractor = any("select ID_KONTRAHENTA from KONTRAHENT where WYROZNIK = 'losowy'");
                if (!contractor || roll(15) == 0) updateRow(db, "KONTRAHENT", clerk.contractor("Losowy"), {{"WYROZNIK", "losowy"}});
                else change(contractor);
            });
        });
    }
private:
    void change(ref contractor)
    {
        const ref contact = any("select ID_KONTAKTU from KONTAKT where ID_KONTRAHENTA = {}", contractor);
        const ref entry = any("select ID_PROGRAMU from PROGRAM_LOJAL where ID_KONTRAHENTA = {}", contractor);
        switch (roll(10)) {
        case 0: db.call("HXW_KartotekaZapisSkasuj", "kontrahent", contractor, user); break;
        case 1: db.execute("delete from KONTAKT where ID_KONTAKTU = {}", contact); break;
        case 2: db.execute("delete from MIEJSCE_DOSTAWY where ID_KONTRAHENTA = {}", contractor); break;
        case 3:
            updateRow(db, "KONTRAHENT", contractor,
                      {{"ID_MIEJSCA_DOSTAWY_DOM", insertRow(db, "MIEJSCE_DOSTAWY", {{"ID_KONTRAHENTA", contractor}})}});
            break;
        case 4: db.execute("delete from PROGRAM_LOJAL where ID_PROGRAMU = {}", entry); break;
        case 5: entry&& roll(2) ? copyEntry(entry) : addEntry(contractor); break;
        case 6: mailTo(contact); break;
        case 7: updateRow(db, "KONTRAHENT", sample::customer, {{"NAZWA", "Budomex " + std::to_string(roll(100))}}); break;
        default: insertRow(db, "KONTAKT", {{"ID_KONTRAHENTA", contractor}, {"DOMYSLNY", roll(2)}});
        }
    }
    void copyEntry(ref entry) { db.call("HX_PowielZapisProgLojal", sample::company, TODAY(), entry, user); }
    void addEntry(ref contractor)
    {
        insertRow(db, "PROGRAM_LOJAL",
                  {{"ID_FIRMY", sample::company},
                   {"ID_KONTRAHENTA", contractor},
                   {"RODZAJ", "R"},
                   {"ILOSC_PKT", int(roll(100)) - 30},
                   {"WARTOSC", decimal(roll(9999)) / 100}});
    }
    void mailTo(ref contact)
    {
        if (!contact) return void(db.call("HX_SMS_UsunWysylke", any("select ID_SMS_WYSYLKI from SMS_WYSYLKA"), user));
        const auto mailing = db.value<ref>(call(HX_SMS_DodajWysylke{.company = sample::company, .user = user, .name = "Losowa"}));
        insertRow(db, "SMS_WYSYLKA_KONTAKTU", {{"ID_SMS_WYSYLKI", mailing}, {"ID_KONTAKTU", contact}});
    }
};
const Subject registered{"contractors", make<ContractorWork>};

}
}
