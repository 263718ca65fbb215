// Printouts: PDF files in the user's documents folder, opened in the desktop's viewer.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

struct DokumentHandlowyV;

// Prints `report` ("QZ_WZ", "HX_Kontrahent" …) for the row `id`. With a group ("QZ_ZEST_DM" …) the user chooses between that
// and the list of the rows that PARAMETRYRPORTUG describes. A name ending in "_Dom" prints without a question.
// A name or number that no printout has is a programming error, and throws.
void WYBIERZ_RAPORT(text report, text group, ref id);
// What a customer is handed at the retail desk: with its prices, whatever its cashier may look at elsewhere.
void printForCustomer(ref commercialDocument);
// A printout by its number. `settings` 1 with id 0 opens only its settings.
void EXECRAP(int32 number, ref id, byte settings = 0);
// Offers to print every marked document of the kind. 1 = dealt with, 0 = the caller goes on to its own printout.
byte WYDRUKGRUPOWY(int32 kind);
std::string reportOf(const DokumentHandlowyV&);            // "QZ_ZEST_DH" for one that has no printout of its own
std::string ownOrPlainReportOf(const DokumentHandlowyV&);  // such a one comes out as a plain invoice or correction
void POLECENIEPRZELEWU(ref settlement);
std::string DRUKARKADOMYSLNA();
void EMAIL(int32 kind);  // one message to the marked contractors (120)
