#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {
using warehouse::Document;

constexpr text inTerms = "OPIS, NR_SERII, DATA_WAZNOSCI";  // go with the call that adds the position

// The barcode decides: the same index may be another article at whoever wrote the file. `doubt` gets what contradicts the choice.
Artykul articleOf(Server& db, ref warehouse, const ForeignPosition& line, std::string& doubt)
{
    const auto by = [&](text from, text code) {
        return CLIP(code).empty()
                   ? ref()
                   : db.value<ref>(fmt::format("select ID_ARTYKULU from {}={{}} and ID_MAGAZYNU={{}}", from), code, warehouse);
    };
    const auto named = [&](ref id) { return CLIP(db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU={}", id)); };
    ref coded = by("KOD_KRESKOWY where KOD_KRESKOWY", line.KOD_KRESKOWY);
    if (!coded) coded = by("ARTYKUL where KOD_KRESKOWY", line.KOD_KRESKOWY);
    const ref indexed = by("ARTYKUL where INDEKS_KATALOGOWY", line.INDEKS_KATALOGOWY);
    const auto article = readOne<Artykul>(db, "from ARTYKUL where ID_ARTYKULU={}", coded ? coded : indexed);
    if (!article) throw Refusal("Nie ma takiego artykułu w magazynie!");
    const std::string index = CLIP(line.INDEKS_KATALOGOWY);
    if (coded && indexed && coded != indexed)
        doubt = fmt::format("według kodu kreskowego przyjęto {}, a indeks {} ma tu {}", CLIP(article->NAZWA), index, named(indexed));
    const bool otherName = !CLIP(line.NAZWA).empty() && !same(line.NAZWA, article->NAZWA);
    if (coded || !otherName) return *article;
    if (!CLIP(line.KOD_KRESKOWY).empty() && !article->KOD_KRESKOWY.blank())
        throw Refusal(fmt::format("Indeks {} ma tu inny artykuł: {}!", index, CLIP(article->NAZWA)));
    doubt = fmt::format("indeks {} ma tu {}", index, CLIP(article->NAZWA));
    return *article;
}

prices::Unit unitOf(Server& db, const Artykul& article, const ForeignPosition& line)
{
    const ref coded = db.value<ref>("select ID_JEDNOSTKI from KOD_KRESKOWY where ID_ARTYKULU={} and KOD_KRESKOWY={}", article.ID_ARTYKULU,
                                    line.KOD_KRESKOWY);
    const auto unit = prices::findUnit(db, article.ID_ARTYKULU, CLIP(line.JEDNOSTKA).empty() ? coded : ref(), line.JEDNOSTKA);
    const bool own = unit
                     && (unit->id == article.ID_JEDNOSTKI
                         || anyRow(db, "from JEDNOSTKA where ID_JEDNOSTKI={} and ID_ARTYKULU={}", unit->id, article.ID_ARTYKULU));
    if (!own) throw Refusal("Artykuł nie ma jednostki " + line.JEDNOSTKA + "!");
    return *unit;
}

bool isPriced(const Amount& given) { return given.net != 0 || given.gross != 0; }

// Other programs may fill one side only.
Amount withOtherSide(const Amount& given, text mode, decimal rate)
{
    return bothSides(given, given.gross == 0 ? "Netto" : given.net == 0 ? "Brutto" : mode, rate);
}

// In the currency of an invoice, which may demand another VAT than the article's.
Amount withBothSides(Server& db, const Document& document, ref article, const Amount& given, const std::string& vatCode)
{
    if ((given.net != 0) == (given.gross != 0)) return given;
    const std::string demanded = warehouse::demandedVat(warehouse::entryOf(db, document, article));
    return withOtherSide(given, "Netto", vatRate(db, demanded.empty() ? vatCode : demanded));
}

warehouse::NewPosition priced(Server& db, const Document& document, const Artykul& article, const ForeignPosition& line, bool inCurrency)
{
    const prices::Unit unit = unitOf(db, article, line);
    const decimal quantity = unit.storageUnits(line.ILOSC);
    const Amount given{line.CENA_NETTO, line.CENA_BRUTTO};
    const Amount foreign = inCurrency ? Amount{line.CENA_NETTO_WAL, line.CENA_BRUTTO_WAL} : Amount{};
    if (!isPriced(given) && !isPriced(foreign) && !line.BEZPLATNA) {
        const auto listed = prices::atListPrice(db, document, article.ID_ARTYKULU, Quantity(line.ILOSC, unit.id));
        if (!listed) throw Refusal("Artykuł nie ma ceny!");
        return *listed;
    }
    const std::string vatCode = CLIP(document.RODZAJ_DOKUMENTU == "WZ" ? article.VAT_SPRZEDAZY : article.VAT_ZAKUPU);
    return {.article = article.ID_ARTYKULU,
            .quantity = quantity,
            .unit = unit.abbreviation,
            .factor = unit.factor,
            .vatCode = vatCode,
            .price = withOtherSide(given, document.BRUTTO_NETTO, vatRate(db, vatCode)),
            .currencyPrice = withBothSides(db, document, article.ID_ARTYKULU, foreign, vatCode),
            .discount = line.RABAT,
            .priceSource = "m",
            .marginPrice = line.CZB_MARZA};
}

warehouse::NewPosition described(warehouse::NewPosition position, const ForeignPosition& line)
{
    position.withdrawal = POBIERZPARAMKONF("s", "FIFO_LIFO");
    position.description = line.OPIS;
    position.series = Text<50>(line.NR_SERII);
    position.expiry = line.DATA_WAZNOSCI;
    return position;
}

void add(Server& db, const Document& document, const Artykul& article, const ForeignPosition& line)
{
    const ref id = warehouse::addPosition(db, document, described(priced(db, document, article, line, false), line));
    takeDetails("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", id, line, inTerms);
    if (line.CENA_DOKLADNA > 0)
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_DOKLADNA = {} where ID_POZ_DOK_MAG = {} and RODZAJ_POZYCJI = 'P'"
                   " and CENA_NETTO = round({}, 4)",
                   line.CENA_DOKLADNA, id, line.CENA_DOKLADNA);
}

void add(Server& db, const invoices::Invoice& invoice, const Artykul& article, const ForeignPosition& line)
{
    const auto pricing = [&](const Document& onto) { return described(priced(db, onto, article, line, invoice.DOK_WAL), line); };
    takeDetails("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", invoices::addPosition(db, invoice, article.ID_ARTYKULU, pricing), line, inTerms);
}

// An order in a currency keeps the prices that it proposes unless the file has some in that currency.
void add(Server& db, const Zamowienie& order, const Artykul& article, const ForeignPosition& line)
{
    orders::Position position = orders::proposed(db, order, article.ID_ARTYKULU, Quantity(line.ILOSC, unitOf(db, article, line).id));
    const bool inCurrency = orders::isInCurrency(order);
    const Amount given = inCurrency ? Amount{line.CENA_NETTO_WAL, line.CENA_BRUTTO_WAL} : Amount{line.CENA_NETTO, line.CENA_BRUTTO};
    if (isPriced(given) || line.BEZPLATNA) {
        position.price = withOtherSide(given, order.OBLICZANIE_WG_CEN, vatRate(db, position.vatCode));
        if (inCurrency) orders::setPrice(db, order, position, position.price * order.PRZELICZNIK_WAL);
        position.discount = line.RABAT;
        position.priceSource = "m";
    }
    if (!CLIP(line.OPIS).empty()) position.description = Text<500>(line.OPIS);
    takeDetails("POZYCJA_ZAMOWIENIA", orders::addPosition(db, order, position), line, inTerms);
}

void refuseImpossible(const std::vector<ForeignPosition>& lines)
{
    constexpr decimal largest = 1e9;
    const auto within = [&](decimal value, decimal least) { return value >= least && value < largest; };
    if (lines.empty()) throw Refusal("Plik nie zawiera żadnych pozycji!");
    for (const ForeignPosition& line : lines)
        if (!within(line.ILOSC, 0) || !within(line.CENA_NETTO, 0) || !within(line.CENA_BRUTTO, 0) || !within(line.RABAT, -100)
            || !within(line.CZB_MARZA, 0) || !within(line.CENA_NETTO_WAL, 0) || !within(line.CENA_BRUTTO_WAL, 0))
            throw Refusal(
                fmt::format("Niczego nie zaimportowano.|Pozycja {}: Niepoprawna ilość, cena lub rabat!", &line - lines.data() + 1));
}

// `carrierOf` answers the document, the invoice or the order that an article of the warehouse goes onto.
template <class Carrier> Imported addAll(Server& db, ref warehouse, const Carrier& carrierOf, const std::vector<ForeignPosition>& lines)
{
    refuseImpossible(lines);
    Arrivals positions(db);
    std::string doubts;
    for (const ForeignPosition& line : lines) {
        const auto name = [&] {
            const std::string code = CLIP(line.INDEKS_KATALOGOWY).empty() ? line.KOD_KRESKOWY : line.INDEKS_KATALOGOWY;
            return fmt::format("Pozycja {}, {}", &line - lines.data() + 1, joined({code, line.NAZWA}, " "));
        };
        const int before = positions.arrived();
        std::string doubt;
        positions.take(name, [&] {
            const Artykul article = articleOf(db, warehouse, line, doubt);
            add(db, carrierOf(article), article, line);
        });
        if (positions.arrived() > before && !doubt.empty()) doubts = joined({doubts, name() + ": " + doubt}, "|");
    }
    if (positions.arrived() == 0) throw Refusal("Niczego nie zaimportowano.|" + positions.leftOut());
    return {positions.arrived(), positions.leftOut(), doubts};
}
}

void takeDetails(text table, ref row, const Record& given, text leftOut)
{
    for (const std::string& column : split(replaced(detailsOf(table, table, leftOut), " ", ""), ','))
        if (const Field field = given.field(column); field && field.asText() != "0" && !CLIP(field.asText()).empty())
            updateRow(database(), table, row, {{column, field.value()}});
}

std::string Imported::told() const { return withLeftOut(fmt::format("Zaimportowano pozycji: {}.", arrived), leftOut, doubts); }

Imported addPositions(ref id, const std::vector<ForeignPosition>& lines)
{
    Server& db = database();
    Imported done;
    db.atomic([&] {
        const Document document = warehouse::openDocument(db, id, GLO::ID_UZYTKOWNIKA);
        done = addAll(
            db, document.ID_MAGAZYNU, [&](const Artykul&) { return document; }, lines);
    });
    done.document = id;
    return done;
}

Imported addInvoicePositions(ref invoice, const std::vector<ForeignPosition>& lines)
{
    Server& db = database();
    Imported done;
    db.atomic([&] {
        const invoices::Invoice open = invoices::openInvoice(db, invoice, GLO::ID_UZYTKOWNIKA);
        done = addAll(
            db, GLO::ID_MAGAZYNU, [&](const Artykul&) { return open; }, lines);
    });
    done.document = invoice;
    return done;
}

Imported addOrderPositions(ref id, const std::vector<ForeignPosition>& lines)
{
    Server& db = database();
    Imported done;
    db.atomic([&] {
        const Zamowienie order = orders::openOrder(db, id, GLO::ID_UZYTKOWNIKA);
        const auto carrier = [&](const Artykul&) { return order; };
        done = addAll(db, order.ID_MAGAZYNU, carrier, lines);
    });
    done.document = id;
    return done;
}
