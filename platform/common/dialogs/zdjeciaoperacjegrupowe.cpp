// Pictures of the marked articles, read from and written to files named after their catalogue indexes.
#include "platform/common/dialogs/picturestore.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/popup.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <utility>

namespace {

namespace fs = std::filesystem;

int importPictures(text index, const fs::path& folder)
{
    int count = 0;
    for (const char* extension : {".jpg", ".jpeg", ".png", ".JPG", ".JPEG", ".PNG"}) {
        std::string fileName = pictureName(index) + extension;
        Blob picture;
        if (!PLIKTOBLOB((folder / fileName).string(), picture) || picture.bytes.empty()) continue;
        storePicture(index, fileName, std::move(picture));
        ++count;
    }
    return count;
}

int exportPictures(text index, const fs::path& folder)
{
    int count = 0;
    for (ref id : picturesOf(index)) {
        Blob picture = pictureOf(id);
        if (picture.bytes.empty()) continue;
        text extension = picture.bytes.starts_with("\x89PNG") ? "png" : "jpg";
        fs::path path = folder / fmt::format("{}.{}", pictureName(index), extension);
        for (int copy = 2; fs::exists(path); ++copy) path = folder / fmt::format("{} ({}).{}", pictureName(index), copy, extension);
        writePicture(picture, path.string());
        ++count;
    }
    return count;
}

int removePictures(text index, const fs::path&)
{
    const std::vector<ref> pictures = picturesOf(index);
    for (ref picture : pictures) removePicture(index, picture);
    return int(pictures.size());
}

constexpr struct PictureOperation {
    text name, caption, done;
    int (*work)(text index, const fs::path& folder);
} pictureOperations[] = {{"ImportZdjecia", "Wczytaj zdjęcia zaznaczonych z folderu", "Wczytano zdjęć", importPictures},
                         {"EksportZdjecia", "Zapisz zdjęcia zaznaczonych do folderu", "Zapisano zdjęć", exportPictures},
                         {"UsunZdjecia", "Usuń zdjęcia zaznaczonych", "Usunięto zdjęć", removePictures}};

void carryOut(const PictureOperation& operation, const std::vector<std::tuple<std::string>>& indexes, const std::string& folder)
{
    int count = 0;
    std::int64_t done = 0;
    for (PleaseWait wait("Zdjęcia", operation.caption, true); const auto& [index] : indexes) {
        if (!wait.step(done++, std::ssize(indexes), index)) break;
        count += operation.work(index, folder);
    }
    bool inVain = count == 0 && operation.work == importPictures;
    MSG_INFORMACJA(
        fmt::format("{}: {}.{}", operation.done, count, inVain ? "|Plik JPG lub PNG musi nazywać się jak indeks katalogowy." : ""));
}

}

void POPUPADDZDJECIA(POPUPCLASS& popup, text)
{
    popup.ADDITEM("Zdjęcia", "Zdjecia", 1).icon = "foto";
    popup.ADDITEM("Podgląd zdjęć", "PrzegladZdjecia", 2);
    popup.ADDITEM("Zaznacz artykuły ze zdjęciami", "ZaznaczZdjecia", 2);
    popup.separator(2);
    for (const PictureOperation& operation : pictureOperations) popup.ADDITEM(operation.caption, operation.name, 2);
    popup.separator();
}

// The list hands over every item name that holds "Zdjecia".
void ZDJECIAOPERACJEGRUPOWE(text name, text, int32 kind)
{
    auto operation = std::ranges::find(pictureOperations, name, &PictureOperation::name);
    if (operation == std::end(pictureOperations)) return;
    if (operation->work != exportPictures && !mayOrWarned("ArtykZdjeciaE", GLO::ID_MAGAZYNU)) return;
    auto indexes = rows<std::string>("select distinct INDEKS_KATALOGOWY from ARTYKUL where INDEKS_KATALOGOWY<>'' and ID_ARTYKULU in ("
                                     + markedSelect(kind) + ")");
    if (indexes.empty()) return MSG_OSTRZEZENIE("Nie zaznaczono żadnych artykułów z indeksem katalogowym!");
    bool removing = operation->work == removePictures;
    std::string folder = removing ? "" : chooseFile(operation->caption, FileChoice::Folder, GLO::CUDOCUMENTS);
    if (removing ? !confirmedFor("Czy usunąć zdjęcia zaznaczonych artykułów?",
                                 subjectsOf("ARTYKUL", "ID_ARTYKULU in (" + markedSelect(kind) + ")"))
                 : folder.empty())
        return;
    try {
        carryOut(*operation, indexes, folder);
    } catch (const std::runtime_error& failure) {
        MSG_OSTRZEZENIE(failure.what());
    }
}
