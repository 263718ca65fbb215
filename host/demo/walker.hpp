// What the walks of the demonstration share: a person at the whole program, who checks what he sees.
#pragma once
#include "host/demo/road.hpp"
#include "platform/desk/desk.hpp"
#include "platform/testing/shown.hpp"

class Walker {
public:
    // The names of the walk's pictures begin with `prefix`.
    Walker(Company::Start, std::string folder, std::string prefix);

    struct Step {
        std::function<void()> take;
        const char* told;
    };
    // After each step no question may be waiting and the database must be sound.
    void walk(std::initializer_list<Step>, const Teller&);
protected:
    template <class... V> static std::string query(text sql, const V&... values) { return shown(database().query(sql, values...)); }
    static void expect(text found, text wanted, text what);
    void look(text name);
    // The one printout made since the last was kept.
    void keepPrintout(text name);
    void chooseContractor(text name);

    Desk desk;
private:
    void checkDatabase();

    std::string folder, prefix;
    int pictures = 0;
};
