// What the procedures on contractors have in common.
#pragma once
#include "platform/procedures/common/rows.hpp"

namespace contractors {

struct Move : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   contractor);
    COLUMN(ref,   target);
    COLUMN(ref,   user);
    COLUMN(int32, marks);  // 0 = the one contractor
};
// Points `column` at the row `target` of a dictionary. Marked contractors that others hold are passed over: the answer names them.
Rows move(Server&, const Move&, const std::string& dictionary, const std::string& column);
// Who usually collects goods and documents for him, as it was saved; empty = nobody is named.
std::string usualReceiver(Server&, ref contractor);

}
