#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/desk/desk.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample;
using testing::HasSubstr, testing::Not;

namespace {
std::string wordsOf(const Paper& paper)
{
    std::string words = paper.heading() + "\n" + paper.notice + "\n";
    const auto line = [&](const Paper::Line& cells) {
        for (const std::string& cell : cells) words += cell + (&cell == &cells.back() ? "\n" : " | ");
    };
    for (const auto& party : paper.parties) line({party.role, party.name});
    for (const auto& table : paper.tables) {
        if (!table.caption.empty()) line({table.caption});
        for (const auto& cells : table.lines) line(cells);
        line(table.total);
    }
    line({paper.total.name, paper.total.value});
    for (const auto& note : paper.notes) line({note.name, note.value});
    return words;
}

int pagesOf(const std::string& path)
{
    const std::string file = readFile(path);
    return std::stoi(file.substr(file.find("/Count ") + 7, 5));
}

struct Printouts : testing::Test {
    ~Printouts() noexcept override {}
    Desk desk;
    Company& company = desk.company;
};
}

TEST_F(Printouts, IssueShowsPartiesPositionsPackagingAndTotal)
{
    const ref issue = company.issue({{cement, 10}, {cable, 2.5}, {pallet, 2}});
    company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII='A7' where ID_POZ_DOK_MAG={}", company.positions(issue)[0]);
    const std::string words = wordsOf(warehousePaper(issue));
    EXPECT_THAT(words, testing::ContainsRegex("Odbiorca . [^\n]*Budomex"));
    EXPECT_THAT(words, testing::ContainsRegex("1 . Cement portlandzki 25 kg\nseria A7 . [^|]* . 10 . szt.? . 20,00 . 23% . 200,00"));
    EXPECT_THAT(words, HasSubstr("Opakowania\n1 | Paleta EUR"));
    EXPECT_THAT(words, HasSubstr("Razem | 288,75 | 66,41 | 355,16"));
    EXPECT_THAT(words, HasSubstr("trzysta pięćdziesiąt pięć złotych 16/100"));
    EXPECT_THAT(words, Not(HasSubstr("NIEZATWIERDZONY")));
    EXPECT_THAT(wordsOf(warehousePaper(company.open(type::WZ))), HasSubstr("NIEZATWIERDZONY"));
}

TEST_F(Printouts, EveryPaperAgreesWithItsDocument)
{
    company.document(type::RO, {{pallet, -3}});
    for (text side : {"Netto", "Brutto"}) {
        const ref issue = company.open(type::WZ);
        for (const Line& line : {Line{cable, 3.335, 3.47}, {screws, 333, 0.1234}, {cement, 7, 19.95}}) company.add(issue, line);
        company.db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO={} where ID_DOK_MAGAZYNOWEGO={}", side, issue);
        company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT=-7.5, RABAT2=-3 where ID_DOK_MAGAZYNOWEGO={}", issue);
        company.approve(issue);
    }
    const ref screw = company.article("Wkręt");
    company.receipt({{screw, 1, 10}, {screw, 2, 10.01}});
    company.document(type::RW, {{screw, 3}});  // worth 30.02, though its price is shown as 10.0067
    for (auto [id, number, gross] : company.db.select<ref, std::string, decimal>(
             "select ID_DOK_MAGAZYNOWEGO, NUMER, WARTOSC_BRUTTO from DOKUMENT_MAGAZYNOWY where RODZAJ_DOKUMENTU not in ('REM','BO')"))
        EXPECT_EQ(warehousePaper(id).total.value, amountText(gross) + " PLN") << number;
    for (auto [id, number, gross] :
         company.db.select<ref, std::string, decimal>("select ID_DOKUMENTU_HANDLOWEGO, NUMER, WARTOSC_BRUTTO from DOKUMENT_HANDLOWY"))
        EXPECT_EQ(commercialPaper(id).total.value, amountText(gross) + " PLN") << number;
}

TEST_F(Printouts, CorrectionShowsBothStatesAndTheDifference)
{
    const ref original = company.issue({{cement, 10}}), correction = company.issue({{cement, 7}});
    company.db.execute("update DOKUMENT_MAGAZYNOWY set DOK_KOREKTY=1, ID_DOK_KORYGOWANEGO={} where ID_DOK_MAGAZYNOWEGO={}", original,
                       correction);
    company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set POZ_KOREKTY=1, ID_POZ_KORYGOWANEJ={} where ID_DOK_MAGAZYNOWEGO={}",
                       company.positions(original)[0], correction);
    EXPECT_THAT(wordsOf(warehousePaper(correction)), testing::ContainsRegex("Przed korektą\n[^\n]*200,00\nPo korekcie\n[^\n]*140,00\n"
                                                                            "Różnica\n23% . -60,00 . -13,80 . -73,80"));
}

TEST_F(Printouts, RightsHidePricesAndDocuments)
{
    const ref receipt = company.receipt({{cement, 7, 13.37}});
    desk.loginAs(storeman);
    EXPECT_THAT(wordsOf(warehousePaper(receipt)), testing::AllOf(HasSubstr("Cement"), Not(HasSubstr("13,37")), Not(HasSubstr("93,59"))));
    PARAMETRYRPORTUG = {};
    EXPECT_THAT(wordsOf(warehouseListPaper()), Not(HasSubstr("93,59")));

    desk.loginAs(guest);
    desk.open([&] { WYBIERZ_RAPORT("QZ_PZ_Dom", "", receipt); });
    desk.answer("Brak uprawnień");
    EXPECT_TRUE(desk.opened.empty());
}

// An invoice and a purchase come out all the same, as other documents do.
TEST_F(Printouts, AnInvoiceWithholdsItsPricesAndDebtsButNotFromItsFile)
{
    const auto first = [&](text side) {
        return company.db.value<ref>("select min(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where TYP_DOKUMENTU={}", side);
    };
    const ref sale = first("s"), purchase = first("z");
    company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO=13.37 where ID_DOK_HANDLOWEGO in ({},{})", sale, purchase);
    const struct {
        ref invoice;
        std::vector<text> rights;
        bool prices;
        ref issuer = administrator;
    } cases[] = {{sale, {"ODokHandl"}, false},
                 {sale, {}, true, guest},  // his customer gets the whole of it
                 {sale, {"ODokHandl", "PodglCen"}, true},
                 {purchase, {"ODokHandl", "PodglCen"}, false},
                 {purchase, {"ODokHandl", "PodglCen"}, false, guest},
                 {purchase, {"ODokHandl", "PodglCen", "ArtykCenOZ"}, true}};
    for (const auto& [invoice, rights, prices, issuer] : cases) {
        company.db.execute("update DOKUMENT_HANDLOWY set ID_UZYTKOWNIKA={} where ID_DOKUMENTU_HANDLOWEGO={}", issuer, invoice);
        company.db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", guest);
        for (text right : rights) company.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
        desk.loginAs(guest);
        const Paper paper = commercialPaper(invoice);
        EXPECT_EQ(contains(wordsOf(paper), "13,37"), prices);
        EXPECT_EQ(contains(wordsOf(paper), "Razem"), prices);
        EXPECT_EQ(paper.notice, prices ? "" : "WYDRUK BEZ CEN");
        EXPECT_FALSE(paper.tables.empty());
        EXPECT_THAT(wordsOf(commercialImage(invoice)), testing::AllOf(HasSubstr("13,37"), HasSubstr("Razem")));
        // The words of a packed file can't be read, but they take their room.
        desk.run([invoice] { printForCustomer(invoice); });
        const std::size_t size = readFile(desk.opened.back()).size();
        EXPECT_EQ(size, pdfOf({commercialImage(invoice)}).size());
        EXPECT_EQ(size == pdfOf({paper}).size(), prices);
    }
}

TEST_F(Printouts, ListOfDocumentsAddsUpOnlyWhatGoesTheSameWay)
{
    company.receipt({{cement, 10, 20}});
    company.receipt({{cement, 5, 20}});
    company.issue({{cement, 2}});
    company.transfer({{cement, 1}}, {.target = thirdWarehouse});
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.FILTR = sqlText("+A.DATA={}", TODAY());
    const auto sums = [] {
        std::string all;
        for (const auto& table : warehouseListPaper().tables)
            all += fmt::format("{}: {} {}\n", table.caption, table.lines.size(), table.total.at(4));
        return all;
    };
    EXPECT_EQ(sums(), "Przychody: 2 300,00\nRozchody: 1 40,00\nPrzesunięcia przyjęte: 1 12,00\nPrzesunięcia wydane: 1 12,00\n");

    for (text right : {"ODokMag", "CenyDokMagOglCenSpr"})
        company.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    desk.loginAs(guest);
    EXPECT_EQ(sums(), "Przychody: 2 –\nRozchody: 1 40,00\nPrzesunięcia przyjęte: 1 –\nPrzesunięcia wydane: 1 –\n");
}

TEST_F(Printouts, ListFollowsTheConditionAndOrderOfItsWindow)
{
    const ref first = company.issue({{cement, 1}}), second = company.issue({{cement, 2}});
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.WARUNEK = sqlText("DOKMAG:ID_DOK_MAGAZYNOWEGO>={} AND (DOKMAG:UWAGI<>'DOKMAG:')", first);
    PARAMETRYRPORTUG.FILTR = "+A.ROZCHOD=1";
    PARAMETRYRPORTUG.KOLEJNOSC = "DOKMAG:ID_MAGAZYNU,-DOKMAG:WARTOSC_NETTO";
    const auto table = warehouseListPaper().tables.at(0);
    ASSERT_EQ(table.lines.size(), 2u);
    EXPECT_EQ(table.lines[0][1], company.number(second));
    EXPECT_EQ(table.total.back(), "73,80");

    desk.open([&] { WYBIERZ_RAPORT("QZ_WZ", "QZ_ZEST_DM", first); });
    desk.answer("dokument czy zestawienie", "Zestawienie");
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("Zestawienie_dokumentow_magazynowych")));
}

TEST_F(Printouts, ContractorListAndExciseDocumentHoldOnlyTheirRows)
{
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.WARUNEK = "(sql(A.ID_KONTRAHENTA in (2,3)))";
    PARAMETRYRPORTUG.KOLEJNOSC = "KON:ID_FIRMY,-KON:NAZWA";
    EXPECT_THAT(wordsOf(contractorListPaper()), testing::ContainsRegex("\n1 . Cementownia Odra[^\n]*\n2 . Budomex[^\n]*\n[^3]"));

    company.db.execute("update ARTYKUL set AKCYZA=1, KOD_CN='2701' where ID_ARTYKULU={}", cement);
    company.db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA={}", customer);
    const ref issue = company.issue({{cable, 1}, {cement, 4}});
    const ref delivery = company.db.value<ref>("call HX_GenerujDostaweAkcyzowa({},{},{},0)", sample::company, issue, administrator);
    EXPECT_THAT(wordsOf(excisePaper(delivery)), HasSubstr("\n1 | Cement portlandzki 25 kg | 2701 | 4 | szt\n"));
    company.db.execute("update ARTYKUL set AKCYZA_PRZELICZNIK_JM_JA=0.025 where ID_ARTYKULU={}", cement);
    EXPECT_THAT(wordsOf(excisePaper(delivery)), HasSubstr("\n1 | Cement portlandzki 25 kg | 2701 | 0,1 | 1000 kg\n"));
}

TEST_F(Printouts, LongDocumentsRunOverPagesInTheCopiesThatTheUserSet)
{
    const ref issue = company.issue(std::vector<Line>(50, {screws, 10}));
    desk.run([&] { WYBIERZ_RAPORT("QZ_WZ_Dom", "", issue); });
    EXPECT_EQ(pagesOf(desk.opened.at(0)), 2);

    desk.open([] { EXECRAP(3, 0, 1); });
    desk.picture("printout_settings");
    desk.type("Kopie", "2");
    desk.press("Zapisz");
    desk.open([&] {
        ZAZNACZSQL(MarkKind::warehouseDocuments, issue);
        ZAZNACZSQL(MarkKind::warehouseDocuments, company.receipt({{cement, 1}}));
        EXPECT_EQ(WYDRUKGRUPOWY(MarkKind::warehouseDocuments), 1);
    });
    desk.answer("Zaznaczonych dokumentów: 2", "Tak");
    EXPECT_EQ(pagesOf(desk.opened.at(1)), 6);
}

TEST_F(Printouts, ADuplicateSaysThatItIsOneAndFromWhen)
{
    const ref sold = InvoiceClerk(company.db).invoice({{cement}});
    EXPECT_EQ(commercialDuplicate(sold).notice, "DUPLIKAT z dnia " + dateText(TODAY()));
    desk.open([&] { WYBIERZ_RAPORT("QZ_FV_S", "QZ_ZEST_DH", sold); });
    desk.answer("dokument czy zestawienie", "Duplikat");
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("Faktura")));
}

TEST_F(Printouts, AFolderThatCannotBeWrittenIsReported)
{
    const std::string folder = std::exchange(GLO::CUDOCUMENTS, company.file());
    desk.open([] { WYBIERZ_RAPORT("HX_Kontrahent", "HX_Kontrahent", customer); });
    desk.answer("kartę", "Karta");
    desk.answer("Nie można zapisać pliku");
    EXPECT_TRUE(desk.opened.empty());
    GLO::CUDOCUMENTS = folder;
}

TEST_F(Printouts, MailGoesBlindlyToTheMarkedAndAddressesCannotAddFields)
{
    company.db.execute("update KONTRAHENT set ADRES_EMAIL='a@b.pl; c@d.pl&attach=/etc/passwd' where ID_KONTRAHENTA={}", customer);
    company.db.execute("update KONTRAHENT set ADRES_EMAIL='' where ID_KONTRAHENTA={}", supplier);
    desk.open([] {
        for (ref id : {customer, supplier}) ZAZNACZSQL(MarkKind::contractors, id);
        EMAIL(MarkKind::contractors);
    });
    desk.answer("bez adresu e-mail: 1", "Tak");
    EXPECT_THAT(desk.opened, testing::ElementsAre("mailto:?bcc=a@b.pl,c@d.pl%26attach%3D%2Fetc%2Fpasswd"));
}
