#include "dokument/commercial.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/payments/fixture.hpp"

using namespace sample;

namespace {
class InvoiceLinks : public AroundInvoice {
protected:
    void attaching(byte request = changeRecord)
    {
        open([=, this] { attached = DOKUMENTYMAGDOKHANDL(request); });
    }
    ref issue(decimal quantity, ref to = 0) { return desk.company.issue({{paint, quantity}}, {.contractor = to ? to : buyer}); }
    std::string offered() { return desk.rows("Uwagi", {"Numer dokumentu"}); }
    std::string line(ref document) { return desk.company.number(document) + "\n"; }
    void chain()
    {
        open([this] { FZAL_BRW(invoice); });
    }

    const ref buyer = desk.company.contractor("Odbiorca");
    byte attached = 9;
};
}

TEST_F(InvoiceLinks, IssuesAreAttachedAndOnlyThoseOfThisOpeningDetached)
{
    const ref branch = desk.company.contractor("Oddział");
    db.execute("update KONTRAHENT set ID_PLATNIKA={} where ID_KONTRAHENTA={}", buyer, branch);
    const ref first = issue(1), second = issue(2), ofBranch = issue(4, branch);
    invoices.invoiceOf({issue(8)}, {.contractor = buyer});
    desk.company.receipt({{paint, 1}}, {.contractor = buyer});
    begin({}, {.contractor = buyer});
    attaching();
    EXPECT_EQ(offered(), line(first) + line(second));
    desk.key(Key::Insert);
    look("attaching");
    desk.key(Key::Esc);
    EXPECT_EQ(attached, 1);

    attaching();
    desk.key(Key::Delete);
    desk.answer("przed chwilą!");
    desk.press("kontrahentów płatnika");
    EXPECT_EQ(offered(), line(second) + line(ofBranch));
    for (text filter : {"Oczekujące na fakturę zaliczkową końcową", "Zrealizowane z zamówienia o numerze"}) {
        desk.pick("F7 Filtr dokumentów", filter);
        if (desk.has("Nr zam.")) desk.type("Nr zam.", "Z'O");
        EXPECT_EQ(offered(), "");
    }
    desk.pick("F7 Filtr dokumentów", "Nie związane z zamówieniami faktur zaliczkowych");
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy podłączyć wszystkie dostępne dokumenty magazynowe?", "Tak");
    EXPECT_EQ(offered(), "");
    desk.choose(desk.company.number(second), "Dokumenty związane");
    desk.key(Key::Delete);
    EXPECT_EQ(offered(), line(second));
    desk.key(Key::Esc);
    invoices.approve(invoice);
    EXPECT_EQ(leftToPay(), 615);
}

TEST_F(InvoiceLinks, ACorrectedIssueIsAttachedOnceWithItsLastQuantities)
{
    const ref original = issue(10), correction = db.value<ref>("call HX_DodajKorekteDokMag({},{},{},0)", original, TODAY(), administrator);
    desk.company.setQuantity(desk.company.positions(correction)[0], 4);
    db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
    begin({}, {.contractor = buyer});
    attaching();
    desk.pick("Filtr korekt", "Korekty niezerowe");
    EXPECT_EQ(offered(), desk.company.number(correction) + " (" + desk.company.number(original) + ")\n");
    desk.pick("Filtr korekt", "Wszystkie");
    desk.key(Key::Shift + Key::F2);
    EXPECT_EQ(desk.windows(), 2);
    desk.key(Key::Esc);
    desk.choose(desk.company.number(original), "Uwagi");
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy podłączyć wszystkie", "Tak");
    desk.answer("istnieją korekty.", "Tak");
    desk.key(Key::Esc);
    EXPECT_EQ(header.ID_DOKUMENTU_HANDLOWEGO, invoice);
    invoices.approve(invoice);
    EXPECT_EQ(leftToPay(), 492);
}

TEST_F(InvoiceLinks, AnAdvanceTakesNoIssuesAndAGuestSeesNone)
{
    issue(1);
    begin({}, {.contractor = buyer, .registration = 3});
    attaching();
    EXPECT_FALSE(desk.enabled("Wszystkie"));
    desk.key(Key::Esc);
    EXPECT_EQ(attached, 0);

    begin({}, {.contractor = buyer});
    desk.loginAs(guest);
    attaching();
    EXPECT_EQ(offered(), "");
}

TEST_F(InvoiceLinks, ThresholdsAreToldOfTheGrossValue)
{
    invoice = invoices.invoice({{paint, 10, 500}});
    open(INFO_PROGIRABATOWE_DOKHANDL);
    EXPECT_EQ(desk.field("Narzut/Rabat") + " " + desk.field("Wartość dok. po rabacie"), "-2,00 6 027,00");
    look("thresholds");
}

TEST_F(InvoiceLinks, AChainShowsWhatIsLeftAndLosesItsLastMember)
{
    invoice = invoices.advance({{paint, 10, 123}}, 246, {.contractor = buyer, .mode = "Brutto"});
    invoices.nextAdvance(invoice, 369);
    invoices.finalInvoice(invoice);
    chain();
    EXPECT_EQ(desk.rows("", {"Wartość netto", "Wartość brutto"}), "200,00 | 246,00\n300,00 | 369,00\n500,00 | 615,00\n");
    EXPECT_FALSE(desk.enabled("Dodaj fakturę zaliczkową") || desk.enabled("Dodaj fakturę końcową"));
    desk.key(Key::Delete);
    desk.press("Tak");
    EXPECT_EQ(desk.field("Pozostało brutto"), "615,00");
    EXPECT_TRUE(desk.enabled("Dodaj fakturę końcową"));
    look("chain");

    desk.loginAs(guest);
    chain();
    desk.key(Key::F2);
    desk.answer("Brak uprawnień");
}

TEST_F(InvoiceLinks, AChainPaidInFullGetsItsIssueInsteadOfAFinalInvoice)
{
    invoice = invoices.advance({{paint, 10, 24.6}}, 246, {.contractor = buyer, .mode = "Brutto", .currency = "EUR"});
    auto issues = [this] {
        return shown(db.query("select WARTOSC_BRUTTO from DOKUMENT_MAGAZYNOWY where ID_FZAL_ORG={} and TRYBREJESTRACJI=0", invoice));
    };
    chain();
    look("chain_paid");
    desk.key(Key::Ctrl + 'W');
    desk.answer("Brak dokumentów magazynowych skojarzonych");
    desk.key(Key::Ctrl + Key::Insert);
    desk.answer("art. 106f");
    desk.answer("Czy wystawić dokument magazynowy?", "Tak");
    desk.fill("Kurs", "5");
    desk.key(Key::F10);
    desk.answer("Dokumenty magazynowe zostały utworzone!", "Nie");
    EXPECT_EQ(issues(), "1230");
    EXPECT_EQ(desk.company.stock(paint), 30);
    desk.key(Key::Ctrl + Key::Insert);
    desk.answer("art. 106f");
    desk.answer("Czy wystawić dokument magazynowy?", "Tak");
    desk.answer("Czy chcesz go teraz obejrzeć?", "Nie");
    desk.key(Key::Delete);
    desk.answer("Odłącz najpierw dokument magazynowy");

    desk.key(Key::Ctrl + 'O');
    desk.press("Wybierz");
    desk.answer("Czy odłączyć wybrane dokumenty magazynowe", "Tak");
    EXPECT_EQ(issues(), "");
    desk.key(Key::Ctrl + 'A');
    desk.key(Key::Space);
    desk.press("Wybierz");
    desk.answer("Czy skojarzyć wybrane dokumenty magazynowe", "Tak");
    desk.answer("jest inna niż wartość pozycji", "Tak");
    EXPECT_EQ(issues(), "1230");
}

TEST_F(InvoiceLinks, ACollectiveCorrectionListsItsDocuments)
{
    invoice = invoices.invoice({{paint, 1}});
    db.execute("update DOKUMENT_HANDLOWY set ID_KOREKTY_ZBIORCZEJ={} where ID_DOKUMENTU_HANDLOWEGO={}", invoice, invoice);
    desk.loginAs(guest);
    open([this] { ListaDokHandlKorektyZbiorczej(invoice, viewRecord); });
    EXPECT_EQ(desk.rows("", {"Numer"}), ofInvoice("NUMER", "DOKUMENT_HANDLOWY") + "\n");
    desk.key(Key::Shift + Key::F2);
    desk.answer("Brak uprawnień na oglądanie dokumentów handlowych!");
}
