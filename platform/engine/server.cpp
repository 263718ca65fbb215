#include "platform/engine/body.hpp"
#include "platform/engine/dialect.hpp"
#include "platform/engine/programs.hpp"
#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <optional>
#include <utility>

using namespace engine;

namespace {

constexpr std::size_t mostPrepared = 2000;

std::unique_ptr<Server> current;

std::vector<void (*)(Server&)>& stepsBeforeCommit()
{
    static std::vector<void (*)(Server&)> steps;
    return steps;
}

struct OthersWrite {};  // no std::exception, so that no procedure catches it

Value columnValue(sqlite3_stmt* statement, int column) { return valueOf(sqlite3_column_value(statement, column)); }

void bindValues(sqlite3_stmt* statement, const Tokens& tokens)
{
    for (const Token& token : tokens) {
        if (!token.parameter) continue;
        Value value = token.value();
        if (auto* whole = std::get_if<std::int64_t>(&value)) sqlite3_bind_int64(statement, token.parameter, *whole);
        else if (auto* number = std::get_if<double>(&value)) sqlite3_bind_double(statement, token.parameter, *number);
        else if (auto* s = std::get_if<std::string>(&value))
            sqlite3_bind_text64(statement, token.parameter, s->data(), s->size(), SQLITE_TRANSIENT, SQLITE_UTF8);
        else if (auto* blob = std::get_if<Blob>(&value))
            sqlite3_bind_blob64(statement, token.parameter, blob->bytes.data(), blob->bytes.size(), SQLITE_TRANSIENT);
    }
}

// A prepared statement while it runs. Its place is empty meanwhile, which also keeps the place: a function that it calls may need another
// statement of the same shape, and that one is made for its call alone.
struct Lent {
    explicit Lent(Statement& place) : place(place), own(std::move(place)), kept(own != nullptr) {}
    ~Lent()
    {
        if (!kept) return;
        sqlite3_clear_bindings(own.get());
        place = std::move(own);
    }
    Statement& place;
    Statement own;
    const bool kept;
};

bool readsOrWritesRows(const Tokens& tokens)
{
    return isOneOf(tokens[0].spelling, {"select", "insert", "update", "delete", "with", "replace", "values", "if"});
}

// Of other statements only those that hold a select need the dialect.
std::string definitionText(const Tokens& tokens, text sql)
{
    if (isOneOf(tokens[0].spelling, {"begin", "commit", "rollback", "end", "savepoint", "release"}))
        throw DatabaseError("Transakcją nie można sterować poleceniem SQL: " + std::string(sql));
    auto has = [&](text name) { return std::ranges::any_of(tokens, [&](const Token& token) { return token.is(name); }); };
    return has("select") && !has("trigger") ? translate(tokens) : std::string(sql);
}

Tokens scanStatement(text sql, Tokens reused = {})
{
    Tokens tokens = scan(sql, std::move(reused));
    if (tokens.empty()) throw DatabaseError("Polecenie SQL jest puste.");
    return tokens;
}

// After some failures SQLite undoes the whole transaction itself. Who caught the failure must not write on outside it.
void requireTransaction(Server::Body& body)
{
    if (sqlite3_get_autocommit(body.handle())) throw DatabaseError("Operacja została wycofana po błędzie bazy danych.");
}

Rows write(Server& db, sqlite3_stmt* statement, bool inserts)
{
    Server::Body& body = db.body();
    Rows rows;
    std::int64_t changes = 0, id = 0;
    auto work = [&] {
        requireTransaction(body);
        Counted writing(body.writing);
        rows = body.step(statement);
        changes = sqlite3_changes64(body.handle());
        id = changes > 0 ? sqlite3_last_insert_rowid(body.handle()) : 0;
    };
    if (db.inTransaction()) work();  // a statement that fails undoes itself
    else lockingLate(db, work);
    body.changes = changes;
    if (inserts) body.lastId = id;
    return rows;
}

// A commit is written to the log without waiting for the disk, and SQLite cannot be told otherwise inside a transaction.
void flushLog(Server::Body& body)
{
    sqlite3_file* log = nullptr;
    sqlite3_file_control(body.handle(), "main", SQLITE_FCNTL_JOURNAL_POINTER, &log);
    if (log && log->pMethods && log->pMethods->xSync(log, SQLITE_SYNC_NORMAL) != SQLITE_OK)
        throw Done("Zmiany zostały przyjęte, ale dysk nie potwierdził ich zapisu. Sprawdź dysk z plikiem " + body.file + ".");
}

// The text of a `Done`, which ends the work and keeps it.
std::optional<std::string> runCatchingDone(const std::function<void()>& work)
{
    try {
        work();
        return std::nullopt;
    } catch (const Done& done) {
        return done.what();
    }
}

void prepareCommit(Server& db)
{
    Server::Body& body = db.body();
    for (auto fault : {faultOfFile, faultOfLog})
        if (const std::string found = fault(body); !found.empty()) throw DatabaseError(found);
    const std::pair outcome{body.changes, body.lastId};
    Counted asProcedure(body.procedures);
    for (auto step : stepsBeforeCommit()) step(db);
    keepLog(body);
    std::tie(body.changes, body.lastId) = outcome;
}

enum class Locking { first, tentative };

void runOutermost(Server& db, const std::function<void()>& work, Locking locking)
{
    Server::Body& body = db.body();
    body.control(locking == Locking::first ? "begin immediate" : "begin");
    body.tentative = locking == Locking::tentative;
    body.durable = body.logMayEnd = false;
    body.notices.clear();
    try {
        Counted inside(body.depth);
        const auto before = sqlite3_total_changes64(body.handle());
        if (auto done = runCatchingDone(work)) body.notices.push_back(*done);
        requireTransaction(body);
        if (sqlite3_total_changes64(body.handle()) != before && sqlite3_txn_state(body.handle(), "main") == SQLITE_TXN_WRITE)
            prepareCommit(db);
        body.control("commit");
        body.tentative = false;
    } catch (...) {
        body.tentative = false;
        sqlite3_exec(body.handle(), "rollback", nullptr, nullptr, nullptr);
        throw;
    }
    if (body.durable) flushLog(body);
    endLog(body);
    if (!body.notices.empty()) throw Done(fmt::format("{}", fmt::join(body.notices, "\n")));
}

// Inner work that is `Done` must not cut the outer work short, so its text waits for the end. A window's own call hears it at once.
void runNested(Server::Body& body, const std::function<void()>& work)
{
    requireTransaction(body);
    body.control("savepoint nested");
    const std::size_t noticesBefore = body.notices.size();
    std::optional<std::string> done;
    try {
        Counted inside(body.depth);
        done = runCatchingDone(work);
        requireTransaction(body);
        body.control("release nested");
    } catch (...) {
        body.notices.resize(noticesBefore);
        sqlite3_exec(body.handle(), "rollback to nested; release nested", nullptr, nullptr, nullptr);
        throw;
    }
    if (done && body.isWindowsOwn()) throw Done(*done);
    if (done) body.notices.push_back(*done);
}

}

Statement Server::Body::prepare(text sql)
{
    sqlite3_stmt* made = nullptr;
    const char* rest = nullptr;
    if (sqlite3_prepare_v2(handle(), sql.data(), int(sql.size()), &made, &rest) != SQLITE_OK) fail(sql);
    Statement statement(made);
    if (!made || !scan(sql.substr(std::size_t(rest - sql.data()))).empty())
        throw DatabaseError("Tekst SQL musi zawierać dokładnie jedno polecenie: " + cut(sql, 200));
    return statement;
}

Rows Server::Body::step(sqlite3_stmt* statement)
{
    std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> resetAtEnd(statement, sqlite3_reset);
    Rows result;
    int code = sqlite3_step(statement);
    const int columns = sqlite3_column_count(statement);
    for (; code == SQLITE_ROW; code = sqlite3_step(statement)) {
        std::vector<Value>& row = result.rows.emplace_back();
        row.reserve(std::size_t(columns));
        for (int i = 0; i < columns; ++i) row.push_back(columnValue(statement, i));
    }
    if (code != SQLITE_DONE) fail(sqlite3_sql(statement));
    result.names.reserve(std::size_t(columns));
    for (int i = 0; i < columns; ++i) result.names.emplace_back(sqlite3_column_name(statement, i));
    return result;
}

Rows Server::Body::native(const std::string& sql) { return step(prepare(withoutNames(sql)).get()); }

Rows Server::Body::control(const char* sql)
{
    Statement& statement = prepared[sql];
    if (!statement) statement = prepare(sql);
    return step(statement.get());
}

void Server::Body::fail(text sql)
{
    if (thrown) std::rethrow_exception(std::exchange(thrown, nullptr));
    if (tentative && sqlite3_errcode(handle()) == SQLITE_BUSY) throw OthersWrite{};
    if (sqlite3_extended_errcode(handle()) == SQLITE_CONSTRAINT_TRIGGER) {
        const std::string told = sqlite3_errmsg(handle()), holder = std::exchange(heldBy, {});
        if (holder.empty()) throw Refusal(told);
        throw Refusal(Refusal::held, told.substr(0, told.size() - 1) + " (" + holder + ")!");
    }
    if (sqlite3_errcode(handle()) == SQLITE_CORRUPT) noteDamage(file);
    const std::string failure = failureText(handle(), file, sql);
    const std::string ofLog = sqlite3_errcode(handle()) == SQLITE_IOERR ? faultOfLog(*this) : "";
    throw DatabaseError(ofLog.empty() ? failure : ofLog);
}

// Every program names the file alike, whatever link it came by.
static std::string realPath(const std::string& file)
{
    std::error_code failure;
    const auto real = file == ":memory:" ? std::filesystem::path(file) : std::filesystem::weakly_canonical(file, failure);
    return failure || real.empty() ? file : real.string();
}

Server::Server(const std::string& file) : own(new Body{.file = realPath(file)})
{
    open(*this);
    bringUpToDate(*this);
    if (!own->presence.anyOtherRuns()) outdateCopies(*this);
    joinOthers(*own);
    makeOwnTables(*own);
}

Server::~Server()
{
    try {
        if (!own->postponed.empty())
            atomic([this] {
                for (const std::string& statement : own->postponed) run(statement);
            });
    } catch (const std::exception&) {}  // nobody is left to tell, and it was not worth waiting for
}

Rows Server::run(text sql, const Bound& bound)
{
    Tokens tokens = scanStatement(sql, std::exchange(own->tokens, {}));
    if (isCall(tokens)) return runCall(*this, tokens, bound);
    if (!readsOrWritesRows(tokens)) return own->native(definitionText(tokens, sql));

    std::string shape = liftValues(tokens);
    auto entry = own->prepared.find(shape);
    if (entry == own->prepared.end()) {
        if (own->prepared.size() >= mostPrepared) std::erase_if(own->prepared, [](const auto& kept) { return kept.second != nullptr; });
        entry = own->prepared.emplace(std::move(shape), own->prepare(translate(tokens))).first;
    }
    Lent statement(entry->second);
    if (!statement.own) statement.own = own->prepare(translate(tokens));
    bindValues(statement.own.get(), tokens);
    bool inserts = !tokens[0].is("update") && !tokens[0].is("delete");
    own->tokens = std::move(tokens);
    return sqlite3_stmt_readonly(statement.own.get()) ? own->step(statement.own.get()) : write(*this, statement.own.get(), inserts);
}

void Server::check(text sql)
{
    const std::string filled = replaced(sql, "{}", " 1 ");
    Tokens tokens = scanStatement(filled);
    if (isCall(tokens)) return checkCall(tokens);
    if (readsOrWritesRows(tokens)) liftValues(tokens);
    own->prepare(readsOrWritesRows(tokens) ? translate(tokens) : definitionText(tokens, filled));
}

ref Server::insert(text table, const Record& fields)
{
    const TableInfo* info = findTable(table);
    if (!info) throw DatabaseError("Nieznana tabela " + std::string(table) + ".");
    std::string names, values;
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const ColumnInfo* column = findColumn(*info, fields.layout().columns[i].name);
        if (!column || hasNote(*column, "key") || hasNote(*column, "kept")) continue;
        names.append(names.empty() ? "" : ",").append(column->name);
        values.append(values.empty() ? "" : ",").append(literalOf(storedValue(*column, fields.field(i).value())));
    }
    run("insert into " + std::string(info->name) + (names.empty() ? " default values" : "(" + names + ") values(" + values + ")"));
    return lastId();
}

void Server::atomic(const std::function<void()>& work)
{
    if (own->writing > 0) return work();  // in a function of a statement that writes: it stands or falls with that
    if (inTransaction()) runNested(*own, work);
    else runOutermost(*this, work, Locking::first);
}

bool engine::unlessOthersWrite(Server& db, const std::function<void()>& work)
{
    try {
        runOutermost(db, work, Locking::tentative);
        return true;
    } catch (const OthersWrite&) {
        return false;
    }
}

void lockingLate(Server& db, const std::function<void()>& work)
{
    if (db.inTransaction() || !unlessOthersWrite(db, work)) db.atomic(work);
}

bool Server::inTransaction() const { return own->depth > 0; }
void Server::commitDurably() { own->durable = true; }
std::int64_t Server::changes() const { return own->changes; }
ref Server::lastId() const { return own->lastId; }

void Server::read(const Rows& rows, std::size_t row, const Record& into)
{
    const std::vector<ColumnInfo>& columns = into.layout().columns;
    std::size_t next = 0;  // columns mostly come in the order of the fields
    for (std::size_t i = 0; i < rows.names.size(); ++i)
        for (std::size_t tried = 0; tried < columns.size(); ++tried) {
            std::size_t place = next++ % columns.size();
            if (!sameName(columns[place].name, rows.names[i])) continue;
            into.field(place).set(rows.rows.at(row).at(i));
            break;
        }
}

Server& database()
{
    if (!current) throw DatabaseError("Baza danych nie jest otwarta.");
    return *current;
}

void useDatabase(std::unique_ptr<Server> server) { current = std::move(server); }

BeforeCommit::BeforeCommit(void (*step)(Server&)) { stepsBeforeCommit().push_back(step); }
