// A document as it was before the pending change.
#pragma once
#include "platform/tables/dokument_handlowy.hpp"

struct TDokumentHandlowy : Copy<DokumentHandlowy> {
    static constexpr auto table = "T_DOKUMENT_HANDLOWY";
    COLUMN(byte, PUNKTY_JAK_DZIS);  // 1 = it had just the loyalty points that the terms of the day give for it
};
