// The buyer or payer of an invoice as he was when it was approved, kept once he has changed later on the same day. Whom it names on
// earlier days his dated history tells.
#pragma once
#include "platform/tables/dawna_firma.hpp"

struct BuyerOfInvoice : Group {
    COLUMN(ref, ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref, ID_KONTRAHENTA);
};
struct DawnyNabywca : FormerParty<BuyerOfInvoice> {
    static constexpr auto table = "DAWNY_NABYWCA";
    static constexpr TableKey keys[] = {{"PK_DAWNY_NABYWCA", "ID_DOKUMENTU_HANDLOWEGO, ID_KONTRAHENTA", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        "DAWNY_NABYWCA_DELETED after delete on DOKUMENT_HANDLOWY begin"
        " delete from DAWNY_NABYWCA where ID_DOKUMENTU_HANDLOWEGO = old.ID_DOKUMENTU_HANDLOWEGO; end",
    };
};
