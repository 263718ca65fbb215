// For the tests of the display: states made by hand, with no run-time behind them.
#pragma once
#include "platform/display/qt.hpp"

namespace samples {

using namespace screen;

struct Sketch {
    WindowState window;
    std::vector<ControlState> controls;

    Place add(ControlState control)
    {
        control.number = int(controls.size()) + 1;
        controls.push_back(std::move(control));
        return {.control = int(controls.size())};
    }
    Place entry(std::string caption, std::string shown = "", std::string picture = "s20")
    {
        return add({.look = Look::Entry, .caption = caption, .shown = shown, .picture = picture});
    }
    Place button(std::string caption, std::string icon = "", std::string key = "")
    {
        return add({.look = Look::Button, .caption = caption, .icon = icon, .keyHint = key});
    }
    Place list(ListState rows) { return add({.look = Look::List, .list = std::make_shared<ListState>(std::move(rows))}); }
    Place tab(std::string caption, bool on, std::vector<Place> parts)
    {
        return {.kind = Place::Tab, .control = add({.look = Look::Tab, .caption = caption, .on = on}).control, .parts = std::move(parts)};
    }
    ControlState& operator[](int number) { return controls[number - 1]; }
    void layout(Place place) { window.layout = std::make_shared<Place>(std::move(place)); }

    std::shared_ptr<const WindowState> state() const
    {
        auto made = std::make_shared<WindowState>(window);
        for (const ControlState& control : controls) made->controls.push_back(std::make_shared<ControlState>(control));
        return made;
    }
};

inline Place row(std::vector<Place> parts) { return {.kind = Place::Row, .parts = std::move(parts)}; }
inline Place column(std::vector<Place> parts) { return {.kind = Place::Column, .parts = std::move(parts)}; }
inline Place form(std::vector<Place> parts, int pairs = 1) { return {.kind = Place::Form, .parts = std::move(parts), .columns = pairs}; }
inline Place group(std::string title, std::vector<Place> parts)
{
    return {.kind = Place::Group, .title = title, .parts = std::move(parts)};
}
inline const Place stretch{.kind = Place::Stretch};

inline std::shared_ptr<Row> rowOf(std::vector<std::string> texts)
{
    auto made = std::make_shared<Row>();
    for (const std::string& words : texts) made->cells.push_back({.text = words});
    return made;
}

}
