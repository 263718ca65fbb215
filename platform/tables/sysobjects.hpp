// The database's own catalogue, as some statements ask for it.
#pragma once
#include "platform/tables/record.hpp"

struct Sysobjects : Group {
    static constexpr auto table = "SYSOBJECTS";
    static constexpr auto from = "from sqlite_master a";
    COLUMN(Text<128>, NAME,  "= upper(a.name)");
    COLUMN(Text<2>,   XTYPE, "= case a.type when 'table' then 'U' when 'view' then 'V' else '' end");
};
