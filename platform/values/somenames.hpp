// Names in a message: "Cement, Wkręty i jeszcze 3".
#pragma once
#include <algorithm>
#include <string>
#include <vector>

inline std::string someOf(const std::vector<std::string>& names)
{
    constexpr std::size_t shown = 5;
    std::string all;
    for (std::size_t i = 0; i < std::min(shown, names.size()); ++i) all += (i ? ", " : "") + names[i];
    return names.size() > shown ? all + " i jeszcze " + std::to_string(names.size() - shown) : all;
}
