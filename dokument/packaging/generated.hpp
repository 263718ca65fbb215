#pragma once
#include "platform/values/family.hpp"

// Runs a procedure that generates documents, and opens them one by one. The caller's document stays in
// its buffers. False = it failed, which was told.
bool generateAndOpen(text call, DocumentFamily);
