// torvan [FILE]: the program on a company's database; without a file on the sample company in the user's data folder.
#include "host/core/host.hpp"
#include "platform/display/qt.hpp"
#include "platform/engine/server.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/tables/globals.hpp"
#include <cstdio>
#include <filesystem>

namespace {
namespace fs = std::filesystem;

fs::path userFolder(const char* variable, const char* belowHome)
{
    const char* set = std::getenv(variable);
    const char* home = std::getenv("HOME");
    return set && *set ? fs::path(set) : fs::path(home ? home : ".") / belowHome;
}

fs::path prepareFolders()
{
    std::error_code ignored;  // who writes there later says what is wrong
    fs::path data = userFolder("XDG_DATA_HOME", ".local/share") / "torvan";
    fs::create_directories(data / "tymczasowe", ignored);
    fs::permissions(data, fs::perms::owner_all, ignored);
    GLO::LOCALPATH = GLO::PATH = fs::read_symlink("/proc/self/exe", ignored).parent_path();
    GLO::PATH_INI = data / "torvan.ini";
    GLO::CUTEMP = data / "tymczasowe";
    GLO::CUDOCUMENTS = documentsFolder();
    fs::create_directories(GLO::CUDOCUMENTS, ignored);
    return data;
}

}

int main(int argc, char** argv)
{
    if (!hasScreen()) {
        std::fputs("Torvan potrzebuje ekranu, a ten komputer go nie ma.\n", stderr);
        return 1;
    }
    QtDisplay screen(argc, argv, report);
    fs::path data = prepareFolders();
    bool sample = argc < 2 || !*argv[1];
    std::string file = sample ? (data / "firma-przykladowa.db").string() : fs::absolute(argv[1]).string();
    std::error_code ignored;
    fs::current_path(GLO::CUDOCUMENTS, ignored);  // where the file dialogs begin
    int status = 0;
    useDisplay(&screen);
    start([&] {
        try {
            if (openCompany(file, sample)) runHost();
        } catch (const std::exception& failure) {
            status = 1;
            std::fprintf(stderr, "%s\n", failure.what());
            sayFailure(failure.what());
        }
        screen.quit();
    });
    screen.run();
    endThreads();
    useDisplay(nullptr);
    useDatabase(nullptr);
    return status;
}
