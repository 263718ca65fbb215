#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders/filter.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/xml.hpp"
#include <gmock/gmock.h>

using namespace sample;

namespace {

class OrdersOfArticles : public testing::Test {
protected:
    OrdersOfArticles()
    {
        order("a", {{paint, 30, 100}}, customer, "UWAGI='O''Brien S.A.', WARTOSC_NETTO=3000, WARTOSC_BRUTTO=3690, ZALICZKA=50");
        order("b", {{paint, 20, 90}, {cable, 2.5}}, regularCustomer,
              sqlText("PRIORYTET_ZAMOWIENIA=1, AUTO_REZERWACJA=0, FAKTURA_DO_ZAMOWIENIA=2, DATA_REALIZACJI={}", TODAY() - 40));
        order("c", {{paint, 100, 55}}, supplier, "STATUS_ZAM='P', DOK_WAL=1, SYM_WAL='EUR', ZAMOWIENIE_INTERNETOWE=2");
        const ref done = order("d", {{paint, 7, 55}}, supplier, sqlText("STAN_REALIZ='Z', DATA_REALIZACJI={}", TODAY() - 40));
        db.execute("update POZYCJA_ZAMOWIENIA set ZREALIZOWANO=7, OPIS='na palecie' where ID_ZAMOWIENIA={}", done);
    }
    ~OrdersOfArticles() noexcept override {}

    ref order(text number, const std::vector<Line>& lines, ref contractor, const std::string& columns)
    {
        const ref id = Clerk(db).order(lines, contractor);
        db.execute("update ZAMOWIENIE set DATA_REALIZACJI={}, AUTO_REZERWACJA=1 where ID_ZAMOWIENIA={}", TODAY(), id);
        db.execute("update ZAMOWIENIE set NUMER='" + std::string(number) + "', " + columns + sqlText(" where ID_ZAMOWIENIA={}", id));
        return id;
    }
    std::string matching(const std::string& condition)
    {
        return db.value<std::string>("select group_concat(NUMER, '') from (select NUMER from ZAMOWIENIE_V A where length(NUMER)=1 and "
                                     + (condition.empty() ? "1=1" : condition) + " order by 1)");
    }
    void openHistory(byte kind, ref article = paint)
    {
        desk.open([=] {
            ART.read(article);
            HISTORIAZAMOWIENASORT(kind);
        });
    }
    Desk desk;
    Server& db = desk.company.db;
};

TEST_F(OrdersOfArticles, EachCriterionChoosesItsOrders)
{
    const std::pair<text, text> cases[] = {
        {"", "abcd"},
        {"ZAMTYP=2 PRIORYTET=1 TRYBREZ=0", "cd"},
        {"ZAMTYP=1 TRYBREZ=0", "b"},
        {"ZAMTYP=1 TRYBREZ=2 PRIORYTET=2", "a"},
        {"STANZAM=ZP", "cd"},
        {"STANZAM=-", ""},
        {"ASORTYMENT=3", "b"},
        {"ASORTYMENT=-1", ""},
        {"FLAGADATARLZ=2", "ac"},
        {"FLAGAPRZETERM=1 PRZETERM=40", "b"},
        {"FLAGAPRZETERM=1 PRZETERM=41", ""},
        {"FLAGAKWOTAZAM=1 BRUTTO=1 KWOTAZAMOD=3690 KWOTAZAMDO=3690", "a"},
        {"FLAGAZAL=1 KWOTAZALOD=1 KWOTAZALDO=50", "a"},
        {"UWAGI=o'bri", "a"},
        {"OPIS_POZYCJI=palec", "d"},
        {"FLAGAKONTR=1 ID_KONTRAHENTA=3", "cd"},
        {"ZAMWALUTOWE=1 SYMWALUTY=obcej", "c"},
        {"ZAMWALUTOWE=1 SYMWALUTY=PLN", "abd"},
        {"ZAMWALUTOWE=1 SYMWALUTY=USD", ""},
        {"ZAMOWIENIE_INTERNETOWE=3", "c"},
        {"FAKTURA_DO_ZAMOWIENIA=3", "acd"},
        {"GOTOWEDOREALIZ=1", "ab"},
        {"CALEGOTOWEDOREALIZ=1", "a"},
        {"CZESCOWOGOTOWEDOREALIZ=1", "ab"},
        {"NADOKONUMERZE=1", "abcd"},
        {"NADOKONUMERZE=1 NUMERDOKMH=F", ""},
        {"NADOKONUMERZE=2 NUMERDOKMH=W", ""},
        {"NADOKONUMERZE=3 NUMERDOKMH=F FZALBEZKON=1 DOKMAGBEZHANDL=1 FZALNA100PROC=1 KOD_EGZEMPLARZOWY=1 KATEGORIA_TREE=1 KATEGORIA=1", ""},
    };
    for (auto [settings, expected] : cases) {
        OrderCriteria criteria;
        for (const std::string& setting : split(settings, ' '))
            if (const auto parts = split(setting, '='); parts.size() == 2) Record(criteria).field(parts[0]).set(parts[1]);
        std::string condition;
        desk.run([&] { condition = order_filter::conditionOnOrders(criteria); });
        EXPECT_EQ(matching(condition), expected) << settings;
    }
}

TEST_F(OrdersOfArticles, ARangeOfAmountsFindsNoneThatTheUserMayNotSee)
{
    desk.loginAs(guest);
    OrderCriteria byValue, byAdvance;
    byValue.FLAGAKWOTAZAM = byAdvance.FLAGAZAL = 1;
    byValue.KWOTAZAMDO = byAdvance.KWOTAZALDO = 1'000'000;
    for (const OrderCriteria& criteria : {byValue, byAdvance}) {
        std::string condition;
        desk.run([&] { condition = order_filter::conditionOnOrders(criteria); });
        EXPECT_EQ(matching(condition), "");
    }
}

TEST_F(OrdersOfArticles, FilterWindowKeepsItsCriteriaConsistentAndCancelChangesNothing)
{
    std::string condition;
    const auto open = [&] { desk.open([&] { condition = FiltrZamowien(); }); };
    clearOrderCriteria();
    open();
    EXPECT_EQ(desk.flaws(), "");
    desk.pick("Priorytet rezerwacji", "wysoki");
    EXPECT_EQ(desk.field("Rodzaj zamówień"), "od odbiorców");
    desk.pick("Rodzaj zamówień", "do dostawców");
    EXPECT_EQ(desk.field("Priorytet rezerwacji"), "dowolny");
    constexpr auto overdue = "Zamówienia niezrealizowane z przekroczonym terminem realizacji o";
    desk.press(overdue);
    desk.choose("zrealizowane", "Status");
    desk.key(Key::Minus);
    desk.key(Key::Space);
    EXPECT_FALSE(desk.enabled(overdue));
    desk.picture("filtr_zamowien_1");
    desk.press("2) Parametry cd.");
    desk.picture("filtr_zamowien_2");
    desk.press("3) Pozycje");
    desk.picture("filtr_zamowien_3");
    desk.key(Key::F10);
    EXPECT_EQ(matching(condition), "d");

    const std::string kept = toXml(GLOFZ);
    open();
    desk.key(Key::Ctrl + 'K');
    desk.press("Anuluj");
    EXPECT_EQ(toXml(GLOFZ), kept);
    open();
    desk.key(Key::Ctrl + 'K');
    desk.key(Key::F10);
    EXPECT_EQ(condition, "");
}

TEST_F(OrdersOfArticles, HistoryShowsOpenPositionsAndSumsExactlyThoseListed)
{
    openHistory(0);
    EXPECT_EQ(desk.rows("", {"Numer", "Zamówiono", "Zarezerwow.", "Wartość netto"}),
              "b | 20 | 10 | 1 800,00\na | 30 | 30 | 3 000,00\nc | 100 | 0 | 5 500,00\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("zamowienia_artykulu");
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(desk.field("Prognozowany stan końcowy magazynu: Ilość"), "90,0000");
    EXPECT_EQ(desk.field("Prognozowany stan końcowy magazynu: Wartość wg cen na zam."), "8 640,00");
    desk.picture("suma_zamowien_artykulu");
    desk.key(Key::Esc);

    desk.key(Key::F8);
    EXPECT_FALSE(desk.has("3) Pozycje"));
    desk.press("Tylko zamówienia z niezrealizowanymi pozycjami");
    desk.type("Opis pozycji zawiera tekst", "palecie");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Numer"}), "d\n");
    desk.key(Key::Ctrl + Key::F8);
    desk.choose("b");
    desk.key(Key::Space);
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(desk.field("Pozostało do odbioru: Ilość"), "20,0000");
    desk.press("tylko zamówienia filtrowane");
    EXPECT_EQ(desk.field("Pozostało do odbioru: Ilość"), "50,0000");
    desk.key(Key::Esc);
    desk.key(Key::F7);
    EXPECT_EQ(desk.rows("", {"Numer"}), "b\na\n");
    desk.key(Key::F2);
    EXPECT_THAT(desk.hostEvents, testing::ElementsAre(Event::OpenDocument));
}

TEST_F(OrdersOfArticles, ADiscountLeavesTheValueAtPurchasePrices)
{
    db.execute("update POZYCJA_ZAMOWIENIA set NARZUT=-10 where ID_ARTYKULU={}", paint);
    openHistory(0);
    desk.key(Key::Ctrl + 'S');
    EXPECT_EQ(desk.field("Pozostało do odbioru: Wartość wg cen ewid. zakupu"), "3 000,00");
    EXPECT_EQ(desk.field("Pozostało do odbioru: Wartość wg cen na zam."), "4 320,00");
    EXPECT_EQ(desk.field("Prognozowany stan końcowy magazynu: Wartość wg cen ewid. zakupu"), "5 400,00");
}

TEST_F(OrdersOfArticles, HistoryHidesNamesAndPricesAndRefusesChangesWithoutTheRights)
{
    desk.loginAs(guest);
    openHistory(1, cable);
    EXPECT_EQ(desk.title(), "Planowany odbiór asortymentu Przewód YDY 3x1,5");
    EXPECT_EQ(desk.rows("", {"Zamówiono", "Kontrahent", "Cena netto"}), "2,5000 | ***** | \n");
    desk.key(Key::F2);
    desk.answer("Brak uprawnień na edycję zamówień!");
    EXPECT_THAT(desk.hostEvents, testing::IsEmpty());
}

}
