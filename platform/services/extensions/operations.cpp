#include "platform/services/extensions/operations.hpp"
#include "platform/engine/programs.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <chrono>
#include <fmt/ranges.h>

namespace {

template <class T> T ofOperation(text column, text listKey, text code)
{
    return one<T>("select " + std::string(column) + " from OPERACJA_DODATKOWA where KONTEKST={} and KOD={}", listKey, code);
}

}

void offerOperations(text listKey, const std::vector<BuiltInOperation>& operations)
{
    auto known = tryRows<std::string>("select KOD from OPERACJA_DODATKOWA where KONTEKST={}", listKey);
    std::vector<std::string> missing;  // they may be written later, when another program has entered them already
    for (const auto& [code, caption] : operations)
        if (!std::ranges::count(known, std::tuple(std::string(code))))
            missing.push_back(sqlText("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, ODSWIEZ_LISTE) select {}, {}, {}, 1"
                                      " where not exists (select 1 from OPERACJA_DODATKOWA where KONTEKST={} and KOD={})",
                                      listKey, code, caption, listKey, code));
    if (!missing.empty() && !known.failed && !storeWindowState(std::move(missing))) MSG_OSTRZEZENIE(FILEERRORMSG());
}

bool SPRAWDZOPERACJEDODATKOWA(text listKey, text code)
{
    return code.empty() ? one<bool>("select 1 from OPERACJA_DODATKOWA where KONTEKST={}", listKey) : ofOperation<bool>("1", listKey, code);
}

std::string TESTUJKLAWISZOPERACJI(text listKey, int32 keyCode)
{
    return keyCode ? one<std::string>("select KOD from OPERACJA_DODATKOWA where KONTEKST={} and KLAWISZ={}", listKey, keyCode) : "";
}

bool WYKONAJOPERACJEZEWNETRZNA(text listKey, text code, ref id, int32 kind, ref id2, const MarkingStep& goesOn)
{
    using Clock = std::chrono::steady_clock;
    constexpr std::chrono::milliseconds longestStretch{30};
    const std::string script = ofOperation<std::string>("TRESC", listKey, code);
    if (script.empty()) return true;
    const std::vector<ref> rows = markedOr(kind, id);
    std::size_t done = 0;
    for (Clock::time_point paused = Clock::now(); done < rows.size(); ++done) {
        if (goesOn && !goesOn(std::int64_t(done), std::ssize(rows))) break;
        if (!runScript(script, rows[done], kind, id2)) break;
        if (Clock::now() - paused < longestStretch) continue;
        letOthersWrite();
        paused = Clock::now();
    }
    if (rows.size() < 2 || done == rows.size()) return true;
    const std::string ids = fmt::format("[{}]", fmt::join(rows.begin(), rows.begin() + std::ptrdiff_t(done), ","));
    runOrWarn("delete from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID in (select value from json_each({}))", kind,
              GLO::ID_UZYTKOWNIKA, ids);
    return false;
}

byte KASOWACZAZNACZENIEPOOPERACJIDODATKOWEJ(text listKey, text code) { return ofOperation<byte>("KASUJ_ZAZNACZENIE", listKey, code); }
byte ODSWIEZYCLISTEPOOPERACJIDODATKOWEJ(text listKey, text code) { return ofOperation<byte>("ODSWIEZ_LISTE", listKey, code); }
