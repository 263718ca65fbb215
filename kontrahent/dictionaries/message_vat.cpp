// A message box that is a window, so that F1 brings the help.
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include <deque>

namespace {

constexpr std::size_t mostButtons = 4;

std::vector<std::pair<std::string, int32>> answersOf(text buttons)
{
    if (buttons == "6") return {{"&Tak", BUTTON::YES}, {"&Nie", BUTTON::NO}};
    if (buttons == "56") return {{"&Ponów", BUTTON::RETRY}, {"&Zaniechaj", BUTTON::ABORT}, {"&Ignoruj", BUTTON::IGNORE}};
    if (buttons == "70") return {{"&Tak", BUTTON::YES}, {"&Nie", BUTTON::NO}, {"&Anuluj", BUTTON::CANCEL}};
    if (buttons.find_first_not_of("0123456789") == text::npos) return {{"&Zamknij", BUTTON::OK}};
    std::vector<std::pair<std::string, int32>> answers;
    for (const std::string& caption : split(buttons, '|'))
        if (answers.size() < mostButtons) answers.emplace_back(caption, answers.size() + 1);
    return answers;
}

std::string headingOf(text caption)
{
    if (CLIP(caption).empty()) return "UWAGA!";
    return (contains(caption, "TORVAN") ? "" : "TORVAN: ") + CLIP(caption);
}

class MessageVat final : public WINDOWMANAGER {
public:
    MessageVat(text message, text caption, text icon, text buttons, int32 preselected)
        : WINDOWMANAGER("Message_VAT", "Komunikat"), words(replaced(message, "|", "\n")), Heading(*this, headingOf(caption), {.bold = true})
    {
        help("kar_tow.htm");
        Symbol.icon = icon;
        if (contains(Heading.caption, "OSTRZE")) Heading.style.colour = rgb(255, 0, 0);
        Node choices = row(stretch());
        for (const auto& [shown, value] : answersOf(buttons)) {
            choices.parts.emplace_back(Answers.emplace_back(*this, shown, [this, value] { answerWith(value); }));
            if (!FirstField || value == preselected) FirstField = &Answers.back();
        }
        choices.parts.push_back(stretch());
        Answers.back().key = Key::Esc;
        onKey(Key::Right, [this] { selectNext(1); });
        onKey(Key::Left, [this] { selectNext(-1); });
        layout(column(row(Symbol, Heading, stretch()), Words, choices));
    }
    int32 answer = 0;
private:
    void answerWith(int32 value)
    {
        answer = value;
        finish(completed);
    }
    std::string words;
    Label Heading;
    Image Symbol{*this};
    Memo Words{*this, "", words, {.lines = 4, .readOnly = true, .skipped = true, .width = 60}};
    std::deque<Button> Answers;
};

}

int32 Message_VAT(text message, text caption, text icon, text buttons, int32 preselected)
{
    MessageVat window{message, caption, icon, buttons, preselected};
    window.Run();
    GLOBALREQUEST = window.Request;
    return window.answer;
}
