// The procedures and functions through which windows compute, check and date the VAT of a commercial document.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/rows.hpp"

namespace invoices::vat {
namespace {
struct OfInvoice : Group {
    COLUMN(ref, invoice);
};

struct Computing : OfInvoice {
    COLUMN(ref,     document);  // being entered under it
    COLUMN(Text<6>, mode);
};
Rows compute(Server& db, const Computing& a)
{
    Invoice h = openInvoice(db, a.invoice);
    h.OBLICZANIE_WG_CEN = a.mode;
    recompute(db, h);
    return {};
}

struct Restoring : OfInvoice {
    COLUMN(int32, table);  // 1 domestic, 2 EU
};
Rows restore(Server& db, const Restoring& a)
{
    restoreTyped(db, openInvoice(db, a.invoice), a.table == 2);
    return {};
}

// The window is confirmed also when it only shows an approved document.
Rows confirm(Server& db, const OfInvoice& a)
{
    if (readInvoice(db, a.invoice).isOpen()) confirmRegister(db, openInvoice(db, a.invoice));
    return {};
}

Rows sumOfTable(Server& db, ref invoice)
{
    return db.query(
        "select round(total(NETTO), 2), round(total(NETTO + VAT), 2), round(total(NETTO_WAL), 2), round(total(NETTO_WAL + VAT_WAL), 2)"
        " from INTER_DOKH_VAT where ID_DOKUMENTU_HANDLOWEGO = {}",
        invoice);
}

// --- Tax points, by the dates that the form holds. A currency has the rate of the last working day before.
Invoice asInForm(Server& db, const WU_UstalMomentyVAT& a)
{
    Invoice h = readInvoice(db, a.invoice);
    h.DATA_WYSTAWIENIA = a.issueDay;
    h.DATA_WPLYWU = a.receiptDay;
    h.DATA_SPRZEDAZY = a.saleDay;
    h.DATA_OTRZYMANIA = a.receivedDay;
    h.DOK_WAL = !a.currency.blank() && a.currency != a.baseCurrency;
    h.SYM_WAL = a.currency;
    h.signature = a.signature;
    return h;
}

std::vector<TaxPoint> proposed(Server& db, const Invoice& h)
{
    std::vector<TaxPoint> points = taxPointsOf(db, h);
    for (TaxPoint& point : points)
        if (!point.stored && !h.DOK_KOREKTY) takeRateOfDay(db, h, point);
    return points;
}

Rows fix(Server& db, const WU_UstalMomentyVAT& a)
{
    openInvoice(db, a.invoice);
    const Invoice h = asInForm(db, a);
    const std::vector<TaxPoint> points = proposed(db, h);
    for (const TaxPoint& point : points) storeTaxPoint(db, h, point);
    return Rows::of(points.empty() ? a.saleDay : points.back().day);
}

Rows listPoints(Server& db, ref company, ref invoice, date issued, date receipt, Text<5> signature, Text<1> kind, Text<3> currency,
                Text<3> base, date sale, date received)
{
    const Invoice h = asInForm(db, {{}, company, invoice, issued, receipt, signature, kind, currency, base, sale, received});
    Rows rows;
    for (const TaxPoint& point : proposed(db, h)) {
        const warehouse::Document d = warehouse::readDocument(db, point.document);
        const date day = point.delivered ? point.delivered : h.sells() ? std::min(point.day, issued) : receipt;
        rows.add(d.NUMER, day, point.day, point.rateDay, point.rate, d.id(), !point.stored,
                 db.value<std::string>("select SYGNATURA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {}", d.ID_TYPU));
    }
    return rows;
}

bool severalPoints(Server& db, ref company, ref invoice, date issued, date receipt, Text<5> signature, Text<1> kind, Text<3> currency,
                   Text<3> base, date sale, date received)
{
    const auto points =
        taxPointsOf(db, asInForm(db, {{}, company, invoice, issued, receipt, signature, kind, currency, base, sale, received}));
    return !points.empty() && points.front().day != points.back().day;
}

struct OnePoint : OfInvoice {
    COLUMN(ref,     document);
    COLUMN(date,    day);
    COLUMN(date,    rateDay);
    COLUMN(decimal, rate);
    COLUMN(Text<3>, currency);
};
Rows storeOne(Server& db, const OnePoint& a)
{
    Invoice h = openWithDocuments(db, a.invoice);
    if (h.isCorrected()) throw Refusal(onlyDescription);
    h.DOK_WAL = !a.currency.blank() && a.currency != baseCurrency(db);
    h.SYM_WAL = a.currency;
    storeTaxPoint(db, h, {a.document, a.day, a.rateDay, h.DOK_WAL ? a.rate : 1});
    return {};
}

Rows latestPoint(Server& db, ref invoice, std::string)
{
    Rows latest;
    for (const TaxPoint& point : taxPointsOf(db, readInvoice(db, invoice)))
        if (point.stored) latest = Rows::of(point.rate, point.rateDay);
    return latest;
}

// --- Reverse charge
Rows wronglyTaxed(Server& db, ref document, bool ofWarehouse)
{
    if (!document) return {};
    return db.query(
        "select distinct p.ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
        " where a.ODWROTNY = 1 and p.KOD_VAT <> '--' and p.ILOSC > 0 and "
        + warehouse::positionsOf(ofWarehouse, document));
}

struct ReverseCharge : Group {
    COLUMN(ref,     document);
    COLUMN(bool,    inCurrency);
    COLUMN(Text<3>, currency);
    COLUMN(date,    day);
    COLUMN(ref,     contractor);
    COLUMN(bool,    ofWarehouse, "optional");
};
Rows checkReverseCharge(Server& db, const ReverseCharge& a)
{
    if (anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and VAT_CZYNNY = 1", a.contractor)
        && !wronglyTaxed(db, a.document, a.ofWarehouse).empty())
        throw Refusal("Kontrahent jest czynnym podatnikiem VAT, a na dokumencie są pozycje podlegające odwrotnemu obciążeniu.");
    return {};
}

const Procedure registered[] = {
    {"QZ_ObliczVATDokumentuHandlowego", compute}, {"WU_PrzywrocVATzkopii_Server", restore},
    {"WU_DoRejestru_ModyfikacjaVAT", confirm},    {fix},
    {"HX_KopiaDataVAT_DokMag", storeOne},         {"HX_WalidujOdwrotny", checkReverseCharge},
};

// Of goods under the invoice whose document gets another day.
date dayForGoods(Server& db, ref invoice, date delivered) { return dayOfTax(readInvoice(db, invoice), delivered); }
const ScalarFunction registeredDays[] = {{"WU_Func_CzyKontrolowacMomentyVAT", severalPoints}, {"HX_Func_DataVatDostawy", dayForGoods}};
const TableFunction functions[] = {
    {"HX_Func_PodajVatDokHandl", "netto, brutto, netto_wal, brutto_wal", sumOfTable},
    {"WU_Func_UstalMomentyVAT", "NUMER, DATA, DATA_VAT, DATA_KURS_WAL_VAT, PRZELICZNIK_WAL_VAT, ID_DOK_MAGAZYNOWEGO, BYL_UPD, SYGNATURA",
     listPoints},
    {"WU_Func_PodajMomentVAT", "przelicznik_wal_vat, DATA_KURS_WAL_VAT", latestPoint},
    {"HX_Func_WalidujOdwrotny", "id_artykulu", wronglyTaxed},
};
}
}
