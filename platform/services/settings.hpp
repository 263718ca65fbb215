// Configuration of the company (scope "s") and of the user ("u"), and what windows remember for the user.
// Answers come from memory. An unknown scope or key throws, so that swapped arguments cannot pass.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

std::string POBIERZPARAMKONF(text scope, text key);  // the default when nothing is stored
void USTAWPARAMKONF(text scope, text key, text value);
bool settingIs(text scope, text key, text value = "Tak");  // letter case ignored
int32 settingNumber(text scope, text key);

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
