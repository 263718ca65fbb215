#pragma once
#include "platform/values/fields.hpp"
#include <optional>

struct PackagingPayout {
    std::string form;
    int32 days = 0;
    ref contractor;  // for the retail customer the agent of the form, when it has one
};
// How the deposit of the RO in DOKMAG is paid back; nothing = cancelled.
std::optional<PackagingPayout> ZatwierdzRO(decimal liability);
