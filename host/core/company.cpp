#include "platform/sample/company.hpp"
#include "host/core/host.hpp"
#include "platform/engine/companyfile.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/empty.hpp"
#include "platform/services/messages.hpp"
#include <filesystem>
#include <optional>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

// A file under another name, which goes whatever happens: a full disk would leave half of it.
struct Draft {
    const std::string path;
    ~Draft()
    {
        std::error_code ignored;
        for (auto ending : {"", "-journal"}) fs::remove(path + ending, ignored);
    }
};

// Linked when it is whole, so that neither a killed start nor a second program leaves half a company.
void makeFile(const std::string& file, void (*fill)(Server&))
{
    std::error_code failure;
    const Draft draft{file + "." + std::to_string(getpid())};
    fs::create_directories(fs::path(file).parent_path(), failure);
    Server made(":memory:");
    fill(made);
    made.copyTo(draft.path);
    fs::create_hard_link(draft.path, file, failure);
    if (failure && !fs::exists(file)) fs::rename(draft.path, file, failure);
}

bool wantsEmptyCompany(const std::string& file)
{
    const std::string question = "Plik bazy danych " + file
                                 + " nie istnieje.|Czy założyć w nim nową, pustą firmę?||"
                                   "Dostanie standardowe słowniki i typy dokumentów, jeden magazyn oraz administratora bez hasła.|"
                                   "Jej nazwę, adres i NIP wpiszesz w menu Administracja, Dane firmy.";
    return MESSAGE(question, "Torvan: nowa firma", ICON::QUESTION, "&Załóż firmę|Za&kończ", 2) == 1;
}

}

bool openCompany(const std::string& file, bool sample)
{
    std::error_code failure;
    if (!fs::exists(file, failure)) {
        if (failure) throw DatabaseError("Brak dostępu do pliku bazy danych " + file + ".");
        if (fs::is_symlink(file, failure))
            throw DatabaseError("Plik bazy danych " + file + " leży teraz w innym miejscu, " + fs::read_symlink(file).string()
                                + ", ale tam go nie ma.\nPodłącz dysk, na którym leży, albo przywróć firmę z kopii.");
        if (fs::exists(file + "-wal", failure))
            throw DatabaseError("Plik bazy danych " + file + " został przeniesiony, a jego ostatnie zapisy leżą nadal obok, w pliku " + file
                                + "-wal.\nPrzenieś go z powrotem albo przywróć firmę z kopii.");
        if (!sample && !wantsEmptyCompany(file)) return false;
        makeFile(file, sample ? makeSampleCompany : makeEmptyCompany);
    }
    // It may be a copy that failed: a new company in its place would hide the loss.
    const std::string advice = "\nPrzywróć go z kopii. Aby założyć nową firmę, podaj nazwę pliku, który jeszcze nie istnieje.";
    if (fs::file_size(file, failure) == 0) throw DatabaseError("Plik bazy danych " + file + " jest pusty." + advice);
    std::optional<PleaseWait> wait;
    bool stoppable = false;
    const PatientOpening patient([&](text what, bool waits) {
        if (!wait || waits != stoppable) wait.emplace("Torvan", what, stoppable = waits);
        return wait->step(0, 0, what);
    });
    auto opened = std::make_unique<Server>(file);
    if (!opened->value<int>("select count(*) from UZYTKOWNIK"))
        throw DatabaseError("Plik bazy danych " + file + " nie zawiera żadnego użytkownika." + advice);
    completeOlderCompany(*opened);
    useDatabase(std::move(opened));
    return true;
}
