#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include <gtest/gtest.h>

namespace {

// An article bought at 10.00, with prices of 15.00 and 12.00 and one of 11.00 less 10 % for the customer.
class PriceChoice : public testing::Test {
protected:
    ~PriceChoice() noexcept override {}
    PriceChoice()
    {
        db.execute("insert into CENA_ARTYKULU(ID_ARTYKULU, ID_CENY, CENA_NETTO, CENA_BRUTTO) values ({},{},12,14.76)", article,
                   sample::wholesalePrice);
        listPrice(sample::customer, 0, 11, -10);
    }
    void listPrice(ref contractor, int purchase, decimal net, decimal discount)
    {
        db.execute("insert into CENNIK_KONTRAHENTA(ID_KONTRAHENTA, ID_ARTYKULU, SPRZEDAZ_ZAKUP, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST) "
                   "values ({},{},{},2,{},{},{})",
                   contractor, article, purchase, net, net * 1.23, discount);
    }
    void open(byte request, text side, decimal factor = 1)
    {
        desk.open([=, this] {
            GLOBALREQUEST = 4;
            WYBIERZCENEARTYKULU(request, article, sample::customer, price, side, factor);
            response = GLOBALRESPONSE;
        });
    }
    std::string prices() { return desk.rows("Lp", {"Lp", "C. netto z rab.", "Narzut", "Marża"}); }

    Desk desk;
    Server& db = desk.company.db;
    ref article = desk.company.article("Klej");
    ChosenPrice price;
    byte response = 0;
};

TEST_F(PriceChoice, ShowsPricesPerUnitAndAnswersPerStorageUnit)
{
    open(4, "R", 10);
    EXPECT_EQ(prices(), "1 | 120,00 | 20,00 | 16,67\n2 | 150,00 | 50,00 | 33,33\n3 | 99,00 | -1,00 | -1,01\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("wybierzceneartykulu");
    desk.pick("Sortuj", "wg marży");
    desk.press("Kierunek sortowania");
    desk.type("Cena zakupu netto", "0");
    desk.choose("150,00");
    desk.key(Key::Ctrl + '5');
    desk.answer("Brak ceny do wybrania.");
    desk.key(Key::Ctrl + '3');
    EXPECT_EQ(response, 1);
    EXPECT_EQ(std::tie(price.net, price.gross, price.discount, price.source), std::tuple(11.0, 13.53, -10.0, "i"));

    open(6, "R");
    EXPECT_EQ(desk.rows("Lp", {"Lp"}), "2\n1\n3\n");
    desk.key(Key::Enter);
    desk.key(Key::Ctrl + '1');
    EXPECT_EQ(desk.title(), "Podgląd cen");
    desk.key(Key::Esc);
    EXPECT_EQ(response, 2);
}

TEST_F(PriceChoice, PricesAreMendedInTheirOwnForms)
{
    open(4, "R");
    desk.choose("15,00");
    desk.press("Popraw");
    desk.type("Narzut [%]", "100");
    desk.picture("cena_artykulu_upd");
    desk.key(Key::F10);
    desk.choose("9,90");
    desk.press("Popraw");
    desk.type("Rabat (-) lub narzut [%]", "-100");
    desk.picture("cennik_kontrahenta_upd");
    desk.key(Key::F10);
    EXPECT_EQ(prices(), "1 | 12,00 | 20,00 | 16,67\n2 | 20,00 | 100,00 | 50,00\n3 | 0,00 | -100,00 | 0,00\n");
}

TEST_F(PriceChoice, ReceiptChoosesAmongOtherSuppliers)
{
    listPrice(sample::supplier, 1, 9, 0);
    price = {.net = 9.5, .gross = 11.69};
    open(4, "P");
    EXPECT_EQ(desk.field("Cena zakupu netto"), "9,50");
    desk.key(Key::Alt + '2');
    desk.picture("wybierzceneartykulu_zakup");
    desk.press("Wybierz");
    EXPECT_EQ(std::tie(price.net, price.name), std::tuple(9.0, "Cena zakupu"));
}

TEST_F(PriceChoice, RightsHideCostsAndKeepCorrectionShut)
{
    for (text right : {"ArtykCenSprz", "ArtykCenSprzKP"})
        db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", sample::guest, right);
    desk.loginAs(sample::guest);
    open(4, "R");
    EXPECT_FALSE(desk.has("Cena zakupu netto"));
    EXPECT_FALSE(contains(desk.rows(), "33,33"));
    desk.choose("15,00");
    EXPECT_FALSE(desk.enabled("Popraw"));
}

}
