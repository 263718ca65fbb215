// The value of a warehouse document in a list's row, for those who may see its prices.
#pragma once
#include "platform/kadris/withheld.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace document_list {

inline void hideForbiddenValues(Row& row, DokumentMagazynowy& document)
{
    if (!maySeePrices(document)) withhold(row, {document.WARTOSC_NETTO, document.WARTOSC_BRUTTO});
}

}
