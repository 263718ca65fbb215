// A window that stands during long work alerts this key. Its thread never rests, so the display lets the keys of its
// buttons, and clicks, pass whatever else waits for the end of the work.
#pragma once

namespace Key {
constexpr int Working = 253;
}
