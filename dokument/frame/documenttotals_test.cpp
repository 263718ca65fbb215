#include "dokument/frame.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/marks.hpp"
#include <gtest/gtest.h>

namespace {

class DocumentTotals : public testing::Test {
protected:
    ~DocumentTotals() noexcept override {}
    void open(byte marked, byte packaging, const std::string& condition = "")
    {
        desk.open([=, this] {
            PARAMETRYRPORTUG = {};
            PARAMETRYRPORTUG.WARUNEK = sqlText("DOKMAG:ID_KONTRAHENTA={} or DOKMAG:ID_KONTRAHENTA=-1", partner);
            PARAMETRYRPORTUG.FILTR = condition;
            Suma_DokMag(marked, packaging);
        });
    }
    std::string figures()
    {
        std::string all;
        for (text name : {"Rozchody netto", "Koszt rozchodów netto", "Przychody brutto", "Marża [%]", "Narzut [%]", "Zysk"})
            all += desk.field(name) + ";";
        return all;
    }
    Desk desk;
    ref partner = desk.company.contractor("Partner");
    sample::Header header{.contractor = partner};
};

TEST_F(DocumentTotals, SumFilteredOrMarkedDocuments)
{
    desk.company.receipt({{sample::cable, 100}}, header);
    desk.company.issue({{sample::cement, 10}}, header);
    ref paint = desk.company.issue({{sample::paint, 1, 50}}, header);
    desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, paint); });

    open(1, 0, "+A.NUMER<>'" + std::string(6000, 'x') + "'");
    EXPECT_EQ(figures(), "50,00;60,00;0,00;-20,00;-16,67;-10,00;");
    desk.press("tylko dokumenty filtrowane");
    EXPECT_EQ(figures(), "250,00;180,00;246,00;28,00;38,89;70,00;");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("suma_dokmag");
    desk.key(Key::Esc);

    desk.loginAs(sample::storeman);
    open(0, 0);
    EXPECT_FALSE(desk.enabled("tylko dokumenty zaznaczone"));
    for (text secret : {"Koszt rozchodów netto", "Przychody netto", "Zysk"}) EXPECT_FALSE(desk.has(secret)) << secret;
}

TEST_F(DocumentTotals, PackagingBalanceMayIgnoreTheDates)
{
    date today = Company::today();
    desk.company.document(sample::type::RO, {{sample::pallet, 10}}, {.contractor = partner, .day = today - 5});
    desk.company.document(sample::type::RO, {{sample::pallet, -4}}, header);
    open(0, 1, sqlText("+(A.DATA between {} and {})", today, today));
    EXPECT_EQ(desk.rows(), "Paleta EUR | szt | 0,0000 | 0,0000 | 0,00 | -4,0000 | -160,00\n");
    desk.press("Nie uwzględniaj zakresu dat");
    EXPECT_EQ(desk.rows(), "Paleta EUR | szt | 6,0000 | 10,0000 | 400,00 | -4,0000 | -160,00\n");
    desk.picture("suma_dokmag_opakowania");
    desk.key(Key::Esc);

    open(0, 0);
    EXPECT_EQ(figures(), "240,00;180,00;295,20;25,00;33,33;60,00;");
    desk.key(Key::Esc);
    desk.company.document(sample::type::RO, {{sample::pallet, -6}}, header);
    open(0, 0);
    EXPECT_EQ(figures(), "0,00;0,00;0,00;0,00;0,00;0,00;") << "all of it came back";
    desk.key(Key::Esc);

    desk.company.issue({{sample::cement, 10}}, header);
    open(0, 1, "+A.RODZAJ_DOKUMENTU='WZ'");
    desk.press("Podsumowanie");
    EXPECT_EQ(desk.field("Rozchody netto"), "200,00");
}

TEST_F(DocumentTotals, CommercialDocumentsGiveProfitOnlyInFull)
{
    desk.open([] {
        PARAMETRYRPORTUG = {};
        Suma_DokHandl(0);
    });
    EXPECT_NE(desk.field("Rozchody netto"), "0,00");
    EXPECT_EQ(desk.field("Zysk"), "0,00");
    desk.press("pełne (w cenach zakupu i sprzedaży)");
    EXPECT_NE(desk.field("Zysk"), "0,00");
    desk.picture("suma_dokhandl");
}

}
