// The program around the libraries: login, menus, status bar and the events that windows send it.
#pragma once
#include "platform/values/texts.hpp"

// The body of thread 1, on the open database. Ends when the user leaves the program and all windows have closed.
void runHost();

// After a login: what an interrupted program of the user has left.
void remindOfUnfinished();

// Asks who works, in which company and warehouse, and logs in. `sameUser` asks only for the place. False = cancelled.
bool askLogin(bool sameUser);

// Opens the company's file. A missing one is made as the sample company or, if the user agrees, as an empty one; false = he
// did not. Throws DatabaseError with a text for the user.
bool openCompany(const std::string& file, bool sample);
