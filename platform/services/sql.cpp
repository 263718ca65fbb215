#include "platform/services/sql.hpp"
#include "platform/engine/programs.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/vax.hpp"

namespace {

struct Binding {
    const BoundVariable* owner;
    std::string name;
    Field variable;
    std::optional<Value> inUse;  // while a statement that names it runs
};
thread_local std::vector<Binding> bindings;

struct OpenResult {
    std::vector<std::vector<Value>> rows;
    std::size_t next = 0;
};
thread_local OpenResult results[2];
thread_local Refusal::Kind lastKind = Refusal::other;

Value* boundValue(text name)
{
    for (auto it = bindings.rbegin(); it != bindings.rend(); ++it) {
        if (!same(it->name, name)) continue;
        if (!it->inUse) it->inUse = it->variable.value();
        return &*it->inUse;
    }
    return nullptr;
}

void giveBackOutputs()
{
    for (Binding& binding : bindings) {
        if (binding.inUse) binding.variable.set(*binding.inUse);
        binding.inUse.reset();
    }
}

}

BoundVariable::BoundVariable(text name, Field variable) { bindings.push_back({this, std::string(name), variable}); }
BoundVariable::~BoundVariable()
{
    std::erase_if(bindings, [this](const Binding& binding) { return binding.owner == this; });
}

int32 ERRORCODE() { return fileError().empty() ? 0 : sqlRefused; }
Refusal::Kind refusalKind() { return lastKind; }

std::optional<Rows> runSql(text sql)
{
    std::optional<Rows> found;
    lastKind = Refusal::other;
    try {
        ByWindow byWindow(database());
        found = database().run(sql, boundValue);
        fileError().clear();
    } catch (const std::exception& failure) {
        fileError() = *failure.what() ? failure.what() : "Baza danych odrzuciła polecenie.";
        if (const auto* refusal = dynamic_cast<const Refusal*>(&failure)) lastKind = refusal->kind;
        else if (dynamic_cast<const Done*>(&failure)) lastKind = refusals::done;
    }
    giveBackOutputs();
    return found;
}

void throwFailure() { throw DatabaseError(FILEERRORMSG()); }

std::optional<Value> firstValue(text sql)
{
    auto found = runSql(sql);
    if (!found) return std::nullopt;
    return found->empty() || found->rows[0].empty() ? Value{} : found->rows[0][0];
}

bool succeededOrWarned(text sql)
{
    if (runSql(sql)) return true;
    MSG_OSTRZEZENIE(FILEERRORMSG());
    return false;
}

int32 openResult(Result which, text sql)
{
    OpenResult& result = results[int(which)] = {};
    auto found = runSql(sql);
    if (!found) return sqlRefused;
    result.rows = std::move(found->rows);
    return 0;
}

bool nextRow(Result which)
{
    OpenResult& result = results[int(which)];
    if (result.next == result.rows.size()) return false;
    const auto& row = result.rows[result.next++];
    Record buffer = (which == Result::Vax ? VAX : VAX2).record();
    for (std::size_t i = 0; i < buffer.size(); ++i) buffer.field(i).set(i < row.size() ? row[i] : Value{});
    return true;
}

void CLOSESQL() { results[int(Result::Vax)] = {}; }

bool inTransaction(const std::function<bool()>& work)
{
    struct Undo {};
    try {
        database().atomic([&] {
            if (!work()) throw Undo{};
        });
        return true;
    } catch (const Undo&) {
        return false;
    } catch (const std::runtime_error& failure) {
        fileError() = failure.what();
        return false;
    }
}
