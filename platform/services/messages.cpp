#include "platform/services/messages.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {

constexpr struct {
    int32 button;
    const char* caption;
} standardButtons[] = {
    {BUTTON::OK, "OK"},        {BUTTON::YES, "&Tak"},        {BUTTON::NO, "&Nie"},        {BUTTON::ABORT, "&Przerwij"},
    {BUTTON::RETRY, "P&onów"}, {BUTTON::IGNORE, "&Ignoruj"}, {BUTTON::CANCEL, "&Anuluj"},
};

text titleFor(text icon)
{
    if (icon == ICON::QUESTION) return "TORVAN: Pytanie";
    if (icon == ICON::WARNING) return "TORVAN: Ostrzeżenie";
    return icon == ICON::STOP ? "TORVAN: Błąd" : "TORVAN: Informacja";
}

screen::Question box(text message, text title, text icon)
{
    const std::string lines = replaced(replaced(message, "| ", "|"), "|", "\n");
    return {.title = std::string(title.empty() ? titleFor(icon) : title), .text = lines, .icon = std::string(icon)};
}

}

int32 MESSAGE(text message, text title, text icon, int32 buttons, int32 standard)
{
    screen::Question question = box(message, title, icon);
    question.standard = 1;
    std::vector<int32> answers;
    for (const auto& [button, caption] : standardButtons) {
        if (!((buttons ? buttons : BUTTON::OK) & button)) continue;
        question.items.push_back({caption});
        answers.push_back(button);
        if (button == standard) question.standard = int(answers.size());
    }
    if (int pressed = ask(std::move(question))) return answers.at(pressed - 1);
    if (buttons & BUTTON::CANCEL) return BUTTON::CANCEL;
    return buttons & BUTTON::NO ? BUTTON::NO : answers.back();
}

int32 MESSAGE(text message, text title, text icon, text captions, int32 standard)
{
    screen::Question question = box(message, title, icon);
    for (const std::string& caption : split(captions, '|')) question.items.push_back({caption});
    question.standard = standard;
    return ask(std::move(question));
}

void MSG_INFORMACJA(text message) { MESSAGE(message); }
void MSG_OSTRZEZENIE(text message) { MESSAGE(message, "", ICON::WARNING); }
int32 MSG_PYTANIE(text message, text title) { return MESSAGE(message, title, ICON::QUESTION, BUTTON::YES + BUTTON::NO); }
bool confirmed(text question, text title) { return MSG_PYTANIE(question, title) == BUTTON::YES; }

bool confirmedAgainstDefault(text question)
{
    return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES;
}

void STOP(text failure)
{
    const std::string question = std::string(failure) + "||Czy zakończyć pracę programu?";
    if (MESSAGE(question, "", ICON::STOP, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES)
        post({.event = Event::MenuEntry, .input = {.gesture = screen::Gesture::CloseBox}}, GLO::WATEKAPP);
}

std::string chooseFile(text title, FileChoice choice, text proposed, text filter)
{
    using screen::Question;
    auto kind = choice == FileChoice::Open ? Question::OpenFile : choice == FileChoice::Save ? Question::SaveFile : Question::Folder;
    std::string path;
    Question question{.kind = kind, .title = std::string(title), .text = std::string(filter), .value = std::string(proposed)};
    return ask(std::move(question), &path) ? path : "";
}

std::optional<int32> chooseColour(text title, int32 present)
{
    std::string colour;
    if (!ask({.kind = screen::Question::Colour, .title = std::string(title), .value = std::to_string(present)}, &colour)) return {};
    return fromValue<int32>(colour);
}

bool refused(text why)
{
    MSG_OSTRZEZENIE(why);
    return false;
}
