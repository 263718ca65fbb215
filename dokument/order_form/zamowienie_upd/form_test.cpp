#include "dokument/order_form/fixture.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/passwords.hpp"
#include <fstream>

using namespace sample;
using testing::HasSubstr;

TEST_F(OrderForm, ABarcodeIsNoAdvance)
{
    openNew();
    add("Cement", "10");
    desk.type("Kwota", cementBarcode);
    desk.answer("nieprawdopodobnie wysoka");
    desk.fill("Kwota", cementBarcode);
    desk.key(Key::F10);
    desk.answer("nieprawdopodobnie wysoka");
    EXPECT_EQ(desk.field("Kwota"), "0,00");
    abandon();
}

TEST_F(OrderForm, CustomersOrderIsEnteredReservedPaidInAdvanceAndPrinted)
{
    open(insertRecord);
    EXPECT_FALSE(desk.enabled("Dodaj"));
    desk.pick("Rezerwacja", "automatyczna");
    desk.type("Kontrahent", "Budomex");
    desk.key(Key::Enter);
    findOrder();
    EXPECT_EQ(desk.focus(), "Termin realizacji");
    EXPECT_FALSE(desk.enabled("Zapisz"));
    add("Cement", "10");
    add("Farba akr", "50");
    add("Transport", "1");
    EXPECT_EQ(
        listed({"LP", "Zamówiono", "Do rezerwacji", "Zarezerwowano", "Wartość brutto"}),
        "1 | 10,0000 | 10,0000 | 10,0000 | 246,00\n2 | 50,0000 | 50,0000 | 40,0000 | 6 150,00\n3 | 1,0000 | 0,0000 | 0,0000 | 184,50\n");
    EXPECT_EQ(totals(), "5 350,00 + 1 230,50 = 6 580,50");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("order-positions");
    desk.type("Kwota", "1000");
    desk.type("Nr zam. klienta", "7/O'Hara");
    desk.picture("order-header");
    desk.type("Uwagi", "1 paleta; 'pilne'");
    desk.picture("order-remarks");
    desk.press("Drukuj zamówienie po zapisie.");
    desk.key(Key::F10);
    desk.answer("przyjęcie zaliczki i utworzyć dokument KP", "Tak");

    EXPECT_EQ(response, completed);
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_BRUTTO, ZALICZKA, NR_ZAMOWIENIA_KLIENTA, UWAGI"), "0|6580.5|1000|7/O'Hara|1 paleta; 'pilne'");
    EXPECT_EQ(clerk.available(cement), 140);
    EXPECT_EQ(desk.opened.size(), 1u);
    desk.run([&] {
        const Paper paper = orderPaper(order);
        EXPECT_THAT(paper.heading(), HasSubstr("Zamówienie od odbiorcy ZO "));
        EXPECT_EQ(paper.tables[0].lines.size(), 3u);
        EXPECT_THAT(paper.total.value, HasSubstr("580,50 PLN"));
    });
    open(deleteRecord, order);
    desk.answer("Nierozliczone zaliczki (1 000,00 PLN) pozostaną", "Nie");
}

TEST_F(OrderForm, ChangeIsSavedUnderItsNumberOrTakenBackWhole)
{
    const ref id = clerk.order({{cement, 10}, {paint, 2}});
    open(changeRecord, id);
    const std::string number = header("NUMER");
    desk.key(Key::F2);
    desk.type("Ilość zamówiono", "30");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(header("NUMER, WARTOSC_NETTO"), number + "|800");
    const std::string saved = header("*") + positions("ID_ARTYKULU, ZAMOWIONO, ZAREZERWOWANO, NARZUT");

    open(changeRecord, id);
    desk.key(Key::Delete);
    desk.answer("Czy na pewno chcesz usunąć pozycję zamówienia?|Cement", "Tak");
    desk.pick("Obliczanie wg cen", "Brutto");
    desk.type("Uwagi", "inne");
    desk.press("1) Pozycje zamówienia");
    add("Cegła", "100");
    open(changeRecord, id);
    desk.answer("Zamówienie jest modyfikowane w innym oknie programu!");
    desk.activate("Edycja zamówienia");
    abandon();
    EXPECT_EQ(response, cancelled);
    EXPECT_EQ(header("*") + positions("ID_ARTYKULU, ZAMOWIONO, ZAREZERWOWANO, NARZUT"), saved);

    open(changeRecord, id);
    desk.key(Key::Esc);  // nothing has changed, so nothing is asked
    EXPECT_EQ(header("FLAGA_STANU, SEMAFOR"), "0|null");
    open(deleteRecord, id);
    desk.answer("Czy na pewno chcesz usunąć zamówienie nr " + number + " ?", "Tak");
    EXPECT_EQ(header("1"), "");
    EXPECT_EQ(clerk.available(cement), 150);
}

TEST_F(OrderForm, ViewChangesNothingAndAsksNothing)
{
    GLO::ID_ARTYKULU_WSKAZANEGO = paint;
    open(viewRecord, clerk.order({{cement, 10}, {paint, 2}}));
    EXPECT_EQ(desk.selected("LP"), "2");
    desk.pick("Sortuj wg", "wg indeksu katalogowego");
    EXPECT_EQ(listed({"LP", "Zamówiono"}), "1 | 2,0000\n2 | 10,0000\n");
    EXPECT_EQ(totals(), "400,00 + 92,00 = 492,00");
    for (text control : {"Dodaj", "Popraw", "Usuń", "Termin realizacji", "Status", "zamówienie walutowe"})
        EXPECT_FALSE(desk.enabled(control)) << control;
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::Enter);
    EXPECT_EQ(header("FLAGA_STANU, SEMAFOR") + " " + positions("ZAMOWIONO"), "0|null 10; 2");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(OrderForm, EuroPricesFollowTheRateOrStayAsAsked)
{
    db.execute("update KURS_WALUTY set KURS=4 where SYM_WALUTY='EUR'");
    openNew();
    add("Cement", "10");
    desk.press("zamówienie walutowe");
    EXPECT_EQ(totals(), "50,00 + 11,50 = 61,50");
    add("Farba akr", "1");
    EXPECT_EQ(positions("CENA_NETTO, CENA_NETTO_WAL"), "20|5; 100|25");
    desk.type("Kurs", "5");
    desk.answer("Czy przeliczyć ceny walutowe wg podanego kursu?", "Nie");
    desk.picture("order-currency");
    EXPECT_EQ(positions("CENA_NETTO, CENA_NETTO_WAL"), "25|5; 125|25");
    desk.type("Kurs", "2,5");
    desk.answer("Czy przeliczyć ceny walutowe wg podanego kursu?", "Tak");
    EXPECT_EQ(listed({"Cena netto", "Wartość netto"}), "10,00 | 100,00\n50,00 | 50,00\n");
    desk.type("Kwota EUR", "20");
    db.run("create trigger FULL before insert on DOKUMENT_FINANSOWY begin select raise(abort, 'Brak miejsca'); end");
    desk.key(Key::F10);
    desk.answer("Kwota: 20,00 EUR, czyli 50,00 PLN", "Tak");
    desk.answer("Brak miejsca");
    EXPECT_EQ(header("FLAGA_STANU"), "1") << "no order without the advance that was to come with it";
    db.run("drop trigger FULL");
    desk.key(Key::F10);
    desk.answer("dokument KP", "Tak");
    EXPECT_EQ(header("SYM_WAL, PRZELICZNIK_WAL, WARTOSC_NETTO, WARTOSC_NETTO_WAL, ZALICZKA"), "EUR|2.5|375|150|20");

    open(changeRecord, order);
    desk.press("zamówienie walutowe");
    desk.answer("dopóki podczepione są zaliczki w walucie!");
    EXPECT_EQ(desk.field("zamówienie walutowe"), "1");
    desk.key(Key::Esc);
}

TEST_F(OrderForm, SuppliersOrderReservesNothingAndIsAtPurchasePrices)
{
    openNew(supplier, type::ZD);
    EXPECT_FALSE(desk.has("Rezerwacja"));
    chooseArticle("Farba lat");
    EXPECT_FALSE(desk.has("Ilość do rezerwacji"));
    desk.type("Ilość zamówiono", "5");
    desk.key(Key::F10);
    EXPECT_EQ(totals(), "400,00 + 92,00 = 492,00");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("order-supplier");
    desk.key(Key::F10);
    EXPECT_THAT(header("TYP, AUTO_REZERWACJA, PRIORYTET_ZAMOWIENIA, ID_RACHUNKU, NUMER"), HasSubstr("2|2|0|null|ZD "));
    EXPECT_EQ(db.value<decimal>("select OD_DOSTAWCOW from ARTYKUL where ID_ARTYKULU={}", soldOut), 5);
}

TEST_F(OrderForm, OrderLeftByAKilledProgramIsResumed)
{
    constexpr text discount = "Rabat/Narzut [-/+] dla pozycji";
    openNew();
    desk.type(discount, "-50");
    desk.pick("Rezerwacja", "automatyczna");
    desk.restart([] {});
    open(changeRecord, order);
    EXPECT_EQ(desk.field(discount) + " " + desk.field("Rezerwacja"), "-50,00 automatyczna");
    desk.type(discount, "0");
    desk.pick("Rezerwacja", "ręczna");
    desk.type("Uwagi", "na piątek");
    desk.scan(cementBarcode);
    desk.type("Termin płatności [dni]", "9");  // nothing is stored after it
    desk.restart([] {});
    open(changeRecord, order);
    EXPECT_THAT(desk.title(), HasSubstr("Dodawanie zamówienia"));
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_THAT(header("FLAGA_STANU, WARTOSC_NETTO, UWAGI, DNI_PLATNOSCI, NUMER"), HasSubstr("0|40|na piątek|9|ZO "));

    open(changeRecord, order);
    desk.scan(cementBarcode);
    desk.type("Termin płatności [dni]", "30");
    desk.restart([] {});
    open(changeRecord, order);
    EXPECT_EQ(listed({"Zamówiono"}), "3,0000\n");
    EXPECT_EQ(desk.field("Termin płatności [dni]"), "30");
    abandon();
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_NETTO, DNI_PLATNOSCI"), "0|40|9");
}

TEST_F(OrderForm, NewOrderThatIsGivenUpLeavesNothing)
{
    open(insertRecord);
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
    openNew();
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zrezygnować z dodawania zamówienia?", "Tak");
    EXPECT_EQ(header("1"), "");
    slot("XGZOAO2", "select 0");
    const auto count = db.value<int>("select count(*) from ZAMOWIENIE");
    openNew();
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(db.value<int>("select count(*) from ZAMOWIENIE"), count);
}

TEST_F(OrderForm, HeaderDiscountReachesThePositionsInTheChosenWay)
{
    open(changeRecord, clerk.order({{cement, 10}, {paint, 1}}));
    db.execute("update POZYCJA_ZAMOWIENIA set NARZUT=-10 where ID_ZAMOWIENIA={} and ID_ARTYKULU={}", order, cement);
    const auto change = [&](text percent, text way) {
        desk.type("Rabat/Narzut [-/+] dla pozycji", percent);
        desk.press(way);
        desk.key(Key::F10);
        return positions("NARZUT");
    };
    EXPECT_EQ(change("-2", "zmień na -2 % dla pozycji gdy rabat = 0 %"), "-10; -2");
    EXPECT_EQ(change("-5", "kumuluj z istniejącym na pozycji rabatem"), "-14.5; -6.9");
    EXPECT_EQ(change("3", "zmień na 3 % dla wszystkich pozycji"), "3; 3");
    desk.type("Rabat/Narzut [-/+] dla pozycji", "-50");
    desk.picture("order-discount");
    desk.key(Key::Esc);
    desk.answer("Uwaga! Rabat nie zostanie zmieniony!");
    desk.fill("Rabat/Narzut [-/+] dla pozycji", "-150");
    desk.key(Key::F10);
    desk.answer("Rabat nie może być większy niż 100%!");
    desk.key(Key::F10);
    EXPECT_EQ(header("RABAT_NARZUT, WARTOSC_NETTO"), "3|309");
}

TEST_F(OrderForm, StatusIsStoredAfterTheApprovalAndHasAHistory)
{
    open(changeRecord, clerk.order({{cement, 10}}));
    desk.pick("Status", "anulowane");
    desk.type("Komentarz", "klient się wycofał");
    desk.picture("order-status");
    desk.key(Key::F10);
    EXPECT_EQ(header("STATUS_ZAM, TRYBREJESTRACJI") + " " + positions("ZAREZERWOWANO"), "A|2 0");
    open(viewRecord, order);
    desk.key(Key::Ctrl + Key::Shift + 'H');
    EXPECT_EQ(desk.rows("Kiedy", {"Status", "Komentarz"}), "anulowane | klient się wycofał\n");
    desk.picture("order-history");
}

TEST_F(OrderForm, PaymentsAreLinkedAtOnceAndFixTheContractor)
{
    InvoiceClerk(db).prepayment(60);
    InvoiceClerk(db).prepayment(70);
    open(changeRecord, clerk.order({{cement, 5}}));
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Insert);
    desk.key(Key::Insert);
    desk.answer("Suma zaliczek będzie większa niż wartość zamówienia!", "Tak");
    desk.picture("order-advances");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Suma płatności"), "130,00");
    desk.press("Wybierz: Kontrahent");
    desk.answer("z którym skojarzone są zaliczki");
    abandon();
    EXPECT_EQ(header("ZALICZKA"), "0");
}

TEST_F(OrderForm, MarkedPositionsAreRepricedDescribedAndDeleted)
{
    open(changeRecord, clerk.order({{cement, 1}, {paint, 1}, {bricks, 1}}));
    for (text name : {"Cement", "Farba"}) {
        desk.choose(name);
        desk.key(Key::Space);
    }
    desk.key(Key::Ctrl + 'Z');
    desk.type("Wartość", "10");
    desk.key(Key::F10);
    desk.key(Key::Ctrl + Key::Shift + 'O');
    desk.fill("Opis", "5' długie");
    desk.picture("order-description");
    desk.key(Key::F10);
    desk.answer("dla zaznaczonych pozycji", "Tak");
    EXPECT_EQ(positions("CENA_NETTO, CENA_BRUTTO, OPIS"), "22|27.06|5' długie; 110|135.3|5' długie; 1.6|1.97|");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć zaznaczone pozycje zamówienia?", "Tak");
    EXPECT_EQ(totals(), "1,60 + 0,37 = 1,97");
    desk.key(Key::F10);
}

TEST_F(OrderForm, RightsDecideWhatMayBeDone)
{
    const ref id = clerk.order({{cement, 10}});
    loginWith({});
    open(insertRecord);
    desk.answer("Brak uprawnień na dodawanie zamówień!");
    open(changeRecord, id);
    EXPECT_EQ(listed({"Zamówiono", "Cena netto"}), "10,0000 | \n");
    EXPECT_FALSE(desk.enabled("Zapisz") || desk.enabled("Popraw") || desk.has("Brutto"));
    desk.key(Key::Esc);

    loginWith({"DZam"});  // and not past the buffer
    openNew();
    EXPECT_EQ(desk.control("rejestruj w buforze").tip, "Brak uprawnienia: Zamówienia: Rejestrowanie z pominięciem bufora");
    desk.picture("order_into_buffer");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_EQ(header("TRYBREJESTRACJI, FLAGA_STANU"), "10|0");
}

// Though the contractor supplies goods too.
TEST_F(OrderForm, ThePersonWhoOrdersIsPickedByTheRightToCustomers)
{
    db.execute("update KONTRAHENT set DOSTAWCA=1 where ID_KONTRAHENTA={}", customer);
    loginWith({"DZam", "DZamBufor", "Kontr", "OKontr", "OKontrO"});
    openNew();
    desk.press("Wybierz: Osoba zamawiająca");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Osoba zamawiająca"), "Jan Nowak");
    desk.key(Key::Esc);
    desk.answer("zrezygnować", "Tak");
}

TEST_F(OrderForm, SlotsChangeTheHeaderAndRefuse)
{
    slot("XGZODDND2", "select $DataZamowienia + 7 as TerminRealizacji, 'P' as StatusZamowienia");
    slot("XGZOAZ1", "select $WartoscNettoPLN >= 40");
    openNew();
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU"), "1");
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, DATA_REALIZACJI - DATA, STATUS_ZAM"), "0|7|P");
}

TEST_F(OrderForm, BeginsWithItsSideAndShowsTheWarningOfTheListsContractor)
{
    db.execute("update KONTRAHENT set POKAZUJ_OSTRZEZENIE=1, OSTRZEZENIE='Tylko przedpłata' where ID_KONTRAHENTA={}", customer);
    for (byte side : {byte(0), byte(orders::toSupplier)}) {
        open(insertRecord, 0, {.added = {.side = side, .contractor = customer}});
        desk.picture("order-warning");
        EXPECT_EQ(desk.field("Treść"), "Tylko przedpłata");
        desk.key(Key::Esc);
        EXPECT_EQ(desk.focus() + ": " + desk.field("Zamówienie"), side ? "Zamówienie: do dostawcy" : "Zamówienie: od odbiorcy");
        desk.key(Key::Esc);
    }
}

TEST_F(OrderForm, NumberByHandMustBeFree)
{
    order = clerk.order({{cement, 1}});
    const std::string taken = header("NUMER");
    db.execute("update FORMAT_NUMERACJI set TRYB=2 where ID_TYPU={} and RODZAJ=2", type::ZO);
    openNew(regularCustomer);
    EXPECT_EQ(desk.focus(), "Numer");
    desk.type("Numer", taken);
    desk.answer("Wystąpił błąd podczas sprawdzenia unikalności numeru!");
    desk.type("Numer", "A/1");
    findOrder();
    desk.type("Termin realizacji", "2024-06-01");
    desk.answer("Daty zostaną wyrównane.");
    desk.scan(cementBarcode);
    desk.key(Key::F10);
    EXPECT_EQ(header("NUMER, DATA_REALIZACJI - DATA"), "A/1|0");
    EXPECT_EQ(db.value<int>("select count(*) from DOSTAWA where ID_ZAMOWIENIA={}", order), 1);
}

TEST_F(OrderForm, TypesAreOnlyChanged)
{
    desk.open(TYP_ZAMOWIENIA_BRW);
    EXPECT_EQ(desk.rows("", {"Sygnatura"}), "ZD\nZO\n");
    desk.choose("ZO");
    EXPECT_FALSE(desk.enabled("Dopisz") || desk.enabled("Usuń"));
    desk.key(Key::F2);
    desk.pick("Obliczanie wg cen", "Brutto");
    desk.picture("order-type");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    open(insertRecord);
    EXPECT_EQ(desk.field("Obliczanie wg cen"), "Brutto");
    desk.key(Key::Esc);

    loginWith({});
    desk.open(TYP_ZAMOWIENIA_BRW);
    desk.answer("Brak uprawnień na dostęp do typów zamówień!");
    loginWith({"TypDokZam"});
    desk.open(TYP_ZAMOWIENIA_BRW);
    desk.key(Key::F2);
    desk.answer("Brak uprawnień na edycję typów zamówień!");
    EXPECT_EQ(desk.title(), "Typy zamówień");
}

TEST_F(OrderForm, WhatTheCollectorBroughtIsNotDroppedWithoutAQuestion)
{
    open(changeRecord, desk.company.order({{sample::paint, 1}}));
    desk.key(Key::F10);
    open(changeRecord, order);
    const std::string path = CLIP(GLO::CUDOCUMENTS) + "/kolektor.txt";
    std::ofstream(path) << sample::cementBarcode << ";4\n";
    desk.key(Key::Ctrl + Key::F11);
    desk.press("Nowa transm.");
    desk.answerWith(path);
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    desk.answer(unsavedQuestion, "Tak");
    EXPECT_EQ(shown(db.query("select WARTOSC_NETTO from ZAMOWIENIE where ID_ZAMOWIENIA={}", order)), "180");
}

TEST_F(OrderForm, CartonsFromTheArticleListAreShownAndCanBeSaved)
{
    const std::string file = desk.company.file() + ".xml";
    std::ofstream(file) << "<BOX><PRODUCT><BOXEAN>K1</BOXEAN><INDEX>MB-0001</INDEX><COUNT>5</COUNT></PRODUCT></BOX>";
    set("s", "DomTrybRez", "automatyczny");
    openNew();
    desk.key(Key::Insert);
    desk.key(Key::Alt + Key::Insert);
    desk.press("Import kartonu");
    desk.answerWith(file);
    desk.answer("Import wykonany poprawnie!");
    std::remove(file.c_str());
    desk.key(Key::F10);
    desk.answer("Czy przenieść na dokument zaznaczone kartony?", "Tak");
    EXPECT_EQ(listed({"Zamówiono"}) + totals(), "5,0000\n100,00 + 23,00 = 123,00");
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_BRUTTO") + " " + positions("ZAREZERWOWANO"), "0|123 5");
}

TEST_F(OrderForm, ADiscountTypedAsAnAmountIsInTheOrdersMoneyAndLeavesDepositsAlone)
{
    db.execute("update KURS_WALUTY set KURS=4 where SYM_WALUTY='EUR'");
    openNew();
    add("Cement", "10");
    add("Paleta EUR", "2");
    const auto give = [&](text amount) {
        desk.press("Rabat");
        const std::string before = desk.field("Przed rabatem");
        desk.type("Kwota rabatu", amount);
        desk.key(Key::F10);
        desk.key(Key::F10);  // for all positions
        return before + ": " + positions("NARZUT");
    };
    EXPECT_EQ(give("40"), "200,00: -20; 0");
    desk.press("zamówienie walutowe");
    EXPECT_EQ(give("5"), "50,00: -10; 0");
    abandon();
}

TEST_F(OrderForm, PasswordLiftsTheLimitOfOneCustomerOnly)
{
    set("s", "LimitDokZam", "Tak");
    set("s", "BlokFuncHaslo", "Tak");
    set("s", "PrzelDokPoZmKontr", "Nie");
    db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('LIMIT_KUPIECKI', {})", hashOfPassword("szef"));
    db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=1, DOMYSLNY_RABAT=0 where ID_KONTRAHENTA in ({}, {})", sample::customer,
               sample::regularCustomer);
    const auto unlock = [&] {
        desk.fill("Hasło", "szef");
        desk.press("OK");
    };
    openNew();
    unlock();
    findOrder();
    add("Cement", "10");
    for (text customer : {"Dom i Ogród", "Budomex"}) {
        desk.press("Wybierz: Kontrahent");
        desk.choose(customer);
        desk.key(Key::Enter);
        unlock();
    }
    add("Farba", "10");
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_KONTRAHENTA, FLAGA_STANU"), "2|0");
}

TEST_F(OrderForm, WhoIsOverHisLimitStillGetsARemarkOrLess)
{
    set("s", "LimitDokZam", "Tak");
    set("s", "BlokFuncHaslo", "Nie");
    const ref modest = clerk.contractor("Skromny"), id = clerk.order({{cement, 10}}, modest);
    db.execute("update KONTRAHENT set LIMIT_KUPIECKI=10, BLOKOWANIE=4 where ID_KONTRAHENTA={}", modest);
    const auto order = [&](text quantity) {
        open(changeRecord, id);
        desk.key(Key::F2);
        desk.type("Ilość zamówiono", quantity);
        desk.key(Key::F10);
    };
    open(changeRecord, id);
    desk.type("Uwagi", "pilne");
    desk.key(Key::F10);
    order("8");
    desk.key(Key::F10);
    EXPECT_EQ(header("UWAGI, WARTOSC_BRUTTO"), "pilne|196.8");
    order("9");
    desk.answer("Kwota limitu kupieckiego wynosi");
    desk.key(Key::Esc);
    desk.answer(unsavedQuestion, "Nie");
    desk.key(Key::Esc);
}

TEST_F(OrderForm, AViewThatOneComesBackToHasTheSumsOfItsRows)
{
    order = clerk.order({{bricks, 10}});
    open(viewRecord, order);
    EXPECT_EQ(desk.field("Netto"), "16,00");
    desk.open([] { KRAJ_BRW(); });
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO=2 where ID_ZAMOWIENIA={}", order);
    db.call("WU_SumujZamowienie", order);
    desk.activate("Podgląd");
    EXPECT_EQ(listed({"Wartość netto"}) + desk.field("Netto"), "20,00\n20,00");
    desk.key(Key::Esc);
}
