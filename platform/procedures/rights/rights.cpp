#include "platform/procedures/rights/rights.hpp"
#include "platform/engine/server.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/somenames.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <optional>
#include <stdexcept>
#include <utility>

namespace {

struct Asked {
    const Right& right;
    ref place, documentType;
    bool coveredBy(const Grant& grant) const
    {
        const bool here = grant.place == 0 || grant.place == place || (place == 0 && !right.perWarehouse);
        return here && (grant.documentType == 0 || documentType == 0 || grant.documentType == documentType);
    }
};
std::map<std::string, std::vector<Grant>> grants;
std::optional<ref> grantee;
constinit thread_local ref actor;

bool (*&blockedTeller())()
{
    static bool (*teller)() = nullptr;
    return teller;
}

bool userBlocked() { return !actor && blockedTeller() && blockedTeller()(); }

const Right& rightOf(text code)
{
    static const auto byCode = [] {
        std::map<std::string, const Right*> all;
        for (const Right& right : allRights()) all[folded(right.code)] = &right;
        return all;
    }();
    const auto found = byCode.find(folded(code));
    if (found == byCode.end()) throw std::logic_error(fmt::format("Nieznane uprawnienie: {}", code));
    return *found->second;
}

text ofCompany(CompanyRight code)
{
    if (rightOf(code).perWarehouse) throw std::logic_error(fmt::format("O uprawnienie {} pyta się dla magazynu.", text(code)));
    return code;
}

// Of a right that the user has for some warehouses or types of document: "Magazyn główny, WZ".
std::string whereGranted(const Right& right)
{
    const std::string types = right.subject == rights::warehouse    ? "TYP_DOKUMENTU_MAGAZYNOWEGO"
                              : right.subject == rights::commercial ? "TYP_DOKUMENTU_HANDLOWEGO"
                                                                    : "";
    std::vector<std::string> all;
    for (const Grant& grant : std::vector(grantsOf(right.code))) {
        std::string one;
        if (grant.place && right.perWarehouse)
            one = database().value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", grant.place);
        if (grant.documentType && !types.empty())
            one += (one.empty() ? "" : " ")
                   + database().value<std::string>("select SYGNATURA from " + types + " where ID_TYPU={}", grant.documentType);
        if (!one.empty() && !std::ranges::count(all, one)) all.push_back(one);  // he may have it by a group, too
    }
    return someOf(all);
}

}

BlockedUser::BlockedUser(bool (*isBlocked)()) { blockedTeller() = isBlocked; }

ref userAtWork() { return actor ? actor : GLO::ID_UZYTKOWNIKA; }

WorkingAs::WorkingAs(ref user) : before(std::exchange(actor, user)) {}
WorkingAs::~WorkingAs() { actor = before; }

const std::vector<Grant>& grantsOf(text code)
{
    static const std::vector<Grant> none;
    if (userBlocked()) return none;
    if (const ref user = userAtWork(); grantee != user) {
        forgetRights();
        for (auto& [granted, place, type, list, ownOnly] : database().select<std::string, ref, ref, ref, bool>(
                 "select KOD, ID_MIEJSCA, ID_TYPU, ID_LISTY, TYLKO_WLASNE from UPRAWNIENIE"
                 " where ID_UZYTKOWNIKA={} or ID_GRUPY in (select ID_GRUPY from UZYTKOWNIKGRUPY where ID_UZYTKOWNIKA={})",
                 user, user))
            grants[folded(granted)].push_back({place, type, list, ownOnly});
        grantee = user;
    }
    return grants[folded(code)];
}

void forgetRights()
{
    grants.clear();
    grantee.reset();
}

// The code is looked up for the administrator too, or a misspelt one would show only to other users.
bool mayEverywhere(text code)
{
    rightOf(code);
    return userAtWork() == builtInAdministrator && !userBlocked();
}

bool may(CompanyRight code) { return may(ofCompany(code), ref()); }

bool may(text code, ref place, ref documentType)
{
    const Asked asked{rightOf(code), place, documentType};
    return mayEverywhere(code) || std::ranges::any_of(grantsOf(code), [&](const Grant& grant) { return asked.coveredBy(grant); });
}

bool maySomewhere(text code) { return mayEverywhere(code) || !grantsOf(code).empty(); }

bool mayOnlyOwn(CompanyRight code) { return mayOnlyOwn(ofCompany(code), ref()); }

bool mayOnlyOwn(text code, ref place, ref documentType)
{
    if (mayEverywhere(code) || !may(code, place, documentType)) return false;
    const Asked asked{rightOf(code), place, documentType};
    return std::ranges::none_of(grantsOf(code), [&](const Grant& grant) { return asked.coveredBy(grant) && !grant.ownOnly; });
}

std::string nameOfRight(text code)
{
    const Right& right = rightOf(code);
    return fmt::format("{}: {}", right.subject, right.caption);
}

std::string withMissingRight(text refusal, text code)
{
    if (userBlocked()) return "Twoje konto zostało zablokowane.|Zgłoś się do administratora.";
    const std::string elsewhere = whereGranted(rightOf(code));
    return std::string(refusal) + "||Potrzebne uprawnienie: " + nameOfRight(code)
           + (elsewhere.empty() ? "" : "|Masz je tylko dla: " + elsewhere);
}

std::string missingRight(text code)
{
    if (code.empty()) return "";
    return userBlocked() ? "Twoje konto zostało zablokowane" : "Brak uprawnienia: " + nameOfRight(code);
}

std::string lacking(CompanyRight code) { return lacking(ofCompany(code), ref()); }

std::string lacking(text code, ref place, ref documentType) { return may(code, place, documentType) ? "" : missingRight(code); }
