#include "platform/common/printouts/bars.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/words.hpp"
#include <gtest/gtest.h>

TEST(Words, AmountsAreDeclined)
{
    const std::pair<decimal, text> cases[] = {
        {0, "zero złotych 00/100"},
        {1.005, "jeden złoty 01/100"},
        {112.5, "sto dwanaście złotych 50/100"},
        {1022, "jeden tysiąc dwadzieścia dwa złote 00/100"},
        {-14001.99, "minus czternaście tysięcy jeden złotych 99/100"},
        {3000504.999, "trzy miliony pięćset pięć złotych 00/100"},
    };
    for (auto [amount, words] : cases) EXPECT_EQ(inWords(amount), words);
    EXPECT_EQ(inWords(2, "EUR"), "dwa EUR 00/100");
}

TEST(Words, FiguresKeepThePlacesTheyNeed)
{
    EXPECT_EQ(quantityText(1200), "1 200");
    EXPECT_EQ(quantityText(-2.125), "-2,125");
    EXPECT_EQ(priceText(3), "3,00");
    EXPECT_EQ(priceText(0.1234), "0,1234");
    EXPECT_EQ(accountText("35", "999900050000000012345678"), "35 9999 0005 0000 0000 1234 5678");
    EXPECT_EQ(accountText("", "DE89370400440532013000"), "DE89370400440532013000");
}

TEST(Bars, TheCodeDecidesTheSymbology)
{
    EXPECT_EQ(barsOf("5901234123457"), "111"
                                       "311211231222212214112311"
                                       "11111"
                                       "222121221411113212311312"
                                       "111");
    EXPECT_EQ(barsOf("96385074").size(), 43u);
    EXPECT_TRUE(barsOf("5901234123450").starts_with("211214")) << "a wrong check digit makes no EAN";
    EXPECT_EQ(barsOf("A"), "211214"
                           "111323"
                           "131123"
                           "2331112");
    EXPECT_EQ(barsOf("12"), "211232"
                            "112232"
                            "122231"
                            "2331112");
    EXPECT_EQ(barsOf("ŻÓŁW"), "");
}

TEST(Files, NamesStayInTheirFolder)
{
    EXPECT_EQ(safeFileName("Wydanie zewnętrzne WZ 0001/24/MG"), "Wydanie_zewnetrzne_WZ_0001_24_MG");
    EXPECT_EQ(safeFileName("../../.ssh/klucz; rm"), "ssh_klucz_rm");
    EXPECT_EQ(safeFileName(".."), "plik");
}
