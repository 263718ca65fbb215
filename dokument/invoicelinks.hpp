// What a commercial document is tied to: warehouse documents, its chain of advances, discount thresholds, a collective correction.
#pragma once
#include "platform/values/fields.hpp"

// Attaches warehouse documents to the document in DOKH, of the type in TYPDH; request 6 views. 1 = some were attached.
byte DOKUMENTYMAGDOKHANDL(byte request);
// What the discount thresholds give the sale in DOKH.
void INFO_PROGIRABATOWE_DOKHANDL();
// The documents that a collective correction corrects; under request 6 they can be opened.
void ListaDokHandlKorektyZbiorczej(ref correction, byte request);
