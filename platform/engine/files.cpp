// The database's file: opening it, copying it, and telling the user what is wrong with it.
#include "platform/engine/body.hpp"
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;

namespace engine {
namespace {

constexpr auto longestWait = 5s;

std::string foreignText(const std::string& file) { return fmt::format("Plik {} nie jest bazą danych programu Torvan.", file); }
std::string readOnlyText(const std::string& file)
{
    return fmt::format("Baza danych {} jest tylko do odczytu. Sprawdź uprawnienia do pliku i jego folderu.", file);
}

// SQLite would make it readable by everybody. Its log takes the mode of the file.
void createPrivately(const std::string& file)
{
    int made = ::open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
    const int reason = made < 0 ? errno : 0;
    if (made >= 0) ::close(made);
    if (reason == 0 || reason == EEXIST) return;
    std::string folder = std::filesystem::path(file).parent_path();
    if (reason == ENOENT || reason == ENOTDIR) throw DatabaseError(fmt::format("Folder bazy danych {} nie istnieje.", folder));
    throw DatabaseError(fmt::format("Nie można utworzyć pliku bazy danych {}. Sprawdź uprawnienia i wolne miejsce na dysku.", file));
}

Connection connect(const std::string& file)
{
    if (file != ":memory:") createPrivately(file);
    sqlite3* made = nullptr;
    int code = sqlite3_open_v2(file.c_str(), &made, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    Connection connection(made);
    if (code != SQLITE_OK) throw DatabaseError(failureText(made, file, {}));
    if (sqlite3_db_readonly(made, "main")) throw DatabaseError(readOnlyText(file));
    return connection;
}

// Short naps: with SQLite's growing ones a program that writes without a pause would starve the other.
int waitForOtherProgram(void* body, int attempts)
{
    auto& since = static_cast<Server::Body*>(body)->waitingSince;
    if (attempts == 0) since = std::chrono::steady_clock::now();
    std::this_thread::sleep_for(250us);
    return std::chrono::steady_clock::now() - since < longestWait;
}

void refuseForeignFile(Server::Body& body)
{
    Rows found = body.native("select application_id, (select count(*) from sqlite_master) from pragma_application_id");
    auto id = numberOf(found.rows[0][0]);
    if (id != applicationId && (id != 0 || numberOf(found.rows[0][1]) > 0)) throw DatabaseError(foreignText(body.file));
}

// SQLite does not wait by itself when two programs make this change to a new file at once.
void useLog(Server::Body& body)
{
    for (int attempts = 0; sqlite3_exec(body.handle(), "pragma journal_mode=wal", nullptr, nullptr, nullptr) != SQLITE_OK; ++attempts)
        if (sqlite3_errcode(body.handle()) != SQLITE_BUSY || !waitForOtherProgram(&body, attempts)) body.fail({});
}

std::string duplicateText(text message)
{
    text columns = message.substr(message.find(": ") + 2);
    // Callers look for the English words.
    return "Taki zapis już istnieje.\nViolation of PRIMARY KEY: duplicate row in " + std::string(columns.substr(0, columns.find('.')));
}

}

std::string failureText(sqlite3* connection, const std::string& file, text sql)
{
    const int code = sqlite3_extended_errcode(connection);
    const text message = sqlite3_errmsg(connection);
    if (code == SQLITE_CONSTRAINT_UNIQUE || code == SQLITE_CONSTRAINT_PRIMARYKEY) return duplicateText(message);
    switch (sqlite3_errcode(connection)) {
    case SQLITE_BUSY: return "Baza danych jest od 5 sekund zajęta przez inny program. Spróbuj ponownie za chwilę.";
    case SQLITE_NOTADB: return foreignText(file);
    case SQLITE_READONLY: return readOnlyText(file);
    case SQLITE_CORRUPT: return fmt::format("Plik bazy danych {} jest uszkodzony. Odtwórz go z kopii zapasowej.", file);
    case SQLITE_FULL: return fmt::format("Brak miejsca na dysku z bazą danych {}. Operacja nie została zapisana.", file);
    case SQLITE_IOERR: return fmt::format("Błąd odczytu lub zapisu bazy danych {}. Sprawdź dysk i wolne miejsce na nim.", file);
    case SQLITE_CANTOPEN: return fmt::format("Nie można otworzyć bazy danych {}. Sprawdź uprawnienia do pliku i jego folderu.", file);
    default: return fmt::format("Błąd bazy danych: {}\n{}", message, cut(sql, 600));
    }
}

void open(Server& db)
{
    Server::Body& body = db.body();
    body.connection = connect(body.file);
    sqlite3_busy_handler(body.handle(), waitForOtherProgram, &body);
    sqlite3_db_config(body.handle(), SQLITE_DBCONFIG_DQS_DML, 0, nullptr);  // a mistyped "name" is no text
    addBuiltins(body.handle());
    addLike(body.handle());
    addRegisteredFunctions(db);
    refuseForeignFile(body);
    useLog(body);
    for (auto setting : {"synchronous=normal", "temp_store=memory", "cache_size=-65536", "journal_size_limit=67108864"})
        body.native(std::string("pragma ") + setting);
}

}

void Server::copyTo(const std::string& file)
{
    if (inTransaction()) throw DatabaseError("Nie można skopiować bazy danych w trakcie operacji.");
    engine::Connection copy = engine::connect(file);
    sqlite3_backup* backup = sqlite3_backup_init(copy.get(), "main", own->handle(), "main");
    int code = backup ? sqlite3_backup_step(backup, -1) : SQLITE_ERROR;
    sqlite3_backup_finish(backup);
    if (code != SQLITE_DONE) throw DatabaseError(engine::failureText(copy.get(), file, {}));
}
