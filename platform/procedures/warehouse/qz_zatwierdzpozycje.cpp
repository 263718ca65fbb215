// Stores a new position of an open document, takes its goods and answers its id. Date, valuation and registration are the header's.
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

Rows store(Server& db, const QZ_ZatwierdzPozycje& a)
{
    return Rows::of(addPosition(db, openDocument(db, a.document),
                                {.article = a.article,
                                 .quantity = a.quantity,
                                 .direction = a.direction,
                                 .unit = a.unit,
                                 .factor = a.factor,
                                 .vatCode = a.vatCode,
                                 .price = {a.net, a.gross},
                                 .currencyPrice = {a.currencyNet, a.currencyGross},
                                 .discount = signedDiscount(a.discount, a.discountSign),
                                 .documentDiscount = signedDiscount(a.documentDiscount, a.documentDiscountSign),
                                 .packagingIssued = a.packagingIssued,
                                 .packagingReceived = a.packagingReceived,
                                 .parcel = a.parcel,
                                 .priceSource = a.priceSource,
                                 .marginPrice = a.marginPrice,
                                 .invoice = a.invoice,
                                 .delivery = a.delivery,
                                 .withdrawal = a.withdrawal,
                                 .byHand = true,
                                 .belowCost = a.belowCost}));
}
const Procedure registered{store};
}
