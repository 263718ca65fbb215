// Purchase value of what a commercial document sold: that of its warehouse documents, so a correction bears the difference.
// The last document of a chain of advances also takes the issues that close the chain without an invoice of their own.
#pragma once
#include "platform/tables/record.hpp"

#define COST_OF_ISSUES(SIDE)                                                                                                               \
    "total(ifnull(d.KOSZT_" SIDE ", (select z.WARTOSC_ZAKUPU_" SIDE " from WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO z"                        \
    " where z.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO))) from DOKUMENT_MAGAZYNOWY d"
#define COST_OF_INVOICE(SIDE)                                                                                                              \
    "= (select " COST_OF_ISSUES(SIDE) " where d.ID_DOKUMENTU_HANDLOWEGO = a.ID_DOKUMENTU_HANDLOWEGO)"                                      \
                                      " + case when a.ID_FZAL_OST = a.ID_DOKUMENTU_HANDLOWEGO then (select " COST_OF_ISSUES(               \
                                          SIDE) " where d.ID_FZAL_ORG = a.ID_FZAL_ORG and +d.ID_DOKUMENTU_HANDLOWEGO is null) else 0 end"

struct WartoscZakupuDokumentuHandlowegoZal : Group {
    static constexpr auto table = "WARTOSC_ZAKUPU_DOKUMENTU_HANDLOWEGO_ZAL";
    static constexpr auto from = "from DOKUMENT_HANDLOWY a";
    COLUMN(ref,        ID_DOK_HANDLOWEGO,     "= a.ID_DOKUMENTU_HANDLOWEGO");
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_NETTO,  COST_OF_INVOICE("NETTO"));
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_BRUTTO, COST_OF_INVOICE("BRUTTO"));
};

#undef COST_OF_INVOICE
#undef COST_OF_ISSUES
