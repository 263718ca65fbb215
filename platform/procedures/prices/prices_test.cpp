#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <fmt/format.h>

using namespace sample;

namespace {
struct Prices : CheckedCompany {
    std::string proposed(ref contractor, bool last = false, bool sale = true)
    {
        return show("select znacznik_ceny, id_ceny, cena_netto, rabat, sym_wal from dbo.HX_Func_PobierzCeneArtKontr({}, 0, {}, {}, 0, {},"
                    " {}, '')",
                    paint, contractor, last, sale, TODAY());
    }
    void setOnPaint(const std::string& changes) { db.execute("update ARTYKUL set " + changes + " where ID_ARTYKULU = {}", paint); }
    void list(ref contractor, int purchase, decimal price, text currency = "")
    {
        db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, SPRZEDAZ_ZAKUP, TRYB, CENA_NETTO, SYM_WAL)"
                   " values ({}, {}, {}, 2, {}, {})",
                   contractor, paint, purchase, price, currency);
    }
};
}

TEST_F(Prices, FromAnotherCurrencyTellTheirRateUnlessTypedByHand)
{
    list(regularCustomer, 0, 19, "EUR");
    const ref wz = open(type::WZ, {regularCustomer});
    const warehouse::Document d = warehouse::openDocument(db, wz);
    warehouse::NewPosition listed = prices::atListPrice(db, d, paint, Quantity::inUsualUnits(1)).value();
    db.atomic([&] {
        warehouse::addPosition(db, d, listed);
        listed.priceSource = "m";
        warehouse::addPosition(db, d, listed);
    });
    EXPECT_EQ(lines(wz, "substr(OPIS_CENY, 1, 17)"), "dla EUR wg kursu ; ");
}

TEST_F(Prices, EachSourceOutranksTheOneBefore)
{
    EXPECT_EQ(proposed(0), "k|1|100|0|");
    EXPECT_EQ(proposed(regularCustomer), "g|0|90|0|");
    db.execute("insert into CENNIK_INDYWIDUALNY (ID_GRUPY, ID_ARTYKULU, TRYB, ID_CENY, UPUST) values (2, {}, 1, 3, -2)", paint);
    EXPECT_EQ(proposed(regularCustomer), "g|0|85|-2|");
    list(regularCustomer, 0, 19, "EUR");
    EXPECT_EQ(proposed(regularCustomer, true), "i|0|19|0|EUR");
    issue({{paint, 1, 77}}, {regularCustomer});
    EXPECT_EQ(proposed(regularCustomer, true), "o|0|77|0|");
    setOnPaint(sqlText("PROMOCJA_OD = {}, PROMOCJA_DO = {}, PROMOCJA_PROCENT = -30", TODAY(), TODAY()));
    EXPECT_EQ(proposed(regularCustomer, true), "p|0|70|0|");

    std::string kinds;
    for (const auto& row : db.call("HX_PobierzWszystkieCenyArtKontr", paint, regularCustomer, 3, TODAY()).rows)
        kinds += textOf(row[7]) + textOf(row[9]) + "*" + textOf(row[6]) + " ";
    EXPECT_EQ(kinds, "3p*1 6i*4.3 5g*1 4g*1 2k*1 1k*1 1k*1 ");

    setOnPaint("WYLACZ_CENY_IND = 1, PROMOCJA_DO = PROMOCJA_DO - 1");
    EXPECT_EQ(proposed(regularCustomer), "k|1|100|0|");
    setOnPaint("ID_CENY_DOM = 0");
    EXPECT_EQ(proposed(regularCustomer), "");
}

TEST_F(Prices, ALastOneLeavesOutWhatTheDocumentGivesAndWhatEndsByItself)
{
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT = -5 where ID_KONTRAHENTA = {}", customer);
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('u', 0, {}, 'OstatCenaDlaKontr', 'Tak')", administrator);
    const struct {
        text source;
        decimal discount;
        text issued, invoiced, withoutDiscount;  // source, price, its own discount and the document's
    } lastSales[] = {
        {"m", -5, "o|77|0|0", "o|77|0|-5", "o|77|-5|0"},   {"m", -7, "o|77|-7|0", "o|77|-7|-5", "o|77|-7|0"},
        {"m", -100, "o|77|0|0", "o|77|0|-5", "o|77|0|0"},  {"o", 0, "o|77|0|0", "o|77|0|-5", "o|77|0|0"},
        {"p", -5, "k|100|0|0", "k|100|0|-5", "k|100|0|0"}, {"i", 0, "k|100|0|0", "k|100|0|-5", "k|100|0|0"},
        {"g", 0, "k|100|0|0", "k|100|0|-5", "k|100|0|0"},
    };
    for (const auto& last : lastSales) {
        updatePosition(positions(issue({{paint, 1, 77}}))[0], sqlText("ZNACZNIK_CENY = {}, RABAT = {}", last.source, last.discount));
        const auto proposedOn = [&](ref document) {
            const auto p = prices::atListPrice(db, warehouse::readDocument(db, document), paint, Quantity::inUsualUnits(1)).value();
            return p.priceSource + fmt::format("|{}|{}|{}", p.price.net, p.discount, p.documentDiscount);
        };
        const std::string name = sqlText("{} {}", last.source, last.discount);
        const ref issued = open(type::WZ);
        EXPECT_EQ(proposedOn(issued), last.issued) << name;
        cancel(issued);
        InvoiceClerk biller(db);
        for (decimal discount : {-5, 0}) {
            const ref invoice = biller.open({.discount = discount});
            biller.add(invoice, {cement});
            EXPECT_EQ(proposedOn(biller.documents(invoice)[0]), discount == 0 ? last.withoutDiscount : last.invoiced) << name;
            biller.cancel(invoice);
        }
        std::string listed;
        for (const prices::Offer& offer :
             prices::offers(db, {.article = paint, .contractor = customer, .day = TODAY(), .lastPriceFirst = true}))
            if (offer.kind == prices::lastPrice) listed = fmt::format("{}|{}", offer.price.net, offer.discount);
        EXPECT_EQ(listed, fmt::format("77|{}", last.discount)) << name << " in the list of prices";
    }
}

TEST_F(Prices, ALastOneBringsNoDiscountTwiceToWhoMayNotTypeOne)
{
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT = -5 where ID_KONTRAHENTA = {}", customer);
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('u', 0, {}, 'OstatCenaDlaKontr', 'Tak')", administrator);
    updatePosition(positions(issue({{paint, 1, 77}}))[0], "RABAT = -5");
    InvoiceClerk biller(db);
    const ref invoice = biller.open({.discount = -5});
    biller.add(invoice, {cement});
    for (text right : {"DDokMag", "DDokHandl"}) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    const ref document = biller.documents(invoice)[0];
    db.atomic([&] {
        const WorkingAs seller{guest};
        warehouse::addPosition(db, warehouse::readDocument(db, document), {.article = paint, .quantity = 1, .price = {77, 94.71}});
    });
    EXPECT_EQ(lines(document, "CENA_NETTO, RABAT"), "20|0; 77|0");
    biller.cancel(invoice);
}

TEST_F(Prices, TheLastOneIsTaxedByThePresentVatCode)
{
    const auto last = [&] {
        return show("select cena_netto, cena_brutto from dbo.HX_Func_PobierzCeneArtKontr({}, 0, {}, 1, 0, 1, {}, '')", paint, customer,
                    TODAY());
    };
    updatePosition(positions(issue({{paint, 1, 77}}))[0], "KOD_VAT = '0', CENA_BRUTTO = 77");
    EXPECT_EQ(last(), "77|94.71") << "sold abroad";
    setOnPaint("VAT_SPRZEDAZY = '8'");
    EXPECT_EQ(last(), "77|83.16");
}

TEST_F(Prices, AreTheSameNetUnderAnotherVatCodeWhicheverSideIsEntered)
{
    const prices::Quotations quotations(db, customer, sqlText("({})", paint));
    for (text mode : {"Netto", "Brutto"})
        for (auto [code, gross] : {std::pair{"23", 123.0}, {"8", 108.0}, {"0", 100.0}}) {
            const auto terms =
                quotations.terms({.contractor = customer, .day = TODAY(), .mode = std::string(mode)}, {.article = paint, .vatCode = code});
            EXPECT_EQ(std::tuple(terms->price.net, terms->price.gross), std::tuple(100, gross)) << mode << code;
        }
}

TEST_F(Prices, APromotionIsDiscountedFurtherOnlyWhereTheArticleSaysSo)
{
    db.execute("insert into CENNIK_INDYWIDUALNY (ID_GRUPY, ID_ARTYKULU, TRYB, ID_CENY, UPUST) values (2, {}, 1, 3, -2)", paint);
    for (int discounted : {0, 1}) {
        setOnPaint(
            sqlText("PROMOCJA_OD = {}, PROMOCJA_DO = {}, PROMOCJA_PROCENT = -30, PROMOCJA_RABAT = {}", TODAY(), TODAY(), discounted));
        EXPECT_EQ(proposed(regularCustomer), discounted ? "p|0|70|-2|" : "p|0|70|0|");
        EXPECT_EQ(proposed(customer), "p|0|70|0|");
    }
}

TEST_F(Prices, APromotionThatIsDearerThanTheCustomersOwnPriceComesAfterIt)
{
    // The group pays 90 for what is listed at 100, unless a list says otherwise. The last sale was at 77.
    const struct {
        int percent, discountable;  // of the promotion
        text listed, price;         // for whom, and at what
        bool lastFirst;
        text proposed;
    } cases[] = {
        {-5, 0, "", "", false, "g|0|90|0|"},
        {-10, 0, "", "", false, "p|0|90|0|"},
        {-5, 0, "", "", true, "p|0|95|0|"},
        {-30, 0, "GRUPY", "90, 110.7, -30, ''", false, "g|0|90|-30|"},
        {-30, 1, "GRUPY", "90, 110.7, -30, ''", false, "p|0|70|-30|"},
        {-5, 0, "KONTRAHENTA", "98, 120.54, 0, ''", false, "p|0|95|0|"},
        {-5, 0, "KONTRAHENTA", "20, 24.6, 0, 'EUR'", false, "i|0|20|0|EUR"},
        {-5, 0, "KONTRAHENTA", "24, 29.52, 0, 'EUR'", false, "p|0|95|0|"},
        {-5, 0, "KONTRAHENTA", "20, 24.6, 0, 'XXX'", false, "p|0|95|0|"},
    };
    const ref last = positions(issue({{paint, 1, 77}}, {regularCustomer}))[0];
    db.execute("update KURS_WALUTY set KURS = 4.3 where SYM_WALUTY = 'EUR'");
    for (const auto& each : cases) {
        for (text list : {"CENNIK_INDYWIDUALNY", "CENNIK_KONTRAHENTA"}) db.execute("delete from " + std::string(list));
        const bool own = each.listed == "KONTRAHENTA";
        if (!each.listed.empty())
            db.run("insert into " + std::string(own ? "CENNIK_KONTRAHENTA" : "CENNIK_INDYWIDUALNY") + " (ID_" + std::string(each.listed)
                   + ", ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST, SYM_WAL) values ("
                   + sqlText("{}, {}, 2, ", own ? regularCustomer : ref(2), paint) + std::string(each.price) + ")");
        setOnPaint(sqlText("PROMOCJA_OD = {}, PROMOCJA_DO = {}, PROMOCJA_PROCENT = {}, PROMOCJA_RABAT = {}", TODAY(), TODAY(), each.percent,
                           each.discountable));
        EXPECT_EQ(proposed(regularCustomer, each.lastFirst), each.proposed) << each.percent << each.listed << each.price;
    }
    db.execute("delete from CENNIK_KONTRAHENTA");
    updatePosition(last, "ZNACZNIK_CENY = 'g'");
    EXPECT_EQ(proposed(regularCustomer, true), "g|0|90|0|") << "a last price that was his group's is not proposed";
}

TEST_F(Prices, AnEmptyCellIsNoPrice)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 0, CENA_BRUTTO = 0 where ID_CENY <> 1");
    EXPECT_EQ(proposed(regularCustomer), "k|1|100|0|");
    db.execute("insert into CENNIK_INDYWIDUALNY (ID_GRUPY, ID_ARTYKULU, TRYB, ID_CENY, UPUST) values (2, {}, 1, 3, -2)", paint);
    list(regularCustomer, 0, 0);
    EXPECT_EQ(proposed(regularCustomer), "k|1|100|0|");
}

TEST_F(Prices, AMarkupCountsAsInTheFormWhicheverWayItComes)
{
    struct Case {
        text mode;
        int onMargin;
        text prices;
    };
    // Paint is bought at 60.00 and 73.80.
    for (auto [mode, onMargin, prices] : {Case{"Netto", 0, "80|98.4"}, {"Brutto", 0, "80|98.4"}, {"Netto", 1, "93.8|98.4"}}) {
        setOnPaint(sqlText("MARZOWY = {}, CENA_ZAKUPU_BRUTTO = 73.8", onMargin));
        db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                   " values ('s', 1, 0, 'AlgOblCenSprz', {})",
                   mode);
        const std::string stored =
            sqlText("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_CENY = 1 and ID_ARTYKULU = {}", paint);
        db.call("HX_GrupowaZmianaCenyArtykulow", "narzut", 33.33, administrator, 1, paint, mode);
        EXPECT_EQ(show(stored), prices) << mode << onMargin;
        db.execute("update CENA_KATEGORII set NARZUT = 33.33 where ID_CENY = 1");
        db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {}", paint);
        db.call("HX_WprowadzCenyDlaArt", paint, db.value<ref>("select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {}", paint), 1);
        EXPECT_EQ(show(stored), prices) << mode << onMargin;
    }
}

TEST_F(Prices, AGroupChangeThatLeftArticlesOutIsRepeatedForThemAlone)
{
    db.execute("delete from ZAZNACZONE");
    for (ref article : {cement, paint}) mark(102, article);
    const std::string stored =
        sqlText("select CENA_NETTO from CENA_ARTYKULU where ID_CENY = 1 and ID_ARTYKULU in ({}, {}) order by 1", cement, paint);
    const auto raise = [&] { return shown(db.call("HX_GrupowaZmianaCenyArtykulow", "procent", 100, administrator, 1, cement, "Netto")); };
    const std::string before = show(stored);
    db.call("HX_KartotekaSemaforUstaw", "artykul", paint, administrator, 2);
    EXPECT_EQ(raise(), "1|Pominięto artykuły, które są właśnie poprawiane:|Farba akrylowa biała 10 l (Administrator)");
    db.call("HX_KartotekaSemaforPoloz", "artykul", paint, administrator);
    EXPECT_EQ(raise(), "1|");
    EXPECT_EQ(before + " " + show(stored), "20; 100 40; 200");
}

TEST_F(Prices, AColumnThatIsComputedNoLongerKeepsWhatItCameTo)
{
    db.execute("update CENA set ID_CENY_ZAL = 1, RODZAJ_ZAL = 0, PROCENT_CENY_ZAL = 50, ZAOKR_CENY_ZAL = 2 where ID_CENY = 2");
    db.execute("update CENA set ID_CENY_ZAL = 0 where ID_CENY = 2");
    EXPECT_EQ(show("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_CENY = 2 and ID_ARTYKULU = {}", paint), "50|61.5");
}

TEST_F(Prices, AComputedPriceStaysWorthWhatItsBaseIsWhateverTheirCurrencies)
{
    struct Case {
        text column, base, own, price;
    };
    for (auto [column, base, own, price] : {Case{"RODZAJ_ZAL = 0, PROCENT_CENY_ZAL = 90", "EUR', 4.3", "', 1", "38.7|47.6|"},
                                            {"RODZAJ_ZAL = 0, PROCENT_CENY_ZAL = 90", "EUR', 4.3", "EUR', 4.4", "9|11.07|EUR"},
                                            {"RODZAJ_ZAL = 1, KWOTA_CENY_ZAL = 2", "EUR', 4.3", "', 1", "45|55.35|"},
                                            {"RODZAJ_ZAL = 2", "', 1", "EUR', 4", "2.5|3.08|EUR"},
                                            {"RODZAJ_ZAL = 2", "EUR', 4.3", "USD', 4", "10.75|13.22|USD"}}) {
        db.run("update CENA set ID_CENY_ZAL = 1, ZAOKR_CENY_ZAL = 2, " + std::string(column) + " where ID_CENY = 2");
        for (auto [id, terms] : {std::pair{1, base}, {2, own}})
            db.run("update CENA_ARTYKULU set CENA_NETTO = 10, CENA_BRUTTO = 12.3, (SYM_WAL, PRZELICZNIK_WAL) = (select '"
                   + std::string(terms) + sqlText(") where ID_CENY = {} and ID_ARTYKULU = {}", id, paint));
        EXPECT_EQ(show("select cena_netto, cena_brutto, sym_wal from dbo.HX_Func_PobierzCeneArtKontr({}, 0, {}, 0, 0, 1, {}, '')", paint,
                       regularCustomer, TODAY()),
                  price)
            << column << base;
    }
}

TEST_F(Prices, ADeliveryMovesTheSamePricesAsTheArticlesForm)
{
    const std::string ofPaint = sqlText(" where ID_ARTYKULU = {}", paint);
    const auto deliver = [&](decimal price) {
        const ref id = open(type::PZ);
        updatePosition(add(id, {paint, 1, price}), "AKT_CEN_PRZY_DOSTAWIE = 1");
        warehouse::approve(db, id, {.prices = warehouse::allPrices});
        return show("select CENA_ZAKUPU_NETTO, C_ZAKUPU_NETTO_WAL from ARTYKUL" + ofPaint) + "; "
               + show("select CENA_NETTO from CENA_ARTYKULU" + ofPaint + " order by ID_CENY");
    };
    db.run("update CENA_ARTYKULU set AKT_CEN_PRZY_DOSTAWIE = 1" + ofPaint);
    db.run("update CENA_ARTYKULU set CENA_NETTO = 20, SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4.3, OBL_WG_CEN_ZAK = 1" + ofPaint
           + " and ID_CENY = 3");
    setOnPaint("SYM_WAL = 'EUR', C_ZAKUPU_NETTO_WAL = 10, C_ZAKUPU_BRUTTO_WAL = 12.3, CENA_ZAKUPU_NETTO = 43");
    EXPECT_EQ(deliver(86), "86|20; 200; 180; 40") << "what is tied to the purchase in euro follows in euro";
    db.run("update CENA_ARTYKULU set CENA_NETTO = 0, CENA_BRUTTO = 0" + ofPaint + " and ID_CENY = 3");
    db.execute("update CENA_KATEGORII set NARZUT = 20");
    EXPECT_EQ(deliver(43), "43|10; 100; 90; 12") << "and is proposed in it";
    setOnPaint("C_ZAKUPU_NETTO_WAL = 0");
    EXPECT_EQ(deliver(43), "43|10; 100; 90; 12") << "nobody has known the price in euro yet";

    // Nobody has priced it yet but in one column.
    setOnPaint("SYM_WAL = '', C_ZAKUPU_NETTO_WAL = 0, CENA_ZAKUPU_NETTO = 0, CENA_ZAKUPU_BRUTTO = 0");
    db.run("update CENA_ARTYKULU set SYM_WAL = '', CENA_NETTO = iif(ID_CENY = 1, 70, 0), CENA_BRUTTO = 0" + ofPaint);
    db.execute("update CENA_KATEGORII set NARZUT = iif(ID_CENY = 2, 20, 0)");
    EXPECT_EQ(deliver(50), "50|0; 70; 60; 0");
}

TEST_F(Prices, APurchaseTakesTheSuppliersListBeforeTheArticlesPrice)
{
    EXPECT_EQ(proposed(supplier, false, false), "k|0|60|0|");
    list(supplier, 1, 15, "EUR");
    list(customer, 1, 58);
    EXPECT_EQ(proposed(supplier, false, false), "i|0|15|0|EUR");
    EXPECT_EQ(shown(db.call("HX_PobierzTop10CenyArtZakupu", paint, company, TODAY())),
              "58|0||0|Budomex|1|6|2|i; 15|0|EUR|0|Cementownia Odra|4.3|6|3|i");
}

TEST_F(Prices, ThePriceIsOfAStorageUnitWhateverUnitIsAsked)
{
    Rows box = db.call("HX_PobierzJednostkeArtykulu", 0, company, screws, "OP");
    ref wz = open(type::WZ), position = add(wz, {screws, 5});
    EXPECT_EQ(show("select cena_netto, jednostka, przelicznik, id_pozycji from dbo.HX_Func_PobierzCeneArtKontr({}, {}, 0, 0, {}, 1, {},"
                   " '')",
                   screws, box.rows.at(0).at(3), wz, TODAY()),
              "0.2|op|100|" + std::to_string(position));
    EXPECT_EQ(shown(db.call("HX_PobierzJednostkeArtykulu", 0, company, cable, "")), "m|1|1|2");
    EXPECT_TRUE(db.call("HX_PobierzJednostkeArtykulu", 0, company, cable, "beczka").empty());
    const auto noted = prices::atListPrice(db, warehouse::openDocument(db, wz), screws, Quantity::kept(200, "beczka"));
    EXPECT_EQ(std::tuple(noted->unit, noted->factor, noted->price.net), std::tuple("szt", 1, 0.2));
}

TEST_F(Prices, PositionsTakeThePresentPricesButKeepTypedOnesUnlessMarked)
{
    issue({{cement, 1, 17}}, {regularCustomer, TODAY() - 1});
    ref wz = open(type::WZ);
    updatePosition(add(wz, {cement, 2}), "PRZELICZNIK = 2");
    ref typed = add(wz, {paint, 1, 95});
    db.call("WU_UstawCenyAktualneDM_DH", wz, administrator, 1, 0, regularCustomer);
    EXPECT_EQ(lines(wz, "CENA_NETTO, CENA_BRUTTO, ZNACZNIK_CENY"), "36|44.28|g; 95|116.85|m");
    mark(11, typed);
    db.call("WU_UstawCenyAktualneDM_DH", wz, administrator, 1, 11);
    db.call("HX_WypelnijCenyArtKontrZOstDok", regularCustomer, 0, 1, wz, "R", TODAY());
    EXPECT_EQ(lines(wz, "CENA_NETTO, OST_CENA_NETTO"), "36|17; 100|0");
}

TEST_F(Prices, SalePricesTypedOnAReceiptBecomeTheDefaultOnes)
{
    ref pz = open(type::PZ), position = add(pz, {screws, 200});
    updatePosition(position, "PRZELICZNIK = 100, CN_SPRZ_PZ = 30, CB_SPRZ_PZ = 36.9");
    mark(11, position);
    db.call("HX_KartotekaSemaforUstaw", "artykul", screws, storeman, 2);  // an open form stops nobody
    db.call("HX_GrupowaZmianaCenyDomPZ", pz, 11, administrator);
    approve(pz);
    db.call("HX_KartotekaSemaforPoloz", "artykul", screws, storeman);
    EXPECT_EQ(show("select * from dbo.HX_Func_PobierzCeneDomSprz({}, 10)", screws), "3|3.7");
}

TEST_F(Prices, APurchaseInACurrencyBearsItsCosts)
{
    ref pz = open(type::PZ);
    db.execute("insert into DOKUMENT_HANDLOWY (TYP_DOKUMENTU, DOK_WAL, SYM_WAL) values ('z', 1, 'EUR')");
    ref invoice = db.lastId();
    updatePosition(add(pz, {paint, 3}), sqlText("CENA_NETTO_WAL = 10, ID_DOK_HANDLOWEGO = {}", invoice));
    updatePosition(add(pz, {cement, 35}), sqlText("CENA_NETTO_WAL = 2, ID_DOK_HANDLOWEGO = {}", invoice));
    db.call("HX_WyliczCenyBazowe", invoice, 0, "Netto", 4, 0);
    EXPECT_EQ(lines(pz, "CENA_NETTO"), "40; 8");
    db.execute("insert into KOSZT_DOK_HANDL (ID_DOKUMENTU_HANDLOWEGO, ILOSC, WARTOSC_NETTO, RODZAJ_KOSZTU) values ({}, 1, 40, 1)", invoice);
    db.call("HX_WyliczCenyBazowe", invoice, positions(pz)[0], "Netto", 4, 1);
    EXPECT_EQ(lines(pz, "CENA_NETTO, CENA_BRUTTO"), "44|54.12; 8.8|10.82");
}

TEST_F(Prices, AColumnInWholeZlotySellsSo)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 9.49, CENA_BRUTTO = 11.67 where ID_CENY = 1 and ID_ARTYKULU = {}", paint);
    EXPECT_EQ(proposed(0), "k|1|9.49|0|");
    db.execute("update CENA set ZAOKR_CENY_ZAL = 0 where ID_CENY = 1");
    EXPECT_EQ(proposed(0), "k|1|9|0|");
}

TEST_F(Prices, PackagingComesBackAtWhatItWentOverFor)
{
    const auto onReturn = [&](ref contractor) {
        const ref ro = open(type::RO, {.contractor = contractor});
        const decimal price = prices::atListPrice(db, warehouse::openDocument(db, ro), pallet, Quantity::inUsualUnits(1))->price.net;
        cancel(ro);
        return price;
    };
    EXPECT_EQ(onReturn(customer), 40);
    issue({{pallet, 2, 38}});
    receipt({{pallet, 2, 31}});
    db.execute("update CENA_ARTYKULU set CENA_NETTO = 45, CENA_BRUTTO = 55.35 where ID_ARTYKULU = {}", pallet);
    EXPECT_EQ(onReturn(customer), 38);
    EXPECT_EQ(onReturn(supplier), 31);
    EXPECT_EQ(onReturn(regularCustomer), 45);
}
