#include "platform/common/printouts/words.hpp"
#include "platform/values/nouns.hpp"
#include "platform/values/pictures.hpp"
#include <fmt/format.h>

namespace {
std::string belowThousand(int number)
{
    constexpr text units[] = {"",           "jeden",      "dwa",          "trzy",        "cztery",
                              "pięć",       "sześć",      "siedem",       "osiem",       "dziewięć",
                              "dziesięć",   "jedenaście", "dwanaście",    "trzynaście",  "czternaście",
                              "piętnaście", "szesnaście", "siedemnaście", "osiemnaście", "dziewiętnaście"};
    constexpr text tens[] = {"",
                             "",
                             "dwadzieścia",
                             "trzydzieści",
                             "czterdzieści",
                             "pięćdziesiąt",
                             "sześćdziesiąt",
                             "siedemdziesiąt",
                             "osiemdziesiąt",
                             "dziewięćdziesiąt"};
    constexpr text hundreds[] = {"",        "sto",      "dwieście",  "trzysta",  "czterysta",
                                 "pięćset", "sześćset", "siedemset", "osiemset", "dziewięćset"};
    const int rest = number % 100;
    return joined({hundreds[number / 100], tens[rest / 10], units[rest < 20 ? rest : rest % 10]}, " ");
}

std::string wholeInWords(std::int64_t number)
{
    constexpr Noun powers[] = {{},
                               {"tysiąc", "tysiące", "tysięcy"},
                               {"milion", "miliony", "milionów"},
                               {"miliard", "miliardy", "miliardów"},
                               {"bilion", "biliony", "bilionów"},
                               {"biliard", "biliardy", "biliardów"}};
    std::string words;
    for (const Noun& power : powers) {
        if (const int count = int(number % 1000)) words = joined({belowThousand(count), declined(power, count), words}, " ");
        number /= 1000;
    }
    return words.empty() ? "zero" : words;
}

std::string withPlaces(decimal value, int least, int most)
{
    int places = least;
    while (places < most && toPlaces(value, places) != toPlaces(value, most)) ++places;
    return format(toPlaces(value, places), places ? fmt::format("n-24_`{}", places) : "n-24_");
}
}

std::string inWords(decimal amount, text currency)
{
    const std::int64_t hundredths = std::llround(std::abs(toPlaces(amount, 2)) * 100), whole = hundredths / 100;
    const text name = currency.empty() || currency == "PLN" ? declined({"złoty", "złote", "złotych"}, whole) : currency;
    return fmt::format("{}{} {} {:02}/100", amount < 0 && hundredths ? "minus " : "", wholeInWords(whole), name, hundredths % 100);
}

std::string amountText(decimal amount) { return withPlaces(amount, 2, 2); }
std::string priceText(decimal price) { return withPlaces(price, 2, 4); }
std::string quantityText(decimal quantity) { return withPlaces(quantity, 0, 4); }
std::string dateText(date day) { return day ? format(toValue(day), "d17") : ""; }

std::string accountText(text checkDigits, text number)
{
    constexpr std::size_t domestic = 24, group = 4;
    std::string shown = CLIP(number);
    if (shown.size() == domestic && shown.find_first_not_of("0123456789") == shown.npos)
        for (std::size_t place = domestic - group; place > 0; place -= group) shown.insert(place, " ");
    return joined({checkDigits, shown}, " ");
}

std::string joined(std::initializer_list<text> parts, text separator)
{
    std::string whole;
    for (text part : parts) {
        const std::string clipped = CLIP(part);
        if (!clipped.empty()) whole.append(whole.empty() ? "" : separator).append(clipped);
    }
    return whole;
}
