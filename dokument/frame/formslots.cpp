#include "dokument/frame/formslots.hpp"
#include "platform/kadris/slotoutcome.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/extensions/slots.hpp"
#include <algorithm>

Hooks::Variables slotFlag(text name, bool value)
{
    return [name, value](SlotVariables& slot) { slot.give(name, "tinyint", value); };
}

FormSlots::FormSlots(Window& window, Form form) : owner(window), form(std::move(form)) {}

std::vector<std::string> FormSlots::codes(text event) const
{
    if (!isEditing(form.mode)) return {};
    const std::string prefix(form.prefix);
    std::vector<std::string> found{prefix + (form.mode == FormMode::create ? 'D' : 'P') + std::string(event)};
    if (form.withAny) found.push_back(prefix + 'A' + std::string(event));
    return found;
}

bool FormSlots::run(int32 context, text code, ref id, ref secondId, const Hooks::Variables& more)
{
    if (!SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(code)) return true;
    byte refreshAsked = 0;
    auto publish = [&](SlotVariables& slot) {
        form.publish(owner, slot);
        if (form.refresh) slot.share("$OdswiezListePozycji", "tinyint", refreshAsked);
    };
    current = code;
    if (!Hooks(owner, form.prefix, context, publish).runSlot(code, id, secondId, more)) return false;
    form.takeBack(owner);
    if (refreshAsked == 1) form.refresh(owner);
    return true;
}

bool FormSlots::run(text code, const Hooks::Variables& more) { return run(form.context, code, form.document, form.document, more); }

bool FormSlots::allow(text event, const Hooks::Variables& more)
{
    return std::ranges::all_of(codes(event), [&](text code) { return run(code, more); });
}

void FormSlots::tell(text event, const Hooks::Variables& more) { tell(event, form.document, more); }

void FormSlots::tell(text event, ref secondId, const Hooks::Variables& more)
{
    for (const auto& code : codes(event)) run(form.context, code, form.document, secondId, more);
}

void FormSlots::tellOutcome(text event, bool succeeded)
{
    const bool adding = form.mode == FormMode::create;
    for (const auto& code : codes(event))
        run(code, [&, ofAny = code[form.prefix.size()] == 'A'](SlotVariables& slot) {
            if (ofAny || adding) slot.give("$CzyDodano", "tinyint", succeeded && adding);
            if (ofAny || !adding) slot.give("$CzyPoprawiono", "tinyint", succeeded && !adding);
        });
}

std::vector<std::string> FormSlots::positionCodes(byte request, char phase) const
{
    std::vector<std::string> found;
    if (Hooks::actionOf(request) == 'A') return found;
    for (const auto& beginning : codes("Y"))
        for (char action : {Hooks::actionOf(request), 'A'}) found.push_back(beginning + action + phase);
    return found;
}

bool FormSlots::runForPosition(text code, ref id, ref secondId, const Hooks::Variables& more)
{
    return run(form.positionContext, code, id, secondId, more);
}

bool FormSlots::allowPosition(byte request, ref position, const Hooks::Variables& more)
{
    return std::ranges::all_of(positionCodes(request, '1'), [&](text code) { return runForPosition(code, position, form.document, more); });
}

void FormSlots::tellPosition(byte request, ref position, bool done)
{
    for (const auto& code : positionCodes(request, '2'))
        runForPosition(code, position, form.document, [&](SlotVariables& slot) { giveOutcome(slot, request, done, code.ends_with("A2")); });
}
