#pragma once
#include "platform/services/additionalfields.hpp"

// The window of additional fields over a stored row, which requests 1 and 2 change: only in the fields that were changed there, as no lock
// keeps a colleague off the others. true = stored.
bool editFieldsOfRow(text table, ref id, byte request);
