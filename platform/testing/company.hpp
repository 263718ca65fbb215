// What tests need to work on a copy of the sample company.
#pragma once
#include "platform/sample/company.hpp"

// All that is wrong with stock, delivery links, history, numbers and locks, a sentence each; empty when the database is sound.
std::vector<std::string> inconsistencies(Server&);

// A test's own copy of the sample company, open as database() while it lives, with the administrator at work. Today is 14 June 2024.
// `WorkingAs` (procedures/rights) is for what somebody else does.
// `db` and the makers serve until somebody calls useDatabase again.
class Company : public sample::Clerk {
public:
    enum Start { Sample, Empty };  // an empty one has the administrator, the main warehouse and the standard types under the same ids
    explicit Company(Start = Sample);
    ~Company();
    Company(const Company&) = delete;
    Company& operator=(const Company&) = delete;
    const std::string& file() const { return path; }
    static date today() { return dateOf(2024, 6, 14); }
private:
    explicit Company(std::string copy);
    std::string path;
};
