// The VAT table as it was before a recalculation.
#pragma once
#include "platform/tables/inter_dokh_vat.hpp"

struct TInterDokhVat : Copy<InterDokhVat> {
    static constexpr auto table = "T_INTER_DOKH_VAT";
};
