// An interest table.
#pragma once
#include "platform/tables/record.hpp"

struct TabelaOdsetek : Group {
    static constexpr auto table = "TABELA_ODSETEK";
    COLUMN(ref,        ID_TABELI_ODSETEK, "key");
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Decimal<2>, PROCENT);
    static constexpr TableKey keys[] = {{"TABELA_ODSETEK_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<TabelaOdsetek> TABODS;
