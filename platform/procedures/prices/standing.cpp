#include "platform/procedures/prices/standing.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include <algorithm>

namespace prices {
Purchase foundBy(const CenaDostawy& d) { return {{d.ZASTANA_NETTO, d.ZASTANA_BRUTTO}, {d.ZASTANA_NETTO_WAL, d.ZASTANA_BRUTTO_WAL}}; }

void remember(Server& db, const CenaDostawy& delivery, const CenaArtykulu& found, const CenaArtykulu& made)
{
    db.execute("insert or replace into CENA_SPRZED_DOSTAWY (ID_POZ_DOK_MAG, ID_CENY, CENA_NETTO, CENA_BRUTTO, KROTNOSC_ZAKUPU,"
               " PO_DOSTAWIE_NETTO, PO_DOSTAWIE_BRUTTO) values ({}, {}, {}, {}, {}, {}, {})",
               delivery.ID_POZ_DOK_MAG, found.ID_CENY, found.CENA_NETTO, found.CENA_BRUTTO, found.KROTNOSC_ZAKUPU, made.CENA_NETTO,
               made.CENA_BRUTTO);
}

void setFound(CenaDostawy& delivery, const Purchase& found)
{
    std::tie(delivery.ZASTANA_NETTO, delivery.ZASTANA_BRUTTO) = std::pair(found.base.net, found.base.gross);
    std::tie(delivery.ZASTANA_NETTO_WAL, delivery.ZASTANA_BRUTTO_WAL) = std::pair(found.inCurrency.net, found.inCurrency.gross);
}

void store(Server& db, const CenaDostawy& n)
{
    db.execute(
        "insert or replace into CENA_DOSTAWY (ID_POZ_DOK_MAG, ID_ARTYKULU, ZAKUPIONA, DATA, CENA_NETTO, CENA_BRUTTO, KURS, PRZELICZA,"
        " ZASTANA_NETTO, ZASTANA_BRUTTO, ZASTANA_NETTO_WAL, ZASTANA_BRUTTO_WAL) values ({}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {})",
        n.ID_POZ_DOK_MAG, n.ID_ARTYKULU, n.ZAKUPIONA, n.DATA, n.CENA_NETTO, n.CENA_BRUTTO, n.KURS, n.PRZELICZA, n.ZASTANA_NETTO,
        n.ZASTANA_BRUTTO, n.ZASTANA_NETTO_WAL, n.ZASTANA_BRUTTO_WAL);
}

std::vector<MovedPrice> movedBy(Server& db, const CenaDostawy& delivery)
{
    return readAll<MovedPrice>(db, "from CENA_SPRZED_DOSTAWY where ID_POZ_DOK_MAG = {}", delivery.ID_POZ_DOK_MAG);
}

bool isOfDelivery(Server& db, const CenaArtykulu& price)
{
    return anyRow(db,
                  "from CENA_DOSTAWY d cross join CENA_SPRZED_DOSTAWY s on s.ID_POZ_DOK_MAG = d.ID_POZ_DOK_MAG and s.ID_CENY = {}"
                  " where d.ID_ARTYKULU = {} and s.PO_DOSTAWIE_BRUTTO = {}",
                  price.ID_CENY, price.ID_ARTYKULU, price.CENA_BRUTTO);
}

CenaArtykulu MovedPrice::asFound(CenaArtykulu now) const
{
    now.CENA_NETTO = CENA_NETTO;
    now.CENA_BRUTTO = CENA_BRUTTO;
    now.KROTNOSC_ZAKUPU = KROTNOSC_ZAKUPU;
    return now;
}

void MovedPrice::swapSides()
{
    std::swap(CENA_NETTO, PO_DOSTAWIE_NETTO);
    std::swap(CENA_BRUTTO, PO_DOSTAWIE_BRUTTO);
}

Standing::Standing(Server& db, ref id)
    : article(readOne<Priced>(db, "from ARTYKUL where ID_ARTYKULU = {}", id).value()),
      purchase{{article.CENA_ZAKUPU_NETTO, article.CENA_ZAKUPU_BRUTTO}, {article.C_ZAKUPU_NETTO_WAL, article.C_ZAKUPU_BRUTTO_WAL}}, db(db)
{
    static const std::string changeable = "from " + savedRows("CENA_ARTYKULU")
                                          + " where ID_ARTYKULU = {} and AKT_CEN_PRZY_DOSTAWIE = 1"
                                            " and ID_CENY not in (select ID_CENY from CENA where ID_CENY_ZAL > 0)";
    sales = readAll<CenaArtykulu>(db, changeable, id);
}

Standing::Standing(Server& db, const CenaDostawy& delivery) : Standing(db, delivery.ID_ARTYKULU)
{
    const auto after = readOne<CenaDostawy>(db,
                                            "from CENA_DOSTAWY where ID_ARTYKULU = {} and DATA > 0 and (ZAKUPIONA, DATA, ID_POZ_DOK_MAG)"
                                            " > ({}, {}, {}) order by ZAKUPIONA, DATA, ID_POZ_DOK_MAG limit 1",
                                            article.ID_ARTYKULU, delivery.ZAKUPIONA, delivery.DATA, delivery.ID_POZ_DOK_MAG);
    if (!after) return;
    next = after->ID_POZ_DOK_MAG;
    purchase = foundBy(*after);
    const std::vector<MovedPrice> found = movedBy(db, *after);
    std::erase_if(sales, [&](CenaArtykulu& price) {
        const auto own = std::ranges::find(found, price.ID_CENY, &MovedPrice::ID_CENY);
        if (own != found.end()) price = own->asFound(price);
        return own == found.end();
    });
}

void Standing::set(const Purchase& now, date day)
{
    if (now.sides() == purchase.sides()) return;
    purchase = now;
    if (next)
        db.execute("update CENA_DOSTAWY set ZASTANA_NETTO = {}, ZASTANA_BRUTTO = {}, ZASTANA_NETTO_WAL = {}, ZASTANA_BRUTTO_WAL = {}"
                   " where ID_POZ_DOK_MAG = {}",
                   now.base.net, now.base.gross, now.inCurrency.net, now.inCurrency.gross, next);
    else
        updateRow(db, "ARTYKUL", article.ID_ARTYKULU,
                  {{"CENA_ZAKUPU_NETTO", now.base.net},
                   {"CENA_ZAKUPU_BRUTTO", now.base.gross},
                   {"C_ZAKUPU_NETTO_WAL", now.inCurrency.net},
                   {"C_ZAKUPU_BRUTTO_WAL", now.inCurrency.gross},
                   {"DATA_ZM_CZ", day}});
}

void Standing::set(const std::vector<CenaArtykulu>& changed)
{
    if (changed.empty()) return;
    const auto write = [&](const std::string& table, const std::string& owner, ref id) {
        for (const CenaArtykulu& price : changed) {
            const std::string row = sqlText(" where ID_CENY = {} and ", price.ID_CENY) + owner + sqlText(" = {}", id);
            db.execute("update " + table + " set CENA_NETTO = {}, CENA_BRUTTO = {}" + row, price.CENA_NETTO, price.CENA_BRUTTO);
            db.execute("update " + table + " set KROTNOSC_ZAKUPU = {}" + row, price.KROTNOSC_ZAKUPU);
        }
    };
    if (next) return write("CENA_SPRZED_DOSTAWY", "ID_POZ_DOK_MAG", next);
    changeSavedPrices(db, article.ID_ARTYKULU, [&] {
        write("CENA_ARTYKULU", "ID_ARTYKULU", article.ID_ARTYKULU);
        storeDependentPrices(db, article.ID_ARTYKULU, vatRate(db, article.VAT_SPRZEDAZY));
    });
}

void Standing::takeOver(const CenaDostawy& gone)
{
    if (next)
        db.execute("insert or ignore into CENA_SPRZED_DOSTAWY (ID_POZ_DOK_MAG, ID_CENY, CENA_NETTO, CENA_BRUTTO, KROTNOSC_ZAKUPU,"
                   " PO_DOSTAWIE_NETTO, PO_DOSTAWIE_BRUTTO) select {}, ID_CENY, CENA_NETTO, CENA_BRUTTO, KROTNOSC_ZAKUPU,"
                   " PO_DOSTAWIE_NETTO, PO_DOSTAWIE_BRUTTO from CENA_SPRZED_DOSTAWY where ID_POZ_DOK_MAG = {}",
                   next, gone.ID_POZ_DOK_MAG);
}
}
