#include "dokument/payments/fixture.hpp"
#include "dokument/vat.hpp"
#include "platform/values/pictures.hpp"

using namespace sample;

namespace {
class VatWindows : public AroundInvoice {
protected:
    void SetUp() override { db.execute("update ARTYKUL set VAT_SPRZEDAZY='8', VAT_ZAKUPU='8' where ID_ARTYKULU={}", transport); }

    void check(void (*window)(ref), byte request = 0)
    {
        if (request != viewRecord) db.call("QZ_ObliczVATDokumentuHandlowego", invoice, 0, "Netto");
        open([=, this] { window(invoice); }, request);
    }
    void typeVat(text amount)
    {
        desk.key(Key::F2);
        desk.fill("VAT", amount);
        desk.key(Key::F10);
    }
    void taxPoints(byte request = changeRecord)
    {
        open([=, this] { answer = LISTADATVATDLAFAKTURY(request, {invoice, TODAY(), TODAY(), 0, CLIP(DOKH.SYM_WAL), "s", "FV"}, day); });
    }
    static std::string daysAgo(int days) { return format(toValue(date(TODAY() - days)), "@d17"); }
    std::string table() { return ofInvoice("KOD_VAT, NETTO, VAT", "INTER_DOKH_VAT", "order by 1"); }

    date day = TODAY();
    byte answer = 9;
};
}

TEST_F(VatWindows, TheSuppliersRoundingReachesHeaderRegisterAndSettlement)
{
    for (auto [window, type, due] :
         {std::tuple{&KONTROLAVATZPZ_2014, type::FZ, 123.01}, {KONTROLAVATZPZ, type::FZ, 123.01}, {KONTROLAVATUEZPZ, type::FZUE, 100.0}}) {
        begin({{cement, 10, 10}}, {.type = type});
        check(window);
        typeVat("23,01");
        EXPECT_EQ(desk.field("Brutto"), "123,01");
        desk.key(Key::F10);
        EXPECT_EQ(response, completed);
        EXPECT_EQ(header.WARTOSC_BRUTTO, 123.01);
        invoices.approve(invoice);
        EXPECT_EQ(table() + " " + ofInvoice("VAT", "INTER_DOK_VAT") + " " + ofInvoice("WARTOSC_BRUTTO", "DOKUMENT_HANDLOWY"),
                  "23|100|23.01 23.01 123.01");
        EXPECT_EQ(leftToPay(), due);
    }
}

TEST_F(VatWindows, TypedAmountsAreOfferedAgainAfterARecount)
{
    for (auto window : {KONTROLAVATZPZ_2014, KONTROLAVATZPZ}) {
        begin({{cement, 10, 10}, {transport, 1, 50}}, {.type = type::FZ, .currency = "EUR", .rate = 4});
        check(window);
        typeVat("92,05");
        look(window == KONTROLAVATZPZ ? "vat_table" : "vat_register");
        desk.key(Key::Esc);
        EXPECT_EQ(response, cancelled);
        check(window);
        desk.answer("Czy przywrócić poprzednie wartości?", "Tak");
        EXPECT_EQ(desk.rows("", {"Kwota brutto", "Kwota brutto wal."}), "492,05 | 123,00\n216,00 | 54,00\n");
        desk.key(Key::F10);
        invoices.approve(invoice);
        EXPECT_EQ(table(), "23|400|92.05; 8|200|16");

        check(window, viewRecord);
        EXPECT_FALSE(desk.enabled("Popraw"));
        desk.key(Key::F10);
    }
}

TEST_F(VatWindows, MarkedTaxPointsChangeTogetherAndSplitTheRegister)
{
    begin({}, {.currency = "EUR", .rate = 4});
    for (int age : {9, 8, 7})
        db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, desk.company.issue({{paint, 1}}, {.day = TODAY() - age}), administrator);
    taxPoints();
    desk.key(Key::Space);
    desk.key(Key::Down);
    desk.key(Key::Space);
    desk.key(Key::Down);
    desk.key(Key::F2);
    desk.type("Data VAT", daysAgo(2));
    desk.fill("Kurs", "0");
    desk.key(Key::F10);
    desk.answer("Kurs musi być większy od zera!");
    desk.fill("Kurs", "5");
    look("tax_point");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Data VAT"}), daysAgo(2) + "\n" + daysAgo(2) + "\n" + daysAgo(7) + "\n");
    look("tax_points");
    desk.key(Key::F10);
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(day, TODAY() - 2);
    invoices.approve(invoice);
    EXPECT_EQ(ofInvoice("NETTO_WAL, NETTO, VAT", "INTER_DOK_VAT", sqlText("and DATA_VAT={}", day)), "50|250|57.5");
}

TEST_F(VatWindows, AVatDateBeforeItsDocumentIsQuestionedAndTheAnswerStored)
{
    const ref issue = desk.company.issue({{paint, 1}});
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_VAT={}, SYM_WAL_VAT='PLN' where ID_DOK_MAGAZYNOWEGO={}", TODAY() - 3, issue);
    begin({});
    day = TODAY() - 1;
    taxPoints();
    desk.key(Key::F10);
    EXPECT_EQ(day, TODAY() - 1);

    db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issue, administrator);
    taxPoints();
    desk.answer("Czy zmienić datę VAT na " + daysAgo(0), "Tak");
    desk.key(Key::F10);
    EXPECT_EQ(ofInvoice("DATA_VAT", "DOKUMENT_MAGAZYNOWY"), std::to_string(TODAY()));
}

// The deal: 1230,00 at 23 % and 540,00 at 8 %.
TEST_F(VatWindows, AnAdvanceIsSharedByEachMethodAndByHand)
{
    invoice = invoices.advance({{paint, 10, 123}, {transport, 1, 540}}, 885, {.mode = "Brutto"});
    auto proportions = [this] { ProporcjeZaliczki(changeRecord, true, invoice); };
    auto shares = [this] { return desk.rows("", {"Kwota brutto w stawce"}); };
    open(proportions);
    EXPECT_EQ(shares(), "885,00\n0,00\n");
    desk.press("proporcjonalnie w stosunku do wartości BRUTTO");
    EXPECT_EQ(shares(), "615,00\n270,00\n");
    desk.press("proporcjonalnie w stosunku do wartości NETTO");
    EXPECT_EQ(shares(), "590,00\n295,00\n");
    desk.press("indywidualnie");
    for (auto [rate, typed] : {std::pair{"23,00", "60"}, {"8,00", "50"}}) {
        desk.choose(rate);
        desk.key(Key::Enter);
        desk.keys(typed);
        desk.key(Key::Enter);
    }
    EXPECT_EQ(desk.rows("", {"Proporcja [%]", "Kwota brutto w stawce"}), "60,00 | 531,00\n40,00 | 354,00\n");
    look("proportions");
    desk.key(Key::Esc);
    EXPECT_EQ(table(), "23|431.71|99.29; 8|327.78|26.22");

    open(proportions);
    EXPECT_EQ(desk.field("indywidualnie") + shares(), "1531,00\n354,00\n");
    desk.choose("23,00");
    desk.key(Key::Ctrl + Key::Enter);
    desk.keys("600");
    desk.key(Key::Enter);
    EXPECT_EQ(shares(), "531,00\n354,00\n");
    desk.key(Key::Esc);
    invoice = invoices.finalInvoice(invoice);
    EXPECT_EQ(table(), "23|568.29|130.71; 8|172.22|13.78");
}

TEST_F(VatWindows, TheMethodChosenForANewAdvanceHoldsAtItsApproval)
{
    begin({{paint, 10, 123}, {transport, 1, 540}}, {.mode = "Brutto", .registration = 3});
    open([this] { ProporcjeZaliczki(insertRecord, true, invoice); });
    desk.press("proporcjonalnie w stosunku do wartości BRUTTO");
    desk.key(Key::Esc);
    invoices.approve(invoice, 885);
    EXPECT_EQ(table(), "23|500|115; 8|250|20");
}

TEST_F(VatWindows, ATaxPointTakesTheRateBeforeItsDay)
{
    db.execute("update KURS_WALUTY set KURS=iif(DATA < {}, 4, 5)", TODAY() - 6);
    const ref issue = desk.company.issue({{paint, 1, 100}}, {.day = TODAY() - 3});
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_VAT={}, SYM_WAL_VAT='EUR', DATA_KURS_WAL_VAT={}, PRZELICZNIK_WAL_VAT=4"
               " where ID_DOK_MAGAZYNOWEGO={}",
               TODAY() - 9, TODAY() - 10, issue);
    begin({}, {.currency = "EUR", .rate = 4});
    db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issue, administrator);
    const auto point = [&] { return desk.rows("", {"Data VAT", "Data kursu", "Kurs"}); };
    taxPoints();
    desk.answer("Czy zmienić datę VAT na " + daysAgo(3), "Tak");
    EXPECT_EQ(point(), daysAgo(3) + " | " + daysAgo(4) + " | 5,000000\n");
    desk.key(Key::F2);
    desk.type("Data VAT", daysAgo(8));
    desk.key(Key::F10);
    EXPECT_EQ(point(), daysAgo(8) + " | " + daysAgo(9) + " | 4,000000\n");
    desk.key(Key::F10);
    invoices.approve(invoice);
    EXPECT_EQ(ofInvoice("NETTO_WAL, NETTO, VAT", "INTER_DOK_VAT"), "25|100|23");
}
