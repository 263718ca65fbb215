// The small windows of the list of orders.
#pragma once
#include "platform/values/fields.hpp"

// Of the rows of ZAMOWIENIE_V that meet the condition, or of the marked orders.
void SumaZamowien(text condition, bool marked);
// Asks for a status and gives it to the marked orders; 1 = confirmed.
byte GrupowaZmianaStatusuZamowien();

struct OrderCopying : Group {
    static constexpr byte sameNumber = 1, targetsNumber = 2;
    COLUMN(ref,  ID_MAGAZYNU_DOCELOWEGO);
    COLUMN(byte, NUMERACJA_ZRODL_DOCELOWY);
    COLUMN(byte, DODAJ_DO_OPISU);  // the source's number goes into the remarks
    COLUMN(byte, KOPIUJ_KOD_KRESKOWY);
};
OrderCopying keptOrderCopying();  // as the user last confirmed it
byte KOPIOWANIEZAMOWIEN();        // asks for it; 1 = confirmed and kept
