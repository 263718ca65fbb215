// Excise delivery documents.
#pragma once
#include "platform/engine/server.hpp"

// That of a warehouse document, when there is one, follows its day; in another year it gets a number of that year.
void moveExciseDelivery(Server&, ref document, date day);
