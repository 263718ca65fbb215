#include "dokument/frame/trackbar.hpp"
#include <algorithm>

TrackbarControl::TrackbarControl(Window& window, text caption) : Slider(window, caption, thumb, 1, 100) { SetTicFrequency(10); }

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
    SetPosition(thumb);
}

void TrackbarControl::SetRangeMax(int32 maximum)
{
    high = maximum;
    SetPosition(thumb);
}

void TrackbarControl::SetPosition(int32 position) { thumb = std::max(low, std::min(position, high)); }

void TrackbarControl::takeGesture(const screen::Input& input)
{
    Slider::takeGesture(input);
    if (input.gesture == screen::Gesture::Change) TakeScroll();
}
