// The documents that the user left open last time (DOKNIEZATWQ), for the windows that take them up again.
#pragma once
#include "platform/tables/globals.hpp"
#include <algorithm>

enum class Unapproved : int16 { warehouseDocument = 1, invoiceOrOrder = 2, warehouseCorrection = 11 };  // RODZAJ

inline auto entryOf(Unapproved kind, ref id)
{
    return [=](const UnapprovedDocument& left) { return left.RODZAJ == int16(kind) && left.ID == id; };
}
inline bool isUnapproved(Unapproved kind, ref id) { return std::ranges::any_of(DOKNIEZATWQ, entryOf(kind, id)); }
inline void forgetUnapproved(Unapproved kind, ref id) { std::erase_if(DOKNIEZATWQ, entryOf(kind, id)); }
