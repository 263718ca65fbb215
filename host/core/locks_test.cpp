// This program beside another one on the same file, which runs, dies, writes or changes what the user may do.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "host/core/host.hpp"
#include "host/core/windows/windows.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;
using testing::HasSubstr;

namespace {

struct OtherProgram : testing::Test {
    ~OtherProgram() noexcept override { EXPECT_SOUND(); }
    Clerk other() { return Clerk(*elsewhere); }
    void dies() { elsewhere.reset(); }
    void openList()
    {
        desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); });
    }
    std::string failureOf(const std::string& sql)
    {
        std::string failure;
        desk.run([&] { failure = runSql(sql) ? "" : FILEERRORMSG(); });
        return failure;
    }

    Desk desk;
    Server& db = desk.company.db;
    std::unique_ptr<Server> elsewhere = std::make_unique<Server>(desk.company.file());
};

}

TEST_F(OtherProgram, KeepsItsDocumentFromTheSameUserUntilItDies)
{
    const ref receipt = other().receipt({{cement, 10}}), position = other().positions(receipt)[0];
    const std::string raise = sqlText("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC=77 where ID_POZ_DOK_MAG={}", position);
    EXPECT_THAT(failureOf(raise), HasSubstr("nie jest otwarty"));

    other().change(receipt);
    desk.loginAs(administrator);
    EXPECT_TRUE(DOKNIEZATWQ.empty());
    EXPECT_THAT(failureOf(raise), HasSubstr("w innym uruchomionym programie"));
    EXPECT_REFUSED(desk.company.change(receipt), "w innym uruchomionym programie");
    EXPECT_REFUSED(desk.company.cancel(receipt), "w innym uruchomionym programie");
    EXPECT_REFUSED(desk.company.approve(receipt), "w innym uruchomionym programie");

    dies();
    desk.company.change(receipt);
    elsewhere = std::make_unique<Server>(desk.company.file());
    EXPECT_REFUSED(other().cancel(receipt), "w innym uruchomionym programie");
    EXPECT_EQ(failureOf(raise), "");
    desk.company.cancel(receipt);
    EXPECT_EQ(desk.company.stock(cement), 160);
}

TEST_F(OtherProgram, LeavesWorkThatAnAdministratorTakesOver)
{
    const ref issue = other().open(type::WZ, {.user = storeman});
    other().add(issue, {cement, 150});
    elsewhere->call("HXW_KartotekaSemaforUstaw", "KONTRAHENT", customer, storeman, 2);
    desk.open(showLeftovers);
    EXPECT_EQ(desk.rows(), "");
    EXPECT_FALSE(desk.enabled("Przejmij"));

    dies();
    desk.press("Odśwież");
    EXPECT_EQ(desk.rows("", {"Użytkownik", "Rodzaj", "Numer lub nazwa", "Przerwana czynność"}),
              "Marek Wójcik | dokument magazynowy | <auto> Budomex | dodawanie\nMarek Wójcik | kontrahent | Budomex | poprawianie\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("porzucona_praca");
    for (text outcome : {"Dokument należy teraz do Ciebie", "Blokada została zdjęta"}) {
        desk.press("Przejmij");
        desk.answer("Czy przejąć pracę", "Tak");
        desk.answer(outcome);
    }
    EXPECT_EQ(desk.rows(), "");
    ASSERT_EQ(DOKNIEZATWQ.size(), 1u);
    desk.company.cancel(issue);
    EXPECT_EQ(desk.company.available(cement), 150);

    desk.loginAs(storeman);
    desk.open(showLeftovers);
    desk.answer("Brak uprawnień");
}

TEST_F(OtherProgram, LeavesADocumentThatItsUserIsToldOfAtTheNextLogin)
{
    const ref issue = other().open(type::WZ, {.user = administrator});
    other().add(issue, {cement, 1});
    dies();
    desk.restart(runHost);
    desk.key(Key::F10);
    desk.answer("Masz niedokończone dokumenty: 1.");
    desk.hostMenu("Zmień magazyn lub firmę");
    desk.key(Key::F10);
    EXPECT_EQ(desk.question(), "");
    desk.company.cancel(issue);
}

TEST_F(OtherProgram, LeavesAnInvoiceThatItsWarehouseDocumentSendsTo)
{
    InvoiceClerk biller(*elsewhere);
    const ref purchase = biller.open({.type = sample::type::FZ, .user = administrator}), sale = biller.open({.user = administrator});
    std::vector<ref> documents;
    for (ref invoice : {purchase, sale}) {
        biller.add(invoice, {cement, 1});
        documents.push_back(biller.documents(invoice)[0]);
    }
    elsewhere->execute("update DOKUMENT_HANDLOWY set NUMER='17/24' where ID_DOKUMENTU_HANDLOWEGO={}", purchase);  // its supplier's
    dies();
    desk.loginAs(administrator);
    for (ref document : documents) {
        desk.open([=] {
            DOKMAG.read(document);
            GLOBALREQUEST = changeRecord;
            DOKUMENT_MAGAZYNOWY_UPD_PRE();
        });
        desk.answer("dokończyć go na liście dokumentów handlowych");
    }
}

TEST_F(OtherProgram, IsNamedByTheIssueThatItInvoices)
{
    const ref issue = desk.company.issue({{cement, 2}}), invoice = InvoiceClerk(*elsewhere).open({.user = storeman});
    elsewhere->call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issue, storeman);
    for (byte request : {changeRecord, deleteRecord}) {
        desk.open([=] {
            DOKMAG.read(issue);
            GLOBALREQUEST = request;
            DOKUMENT_MAGAZYNOWY_UPD_PRE();
        });
        desk.answer("(Marek Wójcik)");
    }
}

TEST_F(OtherProgram, LeavesNewDocumentsThatTheirUserFinishesWithoutTheRightToChange)
{
    for (text right : {"DokMag", "DDokMag", "ODokMag", "DDokHandl", "ODokHandl", "DZam", "OZam", "PodglCen"})
        db.execute("insert or ignore into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    const ref issue = other().open(type::WZ, {.user = guest}), order = other().order({{cement, 1}});
    other().add(issue, {cement, 1});
    InvoiceClerk biller(*elsewhere);
    biller.add(biller.open({.user = guest}), {cement, 1});
    elsewhere->execute("update ZAMOWIENIE set FLAGA_STANU=1, SEMAFOR={}, ID_UZYTKOWNIKA={} where ID_ZAMOWIENIA={}", guest, guest, order);
    const auto number = elsewhere->value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order);
    dies();
    desk.loginAs(guest);
    for (auto [list, form] : {std::pair{+[] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); }, "Dodawanie dokumentu"},
                              {+[] { DOKUMENT_HANDLOWY_BRW(); }, "Dodawanie dokumentu handlowego"},
                              {+[] { ZAMOWIENIE_BRW(); }, "Dodawanie zamówienia"}}) {
        desk.open(list);
        desk.choose(desk.title() == "Zamówienia" ? number : "Budomex");
        desk.key(Key::F2);
        EXPECT_THAT(desk.title(), testing::StartsWith(form));
        desk.key(Key::F10);
        EXPECT_EQ(desk.question(), "") << form;
        desk.key(Key::Esc);
    }
    EXPECT_EQ(shown(db.query("select count(*) from BLOKADA")), "0");
}

TEST_F(OtherProgram, LeavesRegisterRowsThatTheNextLoginClears)
{
    const ref unfinished = other().article("Niedokończony");
    elsewhere->call("HX_KartotekaSemaforUstaw", "ARTYKUL", unfinished, administrator, 1);
    elsewhere->call("HX_KartotekaSemaforUstaw", "ARTYKUL", cement, administrator, 2);
    auto states = [&] {
        return shown(db.query("select FLAGA_STANU from ARTYKUL where ID_ARTYKULU in ({}, {}) order by 1", unfinished, cement));
    };
    desk.loginAs(administrator);
    EXPECT_EQ(states(), "1; 2");
    EXPECT_REFUSED(db.call("HX_KartotekaSemaforUstaw", "ARTYKUL", cement, administrator, 2), "Lock");
    dies();
    desk.loginAs(administrator);
    EXPECT_EQ(states(), "0");
}

// Waiting would end in a box after five seconds, and the desk takes no key while one stands.
TEST_F(OtherProgram, WritesWhileThisOneLooksMarksAndCloses)
{
    elsewhere->atomic([&] {
        other().receipt({{cement, 1}});
        elsewhere->execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values (102, 1, {})", administrator);
        openList();
        desk.key(Key::Space);
        EXPECT_EQ(ILEZAZNACZONYCH(MarkKind::warehouseDocuments), 1);
        desk.key(Key::F6);
        desk.press("Pokaż");
        EXPECT_EQ(desk.windows(), 2);
        desk.key(Key::Esc);
        desk.key(Key::Esc);
        EXPECT_EQ(desk.windows(), 0);
    });
    EXPECT_EQ(ILEZAZNACZONYCH(MarkKind::articles), 0);
}

TEST_F(OtherProgram, TellsAUserWhomItBlocksWhateverHeTriesAndLetsHimLeave)
{
    constexpr text told = "Twoje konto zostało zablokowane";
    desk.loginAs(storeman);
    openList();
    desk.press("Popraw");
    while (desk.box()) desk.answer("");
    elsewhere->execute("update UZYTKOWNIK set ZABLOKOWANY=1 where ID_UZYTKOWNIKA={}", storeman);
    desk.key(Key::F10);
    desk.answer(told);
    for (desk.key(Key::Esc); desk.box();) desk.answer("", desk.question().starts_with("Twoje") ? "" : "Nie");
    ASSERT_EQ(desk.title(), "Dokumenty magazynowe");
    for (text button : {"Dodaj", "Popraw", "Usuń", "Pokaż", "Suma"}) {
        SCOPED_TRACE(button);
        if (desk.enabled(button)) desk.press(button);
        else EXPECT_EQ(desk.control(button).tip, told);
        if (desk.box()) desk.answer(told);
    }
    desk.key(Key::Esc);
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(OtherProgram, ChangesRightsSettingsAndAccountsOfThisOne)
{
    desk.loginAs(storeman);
    auto state = [&] {
        std::string seen;
        desk.run([&] {
            withoutTurn([] {});
            seen = (maySomewhere("DDokMag") ? "adds " : "") + std::string(maySomewhere("ODokMag") ? "views " : "")
                   + POBIERZPARAMKONF("s", "FIFO_LIFO");
        });
        return seen;
    };
    EXPECT_EQ(state(), "adds views FIFO");
    elsewhere->execute("delete from UPRAWNIENIE where KOD='DDokMag'");
    elsewhere->execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                       " values ('s', 1, 0, 'FIFO_LIFO', 'LIFO')");
    EXPECT_EQ(state(), "views LIFO");
    elsewhere->execute("update UZYTKOWNIK set ZABLOKOWANY=1 where ID_UZYTKOWNIKA={}", storeman);
    EXPECT_EQ(state(), "LIFO");
    EXPECT_THAT(failureOf("update KRAJE set NAZWA='x' where SYMBOL='PL'"), HasSubstr("konto zostało zablokowane"));
}
