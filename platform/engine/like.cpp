// LIKE for Polish texts, letter case and trailing blanks ignored: % any text, _ any character, [a-c] and [^a-c] one of a set.
#include "platform/engine/body.hpp"
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace engine {
namespace {

constexpr auto afterAllLetters = "\xEF\xBF\xBF";  // U+FFFF, which the collation sorts last

UChar32 takeFolded(text source, std::size_t& at)
{
    auto first = static_cast<unsigned char>(source[at]);
    if (first < 0x80) {
        ++at;
        return first >= 'A' && first <= 'Z' ? first + ('a' - 'A') : first;
    }
    UChar32 c;
    U8_NEXT_OR_FFFD(source.data(), at, source.size(), c);
    return u_tolower(c);
}

class Pattern {
public:
    Pattern(text pattern, text escape)
    {
        pattern = pattern.substr(0, pattern.find_last_not_of(' ') + 1);
        for (std::size_t at = 0; at < pattern.size();) {
            bool escaped = !escape.empty() && pattern.substr(at).starts_with(escape) && at + escape.size() < pattern.size();
            if (escaped) at += escape.size();
            std::size_t closing = pattern.find(']', at + 2);
            UChar32 c = takeFolded(pattern, at);
            if (escaped) steps.push_back({Step::Character, c});
            else if (c == '[' && closing != text::npos && escape.empty()) {
                steps.push_back(setOf(pattern.substr(at, closing - at)));
                at = closing + 1;
            } else steps.push_back({c == '%' ? Step::AnyText : c == '_' ? Step::AnyCharacter : Step::Character, c});
        }
    }
    // After a mismatch only the last % needs to take more, so the time is at most text × pattern.
    bool matches(text source) const
    {
        const std::size_t end = source.find_last_not_of(' ') + 1;
        std::size_t step = 0, at = 0, retryStep = 0, retryAt = 0;
        while (true) {
            if (step < steps.size() && steps[step].kind == Step::AnyText) {
                retryStep = ++step;
                if (step == steps.size()) return true;
                at = retryAt = nextChance(source, at, steps[step]);
            } else if (step == steps.size() && at >= end) return true;
            else if (at == source.size()) return false;
            else if (step < steps.size() && steps[step].takes(takeFolded(source, at))) ++step;
            else if (retryStep == 0) return false;
            else {
                U8_FWD_1(source.data(), retryAt, source.size());
                step = retryStep;
                at = retryAt = nextChance(source, retryAt, steps[step]);
            }
        }
    }
private:
    struct Step {
        enum Kind { Character, AnyCharacter, AnyText, InSet, NotInSet } kind;
        UChar32 character = 0;
        std::vector<std::pair<UChar32, UChar32>> ranges;
        bool takes(UChar32 c) const
        {
            if (kind == Character) return c == character;
            for (auto [first, last] : ranges)
                if (c >= first && c <= last) return kind == InSet;
            return kind != InSet;
        }
    };
    // Most of a search inside texts is passing over plain letters that cannot begin the match.
    static std::size_t nextChance(text source, std::size_t at, const Step& wanted)
    {
        if (wanted.kind != Step::Character) return at;
        constexpr int caseBit = 'a' - 'A';
        while (at < source.size() && U8_IS_SINGLE(source[at]) && (source[at] | caseBit) != (wanted.character | caseBit)) ++at;
        return at;
    }
    static Step setOf(text members)
    {
        bool negated = members.size() > 1 && members[0] == '^';
        Step set{negated ? Step::NotInSet : Step::InSet};
        for (std::size_t at = negated; at < members.size();) {
            UChar32 first = takeFolded(members, at);
            bool range = at + 1 < members.size() && members[at] == '-';
            set.ranges.emplace_back(first, range ? takeFolded(members, ++at) : first);
        }
        return set;
    }
    std::vector<Step> steps;
};

void like(sqlite3_context* context, int count, sqlite3_value** values) noexcept
{
    if (sqlite3_value_type(values[0]) == SQLITE_NULL || sqlite3_value_type(values[1]) == SQLITE_NULL) return;
    if (auto* known = static_cast<const Pattern*>(sqlite3_get_auxdata(context, 0)))
        return sqlite3_result_int(context, known->matches(textOf(values[1])));
    auto* pattern = new Pattern(textOf(values[0]), count > 2 ? textOf(values[2]) : text());
    sqlite3_result_int(context, pattern->matches(textOf(values[1])));
    sqlite3_set_auxdata(context, 0, pattern, [](void* kept) { delete static_cast<Pattern*>(kept); });
}

// The bounds between which all texts lie that begin as the pattern does.
template <bool upper> void bound(sqlite3_context* context, int, sqlite3_value** values) noexcept
{
    text pattern = textOf(values[0]);
    answer(context, CLIP(pattern.substr(0, pattern.find_first_of("%_["))) + (upper ? afterAllLetters : ""));
}

}

void addLike(sqlite3* connection)
{
    for (int arguments : {2, 3}) sqlite3_create_function(connection, "like", arguments, pure, nullptr, like, nullptr, nullptr);
    sqlite3_create_function(connection, "like_from", 1, pure, nullptr, bound<false>, nullptr, nullptr);
    sqlite3_create_function(connection, "like_to", 1, pure, nullptr, bound<true>, nullptr, nullptr);
}

}

std::string likeEscaped(text typed) { return replaced(replaced(replaced(typed, "[", "[[]"), "%", "[%]"), "_", "[_]"); }
