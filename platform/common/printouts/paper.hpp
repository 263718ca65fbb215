// What a printout says, and the one layout that puts it on paper. Parts left empty take no room.
#pragma once
#include "platform/values/texts.hpp"

struct Paper {
    struct Fact {
        std::string name, value;
    };
    struct Party {
        std::string role, name, details;
    };
    struct Column {
        std::string header;
        enum Fit { Words, Code, Figure } fit = Code;  // words wrap in the room that codes and figures leave
    };
    using Line = std::vector<std::string>;
    struct Table {
        std::string caption;
        std::vector<Column> columns;
        std::vector<Line> lines;
        Line total;
    };

    std::string title, number, notice;  // notice: what the reader must not miss, such as "not approved"
    std::string barcode;
    std::vector<Fact> facts;
    std::vector<Party> parties;
    std::vector<Table> tables;  // one without a column of words stands at the right margin
    Fact total;
    std::vector<Fact> notes;
    std::vector<Fact> signatures;  // role and person
    bool landscape = false;        // the first paper of a file decides

    std::string heading() const { return number.empty() ? title : title + " " + number; }
};

// One PDF file; each paper starts a page and counts its own pages.
std::string pdfOf(const std::vector<Paper>&);
