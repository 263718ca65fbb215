#pragma once
#include "platform/values/fields.hpp"

// Runs a procedure that generates documents, and opens them one by one; kind 1 = warehouse documents. The caller's document stays in
// its buffers. False = it failed, which was told.
bool generateAndOpen(text call, byte kind);
