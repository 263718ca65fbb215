// A contractor price group's exception for an article category.
#pragma once
#include "platform/tables/record.hpp"

struct CenaGrupy : Group {
    static constexpr auto table = "CENA_GRUPY";
    COLUMN(ref,        ID_KATEGORII);
    COLUMN(ref,        ID_GRUPY);
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<2>, UPUST);  // negative = discount
    static constexpr TableKey keys[] = {{"PK_CENA_GRUPY", "ID_KATEGORII, ID_GRUPY", TableKey::Unique}};
};
extern thread_local Buffer<CenaGrupy> CENGR;
