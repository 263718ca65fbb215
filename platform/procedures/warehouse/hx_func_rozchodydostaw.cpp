// The deliveries of an article of which something was left at the end of a day, with what had been issued from them by then.
// A corrected one is its last correction under its first document. Prices are after discounts, for a storage unit.
#include "platform/procedures/warehouse/stock.hpp"

namespace {

// Counted back from what is left now, so the deliveries that ran out before that day are never read.
// What a pending change adds to a delivery cannot be issued yet.
Rows deliveries(Server& db, ref article, date day)
{
    const std::string issued = "round(p.WYDANO - coalesce(later.ISSUED, 0) + (select total(z.ILOSC_ZWRACANA)"
                               + warehouse::returnsAfter("p.ID_POZ_DOK_MAG", day) + "), 6)";
    return db.query("with later as (select l.ID_POZ_DOK_PRZYCH as ID, sum(l.ILOSC) as ISSUED from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r"
                    "  cross join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_ROZCH = r.ID_POZ_DOK_MAG"
                    "  where r.ID_ARTYKULU = {} and r.DATA > {} group by 1),"
                    " known as (select ID_POZ_DOK_MAG as ID from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                    "  where POZ_PRZYCHODU_OK and POZ_PRZYCHODU_OK = 1 and ILOSC > WYDANO and ID_ARTYKULU = {} union select ID from later)"
                    " select coalesce(o.ID_DOK_MAGAZYNOWEGO, p.ID_DOK_MAGAZYNOWEGO), p.ID_POZ_DOK_MAG,"
                    "  case when p.POZ_KOREKTY = 1 then d.NUMER else '' end, round(p.CENA_NETTO_R / p.PRZELICZNIK, 4),"
                    "  round(p.CENA_BRUTTO_R / p.PRZELICZNIK, 4), min(p.ILOSC, coalesce(t.ILOSC, p.ILOSC)),"
                    "  " + issued
                        + ", p.ZAREZERWOWANO from known cross join A1_POZYCJA p on p.ID_POZ_DOK_MAG = known.ID"
                          " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                          " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o on o.ID_POZ_DOK_MAG = p.ID_POZ_ORYGINALNEJ"
                          " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG left join later on later.ID = known.ID"
                          " where p.DATA <= {} and p.ILOSC > "
                        + issued + " order by p.DATA, 1, 2",
                    article, day, article, day);
}
const TableFunction registered{"HX_Func_RozchodyDostaw",
                               "id_dok_mag, id_ost_korekty, numer_ost_kor, cena_netto, cena_brutto, bylo, wydano, zarezerwowano",
                               deliveries};

}
