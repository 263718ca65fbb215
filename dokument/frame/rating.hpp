// How creditworthy a contractor is, by the icon and the tip of a button in the header of a form.
#pragma once
#include "platform/kadris/window.hpp"

void showRating(Button&, ref contractor);  // hidden where nobody has rated him
