// What the state columns of a warehouse document say.
#pragma once
#include "platform/tables/dokument_magazynowy.hpp"
#include <algorithm>

constexpr text openInForm = "Pozycje_Dokumentu_Magazynowego_Brw";  // key for ISKOO: a form of this program edits it

inline bool ofKind(const DokumentMagazynowy& document, std::initializer_list<text> kinds)
{
    return std::ranges::any_of(kinds, [&](text kind) { return document.RODZAJ_DOKUMENTU == kind; });
}

// A deferred receipt whose MW was deleted alone. Its goods are back where they came from.
inline bool hasLostItsSender(const DokumentMagazynowy& document)
{
    return document.RODZAJ_DOKUMENTU == "MP" && document.TRYBREJESTRACJI == Registration::deferred && document.ID_MAGAZYNU_DOCELOWEGO
           && !document.ID_MM;
}

inline bool isStocktaking(const DokumentMagazynowy& document) { return ofKind(document, {"REM", "BO", "RT", "BT"}); }

// The last correction of a chain is the document itself while nothing follows it.
inline bool isCorrected(const DokumentMagazynowy& document)
{
    return document.ID_OST_KOREKTY && document.ID_OST_KOREKTY != document.ID_DOK_MAGAZYNOWEGO;
}
