// A movement of an article, written at approval.
#pragma once
#include "platform/tables/record.hpp"

struct HistoriaMagazynu : Group {
    static constexpr auto table = "HISTORIA_MAGAZYNU";
    COLUMN(ref,        ID_HISTORII, "key");
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_POZYCJI);
    COLUMN(ref,        ID_DOKUMENTU);
    COLUMN(ref,        ID_DOK_HANDLOWEGO);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_MAGAZYNU_DOCELOWEGO);
    COLUMN(ref,        ID_TYPU);

    enum Correction : byte { movement = 0, ofQuantity = 1, ofIssuedPrice = 2, ofReceiptPrice = 3 };
    COLUMN(byte,       KOREKTA);    // the price of issued goods may also be corrected by a receipt's
    COLUMN(Text<1>,    RODZAJ);  // 'P' receipt, 'R' issue
    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(Text<50>,   KONTRAHENT);
    COLUMN(Text<1>,    WYCENA);

    COLUMN(Decimal<6>, ILOSC);      // as shown
    COLUMN(Decimal<6>, ILOSC2);     // as summed: 0 for a price correction and for a service
    COLUMN(Decimal<6>, POZOSTALO);  // receipt: not yet issued
    COLUMN(Decimal<2>, CENA);
    COLUMN(Decimal<2>, CENA_NETTO_WALUTA);
    COLUMN(Decimal<2>, WARTOSC);
    COLUMN(Decimal<2>, WARTOSC_NETTO_WALUTA);
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU);
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_WALUTA);
    COLUMN(Decimal<2>, ZYSK);

    // Lists show one article, so their other orders need no index. The first carries what is summed and sorted.
    static constexpr TableKey keys[] = {
        {"HIS_IDART_DATA",
         "ID_ARTYKULU, DATA, ID_HISTORII, RODZAJ, KOREKTA, ILOSC2, WARTOSC, WARTOSC_ZAKUPU, ZYSK, ILOSC, CENA, NUMER, KONTRAHENT,"
         " CENA_NETTO_WALUTA, WARTOSC_NETTO_WALUTA, WARTOSC_ZAKUPU_WALUTA"},
        {"HIS_IDKONTR_IDART_DATA", "ID_KONTRAHENTA, ID_ARTYKULU, DATA, ID_HISTORII, RODZAJ"},
        {"HIS_DOSTAWY", "ID_ARTYKULU, ID_KONTRAHENTA, DATA, ID_POZYCJI, ID_TYPU, RODZAJ, KOREKTA", TableKey::Index,
         "RODZAJ = 'P' and not KOREKTA"},
        {"HIS_DATA", "DATA"},
        {"HIS_DOKUMENT", "ID_DOKUMENTU, ID_POZYCJI"},
    };
};
extern thread_local Buffer<HistoriaMagazynu> HIS;
