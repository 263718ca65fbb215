#include "platform/services/documentrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"

namespace {

bool seesPurchasePrices(ref warehouse)
{
    return POBIERZUPRAWNIENIE("ArtykCenOZ", warehouse) && POBIERZUPRAWNIENIE("CenyDokMagOglCenZak", warehouse);
}

bool seesIssuePrices(ref warehouse) { return POBIERZUPRAWNIENIE("CenyDokMagOglCenSpr", warehouse); }

}

bool maySee(const DokumentMagazynowy& document)
{
    if (document.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA) return true;
    return POBIERZUPRAWNIENIE("ODokMag", document.ID_MAGAZYNU, document.ID_TYPU)
           && !DOSTEPDOWLASNYCHDOKUMENTOW("ODokMag", document.ID_MAGAZYNU, document.ID_TYPU);
}

bool maySeePrices(const DokumentMagazynowy& document)
{
    const bool issue = document.ROZCHOD == 1, atPurchasePrices = document.PRZYCHOD == 1 || (issue && document.WYCENA == "Z");
    return (!atPurchasePrices || seesPurchasePrices(document.ID_MAGAZYNU)) && (!issue || seesIssuePrices(document.ID_MAGAZYNU));
}

bool maySee(const DokumentHandlowy& document)
{
    return POBIERZUPRAWNIENIE("ODokHandl") && (document.ID_UZYTKOWNIKA == GLO::ID_UZYTKOWNIKA || !DOSTEPDOWLASNYCHDOKUMENTOW("ODokHandl"));
}

bool maySeePrices(const DokumentHandlowy& document)
{
    return POBIERZUPRAWNIENIE("PodglCen") && (document.TYP_DOKUMENTU == "s" || POBIERZUPRAWNIENIE("ArtykCenOZ", document.ID_MAGAZYNU));
}

bool maySeeAllPrices(ref warehouse) { return seesPurchasePrices(warehouse) && seesIssuePrices(warehouse); }

std::string pricesVisible()
{
    std::string condition = "1=1";
    for (auto [warehouse] : database().select<ref>("select ID_MAGAZYNU from MAGAZYN")) {
        if (!seesPurchasePrices(warehouse))
            condition += sqlText(" and not (A.ID_MAGAZYNU={} and (A.PRZYCHOD=1 or (A.ROZCHOD=1 and A.WYCENA='Z')))", warehouse);
        if (!seesIssuePrices(warehouse)) condition += sqlText(" and not (A.ID_MAGAZYNU={} and A.ROZCHOD=1)", warehouse);
    }
    return condition;
}

bool maySeeSalePrices(ref warehouse)
{
    return POBIERZUPRAWNIENIE("ArtykCenSprz", warehouse) && POBIERZUPRAWNIENIE("ArtykCenSprzKP", warehouse);
}
