// Polish nouns after a number: 1 dokument, 22 dokumenty, 12 dokumentów.
#pragma once
#include "platform/values/texts.hpp"

struct Noun {
    text one, few, many;
};

inline text declined(const Noun& noun, std::int64_t count)
{
    if (count == 1) return noun.one;
    const bool teen = count % 100 / 10 == 1;
    return count % 10 >= 2 && count % 10 <= 4 && !teen ? noun.few : noun.many;
}

inline std::string counted(std::int64_t count, const Noun& noun)
{
    return std::to_string(count) + " " + std::string(declined(noun, count));
}
