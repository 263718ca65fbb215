// The long calls of warehouse documents and their positions. An argument that a procedure never reads may be left out.
#pragma once
#include "platform/engine/server.hpp"

struct QZ_DodajDokumentMagazynowy : Group {
    static constexpr auto procedure = "QZ_DodajDokumentMagazynowy";
    COLUMN(ref,     warehouse);
    COLUMN(date,    day);
    COLUMN(ref,     type);
    COLUMN(ref,     contractor);
    COLUMN(ref,     target);
    COLUMN(bool,    receipt);
    COLUMN(bool,    issue);
    COLUMN(Text<3>, kind);
    COLUMN(Text<1>, valuation);
    COLUMN(Text<6>, mode);
    COLUMN(ref,     user);
    COLUMN(int32,   registration, "optional");
    COLUMN(bool,    marginVat, "optional");
};

// The header of an open document as it was typed, by the names of its columns.
struct HX_ZmienNaglowekDokMag : Group {
    static constexpr auto procedure = "HX_ZmienNaglowekDokMag";
    COLUMN(ref,      ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,      ID_KONTRAHENTA);  // a transfer has none
    COLUMN(date,     DATA);
    COLUMN(date,     DATA_DH_WYMAGANA);
    COLUMN(Text<50>, ODEBRAL);
    COLUMN(Text<20>, WYROZNIK);
    COLUMN(byte,     TRYBREJESTRACJI);
};

struct QZ_DodajWTleDokumentMagazynowy : Group {
    static constexpr auto procedure = "QZ_DodajWTleDokumentMagazynowy";
    COLUMN(ref,        company);
    COLUMN(ref,        invoice);
    COLUMN(ref,        warehouse);
    COLUMN(date,       day);
    COLUMN(ref,        type);
    COLUMN(ref,        contractor);
    COLUMN(bool,       receipt);
    COLUMN(bool,       issue);
    COLUMN(Text<3>,    kind);
    COLUMN(Text<1>,    valuation);
    COLUMN(Text<6>,    mode);
    COLUMN(ref,        user);
    COLUMN(Text<50>,   format);
    COLUMN(bool,       perWarehouse);
    COLUMN(int32,      restart);
    COLUMN(int32,      registration);
    COLUMN(Text<30>,   invoiceNumber);
    COLUMN(bool,       marginVat);
    COLUMN(Text<1000>, remarks);
};

struct QZ_ZatwierdzDokumentMagazynowy : Group {
    static constexpr auto procedure = "QZ_ZatwierdzDokumentMagazynowy";
    COLUMN(ref,        document);
    COLUMN(ref,        type);
    COLUMN(Text<3>,    kind);
    COLUMN(date,       day);
    COLUMN(ref,        contractor);  // of an MW: 1 defers its receipt
    COLUMN(ref,        target);
    COLUMN(bool,       receipt);
    COLUMN(bool,       issue);
    COLUMN(decimal,    net);
    COLUMN(decimal,    gross);
    COLUMN(ref,        invoice);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   format);
    COLUMN(bool,       perWarehouse);
    COLUMN(int32,      numberingMode);
    COLUMN(int32,      restart);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(Text<6>,    mode);
    COLUMN(decimal,    invoiceNet);
    COLUMN(decimal,    invoiceGross);
    COLUMN(int32,      prices);
    COLUMN(bool,       addPriceColumns);
    COLUMN(int32,      targetPrices);
    COLUMN(ref,        till);
    COLUMN(decimal,    payment);
    COLUMN(decimal,    advances);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(Text<1000>, remarks);
    COLUMN(ref,        packagingOf);
    COLUMN(Text<30>,   packagingPayment);
    COLUMN(int32,      packagingDays);
    COLUMN(date,       vatDay, "optional");
    COLUMN(bool,       limitLifted, "optional");  // a person was asked: the credit limit does not hold
};

struct QZ_ZatwierdzZmianyDokumentuMagazynowego : Group {
    static constexpr auto procedure = "QZ_ZatwierdzZmianyDokumentuMagazynowego";
    COLUMN(ref,        document);
    COLUMN(ref,        invoice);
    COLUMN(Text<3>,    kind);
    COLUMN(date,       day);
    COLUMN(Text<30>,   number);
    COLUMN(ref,        contractor);  // of an MW whose receipt was deleted: 1 defers the new one
    COLUMN(decimal,    net);
    COLUMN(decimal,    gross);
    COLUMN(Text<6>,    withdrawal);
    COLUMN(Text<6>,    mode);
    COLUMN(decimal,    invoiceNet);
    COLUMN(decimal,    invoiceGross);
    COLUMN(int32,      prices);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(Text<1000>, remarks);
    COLUMN(int32,      unused);
    COLUMN(ref,        packagingOf);
    COLUMN(Text<30>,   packagingPayment);
    COLUMN(int32,      packagingDays);
    COLUMN(date,       vatDay);
};

struct QZ_AnulujDokumentMagazynowy : Group {
    static constexpr auto procedure = "QZ_AnulujDokumentMagazynowy";
    COLUMN(ref,     document);
    COLUMN(ref,     invoice);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     type);
    COLUMN(date,    day);
    COLUMN(decimal, figure);
    COLUMN(Text<3>, action);
    COLUMN(bool,    keepInvoice);
    COLUMN(ref,     user);
    COLUMN(int32,   unused);
};

struct QZ_ZatwierdzPozycje : Group {
    static constexpr auto procedure = "QZ_ZatwierdzPozycje";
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
    COLUMN(bool,     belowCost, "optional");  // the password was given
};

struct QZ_ZatwierdzZmianePozycji : Group {
    static constexpr auto procedure = "QZ_ZatwierdzZmianePozycji";
    COLUMN(ref,      document);
    COLUMN(ref,      invoice);
    COLUMN(ref,      position);
    COLUMN(ref,      article);
    COLUMN(Text<1>,  direction);
    COLUMN(Text<1>,  articleKind);
    COLUMN(date,     day);
    COLUMN(Text<10>, unit);
    COLUMN(decimal,  factor);
    COLUMN(Text<3>,  vatCode);
    COLUMN(decimal,  net);
    COLUMN(decimal,  gross);
    COLUMN(decimal,  currencyNet);
    COLUMN(decimal,  currencyGross);
    COLUMN(decimal,  discount);
    COLUMN(int32,    discountSign);
    COLUMN(decimal,  packagingIssued);
    COLUMN(decimal,  packagingReceived);
    COLUMN(decimal,  quantity);
    COLUMN(decimal,  previousQuantity);  // callers differ in what they pass
    COLUMN(Text<6>,  withdrawal);
    COLUMN(Text<1>,  valuation);
    COLUMN(Text<3>,  action);
    COLUMN(ref,      corrected);
    COLUMN(Text<20>, parcel);
    COLUMN(int32,    registration);
    COLUMN(Text<1>,  priceSource, "optional");
    COLUMN(decimal,  marginPrice, "optional default -1");  // below 0: stays as it is
    COLUMN(bool,     belowCost, "optional");
};
