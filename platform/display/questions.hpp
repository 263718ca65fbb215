// The boxes, menus and dialogs that answer a Question. Each answers exactly once.
#pragma once
#include "platform/display/frame.hpp"

class QLabel;
class QScrollArea;

namespace qt {

class Button;
using Answer = std::function<void(int chosen, const QString& value)>;

class MessageBox final : public Frame {
public:
    MessageBox(const screen::Question&, QWidget* workspace, Answer);
    void take(const screen::Stroke&) override;
    void restoreFocus() override;
    void refuse(const QString& code);  // scanned meanwhile

private:
    void command(Command) override { choose(0); }
    QSize leastOuter() const override;
    QWidget* makeText();
    void choose(int item);
    screen::Question question;
    Answer answer;
    std::vector<Button*> buttons;
    QScrollArea* longText = nullptr;  // one that the box has to scroll
    QLabel* refusal = nullptr;
    QStringList refused;
    int focused = 0;
};

// Everything but messages; the widget deletes itself. `corner`: where a menu or calendar opens, on the screen.
QWidget* openQuestion(const screen::Question&, QWidget* parent, QPoint corner, Answer);

}
