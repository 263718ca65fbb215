// Asks for one code, typed or scanned.
#include "kontrahent/buffer.hpp"
#include "platform/kadris/window.hpp"

namespace {

constexpr std::pair<text, text> deliverySearches[] = {{"Nr serii", "Szukaj dostawy wg nr serii"},
                                                      {"Kod egzemplarzowy", "Szukaj dostawy wg kodu egzemplarzowego"},
                                                      {"Indeks katalogowy", "Szukaj dostawy wg indeksu katalogowego"},
                                                      {"Indeks handlowy", "Szukaj dostawy wg indeksu handlowego"}};

class XOknoKoduKreskowego final : public WINDOWMANAGER {
public:
    XOknoKoduKreskowego(text kind, text offered) : WINDOWMANAGER("XOknoKoduKreskowego", "Szukaj zapisu wg kodu kreskowego"), code(offered)
    {
        Request = 0;
        for (auto [prompt, heading] : deliverySearches) {
            if (prompt != kind) continue;
            Code.caption = prompt;
            title = heading;
        }
        help("kar_tow.htm");
        takesScans(&XOknoKoduKreskowego::takeScan);
        Code.onKey(Key::Enter, &XOknoKoduKreskowego::saves);
        layout(column(group("Wprowadź szukany kod", form(Code)), Buttons));
    }
    Text<29> code;
private:
    void takeScan(text scanned)
    {
        Code.type(cut(scanned, code.maximum));
        display().beep(150, 16);
    }
    void entered()
    {
        if (!acceptingAll) finish(completed);
    }
    Entry Code{*this, "Kod kreskowy", code, {.accepted = &XOknoKoduKreskowego::entered}};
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

byte OKNOKODUKRESKOWEGO(std::string& code, byte startEmpty) { return OKNOKODUEGZSERII(code, startEmpty, "Kod kreskowy"); }
