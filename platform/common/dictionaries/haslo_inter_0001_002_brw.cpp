#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace {
class ShopPassword final : public WINDOWMANAGER {
public:
    explicit ShopPassword(ref contractor)
        : WINDOWMANAGER("Haslo_Inter_0001_002_Brw", "Hasło do sklepu internetowego"), contractor(contractor)
    {
        layout(column(Contractor, Changed, form(Login, Password, Repeated), Buttons));
    }
private:
    byte Init() override
    {
        constexpr int32 firstDayOfTimes = 36163;
        if (!mayOrWarned("EKontr", GLO::ID_FIRMY)) return notifyLevel;
        name = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor);
        if (name.empty()) return refuse("Proszę wybrać kontrahenta!");
        for (auto [stored, when] :
             rows<std::string, double>("select LOGIN, DATA_CZAS from HASLO_SKLEPU where ID_KONTRAHENTA={}", contractor)) {
            login = stored;
            changed = firstDayOfTimes + int32(when);
        }
        Changed.hidden = !changed;
        return WINDOWMANAGER::Init();
    }

    byte check()
    {
        constexpr std::size_t shortest = 8;
        if (lengthOf(password) < shortest) return refuse("Hasło musi mieć co najmniej 8 znaków!", Password);
        if (password != repeated) return refuse("Hasła nie są takie same!", Repeated);
        if (tryOne<int>("select count(*) from HASLO_SKLEPU where LOGIN={} and ID_KONTRAHENTA<>{}", login, contractor) != 0)
            return refuse("Tego loginu używa inny kontrahent!", Login);
        return goOn;
    }

    byte TakeCompleted() override
    {
        const bool stored = inTransaction([&] {
            return !EXECSQL("delete from HASLO_SKLEPU where ID_KONTRAHENTA={}", contractor)
                   && !EXECSQL("insert into HASLO_SKLEPU (ID_KONTRAHENTA, LOGIN, HASLO, DATA_CZAS) values ({},{},{},getdate())", contractor,
                               login, hashOfPassword(password));
        });
        return stored ? WINDOWMANAGER::TakeCompleted() : refuse(FILEERRORMSG());
    }

    const ref contractor;
    std::string name, password, repeated;
    Text<50> login;
    date changed;
    Label Contractor{*this, "", name, {.bold = true}};
    Label Changed{*this, "Ostatnia zmiana hasła:", changed};
    Entry Login{*this, "&Login", login, {.required = true, .width = 30}};
    Entry Password{*this, "Nowe &hasło", password, {.password = true, .width = 30}};
    Entry Repeated{*this, "&Powtórz hasło", repeated, {.password = true, .width = 30}};
    FormButtons Buttons{*this, &ShopPassword::check};
};
}

void HASLO_INTER_0001_002_BRW(ref contractor) { ShopPassword(contractor).Run(); }
