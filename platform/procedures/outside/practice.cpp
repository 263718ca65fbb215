#include "platform/procedures/outside/practice.hpp"
#include <algorithm>

namespace outside {
namespace {

struct Invented {
    text id, name;
    int32 risk;
};
constexpr Invented invented[] = {
    {"1", "PRÓBA Firma niskiego ryzyka", 8},
    {"2", "PRÓBA Firma średniego ryzyka", 5},
    {"3", "PRÓBA Firma wysokiego ryzyka", 2},
    {"4", "PRÓBA Firma w upadłości", 0},
    {"5", "PRÓBA Firma z oceną w pełnym raporcie", Rating::inFullReport},
    {"6", "PRÓBA Firma bez oceny", Rating::undetermined},
};

Firm firmOf(const Invented& one)
{
    const std::string id(one.id);
    return {.id = id,
            .name = std::string(one.name),
            .nip = std::string(10, id[0]),
            .regon = std::string(9, '0'),
            .country = "PL",
            .province = "wielkopolskie",
            .district = "próbny",
            .town = "Próbnowo",
            .postcode = "00-000",
            .street = "ul. Zmyślona",
            .flat = id,
            .email = "proba" + id + "@firma.example"};
}

}

std::vector<Firm> Practice::registered(text)
{
    std::vector<Firm> all;
    for (const Invented& one : invented) all.push_back(firmOf(one));
    return all;
}

Rating Practice::rate(text firmId)
{
    const auto found = std::ranges::find(invented, firmId, &Invented::id);
    if (found == std::end(invented)) throw Refusal("PRÓBA: nie ma takiej zmyślonej firmy.");
    return {.firm = firmOf(*found),
            .risk = found->risk,
            .studied = TODAY(),
            .description = "PRÓBA: firma i jej ocena są zmyślone. Kontrahent nie został sprawdzony.",
            .registerNumber = "0000000000",
            .founded = "2000",
            .registeredAt = "Próbnowo",
            .registeredIn = "PL",
            .registeredOn = "2000-01-01",
            .period = "PRÓBA",
            .negativeData = "PRÓBA",
            .bankruptcy = "PRÓBA"};
}

std::string Practice::report(text)
{
    return "<!DOCTYPE html>\n<html lang=\"pl\"><head><meta charset=\"utf-8\"><title>PRÓBA</title></head>\n"
           "<body><h1>PRÓBA</h1><p>To nie jest raport. Niczego nie zamówiono i nikt nie zbadał tego kontrahenta.</p></body></html>\n";
}

}
