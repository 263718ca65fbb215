// An article's individual price for a contractor.
#pragma once
#include "platform/tables/record.hpp"

// clang-format off
// A fixed price keeps its net side when the article's VAT changes, as the article's own prices do. A pair that agrees from either side stays.
#define CENNIK_RATE "coalesce((select STAWKA from STAWKA_VAT where KOD_VAT = iif(SPRZEDAZ_ZAKUP, new.VAT_ZAKUPU, new.VAT_SPRZEDAZY)), 0)"
#define CENNIK_TAXED(PRICE) "max(" PRICE " - iif(SPRZEDAZ_ZAKUP, 0, new.MARZOWY * new.CENA_ZAKUPU_BRUTTO), 0)"
#define CENNIK_GROSS "round(CENA_NETTO + " CENNIK_TAXED("CENA_NETTO") " * " CENNIK_RATE " / 100.0, 2)"
#define CENNIK_NET "round(CENA_BRUTTO - " CENNIK_TAXED("CENA_BRUTTO") " * " CENNIK_RATE " / (100.0 + " CENNIK_RATE "), 2)"
#define CENNIK_SALE_TAXED_OTHERWISE \
    "(old.VAT_SPRZEDAZY <> new.VAT_SPRZEDAZY or old.MARZOWY * old.CENA_ZAKUPU_BRUTTO <> new.MARZOWY * new.CENA_ZAKUPU_BRUTTO)"
#define CENNIK_FOLLOWS_VAT(LIST) \
    LIST "_VAT after update of VAT_SPRZEDAZY, VAT_ZAKUPU, MARZOWY, CENA_ZAKUPU_BRUTTO on ARTYKUL" \
        " when " CENNIK_SALE_TAXED_OTHERWISE " or old.VAT_ZAKUPU <> new.VAT_ZAKUPU begin" \
        " update " LIST " set CENA_BRUTTO = " CENNIK_GROSS " where ID_ARTYKULU = new.ID_ARTYKULU" \
        " and iif(SPRZEDAZ_ZAKUP, old.VAT_ZAKUPU <> new.VAT_ZAKUPU, " CENNIK_SALE_TAXED_OTHERWISE ")" \
        " and " CENNIK_GROSS " <> round(CENA_BRUTTO, 2) and " CENNIK_NET " <> round(CENA_NETTO, 2); end"
// clang-format on

struct CennikKontrahenta : Group {
    static constexpr auto table = "CENNIK_KONTRAHENTA";
    COLUMN(ref,        ID_CENNIKA, "key");
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(byte,       SPRZEDAZ_ZAKUP);      // 0 sale, 1 purchase
    COLUMN(Text<40>,   NAZWA_ARTYKULU);  // individual name
    COLUMN(Text<20>,   INDEKS);          // individual index
    COLUMN(byte,       TRYB);                // 0 none, 1 price column with discount, 2 fixed
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<2>, UPUST);
    COLUMN(Text<50>,   UWAGI);
    static constexpr TableKey keys[] = {
        {"CENNIK_KONTRAHENTA_ART", "ID_ARTYKULU, ID_KONTRAHENTA, SPRZEDAZ_ZAKUP", TableKey::Unique},
    };
    static constexpr const char* triggers[] = {CENNIK_FOLLOWS_VAT("CENNIK_KONTRAHENTA")};
};
extern thread_local Buffer<CennikKontrahenta> CENKON;
