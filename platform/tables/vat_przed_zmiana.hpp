// The VAT entries of a document as they were before the pending change.
#pragma once
#include "platform/tables/inter_dok_vat.hpp"

struct VatPrzedZmiana : Copy<InterDokVat> {
    static constexpr auto table = "VAT_PRZED_ZMIANA";
};
