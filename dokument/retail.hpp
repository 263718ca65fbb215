// Retail sale, linked sale and returnable packaging.
#pragma once
#include "platform/values/family.hpp"
#include "platform/values/fields.hpp"

// The retail desk: one receipt after another, until the cashier leaves.
void SPRZEDAZDETALICZNA();

enum class Linked : byte { articles = 0, packaging = 1 };
enum class LinkedOutcome : byte { nothingAdded = 0, added = 1, nothingLinked = 2 };
// Proposes what is linked with the articles of a document's positions.
LinkedOutcome SprzedazWiazana(DocumentFamily, date day, Linked, ref commercialDocument, ref warehouseDocument, ref contractor);
// Picker of a document of the contractor to link with a packaging settlement; leaves it in DOKMAG1.
void Wybierz_DokMag_brw(text number, ref document, ref contractor);
// Invoices the packaging of the marked RO documents; 1 = done.
byte FAKTURUJRO(int32 marks);

// Issues or corrects the RO document for the packaging of the marked documents.
void WYSTAWRODOZAZNACZONYCHDOK(byte marks);
// Open the documents that the server generated and left for the user to approve.
void ZATWIERDZENIEDOK(DocumentFamily);
void ZATWIERDZENIEDOKMAG();
void ZATWIERDZENIEDOKHANDL();

// Takes packaging back on an RO document, a new one when `document` is 0. 1 = saved.
byte ZWROTOPAKOWAN(ref document, ref contractor, ref employee);
