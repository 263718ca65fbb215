// What a field refuses is told when it is left. A scan leaves it too, and need not tell the same again.
#pragma once

class Entry;

bool isRefusalTold(const Entry&);  // of the text that stands in the field
