// Commercial documents for an outside accounting program: a CSV file in the documents folder, with a line for each VAT rate
// of each approved document.
#pragma once

void EKSPORTDOQUIVELA();  // the marked ones
void EKSPORTDOTOLVOA();   // those that PARAMETRYRPORTUG describes
