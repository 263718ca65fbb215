#include "platform/kadris/hooks.hpp"
#include "platform/kadris/slotoutcome.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/extensions/slots.hpp"

namespace {

// None is 0 to a slot, as it is in memory.
std::string asPublished(const Value& value) { return std::holds_alternative<std::monostate>(value) ? "0" : textOf(value); }

}

void SlotVariables::give(text name, text sqlType, const Literal& value) { SLOTY_USTAWZMIENNA(slot, name, sqlType, asPublished(value)); }

void SlotVariables::share(text name, text sqlType, Field field)
{
    SLOTY_USTAWZMIENNA(slot, name, sqlType, asPublished(field.value()), 1);
    shared.emplace_back(name, field);
}

char Hooks::actionOf(byte request)
{
    return request == insertRecord ? 'D' : request == changeRecord ? 'P' : request == deleteRecord ? 'U' : 'A';
}

bool Hooks::run(char action, text event, ref id, ref id2, const Variables& more)
{
    if (action != 'A' && !runSlot(prefix + action + std::string(event), id, id2, more)) return false;
    return runSlot(prefix + 'A' + std::string(event), id, id2, more);
}

void giveOutcome(SlotVariables& slot, byte request, bool done, bool ofAnyAction)
{
    static constexpr std::pair<byte, text> outcomes[] = {
        {insertRecord, "$CzyDodano"},
        {changeRecord, "$CzyPoprawiono"},
        {deleteRecord, "$CzyUsunieto"},
    };
    for (auto [action, name] : outcomes)
        if (ofAnyAction || action == request) slot.give(name, "tinyint", int(done && action == request));
}

void Hooks::afterRequest(byte request, byte response, ref id)
{
    if (actionOf(request) == 'A') return;
    const bool done = response == completed;
    runSlot(prefix + actionOf(request) + '2', id, 0, [&](SlotVariables& slot) { giveOutcome(slot, request, done, false); });
    runSlot(prefix + "A2", id, 0, [&](SlotVariables& slot) {
        giveOutcome(slot, request, done, true);
        slot.give("$RodzajZdarzenia", "tinyint", request);
    });
}

bool Hooks::runSlot(text code, ref id, ref id2, const Variables& more)
{
    if (!SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(code)) return true;
    SlotVariables published(code);
    variables(owner, published);
    more(owner, published);
    bool allowed = SLOTY_RUN(code, id, context, id2);
    for (const auto& [name, field] : published.shared)
        if (std::string left = SLOTY_POBIERZZMIENNA(code, name); allowed && left != asPublished(field.value())) field.set(left);
    SLOTY_KASUJZMIENNEGNIAZDA(code);
    return allowed;
}
