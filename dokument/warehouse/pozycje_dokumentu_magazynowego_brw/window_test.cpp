#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include <fstream>

using namespace sample;
using testing::HasSubstr;

TEST_F(WarehouseForm, NothingReachesTheServerBeforeTypeAndCounterpartAreKnown)
{
    open(FormMode::create);
    EXPECT_EQ(desk.title(), "Dodawanie dokumentu magazynowego");
    EXPECT_EQ(desk.focus(), "Typ dokumentu");
    EXPECT_EQ(enabledOf({"Kontrahent", "Dodaj", "Kolektor", "Realizacja zamówień", "Zapisz", "Anuluj"}), "Anuluj");
    EXPECT_THAT(desk.control("Typ dokumentu").choices, testing::Not(testing::Contains(testing::StartsWith("MP"))));
    desk.picture("whform-empty");
    desk.scan(cementBarcode);
    desk.answer("Proszę utworzyć nagłówek dokumentu!");

    desk.pick("Typ dokumentu", "PZ - ");
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.field("Numer"), "<auto>");
    EXPECT_EQ(enabledOf({"Numer", "Marżowy", "Przychód odłożony w czasie", "Kontrahent", "Dodaj", "Wyróżnik"}),
              "Marżowy, Przychód odłożony w czasie, Kontrahent, Wyróżnik");
    desk.picture("whform-receipt");
    desk.pick("Typ dokumentu", "MM - ");
    EXPECT_EQ(desk.field("Magazyn docelowy"), "<nieokreślony>");
    EXPECT_EQ(desk.flaws(), "");
    findDocument();
    EXPECT_EQ(document, 0);
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Tak");
    desk.answer("Nie można jeszcze zapisać");
    abandon();
    EXPECT_EQ(response, 2);
}

TEST_F(WarehouseForm, WhatTheListKnowsCountsOnlyWithATypeThatMayBeAdded)
{
    openNew("WZ", customer);
    EXPECT_EQ(header("RODZAJ_DOKUMENTU, ID_KONTRAHENTA, WYCENA, ROZCHOD"), "WZ|2|S|1");
    EXPECT_THAT(desk.field("Kontrahent"), HasSubstr("Budomex"));
    EXPECT_EQ(desk.focus(), "lista");
    EXPECT_EQ(enabledOf({"Typ dokumentu", "Dodaj", "Popraw", "Realizacja zamówień", "Zapisz"}), "Dodaj, Realizacja zamówień");
    desk.key(Key::Esc);  // what the form proposed is no change
    EXPECT_EQ(desk.windows(), 0);
    findDocument();
    EXPECT_EQ(document, 0);

    openNew("WZ");
    EXPECT_EQ(desk.focus(), "Z dnia");
    desk.fill("Kontrahent", "bud");  // nor is half a search
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);

    for (text signature : {"", "XX", "MP", "ZO"}) {
        openNew(signature, customer);
        EXPECT_EQ(desk.field("Typ dokumentu") + desk.field("Kontrahent"), "<nieokreślony>") << signature;
        desk.key(Key::Esc);
    }
}

TEST_F(WarehouseForm, WhoMayNotTypeTheDayComesFromTheTypeOfAnIssueToItsContractor)
{
    desk.loginAs(storeman);
    openNew("WZ");
    EXPECT_EQ(desk.focus(), "Kontrahent");
    for (auto [type, next] : {std::pair("PZ - ", "Tryb sumowania"), {"WZ - ", "Kontrahent"}, {"MM - ", "Tryb sumowania"}}) {
        desk.pick("Typ dokumentu", type);
        EXPECT_EQ(desk.focus(), next) << type;
    }
    abandon();
}

TEST_F(WarehouseForm, ViewChangesNothingAndClosesWithoutAQuestion)
{
    slot("XGMOAO1", "select 0");
    open(FormMode::view, clerk.issue({{cement, 3}, {cable, 2.5}}));
    EXPECT_EQ(desk.title(), "Podgląd dokumentu magazynowego");
    EXPECT_EQ(enabledOf({"Z dnia", "Kontrahent", "Dodaj", "Popraw", "Usuń", "Pracownik", "Drukuj", "Pola dodatkowe", "Zapisz", "Zamknij",
                         "Operacje", "F8 Filtr pozycji."}),
              "Drukuj, Pola dodatkowe, Zamknij");
    desk.picture("whform-view");
    const auto before = quantities();
    for (int key : {Key::Shift + Key::Plus, Key::Delete, Key::Insert, Key::Enter, Key::Ctrl + 'Z', Key::Ctrl + Key::F5, Key::F10})
        desk.key(key);
    EXPECT_EQ(quantities(), before);
    desk.menu("Planowane dostawy artykułu");
    EXPECT_THAT(desk.title(), testing::StartsWith("Planowan"));
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + 'D');
    EXPECT_THAT(desk.opened, testing::ElementsAre(testing::EndsWith(".pdf")));
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(WarehouseForm, ViewHidesWhatTheUserMayNotSee)
{
    const ref receipt = clerk.receipt({{cement, 3, 11}});
    loginWith({"ODokMag", "OKontr", "OKontrO"});
    open(FormMode::view, receipt);
    EXPECT_EQ(desk.rows("Lp", {"Cena netto", "Wartość brutto"}), " | \n");
    EXPECT_FALSE(desk.has("Brutto"));
    EXPECT_TRUE(desk.control("Kontrahent").password);
}

TEST_F(WarehouseForm, AViewThatOneComesBackToHasTheSumsOfItsRows)
{
    const ref issue = clerk.issue({{bricks, 10}});
    open(FormMode::view, issue);
    EXPECT_EQ(totals(), "16,00 + 3,68 = 19,68");
    desk.open([] { KRAJ_BRW(); });
    clerk.change(issue);
    clerk.add(issue, {cement});
    clerk.approve(issue);
    desk.activate("Podgląd");
    EXPECT_EQ(desk.rows("Lp", {"Wartość netto"}) + totals(), "16,00\n20,00\n36,00 + 8,28 = 44,28");
    desk.key(Key::Esc);
}

TEST_F(WarehouseForm, DescriptiveChangeSavesRemarksAndKeepsPositions)
{
    openChange(clerk.receipt({{cement, 3}}), 1);
    EXPECT_EQ(enabledOf({"Z dnia", "Kontrahent", "Dodaj", "Popraw", "Operacje", "Opis/Nr serii", "Zapisz"}),
              "Operacje, Opis/Nr serii, Zapisz");
    desk.scan(cementBarcode);
    desk.answer("nie można zmieniać pozycji");
    desk.fill("Uwagi", "po odprawie");
    desk.key(Key::F10);
    EXPECT_EQ(header("UWAGI, FLAGA_STANU"), "po odprawie|0");
    EXPECT_EQ(clerk.stock(cement), 153);
}

TEST_F(WarehouseForm, ResumedNewDocumentLosesItsSecondDiscountAndIsApproved)
{
    const ref left = clerk.open(type::WZ);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT2=-10 where ID_POZ_DOK_MAG={}", clerk.add(left, {cement, 5}));
    open(FormMode::resume, left);
    EXPECT_EQ(desk.title(), "Dodawanie dokumentu magazynowego");
    EXPECT_EQ(totals(), "100,00 + 23,00 = 123,00");
    desk.key(Key::F10);
    desk.press("Anuluj");  // the printout
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_NETTO"), "0|100");
    EXPECT_EQ(clerk.stock(cement), 145);
}

TEST_F(WarehouseForm, GoodsThatHaveNoPriceLeaveOnlyWhenThatIsMeant)
{
    db.execute("update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU={}", paint);
    const ref issue = clerk.open(type::WZ);
    clerk.add(issue, {cement, 5});
    clerk.add(issue, {paint});
    open(FormMode::resume, issue);
    desk.key(Key::F10);
    desk.answer("nie mają ceny. Czy wydać je z ceną 0?|Farba akrylowa biała 10 l", "Nie");
    EXPECT_EQ(header("FLAGA_STANU"), "1");
    desk.key(Key::F10);
    desk.answer("nie mają ceny", "Tak");
    desk.press("Anuluj");  // the printout
    EXPECT_EQ(header("FLAGA_STANU, WARTOSC_NETTO"), "0|100");
    clerk.change(issue);
    clerk.approve(issue);  // nobody asks again
}

TEST_F(WarehouseForm, ResumedChangeOfADeferredReceiptStaysDeferred)
{
    const ref issue = clerk.transfer({{cement, 5}}, {.deferred = true});
    const ref receipt = db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue);
    clerk.change(receipt);
    open(FormMode::resume, receipt);
    desk.answer("Edytujesz dokument niezatwierdzony pochodzący z magazynu");
    EXPECT_THAT(desk.title(), testing::StartsWith("Edycja dokumentu magazynowego ("));
    EXPECT_EQ(enabledOf({"Dodaj", "Popraw", "Kolektor", "Przychód odłożony w czasie", "Magazyn docelowy"}), "Popraw");
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, TRYBREJESTRACJI"), "0|10");
}

TEST_F(WarehouseForm, WhatTheCollectorDidNotFindOfADeferredTransferStaysWithItsSender)
{
    const ref issue = clerk.transfer({{cement, 5}, {paint, 2}}, {.deferred = true});
    const ref receipt = db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", issue);
    const std::string path = CLIP(GLO::CUDOCUMENTS) + "/kolektor.txt";
    std::ofstream(path) << "MB-0001;3\n";
    GLO::ID_MAGAZYNU = secondWarehouse;
    openChange(receipt);
    desk.key(Key::Ctrl + Key::F11);
    desk.press("Nowa transm.");
    desk.answerWith(path);
    desk.key(Key::F10);
    desk.answer("Weryfikacja spowoduje", "Tak");
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 3,0000\n");
    desk.key(Key::F10);
    EXPECT_EQ(clerk.stock(cement), 147);
    EXPECT_EQ(clerk.stock(paint), 40);
}

TEST_F(WarehouseForm, InstanceCodesAreNotDroppedWithoutAQuestion)
{
    openChange(clerk.issue({{paint, 1}}));
    desk.key(Key::Ctrl + 'E');
    desk.scan("SN-1");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Tak");
    EXPECT_EQ(shown(db.query("select KOD_EGZEMPLARZA, FLAGA_STANU from KOD_EGZEMPLARZA")), "SN-1|0");
}

TEST_F(WarehouseForm, TwoFormsKeepTheirOwnHeadersMarksAndScans)
{
    openChange(clerk.issue({{cement, 3}, {cable, 2}}));
    desk.key(Key::Space);
    openNew("PZ", supplier);
    put({{cement, 10}, {paint, 1}});
    desk.choose("Farba");
    desk.key(Key::Space);
    desk.scan(cementBarcode);
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 11,0000\nFarba akrylowa biała 10 l | 1,0000\n");

    desk.activate("Edycja dokumentu magazynowego");
    EXPECT_EQ(desk.iconOf("Cement portlandzki 25 kg", "") + desk.iconOf("Przewód YDY 3x1,5", ""), "boxonboxoff");
    desk.scan(cementBarcode);
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 4,0000\nPrzewód YDY 3x1,5 | 2,0000\n");
    abandon();
    desk.key(Key::F10);
    EXPECT_EQ(clerk.stock(cement), 150 - 3 + 11);
}

TEST_F(WarehouseForm, DocumentOfAFiscalInvoiceIsOnlyShown)
{
    const ref invoiced = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO > 0");
    clerk.change(invoiced);
    db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK=1");
    open(FormMode::change, invoiced);
    EXPECT_EQ(enabledOf({"Tryb sumowania", "Dodaj", "Popraw", "Realizacja zamówień", "Zapisz", "Zamknij"}), "Zamknij");
    desk.key(Key::Esc);
    EXPECT_EQ(header("FLAGA_STANU"), "0");
}

TEST_F(WarehouseForm, TheUsualRemarkOfATypeGoesWithIt)
{
    for (ref each : {type::WZ, type::PZ})
        db.execute("insert into OPIS_DOK_POZ_FIN (RODZAJ, ID_TYPU, OPIS, DOMYSLNY) values (4, {}, 'Uwaga ' || {}, 1)", each, each);
    open(FormMode::create);
    for (text each : {"PZ - ", "WZ - "}) desk.pick("Typ dokumentu", each);
    EXPECT_EQ(desk.field("Uwagi"), "Uwaga 2");
    abandon();
}

TEST_F(WarehouseForm, ColumnsFollowTheTypeChosen)
{
    db.execute("insert into KOLUMNA_OKNA (ID_UZYTKOWNIKA, OKNO, KOLUMNA, FORMAT, ROZMIAR)"
               " values ({}, 'Pozycje_Dokumentu_Magazynowego_Opak_Brw', 1, '3', 0)",
               administrator);
    auto headers = [&] {
        std::string all;
        const auto list = std::ranges::find_if(desk.window().controls, [](const auto& control) { return bool(control->list); });
        for (const auto& column : (*list)->list->columns) all += column.width > 0 ? column.header + ";" : "";
        return all;
    };
    open(FormMode::create);
    desk.pick("Typ dokumentu", "RO - ");
    EXPECT_THAT(headers(), testing::StartsWith("Lp;Nazwa artykułu;Indeks katalog.;Ilość;Wydano;Przyjęto;Jedn.;"));
    desk.pick("Typ dokumentu", "WZ - ");
    EXPECT_THAT(headers(), testing::StartsWith("Lp;Nazwa artykułu;R;Indeks katalog.;Ilość;Jedn.;"));
    abandon();
}

TEST_F(WarehouseForm, HeaderThatTheServerRefusesLeavesOnlyTheWayOut)
{
    db.execute("create trigger NO_DOCUMENTS before insert on DOKUMENT_MAGAZYNOWY begin select raise(abort, 'Dysk jest pełny'); end");
    openNew("WZ", customer);
    desk.answer("Dysk jest pełny");
    EXPECT_EQ(enabledOf({"Typ dokumentu", "Dodaj", "Kolektor", "Realizacja zamówień", "Zapisz", "Anuluj"}), "Anuluj");
    desk.scan(cementBarcode);
    desk.answer("Proszę utworzyć nagłówek dokumentu!");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}
