#include "dokument/orders.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/values/pictures.hpp"

using namespace sample;

TEST_F(WarehouseForm, NewIssueIsApprovedWithItsWholeHeader)
{
    set("s", "UstawDateVATDmag", "3");
    set("u", "DMDniDoFaktury", "7");
    openNew("WZ", customer);
    put({{cement, 120}, {screws, 300}, {cable, 12.5}});
    EXPECT_EQ(totals(), "2 503,75 + 575,86 = 3 079,61");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("whform-issue");
    desk.type("Z dnia", "17.06.2024");
    desk.type("Odebrał", "Jan O'Hara");
    desk.fill("Uwagi", "brama 'B'");
    desk.picture("whform-information");
    desk.key(Key::F10);

    EXPECT_EQ(response, 1);
    EXPECT_EQ(numberLeft, clerk.number(document));
    EXPECT_THAT(numberLeft, testing::MatchesRegex("WZ [0-9]+/24/MG"));
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_NETTO, ODEBRAL, UWAGI, ID_PRACOWNIKA, DATA_VAT - DATA, DATA_DH_WYMAGANA - DATA"),
              "0|2503.75|Jan O'Hara|brama 'B'|1|3|7");
    EXPECT_EQ(clerk.stock(cement), 30);
    EXPECT_THAT(desk.opened, testing::IsEmpty());
}

TEST_F(WarehouseForm, ATypedDayHoldsAtOnceAndTheOthersFollowUnlessTheyWereTypedToo)
{
    set("s", "DataZakSprzDostawa", "Blokuj");
    openNew("WZ", customer);
    put({{cement, 120}});
    desk.type("Data VAT", "20.06.2024");
    desk.type("Z dnia", "17.06.2024");
    EXPECT_EQ(header(sqlText("DATA - {}", TODAY())), "3");
    desk.fill("Z dnia", "01.04.2024");
    desk.key(Key::F10);
    desk.answer("Na magazynie nie ma wystarczającej ilości towaru!");
    EXPECT_EQ(desk.field("Z dnia") + desk.field("Data VAT") + desk.field("Do kiedy wystawić dokument handlowy"),
              "2024-06-172024-06-202024-06-17")
        << "not saved with a day that nobody has typed";
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, DATA_VAT - DATA, DATA_DH_WYMAGANA - DATA"), "0|3|0");
}

TEST_F(WarehouseForm, ReceiptDeferredAfterItsPositionsBringsNoStockAndIsPrinted)
{
    openNew("PZ", supplier);
    put({{cement, 10, 13}});
    desk.press("Przychód odłożony w czasie");
    desk.press("Drukuj dokument magazynowy po zapisie");
    desk.type("Wyróżnik", "D/7");
    desk.key(Key::F10);
    desk.answer("Tego towaru nie ma jeszcze na stanie");
    EXPECT_EQ(header("FLAGA_STANU, TRYBREJESTRACJI, WYROZNIK"), "0|10|D/7");
    EXPECT_EQ(clerk.stock(cement), 150);
    EXPECT_EQ(desk.opened.size(), 1u);

    openNew("PZ", supplier);
    EXPECT_EQ(desk.field("Przychód odłożony w czasie") + desk.field("Drukuj dokument magazynowy po zapisie") + header("TRYBREJESTRACJI"),
              "1110");
    desk.key(Key::Esc);
}

TEST_F(WarehouseForm, TheTaxOfAChangedDocumentGoesAlongWithItsDay)
{
    const auto moveBy = [&](ref id, int days) {
        openChange(id);
        desk.type("Z dnia", format(toValue(date(TODAY() + days)), "@d17"));
        desk.key(Key::F10);
        if (desk.title().starts_with("Weryfikacja kwot")) desk.key(Key::F10);
        if (desk.windows() > 0) desk.key(Key::Esc);  // without a printout
        EXPECT_EQ(response, 1) << desk.question() << desk.title();
        return header(sqlText("DATA - {}, DATA_VAT - {}", TODAY(), TODAY()));
    };
    const ref issue = clerk.issue({{cement, 1}});
    EXPECT_EQ(moveBy(issue, -3), "-3|-3");
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_VAT={} where ID_DOK_MAGAZYNOWEGO={}", TODAY() - 9, issue);
    EXPECT_EQ(moveBy(issue, -1), "-1|-9") << "typed for it";

    // What was bought is taxed once its invoice is here.
    const ref receipt = clerk.receipt({{cement, 1}});
    sample::InvoiceClerk(db).invoiceOf({receipt}, {.type = type::FZ, .day = TODAY() - 2});
    EXPECT_EQ(moveBy(receipt, -5), "-5|-2");
}

TEST_F(WarehouseForm, NumberByHandMustBeGivenAndFree)
{
    const auto taken = clerk.number(clerk.issue({{cement, 1}}));
    db.execute("update FORMAT_NUMERACJI set TRYB=2 where RODZAJ=1");
    openNew("WZ", customer);
    put({{cement, 1}});
    desk.key(Key::F10);
    desk.answer("Numer dokumentu nie może być pusty.");
    EXPECT_EQ(desk.focus(), "Numer");
    desk.type("Numer", taken);
    desk.answer("już istnieje");
    EXPECT_EQ(desk.focus(), "Numer");
    desk.fill("Numer", "7/'A'");
    desk.key(Key::F10);
    EXPECT_EQ(header("NUMER, FLAGA_STANU"), "7/'A'|0");
}

TEST_F(WarehouseForm, StoppedSavingsLeaveTheDocumentOpenAndItsRemarksAsTyped)
{
    openNew("WZ", customer);
    put({{cement, 1}});
    desk.fill("Uwagi", "d'Arc");
    set("s", "KontrDostDlaRozch", "Blokuj");
    desk.key(Key::F10);
    desk.answer("Nie znaleziono zdefiniowanego miejsca dostawy!");
    set("s", "KontrDostDlaRozch", "Ostrzegaj");
    desk.key(Key::F10);
    desk.answer("Czy kontynuować mimo to?", "Nie");
    desk.type("Z dnia", "");
    desk.key(Key::F10);
    desk.answer("Data dokumentu nie może być pusta.");
    EXPECT_EQ(header("FLAGA_STANU"), "1");
    desk.key(Key::F10);
    desk.answer("Czy kontynuować mimo to?", "Tak");
    EXPECT_EQ(header("FLAGA_STANU, UWAGI, DATA"), "0|d'Arc|" + std::to_string(Company::today()));
}

TEST_F(WarehouseForm, CreditLimitCountsPositionsThatTheListHides)
{
    set("s", "WliczajWZDoLimitu", "Tak");
    openNew("WZ", regularCustomer);
    put({{paint, 40, 1'000'000}});
    desk.pick("Pokaż", "Opakowania");
    desk.key(Key::F10);
    desk.answer("Przekroczono limit kupiecki!");
    abandon();
}

namespace {
constexpr text lendingQuestion = "Ten kontrahent ma zablokowaną sprzedaż albo zalega z zapłatą. Czy mimo to wydać mu towar?";

// `customer` is late with 123, and owes more in time.
class WarehouseFormLending : public WarehouseForm {
protected:
    WarehouseFormLending()
    {
        const ref late = invoices.invoice({{paint}});
        db.execute("update ROZRACHUNEK set TERMIN_PLATNOSCI={} - (ID_DOKUMENTU={}) where ID_PLATNIKA={}", TODAY(), late, customer);
    }
    void block(Kontrahent::Blocking rule, decimal limit = 0)
    {
        db.execute("update KONTRAHENT set BLOKOWANIE={}, LIMIT_KUPIECKI={} where ID_KONTRAHENTA={}", rule, limit, customer);
    }
    // Saves what is open; whether that asked.
    bool asked()
    {
        desk.key(Key::F10);
        const bool asks = desk.box();
        if (asks) desk.answer(lendingQuestion, "Tak");
        EXPECT_EQ(header("FLAGA_STANU"), "0");
        return asks;
    }
    InvoiceClerk invoices{db};
};
}

TEST_F(WarehouseFormLending, GoodsLeaveForWhoIsBlockedOrLateOnlyWhenSomebodyAgrees)
{
    using enum Kontrahent::Blocking;
    const struct {
        Kontrahent::Blocking rule;
        decimal limit;
        bool asks;
    } cases[] = {
        {unblocked, 1, false},           {blocked, 1000, true},     {whenOverdue, 1000, true},           {overdueAboveLimit, 100, true},
        {overdueAboveLimit, 200, false}, {allAboveLimit, 1, false}, {allAboveLimitOrOverdue, 1000, true}};
    for (const auto& [rule, limit, asks] : cases) {
        block(rule, limit);
        openNew("WZ", customer);
        put({{cement, 1}});
        EXPECT_EQ(asked(), asks) << int(rule) << ' ' << limit;
    }

    block(blocked);
    openNew("WZ", customer);
    put({{cement, 3}});
    desk.key(Key::F10);
    desk.answer(lendingQuestion);
    EXPECT_EQ(header("FLAGA_STANU") + quantities(), "1Cement portlandzki 25 kg | 3,0000\n") << "Enter keeps them here";
    EXPECT_TRUE(asked());
}

TEST_F(WarehouseFormLending, NobodyIsAskedAboutWhatIsNotLentAnew)
{
    block(Kontrahent::blocked);
    for (decimal paid : {246, 245}) {
        const ref order = clerk.order({{cement, 10}});
        invoices.payInAdvance(order, paid);
        desk.open([order] { Wybierz_typ_dokumentu_magazynowego_brw({.id = order, .contractor = customer}, true); });
        findDocument();
        EXPECT_EQ(asked(), paid < 246) << paid;
    }
    openNew("RW", customer);
    put({{cement, 1}});
    EXPECT_FALSE(asked());

    document = clerk.issue({{cement, 2}});
    const ref position = clerk.positions(document).at(0);
    for (int quantity : {1, 1, 2}) {
        openChange(document);
        clerk.setQuantity(position, quantity);
        desk.key(Key::F5);
        EXPECT_EQ(asked(), quantity == 2);
    }
    openNew("WZ", customer);
    put({{cement, 1}});
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.answer("Dla wybranego płatnika sprzedaż jest zablokowana!");
    desk.answer("Przekroczono limit kupiecki!");
    abandon();
    abandon();

    document = clerk.issue({{cement, 2}}, {.contractor = regularCustomer});
    openChange(document);
    desk.press("Wybierz: Kontrahent");
    desk.choose("Budomex");
    desk.key(Key::Enter);
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Nie");
    EXPECT_TRUE(asked());
}

TEST_F(WarehouseForm, PackagingSettlementKeepsItsTerms)
{
    openNew("RO", customer);
    put({{pallet, 4}});
    EXPECT_EQ(desk.rows("Lp", {"Ilość", "Wydano", "Przyjęto"}), "4,0000 | 4,0000 | 0,0000\n");
    EXPECT_EQ(desk.field("Forma płatności") + " " + desk.field("Termin płatności [dni]"), "gotówka 60");
    EXPECT_FALSE(desk.enabled("Realizacja zamówień"));
    desk.type("Termin płatności [dni]", "21");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("whform-packaging");
    desk.key(Key::F10);
    desk.answer("Nie wybrano dokumentu magazynowego powiązanego", "Nie");
    EXPECT_EQ(desk.focus(), "Do dokumentu nr");
    desk.key(Key::F10);
    desk.answer("Nie wybrano dokumentu magazynowego powiązanego", "Tak");
    open(FormMode::view, document);
    EXPECT_EQ(desk.field("Termin płatności [dni]"), "21");
}

TEST_F(WarehouseForm, CancelledNewDocumentIsGoneWithAllItTook)
{
    openNew("WZ", customer);
    put({{cement, 20}});
    desk.closeBox();
    desk.answer(unsavedQuestion, "Anuluj");
    EXPECT_EQ(clerk.available(cement), 130);
    abandon();
    EXPECT_EQ(response, 2);
    EXPECT_EQ(header("NUMER"), "");
    EXPECT_EQ(clerk.available(cement), 150);
}

TEST_F(WarehouseForm, DeliveryAddressIsPartOfTheChange)
{
    const ref issue = clerk.issue({{cement, 1}});
    db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO) values ({})", issue);
    const auto addresses = [&] { return db.value<int>("select count(*) from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", issue); };
    openChange(issue);
    desk.key(Key::Ctrl + Key::Shift + 'D');
    desk.key(Key::Delete);
    desk.answer("", "Tak");
    EXPECT_EQ(addresses(), 0);
    desk.key(Key::Esc);
    abandon();
    EXPECT_EQ(addresses(), 1);
}

TEST_F(WarehouseForm, ChangeIsTakenBackOrSavedAsTheUserAnswers)
{
    const ref receipt = clerk.receipt({{cement, 10, 10}});
    openChange(receipt);
    desk.key(Key::Esc);
    EXPECT_EQ(header("FLAGA_STANU"), "0") << "untouched, so nothing is asked";

    openChange(receipt);
    desk.key(Key::Shift + Key::Plus);
    desk.pick("Tryb sumowania", "Brutto");
    EXPECT_EQ(header("BRUTTO_NETTO"), "Brutto");
    abandon();
    EXPECT_EQ(header("BRUTTO_NETTO, WARTOSC_NETTO, FLAGA_STANU"), "Netto|100|0");

    openChange(receipt);
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::Esc);
    desk.answer(unsavedQuestion, "Tak");
    EXPECT_EQ(response, 1);
    EXPECT_EQ(header("WARTOSC_NETTO, FLAGA_STANU"), "110|0");
    EXPECT_EQ(clerk.stock(cement), 161);
}

TEST_F(WarehouseForm, TextStillBeingTypedCountsAsAChange)
{
    openChange(clerk.issue({{cement, 1}}));
    desk.fill("Uwagi", "pilne");
    abandon();
    EXPECT_EQ(header("UWAGI, FLAGA_STANU"), "|0");
}

TEST_F(WarehouseForm, ExciseGoodsGetTheirDeliveryDocumentOnSaving)
{
    set("s", "AutoGenDokAkcyza", "Tak");
    set("u", "WydrDokMagPoZap", "Nie");
    db.execute("update ARTYKUL set AKCYZA=1 where ID_ARTYKULU={}", cement);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA={}", customer);
    openNew("WZ", customer);
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    desk.answer("akcyzowej numer 1/2024");
    desk.answer("Czy wydrukować", "Nie");
    EXPECT_EQ(response, 1);
}

TEST_F(WarehouseForm, ChangeOfAnInvoicedReceiptReachesItsInvoiceOrLeavesItAsItWas)
{
    const ref receipt = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"
                                      " where RODZAJ_DOKUMENTU='PZ' and ID_DOKUMENTU_HANDLOWEGO > 0");
    auto invoice = [&] {
        return shown(db.query("select h.WARTOSC_NETTO, h.FLAGA_STANU, (select round(sum(v.NETTO), 2) from INTER_DOKH_VAT v"
                              " where v.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO)"
                              " from DOKUMENT_HANDLOWY h join DOKUMENT_MAGAZYNOWY d using (ID_DOKUMENTU_HANDLOWEGO)"
                              " where d.ID_DOK_MAGAZYNOWEGO={}",
                              receipt));
    };
    for (text answer : {"Anuluj", "Zatwierdź"}) {
        openChange(receipt);
        desk.key(Key::Shift + Key::Plus);
        desk.key(Key::F10);
        desk.press(answer);
        if (answer == "Anuluj") abandon();
        EXPECT_EQ(invoice(), header("WARTOSC_NETTO, FLAGA_STANU, WARTOSC_NETTO")) << answer;
    }
    EXPECT_EQ(response, 1);
}

TEST_F(WarehouseForm, NumberFollowsBothFlagsOfItsFormat)
{
    db.execute("update FORMAT_NUMERACJI set FORMAT='X##/RR/MAG', FLAGA1=0, FLAGA3=1 where RODZAJ=1 and ID_TYPU={}", type::PW);
    const ref elsewhere = clerk.article("Klej", "Towar", secondWarehouse);
    for (int made = 0; made < 2; ++made) clerk.document(type::PW, {{elsewhere, 1}}, {.warehouse = secondWarehouse});
    openNew("PW", supplier);
    put({{cement, 1}});
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, NUMER"), "0|X03/24/MG");
}
