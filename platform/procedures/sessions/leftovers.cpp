// What a program that no longer runs has left locked: its user takes it up at the next login, or an administrator takes it over.
#include "platform/engine/schema.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/tables/blokada.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace {

constexpr text warehouseDocuments = "DOKUMENT_MAGAZYNOWY", commercialDocuments = "DOKUMENT_HANDLOWY", orderHeaders = "ZAMOWIENIE";

struct Register {
    text table, deletion;
};
constexpr Register registers[] = {{"ARTYKUL", "HX_KartotekaZapisSkasuj"}, {"KONTRAHENT", "HXW_KartotekaZapisSkasuj"}};

text keyOf(text table) { return findTable(table)->id()->name; }

// From "from" on, alias r. Registers have no key on their lock; an article held without a state is on a stock-taking sheet.
std::string unheld(text table)
{
    const std::string id = fmt::format("r.{}", keyOf(table));
    const bool isRegister = std::ranges::count(registers, table, &Register::table);
    return fmt::format(
        "from {} r where {} and not {}", table,
        isRegister ? fmt::format("{} in (select ID from BLOKADA where TABELA = '{}') and r.FLAGA_STANU <> EditState::atRest", id, table)
                   : "r.SEMAFOR > 0",
        heldElsewhere(table, id));
}

std::vector<ref> leftBy(Server& db, text table, ref user)
{
    return readIds(db, fmt::format("select r.{} {} and r.SEMAFOR = {{}}", keyOf(table), unheld(table)), user);
}

// A form of a register cannot be resumed: a row that was never saved goes, any other is freed.
void freeRegisterRow(Server& db, const Register& kind, ref row, ref user)
{
    if (anyRow(db, fmt::format("from {} where {} = {{}} and FLAGA_STANU = {}", kind.table, keyOf(kind.table), +EditState::added), row)) {
        try {
            db.call(kind.deletion, kind.table, row, user);
        } catch (const Refusal&) {}  // something uses it already, so it stays
    }
    db.call("HX_CofnijNiezapisane", kind.table, row);
    updateRow(db, kind.table, row, {{"SEMAFOR", ref()}, {"FLAGA_STANU", 0}});
}

// Locks that outlived their purpose: of an invoice that was being printed, of orders whose document is gone. A sale that still wants
// its fiscal receipt keeps its own until the user has been told.
void freeIdleLocks(Server& db, ref user, bool toldOfReceipts)
{
    for (ref invoice : readIds(db,
                               "select r.ID_DOKUMENTU_HANDLOWEGO " + unheld(commercialDocuments)
                                   + " and SEMAFOR = {} and FLAGA_STANU = EditState::atRest and (FISKALNY_OK = 1 or {})",
                               user, toldOfReceipts))
        updateRow(db, commercialDocuments, invoice, {{"SEMAFOR", ref()}});
    for (ref order : readIds(db, "select r.ID_ZAMOWIENIA " + unheld(orderHeaders) + " and r.SEMAFOR = {} and r.FLAGA_STANU = {}", user,
                             +Zamowienie::beingRealized))
        orders::stopRealizing(db, order, user);
}

bool isSuspended(Server& db, text table, ref row)
{
    return table != orderHeaders
           && anyRow(db,
                     fmt::format("from {} r where r.{} = {{}} and ", table, keyOf(table)) + isSuspendedReceipt("r.ID_DOKUMENTU_HANDLOWEGO"),
                     row);
}

constexpr int formerSession = -1;

struct Login : Group {
    COLUMN(ref, user);
};

// No window is open at a login, so whatever this program still holds belongs to the session before. That was left, not let go.
Rows beginWork(Server& db, const Login& a)
{
    if (anyRow(db, "from BLOKADA where PROGRAM = this_program()"))
        db.execute("update BLOKADA set PROGRAM = {} where PROGRAM = this_program()", formerSession);
    for (const Register& kind : registers)
        for (ref row : leftBy(db, kind.table, a.user)) freeRegisterRow(db, kind, row, a.user);
    freeIdleLocks(db, a.user, false);
    for (text table : {warehouseDocuments, commercialDocuments, orderHeaders})
        for (ref row : leftBy(db, table, a.user))
            if (!isSuspended(db, table, row)) holdHere(db, table, row);
    return {};
}

// A warehouse document of an open invoice goes with that invoice, an order that is being realized with its document. A receipt that was
// suspended today has not been left: its cashier serves somebody else meanwhile.
Rows leftovers(Server& db)
{
    auto part = [](text table, text kind, text name, text condition = "1 = 1") {
        return fmt::format("select '{0}', r.{1}, '{2}', {3}, r.SEMAFOR, r.FLAGA_STANU {4} and {5} and not exists (select 1 from BLOKADA"
                           " where TABELA = '{0}' and BLOKADA.ID = r.{1} and PROGRAM = this_program())",
                           table, keyOf(table), kind, name, unheld(table), condition);
    };
    constexpr text numberAndContractor = "trim(coalesce(r.NUMER, '') || ' ' || coalesce(r.KONTRAHENT, ''))";  // a new one has no number
    return db.run(part(warehouseDocuments, "dokument magazynowy", numberAndContractor,
                       "not exists (select 1 from DOKUMENT_HANDLOWY h where h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU_HANDLOWEGO"
                       " and h.FLAGA_STANU <> EditState::atRest)")
                  + " union all "
                  + part(commercialDocuments, "dokument handlowy", numberAndContractor,
                         sqlText("not (r.DATA_WPLYWU = {} and ", TODAY()) + isSuspendedReceipt("r.ID_DOKUMENTU_HANDLOWEGO") + ")")
                  + " union all " + part(orderHeaders, "zamówienie", numberAndContractor) + " union all "
                  + part("ARTYKUL", "artykuł", "r.NAZWA") + " union all " + part("KONTRAHENT", "kontrahent", "r.NAZWA"));
}

struct TakeOver : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         row);
    COLUMN(ref,         user);
};

void passOn(Server& db, text table, const std::string& condition, ref from, ref to)
{
    db.execute(fmt::format("update {} set SEMAFOR = {{}} where SEMAFOR = {{}} and {}", table, condition), to, from);
}

// With all that is locked for its sake.
void passDocumentOn(Server& db, const TakeOver& a, ref holder)
{
    const std::string itself = fmt::format("{} = {}", keyOf(a.table), std::int64_t(a.row));
    if (a.table != orderHeaders) {
        passOn(db, orderHeaders,
               fmt::format("FLAGA_STANU = {} and ID_ZAMOWIENIA in (select o.ID_ZAMOWIENIA from POZYCJA_ZAMOWIENIA o"
                           " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM = o.ID_POZYCJI_ZAMOWIENIA"
                           " where p.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where {}))",
                           Zamowienie::beingRealized, itself),
               holder, a.user);
        passOn(db, warehouseDocuments, itself, holder, a.user);
    }
    passOn(db, a.table, itself, holder, a.user);
}

Rows takeOver(Server& db, const TakeOver& a)
{
    ref holder = db.value<ref>("select ID_UZYTKOWNIKA from HX_Func_PorzuconeBlokady() where TABELA = {} and ID = {}", a.table, a.row);
    if (!holder) throw Refusal("Ten zapis został już zakończony albo pracuje nad nim uruchomiony program!");
    auto kind = std::ranges::find(registers, a.table, &Register::table);
    if (kind != std::end(registers)) {
        freeRegisterRow(db, *kind, a.row, holder);
    } else if (a.table == orderHeaders
               && anyRow(db, "from ZAMOWIENIE where ID_ZAMOWIENIA = {} and FLAGA_STANU = {}", a.row, +Zamowienie::beingRealized)) {
        freeIdleLocks(db, holder, true);
        if (anyRow(db, "from ZAMOWIENIE where ID_ZAMOWIENIA = {} and SEMAFOR is not null", a.row))
            throw Refusal("Zamówienie jest realizowane na niezakończonym dokumencie. Przejmij ten dokument!");
    } else {
        freeIdleLocks(db, holder, true);
        passDocumentOn(db, a, holder);
    }
    return {};
}

const TableFunction listed{"HX_Func_PorzuconeBlokady", "TABELA, ID, RODZAJ, NAZWA, ID_UZYTKOWNIKA, FLAGA_STANU", leftovers};
const Procedure registered[] = {{"HX_RozpocznijPrace", beginWork}, {"HX_PrzejmijBlokade", takeOver}};

}
