#include "platform/kadris/fieldhistory.hpp"
#include "platform/services/session.hpp"
#include <map>

namespace {
std::map<std::pair<std::string, int>, Value> savedChoices;  // by form and control
const OfUser choices{savedChoices};
}

void FieldHistory::open()
{
    for (Control* control : manager.controls()) {
        if (control->readOnly) continue;
        if (auto* entry = dynamic_cast<Entry*>(control)) manager.remembers(*entry, key);
        else if (dynamic_cast<Check*>(control) || dynamic_cast<Radio*>(control) || dynamic_cast<DropList*>(control)) {
            choices.push_back(control);
            control->onKey(key, [this, control] { recall(*control); });
        }
    }
}

void FieldHistory::close()
{
    if (manager.Response != completed) return;
    for (Control* control : choices) savedChoices[{manager.procedure, control->number}] = control->variable.value();
}

void FieldHistory::recall(Control& control)
{
    const auto saved = savedChoices.find({manager.procedure, control.number});
    if (saved == savedChoices.end() || saved->second == control.variable.value()) return;
    control.variable.set(saved->second);
    manager.raise(Event::Accepted, &control);
}
