// Parts of web and mail addresses.
#pragma once
#include "platform/values/texts.hpp"

// All but ASCII letters, digits, "-._" and the `kept` characters as %XX, so that the text cannot add anything to a link.
std::string percentEncoded(text part, text kept = "");
