#include "platform/common/dialogs/picturestore.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/sql.hpp"
#include <filesystem>
#include <utility>

namespace {

void noteWhetherAny(text index)
{
    database().execute("update ARTYKUL set JEST_ZDJECIE={} where ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN) and INDEKS_KATALOGOWY={}",
                       int(!picturesOf(index).empty()), index);
}

}

void writePicture(const Blob& picture, const std::string& path)
{
    std::error_code ignored;  // the write that follows tells
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    if (BLOBTOPLIK(picture, path) != 0) throw Refusal("Nie udało się zapisać pliku:|" + path);
}

void storePicture(text index, const std::string& fileName, Blob picture)
{
    if (std::string path = picturePath(index, fileName); !path.empty()) writePicture(std::exchange(picture, {}), path);
    database().atomic([&] {
        if (!database().execute("update ARTYKUL_BLOB set ZDJECIE={} where INDEKS_KATALOGOWY={} and NAZWA_PLIKU={}", picture, index,
                                fileName))
            database().execute("insert into ARTYKUL_BLOB (INDEKS_KATALOGOWY, DOMYSLNE, NAZWA_PLIKU, ZDJECIE) values ({}, {}, {}, {})",
                               index, int(picturesOf(index).empty()), fileName, picture);
        noteWhetherAny(index);
    });
}

void removePicture(text index, ref picture)
{
    database().atomic([&] {
        database().execute("delete from ARTYKUL_BLOB where ID_BLOBA={}", picture);
        noteWhetherAny(index);
    });
}

void makeDefaultPicture(text index, ref picture)
{
    database().execute("update ARTYKUL_BLOB set DOMYSLNE=(ID_BLOBA={}) where INDEKS_KATALOGOWY={}", picture, index);
}
