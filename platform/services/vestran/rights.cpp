#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/conditions.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/session.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <map>

namespace {

struct Grant {
    ref place, documentType, list;
    bool ownOnly;
    bool covers(ref askedPlace, ref askedType) const
    {
        return (place == 0 || askedPlace == 0 || place == askedPlace) && (documentType == 0 || askedType == 0 || documentType == askedType);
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

bool isAdministrator() { return GLO::ID_UZYTKOWNIKA == builtInAdministrator && !sessionBlocked(); }

}

void forgetRights()
{
    grants.clear();
    grantee.reset();
}

bool POBIERZUPRAWNIENIE(text code, ref place, ref documentType)
{
    return isAdministrator() || std::ranges::any_of(grantsOf(code), [&](const Grant& grant) { return grant.covers(place, documentType); });
}

bool DOSTEPDOWLASNYCHDOKUMENTOW(text code, ref place, ref documentType)
{
    if (isAdministrator() || !POBIERZUPRAWNIENIE(code, place, documentType)) return false;
    return std::ranges::none_of(grantsOf(code), [&](const Grant& grant) { return grant.covers(place, documentType) && !grant.ownOnly; });
}

bool allowedOrWarned(text code, ref place, ref documentType)
{
    if (POBIERZUPRAWNIENIE(code, place, documentType)) return true;
    auto rights = allRights();
    auto right = std::ranges::find_if(rights, [&](const Right& known) { return same(known.code, code); });
    MSG_OSTRZEZENIE(right == rights.end() ? fmt::format("Brak uprawnień!|{}", code)
                                          : fmt::format("Brak uprawnień!|{}: {}", right->subject, right->caption));
    return false;
}

// Contractors and documents name the contractor by the same column, so both kinds of list get the same condition.
std::string FILTRUPRAWTYLKOWGLISTZAZN(text code, byte)
{
    if (isAdministrator()) return "";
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
        .when(!POBIERZUPRAWNIENIE("OKontrD"), "A.DOSTAWCA<>1")
        .when(!POBIERZUPRAWNIENIE("OKontrO"), "A.ODBIORCA<>1")
        .add(FILTRUPRAWTYLKOWGLISTZAZN("OKontr"))
        .sql();
}

std::string documentAccess(text code, text typeColumn)
{
    if (isAdministrator()) return "";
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
