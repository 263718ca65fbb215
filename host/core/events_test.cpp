// What windows ask of the host and of each other, from the key that asks to the window that answers.
#include "host/core/fixture.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample;
using namespace Key;
using testing::HasSubstr, testing::Not, testing::StartsWith;

namespace {

struct HostEvents : testing::Test {
    ~HostEvents() noexcept override {}
    std::string numberOfInvoice(ref id)
    {
        return db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", id);
    }
    void standOn(text list, text row)
    {
        desk.hostMenu(list);
        desk.choose(row);
    }
    void askFor(ref document, bool toChange)
    {
        desk.run([&] {
            GLO::KONTEKST = fmt::format("{},1,{}", int(toChange), std::int64_t(document));
            post(Event::OpenDocument, GLO::WATEKAPP);
        });
    }
    void loginWith(std::initializer_list<text> rights)
    {
        for (text right : rights) db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
        desk.loginAs(guest);
    }

    Program desk;
    Server& db = desk.company.db;
    InvoiceClerk clerk{db};
};

}

TEST_F(HostEvents, EachFormLeadsOneWindowOfSettlementsToItsPayer)
{
    const ref order = desk.company.order({{cement}}, supplier);
    const std::string forms[][3] = {
        {"Dokumenty magazynowe", desk.company.number(desk.company.issue({{cement}})), "Budomex"},
        {"Dokumenty handlowe", numberOfInvoice(clerk.invoice({{cement}}, {.contractor = regularCustomer})), "Dom i Ogród"},
        {"Zamówienia", db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order), "Cementownia"},
    };
    for (int listsAndForms = 0; const auto& [list, number, payer] : forms) {
        standOn(list, number);
        desk.key(Shift + F2);
        desk.key(Ctrl + Shift + 'R');
        EXPECT_THAT(desk.title(), StartsWith("Rozrachunki: " + payer)) << list;
        EXPECT_EQ(desk.windows(), (listsAndForms += 2) + 1) << list;
    }
}

TEST_F(HostEvents, TheTasksFollowTheContractorsList)
{
    for (text name : {"Budomex", "Bruk-Pol"}) {
        standOn("Kontrahenci", name);
        desk.menu("Zadania NOSTREL kontrahenta");
        EXPECT_THAT(desk.title(), StartsWith("Zadania: " + std::string(name)));
        EXPECT_EQ(desk.windows(), 2);
    }
}

TEST_F(HostEvents, ATaskAskedForByAMailingComesFilled)
{
    desk.run([] {
        GENNOSTREL = {};
        GENNOSTREL.TEMAT = "Wysyłka SMS";
        post(Event::Chosen, GLO::WATEKAPP);
        GENNOSTREL = {};
    });
    EXPECT_EQ(desk.field("Temat"), "Wysyłka SMS");
}

TEST_F(HostEvents, LinkedDocumentsOpenInTheirOwnForms)
{
    const ref invoice = clerk.invoice({{cement, 3}}), correction = clerk.correct(invoice);
    desk.company.setQuantity(clerk.positions(correction)[0], 2);
    clerk.approve(correction);
    standOn("Dokumenty handlowe", numberOfInvoice(correction));
    desk.key(F3);
    EXPECT_EQ(desk.rows("", {"Powiązanie"}), "dokument magazynowy\nkorekta\n");
    desk.press("Pokaż");
    EXPECT_THAT(desk.title(), HasSubstr("orekt"));
    desk.key(Esc);
    desk.activate("Dokumenty powiązane");
    desk.choose("korekta");
    desk.press("Pokaż");
    EXPECT_EQ(desk.field("Numer"), numberOfInvoice(invoice));
    EXPECT_THAT(desk.opened, testing::IsEmpty());
}

TEST_F(HostEvents, AnOrderAndItsInvoiceAndTheInvoicesOfAChainNameEachOther)
{
    const ref first = clerk.advance({{paint}}, 50), second = clerk.nextAdvance(first, 20);
    standOn("Dokumenty handlowe", numberOfInvoice(second));
    desk.key(F3);
    EXPECT_EQ(desk.rows("", {"Powiązanie", "Numer"}), "zaliczki | " + numberOfInvoice(first) + "\n");
    desk.key(Esc);

    const ref ordered = desk.company.order({{cement}}), invoice = clerk.invoice({{cement}});
    const auto order = db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", ordered);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM=(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA"
               " where ID_ZAMOWIENIA={}) where ID_DOK_HANDLOWEGO={}",
               ordered, invoice);
    desk.key(F5);
    desk.choose(numberOfInvoice(invoice));
    desk.key(F3);
    EXPECT_THAT(desk.rows(), HasSubstr("zamówienie | " + order));
    standOn("Zamówienia", order);
    desk.key(F3);
    EXPECT_THAT(desk.rows(), HasSubstr("dokument handlowy | " + numberOfInvoice(invoice)));
}

TEST_F(HostEvents, TheHistoriesOfAnArticleOpenItsDocumentAndItsOrder)
{
    const ref article = desk.company.article("Zaprawa próbna"), receipt = desk.company.receipt({{article, 5}});
    desk.company.order({{cement}, {article}});
    standOn("Artykuły", "Zaprawa próbna");
    desk.key(Ctrl + 'H');
    const std::string history = desk.title();
    desk.key(F2);
    EXPECT_EQ(db.value<ref>("select SEMAFOR from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", receipt), administrator);
    desk.key(Esc);
    desk.activate(history);
    desk.key(Esc);
    desk.menu("Historia zamówień od odbiorców");
    desk.key(Shift + F2);
    EXPECT_THAT(desk.title(), HasSubstr("amówieni"));
    EXPECT_EQ(desk.windows(), 3);
}

TEST_F(HostEvents, ADocumentIsOpenedUnderTheRightsOfItsList)
{
    const ref issue = clerk.documents(clerk.invoice({{cement}}))[0];
    db.execute("update DOKUMENT_MAGAZYNOWY set DOK_ZABLOKOWANY=1 where ID_DOK_MAGAZYNOWEGO={}", issue);
    desk.run([] { USTAWPARAMKONF("s", "OstrzEdycjiDokZafakt", "Nie"); });
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, TYLKO_WLASNE) values ({}, 'ODokMag', 1)", guest);
    loginWith({"EDokMag", "EDokMagBlok", "EDokHandl", "PodglCen"});
    askFor(issue, false);
    desk.answer("Brak uprawnień na oglądanie dokumentów magazynowych!");
    askFor(issue, true);
    desk.answer("zablokowanych i zafakturowanych");
    EXPECT_EQ(desk.windows(), 0);
}

TEST_F(HostEvents, ANewRangeOfDatesReachesListsAndHistoriesButNotTheArticles)
{
    const std::string today = desk.company.number(desk.company.issue({{cement}}));
    desk.hostMenu("Dokumenty magazynowe");
    standOn("Artykuły", "Cement portlandzki");
    desk.key(Ctrl + 'H');
    const std::string history = desk.title();
    auto choose = [&](text period) {
        desk.hostMenu("Zakres dat");
        desk.press(period);
        desk.press("Zastosuj");
    };
    EXPECT_THAT(desk.rows(), HasSubstr(today));
    choose("poprzedni miesiąc");
    for (text title : {text("Dokumenty magazynowe"), text(history)}) {
        desk.activate(title);
        EXPECT_THAT(desk.rows(), Not(HasSubstr(today))) << title;
    }
    desk.key(Esc);
    choose("bieżący miesiąc");
    desk.hostMenu("Artykuły");
    EXPECT_THAT(desk.selected("Nazwa"), StartsWith("Cement portlandzki"));
}

TEST_F(HostEvents, ThePictureViewerStepsThroughTheArticles)
{
    standOn("Artykuły", "Cement portlandzki");
    const std::string list = desk.title();
    desk.key(Shift + 'Z');
    const std::string viewer = desk.title();
    desk.press("Następny artykuł");
    EXPECT_NE(desk.title(), viewer);
    desk.press("Poprzedni artykuł");
    EXPECT_EQ(desk.title(), viewer);
    desk.activate(list);
    desk.key(Esc);
    EXPECT_EQ(desk.title(), list);
    EXPECT_EQ(desk.windows(), 1);
}
