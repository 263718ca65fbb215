// The data collector, which is fed through a text file, and the telephone.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

void DCOLLFROMDOCM(text = "");    // positions of the marked warehouse documents
void DCOLLFROMDOCH(text = "1");   // of the marked commercial documents
void DCOLLFROMORDER(text = "1");  // of the marked orders
void DCOLLFROMKART(text = "1");   // marked articles

int32 ISDEFAULTPBX();  // 1 = calls can be made
void PBXFROMKONT(ref contractor, ref contact, text number, text ownNumber);
