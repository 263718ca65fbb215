#include "platform/vestran/documentrights.hpp"
#include "platform/kadris/tables/dokument_magazynowy.hpp"
#include "platform/kadris/tables/globals.hpp"
#include "platform/vestran/rights.hpp"

bool maySee(const DokumentMagazynowy& document)
{
    if (document.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA) return true;
    return POBIERZUPRAWNIENIE("ODokMag", document.ID_MAGAZYNU, document.ID_TYPU)
        && !DOSTEPDOWLASNYCHDOKUMENTOW("ODokMag", document.ID_MAGAZYNU, document.ID_TYPU);
}

bool maySeePrices(const DokumentMagazynowy& document)
{
    const auto may = [&](text code) { return POBIERZUPRAWNIENIE(code, document.ID_MAGAZYNU); };
    const bool issue = document.ROZCHOD == 1, atPurchasePrices = document.PRZYCHOD == 1 || (issue && document.WYCENA == "Z");
    if (atPurchasePrices && !(may("ArtykCenOZ") && may("CenyDokMagOglCenZak"))) return false;
    return !issue || may("CenyDokMagOglCenSpr");
}
