// VAT table of a document.
#pragma once
#include "platform/tables/record.hpp"

struct InterDokhVat : Group {
    static constexpr auto table = "INTER_DOKH_VAT";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, NETTO);
    COLUMN(Decimal<4>, VAT);
    COLUMN(byte,       CZY_MODYFIKOWANO);  // 1 = changed by the user
    COLUMN(Decimal<4>, NETTO_WAL);
    COLUMN(Decimal<4>, VAT_WAL);
    COLUMN(Decimal<2>, PODSTAWA);  // stands for what the positions gave: amounts typed for other positions are void
    static constexpr TableKey keys[] = {
        {"PK_INTER_DOKH_VAT", "ID_DOKUMENTU_HANDLOWEGO, KOD_VAT", TableKey::Unique},
    };
};
extern thread_local Buffer<InterDokhVat> INTHV;
