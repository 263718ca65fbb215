// The parts of the generator of serial documents.
#pragma once
#include "platform/values/fields.hpp"

namespace serial {
enum Recipients : byte { ofTemplate = 0, chosenOne = 1, markedOnes = 2, ofLists = 3 };

struct Options {
    byte recipients = ofTemplate;
    std::vector<ref> contractors;  // the chosen one, or those that were marked in the picker
    byte currentPrices = 0;
    date day;
    byte skipIssued = 1, pay = 0;
};
}

void GENERUJDOKSERYJNE_SRC(const serial::Options&);  // from the marked templates, under a progress window
void ListyKontrahentowDokSer();                      // the lists of contractors of the marked templates
