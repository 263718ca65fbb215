#pragma once

// What is left to pay, as lists show it and add it up. A settlement holds it without a sign: that of a document that lowers a debt, as
// most corrections do, is negative like its value. One in a currency is settled in it, whatever rounding has left in the base currency.
template <class Document> void presentRemainder(Document& document)
{
    if (document.DOK_WAL && document.POZOSTALO_WAL == 0) document.POZOSTALO = 0;
    if (document.WARTOSC_BRUTTO >= 0) return;
    document.POZOSTALO = -document.POZOSTALO;
    document.POZOSTALO_WAL = -document.POZOSTALO_WAL;
}
