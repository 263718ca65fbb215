// Many prices at once. The side that the mode names is changed, the other follows by the VAT rate. Each procedure
// answers how many prices it changed, and which articles were left out and why.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include "platform/values/positionvalue.hpp"

namespace {

struct Change : Group {
    COLUMN(Text<10>, operation);  // procent, kwota, cena; narzut for articles; rabat and vat for positions
    COLUMN(decimal,  value);
    COLUMN(ref,      user);
};

std::string enteredSide(text mode) { return isGross(mode) ? "CENA_BRUTTO" : "CENA_NETTO"; }

// SQL for the new price.
std::string changed(const std::string& price, const Change& a, int places = 2)
{
    if (a.operation == "procent") return "round(" + price + sqlText(" * {}, {})", 1 + a.value / 100, places);
    if (a.operation == "kwota") return "round(" + price + sqlText(" + {}, {})", a.value, places);
    if (a.operation == "cena") return sqlText("{}", toPlaces(a.value, places));
    throw Refusal("Nieznany sposób zmiany ceny: " + a.operation);
}

void refuseNegative(Server& db, const std::string& table, const std::string& rows)
{
    if (anyRow(db, "from " + table + " where (CENA_NETTO < 0 or CENA_BRUTTO < 0) and " + rows))
        throw Refusal("Zmiana dałaby cenę ujemną. Żadnej ceny nie zmieniono!");
}

// --- Positions of an open warehouse document, commercial document or order
struct OfPositions : Change {
    COLUMN(ref,   document);
    COLUMN(int32, marks);  // 11, 14 and 212 the marked ones, 21 and 24 all
    COLUMN(Text<10>, mode);
    COLUMN(Text<3>, vatCode, "optional");
};

// The entered side of each price stays.
std::int64_t setVatCode(Server& db, const std::string& table, const std::string& rows, text code)
{
    if (!anyRow(db, "from STAWKA_VAT where KOD_VAT = {} and AKTYWNY = 1", code)) throw Refusal("Proszę wybrać stawkę VAT!");
    return db.execute("update " + table + " set KOD_VAT = {} where " + rows, CLIP(code));
}

Rows setDiscount(Server& db, const std::string& table, text column, const std::string& rows, decimal percent)
{
    if (percent < -100) throw Refusal("Rabat nie może przekraczać 100%!");
    const auto count = db.execute(
        "update " + table + " as p set " + std::string(column) + " = {} where " + rows + " and " + prices::takesDiscounts, percent);
    return Rows::of(count, leftOut(db, "Pominięto artykuły, które nie podlegają rabatowaniu:",
                                   "ID_ARTYKULU in (select ID_ARTYKULU from " + table + " p where " + rows + " and not "
                                       + std::string(prices::takesDiscounts) + ")"));
}

// In a currency it is the price in that currency which changes.
Rows changeOrderPositions(Server& db, const OfPositions& a)
{
    const Zamowienie z = orders::openOrder(db, a.document, a.user);
    const std::string table = "POZYCJA_ZAMOWIENIA", base = enteredSide(z.OBLICZANIE_WG_CEN);
    const std::string rows = sqlText("ID_ZAMOWIENIA = {} and ID_POZYCJI_ZAMOWIENIA in ", a.document) + marked(a.marks, a.user)
                             + orders::changeablePositions(db, z);
    if (a.operation == "rabat") return setDiscount(db, table, "NARZUT", rows, a.value);
    const std::string side = base + (orders::isInCurrency(z) ? "_WAL" : "");
    const auto count =
        a.operation == "vat"
            ? setVatCode(db, table, rows, a.vatCode)
            : db.execute("update " + table + " set " + side + " = " + changed(side, a) + ", ZNACZNIK_CENY = 'm' where " + rows);
    if (side != base) db.execute("update " + table + " set " + base + " = round(" + side + " * {}, 2) where " + rows, z.PRZELICZNIK_WAL);
    orders::recompute(db, a.document);
    refuseNegative(db, table, rows);
    return Rows::of(count);
}

Rows changePositions(Server& db, const OfPositions& a)
{
    if (a.marks == MarkKind::orderPositions) return changeOrderPositions(db, a);
    const bool ofInvoice = a.marks == MarkKind::commercialPositions || a.marks == MarkKind::allCommercialPositions;
    const invoices::Invoice invoice =
        ofInvoice ? invoices::openForPricing(db, a.document, a.user, invoices::Corrections::included) : invoices::Invoice();
    const ref company = ofInvoice ? invoice.ID_FIRMY : warehouse::openDocument(db, a.document, a.user).ID_FIRMY;
    const std::string table = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";
    std::string rows = sqlText(ofInvoice ? "ID_DOK_HANDLOWEGO = {} and ILOSC > 0" : "ID_DOK_MAGAZYNOWEGO = {} and ILOSC > 0", a.document);
    if (a.marks == MarkKind::warehousePositions || a.marks == MarkKind::commercialPositions)
        rows += " and ID_POZ_DOK_MAG in " + marked(a.marks, a.user);
    if (ofInvoice && !invoice.DOK_KOREKTY) rows += " and POZ_KOREKTY is null";  // an attached correction is not the invoice's to change
    const auto refuseUntyped = [&](std::string (*objection)(Server&, const std::string&)) {
        if (const std::string why = objection(db, "p.ID_POZ_DOK_MAG in (select ID_POZ_DOK_MAG from " + table + " where " + rows + ")");
            !why.empty())
            throw Refusal(why);
    };
    if (a.operation == "rabat") {
        refuseUntyped(warehouse::objectionToDiscounts);
        return setDiscount(db, table, "RABAT", rows, a.value);
    }
    if (a.operation != "vat") refuseUntyped(warehouse::objectionToPrices);
    std::string side = enteredSide(a.mode) + (invoice.DOK_WAL ? "_WAL" : "");
    const int places = PositionValue::placesFor(invoice.DOK_WAL && !invoice.sells());
    std::int64_t count = 0;
    if (a.operation == "vat") count = setVatCode(db, table, rows + " and RODZAJ_ARTYKULU <> 'O'", a.vatCode);
    else
        prices::changeSources(db, company, rows, [&] {
            count =
                db.execute("update " + table + " set " + side + " = " + changed(side, a, places) + ", ZNACZNIK_CENY = 'm' where " + rows);
        });
    warehouse::completePrices(db, table, rows, a.mode);
    if (invoice.DOK_WAL) db.call("HX_WyliczCenyBazowe", a.document, 0, a.mode, invoice.costRate, invoice.POZ_KOSZTOWE_BAZOWE);
    refuseNegative(db, table, rows);
    return Rows::of(count);
}
const Procedure registeredForPositions{"HX_GrupowaZmianaCenyPozycji", changePositions};

// --- One price column of the marked articles, or of one article while none is marked
std::string ofArticle(text column)
{
    return "(select " + std::string(column) + " from ARTYKUL a where a.ID_ARTYKULU = CENA_ARTYKULU.ID_ARTYKULU)";
}

struct OfArticles : Change {
    COLUMN(ref,      column);
    COLUMN(ref,      article);
    COLUMN(Text<10>, mode);
};

// If any were left out, only they stay marked: the change can be made again for them, and not twice for the others.
Rows answer(Server& db, ref user, std::int64_t count, const std::vector<std::string>& reasons, const std::string& changedArticles)
{
    std::string all;
    for (const std::string& reason : reasons) all += (all.empty() || reason.empty() ? "" : "||") + reason;
    if (!all.empty())
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID in (" + changedArticles + ")", MarkKind::articles,
                   user);
    return Rows::of(count, all);
}

Rows changeArticles(Server& db, const OfArticles& a)
{
    bool any = anyRow(db, "from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", MarkKind::articles, a.user);
    const std::string articles = any ? marked(MarkKind::articles, a.user) : sqlText("({})", a.article);
    std::string rows =
        sqlText("ID_CENY = {} and ID_ARTYKULU in ", a.column) + articles + " and not " + isInForm("CENA_ARTYKULU.ID_ARTYKULU");
    if (a.operation != "procent") rows += " and SYM_WAL = ''";  // an amount is one of the base currency
    bool byMarkup = a.operation == "narzut";
    if (byMarkup) rows += " and " + ofArticle("CENA_ZAKUPU_NETTO") + " > 0";
    const std::string side = enteredSide(a.mode);
    const std::string price = byMarkup ? sqlText("KROTNOSC_ZAKUPU = {}, (CENA_NETTO, CENA_BRUTTO) = ", 1 + a.value / 100)
                                             + ofArticle(prices::sidesByMarkup(sqlText("{}", a.value), isGross(a.mode)))
                                       : side + " = " + changed(side, a);
    const auto count = db.execute("update CENA_ARTYKULU set " + price + " where " + rows);
    if (byMarkup) prices::completeSides(db, rows);
    else db.run("update CENA_ARTYKULU set " + prices::otherSideOfPrice(a.mode) + " where " + rows);
    refuseNegative(db, "CENA_ARTYKULU", rows);
    const std::string done = "select ID_ARTYKULU from CENA_ARTYKULU where " + rows;
    const std::string others =
        leftOut(db,
                byMarkup ? "Pominięto artykuły, które mają tę cenę w walucie albo nie mają ceny zakupu:"
                         : "Pominięto artykuły, które mają tę cenę w walucie:",
                "ID_ARTYKULU in " + articles + " and not " + isInForm("ARTYKUL.ID_ARTYKULU") + " and ID_ARTYKULU not in (" + done + ")");
    return answer(db, a.user, count, {leftOutInForms(db, articles), others}, done);
}
const Procedure registeredForArticles{"HX_GrupowaZmianaCenyArtykulow", changeArticles};

// --- The marked articles' price of one column, or (0) their promotion price, goes into another column
struct Copying : Group {
    COLUMN(ref, warehouse);
    COLUMN(ref, source);
    COLUMN(ref, target);
    COLUMN(ref, user);
};

Rows copyPrices(Server& db, const Copying& a)
{
    std::string source = "select ID_ARTYKULU, CENA_PROMOCJI_N, CENA_PROMOCJI_B, '', 1 from ARTYKUL where CENA_PROMOCJI_N > 0";
    if (a.source != 0)
        source = sqlText("select ID_ARTYKULU, CENA_NETTO, CENA_BRUTTO, SYM_WAL, PRZELICZNIK_WAL from CENA_ARTYKULU where ID_CENY = {}",
                         a.source);
    const std::string chosen = marked(MarkKind::articles, a.user), ofWarehouse = sqlText("ID_MAGAZYNU = {}", a.warehouse);
    const std::string articles = "(select ID_ARTYKULU from ARTYKUL where " + ofWarehouse + " and ID_ARTYKULU in " + chosen + ")";
    source += " and ID_ARTYKULU in " + articles;
    std::int64_t count = 0;
    std::string done = "0";
    const bool computed = anyRow(db, "from CENA where ID_CENY = {} and ID_CENY_ZAL > 0", a.source);
    for (auto [article, net, gross, currency, rate] : db.select<ref, decimal, decimal, std::string, decimal>(source)) {
        const Amount price = computed ? prices::priceInColumn(db, article, a.source) : Amount{net, gross};
        if (price.net == 0 && price.gross == 0) continue;  // no price: the other stays
        const auto copied = db.execute("update CENA_ARTYKULU set CENA_NETTO = {}, CENA_BRUTTO = {}, SYM_WAL = {}, PRZELICZNIK_WAL = {} "
                                       "where ID_CENY = {} and ID_ARTYKULU = {} and not "
                                           + isInForm("CENA_ARTYKULU.ID_ARTYKULU"),
                                       price.net, price.gross, currency, rate, a.target, article);
        if (copied > 0) done += sqlText(",{}", article);
        count += copied;
    }
    const std::string free = "ID_ARTYKULU in " + chosen + " and not " + isInForm("ARTYKUL.ID_ARTYKULU") + " and ";
    return answer(
        db, a.user, count,
        {leftOutInForms(db, articles), leftOut(db, "Pominięto artykuły z innych magazynów:", free + "not " + ofWarehouse),
         leftOut(db, "Pominięto artykuły, które nie mają obu cen:", free + ofWarehouse + " and ID_ARTYKULU not in (" + done + ")")},
        "select ID_ARTYKULU from ARTYKUL where ID_ARTYKULU in (" + done + ")");
}
const Procedure registeredCopying{"HX_KopiujCenyArtykulow", copyPrices};

}
