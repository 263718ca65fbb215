// Passwords of protected functions: asking for one, and setting them.
#include "platform/common/dialogs/editors.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <utility>

namespace {

struct Function {
    std::string code, caption;
};
const std::vector<Function> protectedFunctions = {{"LIMIT_KUPIECKI", "Przekroczenie limitu kupieckiego"},
                                                  {"BLOKADA_CENY", "Sprzedaż poniżej ceny zakupu"},
                                                  {"KDGBR_LKKEKY", "Operacje zastrzeżone w sprzedaży"}};

std::string hashOf(text function) { return one<std::string>("select HASLO from HASLO_FUNKCJI where KOD={}", function); }

class AskPassword final : public WINDOWMANAGER {
public:
    AskPassword(text function, text hash)
        : WINDOWMANAGER("HasloFunkcji", "Hasło funkcji"), hash(hash), What(*this, function, {.bold = true})
    {
        Buttons.Ok.icon = "wybierz";
        layout(column(What, form(Password), Buttons));
        Password.onKey(Key::Enter, [this] { Buttons.Ok.press(); });
    }
private:
    byte check()
    {
        if (passwordMatches(std::exchange(password, ""), hash)) return goOn;
        return refuse("Nieprawidłowe hasło!", Password);
    }

    std::string hash;
    Text<100> password;
    Label What;
    Entry Password{*this, "&Hasło", password, {.password = true, .width = 24}};
    FormButtons Buttons{*this, &AskPassword::check, "&OK"};
};

class SetPassword final : public WINDOWMANAGER {
public:
    explicit SetPassword(const Function& function) : WINDOWMANAGER("HasloFunkcji_Upd", function.caption), code(function.code)
    {
        layout(column(form(Password, Again), Buttons));
    }
private:
    byte store()
    {
        if (text(password) != text(again)) return refuse("Hasła nie są takie same!", Again);
        bool stored = runOrWarn("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ({}, {})", code, hashOfPassword(password));
        return stored ? goOn : notifyLevel;
    }

    std::string code;
    Text<100> password, again;
    Entry Password{*this, "&Nowe hasło", password, {.password = true, .required = true, .width = 24}};
    Entry Again{*this, "&Powtórz hasło", again, {.password = true, .width = 24}};
    FormButtons Buttons{*this, &SetPassword::store};
};

class Passwords final : public WINDOWMANAGER {
public:
    Passwords() : WINDOWMANAGER("HaslaFunkcji_Brw", "Hasła funkcji")
    {
        Functions.chosen = &Passwords::set;
        layout(column(Functions, row(Set, Remove, stretch(), Close)));
    }
private:
    void fill(Row&) { state = hashOf(current.code).empty() ? "brak" : "ustawione"; }

    void set()
    {
        SetPassword{current}.Run();
        Functions.reload();
    }

    void remove()
    {
        if (confirmed("Czy usunąć hasło funkcji?|" + current.caption)) runOrWarn("delete from HASLO_FUNKCJI where KOD={}", current.code);
        Functions.reload();
    }

    std::vector<Function> all = protectedFunctions;
    Function current;
    std::string state;
    MemoryList Functions{*this, all, current, {{"Funkcja", current.caption, "", 40}, {"Hasło", state, "", 12}}, &Passwords::fill};
    Button Set{*this, "Ustaw &hasło", &Passwords::set, {.icon = "popraw2", .key = Key::F2}};
    Button Remove{*this, "&Usuń hasło", &Passwords::remove, {.icon = "usun2", .key = Key::Delete}};
    Button Close{*this, command::close, &Passwords::closes};
};

}

bool HASLOFUNKCJI(text function)
{
    auto known = std::ranges::find(protectedFunctions, function, &Function::code);
    std::string caption(known == protectedFunctions.end() ? function : known->caption), hash = hashOf(function);
    GLOBALREQUEST = 0;
    if (!hash.empty()) return AskPassword{caption, hash}.Run() == completed;
    MSG_OSTRZEZENIE("Nie ustawiono hasła funkcji: " + caption + ".|Może to zrobić administrator.");
    return false;
}

void editFunctionPasswords()
{
    if (mayOrWarned("Uzytk")) Passwords{}.Run();
}
