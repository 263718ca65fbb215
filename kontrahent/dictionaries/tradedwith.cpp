#include "kontrahent/dictionaries/tradedwith.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>

// The history knows an article's contractors by a key. The few documents that it does not hold have one of their own.
std::string tradedWith(text contractors, text direction)
{
    constexpr int few = 100;  // so many contractors are sought one by one in an article's history; of more, one soon turns up
    const bool many =
        !contractors.starts_with("=")
        && one<int>(fmt::format("select count(*) from (select 1 from KONTRAHENT k where k.ID_KONTRAHENTA{} limit {})", contractors, few))
               == few;
    const auto side = [&](const std::string& column) { return direction.empty() ? "" : sqlText(column + "={} and ", direction); };
    Conditions booked, waiting, traded;
    booked.add(fmt::format("{}{}h.id_kontrahenta{}", side("h.rodzaj"), many ? "+" : "", contractors));
    waiting.add(fmt::format("(d.FLAGA_STANU or d.TRYBREJESTRACJI) and {}d.id_kontrahenta{}", side("p.rodzaj_pozycji"), contractors));
    traded.joinedBy("or")
        .linked("A.ID_ARTYKULU", "select h.ID_ARTYKULU from HISTORIA_MAGAZYNU h", booked)
        .among("A.ID_ARTYKULU",
               "select p.ID_ARTYKULU from DOKUMENT_MAGAZYNOWY d cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
               " on p.ID_DOK_MAGAZYNOWEGO=d.ID_DOK_MAGAZYNOWEGO",
               waiting);
    return "(" + traded.sql() + ")";
}
