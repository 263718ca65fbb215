#include "kontrahent/prices.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/desk.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/cena_grupy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

namespace {

// Of cement and paint.
std::string pricesIn(Desk& desk, ref column)
{
    return shown(desk.company.db.query("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_CENY={} and ID_ARTYKULU in ({},{}) "
                                       "order by ID_ARTYKULU",
                                       column, sample::cement, sample::paint));
}

TEST(Prices, OfMarkedArticlesChangeTogetherOrNotAtAll)
{
    Desk desk;
    auto change = [&](text operation, text value) {
        desk.open([] { GRUPOWAZMIANACENY(MarkKind::articles, sample::cement, "Netto"); });
        desk.pick("Operacja", operation);
        desk.fill("Wartość", value);
        desk.picture("grupowazmianaceny");
        desk.key(Key::F10);
    };
    change("zmień o procent", "10");
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "22|27.06; 100|123");
    desk.run([] {
        for (ref article : {sample::cement, sample::paint}) ZAZNACZSQL(MarkKind::articles, article);
    });
    change("zmień o kwotę", "-30");
    desk.answer("cenę ujemną");
    desk.key(Key::Esc);
    change("ustaw cenę", "0");
    desk.answer("Czy na pewno ustawić ceny równe 0?", "Nie");
    desk.key(Key::Esc);
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "22|27.06; 100|123");

    desk.open([] { AKTUALIZUJ_CENY_CROSS(sample::mainWarehouse); });
    desk.pick("Cena do zmiany", desk.company.db.value<std::string>("select NAZWA from CENA where ID_CENY={}", sample::wholesalePrice));
    desk.picture("aktualizuj_ceny_cross");
    desk.key(Key::F10);
    desk.answer("zmienionych cen: 2");
    EXPECT_EQ(pricesIn(desk, sample::wholesalePrice), "22|27.06; 100|123");
}

TEST(Prices, OfPositionsChangeWithinTheOpenEdit)
{
    Desk desk;
    ref issue = desk.company.issue({{sample::cement}, {sample::paint}});
    auto positions = [&] {
        return shown(desk.company.db.query("select CENA_NETTO, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where "
                                           "ID_DOK_MAGAZYNOWEGO={}",
                                           issue));
    };
    desk.company.change(issue);
    desk.open([&] {
        ZAZNACZSQL(MarkKind::warehousePositions, desk.company.positions(issue)[1]);
        GRUPOWAZMIANACENY(MarkKind::warehousePositions, issue, "S", "Netto");
    });
    desk.fill("Wartość", "-50");
    desk.key(Key::F10);
    EXPECT_EQ(positions(), "20|24.6; 50|61.5");
    desk.company.cancel(issue);
    EXPECT_EQ(positions(), "20|24.6; 100|123");
}

TEST(Prices, OfAPurchaseInvoiceChangeOnAllItsDocuments)
{
    Desk desk;
    sample::InvoiceClerk clerk(desk.company.db);
    ref id = clerk.invoice({{sample::cement, 1, 10}, {sample::transport, 1, 30}}, {.type = sample::type::FZ});
    clerk.change(id);
    desk.open([&] { GRUPOWAZMIANACENY(MarkKind::allCommercialPositions, id, "z", "Netto"); });
    desk.fill("Wartość", "-50");
    desk.key(Key::F10);
    clerk.approve(id);
    EXPECT_EQ(desk.company.db.value<decimal>("select WARTOSC_NETTO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", id), 20);
}

TEST(Prices, OfAnInvoiceTakeAnotherVatRateButNotThoseOfAnAttachedCorrection)
{
    Desk desk;
    Server& db = desk.company.db;
    sample::InvoiceClerk clerk(db);
    const ref issue = desk.company.issue({{sample::cement, 2, 10}});
    const ref lowered = db.value<ref>("call HX_DodajKorekteDokMag({},{},{},0)", issue, TODAY(), sample::administrator);
    desk.company.setQuantity(desk.company.positions(lowered)[0], 1);
    db.call("HX_ZatwierdzKorekteDokMag", lowered, TODAY(), "", "", sample::administrator);
    const ref id = clerk.invoiceOf({issue, desk.company.issue({{sample::paint, 1, 100}})});
    clerk.change(id);
    desk.open([&] { GRUPOWAZMIANACENY(MarkKind::allCommercialPositions, id, "s", "Netto"); });
    desk.pick("Operacja", "ustaw stawkę VAT");
    desk.pick("Stawka VAT", "8");
    desk.key(Key::F10);
    EXPECT_EQ(shown(db.query(
                  "select KOD_VAT, CENA_NETTO, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} order by 2", id)),
              "23|10|12.3; 8|100|108");
}

TEST(Prices, ComeBackFromTheSpreadsheetTheyWentTo)
{
    Desk desk;
    desk.run([] {
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = "ART:ID_ARTYKULU in (1, 4)";
        IMPORTEKSPORTCENEXCEL(2);
    });
    const std::string path = desk.opened.at(0), exported = readFile(path);
    auto import = [&](const std::string& content, text told) {
        writeFile(path, content);
        desk.open([] { IMPORTEKSPORTCENEXCEL(1); });
        desk.answerWith(path);
        desk.answer(told);
    };
    std::string edited = replaced(exported, "\";20;", "\";21,5;");
    import(replaced(edited, "\";100;", "\";sto;"), "Niepoprawna cena \"sto\"");
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "20|24.6; 100|123");
    import(edited, "zmienionych cen: 1");
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "21.5|26.45; 100|123");

    // Saved by a spreadsheet that took the index for a number, which another article bears.
    desk.company.db.execute(
        "update ARTYKUL set INDEKS_KATALOGOWY=case ID_ARTYKULU when 1 then '0012' else '12' end where ID_ARTYKULU in (1, 4)");
    desk.run([] { IMPORTEKSPORTCENEXCEL(2); });
    EXPECT_NE(readFile(desk.opened.back()).find("\"=\"\"0012\"\"\""), std::string::npos);
    const std::string cementRow = desk.company.db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU=1") + ";55";
    const std::string header = exported.substr(0, exported.find("\r\n") + 2);
    import(header + "12;" + cementRow + "\r\n\r\n5,90123E+12;" + cementRow + "\r\n",
           "Wiersz 4, 5,90123E+12: arkusz zamienił indeks na liczbę");
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "21.5|26.45; 100|123");
}

TEST(Prices, OfTwinsInSeveralWarehousesComeBackToEach)
{
    Desk desk;
    Server& db = desk.company.db;
    desk.company.transfer({{sample::cement, 1}});
    db.execute("update CENA_ARTYKULU set CENA_NETTO=33 where ID_CENY=1 and ID_ARTYKULU=(select max(ID_ARTYKULU) from ARTYKUL where"
               " INDEKS_KATALOGOWY='MB-0001')");
    desk.run([] {
        PARAMETRYRPORTUG = {};
        PARAMETRYRPORTUG.WARUNEK = "ART:INDEKS_KATALOGOWY='MB-0001'";
        IMPORTEKSPORTCENEXCEL(2);
    });
    const std::string path = desk.opened.at(0);
    for (text expected : {"zmienionych cen: 0", "zmienionych cen: 1"}) {
        desk.open([] { IMPORTEKSPORTCENEXCEL(1); });
        desk.answerWith(path);
        desk.answer(expected);
        writeFile(path, replaced(readFile(path), ";33;", ";34;"));
    }
    EXPECT_EQ(shown(db.query("select CENA_NETTO from CENA_ARTYKULU join ARTYKUL using (ID_ARTYKULU) where ID_CENY=1"
                             " and INDEKS_KATALOGOWY='MB-0001' order by ID_ARTYKULU")),
              "20; 34");
}

TEST(Prices, ContractorGetsOneIndividualPriceAnArticle)
{
    Desk desk;
    desk.open([] {
        ART.read(sample::bricks);
        CENNIK_KONTRAHENTA_BRW();
    });
    for (text gross : {"1,23", "2,46"}) {
        desk.press("Dodaj");
        desk.choose("Budomex");
        desk.press("Wybierz");
        desk.type("Cena brutto", gross);
        desk.key(Key::F10);
    }
    EXPECT_EQ(desk.rows("", {"Kontrahent", "Cena", "Netto", "Brutto"}), "Budomex | stała | 2,00 | 2,46\n");
    desk.picture("cennik_kontrahenta_brw");
    desk.press("Usuń");
    desk.answer("", "Tak");
    EXPECT_EQ(desk.rows(), "");
}

TEST(Prices, MarkupGivesTheSalePrice)
{
    Desk desk;
    desk.open([] {
        ART.read(sample::paint);
        CENART.ID_ARTYKULU = sample::paint;
        CENART.ID_CENY = sample::retailPrice;
        CENART.fetch(CENART.ID_CENY, CENART.ID_ARTYKULU);
        GLOBALREQUEST = 2;
        CENA_ARTYKULU_UPD();
    });
    EXPECT_EQ(desk.field("Narzut [%]"), "66,67");
    EXPECT_FALSE(desk.has("Waluta"));
    desk.type("Narzut [%]", "50");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("cena_artykulu_upd");
    desk.key(Key::F10);
    EXPECT_EQ(pricesIn(desk, sample::retailPrice), "20|24.6; 90|110.7");
}

TEST(Prices, GroupGetsItsDiscountOnACategory)
{
    Desk desk;
    desk.open([] {
        CENGR.set();
        ASSERT_EQ(CENGR.next(), 0);
        GLOBALREQUEST = 2;
        CENA_GRUPY_UPD();
    });
    desk.type("Rabat (-) lub narzut [%]", "-101");
    desk.key(Key::F10);
    desk.answer("Rabat nie może przekraczać 100%!");
    desk.type("Rabat (-) lub narzut [%]", "-17,5");
    desk.picture("cena_grupy_upd");
    desk.key(Key::F10);
    EXPECT_EQ(desk.company.db.value<int>("select count(*) from CENA_GRUPY where UPUST=-17.5"), 1);
}

TEST(Prices, GroupsIndividualPriceReachesItsContractors)
{
    Desk desk;
    desk.open([] {
        ART.read(sample::paint);
        INDEKSY_ARTYKULU_BRW();
    });
    desk.press("Dodaj");
    desk.choose("Hurt");
    desk.press("Wybierz");
    desk.key(Key::F10);
    desk.answer("Cena musi być większa od zera!");
    desk.type("Cena netto", "77");
    desk.picture("indeksy_artykulu_upd");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Grupa cenowa", "Netto", "Brutto"}), "Hurt | 77,00 | 94,71\n");
    desk.picture("indeksy_artykulu_brw");
    std::string offered =
        shown(desk.company.db.query("call HX_PobierzWszystkieCenyArtKontr({},{},3,{})", sample::paint, sample::regularCustomer, TODAY()));
    EXPECT_TRUE(contains(offered, "77|94.71")) << offered;
    desk.pick("Ceny", "zakupu");
    EXPECT_EQ(desk.rows(), "");
}

TEST(Prices, ContractorsOwnListIsChangedInPlace)
{
    Desk desk;
    ref contractor = desk.company.contractor("Stały");
    desk.company.db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO) "
                            "values ({},{},2,10,12.3)",
                            contractor, sample::bricks);
    desk.open([&] {
        KON.read(contractor);
        CENNIK_ARTYKULU_BRW();
    });
    desk.press("Popraw");
    desk.type("Cena netto", "2");
    desk.type("Indeks indywidualny", "C-1");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Artykuł", "Brutto", "Indeks indywidualny"}), "Cegła pełna | 2,46 | C-1\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("cennik_artykulu_brw");

    desk.press("Dodaj");
    desk.choose("Cement portlandzki 25 kg");
    desk.press("Wybierz");
    desk.type("Cena netto", "19");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Artykuł", "Netto"}), "Cegła pełna | 2,00\nCement portlandzki 25 kg | 19,00\n");
}

TEST(Prices, OfAPartnerChangeOnlyAsTheArticlesWarehouseAllows)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref contractor = desk.company.contractor("Stały"), elsewhere = desk.company.article("Gips", "Towar", sample::thirdWarehouse);
    for (ref article : {sample::bricks, elsewhere})
        db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO) values ({},{},2,10)", contractor,
                   article);
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'ArtykCenES', {})", sample::guest,
               sample::mainWarehouse);
    desk.loginAs(sample::guest);
    desk.open([&] {
        KON.read(contractor);
        CENNIK_ARTYKULU_BRW();
    });
    desk.choose("Gips");
    for (text request : {"Popraw", "Usuń"}) {
        desk.press(request);
        desk.answer("Brak uprawnień na zmianę cen!");
    }
    desk.choose("Cegła pełna");
    desk.press("Popraw");
    desk.type("Cena netto", "2");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Artykuł", "Netto"}), "Cegła pełna | 2,00\nGips | 10,00\n");
}

TEST(Prices, SearchTextsChangeOnlyWhenConfirmed)
{
    Desk desk;
    std::string name = "cegła", index;
    for (int key : {Key::F10, Key::Esc}) {
        int answer = -1;
        desk.open([&] { answer = SZUKAJCENNIKINDYWIDUALNY(name, index); });
        desk.fill("Indeks", key == Key::F10 ? "C-1" : "C-2");
        desk.picture("szukajcennikindywidualny");
        desk.key(key);
        EXPECT_EQ(std::tie(answer, name, index), std::tuple(key == Key::F10, "cegła", "C-1"));
    }
}

TEST(Prices, NewCategoryUsesEveryPriceColumn)
{
    Desk desk;
    ref picked;
    desk.open([&] {
        GLOBALREQUEST = 4;
        KATEGORIA_ARTYKULOW_BRW(sample::mainWarehouse);
        picked = KATART.ID_KATEGORII;
    });
    desk.press("Dodaj");
    desk.type("Nazwa", "Ogród zimowy");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("kategoria_artykulow_brw");
    desk.key(Key::F10);
    desk.press("Wybierz");
    EXPECT_EQ(shown(desk.company.db.query("select ID_CENY from CENA_KATEGORII where ID_KATEGORII={} order by 1", picked)),
              shown(desk.company.db.query("select ID_CENY from CENA order by 1")));
}

TEST(Prices, GroupsNeedTheirRight)
{
    Desk desk;
    std::string picked;
    auto pick = [&] {
        GLOBALREQUEST = 4;
        GRUPA_KONTRAHENTA_BRW(0);
        picked = GLOBALRESPONSE == 1 ? CLIP(GRU.NAZWA) : "";
    };
    desk.open(pick);
    desk.choose("Hurt");
    desk.press("Wybierz");
    EXPECT_EQ(picked, "Hurt");
    desk.loginAs(sample::guest);
    desk.open(pick);
    desk.answer("Brak uprawnień na dostęp do grup cenowych!");
    EXPECT_EQ(picked, "");
}

TEST(Prices, GroupGivesOnePriceToAllMarkedArticlesEachWithItsOwnVat)
{
    Desk desk;
    desk.company.db.execute("update ARTYKUL set VAT_SPRZEDAZY='8' where ID_ARTYKULU={}", sample::bricks);
    desk.open([] { GRUPA_KONTRAHENTA_BRW(0); });
    desk.choose("Hurt");
    desk.press("Ceny artykułów");
    desk.press("Dodaj");
    for (text article : {"Cement portlandzki 25 kg", "Cegła pełna"}) {
        desk.choose(article, "Nazwa");
        desk.key(Key::Shift + Key::Space);
    }
    desk.press("Wybierz");
    desk.type("Cena netto", "10");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Artykuł", "Brutto"}), "Cegła pełna | 10,80\nCement portlandzki 25 kg | 12,30\n");
    desk.press("Dodaj");
    EXPECT_FALSE(contains(desk.rows("Nazwa", {"Nazwa"}), "Cegła pełna")) << "it has its price";
}

TEST(Prices, NewGroupGetsAndLosesItsTermsForACategory)
{
    Desk desk;
    desk.open([] { GRUPA_KONTRAHENTA_BRW(0); });
    desk.press("Dodaj");
    desk.type("Nazwa", "Ekipy");
    desk.key(Key::F10);
    EXPECT_EQ(desk.flaws(), "");
    desk.press("Ceny kategorii");
    for (text discount : {"-5", "-7"}) {
        desk.press("Dodaj");
        desk.choose("Farby i chemia");
        desk.press("Wybierz");
        desk.type("Rabat (-) lub narzut [%]", discount);
        desk.key(Key::F10);
    }
    EXPECT_EQ(desk.rows(), "Farby i chemia | (domyślna cena artykułu) | -7,00\n");
    desk.press("Usuń");
    desk.answer("usunąć", "Tak");
    EXPECT_EQ(desk.rows(), "");
}

TEST(Prices, ComputedOneIsCopiedAsItComesOutAndCannotBeChanged)
{
    Desk desk;
    Server& db = desk.company.db;
    constexpr ref thirdPrice = 3;
    db.execute("update CENA set ID_CENY_ZAL={}, RODZAJ_ZAL=0, PROCENT_CENY_ZAL=50, ZAOKR_CENY_ZAL=2 where ID_CENY={}", sample::retailPrice,
               thirdPrice);
    desk.run([] {
        for (ref article : {sample::cement, sample::paint}) ZAZNACZSQL(MarkKind::articles, article);
    });
    db.call("HX_KopiujCenyArtykulow", sample::mainWarehouse, thirdPrice, sample::wholesalePrice, sample::administrator);
    EXPECT_EQ(pricesIn(desk, sample::wholesalePrice), "10|12.3; 50|61.5");
    desk.open([] { GRUPOWAZMIANACENY(MarkKind::articles, sample::cement, "Netto"); });
    EXPECT_EQ(desk.control("Cena").choices.size(), 2u);
}

}
