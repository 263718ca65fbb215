// Reading and writing XML. A group is an element with one child a field: <GRUPA><NAZWA>karton</NAZWA>…</GRUPA>.
#pragma once
#include "platform/values/foreign.hpp"
#include <memory>

namespace pugi {
struct xml_node_struct;
}

// An element; it keeps its whole document alive. Names are compared without regard to letter case.
// One that was not found is false, and has no children and no content.
class Xml {
public:
    // The root of a file in UTF-8, UTF-16, ISO-8859-2 or windows-1250. Throws BadFile, naming the line.
    static Xml parse(text bytes);
    explicit Xml(text root);  // of a new document

    explicit operator bool() const { return node; }
    std::string name() const;
    bool is(text name) const;
    std::vector<Xml> children(text name = {}) const;  // without a name all of them
    Xml child(text name) const;
    std::string content() const;         // as it stands, with its blanks
    std::string value(text name) const;  // of that attribute, else of that child; trimmed
    int line() const;
    BadFile fault(text what) const;  // "Wiersz 12: what", to be thrown

    // Trimmed. Each throws BadFile for a value that its field cannot hold; a field that the element lacks keeps its content.
    void read(text name, const Field&) const;
    void read(const Record&) const;

    Xml add(text name, text content = {}) const;  // answers the new child
    Xml add(text name, const Record&) const;
    void addFields(const Record&) const;
    void setAttribute(text name, text value) const;
    std::string asFile() const;  // the whole document, declared as UTF-8 and indented
    std::string asLine() const;  // this element alone

private:
    struct Document;
    Xml(std::shared_ptr<Document> document, pugi::xml_node_struct* node) : document(std::move(document)), node(node) {}
    std::shared_ptr<Document> document;
    pugi::xml_node_struct* node;
};

// Criteria as the program keeps them for itself. Unknown fields are ignored; missing and unreadable ones keep their content.
std::string toXml(const Record&);
void fromXml(text xml, const Record&);
