// Random work: whatever users could do, on few articles so that they get in each other's way. A subject has a file here and
// registers its `Work`; the tests of soundness, also of killed programs, then include it.
#pragma once
#include "platform/sample/company.hpp"
#include <map>
#include <random>

namespace random_work {
// One user's work on one subject. It remembers nothing: what a killed program left open, it finds in the database.
class Work {
public:
    Work(Server& db, ref user, std::mt19937& dice) : db(db), clerk(db), user(user), dice(dice) {}
    virtual ~Work() = default;
    // One operation; false when it was refused. A refusal that must never come is thrown on.
    virtual bool step() = 0;
protected:
    std::size_t roll(std::size_t sides) { return dice() % sides; }
    template <class... V> ref any(text sql, const V&... values)  // one of the ids selected, or none
    {
        auto found = db.select<ref>(sql, values...);
        return found.empty() ? ref() : std::get<0>(found[roll(found.size())]);
    }
    static bool attempt(const std::function<void()>& operation);  // false when it is refused

    Server& db;
    sample::Clerk clerk;
    const ref user;
private:
    std::mt19937& dice;
};

// const Subject registered{"orders", make<OrderWork>};
struct Subject {
    using Make = std::unique_ptr<Work> (*)(Server&, ref user, std::mt19937&);
    Subject(text name, Make);
};
template <class W> std::unique_ptr<Work> make(Server& db, ref user, std::mt19937& dice) { return std::make_unique<W>(db, user, dice); }

class User {
public:
    User(Server&, ref user, unsigned seed, const std::vector<text>& subjects = {});  // none: all
    void step();
    std::map<text, int> accepted;  // steps, by subject
private:
    std::mt19937 dice;
    std::vector<std::pair<text, std::unique_ptr<Work>>> works;
};
}
