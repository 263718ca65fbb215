// A further barcode of an article.
#pragma once
#include "platform/tables/record.hpp"

struct KodKreskowy : Group {
    static constexpr auto table = "KOD_KRESKOWY";
    COLUMN(Text<20>,   KOD_KRESKOWY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_JEDNOSTKI);      // none = that which the document takes by itself
    COLUMN(Decimal<4>, DOM_ILOSC);  // default quantity, in that unit
    COLUMN(Text<1000>, OPIS);
    COLUMN(byte,       PRZENOS_OPIS);  // 1 = the description goes onto positions
    COLUMN(Text<1000>, OPIS_CD);
    static constexpr TableKey keys[] = {
        {"PK_KOD_KRESKOWY", "ID_MAGAZYNU, KOD_KRESKOWY", TableKey::Unique},
        {"KOD_KRESKOWY_IDART", "ID_ARTYKULU, KOD_KRESKOWY"},
    };
    static constexpr const char* triggers[] = {
        "KOD_KRESKOWY_DELETED after delete on KOD_KRESKOWY begin"
        " update ARTYKUL set KOD_KRESKOWY = '' where ID_ARTYKULU = old.ID_ARTYKULU and KOD_KRESKOWY = old.KOD_KRESKOWY; end",
        "KOD_KRESKOWY_CHANGED after update of KOD_KRESKOWY on KOD_KRESKOWY when old.KOD_KRESKOWY <> new.KOD_KRESKOWY begin"
        " update ARTYKUL set KOD_KRESKOWY = new.KOD_KRESKOWY where ID_ARTYKULU = old.ID_ARTYKULU and KOD_KRESKOWY = old.KOD_KRESKOWY; end",
    };
};
extern thread_local Buffer<KodKreskowy> KODKRES;
