#include "platform/services/pictures.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <unistd.h>

bool PLIKTOBLOB(text path, Blob& blob)
{
    constexpr std::uintmax_t largest = 200'000'000;
    std::error_code failure;
    auto size = std::filesystem::file_size(path, failure);
    if (failure || size > largest) return false;
    std::string bytes(size, '\0');
    if (!std::ifstream(std::string(path), std::ios::binary).read(bytes.data(), std::streamsize(size))) return false;
    blob.bytes = std::move(bytes);
    return true;
}

namespace {
bool writes(const Blob& blob, const std::string& path)
{
    std::ofstream file(path, std::ios::binary);
    file << blob.bytes;
    file.close();
    return !file.fail();
}
}

// On a full disk neither half a file is left nor the former one lost.
int32 BLOBTOPLIK(const Blob& blob, text path)
{
    namespace fs = std::filesystem;
    const std::string target(path);
    std::error_code failure;
    if (!fs::exists(target, failure)) {
        if (writes(blob, target)) return 0;
        fs::remove(target, failure);
        return 1;
    }
    const fs::path former = fs::weakly_canonical(target, failure), draft = former.string() + "." + std::to_string(getpid());
    const bool replaceable = fs::is_regular_file(former, failure) && access(former.c_str(), W_OK) == 0 && std::ofstream(draft);
    if (!replaceable) return !writes(blob, target);  // a device, or a folder that takes no new file
    fs::permissions(draft, fs::status(former, failure).permissions(), failure);
    if (!writes(blob, draft)) failure = std::make_error_code(std::errc::io_error);
    else fs::rename(draft, former, failure);
    if (!failure) return 0;
    fs::remove(draft, failure);
    return 1;
}

std::string pictureName(text name)
{
    std::string safe = CLIP(name);
    std::ranges::replace_if(
        safe, [](unsigned char c) { return c == '/' || c == '\\' || c < ' '; }, '_');
    return safe.find_first_not_of('.') == std::string::npos ? "_" + safe : safe;
}

std::string picturePath(text index, text fileName)
{
    std::string folder = CLIP(POBIERZPARAMKONF("s", "LokalSiecZdjecArt"));
    return folder.empty() ? "" : folder + "/" + pictureName(index) + "/" + pictureName(fileName);
}

Blob pictureOf(ref blobId)
{
    auto found =
        rows<std::string, std::string, Blob>("select INDEKS_KATALOGOWY, NAZWA_PLIKU, ZDJECIE from ARTYKUL_BLOB where ID_BLOBA={}", blobId);
    if (found.empty()) return {};
    auto& [index, fileName, picture] = found[0];
    PLIKTOBLOB(picturePath(index, fileName), picture);
    return picture;
}

std::vector<ref> picturesOf(text index)
{
    std::vector<ref> ids;
    for (auto [id] : rows<ref>("select ID_BLOBA from ARTYKUL_BLOB where INDEKS_KATALOGOWY={} order by DOMYSLNE desc, ID_BLOBA", index))
        ids.push_back(id);
    return ids;
}
