// Waiting for the world outside the program.
#pragma once
#include <functional>

// Runs slow work, such as a request over the network, while the other windows go on. The work must touch nothing that windows
// share: no database, no shared values, no boxes. What it throws is thrown on.
void withoutTurn(const std::function<void()>& work);
