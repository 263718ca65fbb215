// Stores a new position of an open document, takes its goods and answers its id. Date, valuation and registration are the header's.
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,      document);
    COLUMN(ref,      invoice);
    COLUMN(ref,      article);
    COLUMN(Text<1>,  direction);
    COLUMN(Text<1>,  articleKind);
    COLUMN(Text<10>, unit);
    COLUMN(decimal,  factor);
    COLUMN(decimal,  quantity);
    COLUMN(Text<3>,  vatCode);
    COLUMN(decimal,  net);
    COLUMN(decimal,  gross);
    COLUMN(decimal,  currencyNet);
    COLUMN(decimal,  currencyGross);
    COLUMN(decimal,  discount);
    COLUMN(int32,    discountSign);
    COLUMN(decimal,  documentDiscount);
    COLUMN(int32,    documentDiscountSign);
    COLUMN(Text<6>,  withdrawal);
    COLUMN(bool,     isNew);
    COLUMN(date,     day);
    COLUMN(Text<1>,  valuation);
    COLUMN(decimal,  packagingIssued);
    COLUMN(decimal,  packagingReceived);
    COLUMN(Text<20>, parcel);
    COLUMN(int32,    registration);
    COLUMN(ref,      delivery);
    COLUMN(Text<1>,  priceSource, "optional");
    COLUMN(decimal,  marginPrice, "optional");
};

Rows store(Server& db, const Arguments& a)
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
                                 .withdrawal = a.withdrawal}));
}
const Procedure registered{"QZ_ZatwierdzPozycje", store};
}
