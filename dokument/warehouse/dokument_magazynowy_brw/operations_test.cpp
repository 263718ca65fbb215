#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"

namespace {

using testing::HasSubstr;

TEST_F(WarehouseList, OperationsSayWhatMustBeMarked)
{
    issue("A");
    open();
    const std::pair<text, text> cases[] = {
        {"Faktura do zaznaczonych dokumentów", "dla których zamierzasz wystawić dokument handlowy"},
        {"Przesunięcie zaznaczonych przychodów", "przynajmniej jeden dokument przychodowy"},
        {"Dokument RO do zaznaczonych rozchodów", "wystawić/poprawić dokument RO"},
        {"Przekazanie do księgowania", "Nie zaznaczono żadnych"},
        {"Drukowanie etykiet adresowych", "Nie zaznaczono żadnych"},
        {"Grupowa zmiana pól dodatkowych", "operację grupową"},
        {"Eksport dokumentów MW", "eksport należy zaznaczyć"},
        {"Przeliczenie rozchodów w cenach zakupu", "tylko dla dokumentu przychodu"},
    };
    for (auto [operation, warning] : cases) {
        menu(operation);
        desk.answer(warning);
    }
}

TEST_F(WarehouseList, CompanysOperationRunsByItsKeyBetweenItsSlotsAndNotWhileBrowsing)
{
    ref document = issue("A");
    db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC, KASUJ_ZAZNACZENIE) values ('DOKMAG_BRW', 'OWN',"
               " 'Własna', {}, 'update DOKUMENT_MAGAZYNOWY set UWAGI=UWAGI || ''x'' where ID_DOK_MAGAZYNOWEGO=$IdObiektu', 1)",
               Key::F12);
    slot("XGMLPrzedOWN", "select UWAGI='' from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=$IdObiektu");
    slot("XGMLPoOWN", "select 1, 'gotowe' as KOMUNIKAT");
    open("");
    desk.key(Key::F12);
    desk.key(Key::Esc);
    EXPECT_EQ(stored(document, "UWAGI"), "");

    open();
    mark({"A"});
    desk.key(Key::F12);
    desk.answer("gotowe");
    EXPECT_EQ(desk.selected("Uwagi") + desk.iconOf("A", ""), "xboxoff");
    desk.key(Key::F12);
    EXPECT_EQ(stored(document, "UWAGI") + desk.question(), "x");
}

TEST_F(WarehouseList, MarkedReceiptsAreIssuedInTheForm)
{
    receipt("A");
    open();
    mark({"A"});
    menu("Rozchód zaznaczonych przychodów");
    desk.choose("RW");
    desk.press("Wybierz");
    EXPECT_THAT(desk.title(), HasSubstr("Dodawanie"));
    EXPECT_EQ(clerk.available(sample::paint), 40);
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Nie");

    clerk.issue({{sample::paint, 43}});
    menu("Przesunięcie zaznaczonych przychodów");
    desk.answer("nie ma towaru do rozdysponowania");
}

TEST_F(WarehouseList, TransferOfMarkedReceiptsIsNotDeferredUnasked)
{
    receipt("A");
    open();
    mark({"A"});
    menu("Przesunięcie zaznaczonych przychodów");
    EXPECT_EQ(desk.field("Przychód odłożony w czasie"), "0");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Nie");
}

TEST_F(WarehouseList, CorrectionsAreListedMarkedWithTheirDocumentAndInvoicedByTheLast)
{
    ref original = issue("A"), correction = issue("K");
    issue("B");
    for (ref document : {original, correction})
        update(document, sqlText("ID_DOK_ORYGINALNEGO={}, ID_OST_KOREKTY={}", original, correction));
    update(correction, "DOK_KOREKTY=1");
    open();
    standOn("A");
    EXPECT_EQ(desk.rowsOnTab("Uwagi/podstawa korekty", {"Numer"}), "K\n");
    menu("Faktura do zaznaczonych dokumentów");
    desk.answer("tylko dla ostatniej korekty K do tego dokumentu!");
    EXPECT_EQ(desk.selected("Numer"), "K");
    desk.menu("Zaznacz dokument i jego korekty", "Uwagi/podstawa korekty");
    EXPECT_EQ(numbers(), "A K");

    menu("Odznacz wszystko");
    EXPECT_EQ(numbers(), "A K B");
    menu("Zaznaczenie dokumentu i jego korekt");
    EXPECT_EQ(numbers(), "A K");
}

TEST_F(WarehouseList, AnInvoiceTakesTheMarksOfItsIssues)
{
    const ref corrected = issue("D"),
              back = std::stoll(shown(db.call("HX_DodajKorekteDokMag", corrected, TODAY(), sample::administrator, 0)));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=1 where ID_DOK_MAGAZYNOWEGO={}", back);
    db.call("HX_ZatwierdzKorekteDokMag", back, TODAY(), "", "", 0);
    const ref issues[] = {issue("A"), issue("B"), issue("C", "", {.contractor = sample::regularCustomer}), corrected,
                          named("its return", back)};
    open();
    for (const auto& marked : {std::initializer_list<text>{"A", "B"}, {"C"}, {"D", "its return"}}) {
        mark(marked);
        menu("Faktura do zaznaczonych dokumentów");
        save();
    }
    for (ref one : issues) EXPECT_EQ(stored(one, "ID_DOKUMENTU_HANDLOWEGO is not null"), "1");
}

TEST_F(WarehouseList, AnInvoiceWaitsWithItsReceiptsAndOnlyWithThem)
{
    set("u", "OdlozonyMP", "1");  // what the user has chosen for his last receipt
    named("A", clerk.receipt({{sample::cement, 5}}, {.deferred = true}));
    for (text arrived : {"B", "C"}) receipt(arrived);
    open();
    for (const auto& marked : {std::initializer_list<text>{"A", "B"}, {"C"}}) {
        mark(marked);
        menu("Faktura do zaznaczonych dokumentów");
        desk.key(Key::F10);
        desk.key(Key::F10);
        if (marked.size() > 1) desk.answer("Tego towaru nie ma jeszcze na stanie:|A, Magazyn główny");
    }
    const auto invoices = [this] {
        return shown(
            db.query("select h.TRYBREJESTRACJI, count(*) from DOKUMENT_HANDLOWY h join DOKUMENT_MAGAZYNOWY A on A.ID_DOKUMENTU_HANDLOWEGO"
                     "=h.ID_DOKUMENTU_HANDLOWEGO where "
                     + ownDocuments + " group by h.ID_DOKUMENTU_HANDLOWEGO order by 2 desc"));
    };
    EXPECT_EQ(invoices(), "10|2; 0|1");
    const auto waiting = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where TRYBREJESTRACJI=10");
    db.call("HX_ZatwierdzOdlozonyMP", sample::company, waiting, sample::administrator, 0, 0, int32(DocumentFamily::commercial));
    EXPECT_EQ(invoices() + " " + textOf(toValue(clerk.stock(sample::cement))), "0|2; 0|1 155");
}

TEST_F(WarehouseList, ARefusedCorrectionShowsNoMarksThatAnEarlierOneMade)
{
    const ref original = issue("A"), correction = issue("K");
    for (ref document : {original, correction})
        update(document, sqlText("ID_DOK_ORYGINALNEGO={}, ID_OST_KOREKTY={}", original, correction));
    update(correction, "DOK_KOREKTY=1");
    named("MW", clerk.transfer({{sample::cement}}));
    open();
    standOn("A");
    desk.key(Key::Delete);
    desk.answer("Czy chcesz wejść w edycję korekt?", "Tak");
    desk.press("Zaznacz dokument i jego korekty");
    standOn("MW");
    desk.key(Key::Ctrl + 'K');
    desk.answer("Korekty dotyczą tylko dokumentów WZ,PZ !");
    EXPECT_EQ(numbers(), "A K MW");
}

TEST_F(WarehouseList, ExciseDeliveriesSkipOtherKinds)
{
    ref sold = issue("A"), moved = named("B", clerk.transfer({{sample::cement}}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set AKCYZA=1 where ID_DOK_MAGAZYNOWEGO in ({}, {})", sold, moved);
    open();
    desk.key(Key::Plus);
    menu("Dokumenty dostawy akcyzowej");
    desk.answer("Czy wystawić dokumenty dostawy akcyzowej", "Tak");
    desk.answer("Czy wydrukować dokumenty dostaw", "Tak");
    EXPECT_EQ(shown(db.query("select ID_DOK_MAGAZYNOWEGO from AKCYZA_DOSTAWA")), std::to_string(sold));
    EXPECT_EQ(desk.opened.size(), 1u);
}

TEST_F(WarehouseList, CompanysKeysGetWhatTheListLeavesAndAlwaysShiftInsert)
{
    ref document = issue("A");
    for (auto [code, key] : {std::pair{"S", +Key::Space}, {"I", Key::Shift + Key::Insert}, {"F", +Key::F3}})
        db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC) values ('DOKMAG_BRW', {}, {}, {}, {})", code,
                   code, key, sqlText("update DOKUMENT_MAGAZYNOWY set UWAGI=UWAGI || {} where ID_DOK_MAGAZYNOWEGO=$IdObiektu", code));
    for (int key : {Key::F2, Key::F12})
        db.execute("insert into TABELA_DODATKOWA (TABELA, NAZWA, KLAWISZ) values ('Dokument_magazynowy', {}, {})", keyName(key), key);
    open();
    desk.pick("Sortuj wg", "kontrahent");
    desk.key(Key::F3);
    desk.key(Key::Space);
    EXPECT_EQ(stored(document, "UWAGI") + desk.iconOf("A", ""), "boxon");
    desk.keys("Bud ");
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić", "Nie");
    EXPECT_EQ(stored(document, "UWAGI") + desk.iconOf("A", ""), "SIboxon");

    desk.key(Key::F12);
    EXPECT_EQ(desk.field("Tabela"), "F12");
    desk.key(Key::Esc);
    desk.key(Key::F2);
    EXPECT_THAT(desk.title(), HasSubstr("Edycja"));
    save();
}

TEST_F(WarehouseList, BlockingAndPassingToTheAccountsShowInTheRowsAndTheLog)
{
    issue("A");
    issue("B");
    open();
    menu("Zablokowanie dokumentu");
    EXPECT_THAT(desk.status(1), HasSubstr("zablokowany"));
    mark({"A"});
    menu("Przekazanie do księgowania");
    EXPECT_EQ(desk.cell("A", documents).colour, rgb(128, 128, 255));
    EXPECT_EQ(desk.cell("B", documents).colour, rgb(128, 64, 0));
    standOn("B");
    menu("Wykonane zmiany");
    desk.picture("documents-log");
    EXPECT_EQ(desk.rows("", {"Operacja", "Opis"}), "zmiana | Zablokowanie\ndodanie | Zatwierdzenie\n");
}

TEST_F(WarehouseList, AdditionalFieldsAreChangedForOneDocumentOrTheMarked)
{
    issue("A");
    issue("B");
    issue("C");
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE)"
               " values ('Dokument_magazynowy', 1, 'Kierowca', 1)");
    open();
    menu("Pola dodatkowe");
    desk.type("Kierowca", "Nowak");
    desk.key(Key::F10);
    mark({"A", "B"});
    menu("Grupowa zmiana pól dodatkowych");
    desk.type("Kierowca", "Lis");
    desk.picture("documents-fields");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows(documents, {"POLE 1"}), "Lis\nLis\nNowak\n");
}

TEST_F(WarehouseList, MarkedDocumentsGoToLabelsAndTheCollector)
{
    issue("A");
    open();
    mark({"A"});
    for (text labels : {"Drukowanie etykiet", "Drukowanie etykiet adresowych"}) menu(labels);
    EXPECT_THAT(desk.opened, testing::ElementsAre(HasSubstr("artykulow"), HasSubstr("adresowe")));
    menu("Wysłanie do kolektora danych");
    EXPECT_EQ(lastOpened(), "5901234000017;2;20.00;Cement portlandzki 25 kg;A\r\n");
}

TEST_F(WarehouseList, ExportedDocumentComesBackOpenAndIsApprovedInTheForm)
{
    named("MW", clerk.transfer({{sample::cement, 4}}));
    const std::string file = desk.company.file() + ".xml";
    open();
    mark({"MW"});
    for (text operation : {"Eksport pozycji dokumentu", "Eksport dokumentów MW"}) {
        menu(operation);
        desk.answerWith(file);
        desk.answer("Zapisano plik");
    }
    menu("Import dokumentów MW");
    desk.answerWith(file);
    desk.answer("Zaimportowano dokumentów: 1.");
    std::remove(file.c_str());
    standOn("<auto>");
    desk.key(Key::F2);
    save();
    EXPECT_EQ(clerk.stock(sample::cement), 142);
}

TEST_F(WarehouseList, IssuesAtPurchasePricesFollowTheirChangedReceipt)
{
    ref delivery = named("PZ", clerk.receipt({{sample::soldOut, 5, 80}}));
    named("RW", clerk.document(sample::type::RW, {{sample::soldOut, 2}}));
    clerk.change(delivery);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO=90, CENA_BRUTTO=110.7 where ID_DOK_MAGAZYNOWEGO={}", delivery);
    clerk.approve(delivery);
    open();
    standOn("PZ");
    menu("Przeliczenie rozchodów w cenach zakupu");
    desk.answer("Przeliczono rozchody: 1.");
    EXPECT_EQ(desk.rows(documents, {"Wartość netto"}), "450,00\n180,00\n");
}

TEST_F(WarehouseList, TaskIsAboutTheDocumentAndItsContractor)
{
    issue("A");
    open();
    menu("Dodaj zadanie NOSTREL");
    desk.picture("documents-task");
    desk.key(Key::F10);
    EXPECT_EQ(shown(db.query("select top 1 TEMAT, ID_KONTRAHENTA from NOSTREL_ZADANIE order by ID_ZADANIA desc")),
              "Dokument magazynowy nr A|2");
}

}
