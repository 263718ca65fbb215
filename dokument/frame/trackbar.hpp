// A slider for windows that set its range and position, or react to each move of the thumb by overriding TakeScroll.
#pragma once
#include "platform/runtime/controls.hpp"

class TrackbarControl : public Slider {
public:
    explicit TrackbarControl(Window&, text caption = "");                       // lies flat, from 1 to 100, a tic every 10
    TrackbarControl(Window&, text caption, Field position, const Setup& = {});  // the same for a value of the window

    // The layout gives it its place; its size is in characters and lines.
    void Create(bool upright, bool BTOOLTIPS = false);  // with tips the value shows while the thumb is dragged
    void Move(int characters, int height);

    // The thumb is kept within the range.
    void SetRangeMin(int32 minimum);
    void SetRangeMax(int32 maximum);
    void SetPosition(int32 position);
    int32 GetPosition() const { return int32(variable.asNumber()); }
    void SetTicFrequency(int32 frequency) { tics = frequency; }
    void Show() { hidden = false; }
    void Hide() { hidden = true; }

    virtual void TakeScroll() { SLIDERVALUE = GetPosition(); }
    int32 SLIDERVALUE = 0;  // where the user left the thumb last
protected:
    void takeGesture(const screen::Input&) override;
private:
    int32 thumb = 1;
};
