// Long work in steps under a progress window that has a thread of its own. Between the steps all other windows have their turn;
// those of the working thread stay blocked.
#pragma once
#include "platform/values/fields.hpp"
#include <functional>

// Runs `step` for 0 … count - 1, until one answers false or the user stops the work; true = all were made. While he is asked whether to
// stop, the work rests. The window has gone when this returns. A step must not show anything.
bool workInBackground(text prompt, std::size_t count, const std::function<bool(std::size_t)>& step);
