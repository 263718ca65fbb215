// Every way onto an order, held against every rule about its positions. A new way is a line in `ways`, a new rule one in `blocks`.
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/zaznaczone.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Ordering : CheckedCompany {
    ref source = order({{paint, 1, 100}});

    ref openOrder()
    {
        Zamowienie z;
        z.ID_MAGAZYNU = mainWarehouse;
        z.ID_KONTRAHENTA = customer;
        z.TYP = orders::fromCustomer;
        z.DATA = TODAY();
        z.ID_UZYTKOWNIKA = administrator;
        return orders::addOrder(db, z);
    }
    void typed()
    {
        db.run(call(WU_DodajPozycjeZamowienia{
            .order = openOrder(), .article = paint, .vatCode = "23", .ordered = 1, .net = 100, .gross = 123, .factor = 1, .unit = "szt"}));
    }
    void marked() { db.call("WU_DodajAsortymentNaZam", openOrder(), administrator, paint, 0, TODAY(), 1); }
    void pasted()
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "ZAM", source, administrator, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select {}, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   MarkKind::clipboardRows, administrator);
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", "ZAM", openOrder(), administrator, 0, 0, 0, 0);
    }
    void duplicated() { db.call("WU_PowielZamowienia", company, mainWarehouse, administrator, source, false); }

    std::string refusalOf(void (Ordering::*way)())
    {
        try {
            (this->*way)();
        } catch (const std::runtime_error& why) {
            return why.what();
        }
        return "";
    }
};

constexpr struct {
    text name;
    void (Ordering::*take)();
} ways[] = {
    {"typed", &Ordering::typed}, {"marked", &Ordering::marked}, {"pasted", &Ordering::pasted}, {"duplicated", &Ordering::duplicated}};

constexpr struct {
    text change;  // of the article 4
    text refusal;
} blocks[] = {
    {"update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = 4", "został zablokowany"},
    {"update ARTYKUL set MARZOWY = 1 where ID_ARTYKULU = 4", "podlegających VAT marża"},
    {"update ARTYKUL set MIN_NARZUT = 70 where ID_ARTYKULU = 4", "Minimalny narzut"},
};
}

TEST_F(Ordering, EachBlockHoldsOnEveryWay)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'MinNarzutZam', 'Tak')");
    for (const auto& [name, take] : ways) EXPECT_EQ(refusalOf(take), "") << name;
    for (const auto& [change, refusal] : blocks) {
        db.execute(change);
        for (const auto& [name, take] : ways) EXPECT_THAT(refusalOf(take), testing::HasSubstr(std::string(refusal))) << name;
        db.execute("update ARTYKUL set ZABLOKOWANY = 0, MARZOWY = 0, MIN_NARZUT = 0 where ID_ARTYKULU = {}", paint);
    }
}

TEST_F(Ordering, ADuplicateIsTaxedAtTodaysRateAndLacksOnlyWhatIsRefused)
{
    const ref original = order({{cement, 1, 100}, {paint}});
    db.execute("update POZYCJA_ZAMOWIENIA set KOD_VAT = '22', POLE3 = 'regał 7' where ID_ZAMOWIENIA = {}", original);
    db.call("WU_PrzeliczPozZamAlgorytmem", original);
    db.execute("update STAWKA_VAT set AKTYWNY = 0 where KOD_VAT = '22'");
    db.execute("update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = {}", paint);
    EXPECT_THAT([&] { db.call("WU_PowielZamowienia", company, mainWarehouse, administrator, original, false); },
                testing::ThrowsMessage<Done>(testing::HasSubstr("Farba akrylowa")));
    EXPECT_EQ(show("select z.FLAGA_STANU, p.ID_ARTYKULU, p.KOD_VAT, p.CENA_NETTO, p.CENA_BRUTTO, p.POLE3 from ZAMOWIENIE z"
                   " join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA"
                   " where z.ID_ZAMOWIENIA = (select max(ID_ZAMOWIENIA) from ZAMOWIENIE)"),
              "0|1|23|100|123|regał 7");
}

TEST_F(Ordering, ThreeThirdsOfAUnitAreOne)
{
    db.execute("update JEDNOSTKA set SKROT = 'trzecia', PRZELICZNIK = 0.333333 where ID_ARTYKULU = {}", screws);
    const ref third = db.value<ref>("select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU = {}", screws);
    EXPECT_EQ(orders::proposed(db, orders::readOrder(db, source), screws, Quantity(3, third)).quantity, 1);
}

TEST_F(Ordering, ADemandedFieldIsAskedOnlyWhereSomebodyCouldFillItIn)
{
    db.execute("insert or replace into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Pozycja_zamowienia', 1, 'Kolor', 1, 1)");
    marked();
    const ref made = db.value<ref>("select max(ID_ZAMOWIENIA) from ZAMOWIENIE");
    EXPECT_REFUSED(orders::approve(db, made), "\"Kolor\" musi być wypełnione");
    db.execute("update ZAMOWIENIE set TRYBREJESTRACJI = {} where ID_ZAMOWIENIA = {}", +orders::buffer, made);
    orders::approve(db, made);
}
