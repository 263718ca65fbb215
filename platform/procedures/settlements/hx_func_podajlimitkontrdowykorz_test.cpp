#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/company.hpp"
#include <gtest/gtest.h>

// A limit of 1000 with three days of grace; 100 is overdue, 200 is late within the grace, and an issue of 24.60 is not invoiced.
TEST(CreditLeft, FollowsThePayersRule)
{
    Company company;
    ref payer = company.contractor("Dłużnik");
    ref issue = company.issue({{sample::cement}}, {.contractor = payer});
    for (auto [invoice, amount, due] : {std::tuple(900001, 100, -4), {900002, 200, -3}})
        company.db.execute("insert into ROZRACHUNEK(ID_PLATNIKA, TYP_PLATNIKA, TYP_DOK, ID_DOKUMENTU, RODZAJ, POZOSTALO, TERMIN_PLATNOSCI) "
                           "values ({}, 'k', 'h', {}, 'N', {}, {})",
                           payer, invoice, amount, Company::today() + due);
    struct {
        int rule, object;
        ref document;
        bool issues;
        decimal left;
    } cases[] = {
        {0, 1, 0, true, 999999999}, {1, 1, 0, true, 0},         {2, 1, 0, true, 0},     {2, 2, 900001, true, 999999999},
        {3, 1, 0, false, 850},      {4, 1, 0, false, 650},      {4, 1, 0, true, 625.4}, {4, 1, issue, true, 650},
        {5, 1, 0, false, 0},        {5, 2, 900001, false, 750},
    };
    for (auto c : cases) {
        company.db.execute("update KONTRAHENT set BLOKOWANIE={}, LIMIT_KUPIECKI=1000, DNI_PO_TERMINIE=3 where ID_KONTRAHENTA={}", c.rule,
                           payer);
        EXPECT_EQ(company.db.value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({},{},{},50,{},{})", payer, c.document, c.object,
                                            Company::today(), c.issues),
                  c.left)
            << c.rule << ' ' << c.document;
    }
}

TEST(CreditLeft, OfAPayerIsUsedByAllWhoPayThroughHimAndLessWhatCameBack)
{
    Company company;
    sample::InvoiceClerk biller(company.db);
    const ref payer = company.contractor("Centrala"), branch = company.contractor("Oddział");
    company.db.execute("update KONTRAHENT set ID_PLATNIKA={} where ID_KONTRAHENTA={}", payer, branch);
    company.db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=2000 where ID_KONTRAHENTA={}", payer);
    company.issue({{sample::paint, 1, 100}}, {.contractor = branch});
    const ref sold = biller.invoice({{sample::paint, 10, 100}}, {.contractor = branch}), returned = biller.correct(sold);
    company.setQuantity(biller.positions(returned)[0], 6);
    biller.approve(returned);
    for (auto [contractor, object] : {std::pair{payer, 2}, {branch, 1}})
        EXPECT_EQ(company.db.value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({},0,{},0,{},1)", contractor, object, TODAY()),
                  2000 - 123 - 738);
}

// A piece is 123 gross, and so is a deposit of 2.5 pallets.
TEST(CreditLeft, CountsGoodsOnceOnTheirWayToAnInvoiceAndNoneThatArePaidFor)
{
    Company company;
    sample::InvoiceClerk biller(company.db);
    const ref payer = company.contractor("Odbiorca");
    company.db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=1000 where ID_KONTRAHENTA={}", payer);
    const auto left = [&](decimal amount = 0, ref invoice = 0) {
        return company.db.value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({},{},2,{},{},1)", payer, invoice, amount, TODAY());
    };
    const auto attach = [&](ref invoice, ref issue) {
        company.db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issue, sample::administrator);
    };
    const ref first = company.issue({{sample::paint, 1, 100}}, {.contractor = payer}), invoice = biller.open({.contractor = payer});
    attach(invoice, first);
    EXPECT_EQ(left(), 877) << "on an open invoice";
    EXPECT_EQ(left(123, invoice), 877) << "for that invoice itself";
    biller.approve(invoice);
    EXPECT_EQ(left(), 877);
    const ref second = company.issue({{sample::paint, 1, 100}}, {.contractor = payer});
    biller.change(invoice);
    attach(invoice, second);
    company.db.call("QZ_OdlaczWZdoDokumentuHandlowego", invoice, first, 0);
    EXPECT_EQ(left(), 754) << "one exchanged for another";
    biller.approve(invoice);
    EXPECT_EQ(left(), 754);

    for (decimal quantity : {5, -3}) {
        const ref lent = company.document(sample::type::RO, {{sample::pallet, quantity}}, {.contractor = payer});
        settlements::settlePackaging(company.db, lent, "przelew", 14, {.user = sample::administrator});
    }
    EXPECT_EQ(left(), 754 - 98.4) << "packaging that has not come back";

    const ref order = company.order({{sample::transport, 10, 100}}, payer);
    biller.payInAdvance(order, 1230);
    EXPECT_EQ(left(1230), 754 - 98.4) << "ordered and paid";
    company.db.execute("update KONTRAHENT set LIMIT_KUPIECKI=0 where ID_KONTRAHENTA={}", payer);
    EXPECT_LE(left(1230), 0) << "with an issue that is not";
    company.remove(first);
    EXPECT_GT(left(1230), 0) << "paid goods need no credit";

    const ref other = biller.open({.contractor = payer});
    EXPECT_GT(left(0, other), 0) << "they may yet come onto it";
    biller.add(other, {sample::transport, 1, 100});
    EXPECT_LE(left(123, other), 0) << "others do";
}
