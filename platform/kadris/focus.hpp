// The keyboard and focus helpers that every window has.
#pragma once
#include "platform/runtime/controls.hpp"

bool lacksValue(const Control&);  // required, and empty

// Enter and the arrows move through a form like Tab and Shift+Tab.
class EnterAsTabClass {
public:
    explicit EnterAsTabClass(Window& window) : owner(window) {}
    void AddExcludedControl(Control&);  // it keeps its keys
    void Init(bool listsKeepArrows = false);
    bool TakeEvent();  // true = the key is dealt with
    void PressKey(int key);
private:
    bool excluded(const Control&) const;
    Window& owner;
    std::vector<const Control*> EXCLUDEDCONTROL;
    bool INITED = false, arrowsStay = false;
};

// Marks the field with the focus, and frames a required one that is empty.
class FocusHighlightClass {
public:
    struct Settings {
        bool CHANGECOLOR = true;
        int32 BACKGROUNDCOLOR = 0xCCFFFF;
        bool USEBOLDTEXT = false;
        int32 BACKGROUNDCOLORREQUIRED = 0xCCFFFF;
        bool DISPLAYBOX = true;
        int32 BOXBORDERCOLOR = noColour, BOXBORDERCOLORREQUIRED = rgb(255, 0, 0);
    };
    explicit FocusHighlightClass(Window& window) : owner(window) {}
    void Init(const Settings&);
    void AddExcludedControlType(screen::Look);
    void TakeEvent();
    void Restore();
    void Highlight(Control*);
    bool IsEligible(const Control*) const;
    Control* SCFIELD = nullptr;
private:
    Window& owner;
    Settings settings;
    screen::Style saved;
    std::vector<screen::Look> EXCLUDEDCONTROLTYPE;
};
