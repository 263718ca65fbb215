// What the user may do. The built-in administrator may do everything; others what UPRAWNIENIE gives them or their groups.
#pragma once
#include "platform/services/rightcodes.hpp"
#include "platform/values/numbers.hpp"
#include <algorithm>
#include <span>

constexpr ref builtInAdministrator = 5204718;

// The code of a right that holds for the whole company. One that is granted for a warehouse doesn't compile here: it is asked for the
// warehouse of the record at hand.
class CompanyRight {
public:
    consteval CompanyRight(const char* code) : code(code)
    {
        for (const Right& right : rights::all)
            if (equal(right.code, this->code)) {
                if (right.perWarehouse) throw "This right is asked for a warehouse.";
                return;
            }
        throw "There is no such right.";
    }
    constexpr operator text() const { return code; }
private:
    static constexpr bool equal(text a, text b)
    {
        constexpr auto small = [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; };
        return std::ranges::equal(a, b, {}, small, small);
    }
    text code;
};

// `place` is a warehouse, a cash desk for DDokFinKas, a company for EKontr. What lies in no warehouse needs a right to all of them.
// Codes ignore letter case, and one that `allRights` lacks throws. Answered from memory, so a list may ask for each row.
bool may(CompanyRight);
bool may(text code, ref place, ref documentType = 0);
bool maySomewhere(text code);  // in any warehouse: enough to open a list, never to touch a record
// These tell a refusal, which names the missing right.
bool mayOrWarned(CompanyRight, text refusal);
bool mayOrWarned(text code, text refusal, ref place, ref documentType = 0);
bool maySomewhereOrWarned(text code, text refusal);
bool mayOrWarned(CompanyRight);
bool mayOrWarned(text code, ref place, ref documentType = 0);
// The right covers only own documents.
bool mayOnlyOwn(CompanyRight);
bool mayOnlyOwn(text code, ref place, ref documentType = 0);
// Condition over alias A for a right that covers only lists of contractors; empty = all. Lists of documents pass 1.
std::string FILTRUPRAWTYLKOWGLISTZAZN(text code, byte documentList = 0);
std::string contractorAccess();  // condition over alias A on the contractors that the user may see; empty = all
// Condition over alias A on the documents that a right covers by warehouse, type and author; empty = all.
std::string documentAccess(text code, text typeColumn = "");
std::string nameOfRight(text code);  // "Artykuły: Poprawianie", as the user finds it in Uprawnienia
void forgetRights();                 // the next question reads the database again

inline std::span<const Right> allRights() { return rights::all; }

// Asks for the password of "LIMIT_KUPIECKI", "BLOKADA_CENY" or "KDGBR_LKKEKY"; refuses with a message when none is set.
bool HASLOFUNKCJI(text function);
