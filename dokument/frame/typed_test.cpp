// Whoever could not type a value cannot bring it in another way: each guarded field, on each road, by a user who has every right but that
// one. A new road is a line in `roads` or `copies`; a new field of a header or a register is found in the table of guarded columns.
#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/retail.hpp"
#include "dokument/vat.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/articles/exchange.hpp"
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors.hpp"
#include <filesystem>
#include <gmock/gmock.h>
#include <unistd.h>

using namespace sample;

namespace {

// A price and a discount that nobody would propose.
struct Brought {
    decimal net = 1, discount = 0;
};

struct Trade : AtDesk {
    Clerk clerk{db};
    InvoiceClerk biller{db};
    ref kind = type::WZ;  // of the warehouse documents
    Brought brought;

    void loginWithout(text right)
    {
        db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", guest);
        for (const Right& each : allRights())
            if (!same(each.code, right)) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, each.code);
        desk.loginAs(guest);
    }
    void mark(int32 kindOfMarks, ref id)
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", kindOfMarks, id, guest);
    }
    // A document of the administrator's at that price, and an open one of the guest's.
    ref original()
    {
        const ref id = clerk.document(kind, {{paint, 1, brought.net}});
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT = {} where ID_DOK_MAGAZYNOWEGO = {}", brought.discount, id);
        return id;
    }
    ref originalInvoice()
    {
        const ref id = biller.invoice({{paint, 1, brought.net}});
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT = {} where ID_DOK_HANDLOWEGO = {}", brought.discount, id);
        return id;
    }
    ref document() { return clerk.open(kind, {.user = guest}); }
    ref invoice() { return biller.open({.user = guest}); }

    void fromCollector(ref onto, int32 family)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), family, guest);
        mark(MarkKind::articles, paint);
        db.call("HX_ArtykulyNaPozycjeBufora", buffer, "s", int32(MarkKind::articles), guest);
        db.execute(
            "update BUFOR_POZYCJA set ILOSC = 1, DO_ROZLICZENIA = 1, CENA_NETTO = {}, CENA_BRUTTO = {}, RABAT = {} where ID_BUFORA = {}",
            brought.net, brought.net * 1.23, brought.discount, buffer);
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .buffer = buffer,
                                       .document = onto,
                                       .family = family,
                                       .day = TODAY(),
                                       .user = guest,
                                       .ownPrices = true}));
    }
    void collected() { fromCollector(document(), 1); }
    void collectedOnInvoice() { fromCollector(invoice(), 4); }

    void fromClipboard(text onto, ref document)
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DM", original(), guest, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   MarkKind::clipboardRows, guest);
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", onto, document, guest, 0, 0, 0, 0);
    }
    void pasted() { fromClipboard("DM", document()); }
    void pastedOnInvoice() { fromClipboard("DH", invoice()); }

    std::vector<ForeignPosition> file()
    {
        return {{.INDEKS_KATALOGOWY = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", paint),
                 .ILOSC = 1,
                 .CENA_NETTO = brought.net,
                 .RABAT = brought.discount}};
    }
    void imported()
    {
        const ref id = document();
        desk.run([&] { addPositions(id, file()); });
    }
    void importedOnInvoice()
    {
        const ref id = invoice();
        desk.run([&] { addInvoicePositions(id, file()); });
    }
    void importedOnPurchase()
    {
        const ref id = biller.open({.type = type::FZ, .contractor = supplier, .user = guest});
        desk.run([&] { addInvoicePositions(id, file()); });
    }
    void exchange(void (*window)(), ref id, const std::string& file)
    {
        desk.open([=] {
            DOKMAG.read(id);
            window();
        });
        desk.fill("Plik z pozycjami", file);
        desk.key(Key::F10);
    }
    void fromOldProgram()
    {
        const auto file = (std::filesystem::temp_directory_path() / ("typed" + std::to_string(getpid()) + ".dbf")).string();
        exchange(EksportDoPeltraDos, original(), file);
        desk.answer("wyeksportowane");
        exchange(ImportZPeltraDos, document(), file);
        desk.answer("Czy aktualizować ceny sprzedaży?", "Nie");
        std::filesystem::remove(file);
    }

    void duplicated() { db.call("HX_PowielDokMagazynowy", company, original(), TODAY(), guest); }
    void duplicatedInvoice() { db.call("HX_PowielDokHandl", mainWarehouse, guest, originalInvoice(), TODAY()); }

    ref order()
    {
        const bool bought = kind == type::PZ;
        const ref id = db.value<ref>(call(WU_DodajZamowienie{.company = company,
                                                             .contractor = bought ? supplier : customer,
                                                             .warehouse = mainWarehouse,
                                                             .side = bought ? 2 : 1,
                                                             .day = TODAY(),
                                                             .user = guest,
                                                             .basis = "Netto"}));
        db.run(call(WU_DodajPozycjeZamowienia{.order = id,
                                              .article = paint,
                                              .vatCode = "23",
                                              .ordered = 1,
                                              .net = brought.net,
                                              .gross = brought.net * 1.23,
                                              .factor = 1,
                                              .unit = "szt",
                                              .discount = std::fabs(brought.discount),
                                              .discountSign = orderDiscountSign(brought.discount),
                                              .priceSource = brought.net == 100 ? "k" : "m"}));
        db.execute("update ZAMOWIENIE set FLAGA_STANU = 0, SEMAFOR = null where ID_ZAMOWIENIA = {}", id);
        return id;
    }
    void realize(ref ordered, ref onto, bool onInvoice = true)
    {
        db.call("WU_ZablokujZamowienieDoRealizacji", ordered, guest);
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = ZAMOWIONO where ID_ZAMOWIENIA = {}", ordered);
        mark(201, db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", ordered));
        Value message;
        db.run(onInvoice
                   ? sqlText("call QZ_RealizacjaZamowien({}, {}, 's', {}, {}, 'Netto', {}, {}, {}, &message[OUT])", onto, ordered, TODAY(),
                             customer, company, mainWarehouse, guest)
                   : sqlText("call WU_DodajPozycjeZamowieniaNaDok({}, {}, {}, 1, 1, {}, &message[OUT])", ordered, onto, TODAY(), guest),
               [&](text) { return &message; });
        if (!textOf(message).empty()) throw Refusal(textOf(message));
    }
    void ordered() { realize(order(), invoice()); }
    void orderedOnDocument() { realize(order(), document(), false); }
    void issuedFromReceipt()
    {
        mark(MarkKind::warehouseDocuments, clerk.receipt({{paint, 1}}));
        db.call("HX_RealizujPZnaMM", company, mainWarehouse, type::WZ, TODAY(), int32(MarkKind::warehouseDocuments), guest, customer);
    }

    void changedTogether()
    {
        const ref id = invoice(), position = biller.add(id, {paint});
        const bool price = brought.discount == 0;
        desk.run([&] {
            db.call("HX_GrupowaZmianaCenyPozycji", price ? "cena" : "rabat", price ? brought.net : brought.discount, guest, id,
                    int32(MarkKind::allCommercialPositions), "Netto");
        });
        EXPECT_GT(position, 0);
    }

    // The newest position, or the refusal.
    std::string taken(void (Trade::*road)())
    {
        const auto newest = [&] {
            return db.value<ref>("select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {}", paint);
        };
        const ref before = newest();
        std::string why;
        try {
            (this->*road)();
        } catch (const std::runtime_error& refusal) {
            why = refusal.what();
        }
        for (; !desk.question().empty(); desk.answer("")) why += desk.question();
        if (contains(why, "otrzebne uprawnienie")) return "refused";
        if (!why.empty()) return why;
        if (newest() == before) return "nothing";
        return shown(db.query("select CENA_NETTO, RABAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", newest()));
    }
};

enum Onto { warehouseSale = 1, warehousePurchase = 2, sale = 4 };
constexpr struct {
    text name;
    void (Trade::*take)();
    int onto;
} roads[] = {
    {"collector", &Trade::collected, warehouseSale | warehousePurchase},
    {"collector on an invoice", &Trade::collectedOnInvoice, sale},
    {"clipboard", &Trade::pasted, warehouseSale | warehousePurchase},
    {"clipboard on an invoice", &Trade::pastedOnInvoice, sale},
    {"file", &Trade::imported, warehouseSale | warehousePurchase},
    {"file on an invoice", &Trade::importedOnInvoice, sale},
    {"file of the old program", &Trade::fromOldProgram, warehouseSale | warehousePurchase},
    {"duplicate", &Trade::duplicated, warehouseSale | warehousePurchase},
    {"duplicated invoice", &Trade::duplicatedInvoice, sale},
    {"group change", &Trade::changedTogether, sale},
};

const struct {
    text right;
    int onto;
    Brought brought;
    text typed, proposed;
} fields[] = {
    {"ArtykCenESDok", warehouseSale | sale, {1, 0}, "1|0", "100|0"},
    {"ArtykCenEZDok", warehousePurchase, {1, 0}, "1|0", "60|0"},
    {"DokHandlEdytRabatPoz", sale, {100, -50}, "100|-50", "100|0"},
};

TEST(CouldHaveTyped, PricesAndDiscountsHoldOnlyFromWhoCouldTypeThem)
{
    for (const auto& field : fields)
        for (const auto& road : roads) {
            if (!(road.onto & field.onto)) continue;
            for (const text missing : {text(), field.right}) {
                SCOPED_TRACE(std::string(field.right) + ", " + std::string(road.name) + (missing.empty() ? ", may" : ", may not"));
                Trade trade;
                trade.kind = field.onto == warehousePurchase ? type::PZ : type::WZ;
                trade.brought = field.brought;
                trade.loginWithout(missing);
                const std::string taken = trade.taken(road.take);
                if (missing.empty()) EXPECT_EQ(taken, field.typed);
                else EXPECT_THAT(taken, testing::AnyOf(std::string(field.proposed), "refused"));
            }
        }
}

TEST(CouldHaveTyped, GoodsWithoutAListPriceAreNotGivenAwayAndTheProgramNeedsNoRight)
{
    constexpr struct {
        text name;
        void (Trade::*take)();
        text missing, taken;
    } ways[] = {
        {"collector", &Trade::collected, "ArtykCenESDok", "refused"},
        {"clipboard", &Trade::pasted, "ArtykCenESDok", "refused"},
        {"file", &Trade::imported, "ArtykCenESDok", "refused"},
        {"duplicate", &Trade::duplicated, "ArtykCenESDok", "refused"},
        {"issue of what has come", &Trade::issuedFromReceipt, "ArtykCenESDok", "0|0"},
        {"clipboard, without the right to discounts", &Trade::pastedOnInvoice, "DokHandlEdytRabatPoz", "1|0"},
        {"duplicate, without the right to discounts", &Trade::duplicatedInvoice, "DokHandlEdytRabatPoz", "1|0"},
    };
    for (const text change : {"update CENA_ARTYKULU set CENA_NETTO = 0, CENA_BRUTTO = 0", "delete from CENA_ARTYKULU"})
        for (const auto& way : ways) {
            if (startsWith(change, "delete") && way.take == &Trade::collected) continue;  // says that there is no price
            SCOPED_TRACE(std::string(way.name) + ", " + std::string(change));
            Trade trade;
            trade.db.execute(std::string(change) + " where ID_ARTYKULU = {}", paint);
            trade.loginWithout(way.missing);
            EXPECT_EQ(trade.taken(way.take), way.taken);
        }
}

TEST(CouldHaveTyped, ASuppliersDiscountStaysInThePriceForWhoeverMayTypeOnlyThat)
{
    Trade trade;
    trade.brought = {80, -50};
    trade.loginWithout("DokHandlEdytRabatPoz");
    EXPECT_EQ(trade.taken(&Trade::importedOnPurchase), "40|0");
}

TEST(CouldHaveTyped, ATemplateKeepsItsPricesForWhoeverMakesADocumentOfIt)
{
    Trade trade;
    const ref made = trade.biller.invoice({{paint, 1, 80}}, {.registration = invoices::pattern});
    trade.loginWithout("ArtykCenESDok");
    const ref copy = trade.db.value<ref>("call HX_PowielDokHandl({}, {}, {}, {})", mainWarehouse, guest, made, TODAY());
    EXPECT_EQ(shown(trade.db.query("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", copy)), "80");
}

TEST(CouldHaveTyped, APriceThatMayBeChosenFromTheListStands)
{
    constexpr decimal wholesale = 90;
    for (void (Trade::*const road)() : {&Trade::pasted, &Trade::imported, &Trade::duplicated, &Trade::duplicatedInvoice}) {
        Trade trade;
        trade.brought = {wholesale, 0};
        trade.loginWithout("ArtykCenESDok");
        EXPECT_EQ(trade.taken(road), "90|0");
    }
}

TEST(CouldHaveTyped, AnotherPriceOfTheListBringsNoDiscountOfAPersonsOntoAnOrder)
{
    Trade trade;
    trade.db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST)"
                     " values ({}, {}, 2, 88, 108.24, -10)",
                     customer, paint);
    trade.brought = {100, 0};
    trade.loginWithout("DokHandlEdytRabatPoz");
    EXPECT_EQ(trade.taken(&Trade::ordered), "100|0");
}

TEST(CouldHaveTyped, WhatAnOrderSaysHoldsOnItsDocumentsWhoeverHasTypedIt)
{
    for (const auto& field : fields)
        for (const auto& [take, onto] :
             {std::pair{&Trade::ordered, +sale}, {&Trade::orderedOnDocument, warehouseSale | warehousePurchase}}) {
            if (!(field.onto & onto)) continue;
            SCOPED_TRACE(std::string(field.right) + (onto == sale ? " on an invoice" : " on a warehouse document"));
            Trade trade;
            trade.kind = field.onto == warehousePurchase ? type::PZ : type::WZ;
            trade.brought = field.brought;
            trade.loginWithout(field.right);
            EXPECT_EQ(trade.taken(take), field.typed);
        }
}

// --- What nobody has typed now. Whoever lacks each of these rights gets the terms that everybody gets.
struct ProgramsOwn : Trade {
    ProgramsOwn()
    {
        db.execute("update KONTRAHENT set DOMYSLNY_RABAT = -5 where ID_KONTRAHENTA = {}", customer);
        db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST)"
                   " values ({}, {}, 2, 88, 108.24, -10)",
                   customer, paint);
        db.execute("update ARTYKUL set PROMOCJA_OD = {}, PROMOCJA_DO = {}, CENA_PROMOCJI_N = 15, CENA_PROMOCJI_B = 18.45"
                   " where ID_ARTYKULU = {}",
                   TODAY(), TODAY(), cement);
    }
    void loginWithoutAny()
    {
        loginWithout("");
        for (const text right : {"ArtykCenESDok", "ArtykCenEZDok", "CenyDokMagWgCenZak", "KorDokHandlCena", "DokHandlEdytRabat",
                                 "DokHandlEdytRabatPoz", "ZamNagEdytRabat"})
            db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA = {} and KOD = {}", guest, right);
        forgetRights();
        biller.worksAs = guest;
    }
    ref discounted() { return biller.open({.discount = -5, .user = guest}); }

    void unpricedFile()
    {
        const ref sold = discounted();
        desk.run([&] {
            for (const ref article : {paint, cement, transport})
                addInvoicePositions(
                    sold, std::vector<ForeignPosition>{{.INDEKS_KATALOGOWY = db.value<std::string>(
                                                            "select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", article),
                                                        .ILOSC = 2}});
        });
    }
    void pastedFromReceipt()
    {
        kind = type::PZ;
        fromClipboard("DH", discounted());
    }
    void orderedAndSold()
    {
        const ref id = db.value<ref>(call(WU_DodajZamowienie{.company = company,
                                                             .contractor = customer,
                                                             .warehouse = mainWarehouse,
                                                             .side = 1,
                                                             .day = TODAY(),
                                                             .user = guest,
                                                             .basis = "Netto"}));
        db.call("WU_DodajAsortymentNaZam", id, guest, paint, 0, TODAY(), 2);
        db.execute("update ZAMOWIENIE set FLAGA_STANU = 0, SEMAFOR = null where ID_ZAMOWIENIA = {}", id);
        realize(id, invoice());
    }
    void typedByAColleagueAndSold()
    {
        ref id;
        {
            const WorkingAs salesman{administrator};
            brought = {70, -20};
            id = order();
        }
        realize(id, invoice());
    }
    void invoicedIssue()
    {
        const ref issued = clerk.issue({{paint, 1, 77}});
        biller.invoiceOf({issued}, {.user = guest});
    }
    void advanceAndFinal()
    {
        const ref first = biller.advance({{paint, 1, 77}}, 20);
        biller.finalInvoice(first);
    }
    void corrected()
    {
        const ref sold = originalInvoice();
        const ref correction = biller.correct(sold, guest);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 0 where ID_DOK_HANDLOWEGO = {}", correction);
        biller.approve(correction);
    }
    void transferred()
    {
        clerk.worksAs = guest;
        clerk.transfer({{cement, 120}}, {.user = guest});
    }
    void packagingKept()
    {
        const ref lent = clerk.document(type::RO, {{pallet, 5}});
        mark(MarkKind::warehouseDocuments, lent);
        db.run(call(HX_PZdlaRO{.company = company,
                               .warehouse = mainWarehouse,
                               .user = guest,
                               .marks = MarkKind::warehouseDocuments,
                               .day = TODAY(),
                               .quantity = HX_PZdlaRO::ofDocuments,
                               .invoicesFollow = true,
                               .mode = "Netto"}));
        clerk.receipt({{palletGoods, 5}});
        db.run(call(HX_FakturadlaRO{.company = company,
                                    .warehouse = mainWarehouse,
                                    .user = guest,
                                    .marks = MarkKind::warehouseDocuments,
                                    .day = TODAY(),
                                    .mode = "Netto"}));
    }
    std::string made(void (ProgramsOwn::*way)())
    {
        const ref before = db.value<ref>("select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO");
        (this->*way)();
        return shown(db.query("select ID_ARTYKULU, RODZAJ_POZYCJI, ILOSC, CENA_NETTO, CENA_BRUTTO, RABAT, RABAT2, ZNACZNIK_CENY"
                              " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG > {} order by ID_POZ_DOK_MAG",
                              before));
    }
};

TEST(CouldHaveTyped, WhatNobodyTypesNeedsNoRight)
{
    constexpr struct {
        text name;
        void (ProgramsOwn::*take)();
    } ways[] = {
        {"file without prices", &ProgramsOwn::unpricedFile},
        {"clipboard of a receipt", &ProgramsOwn::pastedFromReceipt},
        {"order at list prices", &ProgramsOwn::orderedAndSold},
        {"order of a colleague", &ProgramsOwn::typedByAColleagueAndSold},
        {"invoice over a WZ", &ProgramsOwn::invoicedIssue},
        {"advance", &ProgramsOwn::advanceAndFinal},
        {"correction", &ProgramsOwn::corrected},
        {"transfer", &ProgramsOwn::transferred},
        {"packaging", &ProgramsOwn::packagingKept},
    };
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        std::string usual;
        {
            ProgramsOwn trade;
            trade.loginWithout("");
            usual = trade.made(way.take);
        }
        EXPECT_NE(usual, "");
        ProgramsOwn trade;
        trade.loginWithoutAny();
        EXPECT_EQ(trade.made(way.take), usual);
    }
}

TEST(CouldHaveTyped, GroupChangesAskForEachWarehouse)
{
    Trade trade;
    const ref elsewhere = trade.clerk.article("Papa", "Towar", secondWarehouse);
    trade.clerk.receipt({{elsewhere, 5}}, {.warehouse = secondWarehouse});
    trade.loginWithout("ArtykCenESDok");
    trade.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'ArtykCenESDok', {})", guest, mainWarehouse);
    forgetRights();
    const ref sold = trade.invoice();
    const auto change = [&] {
        trade.db.call("HX_GrupowaZmianaCenyPozycji", "cena", 1, guest, sold, int32(MarkKind::allCommercialPositions), "Netto");
    };
    trade.biller.add(sold, {paint});
    EXPECT_NO_THROW(change());
    trade.biller.add(sold, {elsewhere});
    EXPECT_THAT(change, testing::ThrowsMessage<Refusal>(testing::HasSubstr("Potrzebne uprawnienie")));
}

TEST(CouldHaveTyped, AContractorWhoComesBackFindsThePricesThatWereApprovedForHim)
{
    Trade trade;
    const ref issued = trade.clerk.issue({{paint, 1, 80}});
    trade.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZNACZNIK_CENY = 'k' where ID_DOK_MAGAZYNOWEGO = {}", issued);
    trade.clerk.change(issued);
    std::string prices;
    for (const ref contractor : {regularCustomer, customer}) {
        trade.db.call("WU_UstawCenyAktualneDM_DH", issued, administrator, 1, 0, contractor);
        prices +=
            shown(trade.db.query("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", issued)) + " ";
    }
    EXPECT_EQ(prices, "90 80 ");
}

TEST(CouldHaveTyped, RealizedPositionsAreNotPricedAnewWithoutTheirRight)
{
    for (const text missing : {text("EZamPozZ"), text()}) {
        Trade trade;
        const ref ordered = trade.clerk.order({{paint, 1, 80}});
        trade.db.execute("update POZYCJA_ZAMOWIENIA set ZREALIZOWANO = ZAMOWIONO where ID_ZAMOWIENIA = {}", ordered);
        trade.loginWithout(missing);
        trade.db.call("WU_UstawCenyAktualne", ordered, guest, 233);
        EXPECT_EQ(shown(trade.db.query("select CENA_NETTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", ordered)),
                  missing.empty() ? "100" : "80");
    }
}

TEST(CouldHaveTyped, AFileAddsNoUnitAndNoCategoryWithoutTheirRights)
{
    const auto taken = [](text missing, text unit) {
        Trade trade;
        trade.loginWithout(missing);
        trade.db.run(call(WU_ArtykulZPlikuWymiany{.company = company,
                                                  .warehouse = mainWarehouse,
                                                  .TOW_USL = 1,
                                                  .NAZWA_ART = "Papa",
                                                  .NR_KATAL = "PAPA",
                                                  .JEDN_M = unit,
                                                  .NAZWA_KAT = "Dachy"}));
        return trade.db.value<int>("select count(*) from KATEGORIA_ARTYKULU where NAZWA = 'Dachy'");
    };
    EXPECT_EQ(taken("", "rolka"), 1);
    EXPECT_EQ(taken("Konfig", "szt"), 0);
    EXPECT_THAT([&] { taken("DJedMiar", "rolka"); }, testing::ThrowsMessage<Refusal>(testing::HasSubstr("rolka")));
}

// --- Copies of whole records. Each makes the original `unusual` first and answers the copy, which may still be in its form.
struct Copies : Trade {
    std::function<void()> makeUnusual;
    ref newest(text table)
    {
        return db.value<ref>("select max(" + std::string(findTable(table)->id()->name) + ") from " + std::string(table));
    }
    ref ofDocument(ref source)
    {
        makeUnusual();
        db.call("HX_PowielDokMagazynowy", company, source, TODAY(), guest);
        return newest("DOKUMENT_MAGAZYNOWY");
    }
    ref ofInvoice(ref source)
    {
        makeUnusual();
        return db.value<ref>("call HX_PowielDokHandl({},{},{},{})", mainWarehouse, guest, source, TODAY());
    }
    ref throughFile(ref source)
    {
        makeUnusual();
        const auto file = (std::filesystem::temp_directory_path() / ("typed" + std::to_string(getpid()) + ".xml")).string();
        mark(MarkKind::commercialDocuments, source);
        for (void (*way)(XmlDocuments) : {XMLEXPORT, XMLIMPORT}) {
            desk.open([=] { way(XmlDocuments::commercial); });
            desk.answerWith(file);
            if (way == XMLIMPORT) desk.answer("są już w programie", "Tak");
            desk.answer(way == XMLEXPORT ? "Zapisano plik" : "Zaimportowano dokumentów: 1");
        }
        std::filesystem::remove(file);
        return newest("DOKUMENT_HANDLOWY");
    }
    ref ofOrder(ref source)
    {
        makeUnusual();
        db.call("WU_PowielZamowienia", company, mainWarehouse, guest, source, false);
        return newest("ZAMOWIENIE");
    }
    void inList(void (*list)(), text name)
    {
        desk.open(list);
        desk.choose(name);
        makeUnusual();
        desk.key(Key::Shift + Key::Insert);
    }
    ref ofContractor(ref)
    {
        inList([] { KONTRAHENT_BRW(); }, "Dom i Ogród");
        return newest("KONTRAHENT");
    }
    ref ofArticle(ref)
    {
        inList([] { ARTYKUL_BRW(); }, "Farba akrylowa");
        return newest("ARTYKUL");
    }
    ref sourceIn(text table)
    {
        if (table == "DOKUMENT_MAGAZYNOWY") return clerk.issue({{paint}}, {.day = TODAY() - 3});
        if (table == "DOKUMENT_HANDLOWY") return biller.invoice({{paint}}, {.day = TODAY() - 3});
        if (table == "ZAMOWIENIE") return clerk.order({{paint}});
        return table == "KONTRAHENT" ? regularCustomer : paint;
    }
};

constexpr struct {
    text name, table;
    ref (Copies::*copy)(ref source);
} copies[] = {
    {"duplicated document", "DOKUMENT_MAGAZYNOWY", &Copies::ofDocument}, {"duplicated invoice", "DOKUMENT_HANDLOWY", &Copies::ofInvoice},
    {"invoice from a file", "DOKUMENT_HANDLOWY", &Copies::throughFile},  {"duplicated order", "ZAMOWIENIE", &Copies::ofOrder},
    {"copied contractor", "KONTRAHENT", &Copies::ofContractor},          {"copied article", "ARTYKUL", &Copies::ofArticle},
};

// What stands in the original, where 3 or "EUR" would not do.
std::string unusualIn(text column, bool number)
{
    constexpr std::pair<text, text> values[] = {
        {"FORMA_PLATNOSCI", "'przedpłata'"}, {"TERMIN_PLAT", "99999"}, {"TRYBREJESTRACJI", "0"}, {"ID_CENY_DOM", "2"},
        {"ID_TABELI_ODSETEK", "2"},          {"RABAT_NARZUT", "-50"},  {"NARZUT_RABAT", "-50"}};
    for (const auto& [known, value] : values)
        if (known == column) return std::string(value);
    return startsWith(column, "DATA") ? std::string(column) + " - 1" : number ? "3" : "'EUR'";
}

TEST(CouldHaveTyped, NoCopyKeepsWhatItsAuthorCouldNotHaveGiven)
{
    for (const auto& copying : copies)
        for (const GuardedColumns& guarded : guardedColumns()) {
            const bool ofNewToo = guarded.asked == GuardedColumns::always || guarded.asked == GuardedColumns::byItsPicker;
            if (guarded.table != copying.table || !ofNewToo) continue;
            SCOPED_TRACE(std::string(copying.name) + ", " + std::string(guarded.right));
            Copies trade;
            const TableInfo& table = *findTable(guarded.table);
            const std::string key(table.id()->name), from = " from " + std::string(guarded.table) + " where " + key + " = {}";
            const ref source = trade.sourceIn(guarded.table);
            trade.makeUnusual = [&] {
                for (const std::string& column : split(guarded.columns, ' ')) {
                    const bool number = trade.db.value<std::string>("select typeof(" + column + ")" + from, source) != "text";
                    trade.db.execute("update " + std::string(guarded.table) + " set " + column + " = " + unusualIn(column, number)
                                         + " where " + key + " = {}",
                                     source);
                }
            };
            trade.loginWithout(guarded.right);
            const ref before = trade.newest(guarded.table), copy = (trade.*copying.copy)(source);
            ASSERT_GT(copy, before);
            for (const std::string& column : split(guarded.columns, ' '))
                EXPECT_NE(shown(trade.db.query("select " + column + from, copy)), shown(trade.db.query("select " + column + from, source)))
                    << column;
        }
}

// --- Windows where a day or a term stands beside the ordinary forms.
struct Windows : Trade {
    void correction()
    {
        const ref sold = biller.invoice({{paint}});
        desk.open([=] {
            DOKH.read(sold);
            KOREKTA_PRE(insertRecord);
        });
        desk.key(Key::Insert);
    }
    void warehouseCorrection()
    {
        const ref issued = clerk.issue({{paint}});
        desk.open([=] {
            DOKMAG.read(issued);
            KOREKTADOKMAG_PRE();
        });
        desk.key(Key::Insert);
    }
    void deferredReceipts()
    {
        desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::warehouse); });
    }
    void deferredPurchases()
    {
        desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::commercial); });
    }
    void returnedPackaging()
    {
        desk.open([] { ZWROTOPAKOWAN(0, customer, 0); });
    }
    void atDesk() { desk.open(SPRZEDAZDETALICZNA); }
    void taxPoints()
    {
        const ref open = invoice();
        biller.add(open, {paint});
        desk.open([=] {
            date day;
            DOKH.read(open);
            LISTADATVATDLAFAKTURY(changeRecord, {open, TODAY(), TODAY(), TODAY(), "", "s", "FV"}, day);
        });
    }
    void serialDocuments()
    {
        desk.open([] { GENERUJDOKSERYJNE(); });
    }
};

constexpr struct {
    text name;
    void (Windows::*open)();
    text right, control;
} windows[] = {
    {"correction of an invoice", &Windows::correction, "DokHandlEdytDaty", "Data"},
    {"correction of an invoice", &Windows::correction, "DokHandlFormaPlat", "Termin"},
    {"correction of a document", &Windows::warehouseCorrection, "DokMagEdytDaty", "Data"},
    {"deferred receipts", &Windows::deferredReceipts, "DokMagEdytDaty", "Data zatwierdzenia"},
    {"deferred purchases", &Windows::deferredPurchases, "DokHandlEdytDaty", "Data zatwierdzenia"},
    {"returned packaging", &Windows::returnedPackaging, "DokMagEdytDaty", "Data"},
    {"desk", &Windows::atDesk, "DokHandlEdytDaty", "Data"},
    {"desk", &Windows::atDesk, "DokHandlFormaPlat", "Data płat."},
    {"tax points", &Windows::taxPoints, "DokHandlEdytDaty", "Popraw"},
    {"serial documents", &Windows::serialDocuments, "DokHandlEdytDaty", "Data wystawienia"},
};

TEST(CouldHaveTyped, DaysAndTermsAreGreyInEveryWindow)
{
    for (const auto& window : windows)
        for (const text missing : {text(), window.right}) {
            SCOPED_TRACE(std::string(window.name) + ", " + std::string(window.control) + (missing.empty() ? ", may" : ", may not"));
            Windows trade;
            trade.loginWithout(missing);
            (trade.*window.open)();
            EXPECT_EQ(trade.desk.enabled(window.control), missing.empty()) << trade.desk.title() << trade.desk.question();
        }
}

}
