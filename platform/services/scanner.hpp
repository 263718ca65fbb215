// The barcode scanner: codes entered in the host reach the window that has taken it.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"

void SETTHREADBARCODE(int32 thread);                    // from now on each scan reaches that thread as event 1024
void GETTHREADBARCODE();                                // this thread gives the scanner back to the one before
bool GETBARCODE(std::string& code, int32 length = 30);  // takes the code that came with this thread's last 1024
void scanned(text code);                                // by the host's field

namespace BarcodeType {
constexpr std::uint32_t ordinary = 1, inStore = 2, plu = 3, nothing = 5;
}
struct BARCODE_INFO {
    std::uint32_t NTYPE = 0, NPLU = 0;
    real NQUANTITY = 0, NAMOUNT = 0;
};
// 1 = valid. In-store codes are taken apart by setting FormKodWagowy: P digit of the PLU, I of the quantity in
// thousandths, W of the amount in hundredths, K check digit, ? any, a digit itself.
byte GETBARCODEINFO(text code, BARCODE_INFO& info);
ref DCOLL_ISART(text code);  // article of the current warehouse, 0 = none
