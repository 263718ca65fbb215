// Replaces every occurrence, and keeps the blanks that this leaves at the end.
#include "platform/engine/server.hpp"

namespace {

std::string replaceAll(Server&, std::string whole, std::string searched, std::string replacement)
{
    return replaced(whole, searched, replacement);
}
const ScalarFunction registered{"HX_Func_ReplaceAll", replaceAll};

}
