// What all windows over contractors share: who may be seen, and the lock under which one is changed or deleted.
#pragma once
#include "platform/values/fields.hpp"

struct Kontrahent;

constexpr byte copyRecord = 10;                      // request of the form
extern ref IdWezlaDrzewkaKontr;                      // classification or price group chosen last in a tree, for a new contractor

std::string contractorAccess();                      // condition over alias A on those that the user may see; empty = all

// false = failed, and the user was told.
bool lockContractor(ref contractor);
bool unlockContractor(ref contractor);
bool deleteContractor(ref contractor);
void logContractor(const Kontrahent&, byte request);
