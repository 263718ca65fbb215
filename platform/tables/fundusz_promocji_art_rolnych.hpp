// A promotion fund for agricultural articles.
#pragma once
#include "platform/tables/record.hpp"

struct FunduszPromocjiArtRolnych : Group {
    static constexpr auto table = "FUNDUSZ_PROMOCJI_ART_ROLNYCH";
    COLUMN(ref,        ID_FPROM, "key");
    COLUMN(Text<100>,  NAZWA);
    COLUMN(byte,       PROCENT_KWOTA);  // 1 = WARTOSC is a percentage
    COLUMN(Decimal<4>, WARTOSC);
    COLUMN(Text<10>,   SKROT_JM);
    static constexpr TableKey keys[] = {{"FUNDUSZ_PROMOCJI_ART_ROLNYCH_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<FunduszPromocjiArtRolnych> FPAR;
