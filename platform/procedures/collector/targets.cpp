// A transmission goes onto a document, a stock-taking or a production order in one call.
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vatcode.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"

namespace {
using collector::Line;
using warehouse::Document, warehouse::NewPosition;

NewPosition positionFor(Server& db, const HX_BuforNaDokument& a, Document document, const Line& line)
{
    if (warehouse::takesServices(db, document) != (line.kind == "Usługa")
        || (document.RODZAJ_DOKUMENTU == "RO" && line.kind != "Opakowanie"))
        throw Refusal("Artykuł tego rodzaju nie może znaleźć się na tym dokumencie!");
    if (a.contractor) document.ID_KONTRAHENTA = a.contractor;  // the form may hold one that is not stored yet
    const auto usual = prices::findUnit(db, line.article, document.ROZCHOD ? line.saleUnit : line.purchaseUnit);
    const bool usualFits =
        usual && (usual->divisible || toPlaces(line.quantity / usual->factor, 4) == toPlaces(line.quantity / usual->factor, 0));
    auto position =
        prices::atListPrice(db, document, line.article, line.quantity, a.defaultUnit && usualFits ? usual->abbreviation : line.unit);
    if (!position) throw Refusal("Artykuł nie ma ceny!");
    if (a.ownPrices && line.net > 0) {
        const Amount own = Amount{line.net, line.gross} * (position->factor / line.factor);
        position->price = bothSides({money(own.net), money(own.gross)}, document.BRUTTO_NETTO, vatRate(db, position->vatCode));
        position->discount = line.discount;
        position->priceSource = "m";
    }
    return *position;
}

// A series and its expiry come with goods that are received; issued ones have those of their delivery.
ref addLine(Server& db, const Document& document, const NewPosition& position, const Line& line)
{
    const ref id = warehouse::addPosition(db, document, position);
    if (!CLIP(line.description + line.series).empty() || line.expiry)
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", id,
                  {{"OPIS", line.description}, {"NR_SERII", line.series}, {"DATA_WAZNOSCI", line.expiry}});
    return id;
}

// Prices and VAT as the form of that document would propose them.
class OntoInvoice {
public:
    OntoInvoice(Server& db, const HX_BuforNaDokument& a)
        : db(db), a(a), h(invoices::openInvoice(db, a.document, a.user)),
          header(db.records<DokumentHandlowy>("select * from DOKUMENT_HANDLOWY" + h.where()).at(0)),
          buyerPaysVat(db.value<bool>("select VAT_CZYNNY = 1 from KONTRAHENT where ID_KONTRAHENTA = {}", h.ID_KONTRAHENTA))
    {}
    void take(const Line& line)
    {
        const auto article =
            db.records<Artykul>("select ID_ARTYKULU, RODZAJ, MARZOWY, ODWROTNY, DOMYSLNY_VAT_ZA_GRANICA, VAT_SPRZEDAZY, VAT_ZAKUPU"
                                " from ARTYKUL where ID_ARTYKULU = {}",
                                line.article)
                .at(0);
        if (h.sells() && (article.MARZOWY == 1) != (h.MARZOWY == 1))
            throw Refusal("Artykuł jest rozliczany w innej procedurze VAT niż dokument!");
        Document document = invoices::documentFor(db, h, line.warehouse, line.kind == "Usługa");
        document.BRUTTO_NETTO = h.OBLICZANIE_WG_CEN;
        NewPosition p = positionFor(db, a, document, line);
        const std::string code = invoices::vatCodeFor(header, h.signature, article, buyerPaysVat);
        const decimal rate = vatRate(db, code);
        if (!same(code, p.vatCode)) p.price = fromNet(p.price.net, rate);
        p.vatCode = code;
        if (h.DOK_WAL) exchange(p, rate);
        const ref id = addLine(db, document, p, line);
        if (header.NARZUT_RABAT != 0) invoices::giveDiscount(db, h.ID_FIRMY, sqlText("p.ID_POZ_DOK_MAG = {}", id), header.NARZUT_RABAT);
    }
private:
    void exchange(NewPosition& p, decimal vat) const
    {
        if (h.costRate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
        const int places = h.sells() ? 2 : 4;
        const decimal net = toPlaces(p.price.net / h.costRate, places), gross = toPlaces(p.price.gross / h.costRate, places);
        p.currencyPrice = isGross(h.OBLICZANIE_WG_CEN) ? Amount{toPlaces(gross / (1 + vat / 100), places), gross}
                                                       : Amount{net, toPlaces(net * (1 + vat / 100), places)};
        p.price = {toPlaces(p.currencyPrice.net * h.costRate, places), toPlaces(p.currencyPrice.gross * h.costRate, places)};
    }
    Server& db;
    const HX_BuforNaDokument& a;
    const invoices::Invoice h;
    const DokumentHandlowy header;
    const bool buyerPaysVat;
};

Rows ontoDocument(Server& db, const HX_BuforNaDokument& a)
{
    const collector::Transfer how{a.buffer, a.user, a.deleteSettled, a.skipBlocked};
    if (a.family == warehouse::ofWarehouse) {
        const Document document = warehouse::openDocument(db, a.document, a.user);
        collector::transfer(db, how, [&](const Line& line) { addLine(db, document, positionFor(db, a, document, line), line); });
    } else {
        OntoInvoice invoice(db, a);
        collector::transfer(db, how, [&](const Line& line) { invoice.take(line); });
    }
    return {};
}

Rows ontoStocktaking(Server& db, const HX_BuforNaRemanent& a)
{
    const Document sheet = warehouse::readDocument(db, a.document);
    if (sheet.RODZAJ_DOKUMENTU != "RT" && sheet.RODZAJ_DOKUMENTU != "BT")
        throw Refusal("Dokument nie jest remanentem ani bilansem roboczym!");
    collector::transfer(db, {a.buffer, a.user, a.deleteSettled}, [&](const Line& line) {
        if (line.warehouse != sheet.ID_MAGAZYNU || line.kind == "Usługa") throw Refusal("Artykułu nie ma w magazynie remanentu!");
        if (db.execute("update REM_ARTYKUL set ILOSC = ILOSC + {} where ID_DOK_MAGAZYNOWEGO = {} and ID_ARTYKULU = {}", line.quantity,
                       a.document, line.article))
            return;
        db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, JEDNOSTKA, PRZELICZNIK, ILOSC, STAN, CENA_NETTO)"
                   " select {}, ID_ARTYKULU, {}, {}, {}, STAN, round(CENA_ZAKUPU_NETTO * {}, 4) from ARTYKUL where ID_ARTYKULU = {}",
                   a.document, line.unit, line.factor, line.quantity, line.factor, line.article);
    });
    return {};
}

struct OntoProduction : Group {
    COLUMN(ref,  company);
    COLUMN(ref,  warehouse);
    COLUMN(ref,  buffer);
    COLUMN(ref,  order);
    COLUMN(ref,  user);
    COLUMN(bool, deleteSettled);
    COLUMN(bool, skipBlocked, "optional");
};

Rows ontoProduction(Server& db, const OntoProduction& a)
{
    if (!anyRow(db, "from ZLECENIE_PRODUKCYJNE where ID_ZLECENIA = {} and STAN = 0", a.order))
        throw Refusal("Zlecenie produkcyjne nie istnieje albo zostało już wykonane!");
    collector::transfer(db, {a.buffer, a.user, a.deleteSettled, a.skipBlocked}, [&](const Line& line) {
        insertRow(db, "POZYCJE_ZLECENIA",
                  {{"ID_ZLECENIA", a.order},
                   {"ID_ARTYKULU", line.article},
                   {"JEDNOSTKA", line.unit},
                   {"PRZELICZNIK", line.factor},
                   {"ILOSC", line.quantity}});
    });
    return {};
}

const Procedure registered[] = {{ontoDocument}, {ontoStocktaking}, {"HX_BuforNaZlecenieProdukcyjne", ontoProduction}};
}
