#include "platform/common/dialogs/groupchange.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/runtime/popup.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/registers.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {

struct Operation {
    text code, column;
    int value;
    text logged;
};
constexpr Operation operations[] = {
    {"1111_000_BLOKDOK", "DOK_ZABLOKOWANY", 1, "Zablokowanie"},
    {"1111_000_ODBLOKDOK", "DOK_ZABLOKOWANY", 0, "Odblokowanie"},
    {"1111_000_DO_KSIEGOW", "DO_KSIEGOWANIA", 1, "Oznaczenie do księgowania"},
    {"1111_000_OD_KSIEGOW", "DO_KSIEGOWANIA", 0, "Cofnięcie oznaczenia do księgowania"},
    {"1111_000_BLOKART", "ZABLOKOWANY", 1, "Zablokowanie obrotu"},
    {"1111_000_ODBLOKART", "ZABLOKOWANY", 0, "Odblokowanie obrotu"},
};

const Register& registerOfList(text listKey)
{
    constexpr std::pair<text, text> lists[] = {
        {"DOKMAG_BRW", "Dokument_magazynowy"},
        {"DOKHAN_BRW", "Dokument_handlowy"},
        {"ZAM_BRW", "Zamowienie"},
        {"ART_BRW", "Artykul"},
    };
    auto found = std::ranges::find(lists, listKey, &std::pair<text, text>::first);
    return registerOf(found == std::end(lists) ? listKey : found->second);
}

std::string logOf(const Operation& operation, const Register& owner, text rowsChanged)
{
    return "insert into LOG_ZMIAN (ID_FIRMY, ID_MAGAZYNU, ID_UZYTKOWNIKA, DATA_CZAS, OPERACJA, OBIEKT, OPIS, ID_OBIEKTU)"
           + sqlText(" select {}, {}, {}, getdate(), 2, {}, {}, ", GLO::ID_FIRMY, GLO::ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA, owner.table,
                     operation.logged)
           + fmt::format("{} from {} where {}", owner.keyColumn, owner.table, rowsChanged);
}

}

// Rows that somebody holds open are left out: their form would write the old state back.
void WYKONAJOPERACJE(text listKey, text code, int32 kind, ref id)
{
    auto operation = std::ranges::find(operations, code, &Operation::code);
    if (operation == std::end(operations)) throw std::logic_error("Nieznana operacja: " + std::string(code));
    const Register& owner = registerOfList(listKey);
    const text right = rightOfColumn(owner.table, operation->column);
    if (!(same(owner.table, "Artykul") ? permittedIn(warehousesOfArticles(kind, id), right) : mayOrWarned(right, GLO::ID_MAGAZYNU))) return;
    std::string ids = ILEZAZNACZONYCH(kind) ? markedSelect(kind) : sqlText("{}", id);
    std::string asked = fmt::format("{} in ({}) and {}<>{}", owner.keyColumn, ids, operation->column, operation->value);
    std::string free = asked + " and SEMAFOR is null";
    bool done = inTransaction([&] {
        return runSql(logOf(*operation, owner, free))
               && runSql(fmt::format("update {} set {}={} where {}", owner.table, operation->column, operation->value, free));
    });
    if (!done) return MSG_OSTRZEZENIE(FILEERRORMSG());
    tellSkipped(owner.table, owner.keyColumn, kind, asked);
}

void POPUPADDEDOKUMENTY(POPUPCLASS& popup)
{
    popup.separator();
    popup.ADDITEM("e-Dokumenty (załączniki)", "eDokumenty", 1).icon = "zalaczniki";
}
