// Two people at one record, and what is done to the company's file while they work.
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "host/core/fixture.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/dialogs/editors.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/common/dictionaries/firm.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/testing/fixture.hpp"
#include "zelkorin/contractors.hpp"
#include <filesystem>
#include <fmt/format.h>

using namespace sample;
using testing::HasSubstr;
namespace fs = std::filesystem;

namespace {

struct Together : testing::Test {
    ~Together() noexcept override {}
    void TearDown() override { EXPECT_SOUND(); }
    Clerk other() { return Clerk(*elsewhere); }
    void edit(text list, text row)
    {
        desk.hostMenu(list);
        desk.choose(row);
        desk.key(Key::F2);
    }
    template <class... V> std::string show(text sql, const V&... values) { return shown(elsewhere->query(sql, values...)); }

    Program desk;
    Server& db = desk.company.db;
    std::unique_ptr<Server> elsewhere = std::make_unique<Server>(desk.company.file());
};

}

TEST_F(Together, AreToldAtOnceThatTheFileWasMovedAndGoOnWhenItIsBack)
{
    const fs::path file = desk.company.file(), away = file.string() + ".gdzie-indziej";
    fs::rename(file, away);
    desk.wait(200);
    const std::string told = desk.question();
    desk.answer("przeniesiony albo podmieniony");
    desk.wait(500);
    EXPECT_EQ(desk.question(), "") << "told once";
    EXPECT_THROW(other().receipt({{cement, 1}}), DatabaseError);

    const auto begin = told.find(file.string() + ".ocalona");
    ASSERT_NE(begin, told.npos) << told;
    const std::string copy = told.substr(begin, told.find(". Aby") - begin);
    EXPECT_EQ(Clerk(*std::make_unique<Server>(copy)).stock(cement), 150);
    fs::remove(copy);
    fs::rename(away, file);
    desk.wait(200);
    other().receipt({{cement, 1}});
    EXPECT_EQ(desk.company.stock(cement), 151);
}

TEST_F(Together, AnArticleIsSoldAtItsSavedPriceWhileItsFormIsOpen)
{
    edit("Artykuły", "Cement portlandzki");
    desk.choose(db.value<std::string>("select NAZWA from CENA where ID_CENY={}", retailPrice), "Nazwa ceny");
    desk.key(Key::F2);
    desk.fill("Cena netto", "2");
    desk.key(Key::F10);
    const auto soldAt = [&] {
        const auto d = warehouse::readDocument(*elsewhere, other().issue({{cement}}));
        return prices::atListPrice(*elsewhere, d, cement, Quantity::inUsualUnits(1))->price.net;
    };
    const decimal saved = soldAt();
    EXPECT_GT(saved, 2);
    const std::string prices = "select CENA_NETTO from CENA_ARTYKULU where ID_ARTYKULU={} and ID_CENY={}";
    const text raise = "call HX_GrupowaZmianaCenyArtykulow('procent', 10, {}, {}, {}, 'Netto')";
    EXPECT_THAT(show(raise, administrator, retailPrice, cement),
                testing::StartsWith("0|Pominięto artykuły, które są właśnie poprawiane:|Cement portlandzki 25 kg ("));
    desk.key(Key::F10);
    EXPECT_EQ(show(prices, cement, retailPrice), "2");
    EXPECT_EQ(soldAt(), 2);
    EXPECT_EQ(show(raise, administrator, retailPrice, cement), "1|");
    desk.key(Key::Esc);
}

// Its positions were added before the price was typed.
TEST_F(Together, ADeliveryMovesThePriceThatWasSavedAndNotTheOneThatAFormHasTyped)
{
    const std::string price = sqlText("select CENA_NETTO from CENA_ARTYKULU where ID_ARTYKULU={} and ID_CENY={}", cement, retailPrice);
    for (const auto& [saves, left] : {std::pair{false, "40"}, {true, "2"}}) {
        db.execute("update CENA_ARTYKULU set CENA_NETTO=20, CENA_BRUTTO=24.6, KROTNOSC_ZAKUPU=0 where ID_ARTYKULU={}", cement);
        const auto purchase = db.value<decimal>("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU={}", cement);
        const ref receipt = other().open(type::PZ);
        other().add(receipt, {cement, 5, 2 * purchase});
        edit("Artykuły", "Cement portlandzki");
        desk.choose(db.value<std::string>("select NAZWA from CENA where ID_CENY={}", retailPrice), "Nazwa ceny");
        desk.key(Key::F2);
        desk.fill("Cena netto", "2");
        desk.key(Key::F10);
        const auto d = warehouse::readDocument(*elsewhere, receipt);
        const auto format = numbering::formatOf(*elsewhere, d.subject());
        elsewhere->query(call(QZ_ZatwierdzDokumentMagazynowy{.document = receipt,
                                                             .day = d.DATA,
                                                             .contractor = d.ID_KONTRAHENTA,
                                                             .number = d.NUMER,
                                                             .format = format.pattern,
                                                             .perWarehouse = format.perWarehouse,
                                                             .numberingMode = format.mode,
                                                             .restart = format.restart,
                                                             .mode = d.BRUTTO_NETTO,
                                                             .prices = warehouse::allPrices,
                                                             .till = till,
                                                             .user = d.SEMAFOR,
                                                             .employee = administratorEmployee}));
        EXPECT_EQ(show(price), "2");
        desk.key(saves ? Key::F10 : Key::Esc);
        desk.answer(saves ? "zmienił w międzyczasie:\nDetaliczna" : "nie zostały zapisane", "Tak");
        EXPECT_EQ(show(price), left);
        desk.key(Key::Esc);
    }
}

TEST_F(Together, AGroupChangeLeavesOutAnArticleWhoseFormIsOpenAndSaysSo)
{
    const ref category = db.value<ref>("select max(ID_KATEGORII) from KATEGORIA_ARTYKULU where ID_MAGAZYNU={}", mainWarehouse);
    db.execute("update ARTYKUL set VAT_SPRZEDAZY='22', CENA_ZAKUPU_NETTO=1, KOD_KRESKOWY='', RODZAJ=iif(ID_ARTYKULU={}, 'Produkt', RODZAJ)"
               " where ID_ARTYKULU in ({}, {})",
               cement, cement, screws);
    db.execute("insert into KATEGORIA_ARTYKULU_TREE (ID_MAGAZYNU, NAZWA, KOD_TREE, POZIOM) values ({}, 'Gałąź', '001', 1)", mainWarehouse);
    const ref branch = db.lastId();
    edit("Artykuły", "Cement portlandzki");
    const auto state = [&](ref article) {
        return show(
            "select *, (select group_concat(CENA_NETTO || '/' || CENA_BRUTTO) from CENA_ARTYKULU c where c.ID_ARTYKULU=a.ID_ARTYKULU),"
            " (select count(*) from KOD_KRESKOWY k where k.ID_ARTYKULU=a.ID_ARTYKULU) from ARTYKUL a where ID_ARTYKULU={}",
            article);
    };
    const int kind = MarkKind::articles;
    const std::pair<std::string, bool> calls[] = {
        // whether the others are changed
        {sqlText("call HX_ZmienVAT({}, '22', '23', 'Netto')", company), true},
        {sqlText("call HX_AktualizujCeneZOstatniejDostawy({}, {})", administrator, kind), true},
        {sqlText("call HX_PrzeliczCeneProduktu({}, {})", kind, administrator), false},
        {sqlText("call HX_TreeZmienKategorie({}, 0, {}, {}, {})", mainWarehouse, branch, administrator, kind), true},
        {sqlText("call HX_ZmienKategorie({}, 0, {}, {}, {}, 0, {})", mainWarehouse, category, administrator, kind, TODAY()), false},
        {sqlText("call HX_GenerujKodKreskowy({}, 0, 0, {}, {})", company, kind, administrator), false},
        {sqlText("call HX_KasujKodKreskowy({}, 0, {}, {})", mainWarehouse, kind, administrator), false},
    };
    for (const auto& [call, goesOn] : calls) {
        for (ref article : {cement, screws})
            elsewhere->execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", kind, article, administrator);
        const std::string open = state(cement), free = state(screws);
        std::string said;
        try {
            elsewhere->run(call);
        } catch (const std::runtime_error& told) {
            said = told.what();
        }
        EXPECT_THAT(said, testing::AllOf(HasSubstr("właśnie popraw"), HasSubstr("Cement"))) << call;
        EXPECT_EQ(state(cement), open) << call;
        EXPECT_EQ(state(screws) != free, goesOn) << call;
    }
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}

TEST_F(Together, PackagingIsCountedByTheLinkThatWasSaved)
{
    const ref issue = desk.company.issue({{bricks, 800}});
    const auto pallets = [&] {
        decimal all = 0;
        for (const packaging::Link& link : packaging::packagingOf(db, warehouse::ofWarehouse, issue, administrator)) all += link.quantity;
        return all;
    };
    EXPECT_EQ(pallets(), 2);
    elsewhere->call("HX_KartotekaSemaforUstaw", "ARTYKUL", bricks, storeman, 2);
    {
        const UnsavedForm form("ARTYKUL", bricks);
        elsewhere->execute("update ARTYKUL_WIAZANY set ILOSC=4 where ID_ARTYKULU={}", bricks);
    }
    EXPECT_EQ(pallets(), 2);
    elsewhere->call("HX_CofnijNiezapisane", "ARTYKUL", bricks);
    elsewhere->call("HX_KartotekaSemaforPoloz", "ARTYKUL", bricks, storeman);
}

TEST_F(Together, NobodyChoosesWhatAFormHasJustAddedButAllThatItHasChanged)
{
    const auto pickAccount = [] {
        KON.read(supplier);
        GLOBALREQUEST = selectRecord;
        RACHUNKI_KONTRAHENTA_BRW(selectRecord);
    };
    const auto pickPlace = [] {
        GLOBALREQUEST = selectRecord;
        MIEJSCE_DOSTAWY_BRW(sample::company, supplier);
    };
    const auto pickContact = [] {
        GLOBALREQUEST = selectRecord;
        KONTAKT_BRW(supplier, ContactRole::unchecked, ContactAccess::readOnly);
    };
    const std::tuple<std::function<void()>, text, text> pickers[] = {
        {pickAccount, "RACHUNEK_KONTRAHENTA", "NUMER_RACHUNKU"},
        {pickPlace, "MIEJSCE_DOSTAWY", "MIEJSCOWOSC"},
        {pickContact, "KONTAKT", "NAZWISKO"},
    };
    const auto inForm = [&](const std::string& statement) {
        const UnsavedForm form("KONTRAHENT", supplier);
        elsewhere->execute(statement);
    };
    elsewhere->call("HXW_KartotekaSemaforUstaw", "KONTRAHENT", supplier, storeman, 2);
    for (const auto& [picker, table, column] : pickers) {
        inForm(fmt::format("insert into {} (ID_KONTRAHENTA, {}) values ({}, 'Nowy')", table, column, supplier));
        desk.open(picker);
        desk.choose("Nowy");
        desk.key(Key::Enter);
        desk.answer("dopiero dopisana (Marek Wójcik)");
        elsewhere->call("HX_ZapomnijNiezapisane", "KONTRAHENT", supplier);
        inForm(fmt::format("update {0} set {1}='Inny' where {1}='Nowy'", table, column));
        desk.key(Key::Enter);
        EXPECT_EQ(desk.windows(), 0) << table;
        elsewhere->call("HX_CofnijNiezapisane", "KONTRAHENT", supplier);
    }
    elsewhere->call("HXW_KartotekaSemaforPoloz", "KONTRAHENT", supplier, storeman);
}

TEST_F(Together, ADocumentIsPrintedWithTheAddressThatWasSaved)
{
    const ref document = desk.company.issue({{cement}}, {.contractor = regularCustomer});
    const ref place = db.value<ref>("select ID_MIEJSCA_DOSTAWY_DOM from KONTRAHENT where ID_KONTRAHENTA={}", regularCustomer);
    db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO, ID_MIEJSCA_DOSTAWY) values ({}, {})", document, place);
    const auto printed = [&] {
        desk.open([=] { WYBIERZ_RAPORT("QZ_WZ_Dom", "", document); });
        return desk.drawing();
    };
    const std::string saved = printed();
    elsewhere->call("HXW_KartotekaSemaforUstaw", "KONTRAHENT", regularCustomer, storeman, 2);
    {
        const UnsavedForm form("KONTRAHENT", regularCustomer);
        elsewhere->execute("update MIEJSCE_DOSTAWY set MIEJSCOWOSC='Gdzie indziej' where ID_MIEJSCA_DOSTAWY={}", place);
    }
    EXPECT_EQ(printed(), saved);
    elsewhere->call("HX_ZapomnijNiezapisane", "KONTRAHENT", regularCustomer);
    elsewhere->call("HXW_KartotekaSemaforPoloz", "KONTRAHENT", regularCustomer, storeman);
    EXPECT_NE(printed(), saved);
}

TEST_F(Together, WhatLeavesTheProgramHasThePricesThatWereSaved)
{
    const auto priceList = [&] {
        desk.run([] {
            PARAMETRYRPORTUG = {};
            PARAMETRYRPORTUG.WARUNEK = sqlText("ART:ID_ARTYKULU={}", cement);
            IMPORTEKSPORTCENEXCEL(2);
        });
        return readFile(desk.opened.back());
    };
    const auto shelf = [&] {
        desk.run([] {
            const MarkSet chosen(MarkKind::articles);
            ZAZNACZSQL(MarkKind::articles, cement);
            DCOLLFROMKART();
        });
        return readFile(desk.opened.back());
    };
    const std::string listed = priceList(), shown = shelf();
    elsewhere->call("HX_KartotekaSemaforUstaw", "ARTYKUL", cement, storeman, 2);
    {
        const UnsavedForm form("ARTYKUL", cement);
        elsewhere->execute("update CENA_ARTYKULU set CENA_NETTO=1, CENA_BRUTTO=1.23 where ID_ARTYKULU={}", cement);
    }
    EXPECT_EQ(priceList(), listed);
    EXPECT_EQ(shelf(), shown);
    elsewhere->call("HX_ZapomnijNiezapisane", "ARTYKUL", cement);  // it is saved
    elsewhere->call("HX_KartotekaSemaforPoloz", "ARTYKUL", cement, storeman);
    EXPECT_THAT(shelf(), HasSubstr(";1.23;")) << "the form has kept its prices";
    EXPECT_NE(priceList(), listed);
}

TEST_F(Together, AFormOfADeadProgramIsTakenBackWhileOthersWork)
{
    elsewhere->call("HX_KartotekaSemaforUstaw", "ARTYKUL", cement, administrator, 2);
    const std::string price = sqlText("select min(CENA_NETTO) from CENA_ARTYKULU where ID_ARTYKULU={}", cement), saved = show(price);
    {
        const UnsavedForm form("ARTYKUL", cement);
        elsewhere->execute("update CENA_ARTYKULU set CENA_NETTO=1 where ID_ARTYKULU={}", cement);
    }
    desk.wait(200);
    EXPECT_EQ(show(price), "1");
    elsewhere = std::make_unique<Server>(desk.company.file());
    desk.wait(200);
    EXPECT_EQ(show(price), saved);
    db.execute("update ARTYKUL set SEMAFOR=null, FLAGA_STANU=0 where ID_ARTYKULU={}", cement);
}

TEST_F(Together, AFormWithANewAccountStaysOpenWhileAnotherProgramWrites)
{
    edit("Kontrahenci", "Budomex");
    desk.press("Rachunki bankowe");
    desk.key(Key::Insert);
    desk.fill("Numer rachunku", "61109010140000071219812874");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    elsewhere->atomic([&] {
        other().receipt({{cement, 1}});
        desk.key(Key::F10);
        desk.answer("zajęta przez inny program");
        EXPECT_EQ(desk.title(), "Edycja kontrahenta");
    });
    desk.key(Key::F10);
    EXPECT_THAT(desk.title(), testing::StartsWith("Kontrahenci"));
    EXPECT_EQ(show("select count(*) from T_KARTOTEKA"), "0");
    desk.key(Key::F2);
    EXPECT_EQ(desk.title(), "Edycja kontrahenta");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}

// The rows that bear his name follow with the save.
TEST_F(Together, ANewNameOfAContractorLeavesNothingUnsaved)
{
    db.execute("insert into PROGRAM_LOJAL (ID_FIRMY, ID_KONTRAHENTA, RODZAJ, ILOSC_PKT) values ({}, {}, 'R', 5)", company, customer);
    edit("Kontrahenci", "Budomex");
    desk.type("Nazwa", "Budomex Bis");
    desk.key(Key::F10);
    while (desk.box()) desk.answer("");
    EXPECT_EQ(show("select count(*) from KONTRAHENT where NAZWA='Budomex Bis'"), "1");
    EXPECT_EQ(show("select count(*) from T_KARTOTEKA"), "0");
    desk.key(Key::Esc);
}

TEST_F(Together, ADocumentWhoseMakingMetAnotherProgramIsMadeWithTheNextChoice)
{
    desk.hostMenu("Dokumenty magazynowe");
    desk.key(Key::Insert);
    desk.pick("Typ dokumentu", "WZ");
    const auto chooseContractor = [&] {
        desk.fill("Kontrahent", "budomex");
        desk.key(Key::Enter);
        if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
    };
    elsewhere->atomic([&] {
        elsewhere->execute("update KRAJE set NAZWA=NAZWA where SYMBOL='PL'");
        chooseContractor();
        while (desk.box()) desk.answer("zajęta przez inny program");
    });
    desk.key(Key::Enter);
    if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
    desk.key(Key::Insert);
    EXPECT_THAT(desk.title(), testing::StartsWith("Artykuły"));
    desk.key(Key::Esc);
    desk.key(Key::Esc);
    while (desk.box()) desk.answer("", "Nie");
    desk.key(Key::Esc);
}

TEST_F(Together, TheLaterSaveKeepsWhatTheOtherChanged)
{
    const ref document = desk.company.issue({{cement}});
    for (int number : {1, 2})
        db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE)"
                   " values ('Dokument_magazynowy', {}, 'Pole ' || {}, 1)",
                   number, number);
    desk.open([=] { editFieldsOfRow("Dokument_magazynowy", document, changeRecord); });
    elsewhere->execute("update DOKUMENT_MAGAZYNOWY set POLE2='kolega' where ID_DOK_MAGAZYNOWEGO={}", document);
    desk.type("Pole 1", "ja");
    desk.key(Key::F10);
    EXPECT_EQ(show("select POLE1, POLE2 from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document), "ja|kolega");

    desk.open([=] { UWAGIDOKUMENTU(1, type::WZ, document); });
    elsewhere->execute("update DOKUMENT_MAGAZYNOWY set UWAGI='od kolegi' where ID_DOK_MAGAZYNOWEGO={}", document);
    desk.fill("Uwagi", "moje");
    desk.key(Key::F10);
    desk.answer("od kolegi", "Nie");
    desk.key(Key::Esc);
    EXPECT_EQ(show("select UWAGI from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document), "od kolegi");

    const ref position = desk.company.positions(document)[0];
    desk.open([=] {
        POZDOKMAGV.ID_POZ_DOK_MAG = position;
        GLOBALREQUEST = changeRecord;
        OPIS_POZYCJI_UPD();
    });
    elsewhere->execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='kolega', NR_SERII='7' where ID_POZ_DOK_MAG={}", position);
    desk.type("Nr serii", "8");
    desk.key(Key::F10);
    desk.answer("w międzyczasie:\nNr serii", "Tak");
    EXPECT_EQ(show("select OPIS, NR_SERII from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", position), "kolega|8");

    elsewhere->execute("insert into NOSTREL_ZADANIE (DATA, TEMAT, OPIS) values ({}, 'Zadzwonić', 'rano')", TODAY());
    edit("Zadania", "Zadzwonić");
    elsewhere->execute("update NOSTREL_ZADANIE set OPIS='po południu', WYKONANE=1");
    desk.type("Temat", "Napisać");
    desk.fill("Opis", "wieczorem");
    desk.key(Key::F10);
    desk.answer("zmienił w międzyczasie:\nOpis", "Tak");
    EXPECT_EQ(show("select TEMAT, OPIS, WYKONANE from NOSTREL_ZADANIE"), "Napisać|wieczorem|1");
    desk.key(Key::Esc);
}

TEST_F(Together, TwoAdministratorsKeepEachOthersChanges)
{
    desk.open(editAdditionalFields);
    elsewhere->execute(
        "insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Artykul', 2, 'Kolor', 1)");
    desk.type("Pole 1", "Norma");
    desk.key(Key::F10);
    EXPECT_EQ(show("select NAZWA_POLA, CZY_AKTYWNE from KLASYFIKATOR_POLE where KOD_KLAS_GRUPY='Artykul' order by NUMER_POLA"),
              "Norma|1; Kolor|1");

    desk.open(editNumbering);
    desk.choose("PZ");
    elsewhere->execute("update FORMAT_NUMERACJI set FORMAT='PZ ####/RRRR/MAG' where RODZAJ=1 and ID_TYPU={}", type::PZ);
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Format"), "PZ ####/RRRR/MAG");
    elsewhere->execute("update FORMAT_NUMERACJI set FORMAT='PZ ###/RRRR/MAG' where RODZAJ=1 and ID_TYPU={}", type::PZ);
    desk.type("Następny numer", "77");
    desk.key(Key::F10);
    desk.answer("Ktoś inny zmienił w międzyczasie numerację");
    desk.key(Key::Esc);
    if (desk.box()) desk.answer("", "Tak");
    desk.key(Key::Esc);

    // What the person takes away must not be given because somebody else has taken it away already.
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA, ID_TYPU) values ({}, 'UDokMag', 0, 0)", guest);
    desk.open(editUsers);
    desk.choose(db.value<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", guest));
    desk.key(Key::F4);
    desk.pick("Dział", "Dokumenty magazynowe");
    desk.choose("Usuwanie");
    elsewhere->execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={} and KOD='UDokMag'", guest);
    desk.key(Key::Space);
    EXPECT_EQ(show("select count(*) from UPRAWNIENIE where ID_UZYTKOWNIKA={} and KOD='UDokMag'", guest), "0");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}

TEST_F(Together, ADocumentThatSomebodyHasOpenIsPrintedAsItWasSaved)
{
    const ref issue = desk.company.issue({{cement}}), order = desk.company.order({{cement}});
    InvoiceClerk biller(*elsewhere);
    const ref invoice = biller.invoice({{cement, 2}});
    const auto printed = [&](text report, ref document) {
        const std::size_t before = desk.opened.size();
        desk.open([=] { WYBIERZ_RAPORT(report, "", document); });
        return desk.opened.size() > before ? desk.drawing() : "";
    };
    const struct {
        text report;
        ref document;
        std::function<void()> open;
        std::string changesHeader, changesPosition;
        std::function<void()> cancel;
    } kinds[] = {
        {"QZ_WZ_Dom", issue, [&] { other().change(issue, storeman); },
         sqlText("update DOKUMENT_MAGAZYNOWY set UWAGI='inne', ID_KONTRAHENTA={} where ID_DOK_MAGAZYNOWEGO={}", supplier, issue),
         sqlText("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='inny' where ID_DOK_MAGAZYNOWEGO={}", issue),
         [&] { other().cancel(issue); }},
        {"QZ_FV_Dom", invoice, [&] { biller.change(invoice); },
         sqlText("update DOKUMENT_HANDLOWY set UWAGI='inne' where ID_DOKUMENTU_HANDLOWEGO={}", invoice),
         sqlText(
             "call WU_UstawCenyAktualneDM_DH({},{},2,0);update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='inny' where ID_DOK_HANDLOWEGO={}",
             invoice, administrator, invoice),
         [&] { biller.cancel(invoice); }},
        {"WU_Zamowienia", order, [&] { elsewhere->call("WU_UstawBlokadeNaZamowieniu", order, storeman, EditState::changed, 0); },
         sqlText("update ZAMOWIENIE set UWAGI='inne' where ID_ZAMOWIENIA={}", order),
         sqlText("update POZYCJA_ZAMOWIENIA set OPIS='inny' where ID_ZAMOWIENIA={}", order),
         [&] { elsewhere->call("WU_UsunBlokadeZamowienia", order, 1); }},
    };
    for (const auto& [report, document, open, changesHeader, changesPosition, cancel] : kinds) {
        SCOPED_TRACE(report);
        const std::string saved = printed(report, document);
        EXPECT_NE(saved, "");
        open();
        EXPECT_TRUE(printed(report, document) == saved);
        elsewhere->run(changesHeader);
        EXPECT_TRUE(printed(report, document) == saved) << "after a change of the header";
        for (const std::string& step : split(changesPosition, ';')) elsewhere->run(step);
        EXPECT_EQ(printed(report, document), "");
        desk.answer("właśnie zmieniany na innym stanowisku (");
        cancel();
        EXPECT_TRUE(printed(report, document) == saved);
    }
}

TEST_F(Together, APaymentGoesToTheAccountThatWasSaved)
{
    db.execute("insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, LK, NUMER_RACHUNKU) values ({}, '61', 'stary')", supplier);
    const std::string saved = "select NUMER_RACHUNKU from " + savedRows("RACHUNEK_KONTRAHENTA") + " a where ID_KONTRAHENTA={} order by 1";
    const std::string before = show(saved, supplier);
    const std::string usual = "select " + savedColumn("KONTRAHENT", "ID_RACHUNKU") + " from KONTRAHENT where ID_KONTRAHENTA={}";
    const std::string first = show(usual, supplier);
    {
        const UnsavedForm form("KONTRAHENT", supplier);
        elsewhere->execute("update RACHUNEK_KONTRAHENTA set NUMER_RACHUNKU='nowy' where ID_KONTRAHENTA={}", supplier);
        elsewhere->execute("insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, NUMER_RACHUNKU) values ({}, 'inny')", supplier);
        elsewhere->execute("update KONTRAHENT set ID_RACHUNKU={} where ID_KONTRAHENTA={}", elsewhere->lastId(), supplier);
    }
    EXPECT_EQ(show(saved, supplier), before);
    EXPECT_EQ(show(usual, supplier), first);
    elsewhere->call("HX_ZapomnijNiezapisane", "KONTRAHENT", supplier);
    EXPECT_THAT(show(saved, supplier), HasSubstr("inny; nowy"));
    EXPECT_NE(show(usual, supplier), first);
}

TEST_F(Together, NothingIsAddedToWhatAColleagueHasDeleted)
{
    for (const auto& [owner, part, column] : {std::tuple{"BUFOR", "BUFOR_POZYCJA", "ID_BUFORA"},
                                              {"TORVAN_KARTON", "TORVAN_KARTON_TOWAR", "ID_KARTONU"},
                                              {"SMS_WYSYLKA", "SMS_WYSYLKA_KONTAKTU", "ID_SMS_WYSYLKI"},
                                              {"KATEGORIA_ARTYKULU", "CENA_KATEGORII", "ID_KATEGORII"}}) {
        db.run(fmt::format("insert into {} default values", owner));
        const ref id = db.lastId();
        const std::string add = sqlText(fmt::format("insert into {} ({}) values ({{}})", part, column), id);
        db.run(add);
        elsewhere->run(sqlText(fmt::format("delete from {} where {}={{}}", owner, column), id));
        EXPECT_REFUSED(db.run(add), "w międzyczasie usunięt") << part;
        db.run(sqlText(fmt::format("delete from {} where {}={{}}", part, column), id));
    }
}

TEST_F(Together, AnOrderTakesNoContactWhoIsGone)
{
    const ref order = desk.company.order({{cement}});
    db.execute("insert into KONTAKT (ID_KONTRAHENTA, NAZWISKO) values ({}, 'Nowak')", customer);
    const ref contact = db.lastId();
    elsewhere->execute("delete from KONTAKT where ID_KONTAKTU={}", contact);
    EXPECT_REFUSED(db.execute("update ZAMOWIENIE set ID_KONTAKTU={} where ID_ZAMOWIENIA={}", contact, order), "usunięty");
}

TEST_F(Together, AFormThatCannotWriteItsEndSaysSoOnceAndEndsWhenItCan)
{
    edit("Kontrahenci", "Budomex");
    desk.press("Rachunki bankowe");
    desk.key(Key::Insert);
    desk.fill("Numer rachunku", "61109010140000071219812874");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    db.run("pragma query_only=1");  // as when the disk is full
    desk.key(Key::Esc);
    desk.answer("zostaną cofnięte", "Tak");
    desk.answer("Program dokończy to sam");
    EXPECT_THAT(desk.question() + desk.title(), testing::StartsWith("Kontrahenci"));
    db.run("pragma query_only=0");
    desk.wait(200);
    EXPECT_EQ(show("select (select count(*) from T_KARTOTEKA), (select count(*) from KONTRAHENT where SEMAFOR is not null),"
                   " (select count(*) from RACHUNEK_KONTRAHENTA where NUMER_RACHUNKU like '%0140000071219812874')"),
              "0|0|0");
    desk.key(Key::Esc);
}
