// The company's file while programs have it open. Somebody may move it, put another in its place or copy one over it: from then on nothing
// is accepted, because it would go into a file that nobody opens again, or break the new one.
#include "platform/engine/body.hpp"
#include "platform/engine/companyfile.hpp"
#include <array>
#include <ctime>
#include <filesystem>
#include <fmt/format.h>
#include <sys/stat.h>
#include <unistd.h>

namespace fs = std::filesystem;

namespace engine {
namespace {

// Of the file's header. SQLite only raises it; 0 = the header is missing, as while another file is being copied over this one.
std::uint32_t changeCounter(int descriptor)
{
    constexpr off_t place = 24;
    std::array<std::uint8_t, 4> bytes{};
    if (pread(descriptor, bytes.data(), bytes.size(), place) != ssize_t(bytes.size())) return 0;
    std::uint32_t counter = 0;
    for (std::uint8_t one : bytes) counter = counter << 8 | one;
    return counter;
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

// Any change of the header raises its counter, which else stands still while nothing grows. Where it can't be written, the old one must do.
void outdateCopies(Server& db)
try {
    Server::Body& body = db.body();
    if (!body.onDisk()) return;
    unlessOthersWrite(db, [&] { body.native("pragma application_id = " + ::textOf(body.native("pragma application_id").rows[0][0])); });
    body.native("pragma wal_checkpoint(passive)");
} catch (const DatabaseError&) {}

std::string faultOfFile(Server::Body& body)
{
    if (!body.onDisk()) return {};
    if (isNotedDamaged(body.file)) return damagedText(body.file) + " Do tego czasu nie można niczego zapisać.";
    if (hasMoved(body))
        return fmt::format("Plik firmy {} został przeniesiony albo podmieniony, gdy program był otwarty. Niczego nie można już zapisać. "
                           "Zamknij program na wszystkich stanowiskach.",
                           body.file);
    if (!wasCopiedOver(body)) return {};
    noteDamage(body.file);
    return fmt::format("Na plik firmy {} ktoś skopiował inny plik, gdy program był otwarty. Niczego nie można już zapisać. "
                       "Zamknij program na wszystkich stanowiskach i przywróć firmę z kopii poleceniem ./restore.",
                       body.file);
}

}

std::string faultOfFile(Server& db) { return engine::faultOfFile(db.body()); }

// Whoever began to write before the file went ends first; nobody begins any more.
std::string keepLastState(Server& db)
{
    const Server::Body& body = db.body();
    if (!engine::hasMoved(body)) return {};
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
