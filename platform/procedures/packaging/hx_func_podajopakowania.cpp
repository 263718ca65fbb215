// The packaging that goes with the goods of documents, a row for each packaging and warehouse document, with what its RO already holds.
#include "platform/procedures/packaging/links.hpp"

namespace {
Rows list(Server& db, ref, int family, ref document, ref user, int)
{
    Rows rows;
    for (const packaging::Link& link : packaging::packagingOf(db, family, document, user)) {
        warehouse::Document d = warehouse::readDocument(db, link.document);
        ref ro = packaging::returnOf(db, link.document);
        auto [issued, received] =
            db.select<decimal, decimal>("select total(OPAKOWANIA_WYDANO), total(OPAKOWANIA_PRZYJETO) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                        " where ID_DOK_MAGAZYNOWEGO = {} and +ID_ARTYKULU = {}",
                                        std::int64_t(ro), link.article)
                .at(0);
        rows.add(link.article, quantityOf(link.quantity / link.factor), link.quantity, link.unit, link.factor,
                 db.value<std::string>("select VAT_SPRZEDAZY from ARTYKUL where ID_ARTYKULU = {}", link.article), link.goods,
                 link.leastGoods, link.rounding, d.ID_MAGAZYNU, "R", d.ID_KONTRAHENTA, link.document, ro, issued, received, "");
    }
    return rows;
}
const TableFunction registered{"HX_Func_PodajOpakowania",
                               "id_art, iloc_wiaz_oryg, ilosc_wiaz, jednostka_wiaz, przelicznik_wiaz, vat_sprzedazy, ilosc_poz, ilosc_min,"
                               " zaokraglenie, id_mag, rodzaj_poz, id_kontr, id_dok_mag, id_dok_ro, wydano_ro, przyjeto_ro, err",
                               list};
}
