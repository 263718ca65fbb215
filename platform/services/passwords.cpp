#include "platform/services/passwords.hpp"
#include <crypt.h>
#include <memory>
#include <stdexcept>

namespace {

std::string hashed(text password, const char* method)
{
    auto work = std::make_unique<crypt_data>();
    const char* hash = crypt_rn(std::string(password).c_str(), method, work.get(), sizeof(crypt_data));
    return hash ? hash : "";
}

}

std::string hashOfPassword(text password)
{
    char method[CRYPT_GENSALT_OUTPUT_SIZE];  // the system's preferred one, with a random salt
    std::string hash = crypt_gensalt_rn(nullptr, 0, nullptr, 0, method, sizeof method) ? hashed(password, method) : "";
    if (hash.empty()) throw std::runtime_error("Nie udało się zabezpieczyć hasła.");
    return hash;
}

bool passwordMatches(text password, text hash) { return hash.starts_with('$') && hashed(password, std::string(hash).c_str()) == hash; }
