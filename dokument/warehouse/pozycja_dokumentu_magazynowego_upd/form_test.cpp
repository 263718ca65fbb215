#include "dokument/commercial.hpp"
#include "dokument/warehouse/fixture.hpp"
#include "platform/engine/programs.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/passwords.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <fmt/format.h>

using namespace sample;

namespace {

class PositionForm : public PositionTest {
protected:
    void correct()
    {
        call(changeRecord, [] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(FormMode::change, 0, "", 1); });
    }
    void giveInvoice(text signature)
    {
        db.execute("update TYP_DOKUMENTU_HANDLOWEGO set SYGNATURA='X' where SYGNATURA={}", signature);
        db.execute("update TYP_DOKUMENTU_HANDLOWEGO set SYGNATURA={} where ID_TYPU="
                   "(select ID_TYPU from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={})",
                   signature, invoice);
    }
    // As the position of a commercial document of that type; the document itself is only in the buffer.
    void addCommercial(text signature, ref article, std::function<void()> setUp, text currency = "", decimal rate = 0)
    {
        giveInvoice(signature);
        call(insertRecord, [=, this] {
            DOKH.read(invoice);
            ART.read(article);
            POZDMAG.clear();
            POZDMAG.ID_DOK_MAGAZYNOWEGO = document;
            POZDMAG.ID_ARTYKULU = article;
            POZDMAG.KOD_VAT = "23";
            setUp();
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(FormMode::create, 0, "", 0, currency, rate);
        });
    }
    const ref invoice = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where TYP_DOKUMENTU='s'");
};

}

TEST_F(PositionForm, QuantityEnterPriceF10PutsAPositionOnTheDocument)
{
    openNew("WZ", customer);
    desk.key(Key::Insert);
    desk.keys("Cement portlandzki 25");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.title(), "Dodawanie pozycji dokumentu");
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(fields({"Ilość dostępna", "Ilość", "Cena netto"}), "150,0000 | 1 | 20,00");
    desk.keys("12");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wartość brutto"), "295,20");
    desk.picture("position_issue");
    desk.keys("19,5");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, CENA_NETTO, CENA_BRUTTO, ZNACZNIK_CENY, RODZAJ_POZYCJI"), "12|19.5|23.99|m|R");
    EXPECT_EQ(clerk.available(cement), 138);
}

TEST_F(PositionForm, ATypedUnitBringsItsFactorAndPrice)
{
    begin(type::WZ);
    pick("Wkręt do drewna 4x40");
    desk.fill("Ilość", "3");
    desk.type("Jedn.miary", "karton");
    desk.answer("Artykuł nie ma jednostki karton!");
    desk.type("Jedn.miary", "op");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, PRZELICZNIK, CENA_NETTO"), "300|op|100|20");
}

TEST_F(PositionForm, AnOpenCardOfTheArticleStopsNobody)
{
    {
        const UnsavedForm colleague("ARTYKUL", screws);
        db.execute("update CENA_ARTYKULU set CENA_NETTO=9 where ID_ARTYKULU={}", screws);
        db.execute("update JEDNOSTKA set SKROT=iif(SKROT='op', 'karton', SKROT), PRZELICZNIK=1000 where ID_ARTYKULU={}", screws);
    }
    begin(type::WZ);
    pick("Wkręt do drewna 4x40");
    desk.type("Jedn.miary", "op");
    desk.key(Key::F10);
    pick("Wkręt do drewna 4x40");
    desk.answer("występuje już na dokumencie", "Tak");
    desk.key(Key::Alt + 'J');
    desk.choose("op");
    desk.key(Key::Enter);
    desk.fill("Ilość", "1");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, CENA_NETTO"), "100|op|20; 100|op|20") << "as it was saved";
    openNew("WZ", customer);
    desk.scan(screwsBoxBarcode);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, CENA_NETTO"), "100|op|20");
    db.call("HX_CofnijNiezapisane", "ARTYKUL", screws);
}

TEST_F(PositionForm, TheLastPriceOfABoxIsOfferedWhole)
{
    set("u", "OstatCenaDlaKontr", "Tak");
    const ref before = clerk.issue({{screws, 100, 0.2}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set JEDNOSTKA='op', PRZELICZNIK=100, CENA_NETTO=21.5, CENA_BRUTTO=26.45"
               " where ID_DOK_MAGAZYNOWEGO={}",
               before);
    openNew("WZ", customer);
    desk.scan(screwsBoxBarcode);
    EXPECT_EQ(lines("JEDNOSTKA, CENA_NETTO"), "op|21.5");
}

TEST_F(PositionForm, APriceIsExactInEachUnit)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0.1999, CENA_BRUTTO=0.2459 where ID_ARTYKULU={}", screws);
    begin(type::WZ);
    pick("Wkręt do drewna 4x40");
    const auto expectThereAndBack = [&](text inBoxes, text inPieces) {
        for (auto [unit, price] : {std::pair{"op", inBoxes}, {"szt", inPieces}, {"op", inBoxes}}) {
            desk.type("Jedn.miary", unit);
            EXPECT_EQ(desk.field("Cena netto"), price) << unit;
        }
    };
    expectThereAndBack("19,99", "0,20");
    desk.key(Key::Alt + 'C');
    desk.choose("Detaliczna");
    desk.key(Key::Enter);
    expectThereAndBack("19,99", "0,20");
    desk.type("Jedn.miary", "szt");
    desk.key(Key::F10);
    dispatch(changeRecord);
    expectThereAndBack("19,99", "0,20");
    desk.type("Cena netto", "17,77");
    expectThereAndBack("17,77", "0,18");
    desk.key(Key::Esc);
}

TEST_F(PositionForm, ScannedCodesNeedNoWindow)
{
    openNew("WZ", customer);
    for (text code : {screwsBoxBarcode, cementBarcode, screwsBarcode, cementBarcode}) desk.scan(code);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, CENA_NETTO"), "101|op|20; 2|szt|20");
    EXPECT_EQ(desk.windows(), 1);
}

TEST_F(PositionForm, F10RightAfterTypingADiscountStoresIt)
{
    begin(type::WZ);
    pick("Farba akrylowa biała 10");
    desk.fill("Rabat/Narzut [-/+]", "-150");
    refusedWith("Cena nie może być ujemna!");
    desk.fill("Rabat/Narzut [-/+]", "-12,5");
    desk.key(Key::F10);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(lines("CENA_NETTO, RABAT, ZNACZNIK_CENY"), "100|-12.5|k");
    EXPECT_EQ(limit, 100'000 - 107.63);
}

TEST_F(PositionForm, InitStoresAndDeletesWithoutShowingAnything)
{
    begin(type::WZ);
    take({.article = cable, .quantity = Quantity::inUsualUnits(2.5), .toPay = 15.38});
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(lines(), "2.5|5");
    dispatch(deleteRecord);
    desk.answer("Czy usunąć podświetloną pozycję dokumentu?", "Nie");
    EXPECT_EQ(response, cancelled);
    call(deleteRecord, [] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer); });
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(response, completed);
    EXPECT_EQ(lines(), "");
    EXPECT_EQ(limit, 100'000);
}

TEST_F(PositionForm, RefusedDeleteIsNoSuccess)
{
    document = clerk.issue({{cement, 5}});
    position = clerk.positions(document).at(0);
    dispatch(deleteRecord);
    desk.answer("Czy usunąć", "Tak");
    desk.answer("okument");
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(limit, 100'000);
}

TEST_F(PositionForm, RefusedQuickStoreOpensTheWindowWhereEveryCheckSpeaks)
{
    begin(type::WZ);
    changeArticle(paint, "STAN_MINIMALNY=0");
    scan(paint, 41);
    desk.answer("Na magazynie nie ma wystarczającej ilości towaru");
    EXPECT_EQ(desk.focus(), "Ilość");
    EXPECT_EQ(desk.field("Ilość"), "41");
    desk.type("Ilość", "0");
    refusedWith("Proszę wprowadzić ilość towaru/usługi!");
    desk.type("Ilość", "2");
    desk.type("Cena netto", "-1");
    refusedWith("Cena nie może być ujemna!");
    EXPECT_EQ(desk.focus(), "Cena netto");
    desk.type("Cena netto", "0");
    desk.fill("Wartość brutto", "50");
    refusedWith("Proszę wprowadzić cenę towaru!");
    desk.fill("Cena brutto", "0,03");
    desk.key(Key::F10);
    EXPECT_EQ(fields({"Cena netto", "Cena brutto"}), "0,02 | 0,02");
    desk.key(Key::Esc);
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(lines(), "");
}

TEST_F(PositionForm, SaleBelowThePurchasePriceFollowsTheSetting)
{
    begin(type::WZ);
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO='Brutto' where ID_DOK_MAGAZYNOWEGO={}", document);
    pick("Farba akrylowa biała 10");
    desk.type("Cena brutto", "70");  // above the net purchase price, but 56,91 without VAT
    desk.key(Key::F10);
    desk.answer("Cena sprzedaży netto jest mniejsza niż cena zakupu", "Nie");
    set("s", "CenaZakSprz", "Blokuj");
    refusedWith("Operacja zablokowana.");
    set("s", "CenaZakSprz", "Nie");
    desk.type("Cena brutto", "0");
    desk.key(Key::F10);
    desk.answer("Czy zatwierdzić pozycję z ceną 0 ?", "Tak");
    EXPECT_EQ(lines(), "1|0");
}

TEST_F(PositionForm, GoodsThatHaveLeftAreHeldAgainstWhatTheyThemselvesCostAndLentPackagingAgainstNothing)
{
    changeArticle(pallet, "CENA_ZAKUPU_NETTO=45");
    for (auto [setting, box] : {std::pair<text, text>{"Ostrzegaj", "jest mniejsza niż cena zakupu"}, {"Blokuj", "Operacja zablokowana."}}) {
        set("s", "CenaZakSprz", setting);
        const auto storeAt = [&](text price) {
            dispatch(changeRecord);
            desk.type("Cena netto", price);
            desk.key(Key::F10);
        };
        changeArticle(cable, "CENA_ZAKUPU_NETTO=2");
        reopen(clerk.issue({{cable, 2.3}}));
        changeArticle(cable, "CENA_ZAKUPU_NETTO=4");
        storeAt("2,5");
        EXPECT_EQ(lines(), "2.3|2.5") << setting;
        storeAt("1,9");
        desk.answer(box, setting == "Blokuj" ? "" : "Nie");
        desk.type("Cena netto", "2,4");
        desk.type("Ilość", "2,4");
        desk.key(Key::F10);
        desk.answer(box, setting == "Blokuj" ? "" : "Nie");
        desk.key(Key::Esc);
        clerk.approve(document);

        begin(type::WZ);
        pick("Paleta EUR");
        desk.type("Wydano", "1");
        desk.key(Key::F10);
        EXPECT_EQ(lines(), "1|40") << setting;
    }
}

TEST_F(PositionForm, APasswordForAPriceBelowCostServesNoLowerOne)
{
    constexpr byte editionWithPasswords = 4;
    db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('BLOKADA_CENY', {})", hashOfPassword("szef"));
    set("s", "CenaZakSprz", "Blokuj");
    GLO::WARIANTDEDYKOWANY = editionWithPasswords;
    const auto storeAt = [&](text field, text value, bool asks) {
        desk.type(field, value);
        desk.key(Key::F10);
        EXPECT_EQ(desk.title() == "Hasło funkcji", asks) << value;
        if (!asks) return;
        desk.type("Hasło", "szef");
        desk.press("OK");
    };
    begin(type::WZ);
    pick("Farba akrylowa biała 10");
    storeAt("Cena netto", "50", true);
    dispatch(changeRecord);
    storeAt("Ilość", "2", false);
    dispatch(changeRecord);
    storeAt("Cena netto", "45", true);
    EXPECT_EQ(lines(), "2|45");
    GLO::WARIANTDEDYKOWANY = 0;
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT=-10 where ID_DOK_MAGAZYNOWEGO={}", document);
    EXPECT_THROW(clerk.approve(document), Refusal);
}

TEST_F(PositionForm, APriceOfNothingIsAskedAboutUnlessItWasTyped)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU={}", paint);
    changeArticle(paint, "CENA_ZAKUPU_NETTO=0");
    begin(type::WZ);
    pick("Farba akrylowa biała 10");
    desk.key(Key::F10);
    desk.answer("Czy zatwierdzić pozycję z ceną 0 ?", "Nie");
    desk.type("Cena netto", "1");
    desk.fill("Cena netto", "0");
    desk.key(Key::F10);
    EXPECT_EQ(lines("CENA_NETTO, ZNACZNIK_CENY"), "0|m");
}

TEST_F(PositionForm, StockAndCreditLimitsAreAskedAbout)
{
    begin(type::WZ);
    changeArticle(paint, "STAN_MINIMALNY=35, STAN_MAKSYMALNY=45");
    limit = 800;
    scan(paint, 7);
    desk.answer("przekroczenie stanu minimalnego o 2 szt.", "Tak");
    desk.answer("Kwota limitu kupieckiego wynosi 800");
    set("s", "OstrzegajMinMax", "Max");
    desk.fill("Ilość", "6");
    desk.key(Key::F10);
    EXPECT_EQ(limit, 62);
    set("s", "OstrzegajMinMax", "Min");
    limit = 8000;
    scan(paint, 1);
    desk.answer("występuje już na dokumencie", "Tak");
    desk.answer("przekroczenie stanu minimalnego o 2 szt.", "Nie");  // with the six of the other position
    desk.key(Key::Esc);
    set("s", "OstrzegajMinMax", "Max");

    reopen(clerk.receipt({{paint, 4}}));
    dispatch(changeRecord);
    desk.fill("Ilość", "8");
    desk.key(Key::F10);
    desk.answer("przekroczenie stanu maksymalnego o 3 szt.", "Tak");
    EXPECT_EQ(lines("ILOSC"), "8");
}

TEST_F(PositionForm, WhatIsMissingTellsNoStockToWhoMayNotSeeIt)
{
    limit = 1'000'000;
    for (const bool sees : {false, true}) {
        loginWithOnly({"DDokMag", "EDokMag", "Artyk", sees ? "ArtykOgladStanow" : "CenyDokMagOglCenSpr"});
        begin(type::WZ, {}, {.user = guest});
        changeArticle(paint, "STAN_MINIMALNY=35");
        scan(paint, 7);
        desk.answer(sees ? "przekroczenie stanu minimalnego o 2 szt." : "przekroczenie stanu minimalnego.|", "Nie");
        desk.key(Key::Esc);
        changeArticle(paint, "STAN_MINIMALNY=0");
        scan(paint, 889);
        desk.answer(sees ? "Farba akrylowa biała 10 l: brakuje 849." : "Farba akrylowa biała 10 l.");
        desk.key(Key::Esc);
    }
}

TEST_F(PositionForm, UnitIsChosenAndPiecesStayWhole)
{
    begin(type::WZ);
    pick("Wkręt do drewna 4x40");
    desk.fill("Ilość", "300");
    desk.key(Key::Alt + 'J');
    desk.choose("op");
    desk.key(Key::Enter);
    EXPECT_EQ(fields({"Ilość", "Jedn.miary", "Ilość w jedn.mag.", "Cena netto", "Cena w jedn. mag."}), "3 | op | 300 | 20,00 | 0,20");
    desk.type("Ilość w jedn.mag.", "250");
    EXPECT_EQ(fields({"Ilość", "Wartość netto"}), "2,5000 | 50,00");
    desk.type("Ilość", "0,005");
    refusedWith("podstawowa jednostka magazynowania szt jest niepodzielna!");
    desk.type("Ilość", "2");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, PRZELICZNIK, CENA_NETTO"), "200|op|100|20");
}

TEST_F(PositionForm, PriceVatAndDiscountComeFromTheirPickers)
{
    db.execute("update CENA_ARTYKULU set SYM_WAL='EUR', CENA_NETTO=20 where ID_ARTYKULU={} and ID_CENY={}", paint, wholesalePrice);
    db.execute("update KURS_WALUTY set KURS=4.5 where SYM_WALUTY='EUR' and DATA<{}", Company::today());
    begin(type::WZ);
    pick("Farba akrylowa biała 10");
    desk.key(Key::Alt + 'C');
    desk.choose("EUR");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Cena netto"), "90,00");
    desk.type("Stawka VAT [kod]", "32");
    desk.answer("Nie ma stawki VAT o takim kodzie!");
    EXPECT_EQ(fields({"Stawka VAT [kod]", "Cena z rabatem"}), "23 | 90,00");
    EXPECT_TRUE(desk.control("Cena z rabatem").readOnly);
    desk.press("Wybierz stawkę VAT");
    desk.choose("8");
    desk.key(Key::Enter);
    desk.key(Key::Alt + 'R');
    desk.fill("Kwota rabatu", "9");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(lines("CENA_BRUTTO, RABAT, OPIS_CENY"), "97.2|-10|dla EUR wg kursu 4,5000 z dnia 2024-06-13");
}

TEST_F(PositionForm, ReceiptKeepsItsDetailsAndMaySetTheSalePrice)
{
    begin(type::PZ);
    pick("Farba akrylowa biała 10");
    EXPECT_EQ(fields({"Cena", "Cena netto"}), "Cena zakupu | 60,00");
    desk.picture("position_receipt");
    desk.type("Opis", "puszki 'B'");
    desk.type("Nr serii", "S'1");
    desk.type("Data ważności", "2026-01-31");
    EXPECT_EQ(desk.field("Netto"), "100,00");
    desk.type("Netto", "110");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("position_other");
    desk.key(Key::F10);
    desk.answer("Czy zmienić domyślną cenę sprzedaży", "Tak");
    EXPECT_EQ(lines("OPIS, NR_SERII, CB_SPRZ_PZ"), "puszki 'B'|S'1|135.3");
    const auto salePrice = [&] {
        return db.value<decimal>("select CENA_NETTO from CENA_ARTYKULU where ID_ARTYKULU={} and ID_CENY={}", paint, retailPrice);
    };
    EXPECT_EQ(salePrice(), 100) << "the receipt may still be given up";
    dispatch(changeRecord);
    EXPECT_EQ(desk.field("Data ważności"), "2026-01-31");
    desk.key(Key::Esc);
    clerk.approve(document);
    EXPECT_EQ(salePrice(), 110);
}

TEST_F(PositionForm, ChangedReceiptNeverFallsBelowWhatWasIssued)
{
    const ref receipt = clerk.receipt({{soldOut, 10, 80.125}, {bricks, 5}});
    clerk.issue({{soldOut, 3}});
    reopen(receipt);
    const std::string prices = lines("CENA_NETTO");
    dispatch(changeRecord);
    desk.fill("Ilość", "2");
    refusedWith("rozchodowano z tej pozycji 3 szt towaru!");
    desk.fill("Ilość", "4");
    desk.key(Key::F10);
    position = clerk.positions(document).at(1);
    dispatch(deleteRecord);
    desk.answer("Czy usunąć", "Tak");
    EXPECT_EQ(lines("ILOSC"), "4; 0");
    EXPECT_EQ(lines("CENA_NETTO"), prices);
    clerk.approve(document);
    EXPECT_EQ(clerk.stock(soldOut), 1);
}

TEST_F(PositionForm, IssueFromAChosenDeliveryTakesItsQuantityAndWhatTheSettingNames)
{
    const ref delivery = clerk.positions(clerk.receipt({{paint, 10, 70}})).at(0);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='opis', NR_SERII='S1', POLE2='pole' where ID_POZ_DOK_MAG={}", delivery);
    set("s", "PrzenosZDostawy", "101");
    begin(type::WZ);
    take({.article = paint, .quantity = Quantity::inStorageUnits(4), .delivery = delivery, .instanceCode = "E-1, E'2"});
    EXPECT_EQ(lines("ILOSC, OPIS, NR_SERII, POLE2"), "4|opis||pole");
    EXPECT_EQ(db.value<decimal>("select WYDANO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", delivery), 4);
    EXPECT_EQ(shown(db.query("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG={} order by rowid", position)),
              "E-1; E'2");
    call(changeRecord, [] { POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer); });
    EXPECT_EQ(lines("POLE2"), "pole");
}

TEST_F(PositionForm, ScaleCodeGivesTheQuantity)
{
    changeArticle(cable, "PLU=1042");
    changeArticle(cement, "PLU=1043");
    begin(type::WZ, {{cable, 1}});
    dispatch(changeRecord);
    EXPECT_THAT(desk.control("Ilość").alerts, testing::Contains(Key::WholeCode));
    desk.scan(std::string(cementBarcode));
    desk.answer("Zeskanowany towar nie został dodany");
    desk.scan("2001042025004");
    EXPECT_EQ(fields({"Ilość", "Wartość netto"}), "2,5000 | 8,75");
    desk.scan("2001043030007");  // another article's
    desk.answer("Zeskanowany towar nie został dodany");
    EXPECT_EQ(desk.field("Ilość"), "2,5000");
}

TEST_F(PositionForm, APriceLabelScannedInTheArticleListCountsAsInTheDocument)
{
    set("s", "FormKodWagowy", "2?PPPPPWWWWW?");
    set("s", "CenaZakSprz", "Nie");
    changeArticle(cable, "PLU=1042");
    changeArticle(cement, "PLU=1043");
    const struct {
        text mode, label, line;
    } cases[] = {{"Netto", "2001042012346", "2.8664|3.5|4.31"},
                 {"Brutto", "2001042012346", "2.8631|3.5|4.31"},
                 {"Netto", "2001043012346", "1|10.03|12.34"},
                 {"Brutto", "2001043012346", "1|10.03|12.34"}};
    for (const auto& c : cases) {
        begin(type::WZ);
        db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO={} where ID_DOK_MAGAZYNOWEGO={}", c.mode, document);
        open(FormMode::resume, document);
        desk.scan(c.label);
        desk.key(Key::Insert);
        desk.scan(c.label);
        desk.answer("występuje już na dokumencie", "Tak");
        desk.key(Key::F10);
        EXPECT_EQ(lines("ILOSC, CENA_NETTO, CENA_BRUTTO"), fmt::format("{0}; {0}", c.line)) << c.mode;
        abandon();
    }
}

TEST_F(PositionForm, APriceLabelIsNoPurchasePrice)
{
    set("s", "FormKodWagowy", "2?PPPPPWWWWW?");
    changeArticle(cement, "PLU=1043");
    begin(type::PZ);
    open(FormMode::resume, document);
    desk.scan("2001043012346");
    desk.scan("2001043012346");
    EXPECT_EQ(lines(), "2|14");
    abandon();
}

TEST_F(PositionForm, ATypedPriceFollowsTheUnitThereAndBack)
{
    begin(type::WZ);
    pick("Wkręt do drewna 4x40");
    desk.type("Cena w jedn. mag.", "0,3");
    desk.type("Jedn.miary", "op");
    desk.type("Ilość", "3");
    EXPECT_EQ(fields({"Cena netto", "Wartość netto"}), "30,00 | 90,00");
    desk.type("Jedn.miary", "m");
    desk.answer("Artykuł nie ma jednostki m!");
    desk.type("Jedn.miary", "szt");
    EXPECT_EQ(fields({"Cena netto", "Wartość netto"}), "0,30 | 0,90");
    desk.key(Key::Esc);
}

TEST_F(PositionForm, PricesAreHiddenByChoiceOrForWantOfRights)
{
    begin(type::WZ, {{cement, 2}});
    dispatch(changeRecord);
    desk.key(Key::F3);
    EXPECT_FALSE(desk.has("Cena netto"));
    desk.picture("position_compact");
    desk.key(Key::Esc);
    dispatch(changeRecord);
    EXPECT_FALSE(desk.has("Cena netto"));
    desk.key(Key::F3);
    EXPECT_EQ(enabledOf({"Cena netto", "Podgląd cen"}), "Cena netto, Podgląd cen");
    desk.key(Key::Esc);

    desk.loginAs(storeman);
    dispatch(changeRecord);
    EXPECT_EQ(enabledOf({"Ilość", "Cena netto", "Cena brutto", "Rabat/Narzut [-/+]", "Podgląd cen"}),
              "Ilość, Cena netto, Cena brutto, Rabat/Narzut [-/+]");
    desk.key(Key::Esc);
    db.execute("delete from UPRAWNIENIE where KOD='ArtykCenESDok'");
    desk.loginAs(storeman);
    dispatch(changeRecord);
    EXPECT_EQ(enabledOf({"Ilość", "Cena netto", "Cena z rabatem"}), "Ilość");
    desk.key(Key::Esc);
    begin(type::PZ, {{cement, 2}});
    dispatch(changeRecord);
    desk.key(Key::F3);
    EXPECT_FALSE(desk.has("Cena netto"));
}

TEST_F(PositionForm, MarkupWindowThatHasGoneIsNotOpenedAgain)
{
    begin(type::PZ, {{cement, 2}});
    dispatch(changeRecord);
    desk.press("Pokaż przewidywany narzut");
    const int withMarkup = desk.windows();
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), withMarkup - 2);
    dispatch(changeRecord);
    EXPECT_EQ(desk.windows(), withMarkup);
    desk.activate("Prognozowany narzut/marża");
    desk.closeBox();
    desk.key(Key::Tab);
    desk.key(Key::Esc);
    dispatch(changeRecord);
    EXPECT_EQ(desk.windows(), withMarkup - 1);
}

TEST_F(PositionForm, RequiredAdditionalFieldOpensItsWindow)
{
    db.execute("delete from KLASYFIKATOR_POLE");
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Pozycja_dokumentu_magazynowego', 1, 'Kolor', 1, 1)");
    begin(type::WZ);
    scan(paint, 1);
    desk.answer("Kolor");
    desk.fill("Kolor", "biały");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(lines("POLE1"), "biały");
}

TEST_F(PositionForm, DeferredReceiptOfATransferCanOnlyBeLowered)
{
    const ref transfer = clerk.transfer({{cement, 5}}, {.deferred = true});
    reopen(db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", transfer));
    dispatch(changeRecord);
    EXPECT_FALSE(desk.has("Cena netto"));
    desk.fill("Ilość", "6");
    refusedWith("może być tylko zmniejszana!");
    desk.fill("Ilość", "4");
    desk.key(Key::F10);
    EXPECT_EQ(lines(), "4|12");
}

TEST_F(PositionForm, MissingProductIsOrderedFromProduction)
{
    const ref product = clerk.article("Regał", "Produkt");
    clerk.receipt({{product, 2}});
    set("s", "AutoZlecDokMag", "Tak");
    begin(type::WZ);
    scan(product, 5);
    desk.answer("Na magazynie nie ma wystarczającej ilości towaru");
    EXPECT_EQ(desk.focus(), "Ilość");
    refusedWith("Na magazynie nie ma");
    desk.fill("Ilość", "6");
    refusedWith("Na magazynie nie ma");
    EXPECT_EQ(shown(db.query("select ILOSC from POZYCJE_ZLECENIA where ID_ARTYKULU={} order by 1 desc", product)), "3; 1");
}

TEST_F(PositionForm, ViewChangesNothing)
{
    document = clerk.issue({{cement, 5}});
    position = clerk.positions(document).at(0);
    dispatch(byte(FormMode::view));
    EXPECT_TRUE(desk.control("Ilość").readOnly && desk.control("Cena netto").readOnly);
    EXPECT_EQ(enabledOf({"Zapisz", "Wybierz cenę Alt+C", "Wybierz stawkę VAT", "Anuluj"}), "Anuluj");
}

TEST_F(PositionForm, CancelTakesBackTheReturnsOfACorrection)
{
    reopen(clerk.issue({{cement, 3}}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_KORYGOWANEJ=ID_POZ_DOK_MAG where ID_POZ_DOK_MAG={}", position);
    correct();
    desk.fill("Ilość", "5");
    desk.key(Key::F4);
    desk.answer("ilość po korekcie jest większa niż przed korektą");
    db.execute("insert into ZWROT_DO_DOSTAWY (ID_POZ_ROZCH_KOR, ILOSC, ILOSC_ZWRACANA) values ({}, 3, 1)", position);
    desk.key(Key::F6);
    desk.press("Zamknij");
    EXPECT_EQ(desk.field("Ilość"), "2");
    EXPECT_FALSE(desk.enabled("Ilość"));
    desk.picture("position_correction");
    desk.press("Anuluj");
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(db.value<decimal>("select ILOSC_ZWRACANA from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR={}", position), 0);
}

TEST_F(PositionForm, ExportPositionCarriesIntrastatAndExciseData)
{
    changeArticle(paint, "KOD_CN='32091000', KRAJ_POCHODZENIA='PL', WAGA=250, JED_WAGI='G', AKCYZA=1");
    begin(type::WZ);
    addCommercial(
        "FUE", paint, [] { POZDMAG.CENA_NETTO_WAL = 25; }, "EUR", 4);
    desk.type("Ilość", "4");
    EXPECT_EQ(fields({"Kod CN (14)", "Masa netto w kg (17)"}), "32091000 | 1,000");
    desk.press("Podlega deklaracji intrastat");
    EXPECT_EQ(fields({"Masa netto w kg (17)", "Kod CN (14)"}), "0,000 | ");
    desk.press("Podlega deklaracji intrastat");
    desk.type("Kod kraju przez/wys (11)", "XX");
    desk.choose("DE");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("position_intrastat");
    desk.press("Asortyment zwolniony z akcyzy");
    desk.key(Key::F10);
    EXPECT_EQ(lines("CENA_NETTO, CENA_NETTO_WAL, I_KOD_KRAJU_PRZEZ_WYS, I_MASA_NETTO, AKCYZA"), "100|25|DE|1|1");
}

TEST_F(PositionForm, DocumentOfAnExportInvoiceCountsInItsOwnCurrency)
{
    giveInvoice("FUE");
    reopen(db.value<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice));
    db.execute("update DOKUMENT_MAGAZYNOWY set SYM_WAL_DM='EUR', PRZELICZNIK_WAL_DM=4.3 where ID_DOK_MAGAZYNOWEGO={}", document);
    pick("Farba akrylowa biała 10");
    desk.fill("Cena netto", "25");
    desk.key(Key::F10);
    EXPECT_THAT(lines("CENA_NETTO, CENA_NETTO_WAL, I_PODLEGA_DEKLARACJI"), testing::EndsWith("107.5|25|1"));
}

TEST_F(PositionForm, FinalInvoiceInACurrencyRunsItsOwnSlotsAndNamesTheRateOfTheAdvance)
{
    db.execute("update STAWKA_VAT set AKTYWNY=1 where KOD_VAT='22'");
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='22' where ID_ARTYKULU={}", cement);
    const ref advance = InvoiceClerk(db).advance({{cement}}, 10);
    reopen(db.value<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice));
    db.execute("update DOKUMENT_HANDLOWY set DOK_WAL=1, ID_FZAL_ORG={} where ID_DOKUMENTU_HANDLOWEGO={}", advance, invoice);
    slot("XGMPDO1", "select 0");
    slot("XGHPDO1", sqlText("select $IdObiektu2={} and $SymbolWal='EUR', 25.01 CenaNettoWal", invoice));
    addCommercial(
        "FV", paint, [this] { POZDMAG.ID_DOK_HANDLOWEGO = invoice; }, "EUR", 4.333);
    desk.pick("Poprzedni kod VAT", "22");
    desk.picture("position_advance");
    desk.key(Key::F10);
    EXPECT_THAT(lines("CENA_NETTO, CENA_NETTO_WAL, NR_PACZKI"), testing::EndsWith("108.37|25.01|22"));
}

TEST_F(PositionForm, FarmersInvoiceDescribesTheClassAndKeepsItsFlatRate)
{
    begin(type::PZ);
    addCommercial("FR", paint, [] {
        KontekstPozycjiDokumentu.family = DocumentFamily::commercial;
        POZDMAG.KOD_VAT = "7";
        POZDMAG.CENA_NETTO = 10;
    });
    EXPECT_EQ(desk.field("Opis klasy"), "Klasa I");
    EXPECT_FALSE(desk.has("Wybierz stawkę VAT"));
    desk.key(Key::F10);
    EXPECT_EQ(lines("NR_PACZKI, CENA_BRUTTO"), "Klasa I|10.7");
}

TEST_F(PositionForm, GoodsIssuedByAnotherUserWhileTheReceiptIsInTheFormStayIssued)
{
    reopen(clerk.receipt({{soldOut, 10}}));
    dispatch(changeRecord);
    clerk.issue({{soldOut, 6}}, {.user = storeman});
    desk.fill("Ilość", "5");
    refusedWith("rozdysponowany");
    desk.fill("Ilość", "7");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, WYDANO"), "7|6");
}

TEST_F(PositionForm, MarginSaleStartsFromThePurchasePrice)
{
    begin(type::WZ);
    addCommercial("FVM", paint, [] {
        DOKH.MARZOWY = 1;
        DOKH.OBLICZANIE_WG_CEN = "Brutto";
        POZDMAG.CENA_BRUTTO = 123;
    });
    EXPECT_EQ(fields({"Cena zakupu", "Marża", "Wartość sprzedaży"}), "73,80 | 49,20 | 123,00");
    desk.picture("position_margin");
    desk.fill("Cena zakupu", "0");
    desk.key(Key::F10);
    desk.answer("podlegającego VAT-marża jest równa 0", "Nie");
    desk.fill("Cena zakupu", "100");
    desk.key(Key::F10);
    EXPECT_EQ(lines("CENA_NETTO, CZB_MARZA"), "118.7|100");
}

TEST_F(PositionForm, SlotsChangeAndRefuse)
{
    begin(type::WZ);
    slot("XGMPDO1", "select $IdArtykulu<>1, 1 BlokujZmianeRabatuNaForm, $CenaNettoPLN+1 CenaNettoPLN");
    slot("XGMPAO1", "select 1, $CenaNettoPLN*2 CenaNettoPLN");
    slot("XGMPAILZ2", "select $Ilosc<10");
    slot("XGMPDZ1", "select 1, $Ilosc+2 Ilosc, 'x' PozycjaPole03");
    slot("XGMPAZ2", "select 0, 'dodano ' || $CzyDodano || $CzyPoprawiono KOMUNIKAT");
    slot("XGMPDA1", "select 0");
    pick("Cement portlandzki 25");
    EXPECT_EQ(response, cancelled);
    pick("Farba akrylowa biała 10");
    EXPECT_FALSE(desk.enabled("Rabat/Narzut [-/+]"));
    desk.type("Ilość", "12");
    EXPECT_EQ(fields({"Ilość", "Wartość netto"}), "12 | 202,00");
    desk.type("Ilość", "3");
    desk.key(Key::Esc);
    desk.key(Key::F10);
    desk.answer("dodano 10");
    EXPECT_EQ(lines("ILOSC, CENA_NETTO, POLE3"), "5|202|x");
}
