#include "kontrahent/dictionaries.hpp"
#include <filesystem>

byte RENAMEDIR(text from, text to)
{
    std::error_code failure;
    std::filesystem::rename(from, to, failure);
    return static_cast<byte>(failure.value());
}
