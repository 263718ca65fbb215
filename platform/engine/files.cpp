// The database's file: opening it, copying it, and telling the user what is wrong with it.
#include "platform/engine/body.hpp"
#include "platform/engine/programs.hpp"
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

using namespace std::chrono_literals;

namespace engine {
namespace {

constexpr auto longestWait = 5s, longestUntold = 1s;
constexpr auto restBetweenTelling = 50ms;
constexpr text inMemory = ":memory:";

std::string foreignText(const std::string& file) { return fmt::format("Plik {} nie jest bazą danych programu Torvan.", file); }
std::string damageNote(const std::string& file) { return file + "-uszkodzona"; }
std::string readOnlyText(const std::string& file)
{
    return fmt::format("Baza danych {} jest tylko do odczytu. Sprawdź uprawnienia do pliku i jego folderu.", file);
}

// A folder whose files belong to its group is that of several desks.
bool isShared(const std::string& folder)
{
    struct stat found {};
    return stat(folder.c_str(), &found) == 0 && (found.st_mode & S_ISGID) && (found.st_mode & S_IWGRP);
}

// SQLite would make it readable by everybody. Its log takes the mode of the file.
void createPrivately(const std::string& file)
{
    int made = ::open(file.c_str(), O_CREAT | O_EXCL | O_WRONLY | O_CLOEXEC, S_IRUSR | S_IWUSR);
    const int reason = made < 0 ? errno : 0;
    const std::string folder = std::filesystem::absolute(file).parent_path();
    if (made >= 0 && isShared(folder)) fchmod(made, S_IRUSR | S_IWUSR | S_IRGRP | S_IWGRP);
    if (made >= 0) ::close(made);
    if (reason == 0 || reason == EEXIST) return;
    if (reason == ENOENT || reason == ENOTDIR) throw DatabaseError(fmt::format("Folder bazy danych {} nie istnieje.", folder));
    throw DatabaseError(fmt::format("Nie można utworzyć pliku bazy danych {}. Sprawdź uprawnienia i wolne miejsce na dysku.", file));
}

}

Connection connect(const std::string& file)
{
    // Counting its memory would cost SQLite a lock for every allocation, and it would set twenty pages aside for every "in (select …)".
    [[maybe_unused]] static const int configured =
        sqlite3_config(SQLITE_CONFIG_MEMSTATUS, 0) | sqlite3_config(SQLITE_CONFIG_PAGECACHE, nullptr, 0, 0);
    if (file != inMemory) createPrivately(file);
    sqlite3* made = nullptr;
    int code = sqlite3_open_v2(file.c_str(), &made, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
    Connection connection(made);
    if (code != SQLITE_OK) throw DatabaseError(failureText(made, file, {}));
    if (sqlite3_db_readonly(made, "main")) throw DatabaseError(readOnlyText(file));
    return connection;
}

namespace {

// Short naps: with SQLite's growing ones a program that writes without a pause would starve the other.
int waitForOtherProgram(void* body, int attempts)
{
    if (static_cast<Server::Body*>(body)->tentative) return false;
    auto& since = static_cast<Server::Body*>(body)->waitingSince;
    if (attempts == 0) since = std::chrono::steady_clock::now();
    std::this_thread::sleep_for(nap);
    const auto waited = std::chrono::steady_clock::now() - since;
    if (waited < longestUntold || !tellOpening("Inny program aktualizuje tę firmę albo długo w niej zapisuje. Czekam, aż skończy…", true))
        return waited < longestWait;
    std::this_thread::sleep_for(restBetweenTelling);
    return true;
}

void refuseForeignFile(Server::Body& body)
{
    Rows found = body.native("select application_id, (select count(*) from sqlite_master) from pragma_application_id");
    auto id = numberOf(found.rows[0][0]);
    const bool ours = id >= firstApplicationId && id < firstApplicationId + mostEditions;
    if (!ours && (id != 0 || numberOf(found.rows[0][1]) > 0)) throw DatabaseError(foreignText(body.file));
}

// The log is shared through memory, which two machines do not have in common.
void refuseNetworkFile(const std::string& file)
{
    if (isOnNetwork(file))
        throw DatabaseError(fmt::format("Baza danych {} leży na dysku sieciowym, na którym mogłaby ulec uszkodzeniu. "
                                        "Przenieś ją na dysk tego komputera, a z innych stanowisk łącz się z nim pulpitem zdalnym.",
                                        file));
}

// SQLite gives its side files the mode of the database, but the group of whoever came first.
void shareSideFiles(const std::string& file)
{
    struct stat database {};
    std::error_code ignored;
    const std::string real = std::filesystem::canonical(file, ignored);
    if (stat(real.c_str(), &database) != 0) return;
    for (auto ending : {"-wal", "-shm"})  // only their maker can, and need
        if (lchown((real + ending).c_str(), uid_t(-1), database.st_gid) == 0)
            fchmodat(AT_FDCWD, (real + ending).c_str(), database.st_mode & ACCESSPERMS, AT_SYMLINK_NOFOLLOW);
}

// After a crash the log is newer than the file, but for its last checkpoint. A copy that was put here since does not go with it.
bool isNewerThanLog(const std::string& file)
{
    constexpr auto longestCheckpoint = 5;
    struct stat database {
    }, log{};
    return stat(file.c_str(), &database) == 0 && stat((file + "-wal").c_str(), &log) == 0 && log.st_size > 0
           && database.st_ctim.tv_sec > log.st_mtim.tv_sec + longestCheckpoint;
}

// The note stands until the file proves sound again, as it does when a copy has been put in its place.
void checkIfDoubtful(Server::Body& body, bool doubtful)
{
    if (!doubtful && !isNotedDamaged(body.file)) return;
    tellOpening("Sprawdzam, czy plik firmy jest cały. Duża firma potrzebuje na to nawet minuty…");
    // Another collation makes sound keys look wrong. They are sorted anew later.
    const text check = isSortedAsHere(body) ? "pragma integrity_check(1)" : "pragma quick_check(1)";
    if (::textOf(body.native(std::string(check)).rows[0][0]) != "ok") {
        noteDamage(body.file);
        throw DatabaseError(damagedText(body.file));
    }
    unlink(damageNote(body.file).c_str());
}

// Who runs holds the file, its log and a byte of the log's index.
std::string faultOfOthers(const Server::Body& body)
{
    constexpr text closeFirst = " Najpierw zamknij program na wszystkich stanowiskach.";
    const bool indexHeld = body.presence.isIndexHeld(body.file + "-shm");
    if (indexHeld && !body.presence.isFileHeld())
        return fmt::format("Plik firmy {} został podmieniony, gdy program był otwarty.{}", body.file, closeFirst);
    if (body.presence.anyOtherRuns() && (!indexHeld || inodeOf(body.file + "-wal") == 0))
        return fmt::format("Ktoś usunął plik {0}-wal lub {0}-shm, gdy program był otwarty.{1}", body.file, closeFirst);
    return "";
}

// What lies beside a copy belongs to it only when nobody wrote while both were copied.
std::string faultOfLogBeside(const Server::Body& body)
{
    if (body.presence.anyOtherRuns() || isLogOfFile(body)) return "";
    return fmt::format("Plik firmy {0} i leżący obok {0}-wal nie pasują do siebie: skopiowano je w różnych chwilach albo "
                       "podmieniono jeden z nich. Przywróć firmę z kopii poleceniem ./restore.",
                       body.file);
}

// SQLite would write its pages into the company, which keeps a log instead.
std::string faultOfJournal(const Server::Body& body)
{
    constexpr off_t formatAt = 18;
    constexpr char withLog = 2;
    const std::string journal = body.file + "-journal";
    struct stat found {};
    char format = 0;
    if (stat(journal.c_str(), &found) != 0 || found.st_size == 0 || pread(body.presence.file(), &format, 1, formatAt) != 1
        || format != withLog)
        return "";
    return fmt::format("Obok pliku firmy leży {}, który do niego nie należy i uszkodziłby go. Przenieś go w inne miejsce.", journal);
}

// Each may look so for a moment while another program begins or ends: the first one at a new company has a journal until its log begins.
void refuseWhatLiesBeside(const Server::Body& body)
{
    const auto begun = std::chrono::steady_clock::now();
    for (auto faultOf : {faultOfOthers, faultOfLogBeside, faultOfJournal})
        for (std::string fault = faultOf(body); !fault.empty(); fault = faultOf(body)) {
            if (std::chrono::steady_clock::now() - begun > longestUntold) throw DatabaseError(fault);
            std::this_thread::sleep_for(restBetweenTelling);
        }
}

void backUp(sqlite3* source, const std::string& file)
{
    Connection copy = connect(file);
    sqlite3_backup* backup = sqlite3_backup_init(copy.get(), "main", source, "main");
    int code = backup ? sqlite3_backup_step(backup, -1) : SQLITE_ERROR;
    sqlite3_backup_finish(backup);
    if (code != SQLITE_DONE) throw DatabaseError(failureText(copy.get(), file, {}));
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
    case SQLITE_CORRUPT: return damagedText(file);
    case SQLITE_FULL: return fmt::format("Brak miejsca na dysku z bazą danych {}. Operacja nie została zapisana.", file);
    case SQLITE_IOERR: return fmt::format("Błąd odczytu lub zapisu bazy danych {}. Sprawdź dysk i wolne miejsce na nim.", file);
    case SQLITE_CANTOPEN: return fmt::format("Nie można otworzyć bazy danych {}. Sprawdź uprawnienia do pliku i jego folderu.", file);
    default: return fmt::format("Błąd bazy danych: {}\n{}", message, cut(sql, 600));
    }
}

std::string damagedText(const std::string& file)
{
    return fmt::format("Plik bazy danych {} jest uszkodzony. Odtwórz go z kopii zapasowej.", file);
}

void noteDamage(const std::string& file, const std::string& why)
{
    if (file != inMemory) std::ofstream(damageNote(file)) << why;
}

std::string notedDamage(const std::string& file)
{
    std::ifstream note(damageNote(file));
    const std::string why{std::istreambuf_iterator(note), {}};
    return why.empty() ? damagedText(file) + " Do tego czasu nie można niczego zapisać." : why;
}

bool isNotedDamaged(const std::string& file) { return access(damageNote(file).c_str(), F_OK) == 0; }

void keepCopy(sqlite3* source, const std::string& copy)
{
    const std::string draft = copy + ".niegotowa";
    auto removeDraft = [&] {
        for (auto ending : {"", "-journal"}) unlink((draft + ending).c_str());
    };
    removeDraft();
    try {
        backUp(source, draft);
        std::filesystem::rename(draft, copy);
    } catch (...) {
        removeDraft();
        throw;
    }
}

// For whoever looks for a fault: with TORVAN_SQL=1 each statement is printed as SQLite runs it, after its milliseconds.
int printStatement(unsigned, void*, void* statement, void* nanoseconds)
{
    const std::unique_ptr<char, decltype(&sqlite3_free)> filled(sqlite3_expanded_sql(static_cast<sqlite3_stmt*>(statement)), sqlite3_free);
    if (filled) fmt::print(stderr, "{:8.3f}  {}\n", double(*static_cast<std::int64_t*>(nanoseconds)) / 1e6, filled.get());
    return 0;
}

void open(Server& db)
{
    Server::Body& body = db.body();
    const bool onDisk = body.onDisk();
    if (onDisk) refuseNetworkFile(body.file);
    body.connection = connect(body.file);
    if (onDisk) body.presence.watch(body.file);
    if (onDisk) refuseWhatLiesBeside(body);
    const bool doubtful = onDisk && !body.presence.anyOtherRuns() && isNewerThanLog(body.file);  // before anything is written
    sqlite3_busy_handler(body.handle(), waitForOtherProgram, &body);
    // No text that a company brings may reach another file, or give SQLite an address to run.
    sqlite3_limit(body.handle(), SQLITE_LIMIT_ATTACHED, 0);
    for (int arguments : {1, 2})
        sqlite3_create_function(body.handle(), "fts3_tokenizer", arguments, SQLITE_UTF8, nullptr, nullptr, nullptr, nullptr);
    if (std::getenv("TORVAN_SQL")) sqlite3_trace_v2(body.handle(), SQLITE_TRACE_PROFILE, printStatement, nullptr);
    sqlite3_db_config(body.handle(), SQLITE_DBCONFIG_DQS_DML, 0, nullptr);  // a mistyped "name" is no text
    addBuiltins(body.handle());
    addLike(body.handle());
    addRegisteredFunctions(db);
    addProgramFunctions(body);
    refuseForeignFile(body);
    if (onDisk) checkIfDoubtful(body, doubtful);
    useLog(body);
    for (auto setting :
         {"wal_autocheckpoint=0", "synchronous=normal", "temp_store=memory", "cache_size=-65536", "journal_size_limit=67108864"})
        body.native(std::string("pragma ") + setting);
    body.native("pragma user_version");  // the first reading makes the side files
    if (!onDisk) return;
    shareSideFiles(body.file);
    body.logInode = inodeOf(body.file + "-wal");
    body.indexInode = inodeOf(body.file + "-shm");
    faultOfFile(body);  // knows the header from now on
}

}

void Server::copyTo(const std::string& file)
{
    if (inTransaction()) throw DatabaseError("Nie można skopiować bazy danych w trakcie operacji.");
    engine::backUp(own->handle(), file);
    engine::outdateCopies(*this);
}
