// Texts, numbers and days as the files of other programs hold them. Nothing in such a file is trusted.
#pragma once
#include "platform/values/fields.hpp"
#include <optional>

// What is wrong with a file, and where, in words for the user.
struct BadFile : std::runtime_error {
    using runtime_error::runtime_error;
};

bool isUtf8(text);
std::string fromUtf8OrWindows1250(text bytes);  // without a byte order mark

// These give nothing for what is no such value, and 0 for an empty text.
std::optional<decimal> foreignNumber(text);  // comma or point, blanks between the digits; at most 15 digits before the point
std::optional<decimal> foreignPrice(text);   // the same, not below 0 and under a milliard
std::optional<date> foreignDate(text);       // 2014-12-31, 31.12.2014, 20141231 or a day's number

// By the field's kind. False, and the field stays as it was, when the text is no such value or the field cannot hold it.
bool setForeign(const Field&, text);
