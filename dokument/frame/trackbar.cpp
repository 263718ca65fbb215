#include "dokument/frame/trackbar.hpp"
#include <algorithm>

TrackbarControl::TrackbarControl(Window& window, text caption) : TrackbarControl(window, caption, thumb) {}

TrackbarControl::TrackbarControl(Window& window, text caption, Field position, const Setup& setup)
    : Slider(window, caption, position, 1, 100, setup)
{
    SetTicFrequency(10);
}

void TrackbarControl::Create(bool upright, bool BTOOLTIPS)
{
    vertical = upright;
    valueTip = BTOOLTIPS;
}

void TrackbarControl::Move(int characters, int height)
{
    width = characters;
    lines = height;
}

void TrackbarControl::SetRangeMin(int32 minimum)
{
    low = minimum;
    SetPosition(GetPosition());
}

void TrackbarControl::SetRangeMax(int32 maximum)
{
    high = maximum;
    SetPosition(GetPosition());
}

void TrackbarControl::SetPosition(int32 position) { variable.set(std::int64_t(std::max(low, std::min(position, high)))); }

void TrackbarControl::takeGesture(const screen::Input& input)
{
    Slider::takeGesture(input);
    if (input.gesture == screen::Gesture::Change) TakeScroll();
}
