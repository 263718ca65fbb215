// Positions are copied or cut to the clipboard, summed there and deleted.
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/warehouse/copies.hpp"

std::string clipboard::valuationOf(Server& db, DocumentKind kind, ref document)
{
    const auto purchase = [&](text from) { return anyRow(db, from, document); };
    const bool atPurchasePrices =
        kind == DocumentKind::order     ? purchase("from ZAMOWIENIE where ID_ZAMOWIENIA = {} and TYP = Zamowienie::toSupplier")
        : kind == DocumentKind::invoice ? purchase("from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {} and TYP_DOKUMENTU = 'z'")
                                        : purchase("from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and WYCENA = 'Z'");
    return atPurchasePrices ? "Z" : "S";
}

namespace {
using namespace clipboard;

struct Adding : Group {
    COLUMN(Text<3>, kind);
    COLUMN(ref,     document);  // -1: the marked ones
    COLUMN(ref,     user);
    COLUMN(bool,    cut);
    COLUMN(bool,    onlyMarked);
};

// Where the positions `p` of a kind's documents `d` lie.
struct Source {
    int documentMarks, positionMarks;
    text positions;
    std::string from, document, position;
    std::string figures;  // CENA_NETTO, CENA_BRUTTO, ILOSC, NIEZREALIZOWANO, RABAT, WARTOSC_NETTO, WARTOSC_BRUTTO, CZB_MARZA, WYCENA
};

// Of a position in a currency: exact enough to give the same price in it again.
std::string orderPrice(const std::string& side)
{
    return "case d.DOK_WAL when 1 then round(p." + side + "_WAL * d.PRZELICZNIK_WAL, 4) else p." + side + " end, ";
}

Source sourceOf(DocumentKind kind)
{
    if (kind == DocumentKind::order)
        return {MarkKind::orders,
                MarkKind::orderPositions,
                "POZYCJA_ZAMOWIENIA",
                " from ZAMOWIENIE d cross join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA = d.ID_ZAMOWIENIA"
                " cross join POZYCJA_ZAMOWIENIA_V v on v.ID_POZYCJI_ZAMOWIENIA = p.ID_POZYCJI_ZAMOWIENIA where p.ZAMOWIONO > 0",
                "d.ID_ZAMOWIENIA",
                "p.ID_POZYCJI_ZAMOWIENIA",
                orderPrice("CENA_NETTO") + orderPrice("CENA_BRUTTO")
                    + "p.ZAMOWIONO, max(p.ZAMOWIONO - p.ZREALIZOWANO, 0), p.NARZUT, v.WARTOSC_NETTO, v.WARTOSC_BRUTTO, 0,"
                      " case d.TYP when Zamowienie::toSupplier then 'Z' else 'S' end"};
    const std::string net = "coalesce(" AGREED_IN_CURRENCY("CENA_NETTO") ", p.CENA_NETTO), ",
                      gross = "coalesce(" AGREED_IN_CURRENCY("CENA_BRUTTO") ", p.CENA_BRUTTO), ";
    const std::string figures = net + gross
                                + "p.ILOSC, p.ILOSC, p.RABAT, position_value(p.CENA_NETTO, p.RABAT, 0, 2, p.ILOSC, p.PRZELICZNIK),"
                                  " position_value(p.CENA_BRUTTO, p.RABAT, 0, 2, p.ILOSC, p.PRZELICZNIK), p.CZB_MARZA, ";
    if (kind == DocumentKind::warehouseDocument)
        return {MarkKind::warehouseDocuments,
                MarkKind::warehousePositions,
                "POZYCJA_DOKUMENTU_MAGAZYNOWEGO",
                " from DOKUMENT_MAGAZYNOWY d cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
                " where p.ILOSC > 0",
                "d.ID_DOK_MAGAZYNOWEGO",
                "p.ID_POZ_DOK_MAG",
                figures + "d.WYCENA"};
    return {MarkKind::commercialDocuments,
            MarkKind::commercialPositions,
            "POZYCJA_DOKUMENTU_MAGAZYNOWEGO",
            " from DOKUMENT_HANDLOWY d cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_HANDLOWEGO = d.ID_DOKUMENTU_HANDLOWEGO"
            " where p.ILOSC > 0",
            "d.ID_DOKUMENTU_HANDLOWEGO",
            "p.ID_POZ_DOK_MAG",
            figures + "case d.TYP_DOKUMENTU when 'z' then 'Z' else 'S' end"};
}

// Only from a document that the user has open.
void cut(Server& db, const Adding& a, const std::vector<ref>& positions)
{
    const DocumentKind kind = kindOf(a.kind);
    if (kind == DocumentKind::order) {
        orders::openOrder(db, a.document, a.user);
        for (ref position : positions) orders::removePosition(db, position);
        return orders::storeTotals(db, a.document);
    }
    if (kind == DocumentKind::invoice ? invoices::openWithDocuments(db, a.document, a.user).inCorrectionChain()
                                      : warehouse::openDocument(db, a.document, a.user).inCorrectionChain())
        throw Refusal("Nie można wyciąć pozycji z korekty ani z dokumentu korygowanego!");
    std::string ids = "0";
    for (ref position : positions) ids += sqlText(", {}", position);
    warehouse::demandChange(db, "p.ID_POZ_DOK_MAG in (" + ids + ")");
    for (ref position : positions) warehouse::removePosition(db, position);
}

Rows add(Server& db, const Adding& a)
{
    const Source source = sourceOf(kindOf(a.kind));
    const std::string chosen = source.from + " and " + source.document
                               + (a.document < 0 ? " in " + marked(source.documentMarks, a.user) : sqlText(" = {}", a.document))
                               + (a.onlyMarked ? " and +" + source.position + " in " + marked(source.positionMarks, a.user) : "")
                               + " order by " + source.document + ", " + source.position;
    const std::string details = detailsOf(source.positions, "TORVAN_SCHOWEK_POZYCJI_DOKUMENTU");
    db.execute(
        "insert into TORVAN_SCHOWEK_POZYCJI_DOKUMENTU (PROGRAM, ID_UZYTKOWNIKA, RODZAJ_DOKUMENTU, ID_DOKUMENTU_ZRODLOWEGO, NUMER_DOKUMENTU,"
        " ID_UZYTKOWNIKA_DOKUMENTU, ID_FIRMY, ID_MAGAZYNU, ID_ARTYKULU, JEDNOSTKA, PRZELICZNIK, KOD_VAT, CENA_NETTO,"
        " CENA_BRUTTO, ILOSC, NIEZREALIZOWANO, RABAT, WARTOSC_NETTO, WARTOSC_BRUTTO, CZB_MARZA, WYCENA, "
        + details + ")" + sqlText(" select this_program(), {}, upper({}), ", a.user, CLIP(a.kind)) + source.document
        + ", d.NUMER, d.ID_UZYTKOWNIKA, d.ID_FIRMY, (select x.ID_MAGAZYNU from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU),"
          " p.ID_ARTYKULU, p.JEDNOSTKA, p.PRZELICZNIK, p.KOD_VAT, "
        + source.figures + ", p." + replaced(details, ", ", ", p.") + chosen);
    if (a.cut) cut(db, a, readIds(db, "select " + source.position + chosen));
    return {};
}

struct OfUser : Group {
    COLUMN(ref,   user);
    COLUMN(int32, marks, "optional default 270");
};

std::string markedRows(const OfUser& a)
{
    return sqlText(" from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_UZYTKOWNIKA = {} and ID_POZYCJI_SCHOWKA in ", a.user)
           + marked(a.marks, a.user);
}

Rows sum(Server& db, const OfUser& a)
{
    return db.query("select round(total(WARTOSC_NETTO), 2), round(total(WARTOSC_BRUTTO), 2)" + markedRows(a));
}

Rows erase(Server& db, const OfUser& a)
{
    db.execute("delete" + markedRows(a));
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", a.marks, a.user);
    return {};
}

int32 marksKind(Server&) { return MarkKind::clipboardRows; }
std::string valuation(Server& db, std::string kind, ref document) { return valuationOf(db, kindOf(kind), document); }

int32 valuesVisible(Server& db, ref user, std::string kind, ref document)
{
    return valuation(db, kind, document) == "S" || user == builtInAdministrator
           || anyRow(db,
                     "from UPRAWNIENIE where KOD = 'ArtykCenOZ' and (ID_UZYTKOWNIKA = {}"
                     " or ID_GRUPY in (select ID_GRUPY from UZYTKOWNIKGRUPY where ID_UZYTKOWNIKA = {}))",
                     user, user);
}

const Procedure registered[] = {
    {"WU_SCHOWEK_DodajZaznaczonePozycje", add}, {"WU_SCHOWEK_SumujPozycjeZaznaczone", sum}, {"WU_SCHOWEK_UsunZaznaczonePozycje", erase}};
const ScalarFunction functions[] = {{"WU_Func_SCHOWEK_PodajUzycie", marksKind},
                                    {"WU_Func_SCHOWEK_PodajWycene", valuation},
                                    {"WU_Func_SCHOWEK_PodgladWartOK", valuesVisible}};
}
