#include "platform/procedures/commercial/loyalty.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <cmath>
#include <tuple>

namespace invoices::loyalty {
namespace {
struct Earned {
    int32 points = 0;
    decimal value = 0;
};

Earned earnedBy(Server& db, const Invoice& h, const std::string& positions)
{
    const std::string rewarded = positions + " and (select x.PRG_LOJAL from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU) = 1";
    Earned earned{int32(db.value<decimal>("select round(total(p.ILOSC * a.PRG_ILOSC), 6) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                          " cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where "
                                          + rewarded))};
    for (const warehouse::VatLine& line : warehouse::vatLines(db, rewarded, h.OBLICZANIE_WG_CEN)) earned.value += line.base.gross;
    return earned;
}

Earned totalOf(Server& db, const std::string& entries)
{
    const auto [points, value] =
        db.select<decimal, decimal>("select total(ILOSC_PKT), round(total(WARTOSC), 2) from PROGRAM_LOJAL where RODZAJ = 'A' and "
                                    + entries)
            .at(0);
    return {int32(points), value};
}

decimal worthOf(Server& db, const Invoice& h, const std::string& positions)
{
    decimal value = 0;
    for (const warehouse::VatLine& line : warehouse::vatLines(db, positions, h.OBLICZANIE_WG_CEN)) value += line.base.gross;
    return value;
}

Earned operator*(const Earned& given, decimal share) { return {int32(std::round(given.points * share)), money(given.value * share)}; }

// What the corrected documents gave, and how much of it their buyer keeps. Articles and contractors may have other terms by now, so goods
// that stay keep their share.
std::pair<Earned, Earned> keptOf(Server& db, const Invoice& h, const std::string& ownPositions)
{
    const Earned given = totalOf(db, sqlText("ID_DOKUMENTU in (select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY"
                                             " where ID_DOK_ORYGINALNEGO = {} and +ID_DOKUMENTU_HANDLOWEGO < {})",
                                             h.ID_DOK_ORYGINALNEGO, h.id()));
    const Earned before = earnedBy(db, h, h.correctedPositions()), after = earnedBy(db, h, ownPositions);
    if (given.points == before.points && given.value == before.value) return {given, after};
    if (before.value != 0) return {given, given * (after.value / before.value)};
    const decimal whole = worthOf(db, h, h.correctedPositions());
    return {given, given * (whole != 0 ? worthOf(db, h, ownPositions) / whole : 0)};
}

bool earns(Server& db, const Invoice& h)
{
    return anyRow(db,
                  "from KONTRAHENT k, DOKUMENT_HANDLOWY o where k.ID_KONTRAHENTA = {} and k.PRG_LOJAL = 1"
                  " and o.ID_DOKUMENTU_HANDLOWEGO = {} and o.WARTOSC_BRUTTO > k.PRG_LOJAL_KWOTA",
                  h.ID_KONTRAHENTA, h.id());
}
}

// An approved document keeps what it gave, in proportion when its value changes.
void follow(Server& db, const Invoice& h)
{
    const bool sameBuyer = anyRow(db, "from T_DOKUMENT_HANDLOWY" + h.where() + " and ID_KONTRAHENTA = {}", h.ID_KONTRAHENTA);
    const Earned given = sameBuyer ? totalOf(db, sqlText("ID_DOKUMENTU = {}", h.id())) : Earned();
    const bool sameValue = sameBuyer
                           && anyRow(db,
                                     "from T_DOKUMENT_HANDLOWY t cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO ="
                                     " t.ID_DOKUMENTU_HANDLOWEGO and h.WARTOSC_BRUTTO = t.WARTOSC_BRUTTO"
                                     " where t.ID_DOKUMENTU_HANDLOWEGO = {}",
                                     h.id());
    remove(db, h.id());
    if (!h.sells() || h.TRYBREJESTRACJI != ordinary) return;
    const std::string positions = sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id());
    Earned before, after;
    if (h.DOK_KOREKTY) std::tie(before, after) = keptOf(db, h, positions);
    else if (sameValue) after = given;
    else if (given.value != 0) after = given * (earnedBy(db, h, positions).value / given.value);
    else if (earns(db, h)) after = earnedBy(db, h, positions);
    if (after.points == before.points && money(after.value - before.value) == 0) return;
    insertRow(db, "PROGRAM_LOJAL",
              {
                  {"ID_FIRMY", h.ID_FIRMY},
                  {"ID_KONTRAHENTA", h.ID_KONTRAHENTA},
                  {"RODZAJ", "A"},
                  {"ID_DOKUMENTU", h.id()},
                  {"DATA_DOK", h.DATA_WYSTAWIENIA},
                  {"NR_DOK", CLIP(h.NUMER)},
                  {"ILOSC_PKT", after.points - before.points},
                  {"WARTOSC", money(after.value - before.value)},
                  {"ID_UZYTKOWNIKA", h.ID_UZYTKOWNIKA},
              });
}

void remove(Server& db, ref invoice) { db.execute("delete from PROGRAM_LOJAL where ID_DOKUMENTU = {} and RODZAJ = 'A'", invoice); }
}
