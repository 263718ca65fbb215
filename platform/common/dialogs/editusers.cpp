// Users and their rights. A user is blocked, never deleted: documents name their author.
#include "platform/common/dialogs/editors.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/uzytkownik.hpp"
#include <map>

namespace {

std::vector<Choice> choicesAfter(text none, text sql)
{
    std::vector<Choice> choices = choicesOf(sql);
    choices.insert(choices.begin(), {std::string(none), ref()});
    return choices;
}

class UserForm final : public WINDOWMANAGER {
public:
    UserForm() : WINDOWMANAGER("Uzytkownik_Upd", "Użytkownik")
    {
        edits(UZY);
        Employee.setChoices(choicesAfter("(brak)", "select NAZWISKO + ' ' + IMIE_1, ID_PRACOWNIKA from PRACOWNIK order by 1"));
        Workplace.setChoices(choicesAfter("wszystkich", "select NAZWA, ID_MAGAZYNU from MAGAZYN order by ID_FIRMY, NAZWA"));
        Workplace.hidden = Request != insertRecord;
        const text passwords = Request == insertRecord ? "Hasło (puste: konto bez hasła)" : "Hasło (puste: bez zmiany)";
        layout(column(form(Name, Login, Employee, Workplace), group(passwords, form(Password, Again)), Blocked, Buttons));
    }
private:
    void Reset() override { Blocked.disabled = UZY.ID_UZYTKOWNIKA == builtInAdministrator || UZY.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA; }

    byte check()
    {
        if (one<bool>("select 1 from UZYTKOWNIK where LOGIN={} and ID_UZYTKOWNIKA<>{}", UZY.LOGIN, std::int64_t(UZY.ID_UZYTKOWNIKA)))
            return refuse("Ten login ma już inny użytkownik!", Login);
        if (text(password) != text(again)) return refuse("Hasła nie są takie same!", Again);
        if (!password.empty()) UZY.HASLO = hashOfPassword(password);
        return goOn;
    }

    // Without this one right nobody can log in.
    byte TakeCompleted() override
    {
        if (Request == insertRecord)
            runOrWarn("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA, ID_TYPU) values ({}, 'SYS', {}, 0)", UZY.ID_UZYTKOWNIKA,
                      std::int64_t(workplace));
        return WINDOWMANAGER::TakeCompleted();
    }

    Text<100> password, again;
    ref workplace;
    Entry Name{*this, "&Nazwa", UZY.NAZWA, {.required = true, .width = 36}};
    Entry Login{*this, "&Login", UZY.LOGIN, {.required = true, .width = 24}};
    DropList Employee{*this, "P&racownik", UZY.ID_PRACOWNIKA};
    DropList Workplace{*this, "Praca w &magazynach", workplace};
    Entry Password{*this, "Nowe &hasło", password, {.password = true, .width = 24}};
    Entry Again{*this, "&Powtórz hasło", again, {.password = true, .width = 24}};
    Check Blocked{*this, "Konto za&blokowane", UZY.ZABLOKOWANY};
    FormButtons Buttons{*this, &UserForm::check};
};

// Changes count at once. Grants of groups, and those for one document type or list, are shown as remarks.
class UserRights final : public WINDOWMANAGER {
public:
    UserRights(ref user, text name) : WINDOWMANAGER("Uprawnienia_Brw", "Uprawnienia: " + std::string(name)), user(user)
    {
        std::string subjects;
        for (const Right& right : allRights())
            if (!subjects.ends_with(right.subject)) subjects.append(subjects.empty() ? "" : "|").append(right.subject);
        Subject.setChoices(subjects);
        Warehouse.setChoices(choicesAfter("wszystkie", "select NAZWA, ID_MAGAZYNU from MAGAZYN order by ID_FIRMY, NAZWA"));
        Rights.chosen = &UserRights::toggle;
        Rights.clicked = &UserRights::click;
        Rights.onKey(Key::DoubleClick, &UserRights::doubleClick);
        Rights.onKey(Key::Space, &UserRights::toggle);
        FirstField = &Rights;
        leastHeight = 28;
        narrow();
        layout(column(row(Subject, Warehouse, stretch()), Rights, row(Toggle, Own, GrantAll, RevokeAll, stretch(), Close)));
    }
private:
    void narrow()
    {
        lines.clear();
        for (const Right& right : allRights())
            if (right.subject == subject && (warehouse == 0 || right.perWarehouse)) lines.push_back(&right);
        Rights.reload();
    }

    std::string grantsOf(const Right& right) const
    {
        return sqlText(" from UPRAWNIENIE where KOD={} and ID_UZYTKOWNIKA={}", right.code, user);
    }

    std::string here() const { return sqlText("ID_MIEJSCA={} and ID_TYPU=0 and ID_LISTY is null", std::int64_t(warehouse)); }
    bool has(const Right& right) const { return one<bool>("select 1" + grantsOf(right) + " and " + here()); }
    bool hasOwnOnly(const Right& right) const { return one<bool>("select TYLKO_WLASNE" + grantsOf(right) + " and " + here()); }

    std::string remarkOn(const Right& right) const
    {
        if (one<bool>("select 1 from UPRAWNIENIE where KOD={}"
                      " and ID_GRUPY in (select ID_GRUPY from UZYTKOWNIKGRUPY where ID_UZYTKOWNIKA={})",
                      right.code, user))
            return "nadane grupie użytkownika";
        if (warehouse != 0) return one<bool>("select 1" + grantsOf(right) + " and ID_MIEJSCA=0") ? "nadane we wszystkich magazynach" : "";
        return one<bool>("select 1" + grantsOf(right) + " and not (" + here() + ")") ? "nadane w węższym zakresie" : "";
    }

    void fill(Row& row)
    {
        caption = current->caption;
        state = seen[current] = !has(*current) ? "" : hasOwnOnly(*current) ? "tylko własne" : "tak";
        remark = remarkOn(*current);
        row[state].icon = state.empty() ? "boxoff" : "boxon";
    }

    // What is set for all warehouses replaces the narrower grants.
    void set(const std::vector<const Right*>& rights, bool granted, bool ownOnly = false)
    {
        bool done = inTransaction([&] {
            for (const Right* right : rights) {
                database().execute("delete" + grantsOf(*right) + (warehouse != 0 ? sqlText(" and ID_MIEJSCA={}", warehouse) : ""));
                if (!granted) continue;
                database().execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA, ID_TYPU, TYLKO_WLASNE)"
                                   " values ({}, {}, {}, 0, {})",
                                   user, right->code, std::int64_t(warehouse), int(ownOnly));
            }
            return true;
        });
        if (!done) MSG_OSTRZEZENIE(FILEERRORMSG());
        forgetRights();
        Rights.reload();
    }

    void Reset() override
    {
        Toggle.disabled = GrantAll.disabled = RevokeAll.disabled = lines.empty();
        Own.disabled = !current || std::ranges::count(withOwnDocuments, current->code) == 0;
    }

    // The first click of two on the box has set it already.
    void click(const Column& column)
    {
        onBox = column.field == Field(state);
        if (onBox) toggle();
    }
    void doubleClick()
    {
        if (!onBox) toggle();
    }

    void toggle()
    {
        if (current) set({current}, seen[current].empty());
    }

    void toggleOwn() { set({current}, true, seen[current] != "tylko własne"); }
    void grantAll() { set(lines, true); }
    void revokeAll() { set(lines, false); }

    static constexpr text withOwnDocuments[] = {"ODokMag",   "EDokMag", "UDokMag", "ODokHandl", "EDokHandl",
                                                "UDokHandl", "OZam",    "EZam",    "UZam"};
    ref user, warehouse;
    std::vector<const Right*> lines;
    const Right* current = nullptr;
    std::map<const Right*, std::string> seen;  // another administrator may have changed them since
    bool onBox = false;
    std::string subject{allRights()[0].subject}, caption, state, remark;
    DropList Subject{*this, "&Dział", subject, "", {.accepted = &UserRights::narrow, .key = Key::F6}};
    DropList Warehouse{*this, "&Magazyn", warehouse, "", {.accepted = &UserRights::narrow}};
    MemoryList Rights{
        *this, lines, current, {{"Nadane", state, "", 15}, {"Uprawnienie", caption, "", 48}, {"Uwagi", remark, "", 32}}, &UserRights::fill};
    Button Toggle{*this, "&Nadaj / odbierz", &UserRights::toggle, {.tip = "Także spacją"}};
    Button Own{*this, "&Tylko własne", &UserRights::toggleOwn, {.tip = "Uprawnienie obejmie tylko dokumenty wystawione przez użytkownika"}};
    Button GrantAll{*this, "Nadaj &wszystkie", &UserRights::grantAll, {.icon = "_zaznall"}};
    Button RevokeAll{*this, "&Odbierz wszystkie", &UserRights::revokeAll, {.icon = "_odznall"}};
    Button Close{*this, command::close, &UserRights::closes};
};

class Users final : public WINDOWMANAGER {
public:
    Users() : WINDOWMANAGER("Uzytkownicy_Brw", "Użytkownicy")
    {
        Buttons.Delete.hidden = true;
        layout(column(People, row(Rights, stretch()), Buttons));
    }
private:
    void fill(Row& row)
    {
        state = UZY.ZABLOKOWANY ? "zablokowane" : UZY.HASLO.blank() ? "bez hasła" : "aktywne";
        if (UZY.ZABLOKOWANY) row.colour = rgb(128, 128, 128);
    }

    // A new user may only log in, so his rights are next.
    void edit()
    {
        const byte request = GLOBALREQUEST;
        if (request == deleteRecord || UserForm{}.Run() != completed) return;
        if (request == insertRecord) editRights();
        if (UZY.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA) ::post(Event::Reload, GLO::WATEKAPP);  // its status line has the name
        GLOBALRESPONSE = completed;
    }

    void editRights()
    {
        if (UZY.ID_UZYTKOWNIKA == builtInAdministrator) return MSG_INFORMACJA("Administrator ma zawsze wszystkie uprawnienia.");
        UserRights{UZY.ID_UZYTKOWNIKA, UZY.NAZWA}.Run();
    }

    std::string state;
    Browse People{*this,
                  UZY,
                  {{"Nazwa", UZY.NAZWA, "", 36}, {"Login", UZY.LOGIN, "", 20}, {"Konto", state, "", 14}},
                  {.sorts = {{"nazwa", {UZY.NAZWA}}}, .row = &Users::fill, .form = {only("Uzytk"), &Users::edit}}};
    Button Rights{*this, "Up&rawnienia", &Users::editRights, {.icon = "uzytkownik", .key = Key::F4}};
    ListButtons Buttons{*this, People};
};

}

void editUsers()
{
    if (mayOrWarned("Uzytk")) Users{}.Run();
}
