// Copies of the sample company for tests. The first test after a build makes the master copy, beside the libraries.
#include "platform/testing/company.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/sample/empty.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/record.hpp"
#include "platform/testing/original.hpp"
#include <clocale>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

namespace {
namespace fs = std::filesystem;

fs::path original;

class FileLock {
public:
    explicit FileLock(const fs::path& file) : descriptor(::open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, S_IRUSR | S_IWUSR))
    {
        if (descriptor < 0 || flock(descriptor, LOCK_EX) != 0) throw DatabaseError("Nie można zablokować pliku " + file.string() + ".");
    }
    ~FileLock() { close(descriptor); }
private:
    int descriptor;
};

template <class F> fs::path libraryOf(F* function)
{
    Dl_info info{};
    if (!dladdr(reinterpret_cast<void*>(function), &info)) throw DatabaseError("Nie można ustalić położenia bibliotek programu.");
    return info.dli_fname;
}

fs::path masterCopy()
{
    const fs::path libraries[] = {libraryOf(makeSampleCompany), libraryOf(fileError), libraryOf(useDatabase)};
    fs::path master = libraries[0].parent_path() / "sample-company.db", unfinished = master.string() + ".new";
    FileLock lock(master.string() + ".lock");
    bool current = fs::exists(master);
    for (const fs::path& library : libraries) current = current && fs::last_write_time(library) < fs::last_write_time(master);
    if (current) return master;
    Server db(":memory:");
    makeSampleCompany(db);
    fs::remove(unfinished);
    db.copyTo(unfinished);
    fs::rename(unfinished, master);
    return master;
}

// What the display makes of the process: it is in the language of its user, but for the comma in numbers.
void speakAsTheProgram()
{
    std::setlocale(LC_ALL, "");
    std::setlocale(LC_NUMERIC, "C");
}

std::string freshCopy(Company::Start start)
{
    speakAsTheProgram();
    setToday(Company::today());
    std::string folder = fs::temp_directory_path() / "torvan-XXXXXX";
    if (!mkdtemp(folder.data())) throw DatabaseError("Nie można utworzyć folderu " + folder + ".");
    std::string file = folder + "/firma.db";
    if (start == Company::Sample) fs::copy_file(original.empty() ? masterCopy() : original, file);
    else {
        Server db(":memory:");
        makeEmptyCompany(db);
        db.copyTo(file);
    }
    return file;
}

Server& use(const std::string& file)
{
    useDatabase(std::make_unique<Server>(file));
    return database();
}
}

void copyCompaniesFrom(std::string file) { original = std::move(file); }

std::string keptCompany(const std::string& name, const std::function<void(Server&)>& grow)
{
    const fs::path file = fs::temp_directory_path() / name, unfinished = file.string() + ".new";
    FileLock lock(file.string() + ".lock");
    if (fs::exists(file)) return file;
    setToday(Company::today());
    fs::copy_file(masterCopy(), unfinished, fs::copy_options::overwrite_existing);
    {
        Server db(unfinished);
        db.run("pragma journal_mode=off");
        db.run("pragma cache_size=-1000000");
        db.atomic([&] { grow(db); });
        db.run("pragma journal_mode=wal");
    }
    fs::rename(unfinished, file);
    return file;
}

Company::Company(Start start) : Company(freshCopy(start)) {}
Company::Company(std::string copy) : Clerk(use(copy)), path(std::move(copy))
{
    GLO::ID_UZYTKOWNIKA = sample::administrator;
    forgetRights();
}

Company::~Company()
{
    useDatabase(nullptr);
    setToday(0);
    std::error_code ignored;
    fs::remove_all(fs::path(path).parent_path(), ignored);
}
