// Tasks of the employees.
#pragma once
#include "platform/values/numbers.hpp"

void NOSTREL_DODAJ_SRC(date day, int32 clock, ref employee);  // the form of a new task, filled from GENNOSTREL
void editTask();                                              // the same form for the task in ZAD, under GLOBALREQUEST
void NOSTRELKONFIG(byte);                                     // whether a task follows each mailing of text messages
