// Lent packaging that a receipt has brought into stock as goods, so that the invoice for its RO can take them out.
#pragma once
#include "platform/tables/record.hpp"

struct OpakowaniaPrzyjete : Group {
    static constexpr auto table = "OPAKOWANIA_PRZYJETE";
    COLUMN(ref, ID_RO);
    COLUMN(ref, ID_PZ);
    static constexpr TableKey keys[] = {{"PK_OPAKOWANIA_PRZYJETE", "ID_RO, ID_PZ", TableKey::Unique}, {"OPAKOWANIA_PRZYJETE_PZ", "ID_PZ"}};
};
