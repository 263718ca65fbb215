// Editors that the host's menu opens. Each asks for its own right and says so when the user lacks it.
#pragma once

void editSettings();           // those of the company need right Konfig
void editUsers();              // with their rights; right Uzytk
void editAdditionalFields();   // right Konfig
void editFunctionPasswords();  // right Uzytk
void editSlots();              // right Gniazda, like the two below
void editAdditionalOperations();
void editAdditionalTables();
