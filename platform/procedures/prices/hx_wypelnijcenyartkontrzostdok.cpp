// Notes on each position what the contractor's last earlier document asked for the article, a storage unit after discounts.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,     contractor);
    COLUMN(int32,   unused);
    COLUMN(int32,   family);
    COLUMN(ref,     document);
    COLUMN(Text<1>, direction);
    COLUMN(date,    day);
};

Rows fill(Server& db, const Arguments& a)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p"
               " set (OST_CENA_NETTO, OST_CENA_BRUTTO, OST_CENA_NETTO_WAL, OST_CENA_BRUTTO_WAL, OST_SYM_WAL) = (select"
               " round(e.CENA_NETTO_R / e.PRZELICZNIK, 2), round(e.CENA_BRUTTO_R / e.PRZELICZNIK, 2),"
               " round(e.CENA_NETTO_WAL_R / e.PRZELICZNIK, 4), round(e.CENA_BRUTTO_WAL_R / e.PRZELICZNIK, 4),"
               " (select h.SYM_WAL from DOKUMENT_HANDLOWY h where h.ID_DOKUMENTU_HANDLOWEGO = e.ID_DOK_HANDLOWEGO and h.DOK_WAL = 1)"
               " from HISTORIA_MAGAZYNU m cross join A1_POZYCJA e on e.ID_POZ_DOK_MAG = m.ID_POZYCJI"
               " where m.ID_ARTYKULU = p.ID_ARTYKULU and m.ID_KONTRAHENTA = {} and m.DATA <= {}"
               " and (m.DATA < {} or m.ID_DOKUMENTU < p.ID_DOK_MAGAZYNOWEGO) and m.ID_DOKUMENTU <> p.ID_DOK_MAGAZYNOWEGO"
               " and m.RODZAJ = {} and e.ILOSC > 0 order by m.DATA desc, m.ID_POZYCJI desc limit 1) where "
                   + positionsOf(a.family, a.document),
               std::int64_t(a.contractor), a.day, a.day, a.direction);
    return {};
}
const Procedure registered{"HX_WypelnijCenyArtKontrZOstDok", fill};
}
