// A line for each marked article, in the order of marking. Quantities of marks and of lines are in storage units; an article
// marked without one gets one of the unit that its position takes by itself.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace {

constexpr int typedQuantities = 106, bufferLines = 500;

struct Filling : Group {
    COLUMN(ref,     buffer);
    COLUMN(Text<1>, prices);  // s sale, z purchase
    COLUMN(int32,   marks);
    COLUMN(ref,     user);
};

Rows addMarkedArticles(Server& db, const Filling& a)
{
    if (!anyRow(db, "from BUFOR where ID_BUFORA = {}", a.buffer)) throw Refusal("Nie znaleziono transmisji w buforze!");
    const std::string factor = savedColumn("JEDNOSTKA", "PRZELICZNIK", "u"),
                      quantity = "coalesce(nullif(q.ILOSC, 0), nullif(z.ILOSC, 0), " + factor + ", 1)",
                      usual = prices::usualUnit(a.prices == "s" ? TradeSide::sale : TradeSide::purchase);
    db.execute("insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, NAZWA_ARTYKULU, PLU, KOD_KRESKOWY, INDEKS_KATALOGOWY, RODZAJ_ARTYKULU,"
               " JEDNOSTKA, PRZELICZNIK, ILOSC, DO_ROZLICZENIA, POZ_OK) select {}, a.ID_ARTYKULU, a.NAZWA, a.PLU, a.KOD_KRESKOWY,"
               " a.INDEKS_KATALOGOWY, left(a.RODZAJ, 1), j.SKROT, 1, "
                   + quantity + ", " + quantity
                   + ", 1 from ZAZNACZONE z join ARTYKUL a on a.ID_ARTYKULU = z.ID left join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI"
                     " left join JEDNOSTKA u on u.ID_JEDNOSTKI = "
                   + usual
                   + " left join ZAZNACZONE q on q.UZYCIE = {} and q.ID_SESJI = z.ID_SESJI and q.ID = z.ID"
                     " where z.UZYCIE = {} and z.ID_SESJI = {} order by z.ID_AUTO",
               a.buffer, typedQuantities, a.marks, a.user);
    db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) select {}, {}, ID_POZYCJI from BUFOR_POZYCJA where ID_BUFORA = {}",
               bufferLines, a.user, a.buffer);
    return {};
}
const Procedure registered{"HX_ArtykulyNaPozycjeBufora", addMarkedArticles};

}
