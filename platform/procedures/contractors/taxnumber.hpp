// Tax numbers, however they are written.
#pragma once
#include "platform/values/texts.hpp"

// As KONTRAHENT.SAM_NIP keeps it: without hyphens, blanks and the country's letters.
inline std::string bareTaxNumber(text number)
{
    std::string bare = UPPER(replaced(replaced(number, "-", ""), " ", ""));
    return bare.erase(0, bare.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZ"));
}
