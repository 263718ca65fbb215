#include "platform/services/extensions/tables.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

int32 SPRAWDZTABELEDODATKOWE(text table, ref) { return one<int32>("select count(*) from TABELA_DODATKOWA where TABELA={}", table); }

void PODAJNAZWYTABDOD(ref& id, std::string& caption, std::string& linkType, std::string& linkColumn, std::string& tableName)
{
    auto found =
        rows<std::string, std::string, std::string>("select NAZWA, TYP_KLUCZA, KLUCZ from TABELA_DODATKOWA where ID_TABELI={}", id);
    tableName = fmt::format("MAGGEN_V_{}", std::int64_t(id));
    if (!found.empty()
        && runOrWarn("create temp view if not exists " + tableName + " as select * from TABELA_DODATKOWA_WIERSZ where ID_TABELI={}", id)) {
        std::tie(caption, linkType, linkColumn) = found[0];
        return;
    }
    id = 0;
    caption = linkType = linkColumn = tableName = "";
}

std::vector<std::string> columnsOfTable(ref tableId)
{
    std::vector<std::string> captions;
    for (const std::string& column : split(one<std::string>("select FORMAT from TABELA_DODATKOWA where ID_TABELI={}", tableId), '\n'))
        if (auto parts = split(column, '~'); parts.size() > 1 && captions.size() < mostTableColumns) captions.push_back(parts[1]);
    return captions;
}

std::string formatOfColumns(const std::vector<std::string>& captions)
{
    std::string format;
    for (const std::string& caption : captions)
        format += fmt::format("{}80 left colours~{}~@s50@", format.empty() ? "" : "\n", replaced(caption, "~", "-"));
    return format;
}

std::string linkOf(ref tableId, ref recordId)
{
    for (auto& [table, link] : rows<std::string, std::string>("select TABELA, KLUCZ from TABELA_DODATKOWA where ID_TABELI={}", tableId)) {
        if (link.empty()) break;
        const Register& owner = registerOf(table);
        return CLIP(
            one<std::string>(fmt::format("select {} from {} where {}", link, owner.table, owner.keyColumn) + sqlText("={}", recordId)));
    }
    return std::to_string(recordId);
}
