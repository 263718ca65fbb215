// The same for the EU kinds.
#pragma once
#include "platform/tables/inter_dokh_vat_ue.hpp"

struct TInterDokhVatUe : Copy<InterDokhVatUe> {
    static constexpr auto table = "T_INTER_DOKH_VAT_UE";
};
