#include "platform/services/rights.hpp"
#include "platform/services/command.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <map>
#include <stdexcept>

namespace {

struct Grant {
    ref place, documentType, list;
    bool ownOnly;
};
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

const std::vector<Grant>& grantsOf(text code)
{
    static const std::vector<Grant> none;
    if (sessionBlocked()) return none;
    if (grantee != GLO::ID_UZYTKOWNIKA) {
        forgetRights();
        for (auto& [granted, place, type, list, ownOnly] : database().select<std::string, ref, ref, ref, bool>(
                 "select KOD, ID_MIEJSCA, ID_TYPU, ID_LISTY, TYLKO_WLASNE from UPRAWNIENIE"
                 " where ID_UZYTKOWNIKA={} or ID_GRUPY in (select ID_GRUPY from UZYTKOWNIKGRUPY where ID_UZYTKOWNIKA={})",
                 GLO::ID_UZYTKOWNIKA, GLO::ID_UZYTKOWNIKA))
            grants[folded(granted)].push_back({place, type, list, ownOnly});
        grantee = GLO::ID_UZYTKOWNIKA;
    }
    return grants[folded(code)];
}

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

// The code is looked up for the administrator too, or a misspelt one would show only to other users.
bool administratorHas(text code)
{
    rightOf(code);
    return GLO::ID_UZYTKOWNIKA == builtInAdministrator && !sessionBlocked();
}

}

void forgetRights()
{
    grants.clear();
    grantee.reset();
}

bool may(CompanyRight code) { return may(code, ref()); }

bool may(text code, ref place, ref documentType)
{
    const Asked asked{rightOf(code), place, documentType};
    return administratorHas(code) || std::ranges::any_of(grantsOf(code), [&](const Grant& grant) { return asked.coveredBy(grant); });
}

bool maySomewhere(text code) { return administratorHas(code) || !grantsOf(code).empty(); }

bool mayOnlyOwn(CompanyRight code) { return mayOnlyOwn(code, ref()); }

bool mayOnlyOwn(text code, ref place, ref documentType)
{
    if (administratorHas(code) || !may(code, place, documentType)) return false;
    const Asked asked{rightOf(code), place, documentType};
    return std::ranges::none_of(grantsOf(code), [&](const Grant& grant) { return asked.coveredBy(grant) && !grant.ownOnly; });
}

std::string nameOfRight(text code)
{
    const Right& right = rightOf(code);
    return fmt::format("{}: {}", right.subject, right.caption);
}

bool mayOrWarned(CompanyRight code, text refusal) { return mayOrWarned(code, refusal, ref()); }

bool mayOrWarned(text code, text refusal, ref place, ref documentType)
{
    return may(code, place, documentType) || refused(withMissingRight(refusal, code));
}

bool maySomewhereOrWarned(text code, text refusal) { return maySomewhere(code) || refused(withMissingRight(refusal, code)); }

bool mayOrWarned(CompanyRight code) { return mayOrWarned(code, ref()); }
bool mayOrWarned(text code, ref place, ref documentType) { return mayOrWarned(code, "Brak uprawnień!", place, documentType); }

// Contractors and documents name the contractor by the same column, so both kinds of list get the same condition.
std::string FILTRUPRAWTYLKOWGLISTZAZN(text code, byte)
{
    if (administratorHas(code)) return "";
    std::string lists;
    for (const Grant& grant : grantsOf(code)) {
        if (grant.list == 0) return "";
        lists += sqlText(lists.empty() ? "{}" : ",{}", grant.list);
    }
    if (lists.empty()) return "";
    return "A.ID_KONTRAHENTA in (select ID_ELEMENTU from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY in (" + lists + "))";
}

std::string contractorAccess()
{
    return Conditions()
        .when(!may("OKontrD"), "A.DOSTAWCA<>1")
        .when(!may("OKontrO"), "A.ODBIORCA<>1")
        .add(FILTRUPRAWTYLKOWGLISTZAZN("OKontr"))
        .sql();
}

std::string documentAccess(text code, text typeColumn)
{
    if (administratorHas(code)) return "";
    Conditions any;
    any.joinedBy("or");
    for (const Grant& grant : grantsOf(code)) {
        Conditions covered;
        covered.equals("A.ID_MAGAZYNU", grant.place).when(grant.ownOnly, "A.ID_UZYTKOWNIKA={}", GLO::ID_UZYTKOWNIKA);
        if (!typeColumn.empty()) covered.equals(typeColumn, grant.documentType);
        if (covered.empty()) return "";
        any.add(covered.sql());
    }
    return any.empty() ? "1=0" : "(" + any.sql() + ")";
}
