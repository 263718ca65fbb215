// A position as it was before the pending change.
#pragma once
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

struct TPozycjaMag : Copy<PozycjaDokumentuMagazynowego> {
    static constexpr auto table = "T_POZYCJA_MAG";
};
