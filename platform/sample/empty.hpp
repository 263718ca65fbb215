// A firm's own company on its first day.
#pragma once
#include "platform/engine/server.hpp"

// Fills an empty database: the standard dictionaries and types of documents, one warehouse, an administrator without a password.
void makeEmptyCompany(Server&);
// The rows that a company of the first edition lacks or has otherwise; it is known by its types of documents. Others stay untouched.
void completeOlderCompany(Server&);
