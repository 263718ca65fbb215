#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/values/pictures.hpp"
#include <algorithm>

namespace {

constexpr struct {
    text table, kind, day;
} documents[] = {
    {"DOKUMENT_MAGAZYNOWY", "(select SYGNATURA from TYP_DOKUMENTU_MAGAZYNOWEGO t where t.ID_TYPU = d.ID_TYPU)", "DATA"},
    {"DOKUMENT_HANDLOWY", "(select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO t where t.ID_TYPU = d.ID_TYPU)", "DATA_WYSTAWIENIA"},
    {"ZAMOWIENIE", "'zamówienie'", "DATA"},
};

const auto* find(text table)
{
    const auto found = std::ranges::find_if(documents, [&](const auto& each) { return same(each.table, table); });
    return found == std::end(documents) ? nullptr : &*found;
}

std::string named(Server& db, std::string table, ref id) { return documentName(db, table, id); }
const ScalarFunction registered{"HX_Func_NazwaDokumentu", named};

}

std::string documentName(Server& db, text table, ref id)
{
    const auto* document = find(table);
    if (!document) throw DatabaseError("To nie jest tabela dokumentów: " + std::string(table) + ".");
    for (const auto& [number, kind, contractor, day] : db.select<std::string, std::string, std::string, date>(
             "select NUMER, " + std::string(document->kind) + ", KONTRAHENT, " + std::string(document->day) + " from " + std::string(table)
             + " d" + whereId(table, id))) {
        if (!CLIP(number).empty() && CLIP(number) != numbering::pending) return CLIP(number);
        std::string name = CLIP(kind);
        for (const std::string& part : {CLIP(contractor), day ? format(toValue(day), "d17") : ""})
            if (!part.empty()) name += ", " + part;
        return name;
    }
    return "";
}

std::string documentNames(text table)
{
    if (!find(table)) return "NUMER";
    return "iif(NUMER in ('', " + sqlText("{}", numbering::pending) + "), HX_Func_NazwaDokumentu('" + std::string(table) + "', "
           + std::string(tableNamed(table).id()->name) + "), rtrim(NUMER))";
}
