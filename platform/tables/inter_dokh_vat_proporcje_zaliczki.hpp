// Share of an advance in each VAT rate.
#pragma once
#include "platform/tables/record.hpp"

struct InterDokhVatProporcjeZaliczki : Group {
    static constexpr auto table = "INTER_DOKH_VAT_PROPORCJE_ZALICZKI";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<2>, PROCENT_PROPORCJI);
    COLUMN(Decimal<2>, KWOTA_BRUTTO_ZALICZKI);
    COLUMN(Decimal<2>, WARTOSC_NETTO);
    COLUMN(Decimal<2>, WARTOSC_VAT);
    COLUMN(Decimal<2>, WARTOSC_NETTO_WAL);
    COLUMN(Decimal<2>, WARTOSC_VAT_WAL);
    COLUMN(Text<3>,    WALUTA);  // the base currency by its name, never ''
    COLUMN(Decimal<2>, STAWKA);
    static constexpr TableKey keys[] = {
        {"PK_INTER_DOKH_VAT_PROPORCJE_ZALICZKI", "ID_DOKUMENTU_HANDLOWEGO, KOD_VAT", TableKey::Unique},
    };
};
extern thread_local Buffer<InterDokhVatProporcjeZaliczki> INTPZ;
