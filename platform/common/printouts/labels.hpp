// Sheets of labels as PDF files.
#pragma once
#include "platform/values/numbers.hpp"

void LPRNFROMDOCM(byte address);   // marked warehouse documents: 1 addresses, 0 a label for each piece of goods
void LPRNFROMDOCH(byte address);   // the same for commercial documents
void LPRNFROMORDER(byte address);  // and for orders
void LPRNFROMKART(byte address);   // 0 marked articles, 1 addresses of the marked contractors
