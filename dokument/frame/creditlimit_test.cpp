#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/settings.hpp"
#include <gtest/gtest.h>

namespace {

// A new customer with a limit of 1000.
class CreditLimit : public testing::Test {
protected:
    ~CreditLimit() noexcept override {}
    CreditLimit()
    {
        desk.company.db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=1000 where ID_KONTRAHENTA={}", customer);
        desk.run([] { USTAWPARAMKONF("s", "WliczajWZDoLimitu", "Tak"); });
    }
    bool check(decimal amount, bool silent = false)
    {
        return KontrolaLimituKupieckiego(customer, LimitObject::warehouseDocument, TODAY(), DocumentFamily::warehouse, 0, amount, silent,
                                         lifted);
    }
    bool change(decimal after, decimal before) { return KontrolaLimituKupieckiegoKwoty(DocumentFamily::warehouse, lifted, after, before); }

    Desk desk;
    ref customer = desk.company.contractor("Na kredyt");
    byte lifted = 0;
    std::vector<int> answers;
};

TEST_F(CreditLimit, ExhaustedLimitBlocksUnlessOnlyRead)
{
    desk.open([&] { answers = {check(999.99), check(1000, true), check(1000)}; });
    desk.answer("Wydanie z magazynu zablokowane!");
    EXPECT_EQ(answers, (std::vector{1, 1, 0}));
    EXPECT_EQ(lifted, 0);
}

TEST_F(CreditLimit, RiseIsHeldAgainstWhatWasLeft)
{
    desk.open([&] { answers = {check(899.9), change(100.4, 0.3), change(100.11, 0), check(1500, true), change(10, 20)}; });
    desk.answer("Kwota limitu kupieckiego wynosi 100,10.");
    EXPECT_EQ(answers, (std::vector{1, 1, 0, 1, 1}));
}

TEST_F(CreditLimit, PasswordLiftsTheLimitForTheRestOfTheDocument)
{
    desk.company.db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('LIMIT_KUPIECKI', {})", hashOfPassword("szef"));
    desk.run([] { USTAWPARAMKONF("s", "BlokFuncHaslo", "Tak"); });
    auto enter = [&](text password) {
        desk.type("Hasło", password);
        desk.press("OK");
    };
    desk.open([&] { answers = {check(1000), check(900), change(101, 0), lifted, change(101, 0), change(50000, 0), check(2000)}; });
    enter("zgaduję");
    desk.answer("Nieprawidłowe hasło!");
    desk.key(Key::Esc);
    desk.answer("Wydanie z magazynu zablokowane!");
    desk.key(Key::Esc);
    desk.answer("Przekroczono limit kupiecki!");
    enter("szef");
    enter("szef");  // a new reading of the limit asks anew
    EXPECT_EQ(answers, (std::vector{0, 1, 0, 0, 1, 1, 1}));
    EXPECT_EQ(lifted, 1);
}

TEST_F(CreditLimit, IssuesAreFreeWhenTheyDoNotCount)
{
    desk.run([&] {
        USTAWPARAMKONF("s", "WliczajWZDoLimitu", "Nie");
        answers = {check(5000), change(9000, 0)};
    });
    EXPECT_EQ(answers, (std::vector{1, 1}));
    EXPECT_EQ(lifted, 1);
}

TEST_F(CreditLimit, FailedReadBlocks)
{
    desk.company.db.execute("alter table KONTRAHENT rename column LIMIT_KUPIECKI to GONE");
    desk.open([&] { answers = {check(1)}; });
    desk.answer("Nie można sprawdzić limitu kupieckiego!");
    EXPECT_EQ(answers, std::vector{0});
}

}
