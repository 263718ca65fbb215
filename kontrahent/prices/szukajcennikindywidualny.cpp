#include "kontrahent/prices.hpp"
#include "platform/kadris/window.hpp"

namespace {

class SzukajCennik final : public WINDOWMANAGER {
public:
    SzukajCennik(text name, text index)
        : WINDOWMANAGER("SzukajCennikIndywidualny", "Filtr po polach nazw i indeksów indywidualnych"), name(name), index(index)
    {
        layout(column(form(Name, Index), Buttons));
    }
    Text<40> name;
    Text<20> index;
private:
    Entry Name{*this, "&Nazwa", name};
    Entry Index{*this, "&Indeks", index};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

byte SZUKAJCENNIKINDYWIDUALNY(std::string& name, std::string& index)
{
    SzukajCennik window{name, index};
    if (window.Run() != completed) return 0;
    name = CLIP(window.name);
    index = CLIP(window.index);
    return 1;
}
