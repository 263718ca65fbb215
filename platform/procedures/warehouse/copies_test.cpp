// What a copy has of its original, road by road.
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Copies : CheckedCompany {
    InvoiceClerk biller{db};
    const std::string details = detailsOf("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO");

    // Gives the only position something in each column that copies take.
    void describe(ref position)
    {
        std::string changes;
        for (const std::string& column : split(replaced(details, " ", ""), ','))
            changes += (changes.empty() ? "" : ", ") + column + " = '7'";
        updatePosition(position, changes);
    }
    // The columns that the newest position has not taken over from it.
    std::string lost(ref original, const std::string& columns)
    {
        std::string names;
        for (const std::string& column : split(replaced(columns, " ", ""), ','))
            if (!db.value<bool>("select " + column + " = (select " + column
                                    + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                      " order by ID_POZ_DOK_MAG desc limit 1",
                                original))
                names += (names.empty() ? "" : " ") + column;
        return names;
    }
    ref invoiceLike(const Terms& terms)
    {
        const ref id = biller.open(terms);
        describe(biller.add(id, {cement, 2, 19}));
        biller.approve(id);
        return id;
    }
    // Of ten bags at 20.00, for a customer whose usual discount is 5 %.
    struct Ordered {
        ref order, invoice;
    };
    Ordered invoiceOrdered(decimal discount)
    {
        db.execute("update KONTRAHENT set DOMYSLNY_RABAT = -5 where ID_KONTRAHENTA = {}", customer);
        const Ordered made{order({{cement, 10, 20}}), biller.open({.discount = -5})};
        db.execute("update POZYCJA_ZAMOWIENIA set NARZUT = {} where ID_ZAMOWIENIA = {}", discount, made.order);
        db.call("WU_SumujZamowienie", made.order);
        db.call("WU_RealizacjaZamowieniawCalosci", show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA = {}", made.order), made.invoice,
                company, mainWarehouse, administrator);
        biller.approve(made.invoice);
        return made;
    }
    std::string worth(ref invoice)
    {
        return show("select WARTOSC_NETTO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice);
    }
};
}

TEST_F(Copies, WhatIsSoldTogetherIsDueOnce)
{
    db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, RODZAJ, ILOSC, ILOSC_WIAZ) values ({}, {}, 'T', 1, 3)", paint,
               cable);
    const ref complete = biller.invoice({{paint, 2}, {cable, 6}}), lacking = biller.invoice({{paint, 2}, {cable, 1}});
    const auto due = [&](ref source) {
        const ref copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, source, TODAY());
        return show("select id_art, ilosc_wiaz from dbo.HX_Func_PodajArtykulyWiazane(2, {})", copy);
    };
    EXPECT_EQ(due(complete) + " " + due(lacking), sqlText(" {}|5", cable));
}

TEST_F(Copies, OfWhatWasOrderedGetTheUsualDiscountOnce)
{
    const auto [ordered, invoice] = invoiceOrdered(-5);
    const ref first = biller.documents(invoice)[0], issued = idFrom("HX_PowielDokMagazynowy", company, first, TODAY(), administrator);
    std::vector<ref> copies{biller.open({.discount = -5}), idFrom("HX_PowielDokHandl", mainWarehouse, administrator, invoice, TODAY())};
    db.call("QZ_DolaczWZdoDokumentuHandlowego", copies[0], issued, administrator);
    for (auto [kind, source] : {std::pair("ZAM", ordered), {"DM", first}, {"DH", invoice}}) {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", kind, source, administrator, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   MarkKind::clipboardRows, administrator);
        copies.push_back(biller.open({.discount = -5}));
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", "DH", copies.back(), administrator, 0, 0, 0, 0);
    }
    for (ref copy : copies) {
        constexpr int firstNew = 1;
        db.call("HX_RabatDokumentuNaPozycje", copy, 0, -5, firstNew);  // as the form does with each new position
        biller.approve(copy);
        EXPECT_EQ(worth(copy), "190");
    }
}

TEST_F(Copies, OfWhatWasOrderedAndPartlyGivenBackGetTheUsualDiscountOnceToo)
{
    const ref first = invoiceOrdered(-5).invoice;
    const ref issued = biller.documents(first)[0];
    biller.remove(first, true);
    const ref givenBack = idFrom("HX_DodajKorekteDokMag", issued, TODAY(), administrator, 0);
    setQuantity(positions(givenBack)[0], 8);
    db.call("HX_ZatwierdzKorekteDokMag", givenBack, TODAY(), "", "", administrator);

    const ref invoice = biller.invoiceOf({givenBack}, {.discount = -5}),
              copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, invoice, TODAY());
    biller.approve(copy);
    EXPECT_EQ(worth(invoice) + " " + worth(copy), "152 152");
    const ref issuedAnew = biller.documents(copy)[0];
    biller.remove(copy, true);
    EXPECT_EQ(worth(biller.invoiceOf({issuedAnew}, {.discount = -5})), "152");
}

TEST_F(Copies, OfAnInvoiceCostWhatWasAgreedForItsOrder)
{
    for (auto [agreed, expected] : {std::pair(0, "200"), {-5, "190"}, {-20, "160"}}) {
        const ref invoice = invoiceOrdered(agreed).invoice,
                  copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, invoice, TODAY());
        biller.approve(copy);
        for (ref id : {invoice, copy}) EXPECT_EQ(worth(id), expected);
    }
}

TEST_F(Copies, ASerialInvoiceLendsThePackagingOfItsGoods)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'OpakowaniaPowiazane', 'Tak')");
    const ref pattern = biller.invoice({{bricks, 800}}, {.registration = invoices::pattern});
    db.run(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY()}));
    EXPECT_EQ(show("select d.FLAGA_STANU, p.ID_ARTYKULU, p.OPAKOWANIA_WYDANO from DOKUMENT_MAGAZYNOWY d"
                   " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
                   " where d.ID_RO is not null and d.DATA = {}",
                   TODAY()),
              sqlText("0|{}|2", pallet));
}

TEST_F(Copies, TakeOverAllThatDescribesAPositionButWhatTheyName)
{
    const std::string batch = "NR_SERII DATA_WAZNOSCI",
                      receiptOnly = "AKT_CEN_PRZY_DOSTAWIE CN_SPRZ_PZ CB_SPRZ_PZ CENA_N_KGO CENA_B_KGO AKCYZA";
    const auto described = [&](ref type) {
        const ref document = open(type);
        describe(add(document, {cement, 2}));
        approve(document);
        return document;
    };
    const auto duplicate = [&](ref document) { db.call("HX_PowielDokMagazynowy", company, document, TODAY(), administrator); };
    struct Road {
        const char* name;
        std::function<ref()> original;  // answers its document
        std::function<void(ref)> copy;
        std::string lost;
        bool invoice = false;
    };
    const Road roads[] = {
        {"duplicated issue", [&] { return described(type::WZ); }, duplicate, batch},
        {"duplicated receipt", [&] { return described(type::PZ); }, duplicate, batch},
        {"transfer", [&] { return described(type::MW); }, [](ref) {}, "OPIS_CENY " + receiptOnly},
        {"moved receipt", [&] { return described(type::PZ); },
         [&](ref document) {
             mark(MarkKind::warehouseDocuments, document);
             db.call("HX_RealizujPZnaMM", company, mainWarehouse, type::WZ, TODAY(), MarkKind::warehouseDocuments, administrator, customer);
         },
         "OPIS_CENY " + receiptOnly},
        {"duplicated invoice", [&] { return invoiceLike({}); },
         [&](ref id) { db.call("HX_PowielDokHandl", mainWarehouse, administrator, id, TODAY()); }, batch, true},
        {"serial invoice", [&] { return invoiceLike({.registration = invoices::pattern}); },
         [&](ref id) { db.run(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = id, .day = TODAY()})); }, batch, true},
    };
    for (const Road& road : roads) {
        const ref document = road.original();
        const ref original = road.invoice ? biller.positions(document)[0] : positions(document)[0];
        road.copy(document);
        EXPECT_EQ(lost(original, details), road.lost) << road.name;
    }
}
