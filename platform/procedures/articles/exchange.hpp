// An article as the position exchange file of another installation describes it.
#pragma once
#include "platform/engine/server.hpp"

namespace articles {
enum ExchangedKind { exchangedGoods = 1, exchangedService = 2, exchangedPackaging = 3 };  // any other is a product
std::string exchangedVatCode(decimal rate);                                               // -1 is ZW, -2 is NP
}

// Finds the article by its catalogue index or adds it, with its unit and category. Answers its id, 1 when its barcode was left out
// because another article has it, and the unit's whole abbreviation. The columns in capitals are the file's fields.
struct WU_ArtykulZPlikuWymiany : Group {
    static constexpr auto procedure = "WU_ArtykulZPlikuWymiany";
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(bool,     updatePrices);
    COLUMN(int32,    TOW_USL);
    COLUMN(Text<40>, NAZWA_ART);
    COLUMN(Text<40>, OPIS_ART);
    COLUMN(Text<20>, NR_HANDL);
    COLUMN(Text<20>, NR_KATAL);
    COLUMN(int32,    PLU);
    COLUMN(Text<20>, BARKOD);
    COLUMN(decimal,  STAN_MIN);
    COLUMN(decimal,  STAN_MAX);
    COLUMN(decimal,  CENA_A);
    COLUMN(decimal,  CENA_AX);
    COLUMN(decimal,  CENA_B);
    COLUMN(decimal,  CENA_BX);
    COLUMN(decimal,  CENA_C);
    COLUMN(decimal,  CENA_CX);
    COLUMN(Text<10>, JEDN_M);
    COLUMN(Text<1>,  JM_PODZIEL);
    COLUMN(decimal,  STAWKA_VAT);
    COLUMN(decimal,  ST_VAT_ZAK);
    COLUMN(Text<10>, SWW_KU);
    COLUMN(Text<14>, PKWIU);
    COLUMN(Text<1>,  CERTYFIKAT);
    COLUMN(Text<50>, CERTYFOPIS);
    COLUMN(date,     CERTYFDATA);
    COLUMN(Text<30>, LOKACJA);
    COLUMN(Text<50>, NAZWA_KAT);
    COLUMN(decimal,  KSTAWKAVAT);
    COLUMN(decimal,  CENAWE);
    COLUMN(decimal,  CENAWEX);
};
