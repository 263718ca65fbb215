// Tables as text files.
#pragma once
#include "platform/values/texts.hpp"

// The rows of a file in UTF-8 or windows-1250, without empty lines. Its first line tells the separator: a semicolon,
// a tab or a comma. Cells in double quotes may hold separators, line breaks and doubled quotes.
std::vector<std::vector<std::string>> parseCsv(text bytes);
std::vector<std::string> csvCells(text line);  // of one line, parted by semicolons alone
// As a cell of such a file; a text can never be taken for a formula.
std::string csvCell(text cell, bool number);
// The same for a file that a spreadsheet will open: 0012 stays a text there, and does not become 12.
std::string spreadsheetCell(text cell, bool number);
// A long code that a spreadsheet has stored as a number, such as 5,90123E+12: its digits are lost.
bool isMangledCode(text cell);
