// A firm's own company on its first day.
#pragma once
#include "platform/engine/server.hpp"

// Fills an empty database: the standard dictionaries and types of documents, one warehouse, an administrator without a password.
void makeEmptyCompany(Server&);
// Gives a company of an older edition the rows that it lacks or has otherwise. A present one stays untouched.
void completeOlderCompany(Server&);
