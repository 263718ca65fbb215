// A scanner that works as a keyboard types a code and Enter, faster than any person. Where a window or its focused control
// alerts this key, the display tells such a burst from typing and hands it on as a scan, like a code in the host's field.
#pragma once

namespace Key {
constexpr int WholeCode = 254;
}
