#pragma once

// A settlement holds what is left without a sign. That of a document that lowers a debt, as most corrections do, is shown and added up
// like its value: negative.
template <class Document> void giveSignToRemainder(Document& document)
{
    if (document.WARTOSC_BRUTTO >= 0) return;
    document.POZOSTALO = -document.POZOSTALO;
    document.POZOSTALO_WAL = -document.POZOSTALO_WAL;
}
