#include "platform/common/dictionaries/pickers.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/kadris/window.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/passwords.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/kraje.hpp"
#include "platform/tables/kurs_waluty.hpp"
#include "platform/tables/magazyn.hpp"
#include <gmock/gmock.h>

using namespace sample;
using testing::HasSubstr, testing::Not;

namespace {
struct Pickers : testing::Test {
    ~Pickers() noexcept override {}
    Desk desk;
    Server& db = desk.company.db;
};

void accountsOfCustomer()
{
    KON.read(customer);
    RACHUNKI_KONTRAHENTA_BRW();
}
}

TEST_F(Pickers, EachDictionaryAddsAndDeletesARow)
{
    struct Case {
        std::function<void()> window;
        std::vector<std::pair<text, text>> typed;  // the last one shows in the list
    };
    const Case cases[] = {
        {[] { MAGAZYN_BRW(company); }, {{"Symbol", "N"}, {"Nazwa", "Nowy"}}},
        {[] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(); }, {{"Sygnatura", "WN"}, {"Nazwa", "Nowy"}}},
        {[] { TYP_DOKUMENTU_HANDLOWEGO_BRW(); }, {{"Sygnatura", "FX"}, {"Nazwa", "Nowy"}}},
        {[] { OSOBA_POWIAZANA_BRW(customer); }, {{"Imię i nazwisko", "Nowy"}}},
        {[] { OSOBA_POWIAZANA_BRW(-1); }, {{"Imię i nazwisko", "Nowy"}}},
        {[] { FORMA_DOSTAWY_BRW(company); }, {{"Nazwa", "Nowy"}}},
        {[] { FORMA_PLATNOSCI_BRW(); }, {{"Nazwa", "Nowy"}}},
        {PRACOWNIK_BRW, {{"Nazwisko", "Nowy"}}},
        {[] { ETYKIETA_DOKUMENTU_BRW("1"); }, {{"Nazwa", "Nowy"}}},
        {KRAJ_BRW, {{"Symbol", "XX"}, {"Nazwa", "Nowy"}}},
        {WOJEWODZTWO_BRW, {{"Nazwa", "Nowy"}}},
        {WALUTY_BRW, {{"Symbol", "XXX"}, {"Nazwa", "Nowy"}}},
        {RACHUNKI_FIRMY_BRW, {{"Numer rachunku", "DE89370400440532013000"}, {"Bank", "Nowy"}}},
        {accountsOfCustomer, {{"Numer rachunku", "DE89370400440532013000"}, {"Opis", "Nowy"}}},
    };
    for (const auto& [window, typed] : cases) {
        desk.open(window);
        const std::string name = desk.window().procedure, before = desk.rows();
        SCOPED_TRACE(name);
        desk.press("Dodaj");
        for (auto [field, value] : typed) desk.type(field, value);
        EXPECT_EQ(desk.flaws(), "");
        desk.picture(name + "_form");
        desk.press("Zapisz");
        EXPECT_EQ(desk.flaws(), "");
        desk.picture(name);
        EXPECT_THAT(desk.rows(), HasSubstr("Nowy"));
        desk.press("Usuń");
        desk.answer("usun", "Tak");
        EXPECT_EQ(desk.rows(), before);
        desk.press("Zamknij");
    }
}

TEST_F(Pickers, StartOnTheBuffersRowAndLeaveTheChoiceThere)
{
    std::vector<std::string> left;
    desk.open([&] {
        KRA.SYMBOL = "PL";
        for (int turn = 0; turn < 2; ++turn) {
            GLOBALREQUEST = selectRecord;
            KRAJ_BRW();
            left.push_back(KRA.SYMBOL + std::to_string(GLOBALRESPONSE));
        }
    });
    EXPECT_EQ(desk.selected("Nazwa"), "Polska");
    desk.keys("niem");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Nazwa"), "Niemcy");
    desk.key(Key::Down);
    desk.key(Key::Esc);
    EXPECT_THAT(left, testing::ElementsAre("DE1", "DE2"));
}

TEST_F(Pickers, ARowInUseKeepsItsKeyAndCannotBeDeleted)
{
    desk.open(KRAJ_BRW);
    desk.choose("Polska");
    desk.press("Usuń");
    desk.answer("jest używany");
    desk.press("Popraw");
    EXPECT_FALSE(desk.enabled("Symbol"));
    desk.type("Nazwa", "niemcy");
    desk.press("Zapisz");
    desk.answer("już istnieje");
    desk.type("Nazwa", "Rzeczpospolita");
    desk.press("Zapisz");
    EXPECT_EQ(desk.selected("Nazwa"), "Rzeczpospolita");
    EXPECT_EQ(db.value<std::string>("select NAZWA from KRAJE where SYMBOL='PL'"), "Rzeczpospolita");
}

TEST_F(Pickers, TheAccountOnAPurchaseStaysWhoeverPaysFor)
{
    db.execute("insert into RACHUNEK_KONTRAHENTA (ID_RACHUNKU, ID_KONTRAHENTA, NUMER_RACHUNKU) values (900, {}, 'DE89370400440532013000')",
               customer);
    const ref purchase = InvoiceClerk(db).invoice({{cement, 1}}, {.type = type::FZ});
    db.execute("update DOKUMENT_HANDLOWY set ID_PLATNIKA={}, ID_RACHUNKU=900 where ID_DOKUMENTU_HANDLOWEGO={}", customer, purchase);
    desk.open(accountsOfCustomer);
    desk.choose("DE89370400440532013000");
    desk.press("Usuń");
    desk.answer("jest używany");
}

TEST_F(Pickers, WithoutTheRightTheyOnlyPick)
{
    desk.loginAs(storeman);
    desk.open([] {
        GLOBALREQUEST = selectRecord;
        PRACOWNIK_BRW();
    });
    EXPECT_FALSE(desk.enabled("Dodaj") || desk.enabled("Popraw") || desk.enabled("Usuń"));
    EXPECT_TRUE(desk.enabled("Wybierz"));
    desk.key(Key::Insert);
    EXPECT_EQ(desk.title(), "Pracownicy");
}

TEST_F(Pickers, WarehousesAreMarkedAnewForWhoeverWaitsForThem)
{
    std::vector<ref> marked;
    const auto several = [&] {
        const MarkSet chosen(MarkKind::warehouses);
        GLO::KONTEKST = "MAGIK";
        GLOBALREQUEST = selectRecord;
        MAGAZYN_BRW(company);
        marked = markedIds(MarkKind::warehouses);
    };
    desk.open(several);
    EXPECT_EQ(GLO::KONTEKST, "");
    desk.choose("SK");
    desk.key(Key::Space);
    desk.picture("warehouses_marked");
    desk.press("Wybierz");
    EXPECT_THAT(marked, testing::ElementsAre(secondWarehouse));
    desk.open(several);
    EXPECT_EQ(ILEZAZNACZONYCH(MarkKind::warehouses), 0);
    desk.key(Key::Space);
    desk.key(Key::Esc);
    EXPECT_THAT(marked, testing::IsEmpty());
}

TEST_F(Pickers, ATransferIsOfferedAnotherWarehouseFirst)
{
    MAG.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    ref target;
    desk.open([&] {
        GLO::KONTEKST = "MM";
        if (picked(MAGAZYN_BRW, company)) target = MAG.ID_MAGAZYNU;
    });
    desk.key(Key::Enter);
    EXPECT_NE(target, ref());
    EXPECT_NE(target, GLO::ID_MAGAZYNU);
}

TEST_F(Pickers, ANewTypeOfDocumentCanBeUsedAtOnce)
{
    desk.open([] { TYP_DOKUMENTU_MAGAZYNOWEGO_BRW("Rodzaj='Rozchód'"); });
    EXPECT_THAT(desk.rows(), Not(HasSubstr("PZ")));
    desk.press("Dodaj");
    desk.type("Sygnatura", "WP");
    desk.type("Nazwa", "Wydanie próbek");
    desk.press("Zapisz");
    const ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where SYGNATURA='WP'");
    EXPECT_EQ(desk.company.number(desk.company.document(type, {{cement, 1}})), "WP 0001/24/MG");
    desk.press("Usuń");
    desk.answer("jest używany");
}

TEST_F(Pickers, ALabelsNewColoursReachTheLists)
{
    desk.open([] { ETYKIETA_DOKUMENTU_BRW("1"); });
    desk.choose("Pilne");
    desk.press("Popraw");
    desk.press("Kolor tła");
    desk.answerWith("4660");
    desk.press("Zapisz");
    EXPECT_EQ(desk.cell("Pilne", "Nazwa").background, 4660);
    EXPECT_TRUE(ETYKIETYTABDOD.find(&LabelColours::KOLOR_TLA, 4660));
}

TEST_F(Pickers, UnitsConvertTheQuantity)
{
    std::string answer;
    desk.open([&] {
        const ref piece = db.value<ref>("select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU={}", screws);
        answer = textOf(WYBIERZJEDNOSTKEARTYKULU(screws, piece, 250, 250, 1, "szt"));
        answer += " " + JED.SKROT;
    });
    EXPECT_THAT(desk.selected("Skrót"), HasSubstr("szt"));
    desk.choose("op");
    desk.picture("units");
    desk.press("Wybierz");
    EXPECT_EQ(answer, "2.5 op");
}

TEST_F(Pickers, ATypedRateHoldsFromToday)
{
    db.execute("update KURS_WALUTY set ID_BANKU={}", KursWaluty::ofDocument);
    desk.open(WALUTY_BRW);
    desk.choose("EUR");
    desk.press("Popraw");
    desk.type("Kurs od dziś", "4,5678");
    desk.press("Zapisz");
    EXPECT_EQ(desk.selected("Ostatni kurs"), "4,5678");
    EXPECT_NE(WAL_POBIERZPRZELICZNIK("", "EUR", TODAY() - 1), 4.5678);
    EXPECT_EQ(WAL_POBIERZPRZELICZNIK("", "EUR", TODAY() + 7), 4.5678) << "also where the last one had come with a document";
}

TEST_F(Pickers, AccountNumbersAreChecked)
{
    desk.open(accountsOfCustomer);
    desk.press("Dodaj");
    desk.type("Numer rachunku", "61109010140000071219812875");
    desk.type("Bank", "Bank Nowy");
    desk.press("Zapisz");
    desk.answer("Niepoprawny numer");
    desk.type("Numer rachunku", "PL61109010140000071219812874");
    desk.press("Zapisz");
    EXPECT_THAT(desk.rows(), HasSubstr("Bank Nowy | 61 1090 1014 0000 0712 1981 2874 | PLN"));
}

TEST_F(Pickers, TheShopKeepsOnlyAHashOfThePassword)
{
    desk.open([] { HASLO_INTER_0001_002_BRW(customer); });
    desk.type("Login", "budomex");
    desk.type("Nowe hasło", "bardzo tajne");
    desk.press("Zapisz");
    desk.answer("nie są takie same");
    desk.type("Powtórz hasło", "bardzo tajne");
    desk.picture("shop_password");
    desk.press("Zapisz");
    const auto stored = db.value<std::string>("select HASLO from HASLO_SKLEPU where LOGIN='budomex'");
    EXPECT_TRUE(passwordMatches("bardzo tajne", stored));
    EXPECT_THAT(stored, Not(HasSubstr("tajne")));
}
