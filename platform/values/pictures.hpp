// Pictures: how values look and how typed texts become values.
//   s20 text cut to 20 · d17 date · t7 time · n-14_`2 amount: width 14, blanks between thousands, 2 places, "-" lets a minus be typed
//   n06 leading zeros · k##-###k mask: # digit, ? any character, the rest fixed; a closing b shows nothing for an empty value
#pragma once
#include "platform/values/fields.hpp"

std::string format(const Value&, text picture);  // never padded; an empty picture gives the plain text
// Why the typed text cannot be taken as the number, day or time that was meant, in words for the user; empty = it can.
std::string faultOf(text typed, text picture, const Type&);
Value parse(text typed, text picture, const Type&);  // an empty text, or one that is no number, day or time at all, gives 0
text defaultPicture(const Type&);
std::size_t widthOf(text picture);  // characters that a value takes at most, 0 = unknown
