#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/sql.hpp"

namespace {

struct Subject {
    text title, query, help;
};
constexpr byte order = 3;
constexpr Subject subjects[] = {
    {"Ostrzeżenie", "", "kar_kon.htm"},
    {"Ostrzeżenie przy wyborze artykułu", "select ostrzezenie from artykul where id_artykulu={}", "kar_art.htm"},
    {"Ostrzeżenie przy wyborze kontrahenta", "select ostrzezenie from kontrahent where id_kontrahenta={}", "kar_kon.htm"},
    {"Informacja przy wyborze zamówienia", "select uwagi from zamowienie where id_zamowienia={}", "kar_kon.htm"},
};

class Ostrzezenie final : public WINDOWMANAGER {
public:
    Ostrzezenie(byte kind, const Subject& subject, ref id) : WINDOWMANAGER("Ostrzezenie", subject.title)
    {
        help(subject.help);
        refusesScans("Ostrzeżenie czeka na odpowiedź.");
        if (!subject.query.empty()) warning = one<std::string>(subject.query, id);
        Copy.hidden = kind != order;
        layout(column(row(Sign, Warning), row(Copy, stretch(), Choose, Cancel)));
        FirstField = &Choose;
    }
    byte decision = 0;
private:
    void decide(byte what)
    {
        decision = what;
        finish(completed);
    }
    void use() { decide(1); }
    void useAndCopy() { decide(2); }

    Text<4999> warning;
    Image Sign{*this, {.icon = "stop", .lines = 3}};
    Memo Warning{*this, "", warning, {.lines = 6, .readOnly = true, .skipped = true, .tip = "Treść ostrzeżenia", .width = 60}};
    Button Copy{*this, "Wybierz zamówienie i &kopiuj informację do uwag dokumentu", &Ostrzezenie::useAndCopy, {.key = Key::F10}};
    Button Choose{*this, command::choose, &Ostrzezenie::use};
    Button Cancel{*this, command::cancel, &Ostrzezenie::cancels};
};

}

byte OSTRZEZENIE(byte kind, ref id)
{
    Ostrzezenie window{kind, subjects[kind <= order ? kind : 0], id};
    window.Run();
    return window.decision;
}
