#include "dokument/frame.hpp"
#include "dokument/frame/trackbar.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/stawka_vat.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

namespace {

TEST(WybierzVat, OffersActiveRatesToThoseWhoMay)
{
    Desk desk;
    desk.company.db.execute("update STAWKA_VAT set AKTYWNY = KOD_VAT in ('23','8','ZW')");
    std::string picked;
    auto pick = [&] {
        GLOBALREQUEST = selectRecord;
        WYBIERZVAT();
        picked = GLOBALRESPONSE == completed ? CLIP(VAT.KOD_VAT) : "none";
    };
    desk.open(pick);
    EXPECT_EQ(desk.rows(), "23 | 23,00\n8 | 8,00\nZW | 0,00\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("wybierzvat");
    desk.keys("8");
    desk.key(Key::Enter);
    EXPECT_EQ(picked, "8");

    desk.loginAs(sample::guest);
    desk.open(pick);
    desk.answer("Brak uprawnień na dostęp do stawek vat!");
    EXPECT_EQ(picked, "none");
}

class PositionNotes : public testing::Test {
protected:
    ~PositionNotes() noexcept override {}
    void openDescription(int32 marks, byte request = 0)
    {
        desk.open([=, this] {
            POZDOKMAGV.ID_POZ_DOK_MAG = positions[0];
            GLOBALREQUEST = request;
            OPIS_POZYCJI_UPD(marks);
        });
    }
    std::string notes()
    {
        return shown(desk.company.db.query("select OPIS, NR_SERII, DATA_WAZNOSCI > 0 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO "
                                           "where ID_DOK_MAGAZYNOWEGO={}",
                                           receipt));
    }
    Desk desk;
    ref receipt = desk.company.receipt({{sample::cement}, {sample::paint}, {sample::cable}});
    std::vector<ref> positions = desk.company.positions(receipt);
};

TEST_F(PositionNotes, AreStoredForOnePosition)
{
    const std::string longCode(45, '7');
    openDescription(0);
    desk.type("Opis pozycji", "worki 'B'");
    desk.scan(longCode);
    desk.fill("Data ważności", "2025-01-31");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("opis_pozycji_upd");
    desk.key(Key::F10);
    EXPECT_EQ(notes(), "worki 'B'|" + longCode + "|1; ||0; ||0");

    openDescription(0, viewRecord);
    EXPECT_EQ(desk.field("Opis pozycji"), "worki 'B'");
    desk.scan("123");
    EXPECT_EQ(desk.field("Nr serii"), longCode);
    EXPECT_FALSE(desk.has("Zatwierdź") && desk.enabled("Zatwierdź"));
}

TEST_F(PositionNotes, GoToAllMarkedPositionsAfterAQuestion)
{
    desk.run([&] {
        for (int i : {1, 2}) ZAZNACZSQL(MarkKind::warehousePositions, positions[i]);
    });
    openDescription(MarkKind::warehousePositions);
    desk.type("Nr serii", "S1");
    desk.press("Zatwierdź");
    desk.answer("dla zaznaczonych pozycji", "Nie");
    EXPECT_EQ(notes(), "||0; ||0; ||0");
    desk.press("Zatwierdź");
    desk.answer("dla zaznaczonych pozycji", "Tak");
    EXPECT_EQ(notes(), "||0; |S1|0; |S1|0");
}

TEST_F(PositionNotes, SerialNumberHasAFormOfItsOwn)
{
    desk.open([&] { NRSERYJNE(positions[1], "stary", TODAY()); });
    desk.picture("nrseryjne");
    desk.fill("Nr serii", "nowy");
    desk.key(Key::F10);
    EXPECT_EQ(notes(), "||0; |nowy|1; ||0");
}

TEST(PotwierdzUsuwanie, OffersThePaymentOnlyWhereThereIsOne)
{
    Desk desk;
    struct {
        ref invoice;
        text choice, button;
        int answer;
    } cases[] = {
        {0, "", "Tak", 3},
        {5, "", "Tak", 2},
        {5, " dokument płatności", "Tak", 1},
        {5, "", "Nie", 0},
    };
    for (auto c : cases) {
        int answer = -1;
        desk.open([&] {
            DOKMAG.read(desk.company.db.value<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                                   " where ID_DOKUMENTU_HANDLOWEGO is {} and RODZAJ_DOKUMENTU='WZ' limit 1",
                                                   c.invoice));
            answer = int(POTWIERDZUSUWANIEDOKMAG());
        });
        EXPECT_EQ(replaced(desk.focus(), "&", ""), "Nie");
        EXPECT_EQ(desk.enabled(" dokument płatności"), c.invoice != 0);
        desk.picture("potwierdzusuwaniedokmag");
        if (!c.choice.empty()) desk.press(c.choice);
        desk.press(c.button);
        EXPECT_EQ(answer, c.answer);
    }
}

TEST(PotwierdzUsuwanie, NamesTheMoneyThatStaysForWhatIsDeleted)
{
    Desk desk;
    Server& db = desk.company.db;
    using namespace sample;
    const ref sold = InvoiceClerk(db).invoice({{transport, 2, 100}}, {.paymentForm = "gotówka"});
    const ref lent = desk.company.document(sample::type::RO, {{pallet, 5}});
    settlements::settlePackaging(db, lent, "gotówka", 0, {.user = administrator});
    const auto ask = [&](ref document) {
        desk.open([=] {
            DOKMAG.read(document);
            POTWIERDZUSUWANIEDOKMAG();
        });
    };
    constexpr auto stays = ",00 PLN pozostanie jako wolna płatność kontrahenta Budomex.";
    ask(InvoiceClerk(db).documents(sold)[0]);
    EXPECT_TRUE(desk.has("Wpłata 246" + std::string(stays)));
    desk.picture("potwierdzusuwaniedokmag money");
    desk.press(" dokument magazynowy");
    EXPECT_FALSE(desk.has("Wpłata 246" + std::string(stays)));
    desk.key(Key::Esc);
    ask(lent);
    EXPECT_TRUE(desk.has("Wpłata 246" + std::string(stays)));
}

TEST(PotwierdzUsuwanie, NamesTheOrdersForWhichItsGoodsWereChosen)
{
    Desk desk;
    using namespace sample;
    const ref receipt = desk.company.receipt({{paint, 5}}), order = desk.company.order({{paint, 1}});
    const auto names = [&] {
        desk.open([=] {
            DOKMAG.read(receipt);
            POTWIERDZUSUWANIEDOKMAG();
        });
        const bool named = desk.has("Towar stąd wybrano na zamówieniach: "
                                    + desk.company.db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
        desk.key(Key::Esc);
        return named;
    };
    EXPECT_FALSE(names());
    desk.company.db.execute("update POZYCJA_ZAMOWIENIA set ID_POZ_DOSTAWY={} where ID_ZAMOWIENIA={}", desk.company.positions(receipt)[0],
                            order);
    EXPECT_TRUE(names());
}

TEST(PotwierdzUsuwanie, ArrowsMoveBetweenTheAnswers)
{
    Desk desk;
    desk.open([] { POTWIERDZUSUWANIEDOKMAG(); });
    desk.key(Key::Left);
    EXPECT_EQ(replaced(desk.focus(), "&", ""), "Tak");
    desk.key(Key::Right);
    EXPECT_EQ(replaced(desk.focus(), "&", ""), "Nie");
}

TEST(ZatwierdzWydruk, KeepsOnlyThePrintoutsTicked)
{
    Desk desk;
    std::vector<int> answer;
    auto ask = [&](ref invoice) {
        desk.open([&, invoice] {
            DOKMAG.ID_DOKUMENTU_HANDLOWEGO = invoice;
            byte commercial = 1, warehouse = 2, financial = 3;
            byte agreed = ZATWIERDZWYDRUKDOKMAG(commercial, warehouse, financial);
            answer = {agreed, commercial, warehouse, financial};
        });
    };
    ask(0);
    desk.picture("zatwierdzwydrukdokmag");
    desk.press("dokument finansowy");
    desk.press("Zatwierdź");
    EXPECT_EQ(answer, (std::vector{1, 0, 2, 0}));
    ask(5);
    desk.key(Key::Esc);
    EXPECT_EQ(answer, (std::vector{0, 0, 0, 0}));
}

TEST(Trackbar, KeepsItsThumbInRangeAndReportsMoves)
{
    struct Sliding : WINDOWMANAGER {
        Sliding() : WINDOWMANAGER("Suwak", "Suwak") {}
        TrackbarControl Bar{*this, "Okres"}, Upright{*this, "Zapas"};
    };
    Desk desk;
    int32 left = 0;
    desk.open([&] {
        Sliding window;
        window.Bar.SetPosition(100);
        window.Bar.SetRangeMax(12);
        window.Bar.Move(30, 1);
        window.Upright.Create(true, true);
        window.Upright.Move(4, 8);
        window.Upright.SetPosition(30);
        window.Run();
        left = window.Bar.SLIDERVALUE;
    });
    EXPECT_EQ(desk.control("Okres").value, 12);
    EXPECT_TRUE(desk.control("Zapas").vertical);
    desk.picture("trackbar");
    report({.gesture = screen::Gesture::Change, .window = desk.window().id, .control = desk.control("Okres").number, .value = 5});
    desk.closeBox();
    EXPECT_EQ(left, 5);
}

}
