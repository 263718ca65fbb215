// The VAT that the terms of a commercial document demand of its positions, and what becomes of it when the terms or the document change.
// Net prices stay. A code that neither the terms nor the article have given was typed by a person, and stands.
#pragma once
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vatcode.hpp"

namespace invoices {
struct Demands : Group {
    COLUMN(bool,    sale, "= h.TYP_DOKUMENTU <> 'z'");
    COLUMN(bool,    inCurrency, "= h.DOK_WAL = 1");
    COLUMN(bool,    domesticCurrency, "= h.DOK_WAL_KRAJOWY = 1");
    COLUMN(bool,    triangular, "= h.TROJSTRONNY_UE = 1");
    COLUMN(bool,    reverseCharge, "= h.ODWROTNY = 1");
    COLUMN(bool,    buyerPaysVat, "= k.VAT_CZYNNY = 1");
    COLUMN(Text<5>, signature, "= t.SYGNATURA");
    COLUMN(date,    issued, "= h.DATA_WYSTAWIENIA");

    bool bindAttached() const;  // goods that left before take them over too
};
Demands demandsOf(Server&, ref invoice);

// SQL over a position `p`: the code of its order in a currency, which belongs to what was agreed; null where there is none.
inline constexpr text agreedCode =
    "(select o.KOD_VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO f cross join POZYCJA_ZAMOWIENIA o on o.ID_POZYCJI_ZAMOWIENIA = f.ID_POZ_ZAM"
    " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA where f.ID_POZ_DOK_MAG = p.ID_POZ_ORYGINALNEJ and z.DOK_WAL = 1)";

void taxPosition(Server&, ref position, text code);
void takeDemandedVat(Server&, const Invoice&, const warehouse::Document&);      // of one that was attached
void giveDemandedVatBack(Server&, const Invoice&, const warehouse::Document&);  // of one that is let go
// After the terms of an open document have changed. A reverse charge that was only just marked waits for the person's consent.
void followDemands(Server&, ref invoice, const Demands& before);
}
