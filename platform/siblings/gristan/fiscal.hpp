// The fiscal printer and its cash drawer. The printer writes its slips to text files and shows them.
#pragma once
#include "platform/values/numbers.hpp"

void XFPRNSETHWND(int32 window);  // owner of its messages; 0 may always be passed, here and below
void OPENDRAWER();

// Approved commercial documents. 0 = not printed.
int32 XPRINTFISCALBILL(int32 window, ref document);
int32 XPRINTFISCALINVOICE(int32 window, ref document);
void FPRNFROMDOCH(int32 = 0);  // the marked receipts
