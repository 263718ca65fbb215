// What the user may do. The built-in administrator may do everything; others what UPRAWNIENIE gives them or their groups.
// Procedures ask here, and refuse by `demand` (documents.hpp); windows ask `services/rights.hpp`, which also tells a refusal.
#pragma once
#include "platform/procedures/rights/codes.hpp"
#include "platform/values/numbers.hpp"
#include <algorithm>
#include <span>
#include <string>
#include <vector>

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
// The right covers only own documents.
bool mayOnlyOwn(CompanyRight);
bool mayOnlyOwn(text code, ref place, ref documentType = 0);

std::string nameOfRight(text code);                     // "Artykuły: Poprawianie", as the user finds it in Uprawnienia
std::string withMissingRight(text refusal, text code);  // a refusal that names the right, or says that the user was blocked
std::string missingRight(text code);                    // in few words, for the tip of what is greyed

inline std::span<const Right> allRights() { return rights::all; }

// For conditions over many records.
struct Grant {
    ref place, documentType, list;  // 0 = all
    bool ownOnly;
};
bool mayEverywhere(text code);  // as the administrator, whatever is granted
const std::vector<Grant>& grantsOf(text code);
void forgetRights();  // the next question reads the database again

// Whose rights are asked: those of the user who has logged in, in GLO.
ref userAtWork();
// While it lives, this thread works as somebody else: when the program makes a company, before anybody can log in.
class WorkingAs {
public:
    explicit WorkingAs(ref user);
    ~WorkingAs();
    WorkingAs(const WorkingAs&) = delete;
private:
    const ref before;
};
// Who can tell whether the user has been blocked since he logged in registers that here: then no right holds.
struct BlockedUser {
    explicit BlockedUser(bool (*isBlocked)());
};
