// Standard texts of documents and positions, and names of order states.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

namespace DescriptionOf {
constexpr int32 commercialDocument = 2, warehouseDocument = 4, order = 6, warehousePosition = 14, orderPosition = 200;
}
// Orders pass their direction, the others their type.
std::string DOMYSLNYOPISDOK(int32 documentClass, ref typeOrDirection);
std::string PODAJOPISSTATUSUZAMOWIENIA(text letter, text kind = "OS");

// Window. Request 4; response 1: the text is in ODPF.OPIS.
void OPIS_DOK_POZ_BRW(ref typeOrDirection, int32 documentClass);
