#include "platform/services/scanner.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/values/checkdigit.hpp"

namespace {

std::vector<int32> listeners;  // the last one has the scanner
std::string beingPosted;
thread_local std::string arrived;

// Each code travels with its own event: a fast scanner loses none, and one that a window ignored is never taken for the next.
std::function<void()> carryCode()
{
    return [code = beingPosted] {
        if (!code.empty()) arrived = code;
    };
}

bool follows(text code, text format)
{
    auto fits = [](char c, char wanted) { return c >= '0' && c <= '9' && (c == wanted || wanted < '0' || wanted > '9'); };
    return format.find('P') != text::npos && std::ranges::equal(code, format, fits);
}

double digitsUnder(char letter, text code, text format)
{
    double number = 0;
    for (std::size_t i = 0; i < code.size(); ++i)
        if (format[i] == letter) number = number * 10 + (code[i] - '0');
    return number;
}

}

void SETTHREADBARCODE(int32 thread)
{
    std::erase(listeners, thread);
    listeners.push_back(thread);
}

void GETTHREADBARCODE() { std::erase(listeners, THREAD()); }

void scanned(text code)
{
    [[maybe_unused]] static const bool registered = (registerHandOver(carryCode), true);
    if (CLIP(code).empty()) return;
    std::erase_if(listeners, [](int32 thread) { return !running(thread); });
    if (listeners.empty()) return hostStatus(rowStatusZone, "Żadne okno nie czeka na kod kreskowy.");
    beingPosted = CLIP(code);
    post(Event::Scanned, listeners.back());
    beingPosted.clear();
}

bool GETBARCODE(std::string& code, int32 length)
{
    code = cut(arrived, length);
    arrived.clear();
    return !code.empty();
}

byte GETBARCODEINFO(text scannedCode, BARCODE_INFO& info)
{
    std::string code = CLIP(scannedCode), format = UPPER(POBIERZPARAMKONF("s", "FormKodWagowy"));
    info = {code.empty() ? BarcodeType::nothing : BarcodeType::ordinary};
    if (code.empty() || std::ranges::any_of(code, [](unsigned char c) { return c < ' '; })) return 0;
    if (!follows(code, format) || DCOLL_ISART(code) != 0) return 1;
    if (format.ends_with('K') && !hasCheckDigit(code)) return 0;
    info.NTYPE = format.find_first_of("IW") == std::string::npos ? BarcodeType::plu : BarcodeType::inStore;
    info.NPLU = std::uint32_t(digitsUnder('P', code, format));
    info.NQUANTITY = digitsUnder('I', code, format) / 1000;
    info.NAMOUNT = digitsUnder('W', code, format) / 100;
    return 1;
}

ref DCOLL_ISART(text code)
{
    if (CLIP(code).empty()) return 0;
    return one<ref>("select ID_ARTYKULU from KOD_KRESKOWY where ID_MAGAZYNU={} and KOD_KRESKOWY={}"
                    " union all select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={} and KOD_KRESKOWY={}",
                    GLO::ID_MAGAZYNU, code, GLO::ID_MAGAZYNU, code);
}
