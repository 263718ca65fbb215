// The company's file while programs have it open. Somebody may move it, put another in its place or copy one over it: from then on nothing
// is accepted, because it would go into a file that nobody opens again, or break the new one.
#include "platform/engine/body.hpp"
#include "platform/engine/companyfile.hpp"
#include <array>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <optional>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace engine {
namespace {

std::uint32_t bigEndian(const std::uint8_t* bytes)
{
    std::uint32_t number = 0;
    for (int i = 0; i < 4; ++i) number = number << 8 | bytes[i];
    return number;
}

// Of the file's header. SQLite only raises it; 0 = the header is missing, as while another file is being copied over this one.
std::uint32_t changeCounter(int descriptor)
{
    constexpr off_t place = 24;
    std::array<std::uint8_t, 4> bytes{};
    return pread(descriptor, bytes.data(), bytes.size(), place) == ssize_t(bytes.size()) ? bigEndian(bytes.data()) : 0;
}

bool hasMoved(const Server::Body& body)
{
    int moved = 0;
    return sqlite3_file_control(body.handle(), "main", SQLITE_FCNTL_HAS_MOVED, &moved) == SQLITE_OK && moved;
}

bool wasCopiedOver(Server::Body& body)
{
    const std::uint32_t now = changeCounter(body.presence.file());
    if (now < body.changeCounter) return true;
    body.changeCounter = now;
    return false;
}

sqlite3_file* fileOf(const Server::Body& body, int pointer)
{
    sqlite3_file* found = nullptr;
    sqlite3_file_control(body.handle(), "main", pointer, &found);
    return found && found->pMethods ? found : nullptr;
}
sqlite3_file* logOf(const Server::Body& body) { return fileOf(body, SQLITE_FCNTL_JOURNAL_POINTER); }

// People take what lies beside the company for rubbish.
bool hasLostLog(const Server::Body& body)
{
    return logOf(body) && (inodeOf(body.file + "-wal") != body.logInode || inodeOf(body.file + "-shm") != body.indexInode);
}

// The programs that have it open still reach it.
std::string saveLostLog(const Server::Body& body)
{
    const Presence::Turn others(body.presence);
    int all = 0, saved = 0;
    if (sqlite3_wal_checkpoint_v2(body.handle(), "main", SQLITE_CHECKPOINT_FULL, &all, &saved) == SQLITE_OK && saved == all)
        return "Wszystko, co było dotąd zapisane, jest w pliku firmy.";
    return "Nie wyłączaj komputera, zanim go zamkniesz: ostatnie dokumenty trafią do pliku firmy dopiero wtedy.";
}

// The beginning of a log's index, and of a log, as SQLite documents them.
struct LogIndex {
    std::uint32_t version, unused, change;
    std::uint8_t initialised, bigEndian;
    std::uint16_t pageSize;
    std::uint32_t frames, pages, checksum[2];
    std::uint8_t salt[8];
    std::uint32_t own[2], secondCopy[12];
    std::uint32_t inFile;  // how many of the frames the file has by now
};
constexpr int logHeader = 32, frameHeader = 24, saltOfLog = 16, saltOfFrame = 8, saltSize = 8;
constexpr std::uint32_t longLog = 1000;  // in pages

std::uint32_t numberAt(const char* bytes) { return bigEndian(reinterpret_cast<const std::uint8_t*>(bytes)); }

// It runs from the log's header through all frames, over words in the order of bytes that the header names.
class LogChecksum {
public:
    explicit LogChecksum(const char* header) : littleEndian((header[3] & 1) == 0) {}
    void add(const char* bytes, std::size_t size)
    {
        for (const char* end = bytes + size; bytes != end; bytes += 2 * sizeof first) {
            first += word(bytes) + second;
            second += word(bytes + sizeof first) + first;
        }
    }
    bool isNotedAt(const char* place) const { return first == numberAt(place) && second == numberAt(place + sizeof first); }
private:
    std::uint32_t word(const char* at) const { return littleEndian ? __builtin_bswap32(numberAt(at)) : numberAt(at); }
    const bool littleEndian;
    std::uint32_t first = 0, second = 0;
};

// Exact only for who may write.
std::optional<LogIndex> indexOfLog(const Server::Body& body)
{
    constexpr int mapped = 32768;
    sqlite3_file* company = fileOf(body, SQLITE_FCNTL_FILE_POINTER);
    void volatile* shared = nullptr;
    if (!company || !logOf(body) || company->pMethods->xShmMap(company, 0, mapped, 0, &shared) != SQLITE_OK || !shared) return std::nullopt;
    LogIndex index;
    std::memcpy(&index, const_cast<const void*>(shared), sizeof index);
    return index;
}

// The last page that anybody has committed stands where the index says, or another log was copied over this one.
bool isLogOurs(const Server::Body& body)
{
    constexpr int checksumAt = 16;
    const std::optional<LogIndex> index = indexOfLog(body);
    if (!index || index->frames == 0) return true;
    std::array<std::uint8_t, frameHeader> last{};
    const sqlite3_int64 place = logHeader + sqlite3_int64(index->frames - 1) * (frameHeader + index->pageSize);
    if (logOf(body)->pMethods->xRead(logOf(body), last.data(), frameHeader, place) != SQLITE_OK) return false;
    return std::equal(index->salt, index->salt + saltSize, last.data() + saltOfFrame)
           && bigEndian(last.data() + checksumAt) == index->checksum[0] && bigEndian(last.data() + checksumAt + 4) == index->checksum[1];
}

// The same in all programs: when the file was moved.
std::string rescueName(const Server::Body& body)
{
    struct stat moved {};
    fstat(body.presence.file(), &moved);
    std::tm when{};
    localtime_r(&moved.st_ctim.tv_sec, &when);
    std::array<char, 32> day{};
    std::strftime(day.data(), day.size(), "%F-%H%M%S", &when);
    return fmt::format("{}.ocalona-{}", body.file, day.data());
}

// The log holds changes of the file that was here. A program that opened the new file with it would break that one.
void removeLogOfOther(const Server::Body& body)
{
    std::error_code ignored;
    if (!fs::exists(body.file, ignored)) return;  // it may yet come back
    for (auto [ending, inode] : {std::pair{"-wal", body.logInode}, {"-shm", body.indexInode}})
        if (inode != 0 && inodeOf(body.file + ending) == inode) unlink((body.file + ending).c_str());
}

}

std::uint64_t inodeOf(const std::string& file)
{
    struct stat found {};
    return stat(file.c_str(), &found) == 0 ? found.st_ino : 0;
}

// Any change of the header raises its counter, which else stands still while nothing grows. SQLite counts on from the one that it has read, not
// from its own last one, but reads it again when a change is taken back.
static void raiseCounter(Server::Body& body)
{
    const std::string change = "pragma application_id = " + ::textOf(body.native("pragma application_id").rows[0][0]);
    for (const std::string& step :
         {std::string("savepoint counter"), change, std::string("rollback to counter"), std::string("release counter"), change})
        body.native(step);
}

// Where it can't be written, the old one must do.
void outdateCopies(Server& db)
try {
    Server::Body& body = db.body();
    if (!body.onDisk()) return;
    unlessOthersWrite(db, [&] { raiseCounter(body); });
    body.native("pragma wal_checkpoint(passive)");
} catch (const DatabaseError&) {}

// The counter rises with the first change in each log, and before what a long one holds goes into the file. So a copy of the file, whoever took
// it, has a lower one than the open file or lacks only what stands in the log, and a log tells which file it goes with.
void keepLog(Server::Body& body)
{
    const std::optional<LogIndex> index = body.onDisk() ? indexOfLog(body) : std::nullopt;
    if (!index) return;
    const bool raises = index->frames == index->inFile || index->frames >= longLog;
    if (raises) raiseCounter(body);
    body.logMayEnd = raises || index->inFile == 0;  // since its first change
}

void endLog(Server::Body& body)
{
    if (const auto index = body.logMayEnd ? indexOfLog(body) : std::nullopt; index && index->frames >= longLog)
        sqlite3_wal_checkpoint_v2(body.handle(), "main", SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

// A frame that a killed program has not written whole ends the log, as it does for SQLite.
bool isLogOfFile(const Server::Body& body)
{
    constexpr int pageSizeAt = 8, counterAt = 24, headerSum = 24, frameSum = 16, mostInPage = 65536;
    std::ifstream log(body.file + "-wal", std::ios::binary);
    std::array<char, logHeader> header{};
    if (!log.read(header.data(), header.size())) return true;
    LogChecksum sum(header.data());
    sum.add(header.data(), headerSum);
    const std::uint32_t pageSize = numberAt(header.data() + pageSizeAt);
    if (!sum.isNotedAt(header.data() + headerSum) || pageSize > mostInPage) return true;
    std::uint32_t first = 0, last = 0;
    for (std::vector<char> frame(frameHeader + pageSize); log.read(frame.data(), std::streamsize(frame.size()));) {
        sum.add(frame.data(), saltOfFrame);
        sum.add(frame.data() + frameHeader, pageSize);
        if (!std::equal(header.data() + saltOfLog, header.data() + saltOfLog + saltSize, frame.data() + saltOfFrame)
            || !sum.isNotedAt(frame.data() + frameSum))
            break;
        if (numberAt(frame.data()) != 1) continue;
        last = numberAt(frame.data() + frameHeader + counterAt);
        if (!first) first = last;
    }
    const std::uint32_t ofFile = changeCounter(body.presence.file());
    return !first || (ofFile + 1 >= first && ofFile <= last);
}

std::string faultOfFile(Server::Body& body)
{
    if (!body.onDisk()) return {};
    if (isNotedDamaged(body.file)) return notedDamage(body.file);
    if (hasMoved(body))
        return fmt::format("Plik firmy {} został przeniesiony albo podmieniony, gdy program był otwarty. Niczego nie można już zapisać. "
                           "Zamknij program na wszystkich stanowiskach.",
                           body.file);
    if (hasLostLog(body))
        return fmt::format("Ktoś usunął albo podmienił plik {0}-wal lub {0}-shm, gdy program był otwarty. Niczego nie można już zapisać. "
                           "Zamknij program na wszystkich stanowiskach, a potem otwórz go ponownie.",
                           body.file);
    if (!wasCopiedOver(body)) return {};
    const std::string fault =
        fmt::format("Na plik firmy {} ktoś skopiował inny plik, gdy program był otwarty. Niczego nie można już zapisać. "
                    "Zamknij program na wszystkich stanowiskach i przywróć firmę z kopii poleceniem ./restore.",
                    body.file);
    noteDamage(body.file, fault);
    return fault;
}

// Without what it held last, the rest must not get into the file either.
std::string faultOfLog(Server::Body& body)
{
    if (!body.onDisk() || isLogOurs(body)) return {};
    sqlite3_db_config(body.handle(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    const std::string fault =
        fmt::format("Ktoś zmienił plik {}-wal, gdy program był otwarty. Niczego nie można już zapisać. Zamknij program na wszystkich "
                    "stanowiskach, a potem otwórz go ponownie i sprawdź, czy są w nim ostatnie dokumenty.",
                    body.file);
    noteDamage(body.file, fault);
    return fault;
}

}

std::string faultOfFile(Server& db) { return engine::faultOfFile(db.body()); }

// Whoever began to write before the file went ends first; nobody begins any more.
std::string keepLastState(Server& db)
{
    const Server::Body& body = db.body();
    if (!engine::hasMoved(body)) return engine::hasLostLog(body) ? engine::saveLostLog(body) : "";
    if (std::error_code ignored; !fs::exists(fs::path(body.file).parent_path(), ignored))
        return "Zniknął cały folder, w którym leżał. Jest w nim wszystko: przenieś go z powrotem, a praca pójdzie dalej, albo otwórz firmę w nowym "
               "miejscu.";
    const std::string copy = engine::rescueName(body);
    const engine::Presence::Turn others(body.presence);
    try {
        db.atomic([] {});
        if (!fs::exists(copy)) engine::keepCopy(body.handle(), copy);
    } catch (const std::exception& failure) {
        return fmt::format("Nie udało się zachować tego, co w nim było. {}", failure.what());
    }
    engine::removeLogOfOther(body);
    return fmt::format("Wszystko, co było w nim zapisane, jest teraz w pliku {}. Aby do tego wrócić, użyj polecenia ./restore.", copy);
}
