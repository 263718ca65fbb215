#include "dokument/warehouse/fixture.hpp"

using namespace sample;

namespace {

class PackagingPosition : public PositionTest {
protected:
    void enter(text issued, text received)
    {
        desk.type("Wydano", issued);
        desk.fill("Przyjęto", received);
    }
    std::string balance() { return lines("RODZAJ_POZYCJI, ILOSC, OPAKOWANIA_WYDANO, OPAKOWANIA_PRZYJETO"); }
};

}

TEST_F(PackagingPosition, DifferenceGivesDirectionAndQuantityAndTheDirectionStays)
{
    begin(type::RO);
    pick("Paleta EUR");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("position_packaging");
    const struct {
        text issued, received, warning;
    } refused[] = {
        {"0", "0", "nie mogą być zerowe!"},
        {"2", "2", "nie mogą być równe!"},
        {"-1", "2", "ujemna!"},
        {"2", "-1", "ujemna!."},
        {"70", "2", "Na magazynie nie ma wystarczającej ilości towaru"},
    };
    changeArticle(pallet, "STAN_MINIMALNY=0");
    for (const auto& c : refused) {
        enter(c.issued, c.received);
        refusedWith(c.warning);
    }
    enter("5", "3");
    desk.key(Key::F10);
    EXPECT_EQ(balance(), "R|2|5|3");

    dispatch(changeRecord);
    enter("3", "5");
    refusedWith("Zmiana kierunku pozycji jest niemożliwa!");
    enter("9", "5");
    desk.key(Key::F10);
    EXPECT_EQ(balance(), "R|4|9|5");
    dispatch(deleteRecord);
    desk.answer("Czy usunąć zaznaczony rekord?", "Tak");
    EXPECT_EQ(balance(), "");
}

TEST_F(PackagingPosition, AnotherUnitBringsItsFactorAndPrice)
{
    db.execute("insert into JEDNOSTKA (ID_FIRMY, ID_ARTYKULU, SKROT, PRZELICZNIK) values ({}, {}, 'stos', 10)", company, pallet);
    begin(type::RO);
    pick("Paleta EUR");
    enter("2", "0");
    desk.type("Jednostka miary", "wagon");
    desk.answer("Artykuł nie ma jednostki miary wagon!");
    desk.type("Jednostka miary", "stos");
    desk.key(Key::F10);
    EXPECT_EQ(lines("ILOSC, JEDNOSTKA, CENA_NETTO"), "20|stos|400");
}

TEST_F(PackagingPosition, ReturnOnlyReceives)
{
    changeArticle(pallet, "STAN_MAKSYMALNY=60");
    begin(type::RO);
    GLO::KONTEKST = "Zwrot";
    pick("Paleta EUR");
    EXPECT_FALSE(desk.enabled("Wydano"));
    EXPECT_EQ(desk.focus(), "Przyjęto");
    desk.key(Key::F10);
    desk.answer("przekroczenie stanu maksymalnego o 1 szt.", "Tak");
    EXPECT_EQ(balance(), "P|1|0|1");
}

TEST_F(PackagingPosition, GivenQuantityIsStoredWithoutTheWindow)
{
    begin(type::WZ);
    scan(pallet, 6);
    EXPECT_EQ(lines("OPAKOWANIA_WYDANO, CENA_NETTO"), "6|40");
    for (auto [quantity, expected] : {std::pair{6, cancelled}, {4, completed}}) {
        call(changeRecord, [quantity] {
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(FormMode::create, 0, "", 0, ArticleSource::retailQuantity, quantity,
                                              PackagingDirection::issued);
        });
        EXPECT_EQ(response, expected);
    }
    EXPECT_EQ(balance(), "R|4|4|0");
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(PackagingPosition, ReceivedPackagingThatWentOutAgainStays)
{
    const ref crate = clerk.article("Skrzynka", "Opakowanie"), receipt = clerk.receipt({{crate, 5}});
    clerk.issue({{crate, 2}});
    reopen(receipt);
    dispatch(deleteRecord);
    desk.answer("Czy usunąć", "Tak");
    desk.answer("towar został już częściowo rozdysponowany!");
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(balance(), "P|5|0|5");
}

TEST_F(PackagingPosition, TransferTakesItLikeAnyGoods)
{
    begin(type::MW);
    pick("Paleta EUR");
    EXPECT_FALSE(desk.has("Wydano"));
    desk.keys("3");
    desk.key(Key::F10);
    dispatch(changeRecord);
    desk.keys("4");
    desk.key(Key::F10);
    EXPECT_EQ(balance(), "R|4|4|0");
}
