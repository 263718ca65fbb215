// Files that the program makes for the user, and work that may be refused.
#pragma once
#include "platform/values/texts.hpp"
#include <functional>

// A file's name made of any text: no folders, no leading dot, nothing that a shell or another system trips over.
std::string safeFileName(text);
std::string documentPath(text name, text extension);  // in the user's documents folder, which it makes

// These throw a Refusal with a text for the user.
std::string readFile(const std::string& path);
void writeFile(const std::string& path, text bytes);
void showDocument(text name, text extension, text bytes);  // writes it to the documents folder and opens it

bool doneOrWarned(const std::function<void()>& work);  // a refusal or a failure of the database becomes a warning
