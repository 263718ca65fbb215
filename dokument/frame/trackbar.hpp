// A slider that keeps its own position, for windows that react to each move of the thumb by overriding TakeScroll.
#pragma once
#include "platform/runtime/controls.hpp"

class TrackbarControl : public Slider {
public:
    explicit TrackbarControl(Window&, text caption = "");            // from 1 to 100, a tic every 10

    // The thumb is kept within the range.
    void SetRangeMin(int32 minimum);
    void SetRangeMax(int32 maximum);
    void SetPosition(int32 position);
    int32 GetPosition() const { return thumb; }
    void SetTicFrequency(int32 frequency) { step = frequency; }
    void Show() { hidden = false; }
    void Hide() { hidden = true; }

    virtual void TakeScroll() { SLIDERVALUE = GetPosition(); }
    int32 SLIDERVALUE = 0;                           // where the user left the thumb last
protected:
    void takeGesture(const screen::Input&) override;
private:
    int32 thumb = 1;
};
