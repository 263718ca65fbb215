// Tasks of the employees.
#pragma once
#include "platform/values/numbers.hpp"

void NOSTREL_DODAJ_SRC(date day, int32 clock, ref employee);   // the form of a new task, filled from GENNOSTREL

struct NostrelZadanie;
template <class T> class Buffer;
void editTask(Buffer<NostrelZadanie>&);              // the same form for the task in the buffer, under GLOBALREQUEST
