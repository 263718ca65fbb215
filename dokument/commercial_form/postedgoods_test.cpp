#include "dokument/commercial_form/fixture.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/services/rights.hpp"

using namespace sample;

// The goods of an invoice are those of its warehouse documents, which keep their own guard.
TEST_F(InvoiceForm, PostedGoodsStayAsTheyAreWhicheverKeyIsPressed)
{
    invoice = invoices.invoice({{cement, 2}});
    const ref goods = invoices.documents(invoice).at(0);
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZAKSIEGOWANY=1 where ID_DOK_MAGAZYNOWEGO={}", goods);
    db.execute("update ARTYKUL set ODWROTNY=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set VAT_CZYNNY=1");
    std::vector<text> rights;
    for (const Right& right : allRights())
        if (right.code != "EDokMagKsieg") rights.push_back(right.code);
    loginWithOnly(rights);
    const auto state = [&] {
        return shown(db.query("select d.ID_KONTRAHENTA, p.ILOSC, p.CENA_NETTO, p.RABAT2, p.KOD_VAT from DOKUMENT_MAGAZYNOWY d"
                              " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p using (ID_DOK_MAGAZYNOWEGO) where d.ID_DOK_MAGAZYNOWEGO={}",
                              goods));
    };
    const std::string before = state();
    const text refusal = "edycję zaksięgowanych dokumentów magazynowych.";

    open([this] {
        DOKH.read(invoice);
        GLOBALREQUEST = changeRecord;
        DOKUMENT_HANDLOWY_UPD_PRE({.atPresentPrices = true});
    });
    desk.answer("Czy zmienić ceny na pozycjach dokumentu", "Tak");
    desk.answer(refusal);
    const std::pair<text, std::function<void()>> ways[] = {
        {"a key", [&] { desk.key(Key::Shift + Key::Plus); }},
        {"a scan", [&] { desk.scan(cementBarcode); }},
        {"another contractor", [&] { pickRow("Wybierz: Kontrahent", "Dom i Ogród"); }},
        {"the reverse charge",
         [&] {
             desk.press("Odwrotny");
             desk.answer("Czy automatycznie ustawić stawki vat", "Tak");
         }},
        {"a discount", [&] { desk.type(discount, "-5"); }},
    };
    for (const auto& [name, change] : ways) {
        change();
        EXPECT_THAT(desk.question(), testing::HasSubstr(refusal)) << name;
        desk.answer(refusal);
        EXPECT_EQ(state(), before) << name;
    }
    EXPECT_EQ(desk.field("Kontrahent") + desk.field("Odwrotny"), "Budomex0");
    desk.key(Key::Esc);
    if (!desk.question().empty()) desk.answer(unsavedQuestion, "Nie");
}
