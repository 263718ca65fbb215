// Conditions and descriptions as texts.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

std::string DODAJKOMPONENTFILTRA(text filter, text condition);  // "(filter) and (condition)"; a blank one adds nothing
std::string REPLACEALLSPACE(text source);                       // without any blank
std::string plainAccount(text typed);                           // a bank account without blanks, hyphens and the country "PL"
// Appended after a blank unless it is there already; cut to `maximum` characters when that is given.
std::string DODAJTEKSTJESLINIEMA(text present, text addition, int32 maximum = 0);
std::string WYTNIJZNAKIZOPISU(text source);  // one line, without control characters
std::string TEKSTZPOLNAANG(text source);     // without Polish letters
bool NIPOK(text nip);                        // check digit; an empty number passes
