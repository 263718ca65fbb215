// Retail sale, linked sale and returnable packaging.
#pragma once
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"

// The retail desk: one receipt after another, until the cashier leaves.
void SPRZEDAZDETALICZNA();

// Proposes the linked articles (packaging 0) or the packaging (1) for a document's positions.
// 1 = positions were added, 2 = nothing is linked.
byte SprzedazWiazana(DocumentFamily, date day, byte packaging, ref commercialDocument, ref warehouseDocument, ref contractor);
// Picker of a document of the contractor to link with a packaging settlement; leaves it in DOKMAG1.
void Wybierz_DokMag_brw(text number, ref document, ref contractor);
// Invoices the packaging of the marked RO documents; 1 = done.
byte FAKTURUJRO(int32 marks);

// Issues or corrects the RO document for the packaging of the marked documents.
void WYSTAWRODOZAZNACZONYCHDOK(byte marks);
// Open the documents that the server generated and left for the user to approve; kind 1 = warehouse documents.
void ZATWIERDZENIEDOK(byte kind);
void ZATWIERDZENIEDOKMAG();
void ZATWIERDZENIEDOKHANDL();

// Takes packaging back on an RO document, a new one when `document` is 0. 1 = saved.
byte ZWROTOPAKOWAN(ref document, ref contractor, ref employee);
