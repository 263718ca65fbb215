// A price column used by a category.
#pragma once
#include "platform/tables/record.hpp"

struct CenaKategorii : Group {
    static constexpr auto table = "CENA_KATEGORII";
    COLUMN(ref,        ID_KATEGORII);
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<2>, NARZUT);
    static constexpr TableKey keys[] = {{"PK_CENA_KATEGORII", "ID_KATEGORII, ID_CENY", TableKey::Unique}};
};
extern thread_local Buffer<CenaKategorii> CENK;
