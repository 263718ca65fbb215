// The form of a type of warehouse document, for lists other than its dictionary (pickers.hpp).
#pragma once

void TYP_DOKUMENTU_MAGAZYNOWEGO_UPD();  // TYPDMAG; asks for no right
