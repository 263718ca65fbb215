// What the editors of slots, operations and tables share.
#pragma once
#include "platform/runtime/controls.hpp"
#include "platform/services/rights.hpp"

constexpr CompanyRight extensionsRight = "Gniazda";  // their texts run any SQL, so it is as strong as all rights together
constexpr text scriptHint = "Zmienne: $IdObiektu, $IdObiektu2, $IdFirmy, $IdMagazynu, $IdUzytkownika.";

// No key, then the digits with Ctrl or Alt.
inline std::vector<Choice> digitKeys(int modifier)
{
    std::vector<Choice> keys{{"(brak)", 0}};
    for (int digit = '1'; digit <= '9'; ++digit) keys.push_back({keyName(modifier + digit), modifier + digit});
    return keys;
}
