// Every configuration key, with its scope, standard value and choices.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <span>

// How sales to a contractor are blocked: the codes of his BLOKOWANIE, and the setting for new ones.
constexpr text blockingChoices =
    "nie blokuj|#0|blokuj|#1|blok. dla przeterm. należn.|#2|blok. dla przeterm. należn. powyżej limitu|#3|"
    "blok. dla wszystkich należn. powyżej limitu|#4|blok. dla wszystkich należn. powyżej limitu lub przeterm.|#5";

struct Setting {
    enum Form : byte {
        Plain,       // one of `choices`, else any text
        Count,       // a whole number from 0
        Days,        // a whole number that may be negative
        Day,         // a day number, typed as a date; 0 = none
        Contractor,  // an id, picked from a list; 0 = none
        Folder,
        Unlisted  // a window keeps it for itself
    };
    text key, scope;
    text standard;
    // "a|b"; "text|#value|…" where the stored value would mean nothing to a person; or a query of texts and values, in which
    // {} is the company.
    text choices;
    text subject, caption;  // as the settings window shows it
    Form form = Plain;
};
std::span<const Setting> allSettings();
const Setting& settingOf(text key);  // letter case ignored; an unknown key throws
