#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include "platform/services/passwords.hpp"

using namespace sample;
using testing::HasSubstr;

namespace {

class WarehouseFormCounterpart : public WarehouseForm {
protected:
    void pickByButton(text field, text row)
    {
        desk.fill(field, "");
        desk.key(Key::Ctrl + Key::Down);
        desk.choose(row);
        desk.key(Key::Enter);
    }
    std::string nameOf(ref warehouse) { return db.value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse); }
    void pickTarget(ref warehouse)
    {
        pickByButton("Magazyn docelowy", nameOf(warehouse));
        findDocument();
    }
};

}

TEST_F(WarehouseFormCounterpart, IssueIsEnteredFromTheKeyboard)
{
    desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(mainWarehouse)); });
    desk.key(Key::Insert);
    desk.pick("Typ dokumentu", "WZ - ");
    for (int fields = 0; fields < 5 && desk.focus() != "Kontrahent"; ++fields) desk.key(Key::Enter);
    desk.fill("Kontrahent", "budomex");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.focus(), "lista");
    findDocument();
    desk.key(Key::Insert);
    desk.keys("Cement portlandzki 25");
    desk.key(Key::Enter);
    desk.fill("Ilość", "4");
    desk.key(Key::F10);
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 4,0000\n");
    desk.key(Key::F2);
    desk.fill("Ilość", "6");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_KONTRAHENTA, WARTOSC_NETTO, FLAGA_STANU"), "2|120|0");
    EXPECT_EQ(desk.selected("Numer"), clerk.number(document));
}

TEST_F(WarehouseFormCounterpart, NextContractorReplacesRemarksAndPricesOfTheSameDocument)
{
    set("s", "PrzenosUwagiKonNaMag", "Tak");
    db.execute("update KONTRAHENT set UWAGI='uwaga ' || ID_KONTRAHENTA");
    openNew("WZ", customer);
    const ref first = document;
    put({{cement, 1}});
    desk.type("Odebrał", "Nowak");
    desk.type("Kontrahent", "nikt taki");
    desk.key(Key::Esc);
    EXPECT_THAT(desk.field("Kontrahent"), HasSubstr("Budomex"));
    pickByButton("Kontrahent", "Dom i Ogród");
    desk.answer("zaproponować ceny zgodnie z jego cennikiem?", "Tak");
    findDocument();
    EXPECT_EQ(document, first);
    EXPECT_NE(desk.field("Netto"), "20,00");
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_KONTRAHENTA, UWAGI, ODEBRAL = 'Nowak'"), "4|uwaga 4|0");
}

TEST_F(WarehouseFormCounterpart, AnApprovedIssueGoesToAnotherWithHisRemarksAddressAndLimit)
{
    set("s", "PrzenosUwagiKonNaMag", "Tak");
    set("s", "PrzelDokPoZmKontr", "Nie");
    set("s", "WliczajWZDoLimitu", "Tak");
    set("s", "BlokFuncHaslo", "Tak");
    db.execute("insert or replace into HASLO_FUNKCJI (KOD, HASLO) values ('LIMIT_KUPIECKI', {})", hashOfPassword("szef"));
    db.execute("update KONTRAHENT set UWAGI='uwaga ' || ID_KONTRAHENTA, BLOKOWANIE=4, LIMIT_KUPIECKI=1 where ID_KONTRAHENTA in ({}, {})",
               customer, regularCustomer);
    const auto unlock = [&] {
        desk.fill("Hasło", "szef");
        desk.press("OK");
    };
    openNew("WZ", regularCustomer);
    unlock();
    findDocument();
    put({{paint, 5}});
    desk.type("Uwagi", desk.field("Uwagi") + " brama B");
    desk.key(Key::F10);
    const std::string place = "(select count(*) from DOSTAWA s where s.ID_DOK_MAGAZYNOWEGO=DOKUMENT_MAGAZYNOWY.ID_DOK_MAGAZYNOWEGO)";
    EXPECT_EQ(header("UWAGI, FLAGA_STANU, " + place), "uwaga 4 brama B|0|1");
    openChange(document);
    pickByButton("Kontrahent", "Budomex");
    unlock();  // he has not been lent that much
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_KONTRAHENTA, FLAGA_STANU, " + place), "2|0|0");
    EXPECT_THAT(header("UWAGI"), testing::AllOf(HasSubstr("uwaga 2"), HasSubstr("brama B"), testing::Not(HasSubstr("uwaga 4"))));
}

TEST_F(WarehouseFormCounterpart, RetailCustomerIsCountedGrossUnlessASlotRefusesHim)
{
    slot("XGMODWK2", "select $WyborIdKontrahenta <> 2");
    openNew("WZ");
    pickByButton("Kontrahent", "Budomex");
    EXPECT_EQ(desk.field("Kontrahent") + enabledOf({"Dodaj"}), "<nieokreślony>");
    pickByButton("Kontrahent", "Sprzedaż detaliczna");
    findDocument();
    EXPECT_EQ(header("BRUTTO_NETTO"), "Brutto");
    pickByButton("Kontrahent", "Dom i Ogród");
    EXPECT_EQ(header("ID_KONTRAHENTA, BRUTTO_NETTO"), "4|Netto") << "as if he had been chosen first";
    abandon();
}

TEST_F(WarehouseFormCounterpart, InternalIssueStartsWithTheConfiguredContractor)
{
    set("s", "PropKontrRW", "3");
    openNew("RW");
    EXPECT_EQ(header("ID_KONTRAHENTA, WYCENA"), "3|Z");
    desk.key(Key::Esc);
}

TEST_F(WarehouseFormCounterpart, TransferMakesItsReceiptInTheOtherWarehouse)
{
    openNew("MW");
    pickTarget(secondWarehouse);
    put({{cement, 10}});
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_KONTRAHENTA, ID_MAGAZYNU_DOCELOWEGO, FLAGA_STANU"), "null|2|0");
    document = ref(std::stoll(header("ID_MM")));
    EXPECT_EQ(header("RODZAJ_DOKUMENTU, ID_MAGAZYNU, TRYBREJESTRACJI, WARTOSC_NETTO"), "MP|2|0|120");
}

TEST_F(WarehouseFormCounterpart, GoodsLeftWaitingAreToldOfEachReceiptAndOnceOfTransfers)
{
    set("u", "OdlozonyMP", "1");
    int transfers = 0;
    for (text type : {"PZ", "MW", "PZ", "MW"}) {
        openNew(type, type == "PZ" ? supplier : ref());
        if (type == "MW") pickTarget(secondWarehouse);
        put({{cement, 1}});
        desk.key(Key::F10);
        if (type == "PZ" || ++transfers == 1) desk.answer("Tego towaru nie ma jeszcze na stanie");
        EXPECT_EQ(desk.question() + header("FLAGA_STANU"), "0") << type;
    }
}

TEST_F(WarehouseFormCounterpart, TargetFromASlotIsCheckedLikeAPickedOne)
{
    db.execute("update MAGAZYN set STAN_MAGAZYNU='Remanent' where ID_MAGAZYNU={}", thirdWarehouse);
    slot("XGMOAWM2", "select case $WyborIdMagazynu when 2 then 3 else 1 end as WyborIdMagazynu");
    openNew("MW");
    pickTarget(thirdWarehouse);
    desk.answer("Magazynem docelowym dokumentu MM nie może być aktualny magazyn!");
    pickTarget(secondWarehouse);
    desk.answer("Wybrany magazyn jest w stanie remanentu/bilansu.");
    findDocument();
    EXPECT_EQ(desk.field("Magazyn docelowy") + enabledOf({"Przychód odłożony w czasie"}), nameOf(thirdWarehouse));
    put({{cement, 1}});
    desk.key(Key::F10);
    desk.answer("Tego towaru nie ma jeszcze na stanie");
    document = ref(std::stoll(header("ID_MM")));
    EXPECT_EQ(header("ID_MAGAZYNU, TRYBREJESTRACJI"), "3|10");
}

TEST_F(WarehouseFormCounterpart, MissingRightsCannotBeTypedAround)
{
    const ref issue = clerk.issue({{cement, 1}});
    loginWith({"EDokMag"});
    openNew("WZ", customer);
    desk.answer("Brak uprawnień na dodawanie dokumentów wybranego typu!");
    findDocument();
    EXPECT_EQ(document, 0);
    EXPECT_EQ(enabledOf({"Kontrahent", "Dodaj"}), "");
    desk.key(Key::Esc);

    clerk.change(issue, guest);
    open(FormMode::change, issue);
    EXPECT_EQ(enabledOf({"Kontrahent", "Z dnia", "Dodaj"}), "Dodaj");
    desk.key(Key::Esc);
}

TEST_F(WarehouseFormCounterpart, EmployeeIsRemovedDemandedAndFixedBySettings)
{
    openNew("PZ", supplier);
    put({{cement, 1}});
    set("s", "BlokDokPrac", "Tak");
    desk.press("Pracownik");
    desk.answer("nie pozwala na zmianę pracownika");
    EXPECT_EQ(desk.field("Pracownik"), "1");
    set("s", "BlokDokPrac", "Nie");
    set("s", "WalPracPrzedZatwMag", "Tak");
    desk.press("Pracownik");
    desk.key(Key::F10);
    desk.answer("Proszę wybrać pracownika!");
    desk.choose(db.value<std::string>("select NAZWISKO from PRACOWNIK where ID_PRACOWNIKA={}", storemanEmployee));
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_PRACOWNIKA, FLAGA_STANU"), "2|0");
}

TEST_F(WarehouseFormCounterpart, ADocumentWithoutAnEmployeeGetsOneThoughEmployeesAreFixed)
{
    set("s", "BlokDokPrac");
    set("s", "WalPracPrzedZatwMag");
    GLO::ID_PRACOWNIKA = 0;
    openNew("PZ", supplier);
    put({{cement, 1}});
    const auto choose = [&](ref employee) {
        desk.choose(db.value<std::string>("select NAZWISKO from PRACOWNIK where ID_PRACOWNIKA={}", employee));
        desk.key(Key::Enter);
    };
    desk.key(Key::F10);
    desk.answer("Proszę wybrać pracownika!");
    choose(administratorEmployee);
    desk.press("Wybierz: Pracownik");
    choose(storemanEmployee);
    desk.key(Key::F10);
    EXPECT_EQ(header("ID_PRACOWNIKA, FLAGA_STANU"), "2|0");
    openChange(document);
    desk.press("Wybierz: Pracownik");
    desk.answer("nie pozwala na zmianę pracownika");
    desk.key(Key::Esc);
}

TEST_F(WarehouseFormCounterpart, ReceiverIsTheContractorsPersonOnAnIssueAndAnEmployeeOnAnInternalOne)
{
    db.execute("insert into OSOBA_POWIAZANA (ID_KONTRAHENTA, NAZWA, FUNKCJA, DOKUMENT, CZY_DOMYSLNY)"
               " values ({}, 'Ewa Lis', 'Odbiorca', 4, 1), ({}, 'Olaf Kruk', 'Odbiorca', 4, 0)",
               supplier, supplier);
    for (auto [signature, person] : {std::pair{"WZ", "Kruk"}, {"RW", "Kowalska"}}) {
        openNew(signature, supplier);
        EXPECT_EQ(desk.field("Odebrał"), "Ewa Lis");
        pickByButton("Odebrał", person);
        EXPECT_THAT(desk.field("Odebrał"), HasSubstr(person));
        abandon();
    }
}

TEST_F(WarehouseFormCounterpart, MarkedContractorIsTheChosenOneAndIsChecked)
{
    openNew("WZ");
    desk.fill("Kontrahent", "");
    desk.key(Key::Ctrl + Key::Down);
    auto mark = [&](text name) {
        desk.choose(name, "NIP");
        desk.key(Key::Space);
    };
    desk.choose("Zablokowani", "Rodzaje kontrahentów");
    mark("Rembud");
    desk.key(Key::Enter);
    desk.answer("Obrót magazynowy z kontrahentem został zablokowany!");
    desk.key(Key::Minus);
    desk.choose("Wszystko", "Rodzaje kontrahentów");
    mark("Budomex");
    mark("Dom i Ogród");
    desk.key(Key::Enter);
    desk.answer("Proszę wybrać jednego kontrahenta!");
    mark("Dom i Ogród");
    desk.key(Key::Enter);
    desk.answer("Zaznaczony: Budomex", "Zaznaczony");
    EXPECT_THAT(desk.field("Kontrahent"), HasSubstr("Budomex"));
    abandon();
}

TEST_F(WarehouseFormCounterpart, OnlyASavedDocumentsCounterpartNeedsTheRightToChangeIt)
{
    const ref saved = clerk.issue({{sample::cement, 1}});
    const ref transfer = clerk.open(type::MW, {.target = 0, .user = guest});
    loginWith({"DDokMag", "EDokMag", "SYS"});
    open(FormMode::resume, transfer);
    EXPECT_TRUE(desk.enabled("Magazyn docelowy"));
    pickTarget(secondWarehouse);
    EXPECT_EQ(desk.field("Magazyn docelowy"), nameOf(secondWarehouse));
    EXPECT_TRUE(desk.enabled("Magazyn docelowy")) << "a wrong one is picked anew";
    abandon();
    openChange(saved);
    EXPECT_FALSE(desk.enabled("Kontrahent"));
    EXPECT_EQ(desk.control("Kontrahent").tip, "Brak uprawnienia: Dokumenty magazynowe: Zmiana kontrahenta");
    desk.picture("missing_right");
    desk.key(Key::Esc);
}
