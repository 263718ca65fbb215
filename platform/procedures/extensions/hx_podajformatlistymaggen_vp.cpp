// The list format of an additional table: thirty columns, the unused ones hidden. Empty for an unknown table.
#include "platform/engine/server.hpp"

namespace {

struct Asking : Group {
    COLUMN(ref, table);
    COLUMN(ref, user);
};

Rows listFormat(Server& db, const Asking& a)
{
    constexpr std::size_t columns = 30;
    auto format = db.value<std::string>("select FORMAT from TABELA_DODATKOWA where ID_TABELI={}", a.table);
    if (format.empty()) return Rows::of("");
    for (std::size_t i = split(format, '\n').size(); i < columns; ++i) format += "\n0 left colours~~@s50@";
    return Rows::of(format);
}
const Procedure registered{"HX_PodajFormatListyMAGGEN_VP", listFormat};

}
