#include "platform/common/dialogs/dialogs.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/registers.hpp"

namespace {

Asking askingOf(int32 mode, bool withExtras)
{
    if (mode == FieldsMode::view || mode == deleteRecord) return Asking::View;
    if (!withExtras) return Asking::Values;
    return mode == FieldsMode::groupChange ? Asking::Changes : Asking::Criteria;
}

}

bool KLASYFIKATORY_OKNO(text table, text, ref, Texts10& values, int32 mode, Texts10* operatorsOrFlags)
{
    std::vector<AdditionalField> defined = additionalFieldsOf(table);
    Asking asking = askingOf(mode, operatorsOrFlags);
    std::vector<AskedField> asked;
    for (const auto& [number, caption, required] : defined)
        asked.push_back({caption, values[number - 1], operatorsOrFlags ? (*operatorsOrFlags)[number - 1] : "",
                         required && asking == Asking::Values && mode != FieldsMode::filter});
    if (asked.empty()) {
        MSG_INFORMACJA("Nie zdefiniowano pól dodatkowych dla kartoteki: " + std::string(registerOf(table).caption) + ".");
        endCancelled();
    } else if (askFields("Klasyfikatory_Okno", "Pola dodatkowe: " + std::string(registerOf(table).caption), asking, asked)) {
        for (std::size_t i = 0; i < asked.size(); ++i) {
            values[defined[i].number - 1] = asked[i].value;
            if (operatorsOrFlags) (*operatorsOrFlags)[defined[i].number - 1] = asked[i].extra;
        }
    }
    return KLASYFIKATORY_INITUSE(table, "", 0, values);
}

bool editFieldsOfRow(text table, ref id, byte request)
{
    Texts10 values, changed;
    KLASYFIKATORY_INITUSE(table, "", id, values);
    const Texts10 before = values;
    KLASYFIKATORY_OKNO(table, "", id, values, request);
    if ((request != insertRecord && request != changeRecord) || GLOBALRESPONSE != completed) return false;
    for (std::size_t i = 0; i < values.size(); ++i) changed[i] = values[i] == before[i] ? "" : "1";
    return KLASYFIKATORY_ZAPISZ(table, "", id, values, &changed);
}
