#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"

namespace {

class SzukajGdziekolwiek final : public WINDOWMANAGER {
public:
    SzukajGdziekolwiek(text start, text title)
        : WINDOWMANAGER("SzukajGdziekolwiek", title.empty() ? "Filtr szukania po polach nazw, indeksów, opisów i uwag." : title),
          sought(start)
    {
        // Enter leaves a field as Tab does, and with one field that is the whole answer.
        EnterAsTab.AddExcludedControl(Sought);
        for (int key : {Key::Tab, Key::Enter}) Sought.onKey(key, &SzukajGdziekolwiek::saves);
        layout(column(group("Wprowadź szukaną wartość", Sought), Buttons));
    }
    Text<100> sought;
private:
    Entry Sought{*this, "", sought, {.tip = "Szukana wartość", .width = 56}};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

byte SZUKAJGDZIEKOLWIEK(std::string& searched, text title)
{
    SzukajGdziekolwiek window{searched, title};
    bool given = window.Run() == completed;
    searched = given ? CLIP(window.sought) : "";
    return given;
}
