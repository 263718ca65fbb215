// Small dialogs that several windows of VESTRAN and PELDOR share.
#pragma once
#include "platform/values/fields.hpp"

class FILEMANAGER;

// The form of a row that has only a name; takes the request and leaves the response.
void editName(text procedure, text title, FILEMANAGER& record, Field name);
// Asks for one text. false = cancelled, `value` as it was.
bool askText(text procedure, text title, text caption, std::string& value);
// A menu without a window of its own; the place from 1, 0 = closed. "-" is a separator.
int askMenu(const std::vector<std::string>& items, int checked = 0);

// A form of captioned texts.
struct AskedField {
    std::string caption;
    std::string value;
    std::string extra;  // Criteria: the operator; Changes: "1" = is to be written
    bool required = false;
    int length = 100;
};
enum class Asking : byte { Values, View, Criteria, Changes };
bool askFields(text procedure, text title, Asking, std::vector<AskedField>&);  // true = accepted; else they mean nothing

void endCancelled();  // for a procedure that leaves before its window has opened
