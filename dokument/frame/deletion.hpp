// What hangs on a document that is about to be deleted: every list asks here.
#pragma once
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

struct HangingOn {
    bool fiscal = false;         // a fiscal printer has printed the commercial document, so that stays
    std::string others;          // what else the commercial document bears, when one warehouse document goes
    std::string orders;          // for which somebody has chosen goods that the warehouse documents have brought
    std::vector<ref> packaging;  // what was lent with the warehouse documents, on an RO each
};
HangingOn hangingOn(const DokumentMagazynowy&);
HangingOn hangingOn(const DokumentHandlowy&);

// After the deletion, as the RO may go too.
void offerDeletingPackaging(const std::vector<ref>&);
