// A cost component as it was before the pending change.
#pragma once
#include "platform/tables/koszt_dok_handl.hpp"

struct TKosztDokHandl : Copy<KosztDokHandl> {
    static constexpr auto table = "T_KOSZT_DOK_HANDL";
};
