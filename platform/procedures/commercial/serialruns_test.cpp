#include "platform/procedures/commercial/copies.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <csignal>
#include <sys/wait.h>
#include <thread>

using namespace sample;

namespace {
void issueToAll(const std::string& file, ref user, ref pattern, const std::vector<ref>& contractors)
{
    Server db(file);
    for (ref each : contractors)
        db.run(call(
            WU_GenerujDokSeryjne{.user = user, .pattern = pattern, .day = TODAY(), .contractor = each, .skipIssued = true, .pay = true}));
}
}

TEST(SerialRuns, SideBySideAndKilledMakeEveryDocumentOnce)
{
    Company company;
    const ref pattern = InvoiceClerk(company.db).invoice({{screws, 10}, {transport}}, {.paymentForm = "gotówka", .registration = 4});
    std::vector<ref> contractors;
    for (int i = 0; i < 60; ++i) contractors.push_back(company.contractor("Abonent " + std::to_string(i)));
    useDatabase(nullptr);  // a connection must not cross a fork
    const std::string made = " from DOKUMENT_HANDLOWY_V where ID_SZABDOKSER > 0";
    for (int reached : {5, 15, 25, 35}) {
        std::vector<pid_t> programs;
        for (ref user : {administrator, storeman}) {
            if (programs.emplace_back(fork()) != 0) continue;
            try {
                issueToAll(company.file(), user, pattern, contractors);
            } catch (const std::exception&) {
                _exit(1);
            }
            _exit(0);
        }
        Server watching(company.file());
        for (int tries = 0; tries < 20'000 && watching.value<int>("select count(*)" + made) < reached; ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        for (pid_t program : programs) {
            ASSERT_GT(program, 0);
            kill(program, SIGKILL);
            int status = 0;
            waitpid(program, &status, 0);
            EXPECT_FALSE(WIFEXITED(status) && WEXITSTATUS(status) != 0);
        }
    }
    issueToAll(company.file(), administrator, pattern, contractors);
    Server db(company.file());
    EXPECT_EQ(shown(db.query("select count(*), count(distinct ID_KONTRAHENTA), count(distinct NUMER), total(POZOSTALO)" + made)),
              "60|60|60|0");
    EXPECT_EQ(Clerk(db).stock(screws), 4400);
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
}

TEST(SerialRuns, TakeMoneyForGoodsAndPackagingOnlyWhenAskedAndNeverFromACard)
{
    Company company;
    company.db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'OpakowaniaPowiazane', 'Tak')");
    for (auto [form, pay, left] :
         {std::tuple{"gotówka", true, "0|0"}, {"gotówka", false, "787.2|49.2"}, {"karta kredytowa", true, "787.2|49.2"}}) {
        const ref pattern = InvoiceClerk(company.db).invoice({{bricks, 400}}, {.paymentForm = form, .registration = 4}),
                  buyer = company.contractor(form + std::to_string(pay));
        company.db.run(
            call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY(), .contractor = buyer, .pay = pay}));
        EXPECT_EQ(shown(company.db.query("select total(iif(TYP_DOK = 'h', POZOSTALO, 0)), total(iif(TYP_DOK = 'm', POZOSTALO, 0))"
                                         " from ROZRACHUNEK where ID_PLATNIKA = {}",
                                         buyer)),
                  left)
            << form;
    }
}

TEST(SerialRuns, AnotherContractorGetsNoRemarkOfTheTemplatesOwn)
{
    Company company;
    Server& db = company.db;
    const ref pattern = InvoiceClerk(db).invoice({{transport}}, {.registration = 4});
    db.execute("update KONTRAHENT set UWAGI = 'Dzwonić do Ewy' where ID_KONTRAHENTA = {}", customer);
    db.execute("update DOKUMENT_HANDLOWY set UWAGI = 'Abonament' || char(13, 10) || 'Dzwonić do Ewy' where ID_DOKUMENTU_HANDLOWEGO = {}",
               pattern);
    for (auto [contractor, remarks] : {std::pair{customer, "Abonament\r\nDzwonić do Ewy"}, {regularCustomer, "Abonament"}}) {
        const ref id =
            db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY(), .contractor = contractor}));
        EXPECT_EQ(db.value<std::string>("select UWAGI from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", id), remarks);
    }
}

TEST(SerialRuns, BigOnesGetTheDiscountOfTheirValue)
{
    Company company;
    Server& db = company.db;
    db.execute("update KONTRAHENT set DOMYSLNY_RABAT = -5 where ID_KONTRAHENTA = {}", customer);
    const ref pattern = InvoiceClerk(db).invoice({{transport, 40, 1}}, {.registration = 4});
    const auto issued = [&](std::initializer_list<text> settings) {
        db.execute("delete from PARAMETR_KONFIGURACJI where KLUCZ like 'ProgiRabat%'");
        for (text key : settings)
            db.execute(
                "insert into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC) values ('u', 0, {}, {}, 'Tak')",
                administrator, key);
        const ref id =
            db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY(), .currentPrices = true}));
        return shown(db.query("select distinct RABAT2 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", id));
    };
    EXPECT_EQ(issued({}), "-5");
    EXPECT_EQ(issued({"ProgiRabat"}), "-6.9");  // 5 % and 2 %
    EXPECT_EQ(issued({"ProgiRabat", "ProgiRabatDeaktKontr"}), "-2");
    db.execute("update PROGI_RABATOWE set ID_FIRMY = ID_FIRMY + 1");
    EXPECT_EQ(issued({"ProgiRabat", "ProgiRabatDeaktKontr"}), "-5") << "another company's replace nothing";
}
