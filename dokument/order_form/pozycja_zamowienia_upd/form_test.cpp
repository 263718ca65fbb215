#include "dokument/order_form/fixture.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/services/sql.hpp"

using namespace sample;

namespace {
constexpr text changedQuestion = "Wartości w pozycji zamówienia uległy zmianie.";
}

TEST_F(OrderForm, PositionInBoxesKeepsItsGoodsAndThePriceOfAPiece)
{
    openNew();
    chooseArticle("Wkręt do drewna 4x40");
    desk.type("Ilość zamówiono", "300");
    desk.type("Ilość do rezerwacji", "100");
    desk.key(Key::Alt + 'J');
    desk.choose("op");
    desk.key(Key::Enter);
    desk.type("Rabat/Narzut [-/+]", "-10");
    EXPECT_EQ(desk.field("Ilość zamówiono") + " " + desk.field("Cena netto") + " " + desk.field("Wartość netto") + " "
                  + desk.field("Wartość brutto"),
              "3 20,00 54,00 66,42");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("order-position");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, ZAREZERWOWANO, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO, NARZUT"), "300|100|op|20|24.6|-10");

    desk.key(Key::F2);
    desk.key(Key::Esc);  // untouched, so nothing is asked
    desk.key(Key::F2);
    desk.type("Ilość do rezerwacji", "3");
    desk.type("Ilość zamówiono", "2");
    desk.answer("Ilość do rezerwacji zostanie zmniejszona");
    desk.key(Key::Esc);
    desk.answer(changedQuestion, "Tak");
    EXPECT_EQ(positions("ZAMOWIONO, ZAREZERWOWANO"), "200|200");
    abandon();
}

TEST_F(OrderForm, AUnitChosenByMistakeAndTakenBackLeavesTheGoods)
{
    openNew();
    chooseArticle("Wkręt do drewna 4x40");
    desk.type("Ilość zamówiono", "250");
    desk.type("Ilość do rezerwacji", "130");
    for (auto [unit, ordered] : {std::pair{"op", "3"}, {"szt", "250"}, {"op", "3"}}) {
        desk.key(Key::Alt + 'J');
        desk.choose(unit);
        desk.key(Key::Enter);
        EXPECT_EQ(desk.field("Ilość zamówiono"), ordered);
    }
    desk.type("Ilość zamówiono", "4");
    desk.key(Key::Alt + 'J');
    desk.choose("szt");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, JEDNOSTKA"), "400|szt");
    abandon();
}

TEST_F(OrderForm, AStoredPieceIsPricedAnewInABoxUnlessSomebodyHasPricedIt)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0.1999, CENA_BRUTTO=0.2459 where ID_ARTYKULU={}", screws);
    openNew();
    chooseArticle("Wkręt do drewna 4x40");
    desk.key(Key::F10);
    for (auto [typed, inBoxes] : {std::pair{"", "19,99"}, {"0,21", "21,00"}}) {
        desk.key(Key::F2);
        if (CLIP(typed) != "") desk.type("Cena netto", typed);
        desk.key(Key::Alt + 'J');
        desk.choose("op");
        desk.key(Key::Enter);
        EXPECT_EQ(desk.field("Cena netto"), inBoxes);
        desk.key(Key::Esc);
        desk.answer(changedQuestion, "Nie");
    }
    abandon();
}

TEST_F(OrderForm, TypedPricesAreCheckedAndMarkedAsChangedByHand)
{
    openNew();
    chooseArticle("Farba akr");
    desk.type("Ilość zamówiono", "0");
    desk.answer("Ilość zamówiono musi być większa niż 0.");
    desk.type("Ilość zamówiono", "2");
    desk.type("Cena brutto", "100");
    EXPECT_EQ(desk.field("Cena netto"), "81,30");
    desk.type("Cena netto", "59,99");
    desk.answer("mniejsza niż cena zakupu netto", "Nie");
    EXPECT_EQ(desk.focus(), "Cena netto");
    desk.key(Key::F10);
    desk.answer("mniejsza niż cena zakupu netto", "Tak");
    EXPECT_EQ(positions("CENA_NETTO, ZNACZNIK_CENY"), "59.99|m");
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=45 where ID_ARTYKULU={}", pallet);
    chooseArticle("Paleta EUR");
    desk.key(Key::F10);
    EXPECT_EQ(positions("CENA_NETTO"), "59.99; 40") << "it is lent";
    abandon();
}

TEST_F(OrderForm, APriceOfNothingIsAskedAboutUnlessItWasTyped)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU={}", paint);
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO=0 where ID_ARTYKULU={}", paint);
    openNew();
    chooseArticle("Farba akr");
    desk.key(Key::F10);
    desk.answer("Czy zatwierdzić pozycję z ceną 0 ?", "Nie");
    desk.type("Cena netto", "1");
    desk.type("Cena netto", "0");
    desk.key(Key::F10);
    EXPECT_EQ(positions("CENA_NETTO, ZNACZNIK_CENY"), "0|m");
    abandon();
}

TEST_F(OrderForm, CurrencyOrdersOfTheUnionBearNoVatAndPurchasesHaveFourPlaces)
{
    db.execute("update KURS_WALUTY set KURS=4.3211 where SYM_WALUTY='EUR'");
    db.execute("update KONTRAHENT set KONTRAHENTUE=1, DOM_SYM_WAL='EUR' where ID_KONTRAHENTA in ({}, {})", customer, supplier);
    openNew();
    desk.scan(cementBarcode);
    EXPECT_EQ(positions("KOD_VAT, CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_NETTO"), "0|4.63|4.63|20.01");
    abandon();
    openNew(supplier, type::ZD);
    desk.press("zamówienie walutowe");
    add("Farba lat", "3");
    EXPECT_EQ(positions("KOD_VAT, CENA_NETTO_WAL, CENA_NETTO") + " " + desk.field("Netto"), "23|18.5138|80 55,54");
    abandon();
}

TEST_F(OrderForm, ACodeInTheArticleListBringsAsMuchAsOnTheOrder)
{
    db.execute("update KOD_KRESKOWY set DOM_ILOSC=12, OPIS='paleta' where KOD_KRESKOWY={}", cementBarcode);
    openNew();
    desk.key(Key::Insert);
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, OPIS"), "12|paleta");
    abandon();
}

TEST_F(OrderForm, ABoxInEuroIsRoundedAsABox)
{
    db.execute("update KURS_WALUTY set KURS=4.3 where SYM_WALUTY='EUR'");
    db.execute("update KONTRAHENT set KONTRAHENTUE=1, DOM_SYM_WAL='EUR' where ID_KONTRAHENTA={}", customer);
    openNew();
    desk.scan(screwsBoxBarcode);
    EXPECT_EQ(positions("JEDNOSTKA, CENA_NETTO_WAL"), "op|4.65");
    abandon();
}

TEST_F(OrderForm, ReaderModesAddSubtractOverwriteAndAddAnew)
{
    openNew();
    desk.scan(screwsBoxBarcode);
    desk.scan(screwsBoxBarcode);
    desk.scan(cementBarcode);
    EXPECT_EQ(positions("ZAMOWIONO, JEDNOSTKA"), "200|op; 1|szt");
    desk.key(Key::F9);
    desk.scan(cementBarcode);
    desk.answer("Czy na pewno chcesz usunąć pozycję zamówienia?", "Tak");
    desk.scan(cementBarcode);
    desk.answer("Nie znaleziono pozycji zamówienia o kodzie kreskowym 5901234000017!");
    desk.key(Key::F9);
    desk.scan(screwsBoxBarcode);
    EXPECT_EQ(positions("ZAMOWIONO"), "200");
    desk.key(Key::F9);
    desk.scan(screwsBoxBarcode);
    desk.key(Key::F9);
    desk.scan(screwsBarcode);
    EXPECT_EQ(positions("ZAMOWIONO"), "100; 1");
    abandon();
}

TEST_F(OrderForm, RepeatedArticleIsAskedAboutAndMarkedOnesComeTogether)
{
    open(changeRecord, clerk.order({{cement, 5}}));
    chooseArticle("Cement");
    desk.answer("Towar/Usługa występuje już na zamówieniu.", "Popraw");
    desk.type("Ilość zamówiono", "6");
    desk.key(Key::F10);
    desk.key(Key::Insert);
    db.execute("insert into ZAZNACZONE (UZYCIE, ID_SESJI, ID) values (102, {}, {}), (102, {}, {})", administrator, paint, administrator,
               bricks);
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    desk.answer("dodawanie pozycji zamówienia", "Tak");
    EXPECT_EQ(positions("ID_ARTYKULU, ZAMOWIONO"), "1|6; 4|1; 9|1");
    abandon();
}

namespace {
class OrderInBoxes : public OrderForm {
protected:
    void SetUp() override
    {
        db.execute("update ARTYKUL set PLU=7043, ID_JEDNOSTKI_SPRZ=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU={} and SKROT='op')"
                   " where ID_ARTYKULU={}",
                   screws, screws);
        openNew();
    }
    void findScrews()
    {
        desk.key(Key::Insert);
        desk.keys("Wkręt do drewna 4x40");
    }
    void takeMarked()
    {
        desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
        desk.answer("dodawanie pozycji zamówienia", "Tak");
    }
};
}

TEST_F(OrderInBoxes, WhatIsMarkedInPiecesIsOrderedInPieces)
{
    findScrews();
    desk.key(Key::Shift + Key::Space);
    desk.key(Key::Enter);
    takeMarked();
    findScrews();
    desk.key(Key::Shift + Key::Space);
    desk.menu("Rozchód całego stanu zaznaczonych");
    takeMarked();
    for (text typed : {"300", "5"}) {
        findScrews();
        if (typed == "300") desk.key(Key::Ctrl + 'X');  // the list remembers it
        desk.key(Key::Enter);
        desk.keys(typed);
        desk.key(Key::Enter);
        desk.key(Key::Shift + Key::Enter);
        takeMarked();
    }
    EXPECT_EQ(positions("ZAMOWIONO, JEDNOSTKA"), "100|op; 5000|op; 300|op; 5|szt");
    abandon();
}

TEST_F(OrderInBoxes, TheRestOfADeliveryIsOrderedInPieces)
{
    clerk.issue({{screws, clerk.available(screws) - 10}});
    findScrews();
    desk.key(Key::Ctrl + 'D');
    desk.menu("Rozchoduj ilość dostępną z dostawy");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, JEDNOSTKA"), "10|szt");
    abandon();
}

// The label says what the whole box costs.
TEST_F(OrderInBoxes, ALabelledBoxCostsWhatItsLabelSaysAndIsTakenBackByIt)
{
    set("s", "FormKodWagowy", "2?PPPPPWWWWW?");
    const text at20 = "2007043020000", at2460 = "2007043024600";
    for (text label : {at2460, at20}) desk.scan(label);
    desk.key(Key::Insert);
    desk.scan(at20);
    desk.answer("Towar/Usługa występuje już na zamówieniu.", "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, JEDNOSTKA, CENA_BRUTTO"), "100|op|24.6; 100|op|20; 100|op|20");
    desk.key(Key::F9);
    desk.scan(at20);
    desk.answer("Czy na pewno chcesz usunąć pozycję zamówienia?", "Tak");
    desk.key(Key::F9);
    desk.scan(at20);
    EXPECT_EQ(positions("CENA_BRUTTO"), "24.6; 20");
    abandon();
}

TEST_F(OrderForm, RealizedGoodsCannotBeTakenOffAndNeedTheirRight)
{
    const ref id = clerk.order({{cement, 5}});
    const ref issue = clerk.open(type::WZ);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM=(select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA)"
               " where ID_POZ_DOK_MAG={}",
               clerk.add(issue, {cement, 5}));
    clerk.approve(issue);
    open(changeRecord, id);
    desk.key(Key::F2);
    desk.type("Ilość zamówiono", "4");
    desk.answer("nie może być mniejsza niż już zrealizowana!");
    desk.key(Key::Esc);
    desk.key(Key::Esc);

    loginWith({"EZam"});
    open(changeRecord, id);
    desk.key(Key::Shift + Key::Plus);
    desk.answer("Brak uprawnień na edycję zrealizowanych pozycji zamówień!");
    desk.key(Key::Space);
    desk.key(Key::Delete);
    desk.answer("Brak uprawnień na edycję zrealizowanych pozycji zamówień!");
    desk.key(Key::Ctrl + 'Z');
    desk.answer("Brak uprawnień na edycję zrealizowanych pozycji zamówień!");
    desk.key(Key::Esc);
    EXPECT_EQ(positions("ZAMOWIONO, ZREALIZOWANO"), "5|5");
}

TEST_F(OrderForm, APositionShowsNeitherPricesNorStockToWhoMayNotSeeThem)
{
    for (const auto& [rights, prices, stock] : {std::tuple(std::vector<text>{"DZam", "DZamBufor", "Artyk"}, false, false),
                                                {{"DZam", "DZamBufor", "Artyk", "ArtykCenSprz"}, true, false},
                                                {{"DZam", "DZamBufor", "Artyk", "ArtykOgladStanow"}, false, true}}) {
        loginWithOnly(rights);
        openNew();
        chooseArticle("Cement portl");
        for (text field : {"Cena netto", "Wartość netto", "Podgląd cen"}) EXPECT_EQ(desk.has(field), prices) << field;
        EXPECT_EQ(desk.has("Ilość dostępna"), stock);
        desk.type("Ilość zamówiono", "3");
        desk.key(Key::F10);
        EXPECT_EQ(positions("ZAMOWIONO, CENA_NETTO"), "3|20");
        abandon();
    }
}

TEST_F(OrderForm, CreditLimitStopsARiseButNotALessening)
{
    set("s", "LimitDokZam", "Tak");
    const ref modest = clerk.contractor("Skromny");
    db.execute("update KONTRAHENT set LIMIT_KUPIECKI=60, BLOKOWANIE=4 where ID_KONTRAHENTA={}", modest);
    openNew(modest);
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    desk.scan(cementBarcode);
    desk.answer("Kwota limitu kupieckiego wynosi 10,8");
    db.execute("update KONTRAHENT set LIMIT_KUPIECKI=30 where ID_KONTRAHENTA={}", modest);
    desk.key(Key::F10);
    desk.answer("Przekroczono limit kupiecki!");
    desk.key(Key::Shift + Key::Minus);
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_BRUTTO"), "0|24.6");
}

TEST_F(OrderForm, SlotsOfAPositionChangeAndRefuseItUnlessItWasScanned)
{
    slot("XGZPDILZ2", "select case when $Zamowiono >= 10 then 18 else $CenaNettoPLN end as CenaNettoPLN, 1 as BlokujZmianeRabatuNaForm");
    slot("XGZPAZ1", "select $Zamowiono >= 10");
    openNew();
    add("Cement", "9");
    EXPECT_FALSE(desk.enabled("Rabat/Narzut [-/+]"));
    desk.type("Ilość zamówiono", "10");
    desk.key(Key::F10);
    desk.scan(screwsBarcode);
    EXPECT_EQ(positions("ZAMOWIONO, CENA_BRUTTO, ZNACZNIK_CENY"), "10|22.14|m; 1|0.25|k");
    abandon();
}

TEST_F(OrderForm, GrossEntryCountsFromTheGrossPriceAndAListedPriceIsOfAPiece)
{
    openNew();
    desk.pick("Obliczanie wg cen", "Brutto");
    desk.scan(screwsBoxBarcode);
    desk.key(Key::F2);
    desk.type("Ilość zamówiono", "3");
    desk.type("Cena brutto", "29,99");
    desk.type("Rabat/Narzut [-/+]", "-10");
    EXPECT_EQ(desk.field("Cena netto") + " " + desk.field("Wartość brutto") + " " + desk.field("Wartość netto"), "24,38 80,97 65,83");
    desk.key(Key::F10);
    EXPECT_EQ(totals(), "65,83 + 15,14 = 80,97");
    desk.key(Key::F2);
    desk.key(Key::Alt + 'C');
    desk.choose("Detaliczna");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(positions("CENA_BRUTTO, NARZUT, ZNACZNIK_CENY"), "25|0|k");
    abandon();
}

TEST_F(OrderForm, PackagingIsOrderedAtTheDepositAtWhichItGoesOut)
{
    openNew();
    add("Paleta EUR", "3");
    desk.run([&] { runOrWarn("call WU_DodajAsortymentNaZam({},{},{},0,{},3)", order, GLO::ID_UZYTKOWNIKA, pallet, TODAY()); });
    EXPECT_EQ(positions("CENA_NETTO, NARZUT"), "40|0; 40|0");
    abandon();
}

TEST_F(OrderForm, TheHeadersDiscountJoinsThatOfAChosenAndOfAMarkedArticle)
{
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST)"
               " values ({}, {}, 2, 88, 108.24, -10)",
               customer, paint);
    desk.run([] { orders::discountWayOf(GLO::ID_UZYTKOWNIKA) = prices::Joining::compounds; });
    openNew();
    desk.type("Rabat/Narzut [-/+] dla pozycji", "-5");
    desk.press("1) Pozycje zamówienia");
    add("Farba akr", "1");
    desk.key(Key::F2);
    desk.key(Key::Alt + 'C');
    desk.choose("88,00");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.run([&] { runOrWarn("call WU_DodajAsortymentNaZam({},{},{},0,{},1)", order, GLO::ID_UZYTKOWNIKA, paint, TODAY()); });
    EXPECT_EQ(positions("CENA_NETTO, NARZUT"), "88|-14.5; 88|-14.5");
    desk.run([] { orders::discountWayOf(GLO::ID_UZYTKOWNIKA) = {}; });
    abandon();
}

TEST_F(OrderForm, InstanceCodeReservesItsDeliveryAndBringsItsDescription)
{
    const ref delivery = clerk.positions(clerk.receipt({{paint, 2}})).front();
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='partia B' where ID_POZ_DOK_MAG={}", delivery);
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('F-1', {})", delivery);
    set("s", "PrzenosZDostZam", "100");
    set("s", "DomTrybRez", "automatyczny");
    openNew();
    desk.pick("Szybki rozchód", "Kod egzemplarzowy");
    desk.keys("F-1");
    desk.key(Key::Enter);
    EXPECT_EQ(positions("ID_ARTYKULU, ZAREZERWOWANO, OPIS"), "4|1|partia B");
    EXPECT_EQ(db.value<ref>("select ID_POZ_DOK_MAG from TABELA_POWIAZAN_ZAMOWIEN where ID_ZAMOWIENIA={}", order), delivery);
    desk.key(Key::F10);

    open(changeRecord, order);
    desk.key(Key::Ctrl + 'E');
    EXPECT_THAT(desk.rows(), testing::HasSubstr("F-1"));
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(OrderForm, AnIndexOrdersGoodsOfEveryDeliveryAndThoseThatAreNotThere)
{
    set("s", "DomTrybRez", "automatyczny");
    openNew();
    desk.pick("Szybki rozchód", "Indeks katalogowy");
    for (const ref article : {cement, soldOut}) {
        desk.keys(db.value<std::string>("select rtrim(INDEKS_KATALOGOWY) from ARTYKUL where ID_ARTYKULU={}", article));
        desk.key(Key::Enter);
    }
    desk.choose("Cement");
    desk.key(Key::F2);
    desk.type("Ilość zamówiono", "120");
    desk.key(Key::Alt + '2');
    desk.keys("na budowę");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ID_ARTYKULU, ZAMOWIONO, ZAREZERWOWANO, OPIS"), "1|120|120|na budowę; 5|1|0|");
    abandon();
}

TEST_F(OrderForm, ABarcodeIsAScanAlsoWhereAnIndexIsAwaited)
{
    openNew();
    desk.pick("Szybki rozchód", "Indeks katalogowy");
    for (text code : {cementBarcode, screwsBoxBarcode, cementBarcode}) {
        desk.keys(code);
        desk.key(Key::Enter);
    }
    EXPECT_EQ(positions("ID_ARTYKULU, ZAMOWIONO, JEDNOSTKA"), "1|2|szt; 2|100|op");
    abandon();
}

TEST_F(OrderForm, AnotherDeliveryCanBeChosenForAPosition)
{
    const ref pz = clerk.receipt({{paint, 2}});
    set("s", "DomTrybRez", "automatyczny");
    const auto source = [this] {
        return shown(db.query("select p.ID_DOK_MAGAZYNOWEGO from TABELA_POWIAZAN_ZAMOWIEN r join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                              " using (ID_POZ_DOK_MAG) where r.ID_ZAMOWIENIA={}",
                              order));
    };
    openNew();
    add("Farba akr", "2");
    const std::string first = source();
    const auto choose = [&](const std::function<void()>& act) {
        desk.key(Key::F2);
        desk.press("2) Inne");
        const std::string before = desk.field("Towar z dostawy");
        act();
        desk.key(Key::F10);
        return before;
    };
    EXPECT_EQ(choose([&] {
                  desk.press("Wybierz: Towar z dostawy");
                  desk.choose(clerk.number(pz));
                  desk.key(Key::Enter);
                  EXPECT_EQ(desk.flaws(), "");
                  desk.picture("order-position-delivery");
              }),
              "każdej");
    EXPECT_EQ(source(), std::to_string(pz));
    EXPECT_THAT(choose([&] { desk.press("Towar może pochodzić z każdej dostawy"); }), testing::StartsWith(clerk.number(pz)));
    EXPECT_EQ(source(), first);
    abandon();
}

TEST_F(OrderForm, ProductNeedsAVariantWithComponentsAndWhatIsMissingIsMadeOnce)
{
    const ref product = clerk.article("Komplet", "Produkt");
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, NAZWA, DOMYSLNY) values (90, {}, 'pusty', 1), (91, {}, 'pełny', 0)",
               product, product);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 91, {}, 2)", product, cement);
    set("s", "AutoZlecZam", "Tak");
    set("s", "DomTrybRez", "automatyczny");
    openNew();
    add("Komplet", "3");
    desk.answer("nie zawiera składników!");
    desk.choose("pełny");
    desk.key(Key::Enter);
    desk.picture("order-product");
    desk.key(Key::F10);
    EXPECT_EQ(positions("1"), "");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ZAMOWIONO, ID_WARIANTU"), "3|91");
    const auto made = [&] { return shown(db.query("select ILOSC, ID_WARIANTU from POZYCJE_ZLECENIA where ID_ARTYKULU={}", product)); };
    EXPECT_EQ(made(), "3|91");
    const auto order = [&](text quantity) {
        desk.key(Key::F2);
        desk.type("Ilość zamówiono", quantity);
        desk.key(Key::F10);
        if (desk.title() == "Edycja pozycji zamówienia") desk.key(Key::F10);
        EXPECT_EQ(positions("ZAMOWIONO"), quantity);
    };
    order("5");
    order("4");
    EXPECT_EQ(made(), "3|91; 2|91") << "only what is not being made yet";
    db.execute("update ARTYKUL set RODZAJ='Towar' where ID_ARTYKULU={}", product);
    db.execute("delete from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", product);
    order("7");
    abandon();
}

TEST_F(OrderForm, TwinsOfAProductAreMadeByItsVariants)
{
    const ref product = clerk.article("Komplet", "Produkt"), twin = clerk.article("Bliźniak", "Produkt");
    db.execute("update ARTYKUL set ID_ARTYKULU_PROD={} where ID_ARTYKULU={}", product, twin);
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, NAZWA, DOMYSLNY) values (91, {}, 'wspólny', 1)", product);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 91, {}, 2)", product, cement);
    openNew();
    add("Bliźniak", "1");
    EXPECT_EQ(positions("ID_WARIANTU"), "91");
    abandon();
}

TEST_F(OrderForm, BlockedArticleIsNotScannedOn)
{
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", cement);
    openNew();
    desk.scan(cementBarcode);
    desk.answer("został zablokowany!");
    desk.scan(screwsBarcode);
    EXPECT_EQ(positions("ID_ARTYKULU"), "2");
    abandon();
}

TEST_F(OrderForm, SlotsThatAreOnlyToldMayWriteTheirVariablesInVain)
{
    db.execute("create table SLAD (KOD)");
    slot("XGZOAYC2", "insert into SLAD values ($Kod_Kreskowy); select 0 as KodKreskowyIlosc");
    slot("XGZPAZ2", "insert into SLAD values ($CzyPoprawiono); select 0 as Zamowiono");
    openNew();
    desk.scan(cementBarcode);
    desk.key(Key::Shift + Key::Plus);
    EXPECT_EQ(shown(db.query("select KOD from SLAD")) + " " + positions("ZAMOWIONO"), "5901234000017; 1 2");
    abandon();
}

TEST_F(OrderForm, NextArticleIsAskedForAtOnceAndTheLeastMarkupIsHeld)
{
    db.execute("update ARTYKUL set MIN_NARZUT=50 where ID_ARTYKULU={}", paint);
    set("s", "AutomatArtykZam", "Tak");
    set("s", "MinNarzutZam", "Tak");
    openNew();
    add("Cement", "1");
    desk.keys("Farba akr");
    desk.key(Key::Enter);
    desk.type("Cena netto", "89");
    desk.key(Key::F10);
    desk.answer("Minimalny narzut dla artykułu");
    desk.type("Cena netto", "90");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(positions("CENA_NETTO"), "20; 90");
    abandon();
}

TEST_F(OrderForm, ScannedPositionAsksForItsRequiredFields)
{
    db.execute("insert or replace into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Pozycja_zamowienia', 1, 'Kolor', 1, 1)");
    openNew();
    for (text code : {cementBarcode, screwsBarcode}) {
        desk.scan(code);
        desk.answer("Kolor");
        desk.fill("Kolor", "szary");
        desk.key(Key::F10);
    }
    desk.key(Key::Space);
    desk.key(Key::Ctrl + Key::Shift + 'G');
    desk.fill("Kolor", "biały");
    desk.key(Key::F10);
    EXPECT_EQ(positions("POLE1"), "szary; biały");
    abandon();
}
