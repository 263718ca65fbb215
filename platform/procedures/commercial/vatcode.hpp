// The VAT code that a new position of a commercial document starts with.
#pragma once
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace invoices {
inline std::string vatCodeFor(const DokumentHandlowy& h, text signature, const Artykul& a, bool buyerPaysVat)
{
    if (h.TYP_DOKUMENTU == "s") {
        if (a.ODWROTNY == 1 && h.ODWROTNY == 1 && buyerPaysVat) return "--";
        return h.DOK_WAL == 1 && h.DOK_WAL_KRAJOWY == 0 && a.DOMYSLNY_VAT_ZA_GRANICA == 0 ? "0" : CLIP(a.VAT_SPRZEDAZY);
    }
    if (h.DOK_WAL == 1 && !same(signature, "FZUE")) return a.VAT_SPRZEDAZY;
    if (h.DOK_WAL == 1 && h.TROJSTRONNY_UE == 1) return "0";
    if (same(signature, "FR") && a.RODZAJ != "Opakowanie") return h.DATA_WYSTAWIENIA >= dateOf(2011, 1, 1) ? "7" : "6";
    return a.VAT_ZAKUPU;
}
}
