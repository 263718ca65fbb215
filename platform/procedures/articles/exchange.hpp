// Articles that come from files.
#pragma once
#include "platform/procedures/common/rows.hpp"

struct WU_ArtykulZPlikuWymiany;

namespace articles {

// The one way of a new article from a file, whatever file that is, into the register: with its unit in every role, and its indexes by the
// masks of its category where it has none of its own. PLU and barcode that another article has are left out.
struct Incoming {
    ref warehouse, category, unit;
    text catalogueIndex, tradeIndex, barcode;
};
ref addFromFile(Server&, const Incoming&, std::initializer_list<Assigned> described);

// The article that the exchange file means: that of its catalogue index, or when it has none, of its barcode, its trade index or its name.
ref knownArticle(Server&, const WU_ArtykulZPlikuWymiany&);

enum ExchangedKind { exchangedGoods = 1, exchangedService = 2, exchangedPackaging = 3 };  // any other is a product
std::string exchangedVatCode(decimal rate);                                               // -1 is ZW, -2 is NP
}

// An article as the position exchange file of another installation describes it. Finds or adds it, with its unit and category. Answers its
// id, 1 when its barcode was left out because another article has it, and the unit's whole abbreviation. The columns in capitals are the
// file's fields.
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
