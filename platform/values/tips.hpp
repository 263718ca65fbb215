// Tips of controls.
#pragma once
#include "platform/values/texts.hpp"

// Without the key that it names at its beginning or end ("F8 Filtr.", "Wybierz cenę <Alt+C>"), for where the key is shown anyway.
std::string withoutKeyName(text tip);
