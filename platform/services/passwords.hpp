// Passwords are kept only as salted hashes.
#pragma once
#include "platform/values/texts.hpp"

std::string hashOfPassword(text password);       // with a new salt each time; under 200 characters
bool passwordMatches(text password, text hash);  // never for an empty or damaged hash
