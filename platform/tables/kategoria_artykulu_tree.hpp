// A branch of the multi-level category tree.
#pragma once
#include "platform/tables/record.hpp"

struct KategoriaArtykuluTree : Group {
    static constexpr auto table = "KATEGORIA_ARTYKULU_TREE";
    COLUMN(ref,      ID_KATEGORII_TREE, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(Text<50>, NAZWA);
    COLUMN(int32,    POZIOM);       // 0 = top
    COLUMN(Text<30>, KOD_TREE);  // 3 characters a level
    COLUMN(int32,    ROZWIN_ZWIN);  // 1 open, -1 closed
    static constexpr TableKey keys[] = {
        {"KATEGORIA_ARTYKULU_TREE_IDMAGAZYNU_KOD_TREE", "ID_MAGAZYNU, KOD_TREE"},
    };
};
extern thread_local Buffer<KategoriaArtykuluTree> KATTREE;
