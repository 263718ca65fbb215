// Configuration of the company (scope "s") and of the user ("u"), and what windows remember for the user.
// Answers come from memory. An unknown scope or key throws, so that swapped arguments cannot pass.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <span>

std::string POBIERZPARAMKONF(text scope, text key);  // the default when nothing is stored
void USTAWPARAMKONF(text scope, text key, text value);
bool settingIs(text scope, text key, text value = "Tak");  // letter case ignored
int32 settingNumber(text scope, text key);

struct Setting {
    enum Form : byte {
        Plain,       // one of `choices`, else any text
        Count,       // a whole number from 0
        Days,        // a whole number that may be negative
        Day,         // a day number, typed as a date; 0 = none
        Contractor,  // an id, picked from a list; 0 = none
        Folder,
        Unlisted  // a window keeps it for itself
    };
    text key, scope;
    text standard;
    // "a|b"; "text|#value|…" where the stored value would mean nothing to a person; or a query of texts and values, in which
    // {} is the company.
    text choices;
    text subject, caption;  // as the settings window shows it
    Form form = Plain;
};
std::span<const Setting> allSettings();

std::string POBIERZPARAMETROKNA(text window, text key);  // empty when nothing is saved
void ZAPISZPARAMETROKNA(text window, text key, text value);
int32 windowNumber(text window, text key, int32 standard = 0);  // `standard` when nothing is saved
void ZAPISZPARAMETROKNA(text window, text key, std::int64_t value);

// While it stands, the window parameters that this thread saves are collected, and `store` writes them in one statement.
class ParameterBatch {
public:
    ParameterBatch();
    ParameterBatch(const ParameterBatch&) = delete;
    ~ParameterBatch();
    bool store();  // false: see FILEERRORMSG; the values last only for this session
private:
    std::string values;
    std::string* outer;
};

void forgetSettings();  // the next question reads the database again
