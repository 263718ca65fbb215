// Tables in dBase files, as bytes: reading and writing the file is the caller's.
#pragma once
#include "platform/values/foreign.hpp"

struct DbaseTable {
    enum Type : char { Characters = 'C', Number = 'N', Day = 'D', Logical = 'L' };
    enum class Letters { Windows1250, Latin2, Mazovia };  // Latin2 is code page 852
    struct Column {
        std::string name;  // at most 10 characters
        Type type = Characters;
        int width = 1, places = 0;
    };
    // Texts are UTF-8 without trailing blanks, numbers doubles, days their day numbers. A logical is its one character, as a text.
    using Line = std::vector<Value>;

    std::vector<Column> columns;
    std::vector<Line> lines;
    std::vector<int> recordNumbers;  // of the lines that were read, from 1; deleted records are skipped

    // The header's mark of a code page decides before `unmarked`. Throws BadFile for a cut or scrambled file, and for a number
    // or day that is none; with `wanted` only those columns are read, so only they must be sound.
    static DbaseTable parse(text bytes, Letters unmarked = Letters::Windows1250, const std::vector<text>& wanted = {});
    // A text too long for its column is cut; a number too wide throws BadFile.
    std::string bytes(Letters = Letters::Windows1250) const;

    int find(text name) const;                  // -1 = no such column
    Value value(const Line&, text name) const;  // NULL when there is no such column
};
