// Ten texts of a record (POLE1 to POLE10) whose captions the company sets. Tables: "Dokument_magazynowy",
// "Dokument_handlowy", "Pozycja_dokumentu_magazynowego", "Zamowienie", "Pozycja_zamowienia", "Artykul", "Kontrahent".
#pragma once
#include "platform/values/fields.hpp"

namespace FieldsMode {  // else the request of the form
constexpr int32 groupChange = 0, view = 6, filter = 7;
}

struct AdditionalField {
    int number;  // from 1
    std::string caption;
    bool required;
};
std::vector<AdditionalField> additionalFieldsOf(text table);  // those in use; without any the buttons stay hidden

// Loads the values of row `id`; with id 0 they stay as they are. true = any value is set. The row is always found by the
// table's own key, whatever `keyColumn` says.
bool KLASYFIKATORY_INITUSE(text table, text keyColumn, ref id, Texts10& values, int32 mode = 0);
byte KLASYFIKATORY_WALIDUJ(text table, const Texts10& values);  // 1 = a required one is missing, and the user was told
// `keyOrCondition`: a column, then `id` counts; or "id_… in (select …)" with id 0. With flags only the fields flagged "1" are
// written. false = failed, and the user was told.
bool KLASYFIKATORY_ZAPISZ(text table, text keyOrCondition, ref id, const Texts10& values, const Texts10* flags = nullptr);
// Condition over alias A, empty = none. Operators: those of `fieldOperators`; an empty one is "=".
std::string KLASYFIKATORY_UTWORZSQL(text table, const Texts10& values, const Texts10& operators);
constexpr text fieldOperators[] = {"=", "<>", "zawiera", "zaczyna się od", ">", ">=", "<", "<="};
std::string comparison(text column, text operation, text value);  // one such condition; numbers compare as numbers

// Window over `values`, which it neither loads nor stores. In a filter `operatorsOrFlags` are operators, in a group change
// flags. true = any value is set; response 1 = accepted.
bool KLASYFIKATORY_OKNO(text table, text keyColumn, ref id, Texts10& values, int32 mode = 0, Texts10* operatorsOrFlags = nullptr);
