#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/rights/documents.hpp"

static std::string refusalInLines(Server& db, const std::function<void()>& work)
{
    try {
        db.atomic(work);
    } catch (const MissingRight&) {
        throw;
    } catch (const Refusal& why) {
        return why.what();
    }
    return "";
}

std::string refusalOf(Server& db, const std::function<void()>& work, text article) { return inOneLine(refusalInLines(db, work), article); }

std::string inOneLine(text refusal, text article)
{
    std::string told(refusal);
    if (const std::string named = "|" + CLIP(article); named != "|") {
        told = replaced(replaced(told, "!" + named + ": ", ", "), named + ".", "");
        if (told.ends_with(named)) told.resize(told.size() - named.size());
    }
    return replaced(told, "|", " ");
}

void Arrivals::take(ref article, const std::function<void()>& add)
{
    take([&] { return CLIP(db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU = {}", article)); }, add);
}

void Arrivals::take(const std::function<std::string()>& name, const std::function<void()>& add)
{
    constexpr int mostNamed = 12;
    const std::string why = refusalInLines(db, add);
    if (why.empty()) {
        ++came;
        return;
    }
    if (++leftBehind > mostNamed + 1) return;
    refused += refused.empty() ? "" : "|";
    if (leftBehind > mostNamed) refused += "i dalsze pozycje";
    else {
        const std::string article = name();
        refused += article + ": " + inOneLine(why, article);
    }
}

void Arrivals::refuseNone() const
{
    if (leftBehind && !came) throw Refusal(refused);
}
