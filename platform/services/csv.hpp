// Tables as text files.
#pragma once
#include "platform/values/texts.hpp"

struct CsvRow {
    std::size_t line;  // of the file, where it begins
    std::vector<std::string> cells;
};
// The rows of a file in UTF-8 or windows-1250, without empty ones. Cells in double quotes may hold separators, line breaks and
// doubled quotes. Without a separator the first line tells it: a semicolon, a tab or a comma.
std::vector<CsvRow> csvRows(text bytes, char separator = '\0');
std::vector<std::vector<std::string>> parseCsv(text bytes);
// Of a file whose columns have fixed places, so that a comma belongs to the numbers. A first row without any digit only names them.
std::vector<CsvRow> csvRecords(text bytes);
// As a cell of such a file; a text can never be taken for a formula.
std::string csvCell(text cell, bool number);
// The same for a file that a spreadsheet will open: 0012 stays a text there, and does not become 12.
std::string spreadsheetCell(text cell, bool number);
// For a partner's or a device's program that parts a line at every semicolon: the text has none.
std::string simpleCell(text cell);
// A long code that a spreadsheet has stored as a number, such as 5,90123E+12: its digits are lost.
bool isMangledCode(text cell);
