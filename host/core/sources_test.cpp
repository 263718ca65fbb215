// Tests that watch over all sources at once.
#include "platform/procedures/rights/codes.hpp"
#include "platform/testing/company.hpp"
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <regex>

namespace {
namespace fs = std::filesystem;

struct Source {
    std::string name, code;
};

std::vector<Source> sources()
{
    fs::path root = TORVAN_SOURCES;
    std::vector<Source> all;
    for (text folder : {"platform", "kontrahent", "zelkorin", "dokument", "host"})
        for (const auto& entry : fs::recursive_directory_iterator(root / folder)) {
            std::string name = entry.path().lexically_relative(root);
            if (name.ends_with("_test.cpp") || !(name.ends_with(".cpp") || name.ends_with(".hpp"))) continue;
            std::ifstream in(entry.path());
            all.push_back({name, ""});
            for (std::string line; std::getline(in, line);)
                if (!replaced(line, " ", "").starts_with("//")) all.back().code += line + "\n";
        }
    return all;
}

// Adjacent literals from `at` on, as one text; `at` ends on what follows them.
std::string literalAt(const std::string& code, std::size_t& at)
{
    std::string whole;
    while (code[at] == '"') {
        for (++at; code[at] != '"'; ++at) whole += code[at] == '\\' && code[++at] == 'n' ? '\n' : code[at];
        at = code.find_first_not_of(" \n", at + 1);
    }
    return whole;
}

// Statements that stand whole as the first argument of a call. One that fmt::format puts together is only a pattern.
std::vector<std::string> statementsOf(const std::string& code)
{
    std::vector<std::string> found;
    for (std::size_t open = code.find('('); open != std::string::npos; open = code.find('(', open + 1)) {
        std::size_t at = code.find_first_not_of(" \n", open + 1);
        text before = text(code).substr(0, open);
        if (code[at] != '"' || code[open - 1] == '\'' || before.ends_with("format") || before.ends_with("sqlText")
            || before.ends_with("EXECSQLWIN") || before.ends_with("EXECSQLWINASK") || before.ends_with("string")
            || before.ends_with("startsWith"))
            continue;
        text rest = text(code).substr(at + 1, 8);
        if (std::ranges::none_of(std::array{"select ", "insert ", "update ", "delete ", "call ", "with "},
                                 [&](text word) { return startsWith(rest, word); }))
            continue;
        if (std::string sql = literalAt(code, at); !sql.ends_with(' ') && (code[at] == ',' || code[at] == ')')) found.push_back(sql);
    }
    return found;
}

}

TEST(Sources, TheDatabaseTakesEveryStatement)
{
    Company company;
    int checked = 0;
    for (const auto& [name, code] : sources()) {
        if (name.starts_with("platform/engine/")) continue;
        for (const std::string& sql : statementsOf(code)) {
            ++checked;
            try {
                company.db.check(sql);
            } catch (const std::exception& failure) {
                ADD_FAILURE() << name << ": " << failure.what() << "\n" << sql;
            }
        }
    }
    EXPECT_GT(checked, 300) << "the search has lost the statements";
}

// Also in pieces of statements, which the test above doesn't see.
TEST(Sources, TheDatabaseKnowsEveryCodeThatATextNames)
{
    Company company;
    int checked = 0;
    for (const auto& [name, code] : sources()) {
        if (name.starts_with("platform/engine/") || name.starts_with("platform/runtime/")) continue;
        for (std::size_t at = code.find("::"); at != std::string::npos; at = code.find("::", at + 2)) {
            const std::size_t line = code.rfind('\n', at) + 1;
            if (std::count(code.begin() + std::ptrdiff_t(line), code.begin() + std::ptrdiff_t(at), '"') % 2 == 0) continue;
            auto isLetter = [&](char c) { return std::isalnum(static_cast<unsigned char>(c)); };
            std::size_t start = at, end = at + 2;
            while (isLetter(code[start - 1])) --start;
            while (isLetter(code[end])) ++end;
            if (!std::isupper(static_cast<unsigned char>(code[start]))) continue;
            ++checked;
            EXPECT_NO_THROW(company.db.check("select " + code.substr(start, end - start)))
                << name << ": " << code.substr(start, end - start);
        }
    }
    EXPECT_GT(checked, 200) << "the search has lost them";
}

TEST(Sources, CallsWithEightArgumentsNameThem)
{
    // Counts what stands in the brackets that open at `at`; the count of a text that is cut in pieces may be too high, never too low.
    auto arguments = [](const std::string& code, std::size_t at) {
        int count = 1;
        for (int depth = 1; depth > 0 && ++at < code.size();)
            if (code[at] == '(') ++depth;
            else if (code[at] == ')') --depth;
            else if (code[at] == ',' && depth == 1) ++count;
        return count;
    };
    for (const auto& [name, code] : sources()) {
        if (name.starts_with("platform/engine/")) continue;
        for (text way : {"\"call ", "= call ", ".call(\""})
            for (std::size_t at = code.find(way); at != std::string::npos; at = code.find(way, at + 1)) {
                const int procedureName = way.starts_with('.');
                EXPECT_LT(arguments(code, code.find('(', at)) - procedureName, 8) << name << ": " << code.substr(at, 50);
            }
    }
}

// What tells a text as it stands can't say which right is missing, nor that the user has been blocked: `permitted` and
// `withMissingRight` do.
TEST(Sources, ARefusalForWantOfARightNamesIt)
{
    for (const auto& [name, code] : sources())
        for (text beginning : {"\"Brak uprawnie", "\"Twoje uprawnienia nie pozwalaj"})
            for (std::size_t at = code.find(beginning); at != std::string::npos; at = code.find(beginning, at + 1)) {
                const text before = text(code).substr(0, code.find_last_not_of(" \n", at - 1) + 1);
                for (text teller : {"MSG_OSTRZEZENIE(", "MSG_INFORMACJA(", "refused(", "refuse(", "warned(", "Refusal("})
                    EXPECT_FALSE(before.ends_with(teller)) << name << ": " << code.substr(at, 80);
            }
}

// The linker keeps a layer from calling what it may not know; this keeps it from including it.
TEST(Sources, LayersIncludeOnlyThoseBeforeThem)
{
    const std::vector<text> layers = {
        "platform/values/",   "platform/engine/",  "platform/tables/",  "platform/procedures/", "platform/sample/", "platform/runtime/",
        "platform/services/", "platform/kadris/",  "platform/common/",  "kontrahent/",          "zelkorin/",        "dokument/",
        "host/core/",         "platform/display/", "platform/testing/", "platform/desk/",       "host/demo/",       "host/main/"};
    auto layerOf = [&](text file) { return std::ranges::find_if(layers, [&](text folder) { return file.starts_with(folder); }); };
    for (const auto& [name, code] : sources()) {
        if (name.ends_with("/fixture.hpp")) continue;
        ASSERT_NE(layerOf(name), layers.end()) << name << " is in no layer";
        for (std::size_t at = code.find("#include "); at != std::string::npos; at = code.find("#include ", at + 1)) {
            std::size_t start = code.find_first_of("<\"", at);
            text included = text(code).substr(start, code.find('\n', start) - start);
            bool allowed = true;
            if (included.starts_with('"')) allowed = layerOf(included.substr(1)) <= layerOf(name);
            else if (included.starts_with("<Q")) allowed = name.starts_with("platform/display/");
            else if (included.starts_with("<sqlite3")) allowed = name.starts_with("platform/engine/");
            EXPECT_TRUE(allowed) << name << " includes " << included;
        }
    }
}

// A right that is granted for a warehouse says nothing until one is named.
TEST(Sources, ARightOfAWarehouseIsAskedForOne)
{
    const std::regex withoutPlace(
        R"re((?:^|[^.>\w])(?:may|mayOnlyOwn|mayOrWarned|lacking|demandRight|only|CompanyRight)\("(\w+)"(?:\)|,(?:\s*"[^"]*")+\)))re");
    int asked = 0;
    for (const auto& [name, code] : sources())
        for (std::sregex_iterator call(code.begin(), code.end(), withoutPlace), end; call != end; ++call, ++asked) {
            const auto right = std::ranges::find_if(allRights(), [&](const Right& one) { return same(one.code, call->str(1)); });
            if (right == allRights().end()) ADD_FAILURE() << name << ": there is no right " << call->str(1);
            else EXPECT_FALSE(right->perWarehouse) << name << ": " << call->str(1) << " is asked for a warehouse";
        }
    EXPECT_GT(asked, 100) << "the search has lost the questions";
}
