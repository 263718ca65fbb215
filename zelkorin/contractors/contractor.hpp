// What all windows over contractors share: the lock under which one is changed or deleted.
#pragma once
#include "platform/values/fields.hpp"

struct Kontrahent;

constexpr byte copyRecord = 10;  // request of the form
extern ref IdWezlaDrzewkaKontr;  // classification or price group chosen last in a tree, for a new contractor

// false = failed, and the user was told.
bool lockContractor(ref contractor);
bool unlockContractor(ref contractor);
bool deleteContractor(ref contractor);
void logContractor(const Kontrahent&, byte request);
