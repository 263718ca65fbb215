// Which windows and records are open, over all threads, and the status line. Keys ignore letter case.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

void registerWindow(text key, int32 thread);  // by whoever starts the thread
int32 WEZOKNO(text key);                      // its thread; 0 = not open, also when the thread has ended
void SKASUJOKNO(text key);                    // by the window when it closes

// Records open for editing.
bool ISKOO(ref id, text key);
void ADDKOO(ref id, text key);
void DELKOO(ref id, text key);

// Says in the host's status bar who edits the highlighted row and whether it is locked or posted.
// `kind`: "Dokument", "Artykuł", "Kontrahent", or "1" followed by the name of a label.
constexpr int rowStatusZone = 1;
void POKAZSTATUSDOK(text kind, ref semafor = 0, int32 state = 0, byte posted = 0, byte locked = 0, byte toPost = 0);
