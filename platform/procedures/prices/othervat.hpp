// A position that gets another VAT code keeps its net price. What was agreed by gross prices comes back with the former code, to the grosz.
#pragma once
#include "platform/engine/server.hpp"

namespace prices {
// Of a document or an order, whose table is given; prices in a currency have so many places.
void changeVat(Server&, text table, ref position, text code, int currencyPlaces);
}
