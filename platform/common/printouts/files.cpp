#include "platform/common/printouts/files.hpp"
#include "platform/engine/server.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/texts.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/foreign.hpp"
#include <filesystem>

std::string safeFileName(text wanted)
{
    constexpr std::size_t longest = 120;
    std::string name;
    for (unsigned char c : TEKSTZPOLNAANG(wanted)) {
        const bool plain = c < 0x80 && std::isalnum(c);
        if (plain || (!name.empty() && (c == '-' || c == '.'))) name += char(c);
        else if (!name.empty() && name.back() != '_') name += '_';
    }
    name.resize(std::min(name.find_last_not_of("_.") + 1, longest));
    return name.empty() ? "plik" : name;
}

namespace {

// What is written without asking where has a folder of its own below the user's documents.
constexpr text printouts = "Wydruki";

std::string pathBelow(const std::filesystem::path& documents, text folder, text name, text extension)
{
    const auto whole = std::filesystem::absolute(documents.empty() ? "." : documents) / folder;
    std::error_code toldWhenWriting;
    std::filesystem::create_directories(whole, toldWhenWriting);
    return whole / safeFileName(name).append(".").append(extension);
}

}

std::string documentPath(text name, text extension) { return pathBelow(GLO::CUDOCUMENTS, "", name, extension); }

std::string readFile(const std::string& path)
{
    Blob content;
    if (!PLIKTOBLOB(path, content)) throw Refusal("Nie można odczytać pliku " + path + "!");
    return std::move(content.bytes);
}

void writeFile(const std::string& path, text bytes)
{
    if (BLOBTOPLIK(Blob{std::string(bytes)}, path) != 0) throw Refusal("Nie można zapisać pliku " + path + "!");
}

void showDocument(text name, text extension, text bytes)
{
    const std::string path = pathBelow(GLO::CUDOCUMENTS, printouts, name, extension);
    writeFile(path, bytes);
    display().openOutside(path);
}

bool doneOrWarned(const std::function<void()>& work)
{
    std::string why;
    try {
        work();
        return true;
    } catch (const Refusal& refusal) {
        why = refusal.what();
    } catch (const DatabaseError& failure) {
        why = failure.what();
    } catch (const BadFile& fault) {
        why = fault.what();
    }
    MSG_OSTRZEZENIE(why);
    return false;
}
