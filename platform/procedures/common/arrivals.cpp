#include "platform/procedures/common/arrivals.hpp"

void Arrivals::take(ref article, const std::function<void()>& add)
{
    take([&] { return CLIP(db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU = {}", article)); }, add);
}

void Arrivals::take(const std::function<std::string()>& name, const std::function<void()>& add)
{
    constexpr int mostNamed = 12;
    try {
        db.atomic(add);
        ++came;
    } catch (const Refusal& why) {
        if (++leftBehind > mostNamed + 1) return;
        refused += refused.empty() ? "" : "|";
        refused += leftBehind > mostNamed ? "i dalsze pozycje" : name() + ": " + replaced(why.what(), "|", " ");
    }
}

void Arrivals::refuseNone() const
{
    if (leftBehind && !came) throw Refusal(refused);
}
