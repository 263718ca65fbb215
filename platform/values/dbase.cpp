#include "platform/values/dbase.hpp"
#include <algorithm>
#include <cstring>
#include <fmt/format.h>
#include <memory>
#include <shapefil.h>
#include <unicode/unistr.h>

namespace {
using Letters = DbaseTable::Letters;
using Handle = std::unique_ptr<DBFInfo, decltype(&DBFClose)>;
constexpr text damaged = "Plik dBase jest uszkodzony lub niekompletny!";

// The library's file, in memory. Its hooks carry no context, and it would change a real path's extension.
class MemoryFile {
public:
    static constexpr auto name = "table.dbf";
    explicit MemoryFile(text content = {}) : bytes(content) { current = this; }
    MemoryFile(const MemoryFile&) = delete;
    ~MemoryFile() { current = nullptr; }

    std::string bytes;
    SAHooks hooks{open, read, write, seek, tell, nothing, nothing, [](const char*) { return 0; }, [](const char*) {}, std::atof};
private:
    static SAFile open(const char* path, const char*)
    {
        if (text(path) != name) return nullptr;
        current->place = 0;
        return &current->token;
    }
    static SAOffset read(void* into, SAOffset size, SAOffset count, SAFile)
    {
        const std::size_t left = current->bytes.size() - std::min(current->place, current->bytes.size());
        count = size ? std::min(count, left / size) : 0;
        if (count) std::memcpy(into, current->bytes.data() + current->place, size * count);
        current->place += size * count;
        return count;
    }
    static SAOffset write(void* from, SAOffset size, SAOffset count, SAFile)
    {
        current->bytes.resize(std::max(current->bytes.size(), current->place + size * count));
        std::memcpy(current->bytes.data() + current->place, from, size * count);
        current->place += size * count;
        return count;
    }
    static SAOffset seek(SAFile, SAOffset offset, int whence)
    {
        current->place = offset + (whence == SEEK_END ? current->bytes.size() : whence == SEEK_CUR ? current->place : 0);
        return 0;
    }
    static SAOffset tell(SAFile) { return current->place; }
    static int nothing(SAFile) { return 0; }

    static inline thread_local MemoryFile* current = nullptr;
    std::size_t place = 0;
    int token = 0;
};

struct CodePage {
    Letters letters;
    const char *mark, *converter;
};
constexpr CodePage codePages[] = {
    {Letters::Windows1250, "LDID/200", "windows-1250"}, {Letters::Latin2, "LDID/100", "cp852"}, {Letters::Mazovia, "LDID/105", "cp437"}};
// Mazovia is code page 437 with these in place of other letters.
constexpr std::u16string_view polishLetters = u"ąćęłńóśźżĄĆĘŁŃÓŚŹŻ";
constexpr text inMazovia = "\x86\x8D\x91\x92\xA4\xA2\x9E\xA6\xA7\x8F\x95\x90\x9C\xA5\xA3\x98\xA0\xA1";

const CodePage& pageOf(Letters letters) { return *std::ranges::find(codePages, letters, &CodePage::letters); }

std::string decoded(text bytes, Letters letters)
{
    if (letters == Letters::Windows1250) return fromWindows1250(bytes);
    icu::UnicodeString characters(bytes.data(), int32(bytes.size()), pageOf(letters).converter);
    for (std::size_t i = 0; letters == Letters::Mazovia && i < bytes.size(); ++i)
        if (const auto place = inMazovia.find(bytes[i]); place != text::npos) characters.setCharAt(int32(i), polishLetters[place]);
    std::string result;
    return characters.toUTF8String(result);
}

std::string encoded(text value, Letters letters)
{
    if (letters == Letters::Windows1250) return toWindows1250(value);
    const auto characters = icu::UnicodeString::fromUTF8(icu::StringPiece(value.data(), int32(value.size())));
    std::string bytes(std::size_t(characters.length()), '?');
    for (int32 i = 0; i < characters.length(); ++i) {
        constexpr char unknown = '\x1a';
        const auto place = letters == Letters::Mazovia ? polishLetters.find(characters[i]) : text::npos;
        char one[2] = "?";
        if (place != text::npos) one[0] = inMazovia[place];
        else characters.extract(i, 1, one, sizeof one, pageOf(letters).converter);
        const bool replacedInMazovia = letters == Letters::Mazovia && place == text::npos && inMazovia.find(one[0]) != text::npos;
        bytes[std::size_t(i)] = one[0] == unknown || replacedInMazovia ? '?' : one[0];
    }
    return bytes;
}

// Many programs leave no mark. Another code page than the usual one is taken only if it makes more Polish letters of the records.
Letters likeliest(text records, Letters usual)
{
    std::string beyondAscii;
    std::ranges::copy_if(records, std::back_inserter(beyondAscii), [](unsigned char each) { return each > 127; });
    const auto polishIn = [&](Letters letters) {
        const auto read = icu::UnicodeString::fromUTF8(decoded(beyondAscii, letters));
        return std::count_if(read.getBuffer(), read.getBuffer() + read.length(),
                             [](char16_t each) { return polishLetters.find(each) != text::npos; });
    };
    for (const CodePage& page : codePages)
        if (polishIn(page.letters) > polishIn(usual)) usual = page.letters;
    return usual;
}

// Nothing = the cell is not of its column's type.
std::optional<Value> valueOf(text cell, DbaseTable::Type type, Letters letters)
{
    cell = cell.substr(0, cell.find('\0'));
    auto given = [](const auto& value) { return value ? std::optional(toValue(*value)) : std::nullopt; };
    if (type == DbaseTable::Number) return given(foreignNumber(cell));
    if (type == DbaseTable::Day) return given(foreignDate(cell == "00000000" ? "" : cell));
    return CLIP(decoded(cell, letters));
}

std::string cellOf(const Value& value, const DbaseTable::Column& column, Letters letters)
{
    const auto width = std::size_t(column.width);
    std::string cell = column.type == DbaseTable::Number
                           ? fmt::format("{:>{}.{}f}", toPlaces(numberOf(value), column.places), width, column.places)
                       : column.type == DbaseTable::Day ? replaced(isoDate(fromValue<date>(value)), "-", "")
                                                        : encoded(textOf(value), letters);
    if (column.type == DbaseTable::Number && cell.size() > width)
        throw BadFile(fmt::format("Liczba {} nie mieści się w polu {}!", textOf(value), column.name));
    cell.resize(width, ' ');
    return cell;
}

// Answers where each of the columns begins in a record.
std::vector<std::size_t> readColumns(DBFInfo& file, const std::vector<text>& wanted, std::vector<DbaseTable::Column>& columns)
{
    std::vector<std::size_t> starts;
    int start = 1;  // after the mark of deletion
    for (int i = 0, width = 0, places = 0; i < DBFGetFieldCount(&file); ++i, start += width) {
        char name[XBASE_FLDNAME_LEN_READ + 1] = "";
        DBFGetFieldInfo(&file, i, name, &width, &places);
        if (start + width > file.nRecordLength) throw BadFile(std::string(damaged));
        if (!wanted.empty() && std::ranges::none_of(wanted, [&](text one) { return same(one, name); })) continue;
        const char type = DBFGetNativeFieldType(&file, i);
        columns.push_back({fromWindows1250(name), type == 'F' ? DbaseTable::Number : DbaseTable::Type(type), width, places});
        starts.push_back(std::size_t(start));
    }
    return starts;
}
}

DbaseTable DbaseTable::parse(text content, Letters letters, const std::vector<text>& wanted)
{
    MemoryFile memory(content);
    const Handle file(DBFOpenLL(MemoryFile::name, "rb", &memory.hooks), DBFClose);
    if (!file || DBFGetFieldCount(file.get()) == 0
        || file->nHeaderLength + std::int64_t(file->nRecords) * file->nRecordLength > std::ssize(content))
        throw BadFile(std::string(damaged));
    const char* mark = DBFGetCodePage(file.get());
    const auto marked = std::ranges::find(codePages, text(mark ? mark : ""), &CodePage::mark);
    letters = marked != std::end(codePages) ? marked->letters : likeliest(content.substr(std::size_t(file->nHeaderLength)), letters);

    DbaseTable table;
    const auto starts = readColumns(*file, wanted, table.columns);
    for (int number = 0; number < file->nRecords; ++number) {
        const char* record = DBFReadTuple(file.get(), number);
        if (!record || (*record != ' ' && *record != '*')) throw BadFile(std::string(damaged));
        if (*record == '*') continue;
        Line& line = table.lines.emplace_back();
        table.recordNumbers.push_back(number + 1);
        for (const Column& column : table.columns) {
            const auto value = valueOf(text(record + starts[line.size()], std::size_t(column.width)), column.type, letters);
            if (!value) throw BadFile(fmt::format("Rekord {}: niepoprawna wartość pola {}!", number + 1, column.name));
            line.push_back(*value);
        }
    }
    return table;
}

std::string DbaseTable::bytes(Letters letters) const
{
    MemoryFile memory;
    Handle file(DBFCreateLL(MemoryFile::name, pageOf(letters).mark, &memory.hooks), DBFClose);
    for (const Column& column : columns)
        if (!file || DBFAddNativeFieldType(file.get(), column.name.c_str(), column.type, column.width, column.places) < 0)
            throw BadFile("Nie można utworzyć pola " + column.name + " w pliku dBase!");
    for (int number = 0; const Line& line : lines) {
        std::string record = " ";
        for (std::size_t i = 0; i < columns.size(); ++i) record += cellOf(line.at(i), columns[i], letters);
        if (!DBFWriteTuple(file.get(), number++, record.data())) throw BadFile("Nie można zapisać rekordu w pliku dBase!");
    }
    file.reset();
    return std::move(memory.bytes);
}

int DbaseTable::find(text name) const
{
    const auto found = std::ranges::find_if(columns, [&](const Column& column) { return column.name == name || same(column.name, name); });
    return found == columns.end() ? -1 : int(found - columns.begin());
}

Value DbaseTable::value(const Line& line, text name) const
{
    const int place = find(name);
    return place < 0 ? Value() : line[std::size_t(place)];
}
