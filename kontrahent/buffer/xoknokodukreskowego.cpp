// Asks for one code, typed or scanned.
#include "kontrahent/buffer.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/services/messages.hpp"

namespace {

constexpr text barcode = "Kod kreskowy";
constexpr std::pair<text, text> deliverySearches[] = {{"Nr serii", "Szukaj dostawy wg nr serii"},
                                                      {"Kod egzemplarzowy", "Szukaj dostawy wg kodu egzemplarzowego"},
                                                      {"Indeks katalogowy", "Szukaj dostawy wg indeksu katalogowego"},
                                                      {"Indeks handlowy", "Szukaj dostawy wg indeksu handlowego"}};

class XOknoKoduKreskowego final : public WINDOWMANAGER {
public:
    XOknoKoduKreskowego(text kind, text offered)
        : WINDOWMANAGER("XOknoKoduKreskowego", "Szukaj zapisu wg kodu kreskowego"), code(offered), former(code)
    {
        Request = 0;
        for (auto [prompt, heading] : deliverySearches) {
            if (prompt != kind) continue;
            Code.caption = prompt;
            title = heading;
        }
        Missing.hidden = former.blank() || kind != barcode;
        Missing.style.colour = rgb(192, 0, 0);
        help("kar_tow.htm");
        takesScans(&XOknoKoduKreskowego::takeScan);
        if (!former.blank()) Code.alert(Key::WholeCode);  // its Enter must not answer for the person
        Code.onKey(Key::Enter, &XOknoKoduKreskowego::saves);
        layout(column(group("Wprowadź szukany kod", form(Missing, Code, Former)), Buttons));
    }
    Text<29> code;
private:
    // Whoever goes on scanning although a code was not found must learn which goods are missing.
    void takeScan(text scanned)
    {
        if (!Former.hidden)
            return MSG_OSTRZEZENIE("Poprzedni kod czeka na zatwierdzenie!|Zeskanowany teraz kod " + CLIP(scanned)
                                   + " nie został przyjęty.");
        Former.hidden = former.blank() || former == scanned;
        Missing.hidden = Missing.hidden || !Former.hidden;
        Code.type(cut(scanned, code.maximum));
        display().beep(150, 16);
    }
    void entered()
    {
        if (!acceptingAll) finish(completed);
    }
    Text<29> former;  // a barcode that is offered was not found
    Entry Code{*this, barcode, code, {.accepted = &XOknoKoduKreskowego::entered}};
    Label Missing{*this, "Nie znaleziono kodu", former, {.bold = true}};
    Label Former{*this, "Zamiast kodu", former, {.bold = true, .hidden = true}};
    FormButtons Buttons{*this, {}, "Zatwierdź"};
};

}

byte OKNOKODUEGZSERII(std::string& code, byte startEmpty, text kind)
{
    XOknoKoduKreskowego window{kind, startEmpty ? "" : code};
    const bool confirmed = window.Run() == completed;
    code = confirmed ? CLIP(window.code) : "";
    return confirmed;
}

byte OKNOKODUKRESKOWEGO(std::string& code, byte startEmpty) { return OKNOKODUEGZSERII(code, startEmpty, barcode); }
