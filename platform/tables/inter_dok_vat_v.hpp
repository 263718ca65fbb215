// Tax points of a document.
#pragma once
#include "platform/tables/inter_dok_vat.hpp"

struct InterDokVatV : InterDokVat {
    static constexpr auto table = "INTER_DOK_VAT_V";
    static constexpr auto from = "from INTER_DOK_VAT a";
};
