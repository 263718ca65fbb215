#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/desk/desk.hpp"
#include "platform/engine/programs.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/sample/invoices.hpp"
#include <fmt/format.h>
#include <fstream>
#include <gmock/gmock.h>

using namespace sample;
using testing::HasSubstr;
using testing::Not;

namespace {
struct InvoicePapers : testing::Test {
    ~InvoicePapers() noexcept override {}
    // All that it says; with TORVAN_PICTURES it is left there to look at.
    static std::string said(const Paper& paper, text name)
    {
        if (const char* folder = std::getenv("TORVAN_PICTURES")) std::ofstream(fmt::format("{}/{}.pdf", folder, name)) << pdfOf({paper});
        std::string all = paper.title + "\n";
        for (const auto& party : paper.parties) all += party.details + "\n";
        for (const auto& table : paper.tables) {
            all += "[" + table.caption + "]\n";
            for (const auto& line : table.lines) all += fmt::format("{}\n", fmt::join(line, "|"));
        }
        for (const auto& facts : {paper.facts, {paper.total}, paper.notes})
            for (const auto& [label, value] : facts) all += label + ": " + value + "\n";
        return all;
    }
    Desk desk;
    Server& db = desk.company.db;
    InvoiceClerk biller{db};
};
}

TEST_F(InvoicePapers, AdvancesNameTheOrderAndTheFinalInvoiceDeductsThem)
{
    const ref first = biller.advance({{paint, 2, 123}}, 61.5, {.mode = "Brutto"}), second = biller.nextAdvance(first, 24.6);
    const ref last = biller.finalInvoice(first);
    EXPECT_THAT(said(commercialPaper(second), "zaliczkowa"),
                AllOf(HasSubstr("Faktura zaliczkowa\n"), HasSubstr("[Wartość zamówienia]\n23%|200,00|46,00|246,00\n"),
                      HasSubstr("|50,00|11,50|61,50\n[Otrzymana zaliczka]\n23%|20,00|4,60|24,60\n"),
                      HasSubstr("Kwota zaliczki: 24,60 PLN")));
    EXPECT_THAT(said(commercialPaper(last), "koncowa"),
                AllOf(HasSubstr("|20,00|4,60|24,60\n[Po odliczeniu zaliczek]\n23%|130,00|29,90|159,90\n"), HasSubstr("Razem: 159,90 PLN")));
    EXPECT_THAT(said(commercialPaper(first), "pierwsza"), Not(HasSubstr("Wcześniejsze")));
}

TEST_F(InvoicePapers, AnInvoiceForReceiptsAsksForNoPayment)
{
    const ref id = biller.invoice({{cement, 2, 24.6}}, {.type = type::FN, .registration = 2});
    EXPECT_THAT(said(commercialPaper(id), "do_paragonow"), AllOf(HasSubstr("Płatność: zgodnie z paragonem\n"), Not(HasSubstr("Termin"))));
}

TEST_F(InvoicePapers, OnlyWhatIsOwedIsAskedFor)
{
    const auto marked = [&](ref id, text mark) {
        biller.change(id);
        db.execute("update DOKUMENT_HANDLOWY set " + std::string(mark) + "=1 where ID_DOKUMENTU_HANDLOWEGO={}", id);
        biller.approve(id);
        return said(commercialPaper(id), mark);
    };
    EXPECT_THAT(marked(biller.invoice({{paint, 3, 100}}, {.type = type::FZ}), "ODWROTNY"), HasSubstr("Do zapłaty: 300,00 PLN"));
    const ref lowered = biller.correct(biller.invoice({{paint, 2, 50}}, {.type = type::FZUE, .currency = "EUR", .rate = 4}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=1 where ID_DOK_HANDLOWEGO={}", lowered);
    biller.approve(lowered);
    EXPECT_THAT(said(commercialPaper(lowered), "korekta_nabycia"), HasSubstr("Zmniejszenie należności: 50,00 EUR"));
    EXPECT_THAT(marked(biller.invoice({{paint, 3, 100}}), "WEWNETRZNY"), AllOf(HasSubstr("Razem: 369,00 PLN"), Not(HasSubstr("Termin"))));
    EXPECT_THAT(marked(biller.invoice({{paint, 3, 100}}), "ODWROTNY"), Not(HasSubstr("odwrotne obciążenie"))) << "nothing on it bears it";
}

TEST_F(InvoicePapers, AFarmersInvoiceNamesItsClassesItsIssuerAndTheWholeRefund)
{
    const ref id = biller.open({.type = type::FR, .contractor = supplier});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set KOD_VAT='7', CENA_BRUTTO=107, NR_PACZKI='Klasa I' where ID_POZ_DOK_MAG={}",
               biller.add(id, {paint, 1, 100}));
    biller.approve(id);
    const Paper paper = commercialPaper(id);
    EXPECT_THAT(said(paper, "rolnik"), AllOf(HasSubstr("Klasa I"), HasSubstr("Razem: 107,00 PLN"), HasSubstr("Forma płatności: przelew")));
    EXPECT_THAT(paper.signatures.at(0).value, HasSubstr("Anna Kowalska"));
}

TEST_F(InvoicePapers, AEuropeanInvoiceHasPrefixesItsVatInZlotyAndGroupsEqualLines)
{
    db.execute("update KONTRAHENT set SYM_KRAJU='DE', NIP='123456789' where ID_KONTRAHENTA={}", customer);
    const ref id = biller.invoice({{cement, 2, 5}, {cement, 3, 5}}, {.type = type::FUE, .currency = "EUR", .rate = 4});
    db.execute("update DOKUMENT_HANDLOWY set GRUPUJ_POZYCJE=1, TROJSTRONNY_UE=1 where ID_DOKUMENTU_HANDLOWEGO={}", id);
    EXPECT_THAT(said(commercialPaper(id), "walutowa"), AllOf(HasSubstr("NIP PL"), HasSubstr("NIP DE123456789"), HasSubstr("|5|szt|5,00|"),
                                                             HasSubstr("[Kwoty w PLN]\n23%|100,00|23,00|123,00\n"), HasSubstr("art. 135")));
}

TEST_F(InvoicePapers, ACorrectionNamesTheInvoiceAndItsRefundHasACashDocument)
{
    const ref issued = desk.company.issue({{paint, 3, 100}}),
              lowered = db.value<ref>("call HX_DodajKorekteDokMag({},{},{},0)", issued, TODAY(), administrator);
    desk.company.setQuantity(desk.company.positions(lowered)[0], 2);
    db.call("HX_ZatwierdzKorekteDokMag", lowered, TODAY(), "", "", administrator);
    const ref invoice = biller.invoiceOf({issued}, {.paymentForm = "gotówka"}), correction = biller.correct(invoice);
    desk.company.setQuantity(biller.positions(correction)[0], 1);
    biller.approve(correction);
    EXPECT_THAT(said(commercialPaper(invoice), "faktura"), AllOf(Not(HasSubstr("korekt")), HasSubstr("Zapłacono: 246,00 PLN")));
    EXPECT_THAT(said(commercialPaper(correction), "korekta"),
                AllOf(HasSubstr("Faktura korygująca\n"), HasSubstr("[Różnica]\n23%|-100,00|-23,00|-123,00\n"),
                      HasSubstr("Korekta do: FV 0015/24\nz dnia: 2024"), HasSubstr("Do zwrotu: 123,00 PLN"),
                      HasSubstr("Zwrócono: 123,00 PLN")));
    EXPECT_THAT(said(paymentPaper(db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY")), "kw"),
                AllOf(HasSubstr("Kasa wyda\n"), HasSubstr("Razem: 123,00 PLN")));
}

TEST_F(InvoicePapers, ACashDocumentOfSeveralReceiptsNamesThemAndTakesNoMore)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('s', {}, 0, 'KPDoDetalu', 'Zbiorcze')",
               sample::company);
    db.execute("update KONTRAHENT set ZBIORCZE_PLATNOSCI=1");
    const auto sell = [&](decimal price) { biller.invoice({{transport, 1, price}}, {.type = type::PR, .paymentForm = "gotówka"}); };
    const auto newest = [&] { return db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY"); };
    sell(100);
    sell(200);
    const ref payment = newest();
    {
        const UnsavedForm colleague("KONTRAHENT", customer);
        db.execute("insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA) values ({})", customer);
    }
    desk.run([&] { EXECRAP(111, payment); });
    sell(400);
    EXPECT_THAT(said(paymentPaper(payment), "kp_zbiorcze"),
                AllOf(HasSubstr("PR 0001/24|100,00\nPR 0002/24|200,00\n"), HasSubstr("Razem: 300,00 PLN")));
    EXPECT_THAT(said(paymentPaper(newest()), "kp_nastepne"), HasSubstr("Razem: 400,00 PLN"));
}

TEST_F(InvoicePapers, ACorrectionOfAnUnpaidInvoiceLowersWhatIsLeftToPay)
{
    const ref sold = biller.invoice({{paint, 10, 100}}), returned = biller.correct(sold);
    desk.company.setQuantity(biller.positions(returned)[0], 6);
    biller.approve(returned);
    EXPECT_THAT(
        said(commercialPaper(returned), "korekta_niezaplaconej"),
        AllOf(HasSubstr("Zmniejszenie należności: 492,00 PLN"), HasSubstr("Pozostało do zapłaty: 738,00 PLN"), Not(HasSubstr("zwrot"))));
    const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", sold);
    EXPECT_THAT(said(transferOrderPaper(settlement), "przelew"), HasSubstr("Kwota: 738,00 PLN"));
}

TEST_F(InvoicePapers, TheSumsOfACorrectedInvoiceAreThoseOfOneDay)
{
    const ref sold = biller.invoice({{paint, 10, 100}}), returned = biller.correct(sold);
    desk.company.setQuantity(biller.positions(returned)[0], 6);
    biller.approve(returned);
    const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", sold);
    const auto pay = [&](decimal amount) {
        settlements::pay(db, settlement, amount, {settlements::Means::other, "przelew"}, {.till = till, .user = administrator});
    };
    EXPECT_THAT(said(commercialPaper(sold), "skorygowana"), AllOf(HasSubstr("Pozostało do zapłaty: 738,00"), Not(HasSubstr("Zapłacono"))));
    pay(300);
    EXPECT_THAT(said(commercialPaper(sold), "skorygowana"),
                AllOf(HasSubstr("Zapłacono: 300,00"), HasSubstr("Pozostało do zapłaty: 438,00")));
    pay(438);
    EXPECT_THAT(said(commercialPaper(sold), "skorygowana"), AllOf(HasSubstr("Zapłacono: 738,00"), Not(HasSubstr("Pozostało"))));
    EXPECT_THAT(said(commercialPaper(returned), "korekta"), HasSubstr("Zmniejszenie należności: 492,00"));
}

TEST_F(InvoicePapers, ACorrectionThatWasPaidOutLaterStillSaysSo)
{
    const ref sold = biller.invoice({{paint, 10, 100}}, {.paymentForm = "gotówka"}), returned = biller.correct(sold);
    db.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI='przelew' where ID_DOKUMENTU_HANDLOWEGO={}", returned);
    desk.company.setQuantity(biller.positions(returned)[0], 6);
    biller.approve(returned, 0);
    EXPECT_THAT(said(commercialPaper(returned), "korekta"), HasSubstr("Do zwrotu: 492,00"));
    const ref settlement = db.value<ref>("select ID_ROZRACHUNKU from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", returned);
    settlements::pay(db, settlement, 492, {settlements::Means::other, "przelew"}, {.till = till, .user = administrator});
    EXPECT_THAT(said(commercialPaper(returned), "korekta"), AllOf(HasSubstr("Do zwrotu: 492,00"), HasSubstr("Zwrócono: 492,00")));
}

TEST_F(InvoicePapers, AnInvoiceForPackagingAsksForWhatItsDepositLeaves)
{
    const ref lent = desk.company.document(type::RO, {{pallet, 5}});
    settlements::settlePackaging(db, lent, "gotówka", 0, {.user = administrator});
    desk.company.receipt({{palletGoods, 6}});
    db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values (1, {}, {})", lent, administrator);
    const auto kept = fromValue<ref>(
        db.run(call(HX_FakturadlaRO{.company = company, .warehouse = mainWarehouse, .user = administrator, .marks = 1, .day = TODAY()}))
            .rows.at(0)
            .at(0));
    biller.add(kept, {palletGoods, 1});
    biller.approve(kept, 0);
    EXPECT_THAT(said(commercialPaper(kept), "opakowania"),
                AllOf(HasSubstr("Zaliczona kaucja za opakowania: 246,00 PLN"), HasSubstr("Pozostało do zapłaty: 49,20 PLN")));
}

TEST_F(InvoicePapers, AnOldInvoiceNamesItsBuyerAsHeWas)
{
    const ref old = biller.invoice({{transport}}, {.day = TODAY() - 20}), present = biller.invoice({{transport}});
    for (auto [since, name] : {std::pair{100, "Dawna sp. z o.o."}, {10, "Nowsza S.A."}})
        db.execute("insert into ADRESY_KONTRAHENTA (ID_KONTRAHENTA, DATA_OD, NAZWA_PELNA, ULICA_LOKAL) values ({},{},{},'Stara 1')",
                   customer, TODAY() - since, name);
    EXPECT_THAT(commercialPaper(old).parties[1].name + commercialPaper(old).parties[1].details,
                AllOf(HasSubstr("Dawna sp."), HasSubstr("Stara 1"), HasSubstr("NIP")));
    EXPECT_THAT(commercialPaper(present).parties[1].name, HasSubstr("Budomex"));
}

TEST_F(InvoicePapers, ACorrectionShowsOnlyWhatItChangesAndThatOfAnAdvanceBothAmounts)
{
    const ref sold =
        biller.invoice({{cement, 4, 5}, {paint, 3, 25}, {transport, 1, 9}}, {.discount = -10, .currency = "EUR", .rate = 4.25});
    const ref returned = biller.correct(sold);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=1 where ID_POZ_DOK_MAG={}", biller.positions(returned)[1]);
    biller.approve(returned);
    EXPECT_THAT(said(commercialPaper(returned), "korekta_walutowa"),
                AllOf(HasSubstr("[Po korekcie]\n2|Farba"), Not(HasSubstr("Cement")), HasSubstr("[Kwoty w PLN]\n23%|-191,25|"),
                      HasSubstr("Kurs: 4,2500 z dnia")));

    const ref first = biller.advance({{paint, 2, 123}}, 123), refund = biller.correct(first);
    db.call("HX_ZmniejszZaliczke", refund, administrator, 24.6);
    biller.approve(refund);
    EXPECT_THAT(said(commercialPaper(refund), "korekta_zaliczki"),
                AllOf(HasSubstr("[Zaliczka przed korektą]\n23%|100,00|23,00|123,00\n[Zaliczka po korekcie]\n23%|20,00|4,60|24,60\n"),
                      HasSubstr("Do zwrotu: 98,40 PLN")));
    EXPECT_THAT(said(commercialPaper(biller.finalInvoice(first)), "koncowa_po_korekcie"),
                AllOf(HasSubstr("|-80,00|-18,40|-98,40\n"), HasSubstr("Razem: 221,40 PLN")));
}
