#include "platform/kadris/guards.hpp"
#include "platform/procedures/rights/rights.hpp"

void FieldGuards::find(const std::vector<Control*>& controls)
{
    for (Control* control : controls) {
        const Field written = control->column ? control->column : control->canWrite() ? control->variable : Field();
        const FILEMANAGER* buffer = written ? bufferOf(written) : nullptr;
        if (!buffer) continue;
        if (const GuardedField field(*buffer, written); field && !field.hasPicker()) all.emplace_back(control, field);
    }
    ask();
}

void FieldGuards::ask()
{
    for (auto& [control, field] : all) control->forbidden = missingRight(field.missing());
}
