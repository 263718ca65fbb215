// A group as XML text: <GRUPA><NAZWA>karton</NAZWA>…</GRUPA>, one element a field.
#pragma once
#include "platform/values/fields.hpp"

std::string toXml(const Record&);
void fromXml(text xml, const Record&);  // unknown fields are ignored, missing ones keep their content
