// A transmission goes onto a document, a stock-taking or a production order in one call.
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/commercial/intake.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/agreed.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using collector::Line;
using warehouse::Document, warehouse::NewPosition;

// What the lines become on documents for one contractor.
class Offers {
public:
    Offers(Server& db, const HX_BuforNaDokument& a, ref stored)
        : db(db), a(a), contractor(a.contractor ? a.contractor : stored),  // the form may hold one that is not stored yet
          quotations(db, contractor, sqlText("(select ID_ARTYKULU from BUFOR_POZYCJA where ID_BUFORA = {})", a.buffer))
    {}
    NewPosition positionFor(Document document, const Line& line, const warehouse::Share& share) const
    {
        document.ID_KONTRAHENTA = contractor;
        auto position = quotations.atListPrice(
            document, line.article, a.defaultUnit ? Quantity::inStorageUnits(share.quantity) : Quantity::kept(share.quantity, line.unit),
            share.delivery);
        if (!position) throw Refusal("Artykuł nie ma ceny!");
        if (a.ownPrices && line.net > 0) {
            const decimal vat = vatRate(db, position->vatCode);
            const prices::Unit wanted{.abbreviation = position->unit, .factor = position->factor};
            position->unit = line.unit;
            position->factor = line.factor;
            position->price = bothSides({money(line.net), money(line.gross)}, document.BRUTTO_NETTO, vat);
            position->currencyPrice = {};
            position->discount = line.discount;
            position->priceSource = "m";
            prices::takeUnit(*position, wanted, document, vat);
            if (position->factor != wanted.factor) position->proposed.reset();  // that is the price of the other unit
        }
        position->description = line.description;
        position->series = line.series;
        position->expiry = line.expiry;
        if (a.returned) position->direction = "P";
        return *position;
    }
private:
    Server& db;
    const HX_BuforNaDokument& a;
    const ref contractor;
    const prices::Quotations quotations;
};

// One position for each delivery that a batch lies in.
std::vector<warehouse::Share> sharesOf(Server& db, const Line& line, bool issue)
{
    return warehouse::sharesOfBatch(db, line.article, issue ? line.series : "", line.quantity);
}

std::string ontoWarehouseDocument(Server& db, const HX_BuforNaDokument& a, const collector::Transfer& how)
{
    const Document document = warehouse::openDocument(db, a.document, a.user);
    const Offers offers(db, a, document.ID_KONTRAHENTA);
    return collector::transfer(db, how, [&](const Line& line) {
        for (const warehouse::Share& share : sharesOf(db, line, document.ROZCHOD == 1))
            warehouse::addPosition(db, document, offers.positionFor(document, line, share));
    });
}

std::string ontoInvoice(Server& db, const HX_BuforNaDokument& a, const collector::Transfer& how)
{
    const invoices::Invoice invoice = invoices::openInvoice(db, a.document, a.user);
    const Offers offers(db, a, invoice.ID_KONTRAHENTA);
    return collector::transfer(db, how, [&](const Line& line) {
        for (const warehouse::Share& share : sharesOf(db, line, invoice.sells()))
            invoices::addPosition(db, invoice, line.article,
                                  [&](const Document& document) { return offers.positionFor(document, line, share); });
    });
}

Rows ontoDocument(Server& db, const HX_BuforNaDokument& a)
{
    const text owner = a.family == warehouse::ofWarehouse ? "ID_DOK_MAGAZYNOWEGO" : "ID_DOKUMENTU_HANDLOWEGO";
    const collector::Transfer how{a.buffer, a.user, a.deleteSettled, a.skipBlocked, {owner, a.document}};
    collector::endWith(a.family == warehouse::ofWarehouse ? ontoWarehouseDocument(db, a, how) : ontoInvoice(db, a, how));
    return {};
}

Rows ontoStocktaking(Server& db, const HX_BuforNaRemanent& a)
{
    const Document sheet = warehouse::readDocument(db, a.document);
    if (sheet.RODZAJ_DOKUMENTU != "RT" && sheet.RODZAJ_DOKUMENTU != "BT")
        throw Refusal("Dokument nie jest remanentem ani bilansem roboczym!");
    warehouse::refuseForeignLock(db, sheet.SEMAFOR, a.user);
    collector::endWith(collector::transfer(db, {a.buffer, a.user, a.deleteSettled}, [&](const Line& line) {
        if (line.warehouse != sheet.ID_MAGAZYNU || line.kind == "Usługa") throw Refusal("Artykułu nie ma w magazynie remanentu!");
        if (db.execute("update REM_ARTYKUL set ILOSC = round(ILOSC + {}, 6) where ID_POZYCJI ="
                       " (select max(ID_POZYCJI) from REM_ARTYKUL where ID_DOK_MAGAZYNOWEGO = {} and ID_ARTYKULU = {})",
                       line.quantity, a.document, line.article))
            return;
        db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, JEDNOSTKA, PRZELICZNIK, ILOSC, STAN, CENA_NETTO)"
                   " select {}, ID_ARTYKULU, {}, {}, {}, STAN, round(CENA_ZAKUPU_NETTO * {}, 4) from ARTYKUL where ID_ARTYKULU = {}",
                   a.document, line.unit, line.factor, line.quantity, line.factor, line.article);
    }));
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
    collector::endWith(collector::transfer(db, {a.buffer, a.user, a.deleteSettled, a.skipBlocked}, [&](const Line& line) {
        insertRow(db, "POZYCJE_ZLECENIA",
                  {{"ID_ZLECENIA", a.order},
                   {"ID_ARTYKULU", line.article},
                   {"JEDNOSTKA", line.unit},
                   {"PRZELICZNIK", line.factor},
                   {"ILOSC", line.quantity}});
    }));
    return {};
}

const Procedure registered[] = {{ontoDocument}, {ontoStocktaking}, {"HX_BuforNaZlecenieProdukcyjne", ontoProduction}};
}
