#include "platform/values/dbase.hpp"
#include <gtest/gtest.h>
#include <random>

namespace {
using Letters = DbaseTable::Letters;

DbaseTable goods()
{
    return {{{"NAZWA", DbaseTable::Characters, 12},
             {"ILOSC", DbaseTable::Number, 8, 3},
             {"DATA", DbaseTable::Day, 8},
             {"TAK", DbaseTable::Logical}},
            {{"Żółć gęślą", -12.125, toValue(dateOf(2024, 2, 29)), "1"}, {" Ślad", 0.0, toValue(date()), "N"}}};
}
}

TEST(Dbase, ATableComesBackInEachCodePage)
{
    constexpr std::size_t markOfCodePage = 29;
    for (Letters letters : {Letters::Windows1250, Letters::Latin2, Letters::Mazovia}) {
        std::string written = goods().bytes(letters);
        EXPECT_EQ(DbaseTable::parse(written).lines, goods().lines);
        written[markOfCodePage] = 0;
        for (Letters usual : {Letters::Windows1250, Letters::Mazovia}) EXPECT_EQ(DbaseTable::parse(written, usual).lines, goods().lines);
    }
    std::string file = goods().bytes(Letters::Mazovia);
    const auto first = file.find(" \xA1\xA2\x92\x8D g\x91\x9El\x86   -12.125202402291");
    ASSERT_NE(first, std::string::npos);
    file[first] = '*';
    EXPECT_EQ(DbaseTable::parse(file).recordNumbers, std::vector{2});

    DbaseTable wide = goods();
    wide.lines[0][1] = 12345.0;
    EXPECT_THROW(wide.bytes(), BadFile);
}

TEST(Dbase, ACutFileIsRefusedAndAScrambledOneNeverCrashes)
{
    const std::string file = goods().bytes();
    for (std::size_t length = 0; length < file.size() - 1; ++length)
        EXPECT_THROW(DbaseTable::parse(file.substr(0, length)), BadFile) << length;
    std::mt19937 dice;
    int refused = 0;
    for (int round = 0; round < 3000; ++round) {
        std::string scrambled = file;
        for (int i = 0; i < 3; ++i) scrambled[dice() % file.size()] = char(dice());
        try {
            DbaseTable::parse(scrambled);
        } catch (const BadFile&) {
            ++refused;
        }
    }
    EXPECT_GT(refused, 500);
}
