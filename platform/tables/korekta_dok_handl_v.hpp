// Corrections of commercial documents.
#pragma once
#include "platform/tables/dokument_handlowy.hpp"

struct KorektaDokHandlV : DokumentHandlowyV {
    static constexpr auto table = "KOREKTA_DOK_HANDL_V";
    static inline const std::string from = std::string(DokumentHandlowyV::from) + " where a.DOK_KOREKTY = 1";
};
extern thread_local Buffer<KorektaDokHandlV> KORV;
