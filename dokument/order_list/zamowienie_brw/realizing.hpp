// The start of a realization from the list.
#pragma once
#include "platform/tables/zamowienie_v.hpp"

namespace order_list {

enum class Into : byte { warehouseDocument, commercialDocument };
enum class Type : byte { asked = 0, usual = 1 };

bool canBeRealized(const ZamowienieV&);  // a refusal is told
void realize(ZamowienieV order, Into, Type);

}
