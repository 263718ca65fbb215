#include "platform/values/xml.hpp"

namespace {

constexpr struct {
    const char *plain, *written;
} entities[] = {{"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}, {"\r", "&#13;"}};

std::string unescaped(text written)
{
    std::string plain(written);
    for (auto it = std::rbegin(entities); it != std::rend(entities); ++it) plain = replaced(plain, it->written, it->plain);
    return plain;
}

}

std::string toXml(const Record& group)
{
    std::string xml = "<GRUPA>";
    for (std::size_t i = 0; i < group.size(); ++i) {
        std::string name(group.layout().columns[i].name), value = group.field(i).asText();
        for (auto& e : entities) value = replaced(value, e.plain, e.written);
        xml += value.empty() ? "<" + name + "/>" : "<" + name + ">" + value + "</" + name + ">";
    }
    return xml + "</GRUPA>";
}

void fromXml(text xml, const Record& group)
{
    for (std::size_t open; (open = xml.find('<')) != text::npos;) {
        xml.remove_prefix(open + 1);
        auto end = xml.find('>');
        if (end == text::npos) return;
        text name = xml.substr(0, end);
        xml.remove_prefix(end + 1);
        bool blank = name.ends_with('/');
        if (blank) name.remove_suffix(1);
        Field field = group.field(name);
        if (!field) continue;
        auto close = blank ? 0 : xml.find('<');
        if (close == text::npos) return;
        field.set(unescaped(xml.substr(0, close)));
    }
}
