// The long calls of commercial documents. Totals and the sum of linked payments are counted by the procedures, whatever is passed.
#pragma once
#include "platform/engine/server.hpp"

// The header of an open document as it was typed, by the names of its columns. Answers ODWROTNY and WEWNETRZNY, as a sale has them from its
// buyer.
struct HX_ZmienNaglowekDokHandl : Group {
    static constexpr auto procedure = "HX_ZmienNaglowekDokHandl";
    COLUMN(ref,          ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,          ID_KONTRAHENTA);
    COLUMN(ref,          ID_PLATNIKA);
    COLUMN(ref,          ID_PRACOWNIKA);
    COLUMN(ref,          ID_RACHUNKU);
    COLUMN(date,         DATA_WYSTAWIENIA);
    COLUMN(date,         DATA_SPRZEDAZY);
    COLUMN(date,         DATA_WPLYWU);
    COLUMN(date,         DATA_OTRZYMANIA);
    COLUMN(date,         TERMIN_PLAT);
    COLUMN(Text<50>,     FORMA_PLATNOSCI);
    COLUMN(Text<6>,      OBLICZANIE_WG_CEN);
    COLUMN(decimal,      NARZUT_RABAT);
    COLUMN(Text<50>,     MIEJSCE);
    COLUMN(Text<50>,     ODEBRAL);
    COLUMN(Text<1000>,   UWAGI);
    COLUMN(Text<20>,     WYROZNIK);
    COLUMN(Text<30>,     NUMER_PARAGONU);
    COLUMN(byte,         DOK_WAL);
    COLUMN(byte,         DOK_WAL_KRAJOWY);
    COLUMN(Text<3>,      SYM_WAL);
    COLUMN(decimal,      PRZELICZNIK_WAL);
    COLUMN(date,         DATA_KURS_WAL);
    COLUMN(decimal,      PRZELICZNIK_WAL_PZ);
    COLUMN(date,         DATA_KURS_WAL_PZ);
    COLUMN(int32,        ID_BANKU);
    COLUMN(byte,         POZ_KOSZTOWE_BAZOWE);
    COLUMN(byte,         TRYBREJESTRACJI);
    COLUMN(byte,         ZALICZKA_ODROCZONA);
    COLUMN(std::int64_t, ID_FZAL_ORG);
    COLUMN(std::int64_t, ID_FZAL_OST);
    COLUMN(byte,         MP);
    COLUMN(byte,         METODA_KASOWA);
    COLUMN(byte,         POTWIERDZONY_UE);
    COLUMN(byte,         TROJSTRONNY_UE);
    COLUMN(byte,         WEWNETRZNY);
    COLUMN(byte,         UPROSZCZONY);
    COLUMN(byte,         ODWROTNY);
    COLUMN(byte,         MARZOWY);
    COLUMN(Text<50>,     MARZOWY_OPIS);
    COLUMN(byte,         GRUPUJ_POZYCJE);
};

// Approves a new document. The payment is only noted: HX_GenerujRozliczenieDokumentuHandlowego follows.
struct QZ_ZatwierdzDokumentHandlowy : Group {
    static constexpr auto procedure = "QZ_ZatwierdzDokumentHandlowy";
    COLUMN(ref,        invoice);
    COLUMN(ref,        type);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   format);
    COLUMN(bool,       perWarehouse);
    COLUMN(int32,      numberingMode);
    COLUMN(int32,      restart);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(Text<50>,   paymentForm);
    COLUMN(Text<50>,   place);
    COLUMN(date,       receiptDay);  // of the goods
    COLUMN(date,       issueDay);
    COLUMN(date,       saleDay);
    COLUMN(ref,        contractor);
    COLUMN(ref,        payer);
    COLUMN(Text<50>,   receivedBy);
    COLUMN(Text<1000>, remarks);
    COLUMN(decimal,    discount);
    COLUMN(int32,      discountSign);  // 0 minus, 2 plus
    COLUMN(date,       dueDay);
    COLUMN(decimal,    advances);
    COLUMN(decimal,    payment);  // of a deferred advance: its amount
    COLUMN(decimal,    currencyPayment);
    COLUMN(decimal,    net);
    COLUMN(int32,      valueSign);
    COLUMN(decimal,    gross);
    COLUMN(bool,       inCurrency);
    COLUMN(Text<3>,    currency);
    COLUMN(decimal,    rate);
    COLUMN(date,       rateDay);
    COLUMN(decimal,    currencyNet);
    COLUMN(decimal,    currencyGross);
    COLUMN(Text<1>,    kind);
    COLUMN(Text<6>,    mode);
    COLUMN(Text<1>,    unusedText);
    COLUMN(int32,      prices);  // warehouse::PriceUpdate
    COLUMN(int32,      unused);
    COLUMN(int32,      unusedFlag);
    COLUMN(ref,        till);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(int32,      registration);
    COLUMN(ref,        account);
    COLUMN(bool,       confirmedInEu);
    COLUMN(bool,       triangular);
    COLUMN(ref,        firstAdvance, "optional");
    COLUMN(bool,       simplified, "optional");
    COLUMN(bool,       advanceDeferred, "optional");
    COLUMN(date,       receivedDay, "optional");  // of the invoice
    COLUMN(bool,       limitLifted, "optional");  // a person was asked: the credit limit does not hold
};

// Makes a numbered document over the warehouse document being entered, and answers it. That one's approval ends both.
struct QZ_DodajDokumentHandlowy : Group {
    static constexpr auto procedure = "QZ_DodajDokumentHandlowy";
    COLUMN(ref,        type);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   format);
    COLUMN(bool,       perWarehouse);
    COLUMN(int32,      numberingMode);
    COLUMN(int32,      restart);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(Text<50>,   paymentForm);
    COLUMN(Text<50>,   place);
    COLUMN(date,       receiptDay);  // of the goods
    COLUMN(date,       issueDay);
    COLUMN(date,       saleDay);
    COLUMN(ref,        contractor);
    COLUMN(ref,        payer);
    COLUMN(Text<50>,   receivedBy);
    COLUMN(Text<1000>, remarks);
    COLUMN(decimal,    discount);
    COLUMN(int32,      discountSign);  // 0 minus, 2 plus
    COLUMN(date,       dueDay);
    COLUMN(decimal,    advances);
    COLUMN(decimal,    payment);
    COLUMN(decimal,    net);
    COLUMN(decimal,    gross);
    COLUMN(Text<1>,    kind);
    COLUMN(Text<6>,    mode);
    COLUMN(ref,        document);
    COLUMN(ref,        employee);
    COLUMN(ref,        user);
    COLUMN(int32,      registration);
    COLUMN(date,       receivedDay);
    COLUMN(decimal,    threshold, "optional");  // that the positions of a document being entered get on top of the discount
};

// Makes a change final. What was paid stays paid.
struct QZ_ZatwierdzZmianyDokumentuHandlowego : Group {
    static constexpr auto procedure = "QZ_ZatwierdzZmianyDokumentuHandlowego";
    COLUMN(ref,        invoice);
    COLUMN(ref,        type);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   paymentForm);
    COLUMN(Text<50>,   place);
    COLUMN(date,       receiptDay);  // of the goods
    COLUMN(date,       issueDay);
    COLUMN(date,       saleDay);
    COLUMN(ref,        contractor);
    COLUMN(ref,        payer);
    COLUMN(Text<50>,   receivedBy);
    COLUMN(Text<1000>, remarks);
    COLUMN(decimal,    discount);
    COLUMN(int32,      discountSign);  // 0 minus, 2 plus
    COLUMN(date,       dueDay);
    COLUMN(decimal,    advances);
    COLUMN(decimal,    payment);
    COLUMN(decimal,    currencyPayment);
    COLUMN(decimal,    net);
    COLUMN(decimal,    gross);
    COLUMN(bool,       inCurrency);
    COLUMN(Text<3>,    currency);
    COLUMN(decimal,    rate);
    COLUMN(date,       rateDay);
    COLUMN(decimal,    currencyNet);
    COLUMN(decimal,    currencyGross);
    COLUMN(Text<1>,    kind);
    COLUMN(Text<6>,    mode);
    COLUMN(Text<6>,    withdrawal);
    COLUMN(int32,      prices);
    COLUMN(bool,       overDocument);  // only the header: the approval of the warehouse document follows
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(int32,      registration);
    COLUMN(ref,        account);
    COLUMN(bool,       confirmedInEu);
    COLUMN(bool,       triangular);
    COLUMN(bool,       simplified);
    COLUMN(bool,       advanceDeferred);
    COLUMN(date,       receivedDay);
    COLUMN(decimal,    threshold, "optional");  // that the positions of a document being entered get on top of the discount
};

// The flags that the approval has no arguments for.
struct WU_AktualizujDokumentHandlowy : Group {
    static constexpr auto procedure = "WU_AktualizujDokumentHandlowy";
    COLUMN(ref,      invoice);
    COLUMN(bool,     smallTaxpayer);
    COLUMN(bool,     groupPositions);
    COLUMN(bool,     costsInBaseCurrency);
    COLUMN(Text<30>, receiptNumber);
    COLUMN(date,     costRateDay);
    COLUMN(bool,     internal);
    COLUMN(bool,     simplified);
    COLUMN(bool,     cashMethod);
    COLUMN(bool,     reverseCharge);
    COLUMN(Text<50>, marginText);
};

// Deletes a document: "Upd" one that was never approved, "Del" an approved one, with its warehouse documents or without.
struct QZ_AnulujDokumentHandlowy : Group {
    static constexpr auto procedure = "QZ_AnulujDokumentHandlowy";
    COLUMN(ref,     invoice);
    COLUMN(Text<3>, action);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     type);
    COLUMN(date,    day);
    COLUMN(decimal, figure);
    COLUMN(bool,    keepDocuments);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   registration);
    COLUMN(ref,     user);
};

// Approves only the warehouse documents of a receipt, whose header goes. Answers id, number and date of each.
struct HX_ZatwierdzDetalTylkoWZ : Group {
    static constexpr auto procedure = "HX_ZatwierdzDetalTylkoWZ";
    COLUMN(ref,        invoice);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(date,       receiptDay);
    COLUMN(date,       issueDay);
    COLUMN(date,       saleDay);
    COLUMN(ref,        contractor);
    COLUMN(Text<1000>, remarks);
    COLUMN(decimal,    discount);
    COLUMN(int32,      discountSign);
    COLUMN(Text<1>,    kind);
    COLUMN(Text<6>,    mode);
    COLUMN(Text<1>,    unusedText);
    COLUMN(int32,      unused);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(int32,      registration);
};

// Pays an approved document, once: by its rows of ZAPLATA_WIELO_WAL, else by the amount and its payment form.
struct HX_GenerujRozliczenieDokumentuHandlowego : Group {
    static constexpr auto procedure = "HX_GenerujRozliczenieDokumentuHandlowego";
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     invoice);
    COLUMN(decimal, amount);  // in the document's currency
    COLUMN(Text<3>, currency);
    COLUMN(decimal, advances);
    COLUMN(ref,     till);
    COLUMN(ref,     account);
    COLUMN(ref,     user);
    COLUMN(ref,     employee);
    COLUMN(int32,   sign);               // the settlement knows its side
    COLUMN(bool,    atDesk, "optional");  // sold there: no right to cash documents is asked
};

// Cash taken from a customer ("w") or paid to a supplier ("y") for an order, in the order's currency.
struct HX_DodajZaliczke : Group {
    static constexpr auto procedure = "HX_DodajZaliczke";
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     till);
    COLUMN(ref,     contractor);
    COLUMN(Text<1>, side);
    COLUMN(decimal, amount);
    COLUMN(ref,     order);
    COLUMN(int32,   family);
    COLUMN(date,    day);
    COLUMN(ref,     user);
    COLUMN(int32,   unused);
    COLUMN(int32,   unusedKind);
};

// Stores the proposed tax points and answers the latest. Its two functions take the same arguments.
struct WU_UstalMomentyVAT : Group {
    static constexpr auto procedure = "WU_UstalMomentyVAT";
    COLUMN(ref,     company);
    COLUMN(ref,     invoice);
    COLUMN(date,    issueDay);
    COLUMN(date,    receiptDay);
    COLUMN(Text<5>, signature);
    COLUMN(Text<1>, kind);
    COLUMN(Text<3>, currency);
    COLUMN(Text<3>, baseCurrency);
    COLUMN(date,    saleDay);
    COLUMN(date,    receivedDay);
};

// Issues the goods and services of a chain that advances have paid in full.
struct WU_UtworzWZdoFzal : Group {
    static constexpr auto procedure = "WU_UtworzWZdoFzal";
    COLUMN(ref,     company);
    COLUMN(ref,     contractor);
    COLUMN(ref,     chain);
    COLUMN(date,    day);
    COLUMN(ref,     user);
    COLUMN(int32,   unused);
    COLUMN(Text<3>, currency);
    COLUMN(decimal, rate);
    COLUMN(date,    rateDay);
};

// Gives positions of an open document its discount: 24 all, 14 the marked ones.
struct HX_GrupowaZmianaCeny : Group {
    static constexpr auto procedure = "HX_GrupowaZmianaCeny";
    COLUMN(int32,    positions);
    COLUMN(ref,      invoice);
    COLUMN(Text<6>,  mode);
    COLUMN(Text<10>, operation);  // rabat
    COLUMN(ref,      user);
    COLUMN(decimal,  value);
    COLUMN(int32,    sign);
    COLUMN(Text<50>, priceName);
};

// Approves a new or a changed correction. The number counts only where its type is numbered by hand.
struct HX_ZatwierdzKorekteDokHandl : Group {
    static constexpr auto procedure = "HX_ZatwierdzKorekteDokHandl";
    COLUMN(ref,        correction);
    COLUMN(Text<30>,   number);
    COLUMN(date,       day);
    COLUMN(date,       received);  // of a purchase
    COLUMN(date,       due);
    COLUMN(Text<50>,   paymentForm);
    COLUMN(Text<1000>, remarks);
    COLUMN(ref,        till);
    COLUMN(ref,        user);
    COLUMN(bool,       cardRefused, "optional");  // what would go back to a card stays open
};

// Gives a further advance invoice, or the final one, the positions of the first of its chain.
struct WU_PowielDokHandlowy : Group {
    static constexpr auto procedure = "WU_PowielDokHandlowy";
    COLUMN(ref,     company);
    COLUMN(ref,     contractor);
    COLUMN(ref,     invoice);
    COLUMN(ref,     first);
    COLUMN(date,    day);
    COLUMN(ref,     user);
    COLUMN(int32,   registration);
    COLUMN(int32,   unused);
    COLUMN(Text<3>, unusedCurrency);
    COLUMN(decimal, unusedRate);
    COLUMN(date,    unusedDay);
    COLUMN(bool,    netPricesStay);
};

// Gives an invoice without turnover the positions of the marked receipts.
struct WU_FakturaNieobrotowaDoWieluParagonow : Group {
    static constexpr auto procedure = "WU_FakturaNieobrotowaDoWieluParagonow";
    COLUMN(ref,     invoice);
    COLUMN(Text<1>, kind);
    COLUMN(ref,     contractor);
    COLUMN(date,    day);
    COLUMN(Text<6>, mode);
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     user);
};

// Answers the discount of the threshold that `gross` reaches: percent, amount, and what is left to pay.
struct HX_SumujDokHandl_Progi : Group {
    static constexpr auto procedure = "HX_SumujDokHandl_Progi";
    COLUMN(ref,     company);
    COLUMN(ref,     invoice);
    COLUMN(Text<1>, kind);
    COLUMN(Text<6>, mode);
    COLUMN(decimal, net);
    COLUMN(decimal, gross);
    COLUMN(int32,   unused);
    COLUMN(int32,   unusedToo);
};

// Puts the marked positions of an order on an invoice; `info_msg` names what was left out.
struct QZ_RealizacjaZamowien : Group {
    static constexpr auto procedure = "QZ_RealizacjaZamowien";
    COLUMN(ref,       document);
    COLUMN(ref,       order);
    COLUMN(Text<1>,   side);
    COLUMN(date,      day);
    COLUMN(ref,       contractor);
    COLUMN(Text<6>,   basis);
    COLUMN(ref,       company);
    COLUMN(ref,       warehouse);
    COLUMN(ref,       user);
    COLUMN(Text<500>, info_msg, "out");
};
