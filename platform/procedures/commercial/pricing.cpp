// The procedures and functions that add a commercial document up and change the prices of all its positions.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/rows.hpp"

namespace invoices {
decimal thresholdDiscount(Server& db, ref company, decimal gross)
{
    return db.value<decimal>("select top 1 RABAT from PROGI_RABATOWE where ID_FIRMY = {} and WARTOSC_OD <= {} order by WARTOSC_OD desc",
                             company, gross);
}

namespace {
struct Summing : Group {
    COLUMN(ref,     invoice);
    COLUMN(Text<1>, kind);
    COLUMN(Text<6>, mode);
    COLUMN(int32,   positions);
};
Rows sum(Server& db, const Summing& a)
{
    Invoice h = readInvoice(db, a.invoice);
    h.OBLICZANIE_WG_CEN = a.mode;
    const vat::ByCode value = vat::valueOfPositions(db, h, warehouse::narrowedTo(a.positions));
    return vat::rowOf(h.DOK_WAL ? vat::sumOf(vat::spread(db, h, value)) : warehouse::Totals{vat::sumOf(value)});
}

Rows threshold(Server& db, const HX_SumujDokHandl_Progi& a)
{
    const decimal percent = thresholdDiscount(db, a.company, a.gross), after = money(a.gross * (1 + percent / 100));
    return Rows::of(percent, money(a.gross - after), after);
}

Rows discount(Server& db, const HX_GrupowaZmianaCeny& a)
{
    constexpr int markedPositions = 14;
    if (a.operation != "rabat") throw Refusal("Nieznany sposób zmiany ceny: " + a.operation);
    const Invoice h = openForPricing(db, a.invoice, a.user);
    std::string positions = sqlText("p.ID_DOK_HANDLOWEGO = {}", h.id());
    if (a.positions == markedPositions) positions += " and p.ID_POZ_DOK_MAG in " + marked(markedPositions, a.user);
    giveDiscount(db, h.ID_FIRMY, positions, signedDiscount(a.value, a.sign));
    return {};
}

// An open invoice, or the warehouse document over which one is being entered.
struct Positions : Group {
    COLUMN(ref, invoice);
    COLUMN(ref, document);
};
std::string openPositions(Server& db, const Positions& a, const std::string& only)
{
    if (!a.invoice) return warehouse::positionsOf(warehouse::ofWarehouse, warehouse::openDocument(db, a.document).id()) + only;
    return sqlText("p.ID_DOK_HANDLOWEGO = {}", openForPricing(db, a.invoice, 0, Corrections::refused, only).id()) + only;
}

struct DocumentDiscount : Positions {
    COLUMN(decimal, percent);
    COLUMN(ref,     firstNew, "optional");       // only from this one on, and what was attached: the others may have theirs for a reason
    COLUMN(decimal, threshold, "optional");  // on top of it
};
// Answers how many positions had another.
Rows documentDiscount(Server& db, const DocumentDiscount& a)
{
    std::string others = " and p.RABAT2 <> " + shareOfDiscount(sqlText("{}", a.percent), a.threshold);
    if (a.firstNew) others += sqlText(" and (p.RABAT2 = 0 and p.ID_POZ_DOK_MAG >= {} or p.FLAGA_STANU = {})", a.firstNew, attached);
    const std::string positions = openPositions(db, a, others);
    const ref company = a.invoice ? readInvoice(db, a.invoice).ID_FIRMY : warehouse::readDocument(db, a.document).ID_FIRMY;
    return Rows::of(giveDiscount(db, company, positions, a.percent, a.threshold));
}

Rows chargeInReverse(Server& db, const Positions& a)
{
    const std::string wronglyTaxed =
        openPositions(db, a, " and p.KOD_VAT <> '--' and (select a.ODWROTNY from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU) = 1");
    for (ref position : readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where " + wronglyTaxed))
        taxPosition(db, position, "--");
    return {};
}

struct NewRate : Group {
    COLUMN(ref,     invoice);
    COLUMN(Text<6>, mode);
    COLUMN(decimal, formerRate);
    COLUMN(decimal, rate);
    COLUMN(int32,   places);
};
// Positions that had no price in a currency get it from their base price.
Rows convertPrices(Server& db, const NewRate& a)
{
    openForPricing(db, a.invoice);
    if (a.rate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    const std::string side = isGross(a.mode) ? "CENA_BRUTTO" : "CENA_NETTO", positions = sqlText("p.ID_DOK_HANDLOWEGO = {}", a.invoice);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set " + side + "_WAL = round(case when " + side + "_WAL = 0 or {} <= 0 then "
                   + side + " else " + side + "_WAL * {} end / {}, {}) where " + positions,
               a.formerRate, a.formerRate, a.rate, a.places == 4 ? 4 : 2);
    warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", positions, a.mode);
    return {};
}

const Procedure registered[] = {
    {"QZ_SumujDokumentHandlowy", sum},
    {threshold},
    {discount},
    {"HX_RabatDokumentuNaPozycje", documentDiscount},
    {"HX_UstawOdwrotneObciazenie", chargeInReverse},
    {"HX_PrzeliczCenyWalutoweDokHan", convertPrices},
};

// For the one list that rounds after each discount; what documents hold is PositionValue.
decimal priceStepByStep(Server&, decimal price, int32, decimal first, decimal second)
{
    return money(money(price * (1 + first / 100)) * (1 + second / 100));
}

// What the document's discount is reckoned from when it is typed as an amount, on the side that the mode enters and in its currency.
decimal valueTakingDiscount(Server& db, ref invoice, ref document, std::string mode)
{
    const Invoice h = invoice ? readInvoice(db, invoice) : Invoice();
    const ref company = invoice ? h.ID_FIRMY : warehouse::readDocument(db, document).ID_FIRMY;
    const std::string positions =
        invoice ? sqlText("p.ID_DOK_HANDLOWEGO = {}", invoice) : warehouse::positionsOf(warehouse::ofWarehouse, document);
    Amount sum;
    for (const warehouse::VatLine& line : warehouse::vatLines(db, positions + takingDiscount(db, company), mode)) sum += vat::own(h, line);
    return isGross(mode) ? sum.gross : sum.net;
}
const ScalarFunction functions[] = {{"HX_Func_PodajRabatProgu", thresholdDiscount},
                                    {"HX_Func_PodajCenePoRabacie", priceStepByStep},
                                    {"HX_Func_WartoscDoRabatu", valueTakingDiscount}};

Rows termsOf(Server& db, ref contractor)
{
    return db.query(
        "select DOMYSLNY_RABAT, FORMA_PLATNOSCI, TERMIN_NALEZNOSCI, TERMIN_ZOBOWIAZAN from KONTRAHENT where ID_KONTRAHENTA = {}",
        contractor);
}
const TableFunction registeredTerms{"HX_Func_PobierzRabatKontrahenta",
                                    "DOMYSLNY_RABAT, FORMA_PLATNOSCI, TERMIN_NALEZNOSCI, TERMIN_ZOBOWIAZAN", termsOf};
}
}
