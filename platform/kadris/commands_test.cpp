#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include <gmock/gmock.h>

namespace {

class Note final : public WINDOWMANAGER {
public:
    explicit Note(std::string& words) : WINDOWMANAGER("Notatka", "Notatka"), words(words) {}
private:
    std::string& words;
    Entry Address{*this, "&Adres", words};
    Button Close{*this, command::close, &Note::closes};
    Button Cancel{*this, command::cancel, &Note::cancels};
};

}

TEST(CommonCommands, GiveTheirLetterToAFieldAndOnlyCancelDropsTyping)
{
    Desk desk;
    for (auto [button, kept] : {std::pair{"Zamknij", "Polna"}, {"Anuluj", ""}}) {
        std::string words;
        desk.open([&] { Note{words}.Run(); });
        EXPECT_EQ(desk.flaws(), "");
        EXPECT_EQ(desk.control("Zamknij").caption, "&Zamknij");
        desk.keys("Polna");
        desk.press(button);
        EXPECT_EQ(words, kept);
    }
}
