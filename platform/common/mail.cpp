#include "platform/common/mail.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/texts.hpp"
#include "platform/values/address.hpp"

namespace {

std::string recipients(text addresses) { return percentEncoded(replaced(REPLACEALLSPACE(addresses), ";", ","), "@,"); }

}

void TORVANMAIL(byte, text to, text subject, text message, text copy, text attachment, text, int32)
{
    const std::pair<const char*, std::string> headers[] = {
        {"subject=", percentEncoded(subject)},
        {"body=", percentEncoded(message)},
        {"cc=", recipients(copy)},
        {"attach=", percentEncoded(attachment)},
    };
    std::string query;
    for (const auto& [name, value] : headers)
        if (!value.empty()) query += (query.empty() ? "?" : "&") + (name + value);
    display().openOutside("mailto:" + recipients(to) + query);
}
