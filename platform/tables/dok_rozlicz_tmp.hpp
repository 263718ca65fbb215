// Amount of a linked payment that settles a document.
#pragma once
#include "platform/tables/record.hpp"

struct DokRozliczTmp : Group {
    static constexpr auto table = "DOK_ROZLICZ_TMP";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,        ID_ROZRACHUNKU);
    COLUMN(Decimal<2>, KWOTA);
    static constexpr TableKey keys[] = {
        {"PK_DOK_ROZLICZ_TMP", "ID_DOKUMENTU_HANDLOWEGO, ID_ROZRACHUNKU", TableKey::Unique},
    };
};
