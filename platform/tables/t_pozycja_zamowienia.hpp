// An order position as it was before the pending change.
#pragma once
#include "platform/tables/pozycja_zamowienia.hpp"

struct TPozycjaZamowienia : Copy<PozycjaZamowienia> {
    static constexpr auto table = "T_POZYCJA_ZAMOWIENIA";
};
