#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"

namespace {

constexpr auto listKey = "Artykul_Brw";

// One colour: a button that picks it and one that takes it away.
class Colour : public Component {
public:
    Colour(Window& window, text caption, const std::string& key, const std::string& tip)
        : Component(window), value(windowNumber(listKey, key, noColour)), key(key),
          Pick(window, caption, [this] { value = chooseColour(Pick.tip, value).value_or(value); }, {.icon = "konfkolo"}),
          Clear(window, "", [this] { value = noColour; }, {.icon = "cut"})
    {
        Pick.tip = tip;
        Clear.tip = tip + " - bez koloru";
    }
    Node place() override { return row(Pick, Clear); }
    void store() const { ZAPISZPARAMETROKNA(listKey, key, value); }
    int32 value;
private:
    std::string key;
    Button Pick, Clear;
};

// One state of an article, whose name is shown as its rows will look.
struct State {
    State(Window& window, const std::string& name, const std::string& key)
        : Sample(window, "  " + name, {.width = 26}), Ink(window, "Tekst", key + "_text", name + ": tekst"),
          Paper(window, "Tło", key + "_tlo", name + ": tło")
    {}
    Node place() { return row(Sample, Ink, Paper); }
    Label Sample;
    Colour Ink, Paper;
};

class KonfiguracjaKolorow final : public WINDOWMANAGER {
public:
    KonfiguracjaKolorow() : WINDOWMANAGER("Konfiguracja_kolorow", "Konfiguracja kolorów listy artykułów")
    {
        layout(column(group("Kolory", Minimum.place(), Maximum.place(), Promotion.place(), Blocked.place()),
                      row(Defaults, stretch(), Buttons.Ok, Buttons.Cancel)));
        FirstField = &Buttons.Ok;
    }
private:
    std::array<State*, 4> states() { return {&Minimum, &Maximum, &Promotion, &Blocked}; }

    void Reset() override
    {
        for (State* state : states()) {
            state->Sample.style.colour = state->Ink.value;
            state->Sample.style.background = state->Paper.value;
        }
    }

    void restoreDefaults()
    {
        Minimum.Ink.value = Maximum.Ink.value = Promotion.Ink.value = noColour;
        Minimum.Paper.value = rgb(255, 255, 0);
        Maximum.Paper.value = rgb(255, 0, 0);
        Promotion.Paper.value = rgb(0, 255, 0);
    }

    byte TakeCompleted() override
    {
        for (State* state : states()) {
            state->Ink.store();
            state->Paper.store();
        }
        return WINDOWMANAGER::TakeCompleted();
    }

    State Minimum{*this, "Przekroczony stan min", "k_min"}, Maximum{*this, "Przekroczony stan max", "k_max"};
    State Promotion{*this, "Cena promocyjna", "k_promo"}, Blocked{*this, "Obrót zablokowany", "k_blokuj"};
    Button Defaults{*this, "Domyślne", &KonfiguracjaKolorow::restoreDefaults, {.key = Key::Ctrl + 'D'}};
    FormButtons Buttons{*this, {}, "&Zatwierdź"};
};

}

// Both lists of articles have the same colours, so the name of the window does not matter.
byte KONFIGURACJA_KOLOROW(text) { return KonfiguracjaKolorow{}.Run() == completed; }
