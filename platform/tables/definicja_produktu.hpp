// A component of a variant.
#pragma once
#include "platform/tables/record.hpp"

struct DefinicjaProduktu : Group {
    static constexpr auto table = "DEFINICJA_PRODUKTU";
    COLUMN(ref,        ID_DEFINICJI, "key");
    COLUMN(ref,        ID_ARTYKULU);  // the product
    COLUMN(ref,        ID_WARIANTU);
    COLUMN(ref,        ID_SKLADNIKA);  // an article
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, ILOSC);  // in the component's storage unit
    COLUMN(Decimal<6>, PRZELICZNIK);
    COLUMN(Text<1000>, OPIS);
    COLUMN(int32,      KOLEJNOSC);
    static constexpr TableKey keys[] = {{"DEFINICJA_PRODUKTU_WARIANT", "ID_WARIANTU, KOLEJNOSC"},
                                        {"DEFINICJA_PRODUKTU_IDART", "ID_ARTYKULU"}};
};
extern thread_local Buffer<DefinicjaProduktu> DEFP;
