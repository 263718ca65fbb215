#include "platform/services/settings.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/settingkeys.hpp"
#include <fmt/format.h>
#include <map>
#include <utility>

namespace {

using Values = std::map<std::string, std::string>;  // by folded key
std::map<text, std::string> configuration;          // by the key as its Setting writes it
std::map<std::string, Values> ofWindows;
thread_local std::string* batched = nullptr;

// A key has one scope; callers that name the other one mean the same value.
const Setting& settingOf(text scope, text key)
{
    if (scope != "s" && scope != "u") throw std::logic_error(fmt::format("Nieznany zakres konfiguracji: '{}', '{}'", scope, key));
    return ::settingOf(key);
}

ref companyOf(const Setting& setting) { return setting.scope == "s" ? GLO::ID_FIRMY : ref(); }
ref userOf(const Setting& setting) { return setting.scope == "u" ? GLO::ID_UZYTKOWNIKA : ref(); }

std::string stored(const Setting& setting)
{
    auto found = database().select<std::string>(
        "select WARTOSC from PARAMETR_KONFIGURACJI where ZAKRES={} and ID_FIRMY={} and ID_UZYTKOWNIKA={} and KLUCZ={}", setting.scope,
        std::int64_t(companyOf(setting)), std::int64_t(userOf(setting)), setting.key);
    std::string value(found.empty() ? setting.standard : std::get<0>(found[0]));
    if (value.empty() && setting.key == "MiejWystFak/Rach")
        return database().value<std::string>("select MIEJSCOWOSC from FIRMA where ID_FIRMY={}", GLO::ID_FIRMY);
    return value;
}

bool storeParameters(const std::string& values)
{
    return values.empty()
           || storeWindowState({"insert or replace into PARAMETR_OKNA (ID_UZYTKOWNIKA, OKNO, KLUCZ, WARTOSC) values " + values});
}

Values& parametersOf(text window)
{
    std::string name = folded(window);
    if (auto known = ofWindows.find(name); known != ofWindows.end()) return known->second;
    Values values;
    for (auto& [key, value] : database().select<std::string, std::string>(
             "select KLUCZ, WARTOSC from PARAMETR_OKNA where ID_UZYTKOWNIKA={} and OKNO={}", GLO::ID_UZYTKOWNIKA, window))
        values[folded(key)] = value;
    return ofWindows[name] = std::move(values);
}

}

std::string POBIERZPARAMKONF(text scope, text key)
{
    const Setting& setting = settingOf(scope, key);
    followOtherPrograms();
    auto known = configuration.find(setting.key);
    return known != configuration.end() ? known->second : configuration.emplace(setting.key, stored(setting)).first->second;
}

void USTAWPARAMKONF(text scope, text key, text value)
{
    if (POBIERZPARAMKONF(scope, key) == value) return;
    const Setting& setting = settingOf(scope, key);
    runOrWarn("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC) values ({}, {}, {}, {}, {})",
              setting.scope, std::int64_t(companyOf(setting)), std::int64_t(userOf(setting)), setting.key, value);
    configuration.erase(setting.key);
}

bool settingIs(text scope, text key, text value) { return same(POBIERZPARAMKONF(scope, key), value); }
int32 settingNumber(text scope, text key) { return fromValue<int32>(POBIERZPARAMKONF(scope, key)); }

std::string POBIERZPARAMETROKNA(text window, text key)
{
    const Values& values = parametersOf(window);
    auto found = values.find(folded(key));
    return found == values.end() ? "" : found->second;
}

int32 windowNumber(text window, text key, int32 standard)
{
    std::string value = POBIERZPARAMETROKNA(window, key);
    return value.empty() ? standard : fromValue<int32>(value);
}

// What cannot be stored lasts only for this session.
void ZAPISZPARAMETROKNA(text window, text key, text value)
{
    std::string& known = parametersOf(window)[folded(key)];
    if (known == value) return;
    known = value;
    std::string row = sqlText("({}, {}, {}, {})", GLO::ID_UZYTKOWNIKA, window, key, value);
    if (batched) batched->append(batched->empty() ? "" : ", ").append(row);
    else storeParameters(row);
}

void ZAPISZPARAMETROKNA(text window, text key, std::int64_t value) { ZAPISZPARAMETROKNA(window, key, std::to_string(value)); }

ParameterBatch::ParameterBatch() : outer(std::exchange(batched, &values)) {}
ParameterBatch::~ParameterBatch() { batched = outer; }
bool ParameterBatch::store() { return storeParameters(std::exchange(values, {})); }

void forgetConfiguration() { configuration.clear(); }

void forgetSettings()
{
    configuration.clear();
    ofWindows.clear();
}
