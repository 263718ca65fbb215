// A firm's own company on its first day.
#pragma once
#include "platform/engine/server.hpp"

// Fills an empty database: the standard dictionaries and types of documents, one warehouse, an administrator without a password.
void makeEmptyCompany(Server&);
