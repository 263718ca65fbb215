// What the user may do. The built-in administrator may do everything; others what UPRAWNIENIE gives them or their groups.
// Procedures ask here, and refuse by `demand` (documents.hpp); windows ask `services/rights.hpp`, which also tells a refusal. The rights
// that there are stand in codes.hpp, which only those include who list them all.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <string>
#include <vector>

constexpr ref builtInAdministrator = 5204718;

// The code of a right that holds for the whole company. One that is granted for a warehouse is asked for that of the record at hand:
// without one it throws, and a test finds it in the sources.
class CompanyRight {
public:
    constexpr CompanyRight(const char* code) : code(code) {}
    constexpr operator text() const { return code; }
private:
    text code;
};

// `place` is a warehouse, a cash desk for DDokFinKas, a company for EKontr. What lies in no warehouse needs a right to all of them.
// Codes ignore letter case, and one that codes.hpp lacks throws. Answered from memory, so a list may ask for each row.
bool may(CompanyRight);
bool may(text code, ref place, ref documentType = 0);
bool maySomewhere(text code);  // in any warehouse: enough to open a list, never to touch a record
// The right covers only own documents.
bool mayOnlyOwn(CompanyRight);
bool mayOnlyOwn(text code, ref place, ref documentType = 0);

std::string nameOfRight(text code);                     // "Artykuły: Poprawianie", as the user finds it in Uprawnienia
std::string withMissingRight(text refusal, text code);  // a refusal that names the right, or says that the user was blocked
std::string missingRight(text code);                    // in few words, for the tip of what is greyed; of none empty
std::string lacking(CompanyRight);                      // the same where he lacks it, else empty
std::string lacking(text code, ref place, ref documentType = 0);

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
