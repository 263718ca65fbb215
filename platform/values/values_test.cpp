#include "platform/values/pictures.hpp"
#include "platform/values/tips.hpp"
#include "platform/values/xml.hpp"
#include <gmock/gmock.h>

namespace {
struct Unit : Group {
    COLUMN(ref, ID, "key");
    COLUMN(Text<5>, NAME);
    COLUMN(Decimal<2>, FACTOR, "default 1");
    COLUMN(date, SINCE);
};
}

TEST(Values, PicturesShowAndRead)
{
    struct {
        Value value;
        const char* picture;
        const char* shown;
    } cases[] = {
        {-1234.5, "@n-14_`2", "-1 234,50"},
        {1234.5, "@n14_`2", "1 234,50"},
        {0.25, "n14_`4", "0,2500"},
        {12000.0, "@N16_`0", "12 000"},
        {0.1, "n3_`1", "0,1"},
        {std::int64_t(123), "@N06", "000123"},
        {std::string("00950"), "@k##-###k", "00-950"},
        {std::string("00-950"), "@k##-###k", "00-950"},
        {std::string(), "@k##-###kb", ""},
        {std::int64_t(78165), "@d17", "2014-12-31"},
        {std::int64_t(0), "d17", ""},
        {std::int64_t(4680001), "@t7", "13:00"},
        {std::string("Żółć i Syn"), "@s4", "Żółć"},
        {1.005, "@n6.2", "1,01"},
        {-0.001, "n-6.2", "0,00"},
    };
    for (auto& c : cases) EXPECT_EQ(format(c.value, c.picture), c.shown) << c.picture;
}

TEST(Values, WhatIsTypedIsTakenAsMeantOrRefused)
{
    setToday(dateOf(2024, 6, 14));
    const text pieces = "n14_`0", price = "n14_`2", weight = "n-14_`4", day = "d17", time = "t7", refused = "refused";
    const std::array<text, 3> cases[] = {
        {pieces, "2,00", "2"},
        {pieces, "12.5", refused},
        {pieces, "1.000", refused},
        {pieces, "1 000", "1 000"},
        {pieces, "1.000.000", "1 000 000"},
        {pieces, "1O0", refused},
        {pieces, "2*3", refused},
        {pieces, "-1", refused},
        {pieces, "12\t5", refused},
        {pieces, "12345678901234567", refused},
        {pieces, "", "0"},
        {price, "1.234,50", "1 234,50"},
        {price, "1,234.50", "1 234,50"},
        {price, "\r\n\t1\u00A0234,5 zł\n", "1 234,50"},
        {price, "12.5", "12,50"},
        {price, ",5", "0,50"},
        {price, "5,", "5,00"},
        {price, "1,239", refused},
        {price, "1.23,4", refused},
        {price, "1,2,3", refused},
        {price, ",", refused},
        {price, "5-", refused},
        {weight, "1.250", refused},
        {weight, "1,250", "1,2500"},
        {weight, "0.125", "0,1250"},
        {weight, "-4.3125", "-4,3125"},
        {day, "31.12.2014 r.", "2014-12-31"},
        {day, "2014/1/2", "2014-01-02"},
        {day, "3.5", "2024-05-03"},
        {day, "3.5.25", "2025-05-03"},
        {day, "3.5.99", "1999-05-03"},
        {day, "20240503", "2024-05-03"},
        {day, "20052024", "2024-05-20"},
        {day, "24-06-14", refused},
        {day, "2024-06", refused},
        {day, "1.2.3", refused},
        {day, "1.2.20.24", refused},
        {day, "31.02.2014", refused},
        {day, "1.257.2014", refused},
        {day, "99999999999", refused},
        {time, "8", "08:00"},
        {time, "830", "08:30"},
        {time, "0:00", "00:00"},
        {time, "8,5", refused},
        {time, "24:00", refused},
    };
    for (auto [picture, typed, taken] : cases) {
        const bool good = faultOf(typed, picture, typeOf<double>).empty();
        EXPECT_EQ(good ? format(parse(typed, picture, typeOf<double>), picture) : refused, taken) << typed;
    }
    EXPECT_EQ(faultOf("255", "n4", typeOf<byte>), "");
    EXPECT_NE(faultOf("300", "n4", typeOf<byte>), "");
    EXPECT_NE(faultOf("1,234", weight, typeOf<Decimal<2>>), "");
    setToday(0);
}

TEST(Values, HalvesRoundAwayFromZeroAsWritten)
{
    EXPECT_EQ(ROUND(1.005, 0.01), 1.01);
    EXPECT_EQ(ROUND(-2.675, 0.01), -2.68);
    EXPECT_EQ(ROUND(1.2345 * 90 / 100, 0.0001), 1.1111);
    EXPECT_EQ(ROUND(1.0049999, 0.01), 1.0);
    EXPECT_EQ(Decimal<2>(0.1) + Decimal<2>(0.2) == 0.3, false);
    EXPECT_EQ(Decimal<2>(Decimal<2>(0.1) + Decimal<2>(0.2)), 0.3);
}

TEST(Values, TextsCompareAsPolish)
{
    EXPECT_LT(compareTexts("łata", "malina"), 0);
    EXPECT_GT(compareTexts("ćma", "czapka"), 0);
    EXPECT_TRUE(same("ŻÓŁĆ  ", "żółć"));
    EXPECT_FALSE(same("zolc", "żółć"));
    EXPECT_TRUE(Text<10>("Netto") == "NETTO ");
    EXPECT_EQ(std::string(Text<3>("żółć")), "żół");
    EXPECT_EQ(toWindows1250(fromWindows1250("\xB9\xEA\x8C")), "\xB9\xEA\x8C");
}

TEST(Values, GroupsKnowTheirFields)
{
    Unit unit;
    unit.NAME = "karton";
    Record record(unit);
    ASSERT_EQ(record.size(), 4u);
    EXPECT_EQ(record.field("name").asText(), "karto");
    EXPECT_EQ(record.nameOf(Field(unit.SINCE)), "SINCE");
    record.field("factor").set(std::string("2,5"));
    EXPECT_EQ(unit.FACTOR, 2.5);
    EXPECT_EQ(record.layout().columns[0].note, "key");
    Unit copy = unit;
    record.clear();
    EXPECT_EQ(copy.NAME, "karto");
    EXPECT_EQ(unit.FACTOR, 0);
}

TEST(Values, NoValueEndsItsLiteral)
{
    EXPECT_EQ(sqlText("a={} and b={} and c={}", "O'Neil -- {}", ref(0), date(5)), "a='O''Neil -- {}' and b=null and c=5");
    EXPECT_EQ(sqlText("a='O''Neil {}' and b={}", 5), "a='O''Neil {}' and b=5");
    EXPECT_THROW(sqlText("a={}", 1, 2), std::logic_error);
}

TEST(Values, GroupsSurviveXml)
{
    struct Criteria : Group {
        COLUMN(Text<30>, NAME);
        COLUMN(Decimal<2>, PRICE);
        COLUMN(date, SINCE);
        COLUMN(Texts10, FIELDS);
        COLUMN(int32, KEPT);
    };
    Criteria a, b;
    a.NAME = "  <Żółć> & \"Syn\" &lt;\r\n";
    a.PRICE = -12.5;
    a.SINCE = dateOf(2024, 2, 29);
    a.FIELDS[3] = "cztery";
    b.PRICE = 7;
    b.KEPT = 5;
    fromXml(replaced(toXml(Record(a)), "<KEPT>0</KEPT>", "<OTHER>9</OTHER>"), Record(b));
    EXPECT_EQ(std::string(b.NAME), std::string(a.NAME));
    EXPECT_EQ(b.PRICE, -12.5);
    EXPECT_EQ(b.SINCE, a.SINCE);
    EXPECT_EQ(b.FIELDS, a.FIELDS);
    EXPECT_EQ(b.KEPT, 5);
}

TEST(Values, XmlOfOtherProgramsIsRead)
{
    const std::string body = "<a>\n<unit id='7'>\n<name> &quot;&#322;<![CDATA[<ż]]> </name><FACTOR>1 200,5</FACTOR>"
                             "<SINCE>29.02.2024</SINCE></unit></a>";
    std::string utf16 = "\xFF\xFE";
    for (char c : replaced(body, "ż", "\1")) utf16 += c == '\1' ? std::string("\x7C\x01") : std::string{c, '\0'};
    for (const std::string& file : {body, "\xEF\xBB\xBF" + body, utf16, "<?xml version='1.0' encoding='UTF-8'?>" + toWindows1250(body)}) {
        Unit unit;
        Xml::parse(file).child("UNIT").read(unit);
        EXPECT_EQ(toXml(unit), "<GRUPA><ID>7</ID><NAME>\"ł&lt;ż</NAME><FACTOR>1200.5</FACTOR><SINCE>2024-02-29</SINCE></GRUPA>");
    }
    EXPECT_EQ(Xml::parse("<?xml version='1.0' encoding='iso-8859-2'?><a>\xB1\xB6</a>").content(), "ąś");
    EXPECT_TRUE(isUtf8(Xml::parse("<a>&#xD800;</a>").content()));
}

TEST(Values, WhatAFieldCannotHoldIsRefusedWithItsLine)
{
    struct Line : Unit {
        COLUMN(byte, FLAG);
    } line;
    for (std::string element :
         {"<FACTOR>1e23</FACTOR>", "<FACTOR>nan</FACTOR>", "<FACTOR>12 zł</FACTOR>", "<SINCE>2023-02-29</SINCE>",
          "<SINCE>99999999999</SINCE>", "<SINCE>-5</SINCE>", "<ID>1e19</ID>", "<ID>1,5</ID>", "<FLAG>256</FLAG>", "<FLAG>1</FLAK>"})
        EXPECT_THAT([&] { Xml::parse("<a>\n\n" + element + "\n</a>").read(line); },
                    testing::ThrowsMessage<BadFile>(testing::HasSubstr("iersz 3")))
            << element;
    EXPECT_EQ(line.FLAG, 0);
    EXPECT_EQ(fromValue<byte>("257"), 0);
    EXPECT_EQ(fromValue<ref>(1e23), 0);
    EXPECT_EQ(fromValue<date>(1e10), 0);
}

TEST(Values, ATipThatStandsBesideItsKeyDoesNotNameItAgain)
{
    for (auto [tip, rest] : {std::pair{"Odśwież <F5>", "Odśwież"},
                             {"F5 Odśwież", "Odśwież"},
                             {"Szukaj Ctrl+F.", "Szukaj"},
                             {"Tryb dodawania (zmiana trybu - F9).", "Tryb dodawania"},
                             {"Cena (netto - brutto)", "Cena (netto - brutto)"}})
        EXPECT_EQ(withoutKeyName(tip), rest);
}
