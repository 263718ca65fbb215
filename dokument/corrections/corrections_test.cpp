#include "dokument/corrections.hpp"
#include "dokument/warehouse.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

namespace {
using namespace sample;
using testing::HasSubstr;

class CorrectionWindows : public testing::Test {
protected:
    ~CorrectionWindows() noexcept override {}
    void TearDown() override { EXPECT_THAT(inconsistencies(db), testing::IsEmpty()); }

    void enter(ref document, byte request = 0)
    {
        desk.open([=, this] {
            DOKMAG.read(document);
            KOREKTADOKMAG_PRE(request);
            left = DOKMAG.ID_DOK_MAGAZYNOWEGO;
        });
    }
    void look(text name)
    {
        desk.picture(name);
        EXPECT_EQ(desk.flaws(), "") << name;
    }
    void setPosition(text field, text value)
    {
        desk.key(Key::F2);
        desk.type(field, value);
        desk.key(Key::F10);
    }
    void approve(text printing = "Nie")
    {
        desk.key(Key::F10);
        desk.answer("Czy wydrukować korektę", printing);
    }
    ref begun(ref document, decimal quantity)
    {
        ref correction = db.value<ref>("call HX_DodajKorekteDokMag({},{},{},0)", document, Company::today(), administrator);
        clerk.setQuantity(clerk.positions(correction)[0], quantity);
        return correction;
    }
    ref corrected(ref document, decimal quantity)
    {
        ref correction = begun(document, quantity);
        db.call("HX_ZatwierdzKorekteDokMag", correction, Company::today(), "", "", administrator);
        return correction;
    }

    Desk desk;
    Company& clerk = desk.company;
    Server& db = clerk.db;
    ref left;
};

TEST_F(CorrectionWindows, StoremanTakesBackPartOfAnIssueAndPrintsIt)
{
    const ref wz = clerk.issue({{cement, 10}, {paint, 2}});
    // Cement costs more by now than it was sold at.
    db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = 25 where ID_ARTYKULU = {}", cement);
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('s', 1, 0, 'CenaZakSprz', 'Blokuj')");
    desk.loginAs(storeman);
    desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(mainWarehouse)); });
    desk.choose(clerk.number(wz));
    desk.key(Key::Ctrl + 'K');
    desk.key(Key::Insert);
    desk.key(Key::Enter);
    desk.key(Key::F4);
    desk.type("Ilość zwracana", "11");
    desk.answer("Ilość zwracana nie może być większa niż ilość przed korektą!");
    desk.type("Ilość zwracana", "3");
    look("returned");
    desk.key(Key::F10);
    look("position");
    desk.key(Key::F10);
    desk.type("Uwagi/podstawa korekty", "Zwrot rozerwanych worków");
    EXPECT_EQ(desk.rowsOnTab("Ilość po", {"Ilość przed", "Ilość po", "Zmiana wartości"}),
              "10,0000 | 7,0000 | -60,00\n2,0000 | 2,0000 | 0,00\n");
    EXPECT_EQ(desk.field("brutto"), "-73,80");
    look("form");
    approve("Tak");
    ASSERT_EQ(desk.opened.size(), 1u);
    EXPECT_THAT(desk.opened[0], HasSubstr("WZk"));
    EXPECT_EQ(clerk.stock(cement), 143);
    look("list");

    desk.press("Zaznacz dokument i jego korekty");
    EXPECT_EQ(desk.rowsOnTab("Kontrahent", {"Numer"}), clerk.number(wz) + "\nWZk 0002/24/MG\n");
    EXPECT_EQ(desk.rowsOnTab("Uwagi/podstawa korekty"), "WZk 0002/24/MG | 2024-06-14 | -60,00 | -73,80 | Zwrot rozerwanych worków\n");
    desk.picture("documents");
    desk.key(Key::Esc);

    desk.loginAs(administrator);
    desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(mainWarehouse)); });
    desk.choose(clerk.number(wz));
    desk.key(Key::Ctrl + 'K');
    desk.press("Zaznacz dokument i jego korekty");
    desk.press("Suma");
    EXPECT_EQ(desk.field("Rozchody netto") + " " + desk.field("Koszt rozchodów netto"), "340,00 204,00");
}

TEST_F(CorrectionWindows, ReceiptGetsAnotherPriceAndQuantity)
{
    const ref pz = clerk.receipt({{soldOut, 10, 80}});
    clerk.issue({{soldOut, 4}});
    enter(pz);
    desk.key(Key::Insert);
    desk.key(Key::F10);
    desk.answer("Korekta nie zmienia ilości ani ceny");
    desk.key(Key::F2);
    desk.key(Key::F4);
    desk.type("Ilość zwracana", "7");
    desk.key(Key::F10);
    desk.answer("Ilość po korekcie nie może być mniejsza niż rozchodowano!");
    desk.type("Ilość zwracana", "2");
    desk.key(Key::F10);
    desk.type("Cena netto", "75");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(desk.rows("", {"Numer", "Wartość netto"}), "PZk 0001/24/MG | -200,00\n");
    EXPECT_EQ(clerk.stock(soldOut), 4);

    desk.key(Key::Delete);
    desk.answer("Czy usunąć korektę PZk 0001/24/MG?", "Tak");
    EXPECT_EQ(desk.rows(), "");
    EXPECT_EQ(clerk.stock(soldOut), 6);
}

TEST_F(CorrectionWindows, ServicesChangeInValueAndMoveNoStock)
{
    for (ref kind : {type::SU, type::ZU}) {
        enter(clerk.document(kind, {{transport, 3, 150}}));
        desk.key(Key::Insert);
        setPosition("Ilość", "2");
        setPosition("Cena netto", "165");
        approve();
        EXPECT_EQ(desk.rows("", {"Wartość netto", "Wartość brutto"}), "-120,00 | -147,60\n");
        desk.key(Key::Esc);
    }
    EXPECT_EQ(clerk.stock(transport), 0);
}

TEST_F(CorrectionWindows, PackagingComesBackOrGoesBack)
{
    for (auto [kind, stock, counted] : {std::tuple{type::WZ, 58, "2|2|0"}, {type::PZ, 60, "2|0|2"}}) {
        enter(clerk.document(kind, {{pallet, 5, 40}}));
        desk.key(Key::Insert);
        setPosition("Ilość", "2");
        approve();
        EXPECT_EQ(desk.rows("", {"Wartość netto"}), "-120,00\n");
        EXPECT_EQ(clerk.stock(pallet), stock);
        EXPECT_EQ(shown(db.query("select top 1 ILOSC, OPAKOWANIA_WYDANO, OPAKOWANIA_PRZYJETO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                 " order by ID_POZ_DOK_MAG desc")),
                  counted);
        desk.key(Key::Esc);
    }
}

TEST_F(CorrectionWindows, GoodsIssuedWhileThePositionIsOnScreenStayIssued)
{
    enter(clerk.receipt({{soldOut, 10, 80}}));
    desk.key(Key::Insert);
    desk.key(Key::F2);
    clerk.issue({{soldOut, 4}});
    desk.type("Ilość", "8");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(clerk.available(soldOut), 4);
}

TEST_F(CorrectionWindows, ReturnsGoToTheDeliveriesChosen)
{
    enter(clerk.issue({{cement, 120}}));
    desk.key(Key::Insert);
    desk.key(Key::F2);
    desk.key(Key::F6);
    desk.key(Key::F2);
    desk.keys("101");
    desk.key(Key::Enter);
    desk.answer("większa niż ilość pobrana z dostawy");
    desk.key(Key::Esc);
    desk.key(Key::F2);
    desk.keys("15");
    look("deliveries");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Ilość"), "105");
    EXPECT_FALSE(desk.enabled("Ilość"));
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(shown(db.query("select ILOSC, ILOSC_ZWRACANA from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR="
                             "(select max(ID_POZ_ROZCH_KOR) from ZWROT_DO_DOSTAWY) order by 1")),
              "20|0; 100|15");
}

TEST_F(CorrectionWindows, CancellingLeavesNothingBehind)
{
    const ref wz = clerk.issue({{paint, 10}}), correction = corrected(wz, 6);
    enter(wz);
    for (int key : {Key::Insert, Key::F2}) {
        desk.key(key);
        setPosition("Ilość", "20");
        EXPECT_EQ(clerk.available(paint), 20);
        desk.key(Key::Esc);
        desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Nie");
        EXPECT_EQ(desk.rows("", {"Numer", "Stan"}), clerk.number(correction) + " | \n");
        EXPECT_EQ(clerk.available(paint), 34);
    }
}

TEST_F(CorrectionWindows, OnlyTheLastChangesAndOneLeftOpenIsResumed)
{
    const ref wz = clerk.issue({{paint, 10}}), first = corrected(wz, 8), open = begun(wz, 5);
    desk.loginAs(administrator);
    ASSERT_EQ(DOKNIEZATWQ.size(), 1u);
    enter(first, changeRecord);
    desk.answer("tylko ostatnią korektę");
    EXPECT_EQ(left, first);
    enter(first, viewRecord);
    EXPECT_FALSE(desk.has("Zapisz"));
    look("view");
    desk.key(Key::F2);
    EXPECT_EQ(desk.title(), "Podgląd pozycji dokumentu");
    desk.key(Key::Esc);
    desk.key(Key::Esc);

    enter(open, changeRecord);
    approve();
    EXPECT_TRUE(DOKNIEZATWQ.empty());
    EXPECT_EQ(clerk.stock(paint), 35);
}

TEST_F(CorrectionWindows, NotEveryDocumentCanBeCorrected)
{
    enter(clerk.transfer({{paint, 1}}));
    desk.answer("Korekty dotyczą tylko dokumentów WZ,PZ !");
    const ref pz = clerk.receipt({{paint, 1}});
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_SADU = 1 where ID_DOK_MAGAZYNOWEGO = {}", pz);
    enter(pz);
    desk.answer("pochodzącego z dokumentu SAD-u");
    EXPECT_EQ(desk.windows(), 0);
}
}
