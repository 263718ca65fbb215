// What a data collector has read: a text file with "code;quantity;price;name;document" a line, of which only the code is needed.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

struct SCANER_DATA {
    Text<31> CNOBILL, CBARCODE;  // the collector's document, the code
    Text<47> CNAME;
    real NQUANTITY = 0, NPRICE = 0;
};

// Asks for the file and fills this thread's queue with its lines. A damaged file is told to the user and gives none.
void DCOLLFROMBUFFER(text = "1");
byte QSCANDATA_TOFIRST();  // 1 = there is a line
void QSCANDATA_GET(SCANER_DATA& line);
byte QSCANDATA_TONEXT();     // 0 = the end
byte QSCANDATA_ISNEXTDOC();  // 1 = the line starts another document
