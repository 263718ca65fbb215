// A document as it was before the pending change.
#pragma once
#include "platform/tables/dokument_magazynowy.hpp"

struct TDokumentMagazynowy : Copy<DokumentMagazynowy> {
    static constexpr auto table = "T_DOKUMENT_MAGAZYNOWY";
};
