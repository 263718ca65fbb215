// Refuses with a question when open positions have another VAT code than their articles now.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref, order);
};

Rows check(Server& db, const Arguments& a)
{
    if (anyRow(db,
               "from POZYCJA_ZAMOWIENIA p where ID_ZAMOWIENIA = {} and ZAMOWIONO > ZREALIZOWANO and KOD_VAT <> " + orders::presentVatCode,
               a.order))
        throw Refusal("Stawki VAT na zamówieniu różnią się od stawek w kartotece asortymentowej.|"
                      "Czy przeliczyć zamówienie według nowych stawek?");
    return {};
}
const Procedure registered{"WU_KontrolaStawekVATnaZamowieniu", check};
}
