// Commercial documents: invoices, receipts and bills.
#pragma once
#include "platform/values/fields.hpp"

// 1 while a position of a farmer's invoice (FR) is edited.
extern constinit thread_local byte TrybKorektyFR;

void DOKUMENT_HANDLOWY_BRW();
// Adds (request 1), changes (2) or deletes (3) the document in DOKH; 11 invoices the marked warehouse documents.
void DOKUMENT_HANDLOWY_UPD_PRE();
// 0 keep it, 1 delete it with its warehouse documents, 2 delete it alone.
byte POTWIERDZUSUWANIEDOKHANDL();
// Approval of receipts deferred in time: 1 warehouse receipts, 2 purchase documents.
void MP_OdlozoneWCzasie(byte kind);
// The user compares the VAT of the purchase in DOKH with the supplier's document; response 1 = it agrees.
void KONTROLAVATZPZ(ref commercialDocument);

// Whether a scanned position of a warehouse (family 1) or commercial (4) document skips its form, and with what quantity.
void PodajIloscSzybkiejSprzedazy(byte family, byte& quick, decimal& quantity);

// The form: request 1 new, 2 change, 6 view, 11 resume; kind "s" sale, "z" purchase. Response 1 = saved, and in DOKH.
void DOKUMENT_HANDLOWY_UPD(int16 request, int16 mode = 0, text kind = "");
