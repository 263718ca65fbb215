// Amounts of an advance invoice by VAT rate: the advance, not its positions.
#pragma once
#include "platform/tables/record.hpp"

struct InterDokhVatFzal : Group {
    static constexpr auto table = "INTER_DOKH_VAT_FZAL";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, NETTO);
    COLUMN(Decimal<4>, VAT);
    static constexpr TableKey keys[] = {
        {"PK_INTER_DOKH_VAT_FZAL", "ID_DOKUMENTU_HANDLOWEGO, KOD_VAT", TableKey::Unique},
    };
};
