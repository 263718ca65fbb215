// Orders and their realization into documents.
#pragma once
#include "platform/values/fields.hpp"

// A realization that the order list started and the form of a new document carries on.
struct Realization : Group {
    COLUMN(byte,      WYSTAWDM);                     // 1 = into a warehouse document
    COLUMN(byte,      WYSTAWDH);                     // 1 = into a commercial document
    COLUMN(ref,       ID_TYPU_DMH);                  // type of that document
    COLUMN(ref,       ID_ZAM_REALIZ);
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(byte,      FZAL);                         // 1 = advance invoice
    COLUMN(Text<500>, UWAGI);                        // to be added to the document's remarks
    COLUMN(ref,       ID_RACHUNKU);
    COLUMN(byte,      FWAL_KRAJOWA);
    COLUMN(byte,      ODWROTNY);
};
extern Realization RELZAM;
// 1 = the user wants to see what is left of the order once the document is saved.
extern constinit thread_local byte PokazNiezrealizowanePozycje;

void ZAMOWIENIE_BRW();
// Realizes an order of the contractor into a warehouse (kind 1) or commercial (2) document; direction 1 issue, 2 receipt.
// Answers the order, 0 = nothing realized.
ref REALIZACJAZAMOWIEN(ref document, date day, byte kind, ref contractor, byte direction, byte mode = 0);
// Positions of the order in ZAM, or of the marked orders when its id is not above 0; mode 1 = those not yet realized.
void WYBOR_POZ_ZAM_DO_REALIZACJI(byte mode);
// The clipboard of positions; kind "DM", "DH" or "ZAM". Response 1 = positions were moved.
void SCHOWEKPOZYCJI(text mode, ref document = 0, text kind = "");

// The form of the order in ZAM; request 6 views.
void ZAMOWIENIE_UPD();
