// Changing how documents are numbered.
#pragma once
#include "platform/procedures/numbering/numbering.hpp"

namespace numbering {
inline constexpr std::size_t longestNumber = 30;

std::string faultOf(const Format&);                      // why it would give two documents one number; empty = it would not
void setFormat(Server&, const Subject&, const Format&);  // the one that formatOf finds, else the company's
int nextFigure(Server&, const Subject&, const Format&);
void setNextFigure(Server&, const Subject&, const Format&, int figure);
}
