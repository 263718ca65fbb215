// A view mirrors one control in widgets, and tells what the person does with them.
#pragma once
#include "platform/display/widgets.hpp"
#include <optional>

namespace qt {

constexpr int mostDigits = 14;  // a number's picture may allow more than is worth the room

class View {
public:
    virtual ~View() = default;
    // `anew`: the window has put the focus here itself, so its text holds over a typed one.
    void show(std::shared_ptr<const screen::ControlState>, bool anew);
    const screen::ControlState& state() const { return *current; }
    bool hasUntoldText() const { return edited; }
    bool labelled() const { return label && !label->caption().isEmpty(); }

    virtual bool uses(const screen::Stroke&) const { return false; }  // the key stays in the display
    virtual void take(const screen::Stroke&) {}
    virtual void describe(screen::Input&) {}  // the text and caret of the control with the focus
    virtual void takeFocus(bool selectAll);
    virtual void leave() {}
    virtual QPoint popupCorner() const { return {0, widget->height()}; }
    virtual bool isField() const { return false; }  // a click moves the focus into it at once

    QWidget* widget = nullptr;  // both belong to their Qt parents
    Label* label = nullptr;

protected:
    explicit View(Report report) : reporter(std::move(report)) {}
    virtual void apply(const screen::ControlState& now, const screen::ControlState& before) = 0;
    void tell(screen::Input) const;
    // The window's text of a field, when it is news: not what the field showed or told last.
    std::optional<QString> news(const std::string& shown);
    void describeText(screen::Input&, const QString& shown, int caret);
    bool edited = false;

private:
    void applyStyle();
    Report reporter;
    std::shared_ptr<const screen::ControlState> current;
    std::optional<std::string> agreed;
    bool told = false;  // the window may answer a told text with the state it had before
    QWidget* outline = nullptr;
};

// Null for controls that a place stands for: groups, sheets, tabs, splitters.
std::unique_ptr<View> makeView(const screen::ControlState&, QWidget* parent, Report);
std::unique_ptr<View> makeFieldView(const screen::ControlState&, QWidget* parent, Report);
std::unique_ptr<View> makeListView(QWidget* parent, Report);

}
