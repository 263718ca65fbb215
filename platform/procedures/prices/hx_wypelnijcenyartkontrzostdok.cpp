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
               " from A1_POZYCJA e cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = e.ID_DOK_MAGAZYNOWEGO"
               " where e.ID_ARTYKULU = p.ID_ARTYKULU and e.DATA <= {} and (e.DATA < {} or e.ID_DOK_MAGAZYNOWEGO < p.ID_DOK_MAGAZYNOWEGO)"
               " and e.ID_DOK_MAGAZYNOWEGO <> p.ID_DOK_MAGAZYNOWEGO and e.RODZAJ_POZYCJI = {} and e.ILOSC > 0 and d.ID_KONTRAHENTA = {}"
               " and d.FLAGA_STANU <> {} order by e.DATA desc, e.ID_POZ_DOK_MAG desc limit 1) where "
                   + positionsOf(a.family, a.document),
               a.day, a.day, a.direction, std::int64_t(a.contractor), +added);
    return {};
}
const Procedure registered{"HX_WypelnijCenyArtKontrZOstDok", fill};
}
