#include "dokument/frame/readerparts.hpp"
#include "dokument/frame.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/services/messages.hpp"

namespace {

struct ModeLook {
    const char* icon;
    const char* tip;
    int32 colour;
    text caption, forSlots;
};
constexpr int32 green = rgb(0, 128, 0);
constexpr ModeLook looks[] = {
    {"_plus", "Czytnik w trybie dodawania (zmiana trybu - F9).", green, "Tryb dodawania", "dodawanie"},
    {"_minus", "Czytnik w trybie odejmowania (zmiana trybu - F9).", rgb(255, 0, 0), "Tryb odejmowania", "usuwanie"},
    {"kod_kreskowy", "Czytnik w trybie szukania (zmiana trybu - F9).", rgb(0, 0, 0), "Tryb szukania", "szukanie"},
    {"podmien", "Czytnik w trybie nadpisywania (zmiana trybu - F9).", rgb(0, 0, 255), "Tryb nadpisywania", "nadpisanie"},
    {"poz_kol", "Czytnik w trybie nowych pozycji (zmiana trybu - F9).", green, "Tryb nowych poz.", "nadpisanie"},
};

std::vector<ScannerMode::Mode> allModes(bool atDesk)
{
    if (atDesk)
        return {{0, "ico_czytnik_dodawanie", "Czytnik w trybie dodawania (zmiana - Ctrl+F6)."},
                {1, "ico_czytnik_odejmowanie", "Czytnik w trybie odejmowania (zmiana - Ctrl+F6)."},
                {2, "ico_czytnik_szukanie", "Czytnik w trybie szukania (zmiana - Ctrl+F6)."},
                {3, "ico_czytnik_nadpisywanie", "Czytnik w trybie nadpisywania (zmiana - Ctrl+F6)."},
                {4, "ico_czytnik_nowe_pozycje", "Czytnik w trybie nowych pozycji (zmiana - Ctrl+F6)."}};
    std::vector<ScannerMode::Mode> modes;
    for (const auto& look : looks) modes.push_back({int(modes.size()), look.icon, look.tip});
    return modes;
}

}

bool takesAnew(ReaderMode mode, const ScannedCode& scan)
{
    if (mode == ReaderMode::addsNew) return true;
    if (scan.chosen.toPay <= 0 || mode == ReaderMode::searches) return false;
    return mode == ReaderMode::adds || !scan.atItsPrice;
}

ReaderSwitch::ReaderSwitch(Window& window, bool atDesk)
    : Component(window), Modes(window, allModes(atDesk), atDesk ? Key::Ctrl + Key::F6 : Key::F9, {this, &ReaderSwitch::switched})
{}

// A slot may have left any number.
ReaderMode ReaderSwitch::mode()
{
    if (Modes.mode < 0 || Modes.mode >= std::ssize(looks)) Modes.mode = lastValid;
    if (lineByLine && Modes.mode != int(ReaderMode::searches)) Modes.mode = int(ReaderMode::addsNew);
    return ReaderMode(lastValid = Modes.mode);
}

text ReaderSwitch::modeForSlots() { return looks[int(mode())].forSlots; }

void ReaderSwitch::prepare()
{
    const ModeLook& look = looks[int(mode())];
    Modes.Switch.caption = look.caption;
    Modes.Switch.style.colour = look.colour;
}

void ReaderSwitch::publish(SlotVariables& slot)
{
    mode();
    slot.share("$TrybPracyCzytnika", "tinyint", Modes.mode);
    slot.share("$BlokujZmianeTrybuCzytnika", "tinyint", locked);
}

void ReaderSwitch::switched()
{
    if (locked) Modes.mode = lastValid;
    else if (lineByLine && lastValid == int(ReaderMode::addsNew)) Modes.mode = int(ReaderMode::searches);
    if (!lineByLine) warnOfLock();
}

void ReaderSwitch::warnOfLock() const
{
    if (locked) MSG_OSTRZEZENIE("Możliwość zmiany trybu pracy czytnika jest zablokowana!");
}

QuickCode::QuickCode(Window& window, DocumentFamily family, Found found, Callback<text> scan)
    : Component(window), family(family), found(std::move(found)), scan(std::move(scan))
{
    window.onKey(Key::F4, {this, &QuickCode::nextKind});
}

void QuickCode::nextKind()
{
    if (!Kind.usable()) return;
    Kind.choose(Kind.choice() % int(Kind.choices.size()) + 1);
    kindChosen();
}

void QuickCode::kindChosen()
{
    Code.update();
    code.clear();
    owner.select(Code);
}

// A code whose goods did not come stays to be corrected, and is looked up again only once it is typed anew.
byte QuickCode::typed()
{
    if (code.blank()) return goOn;
    const Text<29> given = code;
    const bool added = take(kind, CLIP(given));
    if (keepsFocus) owner.select(Code);  // a scan leads to its position
    code.clear();
    if (!added) {
        missing = true;
        owner.post([this, given] {
            code = given;
            missing = false;
        });
    }
    const int left = owner.message().input.key & ~Key::Shift;
    return keepsFocus && (added || left == Key::Tab) ? notifyLevel : goOn;
}

bool QuickCode::stopsSave()
{
    if (missing) owner.select(Code);
    return missing;
}

void QuickCode::askFor(text codeKind)
{
    if (std::string given; OKNOKODUEGZSERII(given, 1, codeKind) == 1) take(codeKind, given);
}

bool QuickCode::take(text codeKind, text given)
{
    if (isBarcodeForIndex(family, codeKind, given)) {
        const int told = warningsTold();
        scan(owner, given);
        return warningsTold() == told;
    }
    const std::optional<Chosen> chosen = ODBIERZKODEGZSERII(family, codeKind, given);
    return chosen && found(*chosen);
}
