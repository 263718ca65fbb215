#include "platform/values/xml.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <pugixml.hpp>
#include <sstream>
#include <unicode/unistr.h>

struct Xml::Document {
    std::string source;  // in UTF-8, to count its lines
    pugi::xml_document tree;

    int lineAt(std::ptrdiff_t offset) const
    {
        return 1 + int(std::count(source.begin(), source.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(source)), '\n'));
    }
};

namespace {
using Node = pugi::xml_node;

std::string decoded(text bytes, const char* encoding)
{
    std::string converted;
    return icu::UnicodeString(bytes.data(), int32(bytes.size()), encoding).toUTF8String(converted);
}

// The bytes decide before the declaration does: programs declare what they do not write.
std::string inUtf8(text bytes)
{
    if (bytes.starts_with(text("<\0", 2))) return decoded(bytes, "UTF-16LE");
    if (bytes.starts_with(text("\0<", 2))) return decoded(bytes, "UTF-16BE");
    const text declaration = bytes.starts_with("<?") ? bytes.substr(0, bytes.find('>')) : "";
    return !isUtf8(bytes) && declaration.find("8859-2") != text::npos ? decoded(bytes, "ISO-8859-2") : fromUtf8OrWindows1250(bytes);
}

// A numeric entity may name what is no character.
std::string soundText(text value) { return isUtf8(value) ? std::string(value) : decoded(value, "UTF-8"); }

// XML cannot carry control characters.
std::string writable(text value)
{
    std::string kept(value);
    std::erase_if(kept, [](unsigned char c) { return c < ' ' && c != '\t' && c != '\n' && c != '\r'; });
    return kept;
}

std::string trimmed(text value)
{
    constexpr text blanks = " \t\r\n";
    const std::size_t first = value.find_first_not_of(blanks);
    return first == text::npos ? std::string() : std::string(value.substr(first, value.find_last_not_of(blanks) + 1 - first));
}

bool sameName(text a, text b)
{
    return std::ranges::equal(a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

pugi::xml_attribute attributeOf(Node node, text name)
{
    return node.find_attribute([&](pugi::xml_attribute one) { return sameName(one.name(), name); });
}

// A parser reads a bare carriage return as a line feed.
std::string keepingReturns(const std::ostringstream& written) { return replaced(written.str(), "\r", "&#13;"); }
}

Xml Xml::parse(text bytes)
{
    auto document = std::make_shared<Document>();
    document->source = inUtf8(bytes);
    const auto result = document->tree.load_buffer(document->source.data(), document->source.size(),
                                                   pugi::parse_default | pugi::parse_ws_pcdata_single, pugi::encoding_utf8);
    if (!result) throw BadFile(fmt::format("Plik jest uszkodzony lub niekompletny (wiersz {})!", document->lineAt(result.offset)));
    return {document, document->tree.document_element().internal_object()};
}

Xml::Xml(text root) : document(std::make_shared<Document>()), node(document->tree.append_child(std::string(root).c_str()).internal_object())
{}

std::string Xml::name() const { return Node(node).name(); }
bool Xml::is(text wanted) const { return sameName(Node(node).name(), wanted); }

std::vector<Xml> Xml::children(text wanted) const
{
    std::vector<Xml> found;
    for (Node one : Node(node).children())
        if (one.type() == pugi::node_element && (wanted.empty() || sameName(one.name(), wanted)))
            found.push_back({document, one.internal_object()});
    return found;
}

Xml Xml::child(text wanted) const
{
    return {document, Node(node).find_child([&](Node one) { return sameName(one.name(), wanted); }).internal_object()};
}

std::string Xml::content() const
{
    std::string all;
    for (Node part : Node(node).children()) all += part.value();
    return soundText(all);
}

std::string Xml::value(text wanted) const
{
    const auto attribute = attributeOf(Node(node), wanted);
    return trimmed(attribute ? soundText(attribute.value()) : child(wanted).content());
}

int Xml::line() const { return document->lineAt(Node(node).offset_debug()); }
BadFile Xml::fault(text what) const { return BadFile(fmt::format("Wiersz {}: {}", line(), what)); }

void Xml::read(text wanted, const Field& field) const
{
    constexpr std::size_t longestShown = 40;
    const Xml holder = attributeOf(Node(node), wanted) ? *this : child(wanted);
    if (!holder) return;
    if (const std::string written = value(wanted); !setForeign(field, written))
        throw holder.fault(fmt::format("niepoprawna wartość \"{}\" pola {}!", cut(written, longestShown), wanted));
}

void Xml::read(const Record& group) const
{
    for (std::size_t i = 0; i < group.size(); ++i) read(group.layout().columns[i].name, group.field(i));
}

Xml Xml::add(text named, text held) const
{
    Node made = Node(node).append_child(std::string(named).c_str());
    if (!held.empty()) made.text().set(writable(held).c_str());
    return {document, made.internal_object()};
}

Xml Xml::add(text named, const Record& group) const
{
    Xml made = add(named);
    made.addFields(group);
    return made;
}

void Xml::addFields(const Record& group) const
{
    for (std::size_t i = 0; i < group.size(); ++i) {
        const Field field = group.field(i);
        add(group.layout().columns[i].name, field.type().kind == Kind::Date ? isoDate(field.asNumber()) : field.asText());
    }
}

void Xml::setAttribute(text named, text held) const
{
    Node(node).remove_attribute(attributeOf(Node(node), named));
    Node(node).append_attribute(std::string(named).c_str()).set_value(writable(held).c_str());
}

std::string Xml::asFile() const
{
    std::ostringstream written;
    written << "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n";
    document->tree.print(written, "  ", pugi::format_indent, pugi::encoding_utf8);
    return keepingReturns(written);
}

std::string Xml::asLine() const
{
    std::ostringstream written;
    Node(node).print(written, "", pugi::format_raw, pugi::encoding_utf8);
    return keepingReturns(written);
}

std::string toXml(const Record& group)
{
    const Xml root("GRUPA");
    root.addFields(group);
    return root.asLine();
}

void fromXml(text xml, const Record& group)
{
    if (CLIP(xml).empty()) return;
    for (const Xml& element : Xml::parse(xml).children())
        if (const Field field = group.field(element.name())) setForeign(field, element.content());
}
