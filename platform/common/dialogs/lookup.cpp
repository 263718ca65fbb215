#include "platform/common/dialogs/lookup.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/sql.hpp"

Lookup::Lookup(Window& window, text tip, text buttonTip, Field value, Source given)
    : Component(window),
      Name(window, "", name, [this] { pick(); },
           {.accepted = [this] { return lookUp(); }, .readOnly = !given.find, .skipped = !given.find, .width = given.width}),
      value(value), source(std::move(given))
{
    Name.Value.tip = tip;
    Name.Pick.tip = buttonTip;
}

void Lookup::prepare()
{
    if (value.value() != named) showName();
}

bool Lookup::pick()
{
    Name.Value.update();
    bool chosen = picked(source.pick, owner);
    showName();
    return chosen;
}

// Enter accepts a field that was not changed too; that must not swap the row for its namesake, nor look for "Zaznaczone".
byte Lookup::lookUp()
{
    const std::string typed = CLIP(name);
    if (!source.find || (isSet() && typed == storedName)) return goOn;
    value.clear();
    if (!typed.empty()) source.find(owner, typed);
    if (!typed.empty() && !isSet()) return pick() ? goOn : notifyLevel;
    showName();
    return goOn;
}

bool Lookup::isSet() const { return source.nameQuery.empty() ? !value.asText().empty() : value.asNumber() != 0; }

void Lookup::showName()
{
    named = value.value();
    if (source.nameQuery.empty() || !isSet()) storedName = value.asText();
    else storedName = value.asNumber() < 0 ? std::string(source.markedName) : CLIP(one<std::string>(source.nameQuery, named));
    name = storedName;
}
