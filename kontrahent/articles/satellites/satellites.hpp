// The lists that hang on the article in ART. They store their rows at once; request 6 only shows them.
#pragma once
#include "platform/values/numbers.hpp"

// Chooses the default units in ART.
void INNEJEDNOSTKIARTYKULU_BRW();
// Chooses the default barcode in ART.
void KODY_KRESKOWE_BRW();
// Leaves the catalogue index of the first one in ART.
void DEFINICJAZAMIENNIKOW();
// The components of the variant in PROW; 1 = something changed.
byte DefinicjaProduktu_Brw(ref variant);

// The form of the row in ARTW. A new one asks for its article first.
enum class LinkKind { sale = 1, packaging = 2 };
void Artykul_wiazany_upd(LinkKind);
