// A running program holds a lock on one byte far beyond the end of the database's file. The system frees it when the program dies.
#include "platform/engine/programs.hpp"
#include "platform/engine/body.hpp"
#include "platform/engine/companyfile.hpp"
#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <mntent.h>
#include <mutex>
#include <random>
#include <thread>
#include <unistd.h>
#include <utility>

namespace engine {
namespace {

constexpr std::int64_t firstNumber = std::int64_t(1) << 40, lastNumber = std::int64_t(1) << 52;  // SQLite's own bytes lie at 2^30
constexpr std::int64_t turnByte = firstNumber - 1;

// Closing any descriptor of a file drops the locks that SQLite holds on it in this process, so ours are closed with the last database.
struct Descriptors {
    std::mutex guard;
    std::vector<int> all;
    int inUse = 0;
};
Descriptors& descriptors()
{
    static auto& only = *new Descriptors;
    return only;
}

struct flock bytes(short kind, std::int64_t first, std::int64_t count)
{
    return {.l_type = kind, .l_whence = SEEK_SET, .l_start = first, .l_len = count};
}

bool anotherHolds(int descriptor, std::int64_t first, std::int64_t count)
{
    auto asked = bytes(F_WRLCK, first, count);
    return descriptor >= 0 && (fcntl(descriptor, F_OFD_GETLK, &asked) != 0 || asked.l_type != F_UNLCK);
}

thread_local std::string unsavedForm;
thread_local PatientOpening::Tell opening;

Server::Body& bodyOf(sqlite3_context* context) { return *static_cast<Server::Body*>(sqlite3_user_data(context)); }

}

Presence::Presence()
{
    std::random_device source;
    own = std::uniform_int_distribution(firstNumber, lastNumber)(source);
    std::lock_guard lock(descriptors().guard);
    ++descriptors().inUse;
}

Presence::~Presence()
{
    auto mine = bytes(F_UNLCK, own, 1);
    if (descriptor >= 0) fcntl(descriptor, F_OFD_SETLK, &mine);
    std::lock_guard lock(descriptors().guard);
    if (--descriptors().inUse > 0) return;
    for (int unused : std::exchange(descriptors().all, {})) ::close(unused);
}

void Presence::watch(const std::string& file)
{
    descriptor = ::open(file.c_str(), O_RDWR | O_CLOEXEC);
    if (descriptor < 0) throw DatabaseError("Nie można otworzyć bazy danych " + file + ". Sprawdź uprawnienia do pliku i jego folderu.");
    std::lock_guard lock(descriptors().guard);
    descriptors().all.push_back(descriptor);
}

void Presence::announce()
{
    auto mine = bytes(F_WRLCK, own, 1);
    if (descriptor >= 0 && fcntl(descriptor, F_OFD_SETLK, &mine) != 0)
        throw DatabaseError("Dysk z bazą danych nie obsługuje blokad plików. Przenieś bazę na dysk tego komputera.");
}

// SQLite's places: from when a program first reads until it closes.
bool Presence::isFileHeld() const
{
    constexpr std::int64_t first = (std::int64_t(1) << 30) + 2, count = 510;
    return anotherHolds(descriptor, first, count);
}

bool Presence::isIndexHeld(const std::string& index) const
{
    constexpr std::int64_t place = 128;
    const int opened = ::open(index.c_str(), O_RDWR | O_CLOEXEC);
    if (opened < 0) return false;
    std::lock_guard lock(descriptors().guard);
    descriptors().all.push_back(opened);
    return anotherHolds(opened, place, 1);
}

Presence::Turn::Turn(const Presence& program) : descriptor(program.descriptor)
{
    auto turn = bytes(F_WRLCK, turnByte, 1);
    fcntl(descriptor, F_OFD_SETLKW, &turn);
}

Presence::Turn::~Turn()
{
    auto turn = bytes(F_UNLCK, turnByte, 1);
    fcntl(descriptor, F_OFD_SETLK, &turn);
}

bool Presence::runsElsewhere(std::int64_t program) const { return program >= firstNumber && anotherHolds(descriptor, program, 1); }
bool Presence::anyOtherRuns() const { return anotherHolds(descriptor, firstNumber, lastNumber - firstNumber + 1); }

void addProgramFunctions(Server::Body& body)
{
    auto add = [&](const char* name, int arguments, void (*function)(sqlite3_context*, int, sqlite3_value**)) {
        sqlite3_create_function(body.handle(), name, arguments, SQLITE_UTF8 | SQLITE_INNOCUOUS, &body, function, nullptr, nullptr);
    };
    add("this_program", 0, [](sqlite3_context* c, int, sqlite3_value**) { sqlite3_result_int64(c, bodyOf(c).presence.number()); });
    add("runs_elsewhere", 1, [](sqlite3_context* c, int, sqlite3_value** given) {
        sqlite3_result_int(c, bodyOf(c).presence.runsElsewhere(sqlite3_value_int64(given[0])));
    });
    add("written_by_window", 0, [](sqlite3_context* c, int, sqlite3_value**) { sqlite3_result_int(c, bodyOf(c).isWindowsOwn()); });
    add("held_by", 1, [](sqlite3_context* c, int, sqlite3_value** given) { bodyOf(c).heldBy = CLIP(textOf(given[0])); });
    add("unsaved_form", 0, [](sqlite3_context* c, int, sqlite3_value**) {
        sqlite3_result_text(c, unsavedForm.c_str(), int(unsavedForm.size()), SQLITE_TRANSIENT);
    });
}

bool tellOpening(text what, bool waits) { return opening && opening(what, waits); }

void writePostponed(Server& db)
{
    Server::Body& body = db.body();
    const std::vector<std::string> statements = std::exchange(body.postponed, {});
    auto work = [&] {
        for (const std::string& statement : statements) db.run(statement);
    };
    const auto before = sqlite3_total_changes64(body.handle());
    if (!statements.empty() && !unlessOthersWrite(db, work)) body.postponed = statements;
    body.changesBesides += sqlite3_total_changes64(body.handle()) - before;
}

}

bool changedElsewhere(Server& db)
{
    Server::Body& body = db.body();
    const auto version = fromValue<std::int64_t>(body.control("pragma data_version").rows[0][0]);
    return std::exchange(body.dataVersion, version) != version;
}

void writeWhenFree(Server& db, std::vector<std::string> statements)
{
    std::ranges::move(statements, std::back_inserter(db.body().postponed));
    if (!db.inTransaction()) engine::writePostponed(db);
}

void writeIfFree(Server& db, const std::function<void()>& work)
{
    if (!db.inTransaction()) engine::unlessOthersWrite(db, work);
}

void letOthersWrite() { std::this_thread::sleep_for(8 * engine::nap); }

PatientOpening::PatientOpening(Tell tell) { engine::opening = std::move(tell); }
PatientOpening::~PatientOpening() { engine::opening = {}; }

ByWindow::ByWindow(Server& server) : db(server) { ++db.body().byWindow; }
ByWindow::~ByWindow() { --db.body().byWindow; }
bool isByWindow(Server& db) { return db.body().byWindow > 0; }

UnsavedForm::UnsavedForm(text table, ref row) : outer(std::exchange(engine::unsavedForm, nameOf(table, row))) {}
UnsavedForm::~UnsavedForm() { engine::unsavedForm = outer; }
std::string UnsavedForm::nameOf(text table, ref row) { return std::string(table) + " " + std::to_string(std::int64_t(row)); }

bool isOnNetwork(const std::string& path, const std::string& mounts)
{
    std::error_code ignored;
    const std::string place = std::filesystem::weakly_canonical(std::filesystem::absolute(path, ignored), ignored).string() + "/";
    std::unique_ptr<FILE, int (*)(FILE*)> table(setmntent(mounts.c_str(), "re"), endmntent);
    std::string deepest, type;
    while (mntent* mount = table ? getmntent(table.get()) : nullptr) {
        std::string folder = mount->mnt_dir;
        if (!folder.ends_with('/')) folder += '/';
        if (place.starts_with(folder) && folder.size() >= deepest.size()) deepest = folder, type = mount->mnt_type;
    }
    return engine::isOneOf(type, {"nfs", "nfs4", "cifs", "smb3", "smbfs", "ncpfs", "afs", "ceph", "coda", "9p", "davfs", "vboxsf",
                                  "fuse.sshfs", "fuse.glusterfs", "fuse.gvfsd-fuse", "fuse.rclone", "fuse.s3fs"});
}
