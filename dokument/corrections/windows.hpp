// The windows behind the two entries to corrections.
#pragma once
#include "platform/values/fields.hpp"

// The corrections of the warehouse document that begins their chain; it stands in DOKMAG. True = the user has marked them all.
bool KOREKTADOKMAG_BRW();
// The form of a warehouse correction, which it reads into DOKMAG. Request 1 adds one to the chain of `document`; 2 changes
// `document`, or resumes it when the user left it open; 6 views it. Response 1 = approved.
void KOREKTADOKMAG2_UPD(byte request, ref document);

// The same for the commercial document in DOKH.
bool KOREKTA_BRW();
void KOREKTA_UPD(byte request);
