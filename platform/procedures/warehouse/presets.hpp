// What a new position starts with besides its terms: the data of a declaration, of excise goods, of its delivery. The form shows the
// same before the position is stored.
#pragma once
#include "platform/procedures/warehouse/admission.hpp"

namespace warehouse::presets {
struct Declaration : Group {
    COLUMN(Text<10>, I_KOD_CN, "= coalesce(nullif(a.KOD_CN, ''), (select KOD_CN from INTRA_K_CN where DOMYSLNY = 1 limit 1))");
    COLUMN(Text<3>,  I_KOD_KRAJU_POCH, "= a.KRAJ_POCHODZENIA");
    COLUMN(Text<3>,  I_KOD_KRAJU_PRZEZ_WYS, "= k.SYM_KRAJU");
    COLUMN(Text<10>, I_KOD_DOSTAWY, "= (select KOD_DOSTAWY from INTRA_K_DOSTAWY where DOMYSLNY = 1 limit 1)");
    COLUMN(Text<10>, I_KOD_TRANSPORTU, "= (select KOD_TRANSPORTU from INTRA_K_TRANSPORTU where DOMYSLNY = 1 limit 1)");
    COLUMN(Text<10>, I_KOD_TRANSAKCJI, "= (select KOD_TRANSAKCJI from INTRA_K_TRANSAKCJI where DOMYSLNY = 1 limit 1)");
    COLUMN(decimal,  weight, "= a.WAGA");
    COLUMN(Text<10>, weightUnit, "= a.JED_WAGI");
};
Declaration declarationOf(Server&, ref article, ref contractor);
// `weight` of a storage unit, in "g", "dkg", "t" or else kilograms.
decimal netMassInKilograms(decimal weight, text weightUnit, decimal storageQuantity);

// The columns of a delivery that its issues repeat, as the company wishes: "OPIS, NR_SERII, …". Empty = none.
std::string columnsOfDelivery(Server&, ref company);

// Goods that come under an intra-Union invoice with their document are declared from then on, and no longer once it leaves. Codes that they
// have stand.
void declareUnderInvoice(Server&, ref document);
void declareNoLonger(Server&, ref document);  // while it is still under the invoice

// All of it for a position that nobody has seen in the form. What it brought itself stands.
void describe(Server&, ref position, const Entry&, const Document&, const NewPosition&);
}
