// A field that holds the symbol of a country.
#pragma once
#include "platform/values/fields.hpp"

bool pickCountryFor(const Field& symbol);  // starts on the one that it holds; false = none was chosen
bool acceptCountry(const Field& symbol);   // a typed one, as the dictionary spells it; one that it lacks is picked instead
