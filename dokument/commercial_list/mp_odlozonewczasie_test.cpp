#include "dokument/commercial.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"
#include "platform/services/rights.hpp"
#include "platform/values/pictures.hpp"

namespace {

using namespace sample;
using testing::HasSubstr;

std::string daysBack(int days) { return format(toValue(TODAY() - days), "@d17"); }

class DeferredReceipts : public WarehouseList {
protected:
    ref waiting(text number, decimal quantity, int daysAgo = 0, ref warehouse = mainWarehouse, ref article = soldOut)
    {
        return named(number, clerk.receipt({{article, quantity}}, {.day = TODAY() - daysAgo, .warehouse = warehouse, .deferred = true}));
    }
    ref purchase(text number, ref receipt, ref warehouse = mainWarehouse)
    {
        db.execute("insert into DOKUMENT_HANDLOWY (ID_FIRMY, ID_MAGAZYNU, TYP_DOKUMENTU, NUMER, DATA_WYSTAWIENIA, DATA_WPLYWU,"
                   " ID_KONTRAHENTA, TRYBREJESTRACJI) values ({}, {}, 'z', {}, {}, {}, {}, 10)",
                   company, warehouse, number, TODAY() - 5, TODAY() - 1, supplier);
        const ref id = db.lastId();
        update(receipt, sqlText("ID_DOKUMENTU_HANDLOWEGO={}", id));
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO={}", id, receipt);
        return id;
    }
    void openFromList(std::string warehouse = "1")
    {
        open(warehouse);
        menu("Zatwierdzanie MM odłożonego w czasie");
    }
    void approveAll()
    {
        desk.key(Key::Ctrl + 'W');
        desk.answer("Czy zatwierdzić grupowo wszystkie dokumenty z listy?", "Tak");
    }
    std::string listed() { return CLIP(replaced(desk.rows("Numer", {"Numer"}), "\n", " ")); }
};

TEST_F(DeferredReceipts, EnterBringsInTheHighlightedOneWithItsOwnDayUnlessAnotherIsAskedFor)
{
    const ref first = waiting("A", 3, 5), second = waiting("B", 4, 2);
    waiting("Elsewhere", 1, 0, thirdWarehouse, clerk.article("Gips", "Towar", thirdWarehouse));
    receipt("Ordinary");
    update(first, sqlText("ID_PRACOWNIKA={}, UWAGI='Dostawa w drodze'", storemanEmployee));
    update(second, sqlText("ID_PRACOWNIKA={}", storemanEmployee));
    open("1");
    standOn("B");
    menu("Zatwierdzanie MM odłożonego w czasie");
    EXPECT_EQ(listed() + desk.flaws() + desk.selected("Numer"), "A BB");
    desk.choose("A");
    EXPECT_FALSE(desk.has("Bieżący magazyn"));
    desk.picture("odlozone");
    desk.key(Key::DoubleClick);
    EXPECT_THAT(desk.title(), HasSubstr("Podgląd"));
    desk.key(Key::Esc);
    EXPECT_EQ(clerk.stock(soldOut), 0);
    desk.key(Key::Enter);
    EXPECT_EQ(clerk.stock(soldOut), 3);
    EXPECT_EQ(stored(first, "DATA, ID_PRACOWNIKA"), sqlText("{}|{}", TODAY() - 5, storemanEmployee));

    desk.press("Uwzględniaj datę zatwierdzenia");
    desk.press("Uwzględniaj pracownika");
    desk.fill("Data zatwierdzenia", daysBack(3));
    desk.key(Key::Enter);
    EXPECT_EQ(listed() + desk.question(), "B");  // in the field Enter only moves on
    desk.press("Zatwierdź");
    desk.answer("nie może być wcześniejsza niż " + daysBack(2));
    desk.fill("Data zatwierdzenia", daysBack(1));
    desk.press("Zatwierdź");
    EXPECT_EQ(stored(second, "DATA, ID_PRACOWNIKA"), sqlText("{}|{}", TODAY() - 1, administratorEmployee));
    EXPECT_EQ(clerk.stock(soldOut), 7);

    desk.key(Key::Ctrl + 'W');
    desk.key(Key::Enter);
    EXPECT_EQ(listed() + desk.question(), "");
    desk.picture("odlozone_puste");
    desk.key(Key::Esc);
    standOn("B");
    EXPECT_EQ(desk.selected("Data"), daysBack(1));
}

TEST_F(DeferredReceipts, TransferArrivesAtItsWarehouse)
{
    const ref sent = clerk.transfer({{cement, 120}}, {.target = thirdWarehouse, .deferred = true});
    const ref arriving = db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", sent);
    auto arrived = [&] { return db.value<int>("select sum(STAN) from ARTYKUL where ID_MAGAZYNU={}", thirdWarehouse); };
    GLO::ID_MAGAZYNU = thirdWarehouse;
    openFromList("3");
    EXPECT_EQ(listed(), clerk.number(arriving));
    EXPECT_EQ(arrived(), 0);
    desk.press("Popraw");
    desk.answer("tylko zmniejszenie ilości", "Nie");
    desk.key(Key::Enter);
    EXPECT_EQ(arrived(), 120);
    EXPECT_EQ(clerk.stock(cement), 30);
}

// It may also be deleted, as nothing else would ever end it.
TEST_F(DeferredReceipts, GoodsThatWentBackToTheirSenderAreNotTakenInUnasked)
{
    const ref sent = clerk.transfer({{cement, 10}}, {.target = thirdWarehouse, .deferred = true});
    const ref arriving = db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", sent);
    clerk.remove(sent);
    GLO::ID_MAGAZYNU = thirdWarehouse;
    openFromList("3");
    desk.key(Key::Enter);
    desk.answer("towar wrócił do magazynu wysyłającego", "Nie");
    EXPECT_EQ(listed(), clerk.number(arriving));
    desk.key(Key::Esc);
    desk.key(Key::Delete);
    EXPECT_EQ(stored(arriving, "count(*)"), "0");
}

TEST_F(DeferredReceipts, ThoseOfContractorsThatTheUserMayNotSeeStayOut)
{
    const ref receipt = waiting("A", 3);
    purchase("FZ", receipt);
    update(receipt, sqlText("ID_KONTRAHENTA={}", supplier));
    loginWith({"OKontr"});
    for (text seen : {"A;FZ;", ";;"}) {
        std::string found;
        for (auto kind : {WarehouseOrCommercial::warehouse, WarehouseOrCommercial::commercial}) {
            desk.open([=] { MP_OdlozoneWCzasie(kind); });
            found += listed() + ";";
            desk.key(Key::Esc);
        }
        EXPECT_EQ(found, seen);
        db.execute("update UPRAWNIENIE set ID_LISTY=77 where ID_UZYTKOWNIKA={} and KOD='OKontr'", guest);
        forgetRights();
    }
}

TEST_F(DeferredReceipts, AllMeansThoseInTheDateRangeAndGoesOnPastAnOpenOne)
{
    waiting("Old", 1, 60);
    waiting("A", 2);
    const ref held = waiting("B", 4);
    waiting("C", 8);
    clerk.change(held, storeman);
    GLO::ZAKRESPOS_LOC = 2;
    GLO::DATA_OD_LOC = GLO::DATA_DO_LOC = TODAY();
    openFromList();
    EXPECT_EQ(listed(), "Old A B C");
    desk.key(Key::F9);
    desk.key(Key::F10);
    EXPECT_EQ(listed() + " " + desk.control("F9 Filtr zakresu dat.").icon, "A B C filtrdatyyes");
    desk.key(Key::Ctrl + 'W');
    desk.answer("Czy zatwierdzić grupowo", "Nie");
    EXPECT_EQ(clerk.stock(soldOut), 0);
    approveAll();
    desk.answer("Dokument B jest właśnie modyfikowany (Marek Wójcik)!");
    EXPECT_EQ(clerk.stock(soldOut), 10);
    desk.key(Key::Ctrl + Key::F9);
    EXPECT_EQ(listed() + " " + desk.control("F9 Filtr zakresu dat.").icon, "Old B filtrdaty");
    clerk.cancel(held);
    approveAll();
    EXPECT_EQ(clerk.stock(soldOut), 15);
}

TEST_F(DeferredReceipts, WhatTheSenderChangedMeanwhileIsToldBeforeItIsBroughtIn)
{
    const ref document = waiting("A", 5);
    openFromList();
    clerk.change(document);
    clerk.setQuantity(clerk.positions(document)[0], 2);
    clerk.approve(document);
    desk.key(Key::Enter);
    desk.answer("Dokument A zmienił się", "Nie");
    EXPECT_EQ(clerk.stock(soldOut), 0);
    desk.key(Key::Enter);
    EXPECT_EQ(clerk.stock(soldOut), 2);
}

TEST_F(DeferredReceipts, EachCommandNeedsItsRight)
{
    waiting("A", 3);
    loginWith({});
    desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::warehouse); });
    for (auto [button, right] : {std::pair{"Zatwierdź", "dodawanie"}, {"Popraw", "edycję"}, {"Pokaż", "oglądanie"}}) {
        desk.press(button);
        desk.answer("Brak uprawnień na " + std::string(right) + " dokumentów magazynowych!");
    }
    EXPECT_EQ(clerk.stock(soldOut), 0);
    desk.key(Key::Esc);

    desk.loginAs(storeman);
    openFromList();
    approveAll();
    EXPECT_EQ(clerk.stock(soldOut), 3);
}

TEST_F(DeferredReceipts, FormsOpenOnTheHighlightedOneWhileItStillWaits)
{
    waiting("A", 3);
    const ref second = waiting("B", 4);
    openFromList();
    desk.choose("B");
    desk.key(Key::Shift + Key::F2);
    EXPECT_EQ(desk.field("Numer") + stored(second, "FLAGA_STANU"), "B0");
    desk.key(Key::Esc);
    desk.press("Popraw");
    EXPECT_EQ(desk.field("Numer") + stored(second, "FLAGA_STANU"), "B2");
    save();
    EXPECT_EQ(listed(), "A B");

    db.call("HX_ZatwierdzOdlozonyMP", company, second, administrator, 0, 0, 1);
    desk.press("Popraw");
    EXPECT_THAT(desk.title(), HasSubstr("Zatwierdzanie"));
    EXPECT_EQ(listed(), "A");
}

TEST_F(DeferredReceipts, PurchaseBringsInItsReceipts)
{
    const ref gypsum = clerk.article("Gips", "Towar", thirdWarehouse);
    purchase("FZ1", waiting("A", 3, 1));
    purchase("FZ2", waiting("B", 4, 1, thirdWarehouse, gypsum), thirdWarehouse);
    loginWith({"DDokMag", "EDokMag"});
    desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::commercial); });
    for (auto [button, right] : {std::pair{"Zatwierdź", "dodawanie"}, {"Popraw", "edycję"}, {"Pokaż", "podgląd"}}) {
        desk.press(button);
        desk.answer("Brak uprawnień na " + std::string(right) + " dokumentów handlowych!");
    }
    desk.key(Key::Esc);

    desk.loginAs(administrator);
    desk.open([] { MP_OdlozoneWCzasie(WarehouseOrCommercial::commercial); });
    EXPECT_EQ(listed() + desk.flaws(), "FZ1 FZ2");
    desk.picture("odlozone_zakupy");
    desk.press("Bieżący magazyn");
    EXPECT_EQ(listed(), "FZ1");
    approveAll();
    EXPECT_EQ(clerk.stock(soldOut), 3);
    EXPECT_EQ(clerk.stock(gypsum), 0);
}

}
