#include "platform/procedures/commercial/loyalty.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <cmath>

namespace invoices::loyalty {
namespace {
struct Earned {
    int32 points = 0;
    decimal value = 0;
    bool operator==(const Earned&) const = default;
};
Earned operator*(const Earned& given, decimal share) { return {int32(std::round(given.points * share)), money(given.value * share)}; }

decimal worthOf(Server& db, const Invoice& h, const std::string& positions)
{
    decimal value = 0;
    for (const warehouse::VatLine& line : warehouse::vatLines(db, positions, h.OBLICZANIE_WG_CEN)) value = money(value + line.base.gross);
    return value;
}

// By the articles' terms of today.
Earned earnedBy(Server& db, const Invoice& h, const std::string& positions)
{
    const std::string rewarded = positions + " and (select x.PRG_LOJAL from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU) = 1";
    return {int32(db.value<decimal>("select round(total(p.ILOSC * a.PRG_ILOSC), 6) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                    " cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where "
                                    + rewarded)),
            worthOf(db, h, rewarded)};
}

// By the buyer's too.
Earned earnedToday(Server& db, const Invoice& h)
{
    const bool earns = anyRow(db,
                              "from KONTRAHENT k, DOKUMENT_HANDLOWY o where k.ID_KONTRAHENTA = {} and k.PRG_LOJAL = 1"
                              " and o.ID_DOKUMENTU_HANDLOWEGO = {} and o.WARTOSC_BRUTTO > k.PRG_LOJAL_KWOTA",
                              h.ID_KONTRAHENTA, h.id());
    return earns ? earnedBy(db, h, sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id())) : Earned();
}

Earned givenFor(Server& db, const std::string& entries)
{
    const auto [points, value] =
        db.select<decimal, decimal>("select total(ILOSC_PKT), round(total(WARTOSC), 2) from PROGRAM_LOJAL where RODZAJ = 'A' and "
                                    + entries)
            .at(0);
    return {int32(points), value};
}

bool takesPart(const Invoice& h) { return h.sells() && h.TRYBREJESTRACJI == ordinary; }

// A changed document has what it would have, had it been entered so. Where the terms have changed since, it keeps its share.
Earned ofChanged(Server& db, const Invoice& h)
{
    const auto before = db.select<bool, decimal>(
        "select PUNKTY_JAK_DZIS or ID_KONTRAHENTA is not {}, WARTOSC_BRUTTO from T_DOKUMENT_HANDLOWY" + h.where(), h.ID_KONTRAHENTA);
    if (before.empty() || std::get<bool>(before[0])) return earnedToday(db, h);
    const decimal worth = std::get<decimal>(before[0]), now = db.value<decimal>("select WARTOSC_BRUTTO from DOKUMENT_HANDLOWY" + h.where());
    return givenFor(db, sqlText("ID_DOKUMENTU = {}", h.id())) * (worth != 0 ? now / worth : 0);
}

// What a correction changes. Goods that stay keep their share of what the corrected documents gave, whatever the terms are by now.
Earned ofCorrection(Server& db, const Invoice& h)
{
    const std::string own = sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id());
    const Earned given = givenFor(db, sqlText("ID_DOKUMENTU in (select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY"
                                              " where ID_DOK_ORYGINALNEGO = {} and +ID_DOKUMENTU_HANDLOWEGO < {})",
                                              h.ID_DOK_ORYGINALNEGO, h.id())),
                 before = earnedBy(db, h, h.correctedPositions()), now = earnedBy(db, h, own);
    const auto keptBy = [&](decimal worth, decimal left) { return given * (worth != 0 ? left / worth : 0); };
    const Earned kept = given == before               ? now
                        : given.value == before.value ? keptBy(before.value, now.value)
                                                      : keptBy(worthOf(db, h, h.correctedPositions()), worthOf(db, h, own));
    return {kept.points - given.points, money(kept.value - given.value)};
}
}

void noteTerms(Server& db, const Invoice& h)
{
    updateRow(db, "T_DOKUMENT_HANDLOWY", h.id(),
              {{"PUNKTY_JAK_DZIS", !takesPart(h) || givenFor(db, sqlText("ID_DOKUMENTU = {}", h.id())) == earnedToday(db, h)}});
}

void follow(Server& db, const Invoice& h)
{
    const Earned earned = !takesPart(h) ? Earned() : h.DOK_KOREKTY ? ofCorrection(db, h) : ofChanged(db, h);
    remove(db, h.id());
    if (earned == Earned()) return;
    insertRow(db, "PROGRAM_LOJAL",
              {
                  {"ID_FIRMY", h.ID_FIRMY},
                  {"ID_KONTRAHENTA", h.ID_KONTRAHENTA},
                  {"RODZAJ", "A"},
                  {"ID_DOKUMENTU", h.id()},
                  {"DATA_DOK", h.DATA_WYSTAWIENIA},
                  {"NR_DOK", CLIP(h.NUMER)},
                  {"ILOSC_PKT", earned.points},
                  {"WARTOSC", earned.value},
                  {"ID_UZYTKOWNIKA", h.ID_UZYTKOWNIKA},
              });
}

void remove(Server& db, ref invoice) { db.execute("delete from PROGRAM_LOJAL where ID_DOKUMENTU = {} and RODZAJ = 'A'", invoice); }
}
