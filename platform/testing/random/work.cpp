#include "platform/testing/random/work.hpp"
#include <algorithm>

namespace random_work {
namespace {
std::map<text, Subject::Make>& registered()
{
    static std::map<text, Subject::Make> all;
    return all;
}
}

bool Work::attempt(const std::function<void()>& operation)
{
    try {
        operation();
        return true;
    } catch (const Refusal&) {
        return false;
    }
}

Subject::Subject(text name, Make make) { registered().emplace(name, make); }

User::User(Server& db, ref user, unsigned seed, const std::vector<text>& subjects) : dice(seed)
{
    db.execute("update JEDNOSTKA set PODZIELNA = 1 where PODZIELNA = 0");  // fractions of everything find more
    for (auto [name, make] : registered())
        if (subjects.empty() || std::ranges::count(subjects, name)) works.emplace_back(name, make(db, user, dice));
}

void User::step()
{
    auto& [name, work] = works.at(dice() % works.size());
    accepted[name] += work->step();
}
}
