#include "platform/vestran/pictures.hpp"
#include <filesystem>
#include <fstream>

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

int32 BLOBTOPLIK(const Blob& blob, text path)
{
    std::ofstream file(std::string(path), std::ios::binary);
    file << blob.bytes;
    file.close();
    return file.fail();
}
