// Goods stay as many as they are, in the same unit and at the price of that unit, whichever way they come: ways onto documents, held against
// articles whose usual unit is another than that of the stock. A new way is a line in `ways`.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/entry.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/engine/programs.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

using namespace sample;

namespace {

constexpr decimal pack = 12, rate = 4.3;
constexpr text packCode = "5550001112223", plainCode = "5550001112224", labelOf20 = "2007043020000";

const struct Goods {
    text name;
    ref article;
    text stock, usual;  // units; the other one is the pack "pcz"
    bool packDivisible;
} goods[] = {
    {"pieces sold in packs", screws, "szt", "pcz", false},
    {"metres, also in rolls", cable, "m", "m", false},
    {"metres sold in rolls that are cut", cable, "m", "pcz", true},
};

enum class Family { warehouse = 1, invoice = 4, order = 5 };

const struct Paper {
    text name;
    Family family;
    ref type;  // of an order, its side
    bool sale;
    text mode, currency = {};
    decimal vat = 1.23;
} papers[] = {
    {"issue", Family::warehouse, type::WZ, true, "Netto"},
    {"receipt", Family::warehouse, type::PZ, false, "Netto"},
    {"receipt of the till", Family::invoice, type::PR, true, "Brutto"},
    {"invoice in euro", Family::invoice, type::FV, true, "Brutto", "EUR"},
    {"export", Family::invoice, type::FW, true, "Brutto", "EUR", 1},
    {"purchase in euro", Family::invoice, type::FZ, false, "Brutto", "EUR"},
    {"purchase from a farmer", Family::invoice, type::FR, false, "Netto", "", 1.07},
    {"customer's order", Family::order, 1, true, "Netto"},
    {"customer's order in euro", Family::order, 1, true, "Netto", "EUR"},
    {"order to a supplier", Family::order, 2, false, "Brutto"},
};

struct Trade : AtDesk {
    explicit Trade(const Goods& traded) : goods(traded)
    {
        const ref article = goods.article;
        Clerk(db).receipt({{article, 5000}});
        db.execute("insert into JEDNOSTKA (ID_ARTYKULU, SKROT, PRZELICZNIK, PODZIELNA) values ({}, 'pcz', {}, {})", article, pack,
                   goods.packDivisible);
        const ref unit = db.lastId();
        db.execute("insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC)"
                   " values ({}, 1, {}, {}, 1), ({}, 1, {}, null, 1)",
                   packCode, article, unit, plainCode, article);
        const ref usual = goods.usual == goods.stock ? ref() : unit;
        db.execute("update ARTYKUL set PLU = 7043, ID_JEDNOSTKI_SPRZ = {}, ID_JEDNOSTKI_ZAK = {}, CENA_ZAKUPU_NETTO = 0.4567,"
                   " CENA_ZAKUPU_BRUTTO = 0.5617 where ID_ARTYKULU = {}",
                   usual, usual, article);
        db.execute("update CENA_ARTYKULU set CENA_NETTO = 0.83, CENA_BRUTTO = 1.02 where ID_ARTYKULU = {}", article);
        set("s", "FormKodWagowy", "2?PPPPPWWWWW?");
    }

    void begin(const Paper& next)
    {
        paper = &next;
        const ref party = next.sale ? customer : supplier;
        if (next.family == Family::warehouse) document = Clerk(db).open(next.type, {.contractor = party});
        if (next.family == Family::invoice)
            document = InvoiceClerk(db).open({.type = next.type,
                                              .contractor = party,
                                              .mode = std::string(next.mode),
                                              .currency = std::string(next.currency),
                                              .rate = rate});
        if (next.family == Family::invoice && next.vat > 1)
            db.execute("update DOKUMENT_HANDLOWY set DOK_WAL_KRAJOWY = DOK_WAL where ID_DOKUMENTU_HANDLOWEGO = {}", document);
        if (next.family == Family::order)
            document = db.value<ref>(call(WU_DodajZamowienie{.company = company,
                                                             .contractor = party,
                                                             .warehouse = mainWarehouse,
                                                             .side = int32(next.type),
                                                             .day = TODAY(),
                                                             .user = administrator,
                                                             .basis = std::string(next.mode)}));
        if (next.family == Family::order && !next.currency.empty())
            db.execute("update ZAMOWIENIE set DOK_WAL = 1, SYM_WAL = {}, PRZELICZNIK_WAL = {} where ID_ZAMOWIENIA = {}", next.currency,
                       rate, document);
    }

    // --- As a form does it, with its buffers
    void atForm(const std::function<void()>& work)
    {
        desk.run([&] {
            KON.read(paper->sale ? customer : supplier);
            PozostalyLimitKupiecki.amounts.fill(unlimitedCredit);
            KontekstPozycjiDokumentu = {DocumentFamily(paper->family), 0};
            DOKMAG.clear();
            DOKH.clear();
            if (paper->family == Family::warehouse) DOKMAG.read(document);
            if (paper->family == Family::invoice) DOKH.read(document);
            if (paper->family == Family::order) ZAM.read(document);
            GLOBALREQUEST = insertRecord;
            work();
        });
    }
    void dispatch(const Chosen& chosen)
    {
        byte limitLifted = 1;
        if (paper->family == Family::warehouse) POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer, chosen);
        if (paper->family == Family::invoice) POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer, chosen);
        if (paper->family == Family::order)
            order_form::pozycja_zamowienia_upd(
                {.request = insertRecord, .by = order_form::PositionRequest::By::quickCode, .chosen = chosen}, {}, limitLifted);
    }
    void give(const Quantity& quantity)
    {
        atForm([&] { dispatch({.article = goods.article, .quantity = quantity}); });
    }
    void scan(text code)
    {
        atForm([&] {
            const auto context = paper->family == Family::warehouse ? ScanContext::warehouseDocument
                                 : paper->family == Family::invoice ? ScanContext::commercialDocument
                                                                    : ScanContext::order;
            dispatch(ODBIERZKODKRESKOWY(context, code).chosen);
        });
    }
    void pick() { give(Quantity::inUsualUnits(0)); }
    void scanPlain() { scan(plainCode); }
    void scanPack() { scan(packCode); }
    void scanLabel() { scan(labelOf20); }
    void takeTwoDozenOfADelivery() { give(Quantity::inStorageUnits(24)); }
    void takeFiveOfADelivery() { give(Quantity::inStorageUnits(5)); }

    // --- Many at once
    void mark(decimal quantity)
    {
        atForm([&] {
            const MarkSet articles(MarkKind::articles), quantities(MarkKind::articleQuantities);
            ZAZNACZSQL(MarkKind::articles, goods.article);
            if (quantity > 0) db.call("HX_ZaznaczIlosc", administrator, MarkKind::articleQuantities, goods.article, quantity);
            if (paper->family == Family::order)
                db.call("WU_DodajAsortymentNaZam", document, administrator, goods.article, 0, TODAY(), quantity);
            else
                DodajZaznaczoneArtykulyNaDokument(DocumentFamily(paper->family), TODAY(), document, KON.ID_KONTRAHENTA,
                                                  paper->sale ? "s" : "z");
        });
    }
    void markPlain() { mark(0); }
    void markTwoDozen() { mark(24); }
    void markFive() { mark(5); }
    void importPacks()
    {
        const auto index = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", goods.article);
        const std::vector<ForeignPosition> lines{{.INDEKS_KATALOGOWY = index, .ILOSC = 2, .JEDNOSTKA = "pcz"}};
        atForm([&] {
            if (paper->family == Family::warehouse) addPositions(document, lines);
            if (paper->family == Family::invoice) addInvoicePositions(document, lines);
            if (paper->family == Family::order) addOrderPositions(document, lines);
        });
    }
    void collect(decimal quantity)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), int(paper->family), administrator);
        db.execute("insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, JEDNOSTKA, PRZELICZNIK, ILOSC, DO_ROZLICZENIA, POZ_OK)"
                   " values ({}, {}, 'pcz', {}, {}, {}, 1)",
                   buffer, goods.article, pack, quantity, quantity);
        settle(buffer);
    }
    void settle(ref buffer)
    {
        if (paper->family == Family::order) {
            db.call("WU_BuforNaZamowienie_Start", buffer, administrator);
            db.call("WU_BuforNaZamowienie_Pozycja", db.value<ref>("select ID_POZYCJI from BUFOR_POZYCJA where ID_BUFORA = {}", buffer),
                    document, administrator);
        } else
            db.run(call(HX_BuforNaDokument{.company = company,
                                           .warehouse = mainWarehouse,
                                           .contractor = paper->sale ? customer : supplier,
                                           .buffer = buffer,
                                           .document = document,
                                           .family = int32(paper->family),
                                           .day = TODAY(),
                                           .user = administrator}));
    }
    void collectPacks() { collect(24); }
    void collectFive() { collect(5); }
    void unpackPacks()
    {
        const ref carton =
            db.value<ref>("call WU_Karton_ZapiszTowar({}, {}, {}, 'K-1', {}, 2, 1)", company, mainWarehouse, administrator, packCode);
        settle(db.value<ref>("call WU_Karton_ZaladujBufor({}, {}, {}, {}, 0, 1)", carton, company, administrator, TODAY()));
    }

    // The quantity in storage units, its unit, and what one of it costs, net and gross.
    std::string stored()
    {
        if (paper->family == Family::order)
            return shown(db.query("select ZAMOWIONO, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}",
                                  document));
        return shown(db.query("select ILOSC, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where "
                                  + std::string(paper->family == Family::warehouse ? "ID_DOK_MAGAZYNOWEGO" : "ID_DOK_HANDLOWEGO") + " = {}",
                              document));
    }

    const Goods& goods;
    const Paper* paper = nullptr;
    ref document;
};

enum class In { usual, packs, whatTheyFill, stock };

constexpr struct Way {
    text name;
    void (Trade::*take)();
    decimal quantity;  // storage units; 0 = one of the unit
    In unit;
    decimal labelled = 0;
} ways[] = {
    {"picked", &Trade::pick, 0, In::usual},
    {"scanned", &Trade::scanPlain, 0, In::usual},
    {"scanned pack", &Trade::scanPack, pack, In::packs},
    {"scanned label", &Trade::scanLabel, 0, In::usual, 20},
    {"two dozen of a delivery", &Trade::takeTwoDozenOfADelivery, 24, In::whatTheyFill},
    {"five of a delivery", &Trade::takeFiveOfADelivery, 5, In::whatTheyFill},
    {"marked", &Trade::markPlain, 0, In::usual},
    {"two dozen marked", &Trade::markTwoDozen, 24, In::whatTheyFill},
    {"five marked", &Trade::markFive, 5, In::whatTheyFill},
    {"two packs from a file", &Trade::importPacks, 24, In::packs},
    {"two packs from the collector", &Trade::collectPacks, 24, In::packs},
    {"five from the collector", &Trade::collectFive, 5, In::whatTheyFill},
    {"two packs in a carton", &Trade::unpackPacks, 24, In::stock},
};

decimal rounded(decimal value, int places = 2) { return toPlaces(toPlaces(value, 8), places); }

// Worked out anew from the price list: one rounding for the price of the unit, on the side that the document counts by.
std::string expected(const Goods& goods, const Paper& paper, const Way& way)
{
    constexpr decimal vatAtHome = 1.23;
    const bool gross = paper.mode == "Brutto", foreign = !paper.currency.empty(), measured = goods.stock == "m";
    const bool packed =
        way.unit == In::packs || (goods.usual == "pcz" && way.unit != In::stock && (way.unit == In::usual || way.quantity == 24));
    const decimal factor = packed ? pack : 1, scalePrice = factor * (gross ? 1.02 : 0.83 * vatAtHome);
    const bool taxed = gross && paper.vat > 1;
    decimal listed = factor * (paper.sale ? (taxed ? 1.02 : 0.83) : taxed ? 0.5617 : 0.4567), quantity = way.quantity;
    if (quantity == 0) quantity = factor;
    if (way.labelled > 0 && measured) quantity = factor * rounded(way.labelled / scalePrice, 4);
    else if (way.labelled > 0 && paper.sale) listed = way.labelled / (taxed ? 1 : vatAtHome);
    const decimal price = foreign ? rounded(rounded(listed / rate, paper.sale ? 2 : 4) * rate) : rounded(listed);
    return shown(Rows::of(toPlaces(quantity, 4), packed ? text("pcz") : goods.stock, gross ? rounded(price / paper.vat) : price,
                          gross ? price : rounded(price * paper.vat)));
}
}

// A pack that can no longer be told to be whole goes in pieces.
TEST(SameUnit, IsAsManyGoodsWhileAColleagueTypesAnotherFactor)
{
    const auto quantityIn = [](const std::string& position) { return position.substr(0, position.find('|')); };
    for (const Goods& traded : goods) {
        Trade trade(traded);
        {
            const UnsavedForm colleague("ARTYKUL", traded.article);
            trade.db.execute("update JEDNOSTKA set PRZELICZNIK = 120 where SKROT = 'pcz' and ID_ARTYKULU = {}", traded.article);
        }
        for (const Paper& paper : papers)
            for (const Way& way : ways) {
                trade.begin(paper);
                (trade.*way.take)();
                EXPECT_EQ(quantityIn(trade.stored()), quantityIn(expected(traded, paper, way)))
                    << traded.name << ", " << paper.name << ": " << way.name;
            }
    }
}

TEST(SameUnit, OnEveryWay)
{
    for (const Goods& traded : goods) {
        Trade trade(traded);
        for (const Paper& paper : papers)
            for (const Way& way : ways) {
                trade.begin(paper);
                (trade.*way.take)();
                EXPECT_EQ(trade.stored(), expected(traded, paper, way)) << traded.name << ", " << paper.name << ": " << way.name;
            }
    }
}
