#include "platform/sample/company.hpp"
#include "host/core/host.hpp"
#include <filesystem>
#include <unistd.h>

namespace fs = std::filesystem;

void openCompany(const std::string& file, bool sample)
{
    std::error_code failure;
    if (!fs::exists(file, failure)) {
        if (!sample) throw DatabaseError("Plik bazy danych " + file + " nie istnieje.");
        // Made under another name and linked, so that neither a killed start nor a second program leaves half a company.
        std::string draft = file + "." + std::to_string(getpid());
        fs::create_directories(fs::path(file).parent_path(), failure);
        Server made(":memory:");
        makeSampleCompany(made);
        made.copyTo(draft);
        fs::create_hard_link(draft, file, failure);
        if (failure && !fs::exists(file)) fs::rename(draft, file, failure);
        fs::remove(draft, failure);
    }
    useDatabase(std::make_unique<Server>(file));
}
