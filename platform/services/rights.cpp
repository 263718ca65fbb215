#include "platform/services/rights.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"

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
    if (mayEverywhere(code)) return "";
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
    if (mayEverywhere(code)) return "";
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
