// For tests of windows: a person at the program, and short ways to prepare his company.
#pragma once
#include "platform/desk/desk.hpp"
#include "platform/services/settings.hpp"
#include <memory>

struct AtDesk {
    void set(text scope, text key, text value = "Tak")
    {
        desk.run([&] { USTAWPARAMKONF(scope, key, value); });
    }
    void slot(text code, text script) { db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", code, script); }
    // Gives the guest, who begins without any, these rights too, and logs him in.
    void loginWith(const std::vector<text>& rights)
    {
        for (text right : rights) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", sample::guest, right);
        desk.loginAs(sample::guest);
    }
    void loginWithOnly(const std::vector<text>& rights)
    {
        db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", sample::guest);
        loginWith(rights);
    }

    std::unique_ptr<Desk> ownDesk = std::make_unique<Desk>();  // a TearDown may delete it, so that a box left open fails only its test
    Desk& desk = *ownDesk;
    Server& db = desk.company.db;
};
