// Issuing from a chosen delivery, from the document's form to its approval.
#include "dokument/warehouse/fixture.hpp"

namespace {
using namespace sample;

class DeliveryChoice : public PositionTest {
protected:
    static constexpr text deliveries = "Dostawy artykułu";

    void start(bool demanded)
    {
        changeArticle(cement, sqlText("WYMUSZAJ_DOSTAWY={}", demanded));
        openNew("WZ", customer);
        form = desk.title();
    }
    void findCement()
    {
        desk.key(Key::Insert);
        list = desk.title();
        desk.keys("Cement portlandzki 25");
    }
    void approve()
    {
        if (desk.title() == list) desk.key(Key::Esc);
        desk.key(Key::F10);
        EXPECT_EQ(header("FLAGA_STANU"), "0") << desk.title() << desk.question();
    }
    // The price of each delivery that the document took from, and the quantity.
    std::string taken()
    {
        return shown(db.query("select d.CENA_NETTO, l.ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                              " join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_ROZCH=p.ID_POZ_DOK_MAG"
                              " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO d on d.ID_POZ_DOK_MAG=l.ID_POZ_DOK_PRZYCH"
                              " where p.ID_DOK_MAGAZYNOWEGO={} order by 1",
                              document));
    }
    std::string form, list;
};

TEST_F(DeliveryChoice, AnArticleThatDemandsOneIsIssuedFromIt)
{
    start(true);
    findCement();
    desk.key(Key::Enter);
    ASSERT_EQ(desk.title(), deliveries);
    desk.picture("wybor_dostawy");
    desk.choose("14,00");
    desk.key(Key::Enter);
    desk.keys("7");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(taken(), "14|7");
    EXPECT_EQ(clerk.stock(cement), 143);
}

TEST_F(DeliveryChoice, AnyArticleMayBeIssuedFromOneWhole)
{
    desk.loginAs(storeman);
    start(false);
    findCement();
    desk.key(Key::Ctrl + 'D');
    EXPECT_THAT(desk.rows(), testing::Not(testing::HasSubstr("14,00")));
    desk.choose("50,0000");
    desk.menu("Rozchoduj ilość dostępną z dostawy");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(taken(), "14|50");
}

TEST_F(DeliveryChoice, MoreThanItHoldsIsRefused)
{
    start(true);
    findCement();
    desk.key(Key::Enter);
    desk.choose("14,00");
    desk.key(Key::Enter);
    desk.keys("51");
    desk.key(Key::F10);
    desk.answer("Wybrana dostawa nie zawiera wystarczającej ilości towaru!");
    desk.fill("Ilość", "50");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(taken(), "14|50");
}

TEST_F(DeliveryChoice, AnInstanceOfADeliveryGoesOutWithItsCode)
{
    const ref delivery = clerk.positions(clerk.receipt({{cement, 3, 13}})).at(0);
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('E-1', {})", delivery);
    start(false);
    findCement();
    desk.key(Key::Ctrl + 'D');
    desk.choose("13,00");
    desk.key(Key::Ctrl + 'E');
    desk.press("Wybierz");
    desk.key(Key::F10);
    approve();
    EXPECT_EQ(taken(), "13|1");
    EXPECT_EQ(shown(db.query("select k.KOD_EGZEMPLARZA from KOD_EGZEMPLARZA k join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                             " on p.ID_POZ_DOK_MAG=k.ID_POZYCJI_DOK_MAG where p.ID_DOK_MAGAZYNOWEGO={}",
                             document)),
              "E-1");
}

TEST_F(DeliveryChoice, GivingUpReturnsToTheArticles)
{
    start(true);
    findCement();
    for (int key : {int(Key::Enter), Key::Ctrl + 'D'}) {
        desk.key(key);
        desk.key(Key::Esc);
        EXPECT_EQ(desk.title(), list);
        desk.key(key);
        desk.press("Zamknij");
        EXPECT_EQ(desk.title(), list);
    }
    desk.key(Key::Esc);
    EXPECT_EQ(desk.title(), form);
    EXPECT_EQ(lines(), "");
}

TEST_F(DeliveryChoice, AScannedArticleWaitsForItsDelivery)
{
    start(true);
    desk.scan(cementBarcode);
    desk.press("Zamknij");
    EXPECT_EQ(lines(), "");
    desk.scan(cementBarcode);
    desk.choose("14,00");
    desk.key(Key::Enter);
    desk.scan(screwsBarcode);
    approve();
    EXPECT_EQ(taken(), "0.1|1; 14|1");
}

TEST_F(DeliveryChoice, AScannedArticleIsOfferedNoDeliveryLaterThanTheDocument)
{
    set("s", "DataZakSprzDostawa", "Blokuj");
    start(true);
    desk.type("Z dnia", "01.05.2024");
    desk.scan(cementBarcode);
    EXPECT_EQ(desk.rows("", {"Cena netto"}), "12,00\n");
    desk.key(Key::Enter);
    approve();
    EXPECT_EQ(taken(), "12|1");
}

}
