#include "host/core/host.hpp"
#include "platform/kadris/library.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/command.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"

namespace {

// Another company's file has users and warehouses of its own under the same numbers.
std::string section() { return "Logowanie " + one<std::string>("select file from pragma_database_list where name='main'"); }

class Logowanie final : public WINDOWMANAGER {
public:
    explicit Logowanie(bool sameUser) : WINDOWMANAGER("Logowanie", sameUser ? "Wybór firmy i magazynu" : "Logowanie"), sameUser(sameUser)
    {
        User.disabled = Password.hidden = sameUser;
        FirstField = sameUser ? static_cast<Control*>(&Warehouse) : &Password;
        Password.onKey(Key::Enter, [this] { Buttons.Ok.press(); });
        Buttons.Ok.icon = "wybierz";
        layout(column(form(User, Password, Firm, Warehouse), Buttons));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        auto last = [part = section()](text key) { return numberOf(KADRIS.LibraryIni->get(part, key)); };
        offer(User,
              sameUser             ? double(GLO::ID_UZYTKOWNIKA)
              : last("Uzytkownik") ? last("Uzytkownik")
                                   : double(builtInAdministrator),
              "select NAZWA, ID_UZYTKOWNIKA from UZYTKOWNIK where ZABLOKOWANY=0 order by NAZWA");
        offer(Firm, last("Firma"), "select NAZWA, ID_FIRMY from FIRMA order by NAZWA");
        warehouse = last("Magazyn");
        offerWarehouses();
    }
    static void offer(DropList& list, ref wished, text sql)
    {
        list.setChoices(choicesOf(sql));
        list.variable.set(toValue(wished));
        if (!list.choice()) list.variable.clear();
        if (!list.choice()) list.choose(1);
    }
    void offerWarehouses()
    {
        offer(Warehouse, warehouse, sqlText("select NAZWA, ID_MAGAZYNU from MAGAZYN where ID_FIRMY={} order by ID_MAGAZYNU", company));
    }
    byte TakeWindowEvent() override
    {
        if (event() == Event::MenuEntry && message().input.gesture == screen::Gesture::CloseBox) {
            cancels();
            ::post(message(), THREAD());  // for the main window, when the user was only being changed
        }
        return WINDOWMANAGER::TakeWindowEvent();
    }
    bool passwordFits()
    {
        auto stored = rows<std::string>("select HASLO from UZYTKOWNIK where ID_UZYTKOWNIKA={} and ZABLOKOWANY=0", user);
        if (stored.empty()) return false;
        const std::string& hash = std::get<0>(stored[0]);
        return hash.empty() ? password.empty() : passwordMatches(password, hash);
    }
    byte enter()
    {
        if (acceptAll()) return notifyLevel;
        if (!sameUser && !passwordFits()) {
            password.clear();
            return refuse("Nieprawidłowe hasło!", Password);
        }
        // Rights are those of the session, so it must begin before they can be asked; a refusal brings the old one back.
        std::tuple before{GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY, GLO::ID_MAGAZYNU};
        login(user, company, warehouse);
        if (!may("SYS", warehouse)) {
            if (std::get<0>(before)) std::apply(login, before);
            return refuse(withMissingRight("Brak uprawnień do pracy w tym magazynie!", "SYS"), Warehouse);
        }
        for (auto [key, id] : {std::pair{"Uzytkownik", user}, {"Firma", company}, {"Magazyn", warehouse}})
            KADRIS.LibraryIni->put(section(), key, std::to_string(id));
        return goOn;
    }

    bool sameUser;
    ref user, company, warehouse;
    Text<100> password;
    DropList User{*this, "&Użytkownik", user, "", {.required = true, .width = 32}};
    Entry Password{*this, "&Hasło", password, {.password = true, .width = 32}};
    DropList Firm{*this, "&Firma", company, "", {.accepted = &Logowanie::offerWarehouses, .required = true, .width = 32}};
    DropList Warehouse{*this, "&Magazyn", warehouse, "", {.required = true, .width = 32}};
    FormButtons Buttons{*this, &Logowanie::enter, "&Dalej"};
};

}

bool askLogin(bool sameUser) { return Logowanie{sameUser}.Run() == completed; }
