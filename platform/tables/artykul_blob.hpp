// A picture of an article, shared by all warehouses.
#pragma once
#include "platform/tables/record.hpp"

struct ArtykulBlob : Group {
    static constexpr auto table = "ARTYKUL_BLOB";
    COLUMN(ref,       ID_BLOBA, "key");
    COLUMN(Text<20>,  INDEKS_KATALOGOWY);
    COLUMN(byte,      DOMYSLNE);
    COLUMN(Text<255>, NAZWA_PLIKU);
    COLUMN(Blob,      ZDJECIE);
    static constexpr TableKey keys[] = {{"ARTYKUL_BLOB_INDEKS", "INDEKS_KATALOGOWY"}};
};
extern thread_local Buffer<ArtykulBlob> ARTB;
