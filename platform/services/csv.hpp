// Tables as text files.
#pragma once
#include "platform/values/texts.hpp"

// The rows of a file in UTF-8 or windows-1250, without empty lines. Its first line tells the separator: a semicolon,
// a tab or a comma. Cells in double quotes may hold separators, line breaks and doubled quotes.
std::vector<std::vector<std::string>> parseCsv(text bytes);
// As a cell of such a file; a text can never be taken for a formula.
std::string csvCell(text cell, bool number);
