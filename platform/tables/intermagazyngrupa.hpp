// A warehouse open to a group of users.
#pragma once
#include "platform/tables/record.hpp"

struct InterMagazynGrupa : Group {
    static constexpr auto table = "INTERMAGAZYNGRUPA";
    COLUMN(ref, ID_MAGAZYNU);
    COLUMN(ref, ID_GRUPY);
    static constexpr TableKey keys[] = {{"PK_INTERMAGAZYNGRUPA", "ID_MAGAZYNU, ID_GRUPY", TableKey::Unique}};
};
extern thread_local Buffer<InterMagazynGrupa> IMAGR;
