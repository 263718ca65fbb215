#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/rights/documents.hpp"

std::string refusalOf(Server& db, const std::function<void()>& work)
{
    try {
        db.atomic(work);
    } catch (const MissingRight&) {
        throw;
    } catch (const Refusal& why) {
        return replaced(why.what(), "|", " ");
    }
    return "";
}

void Arrivals::take(ref article, const std::function<void()>& add)
{
    take([&] { return CLIP(db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU = {}", article)); }, add);
}

void Arrivals::take(const std::function<std::string()>& name, const std::function<void()>& add)
{
    constexpr int mostNamed = 12;
    const std::string why = refusalOf(db, add);
    if (why.empty()) {
        ++came;
        return;
    }
    if (++leftBehind > mostNamed + 1) return;
    refused += refused.empty() ? "" : "|";
    refused += leftBehind > mostNamed ? "i dalsze pozycje" : name() + ": " + why;
}

void Arrivals::refuseNone() const
{
    if (leftBehind && !came) throw Refusal(refused);
}
