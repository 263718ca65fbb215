#include "platform/testing/settings.hpp"
#include "platform/sample/company.hpp"
#include "platform/tables/settingkeys.hpp"
#include <algorithm>
#include <random>

namespace {
constexpr unsigned oneOf = 4;  // so many are drawn: they meet each other, and the guilty one is soon found

constexpr text lacking[] = {
    "UslugiZewnetrzne",  // no test asks a real service
};

// The stored values of "a|b" or "text|#value|…"; none where a query lists them.
std::vector<std::string> choicesOf(const Setting& setting)
{
    if (setting.choices.empty() || setting.choices.starts_with("select")) return {};
    std::vector<std::string> all = split(setting.choices, '|');
    if (!contains(setting.choices, "|#")) return all;
    std::erase_if(all, [](const std::string& part) { return !part.starts_with('#'); });
    for (std::string& value : all) value.erase(0, 1);
    return all;
}
}

std::string drawSettings(Server& db, unsigned seed)
{
    std::string told;
    std::mt19937 dice(seed);
    db.execute("delete from PARAMETR_KONFIGURACJI");
    for (const Setting& setting : allSettings()) {
        const std::vector<std::string> choices = choicesOf(setting);
        if (choices.empty() || std::ranges::count(lacking, setting.key) || dice() % oneOf) continue;
        const std::string value = choices[dice() % choices.size()];
        if (value == setting.standard) continue;
        const bool ofCompany = setting.scope == "s";
        db.execute("insert into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC) select {}, {}, "
                       + std::string(ofCompany ? "0, {}, {}" : "ID_UZYTKOWNIKA, {}, {} from UZYTKOWNIK"),
                   setting.scope, std::int64_t(ofCompany ? sample::company : ref()), setting.key, value);
        told += (told.empty() ? "" : ", ") + std::string(setting.key) + "=" + value;
    }
    return told;
}
