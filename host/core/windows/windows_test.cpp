#include "dokument/filters.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/common/devices/simulation.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/common/tasks.hpp"
#include "platform/desk/desk.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

using namespace sample;
using testing::HasSubstr, testing::Not;

namespace {
struct HostWindows : testing::Test {
    ~HostWindows() noexcept override {}
    Desk desk;
    int openFor(ref contractor, void (*window)())
    {
        return desk.open([=] {
            GLO::KONTEKST = std::to_string(contractor);
            window();
        });
    }
    void refreshFor(ref contractor, int thread)
    {
        desk.run([=] {
            GLO::KONTEKST = std::to_string(contractor);
            post(Event::RefreshFor, thread);
        });
    }
};
}

TEST_F(HostWindows, SettlementsFollowTheContractorAskedFor)
{
    const ref debtor = desk.company.contractor("Dłużnik");
    desk.company.db.execute(
        "insert into ROZRACHUNEK (ID_FIRMY, ID_PLATNIKA, NUMER, RODZAJ, TERMIN_PLATNOSCI, POZOSTALO, ROZLICZONY)"
        " values (1,{},'FV 1','N',{},100,0), (1,{},'FV 2','N',{},20,1), (1,{},'FV 3','N',{},0,2), (1,{},'FV 4','N',{},-30,1)",
        debtor, TODAY() - 3, debtor, TODAY(), debtor, TODAY(), debtor, TODAY() - 1);
    desk.company.db.execute("insert into ROZRACHUNEK (ID_FIRMY, ID_PLATNIKA, NUMER, RODZAJ, TERMIN_PLATNOSCI, POZOSTALO, ROZLICZONY)"
                            " values (1,{},'FV 9','N',{},7,0)",
                            customer, TODAY());
    const int thread = openFor(customer, showSettlements);
    EXPECT_EQ(desk.title(), "Rozrachunki: Budomex");
    EXPECT_EQ(desk.flaws(), "");
    refreshFor(debtor, thread);
    desk.picture("settlements");
    EXPECT_EQ(desk.rows("", {"Dokument", "Dni zwłoki", "Pozostało"}), "FV 1 | 3 | 100,00\nFV 4 |  | -30,00\nFV 2 |  | 20,00\n");
    const auto sums = [&] { return desk.field("Należności") + " " + desk.field("w tym po terminie") + " " + desk.field("Zobowiązania"); };
    desk.company.db.execute("update ROZRACHUNEK set POZOSTALO=60 where ID_PLATNIKA={} and NUMER='FV 1'", debtor);
    desk.key(Key::F5);
    EXPECT_EQ(desk.selected("Pozostało") + "; " + sums(), "60,00; 80,00 60,00 30,00");
    desk.company.db.execute("update ROZRACHUNEK set POZOSTALO=100 where ID_PLATNIKA={} and NUMER='FV 1'", debtor);
    desk.key(Key::F5);
    EXPECT_EQ(sums(), "120,00 100,00 30,00");
    refreshFor(ref(), thread);
    EXPECT_NE(sums(), "120,00 100,00 30,00");
    desk.pick("Sortuj wg", "kontrahent (intuicja)");
    desk.fill("Szukaj", "Dłużnik");
    EXPECT_EQ(sums(), "120,00 100,00 30,00") << "of those who were searched for";
}

TEST_F(HostWindows, WhoComesBackToTheSettlementsSeesTheSumsOfTheirRows)
{
    const ref debtor = desk.company.contractor("Dłużnik");
    InvoiceClerk biller(desk.company.db);
    biller.invoice({{transport, 1, 100}}, {.contractor = debtor});
    openFor(debtor, showSettlements);
    for (bool onlyOpen : {true, false}) {
        if (!onlyOpen) desk.press("Tylko nierozliczone");
        desk.open([] { KRAJ_BRW(); });
        biller.prepayment(20, {.contractor = debtor});
        biller.invoice({{transport, 1, 100}}, {.contractor = debtor});
        desk.activate("Rozrachunki");
        EXPECT_EQ(desk.field("Należności") + " " + desk.field("Zobowiązania"), onlyOpen ? "246,00 20,00" : "369,00 40,00");
    }
}

TEST_F(HostWindows, AnOldInvoiceIsPaidTodayFromItsSettlement)
{
    const ref debtor = desk.company.contractor("Dłużnik");
    InvoiceClerk(desk.company.db).invoice({{transport, 1, 100}}, {.contractor = debtor, .day = TODAY() - 20});
    openFor(debtor, showSettlements);
    desk.fill("Szukaj", "Ktoś inny");
    desk.key(Key::F7);
    EXPECT_EQ(desk.title(), "Rozrachunki: Dłużnik");
    desk.fill("Szukaj", "Dłuż");
    desk.key(Key::F7);
    desk.key(Key::Insert);
    desk.fill("Wpłacono", "23");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("częściowe rozliczenie", "Tak");
    EXPECT_EQ(desk.selected("Pozostało") + " " + desk.field("Należności"), "100,00 100,00");
    EXPECT_EQ(desk.company.db.value<date>("select DATA from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={}", debtor), TODAY());
    EXPECT_EQ(inconsistencies(desk.company.db), std::vector<std::string>());
}

TEST_F(HostWindows, AWrongPaymentIsTakenBackAndAnOverpaymentGivenBack)
{
    auto& db = desk.company.db;
    const ref debtor = desk.company.contractor("Dłużnik");
    InvoiceClerk biller(db);
    const ref invoice = biller.invoice({{transport, 1, 100}}, {.contractor = debtor, .paymentForm = "gotówka"});
    openFor(debtor, showSettlements);
    desk.press("Tylko nierozliczone");
    EXPECT_EQ(desk.flaws(), "");
    desk.press("Cofnij płatność");
    desk.answer("Czy cofnąć płatność KP", "Tak");
    EXPECT_EQ(desk.selected("Pozostało"), "123,00");
    desk.picture("settlements with payments");
    desk.key(Key::Esc);

    biller.prepayment(50, {.contractor = debtor, .paymentForm = "gotówka"});
    biller.remove(invoice);
    openFor(debtor, showSettlements);
    desk.press("Zwrot nadpłaty");
    EXPECT_EQ(desk.field("Forma"), "gotówka");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("refund");
    desk.fill("Kwota zwrotu", "20");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Pozostało"}), "30,00\n");
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
}

TEST_F(HostWindows, AnOverpaymentGoesBackTheWayThatMostOfItCame)
{
    auto& db = desk.company.db;
    InvoiceClerk biller(db);
    const struct {
        std::vector<std::pair<std::string, decimal>> came;
        text proposed;
    } cases[] = {
        {{{"przelew", 246}}, "przelew"},
        {{{"gotówka", 246}}, "gotówka"},
        {{{"pobranie", 246}}, "przelew"},
        {{{"gotówka", 46}, {"przelew", 200}}, "przelew"},
        {{{"przelew", 46}, {"gotówka", 200}}, "gotówka"},
        {{{"karta kredytowa", 146}, {"przelew", 100}}, "karta kredytowa"},
    };
    for (const auto& [came, proposed] : cases) {
        const ref debtor = desk.company.contractor("Dłużnik " + std::to_string(&came - &cases[0].came));
        const ref invoice = biller.invoice({{transport, 2, 100}}, {.contractor = debtor});
        const ref settlement = settlements::find(db, settlements::ofInvoice, invoice);
        for (const auto& [form, amount] : came)
            db.atomic([&] {
                const auto means = form == "gotówka" ? settlements::Means::cash : settlements::Means::other;
                settlements::pay(db, settlement, amount, {means, form}, {.till = till, .user = administrator});
            });
        biller.change(invoice);
        desk.company.setQuantity(biller.positions(invoice)[0], 1);
        biller.approve(invoice);
        openFor(debtor, showSettlements);
        desk.press("Zwrot nadpłaty");
        EXPECT_EQ(desk.field("Forma"), proposed);
        desk.key(Key::Esc);
        desk.key(Key::Esc);
    }
}

TEST_F(HostWindows, ACashierIsProposedTheFormThatHeMayBook)
{
    auto& db = desk.company.db;
    InvoiceClerk(db).prepayment(50, {.contractor = customer});
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, 'Rozr'), ({}, 'ORozrK'), ({}, 'DostDoZob')", guest, guest, guest);
    desk.loginAs(guest);
    openFor(customer, showSettlements);
    desk.press("Zwrot nadpłaty");
    EXPECT_EQ(desk.field("Forma"), "gotówka");
}

TEST_F(HostWindows, APaymentOfSeveralReceiptsIsPrintedAndTakenBackForOne)
{
    auto& db = desk.company.db;
    const ref debtor = desk.company.contractor("Dłużnik");
    db.execute("update KONTRAHENT set ZBIORCZE_PLATNOSCI=1");
    desk.run([] { USTAWPARAMKONF("s", "KPDoDetalu", "Zbiorcze"); });
    for (decimal price : {100, 200, 400})
        InvoiceClerk(db).invoice({{transport, 1, price}}, {.type = type::PR, .contractor = debtor, .paymentForm = "gotówka"});
    const auto payments = [&] { return shown(db.query("select KWOTA, ZBIORCZY from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={}", debtor)); };
    EXPECT_EQ(payments(), "700|1");
    openFor(debtor, showSettlements);
    desk.press("Tylko nierozliczone");
    desk.choose("PR 0002");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("collected payment");
    desk.press("Drukuj płatność");
    EXPECT_EQ(payments(), "700|2");
    desk.press("Cofnij płatność");
    desk.answer("zostanie o nią pomniejszony", "Tak");
    EXPECT_EQ(desk.selected("Pozostało"), "200,00");
    EXPECT_EQ(payments(), "500|2");
    EXPECT_EQ(inconsistencies(db), std::vector<std::string>());
}

TEST_F(HostWindows, EuroPayAnInvoiceInEuroWhateverTheDay)
{
    auto& db = desk.company.db;
    db.execute("insert or replace into KURS_WALUTY (SYM_WALUTY, DATA, ID_BANKU, KURS) values ('EUR', {}, 0, 4.5), ('EUR', {}, 0, 5)",
               TODAY() - 2, TODAY());
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    for (bool dayFirst : {true, false}) {
        const ref debtor = desk.company.contractor(dayFirst ? "Dłużnik" : "Inny dłużnik");
        InvoiceClerk(db).invoice({{transport, 1, 100}}, {.contractor = debtor, .day = TODAY() - 20, .currency = "EUR", .rate = 4});
        const auto chooseDay = [&] { desk.type("Data zapłaty", dateText(TODAY() - 2)); };
        openFor(debtor, showSettlements);
        desk.key(Key::F7);
        if (dayFirst) chooseDay();
        desk.key(Key::Insert);
        desk.key(Key::F7);
        desk.choose("EUR");
        desk.key(Key::Enter);
        EXPECT_EQ(desk.field("Wpłata w walucie"), "123,00");
        desk.key(Key::F10);
        if (!dayFirst) chooseDay();
        EXPECT_EQ(desk.rows("Kurs waluty", {"Kwota wal.", "Kwota"}), "123,00 | 553,50\n");
        desk.type("Data zapłaty", dateText(TODAY() + 1));
        desk.answer("nie może być późniejsza");
        EXPECT_EQ(desk.field("Data zapłaty"), dateText(TODAY() - 2));
        desk.key(Key::F10);
        EXPECT_EQ(desk.rows(""), "");
        EXPECT_EQ(shown(db.query("select KWOTA_WAL, KWOTA, {} - DATA from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={}", TODAY(), debtor)),
                  "123|553.5|2");
    }
}

TEST_F(HostWindows, ARefusedCardLeavesTheDayOfThePayment)
{
    const ref debtor = desk.company.contractor("Dłużnik");
    InvoiceClerk(desk.company.db).invoice({{transport, 1, 100}}, {.contractor = debtor, .day = TODAY() - 20});
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    openFor(debtor, showSettlements);
    desk.key(Key::F7);
    desk.type("Data zapłaty", dateText(TODAY() - 2));
    desk.key(Key::Insert);
    desk.key(Key::F6);
    desk.choose("karta kredytowa");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.answer("Terminal odrzucił");
    EXPECT_EQ(desk.field("Data zapłaty"), dateText(TODAY() - 2));
    desk.key(Key::Esc);
}

TEST_F(HostWindows, AnInvoiceInEuroIsPaidAtTheRateOfTheChosenDay)
{
    const ref debtor = desk.company.contractor("Dłużnik");
    desk.company.db.execute(
        "insert or replace into KURS_WALUTY (SYM_WALUTY, DATA, ID_BANKU, KURS) values ('EUR', {}, 0, 4.5), ('EUR', {}, 0, 5)", TODAY() - 2,
        TODAY());
    InvoiceClerk(desk.company.db).invoice({{transport, 1, 100}}, {.contractor = debtor, .day = TODAY() - 20, .currency = "EUR", .rate = 4});
    openFor(debtor, showSettlements);
    desk.key(Key::F7);
    EXPECT_EQ(desk.flaws(), "");
    desk.fill("Data zapłaty", dateText(TODAY() - 2));
    desk.picture("paying euro");
    desk.key(Key::Insert);
    EXPECT_EQ(desk.field("Wpłacono"), "553,50");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows(""), "");
    EXPECT_EQ(desk.company.db.value<date>("select DATA from DOKUMENT_FINANSOWY where ID_KONTRAHENTA={}", debtor), TODAY() - 2);
    EXPECT_EQ(inconsistencies(desk.company.db), std::vector<std::string>());
}

TEST_F(HostWindows, SettlementsNeedTheirRight)
{
    desk.loginAs(guest);
    openFor(customer, showSettlements);
    desk.answer("uprawnie");
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(HostWindows, ATaskMadeFromADocumentIsListedUntilItIsDone)
{
    desk.open([] {
        GENNOSTREL = {};
        GENNOSTREL.ID_KONTRAHENTA = supplier;
        GENNOSTREL.TEMAT = "Dokument magazynowy nr 7";
        NOSTREL_DODAJ_SRC(TODAY(), CLOCK(), storemanEmployee);
    });
    desk.type("Opis", "Wyjaśnić brak dwóch worków");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("task");
    desk.press("Zapisz");

    const int thread = openFor(customer, showTasks);
    EXPECT_THAT(desk.rows(), Not(HasSubstr("nr 7")));
    refreshFor(supplier, thread);
    EXPECT_EQ(desk.rows("", {"Temat", "Kontrahent"}), "Dokument magazynowy nr 7 | Cementownia Odra\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("tasks");
    desk.press("Zrobione");
    desk.press("Dodaj");
    desk.type("Temat", "Zamówić cement");
    desk.press("Zapisz");
    EXPECT_EQ(desk.rows("", {"Temat", "Kontrahent"}), "Zamówić cement | Cementownia Odra\n");
}

TEST_F(HostWindows, ATransferLeadsToItsOtherHalfAndItsDeliveries)
{
    const ref transfer = desk.company.transfer({{cement, 120}});
    desk.open([&] {
        GLO::ASYSTENTGRUPA.ID = std::to_string(transfer);
        GLO::ASYSTENTGRUPA.RODZAJ = 2;
        GLO::ASYSTENTGRUPA.TYTUL = "Dokumenty powiązane z MW";
        showLinkedDocuments();
    });
    EXPECT_EQ(desk.rows("", {"Powiązanie"}), "przesunięcie\ndostawa towaru\ndostawa towaru\n");
    desk.picture("linked");
    desk.press("Pokaż");
    EXPECT_THAT(desk.hostEvents, testing::ElementsAre(Event::OpenDocument));
}

TEST_F(HostWindows, AReceiptLeadsToItsInvoiceAndBack)
{
    InvoiceClerk biller(desk.company.db);
    const ref receipt = biller.invoice({{cement}}, {.type = type::PR}),
              invoice = biller.invoice({{cement}}, {.type = type::FN, .registration = 2});
    desk.company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_OBROTOWEJ={} where ID_DOK_HANDLOWEGO={}",
                            biller.positions(receipt).at(0), invoice);
    for (auto [document, links] : {std::pair{receipt, "dokument magazynowy\nfaktura do paragonu\n"}, {invoice, "paragon\n"}}) {
        desk.open([&] {
            GLO::ASYSTENTGRUPA.ID = std::to_string(document);
            GLO::ASYSTENTGRUPA.RODZAJ = 1;
            showLinkedDocuments();
        });
        EXPECT_EQ(desk.rows("", {"Powiązanie"}), links);
        desk.key(Key::Esc);
    }
}

TEST_F(HostWindows, CommercialTotalsSumWhatPassesTheFilter)
{
    auto invoices = desk.company.db.select<ref>("select top 2 ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where TYP_DOKUMENTU='s'");
    desk.company.db.execute("update DOKUMENT_HANDLOWY set WARTOSC_NETTO=321, UWAGI='targi' where ID_DOKUMENTU_HANDLOWEGO in ({},{})",
                            std::get<0>(invoices.at(0)), std::get<0>(invoices.at(1)));
    desk.company.db.execute("insert into DOKUMENT_HANDLOWY (ID_FIRMY, TYP_DOKUMENTU, TRYBREJESTRACJI, WARTOSC_NETTO, UWAGI) "
                            "values (1, 's', 4, 1000, 'szablon na targi')");
    desk.open(showCommercialTotals);
    desk.type("Uwagi dokumentu", "targi");
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Rozchody netto"), "642,00");
    desk.key(Key::Esc);
    EXPECT_EQ(FiltrDokHandl(1), "") << "the list of documents keeps its own filter";

    desk.loginAs(guest);
    desk.open(showCommercialTotals);
    desk.answer("Brak uprawnień");
    EXPECT_EQ(desk.windows(), 0);

    // Who may only add documents sees his own, and no sum of the others.
    desk.company.db.execute("update DOKUMENT_HANDLOWY set ID_UZYTKOWNIKA={} where ID_DOKUMENTU_HANDLOWEGO={}", guest,
                            std::get<0>(invoices[0]));
    for (text right : {"SumDokHandl", "PodglCen", "DDokHandl"})
        desk.company.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    desk.loginAs(guest);
    desk.open(showCommercialTotals);
    desk.key(Key::F10);
    EXPECT_EQ(desk.field("Rozchody netto"), "321,00");
}
