// Pictures of the marked articles, read from and written to files named after their catalogue indexes.
#include "platform/kadris/window.hpp"
#include "platform/runtime/popup.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/pictures.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <utility>

namespace {

namespace fs = std::filesystem;

void noteWhetherAny(text index)
{
    database().execute("update ARTYKUL set JEST_ZDJECIE={} where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN) and INDEKS_KATALOGOWY={}",
                       int(!picturesOf(index).empty()), index);
}

void write(const Blob& picture, const fs::path& path)
{
    std::error_code ignored;  // the write that follows tells
    fs::create_directories(path.parent_path(), ignored);
    if (BLOBTOPLIK(picture, path.string()) != 0) throw Refusal("Nie udało się zapisać pliku:|" + path.string());
}

// A picture read from a file of the same name before is replaced.
void store(text index, const std::string& fileName, Blob picture)
{
    if (std::string path = picturePath(index, fileName); !path.empty()) write(std::exchange(picture, {}), path);
    database().atomic([&] {
        if (!database().execute("update ARTYKUL_BLOB set ZDJECIE={} where INDEKS_KATALOGOWY={} and NAZWA_PLIKU={}", picture, index,
                                fileName))
            database().execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY, DOMYSLNE, NAZWA_PLIKU, ZDJECIE) values ({}, {}, {}, {})",
                               index, int(picturesOf(index).empty()), fileName, picture);
        noteWhetherAny(index);
    });
}

int importPictures(text index, const fs::path& folder)
{
    int count = 0;
    for (const char* extension : {".jpg", ".jpeg", ".png", ".JPG", ".JPEG", ".PNG"}) {
        std::string fileName = pictureName(index) + extension;
        Blob picture;
        if (!PLIKTOBLOB((folder / fileName).string(), picture) || picture.bytes.empty()) continue;
        store(index, fileName, std::move(picture));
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
        write(picture, path);
        ++count;
    }
    return count;
}

int removePictures(text index, const fs::path&)
{
    int count = 0;
    database().atomic([&] {
        count = int(database().execute("delete from ARTYKUL_BLOB where INDEKS_KATALOGOWY={}", index));
        noteWhetherAny(index);
    });
    return count;
}

constexpr struct Operation {
    text name, caption, done;
    int (*work)(text index, const fs::path& folder);
} operations[] = {{"ImportZdjec", "Wczytaj zdjęcia zaznaczonych z folderu", "Wczytano zdjęć", importPictures},
                  {"EksportZdjec", "Zapisz zdjęcia zaznaczonych do folderu", "Zapisano zdjęć", exportPictures},
                  {"UsunZdjecia", "Usuń zdjęcia zaznaczonych", "Usunięto zdjęć", removePictures}};

void carryOut(const Operation& operation, const Found<std::tuple<std::string>>& indexes, const std::string& folder)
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
    for (const Operation& operation : operations) popup.ADDITEM(operation.caption, operation.name, 2);
    popup.separator();
}

// The list hands over every item name that it does not know itself.
void ZDJECIAOPERACJEGRUPOWE(text name, text, int32 kind)
{
    auto operation = std::ranges::find(operations, name, &Operation::name);
    if (operation == std::end(operations)) return;
    if (operation->work != exportPictures && !allowedOrWarned("ArtykZdjeciaE", GLO::ID_MAGAZYNU)) return;
    auto indexes = rows<std::string>("select distinct INDEKS_KATALOGOWY from ARTYKUL where INDEKS_KATALOGOWY<>'' and ID_ARTYKULU in ("
                                     + markedSelect(kind) + ")");
    if (indexes.empty()) return MSG_OSTRZEZENIE("Nie zaznaczono żadnych artykułów z indeksem katalogowym!");
    bool removing = operation->work == removePictures;
    std::string folder = removing ? "" : chooseFile(operation->caption, FileChoice::Folder, GLO::CUDOCUMENTS);
    if (removing ? !confirmed("Czy usunąć zdjęcia zaznaczonych artykułów?") : folder.empty()) return;
    try {
        carryOut(*operation, indexes, folder);
    } catch (const std::runtime_error& failure) {
        MSG_OSTRZEZENIE(failure.what());
    }
}
