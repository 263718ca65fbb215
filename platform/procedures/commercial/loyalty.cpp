#include "platform/procedures/commercial/loyalty.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"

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

bool earns(Server& db, const Invoice& h)
{
    return h.sells() && h.TRYBREJESTRACJI == ordinary
           && anyRow(db,
                     "from KONTRAHENT k, DOKUMENT_HANDLOWY o where k.ID_KONTRAHENTA = {} and k.PRG_LOJAL = 1"
                     " and o.ID_DOKUMENTU_HANDLOWEGO = {} and o.WARTOSC_BRUTTO > k.PRG_LOJAL_KWOTA",
                     h.ID_KONTRAHENTA, h.DOK_KOREKTY ? h.ID_DOK_ORYGINALNEGO : h.id());
}
}

void follow(Server& db, const Invoice& h)
{
    remove(db, h.id());
    if (!earns(db, h)) return;
    const Earned after = earnedBy(db, h, sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id()));
    const Earned before = h.DOK_KOREKTY ? earnedBy(db, h, h.correctedPositions()) : Earned();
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
