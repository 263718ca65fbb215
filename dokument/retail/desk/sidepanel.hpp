// The panels that the cashier may switch on: touch keyboard, picture and suspended receipts beside the list, the article under it.
#pragma once
#include "dokument/retail/desk/lines.hpp"
#include "dokument/retail/desk/receipt.hpp"
#include "platform/kadris/lists.hpp"

namespace retail_desk {

class Keypad : public Component {
public:
    Keypad(Window&, Lines&);
    Node place() override;
    void prepare() override;
private:
    void pressed(text key);
    Lines& lines;
    Text<19> typed;
    std::deque<Button> keys;
    Label Typed{owner, "", typed, {.bold = true}};
};

class SidePanel : public Component {
public:
    SidePanel(WINDOWMANAGER&, Lines&, Handler suspend, Handler switchTo);
    Node place() override;
    void prepare() override;
    void addItems(POPUPCLASS&);

    void readSuspended();
    bool showsSuspended() const { return suspendedOn == "Tak" && !suspended.empty(); }
    void bringSuspendedForward() { Pages.bringForward(SuspendedPage); }
    ref highlighted();  // of the suspended ones
private:
    void toggle(Text<3>& option, const Tab* page);

    Lines& lines;
    Text<3> articleOn = "Tak", keypadOn = "Nie", pictureOn = "Nie", suspendedOn = "Tak";
    std::vector<SuspendedReceipt> suspended;
    SuspendedReceipt row;
    std::string pictured;  // index of the article whose picture is loaded
public:
    Label Article{owner, "", lines.article, {.bold = true}};
    Label Reminder{owner, "W systemie istnieją zawieszone dokumenty użytkownika!", {.bold = true}};
private:
    Sheet Pages{owner};
    Tab KeypadPage{owner, "&1) Klawiatura"}, PicturePage{owner, "&2) Zdjęcie"}, SuspendedPage{owner, "&3) Zawieszone"};
    Keypad Keys{owner, lines};
    Image Picture{owner};
    MemoryList Suspended{
        owner,
        suspended,
        row,
        {{"Numer", row.number, "", 7}, {"Wartość brutto", row.gross, "@n-14_`2", 11}, {"Kontrahent", row.contractor, "", 14}}};
    Button Suspend{owner, "&Zawieś edytowany", {}, {.skipped = true, .tip = "Zawieś edytowany dokument."}};
    Button Switch{owner, "Prz&ełącz na ...", {}, {.skipped = true, .tip = "Przełącz na podświetlony."}};
};

}
