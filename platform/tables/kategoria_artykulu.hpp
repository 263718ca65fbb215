// An article category.
#pragma once
#include "platform/tables/record.hpp"

struct KategoriaArtykulu : Group {
    static constexpr auto table = "KATEGORIA_ARTYKULU";
    COLUMN(ref,      ID_KATEGORII, "key");
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(Text<50>, NAZWA);
    COLUMN(byte,     DOMYSLNA);
    COLUMN(Text<3>,  KOD_VAT);
    COLUMN(Text<3>,  KOD_VAT_ZAK);
    COLUMN(Text<10>, MASKA_I_KATALOG);  // index templates, '#' = running number
    COLUMN(Text<10>, MASKA_I_HANDL);
    COLUMN(ref,      ID_DOMYSLNEJ_CENY);
    static constexpr TableKey keys[] = {{"KATEGORIA_ARTYKULU_IDMAG_NAZWA", "ID_MAGAZYNU, NAZWA"}};
};
extern thread_local Buffer<KategoriaArtykulu> KATART;
