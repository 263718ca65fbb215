// The controls by which every form takes codes, also an order's and the retail desk.
#pragma once
#include "kontrahent/buffer.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/kadris/window.hpp"
#include "platform/values/family.hpp"
#include <functional>

enum class ReaderMode : int { adds, subtracts, searches, overwrites, addsNew };

// Whether a scanned article gets a position of its own although it has one: in that mode, and for a piece with an amount of its own, which
// can only be taken back or written over by that amount.
bool takesAnew(ReaderMode, const ScannedCode&);

// The button (F9, at the retail desk Ctrl+F6) that shows and steps the mode of the barcode reader. A slot may set the mode and lock it.
class ReaderSwitch : public Component {
public:
    explicit ReaderSwitch(Window&, bool atDesk = false);
    Node place() override { return Modes; }
    void prepare() override;
    ReaderMode mode();
    text modeForSlots();
    void publish(SlotVariables&);  // $TrybPracyCzytnika, $BlokujZmianeTrybuCzytnika
    void warnOfLock() const;
    bool isLocked() const { return locked; }
    bool lineByLine = false;  // printed lines cannot change: a scan only adds a new one or searches
    ScannerMode Modes;
private:
    void switched();
    int lastValid = 0;
    byte locked = 0;
};

// Szybki rozchód: an index, instance code or serial number, typed into a field or (F3) a window. F4 steps what a code means.
// A barcode that comes while it waits for an index is a scan.
class QuickCode : public Component {
public:
    using Found = std::function<bool(const Chosen&)>;  // the article is in ART too; true = its goods are on the document now
    QuickCode(Window&, DocumentFamily, Found, Callback<text> scan);
    Node place() override { return group(Whole, row(stretch(), Kind, Code, Ask)); }
    void askFor(text codeKind);
    void clear() { code.clear(); }
    bool stopsSave();                     // once, as the code that it took brought no goods; other commands go on
    Text<20> kind = "Indeks katalogowy";  // for the form to remember
    bool keepsFocus = true;               // the field waits for the next code
    bool takesIndexes() const { return startsWith(kind, "Indeks"); }
private:
    void nextKind();
    void kindChosen();
    byte typed();
    bool take(text codeKind, text code);
    DocumentFamily family;
    Found found;
    Callback<text> scan;
    Text<29> code;
    bool missing = false;  // its goods, since the command that runs now
public:
    Panel Whole{owner};
    Button Ask{
        owner, "", [this] { askFor(kind); }, {.icon = "ico_kod_kreskowy", .key = Key::F3, .skipped = true, .tip = "F3 Otworz okno kodu"}};
    DropList Kind{owner,
                  "Szybki rozchód",
                  kind,
                  "Indeks katalogowy|Indeks handlowy|Kod egzemplarzowy|Nr serii",
                  {.accepted = {this, &QuickCode::kindChosen}, .key = Key::F4, .skipped = true, .tip = "Zmiana szybkiego rozchodu <F4>"}};
    Entry Code{owner, "", code, {.accepted = {this, &QuickCode::typed}, .seeks = true, .tip = "Wpisz szukany kod.", .width = 18}};
};
