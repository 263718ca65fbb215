// How messages name a document or an order: by its number, or, while it has none, as "WZ, Budomex, 28.12.2026".
#pragma once
#include "platform/engine/server.hpp"

std::string documentName(Server&, text table, ref id);
std::string documentNames(text table);  // the same in a statement over rows of the table; their NUMER when it holds no documents
