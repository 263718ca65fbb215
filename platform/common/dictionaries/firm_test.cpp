#include "platform/common/dictionaries/firm.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/rachunek_firmy.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

TEST(Firm, ANewDefaultAccountServesAtOnceAndCanBePicked)
{
    Desk desk;
    const ref before = GLO::ID_KONTA_BANKOWEGO;
    ref chosen;
    desk.open([&] { chosen = picked(RACHUNKI_FIRMY_BRW) ? RACHFIR.ID_RACHUNKU : ref(); });
    desk.key(Key::Insert);
    desk.type("Numer rachunku", "PL62 1090 1014 0000 0712 1981 2874");
    desk.press("Domyślny w tej walucie");
    desk.key(Key::F10);
    desk.answer("Niepoprawny numer rachunku!");
    desk.type("Numer rachunku", "DE89370400440532013000");
    desk.key(Key::F10);
    desk.press("Wybierz");
    EXPECT_NE(chosen, before);
    EXPECT_EQ(chosen, GLO::ID_KONTA_BANKOWEGO);
}

TEST(Firm, AWrongTaxNumberIsTypedAgainAtOnce)
{
    Desk desk;
    desk.open(editFirm);
    desk.key(Key::F2);
    desk.type("Kod pocztowy", "65001");
    desk.type("NIP", "1234567890");
    desk.press("Zapisz");
    desk.answer("Niepoprawny numer NIP!");
    desk.key(Key::Ctrl + 'A');
    desk.keys("9291234516");
    desk.key(Key::F10);
    EXPECT_EQ(shown(database().run(sqlText("select NIP, KOD_POCZTOWY from FIRMA where ID_FIRMY={}", GLO::ID_FIRMY))), "9291234516|65-001");
}

TEST(Firm, OldInvoicesAreStillThoseOfTheFirmAsItWas)
{
    Desk desk;
    sample::InvoiceClerk biller{desk.company.db};
    const auto seller = [](ref invoice) { return commercialPaper(invoice).parties[0].details; };
    const ref old = biller.invoice({{sample::transport}}, {.day = TODAY() - 20}), present = biller.invoice({{sample::transport}});
    const std::string before = seller(old);
    desk.open(editFirm);
    for (text street : {"Nowa 7", "Nowa 8"}) {
        desk.key(Key::F2);
        desk.type("Ulica i numer", street);
        desk.key(Key::F10);
    }
    EXPECT_EQ(seller(old), before);
    EXPECT_NE(seller(present).find("Nowa 8"), std::string::npos);
}

TEST(Firm, TheCashMethodIsForSmallTaxpayersAndHoldsAtOnce)
{
    Desk desk;
    desk.open(editFirm);
    desk.key(Key::F2);
    EXPECT_EQ(desk.flaws(), "");
    desk.press("Metoda kasowa");
    desk.key(Key::F10);
    EXPECT_EQ(shown(database().run(sqlText("select MP, METODA_KASOWA from FIRMA where ID_FIRMY={}", GLO::ID_FIRMY))), "1|1");
    EXPECT_EQ(GLO::MP + GLO::METODA_KASOWA, 2);
}

TEST(Firm, AVatRateIsItsCodeAndStaysOnceUsed)
{
    Desk desk;
    desk.open(editVatRates);
    desk.key(Key::Insert);
    desk.type("Kod", "12");
    desk.type("Stawka %", "11");
    desk.key(Key::F10);
    desk.answer("Kod stawki musi być jej wysokością");
    desk.type("Stawka %", "12");
    desk.key(Key::F10);
    EXPECT_EQ(shown(database().run("select STAWKA, AKTYWNY from STAWKA_VAT where KOD_VAT='12'")), "12|1");
    desk.choose("23");
    desk.key(Key::Delete);
    desk.answer("Nie można usunąć zapisu, który jest używany!");
    desk.key(Key::F2);
    EXPECT_FALSE(desk.enabled("Stawka %"));
}

TEST(Firm, TheNextNumberIsNoneThatADocumentBearsAndNeedsTheRight)
{
    Desk desk;
    desk.open(editNumbering);
    desk.choose("PZ");
    desk.key(Key::F2);
    EXPECT_EQ(desk.flaws(), "");
    desk.type("Następny numer", "1");
    desk.key(Key::F10);
    desk.answer("Dokument o numerze PZ 0001/24/MG już istnieje!");
    desk.press("Anuluj");
    desk.key(Key::Esc);

    desk.loginAs(sample::storeman);
    desk.open(editNumbering);
    desk.key(Key::F2);
    desk.answer("Brak uprawnień");
    desk.key(Key::Esc);
    desk.open(editFirm);
    EXPECT_FALSE(desk.has("Popraw") && desk.enabled("Popraw"));
}

TEST(Firm, CashSlipsFollowTheirFormat)
{
    Desk desk;
    desk.open(editNumbering);
    desk.choose("KP");
    desk.key(Key::F2);
    EXPECT_FALSE(desk.enabled("Numer nadaje"));
    desk.type("Format", "KASA ###/RRRR");
    desk.type("Następny numer", "40");
    desk.key(Key::F10);
    Server& db = desk.company.db;
    const ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_FINANSOWEGO where SYGNATURA = 'KP'");
    db.execute("insert into DOKUMENT_FINANSOWY (ID_TYPU, NUMER) values ({}, 'KASA 040/2024')", type);
    const numbering::Subject slip{numbering::financialDocument, sample::company, sample::mainWarehouse, type, dateOf(2024, 6, 1)};
    EXPECT_EQ(numbering::take(db, slip).shown, "KASA 041/2024");
}

TEST(Firm, ANewOneHasNoFormerName)
{
    Desk desk(Company::Empty);
    desk.open(editFirm);
    for (text number : {"9291234516", "7771000007"}) {  // the first by mistake
        desk.key(Key::F2);
        desk.type("NIP", number);
        desk.key(Key::F10);
        EXPECT_EQ(companyAddress(sample::company, TODAY() - 1).NIP, number);
    }
}
