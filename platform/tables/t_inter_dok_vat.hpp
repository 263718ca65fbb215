// Register entries as they were before a recalculation.
#pragma once
#include "platform/tables/inter_dok_vat.hpp"

struct TInterDokVat : Copy<InterDokVat> {
    static constexpr auto table = "T_INTER_DOK_VAT";
};
