// The marked rows of the clipboard become positions of an open document.
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include <map>

namespace {
using namespace clipboard;
using warehouse::Document, warehouse::NewPosition;

struct Pasting : Group {
    COLUMN(Text<3>, kind);
    COLUMN(ref,     document);
    COLUMN(ref,     user);
    COLUMN(int32,   unused);
    COLUMN(bool,    keep);
    COLUMN(bool,    onlyUnrealized);
    COLUMN(bool,    merge);
};

struct Kept : Group {
    COLUMN(ref,         id, "= ID_POZYCJI_SCHOWKA");
    COLUMN(ref,         article, "= ID_ARTYKULU");
    COLUMN(std::string, name, "= NAZWA");
    COLUMN(decimal,     quantity, "= ILOSC");  // storage units
    COLUMN(decimal,     unrealized, "= NIEZREALIZOWANO");
    COLUMN(std::string, unit, "= JEDNOSTKA");
    COLUMN(decimal,     factor, "= PRZELICZNIK");
    COLUMN(std::string, vatCode, "= KOD_VAT");
    COLUMN(decimal,     net, "= CENA_NETTO");  // of one `unit`
    COLUMN(decimal,     gross, "= CENA_BRUTTO");
    COLUMN(decimal,     marginPrice, "= CZB_MARZA");
    COLUMN(decimal,     discount, "= RABAT");
    COLUMN(std::string, valuation, "= WYCENA");
    COLUMN(std::string, description, "= OPIS");
    COLUMN(std::string, series, "= NR_SERII");
    COLUMN(date,        expiry, "= DATA_WAZNOSCI");
    COLUMN(std::string, source, "= RODZAJ_DOKUMENTU");
};

// One position to be, and the rows that it is made of.
struct Line {
    Kept terms;
    std::string rows;  // "1, 2"
};

std::vector<Line> markedLines(Server& db, const Pasting& a)
{
    std::vector<Line> lines;
    std::map<std::string, std::size_t> placeOf;
    for (Kept row : readAll<Kept>(db,
                                  "from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU_V where ID_UZYTKOWNIKA = {} and ID_POZYCJI_SCHOWKA in "
                                      + marked(MarkKind::clipboardRows, a.user) + " order by ID_POZYCJI_SCHOWKA",
                                  a.user)) {
        if (a.onlyUnrealized) row.quantity = row.unrealized;
        if (row.quantity <= 0) continue;
        const std::string id = std::to_string(std::int64_t(row.id));
        const std::string terms = sqlText("{} {} {} {} {} {} {} {} {} {}", row.article, row.unit, row.factor, row.net, row.gross,
                                          row.marginPrice, row.discount, row.valuation, row.series, row.expiry);
        const auto [place, isNew] = placeOf.emplace(a.merge ? terms : id, lines.size());
        if (isNew) {
            lines.push_back({row, id});
            continue;
        }
        Line& line = lines[place->second];
        line.terms.quantity = quantityOf(line.terms.quantity + row.quantity);
        if (CLIP(line.terms.description).empty()) line.terms.description = row.description;
        line.rows += ", " + id;
    }
    return lines;
}

ref admitted(Server& db, ref article, ref into = 0)  // no warehouse: its own
{
    if (!anyRow(db, "from ARTYKUL where ID_ARTYKULU = {}", article)) throw Refusal("Nie znaleziono artykułu!");
    return into ? warehouse::articleIn(db, into, article) : article;
}

// Under another rate of VAT the net price stands.
Amount priceOf(Server& db, const Kept& row, text vatCode)
{
    return same(vatCode, row.vatCode) ? Amount{row.net, row.gross} : fromNet(row.net, vatRate(db, vatCode));
}

// A row keeps its price on a document of its own valuation; elsewhere it gets the proposed one. Goods issued at cost have none to keep.
NewPosition positionFor(Server& db, const Document& document, ref article, const Kept& row)
{
    const auto vatCode = db.value<std::string>(
        "select case when {} then VAT_SPRZEDAZY else VAT_ZAKUPU end from ARTYKUL where ID_ARTYKULU = {}", document.sells(), article);
    if (!same(row.valuation, document.WYCENA) || (document.ROZCHOD && !document.sells())) {
        auto proposed = prices::atListPrice(db, document, article, Quantity::kept(row.quantity, row.unit));
        if (!proposed) throw Refusal("Artykuł nie ma ceny!");
        proposed->description = row.description;
        return *proposed;
    }
    Amount price = priceOf(db, row, vatCode);
    if (document.sells()) price = {money(price.net), money(price.gross)};
    const bool givenAnyway = row.discount != 0 && document.sells() && row.discount == prices::dealOf(db, document).besides();
    return {.article = article,
            .quantity = row.quantity,
            .unit = row.unit,
            .factor = row.factor,
            .vatCode = vatCode,
            .price = bothSides(price, document.BRUTTO_NETTO, vatRate(db, vatCode)),
            .discount = givenAnyway ? 0 : row.discount,
            .priceSource = row.net != 0 ? "m" : "",
            .marginPrice = row.marginPrice,
            .description = row.description};
}

// What the row has besides its terms; one that comes from an order knows nothing of what only documents have.
void describe(Server& db, const Kept& row, text into, ref position)
{
    constexpr text here = "TORVAN_SCHOWEK_POZYCJI_DOKUMENTU";
    const text source = kindOf(row.source) == DocumentKind::order ? "POZYCJA_ZAMOWIENIA" : here;
    copyThese(db, here, row.id, into, position, detailsOf(source, into, "OPIS"));
}

using Target = std::function<void(const Kept&)>;

Target ontoOrder(Server& db, const Pasting& a)
{
    return [&db, order = orders::openOrder(db, a.document, a.user),
            valuation = valuationOf(db, DocumentKind::order, a.document)](const Kept& row) {
        orders::Position p =
            orders::proposed(db, order, admitted(db, row.article, order.ID_MAGAZYNU), Quantity::kept(row.quantity, row.unit));
        if (!CLIP(row.description).empty()) p.description = row.description;
        if (same(row.valuation, valuation)) {
            p.unit = row.unit;
            p.factor = row.factor;
            orders::setPrice(db, order, p, priceOf(db, row, p.vatCode));
            p.discount = row.discount;
            p.priceSource = "m";
        }
        describe(db, row, "POZYCJA_ZAMOWIENIA", orders::addPosition(db, order, p));
    };
}

Target ontoWarehouseDocument(Server& db, const Pasting& a)
{
    const Document document = warehouse::openDocument(db, a.document, a.user);
    if (document.inCorrectionChain()) throw Refusal("Nie można przenieść pozycji na korektę ani na dokument korygowany!");
    return [&db, document](const Kept& row) {
        const ref article = admitted(db, row.article, document.ID_MAGAZYNU);
        describe(db, row, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", warehouse::addPosition(db, document, positionFor(db, document, article, row)));
    };
}

// An invoice takes goods of all warehouses.
Target ontoInvoice(Server& db, const Pasting& a)
{
    const invoices::Invoice invoice = invoices::openInvoice(db, a.document, a.user);
    if (invoice.inCorrectionChain()) throw Refusal("Nie można przenieść pozycji na korektę ani na dokument korygowany!");
    return [&db, invoice](const Kept& row) {
        const ref article = admitted(db, row.article);
        const auto terms = [&](const Document& document) { return positionFor(db, document, article, row); };
        describe(db, row, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", invoices::addPosition(db, invoice, article, terms));
    };
}

// A refused line ends the call. Those before it stay moved, and it loses its marks with them, so that the next call takes the rest.
Rows paste(Server& db, const Pasting& a)
{
    const DocumentKind kind = kindOf(a.kind);
    const Target take = kind == DocumentKind::order     ? ontoOrder(db, a)
                        : kind == DocumentKind::invoice ? ontoInvoice(db, a)
                                                        : ontoWarehouseDocument(db, a);
    std::string handled = "0", refusal;
    for (const Line& line : markedLines(db, a)) {
        handled += ", " + line.rows;
        try {
            db.atomic([&] { take(line.terms); });
        } catch (const MissingRight&) {
            throw;
        } catch (const Refusal& why) {
            refusal = "Nie przeniesiono pozycji " + CLIP(line.terms.name) + ":|" + why.what();
            break;
        }
        if (!a.keep) db.execute("delete from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_POZYCJI_SCHOWKA in (" + line.rows + ")");
    }
    if (kind == DocumentKind::order) orders::storeTotals(db, a.document);
    if (refusal.empty()) return {};
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID in (" + handled + ")", MarkKind::clipboardRows, a.user);
    throw Done(refusal);
}

const Procedure registered{"WU_SCHOWEK_PrzeniesPozycjeNaDokument", paste};
}
