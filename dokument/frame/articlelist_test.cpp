// One form with its list is tested beside the list; here forms and lists meet.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/desktop.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/globals.hpp"
#include <gtest/gtest.h>

namespace {

// 0 = no article, -1 = still waiting.
void ask(Desk& desk, ref& answer, text condition = "")
{
    answer = -1;
    desk.open([&answer, condition] {
        GLO::KONTEKST_ARTYKULU = "Przychód";
        GLO::KONTEKST = condition;
        answer = chooseArticle({}).value_or(Chosen{}).article;
        releaseArticleList();
    });
}

TEST(ArticleThread, SecondFormTakesTheListOverWithItsOwnCondition)
{
    Desk desk;
    ref first, second;
    ask(desk, first);
    ask(desk, second, "a.rodzaj='Usługa'");
    EXPECT_EQ(first, 0);
    EXPECT_FALSE(contains(desk.rows(), "Cement portlandzki"));
    desk.choose("Transport");
    desk.key(Key::Enter);
    EXPECT_EQ(second, sample::transport);
}

TEST(ArticleThread, AFormThatMustWaitForABoxBringsItForward)
{
    Desk desk;
    const int fromMenu = desk.open(ARTYKUL_BRW);
    registerWindow("ARTYK", fromMenu);
    desk.choose("Cement portlandzki 25 kg");
    desk.key(Key::Delete);
    desk.open([] { SUROWCE_BRW(); });
    EXPECT_NE(desk.title(), "Artykuły - przeglądanie");
    ref answer;
    ask(desk, answer);
    EXPECT_EQ(desk.title(), "Artykuły - przeglądanie");
    desk.answer("Czy usunąć", "Nie");
    EXPECT_FALSE(running(fromMenu));
    desk.choose("Farba akrylowa biała 10 l");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, sample::paint);
}

TEST(ArticleThread, ListFromTheMenuMakesWayUnlessAnArticleIsBeingEdited)
{
    Desk desk;
    int fromMenu = desk.open(ARTYKUL_BRW);
    registerWindow("ARTYK", fromMenu);
    ref answer;
    GLO::FORMARTOPENED = 1;
    ask(desk, answer);
    desk.answer("Proszę zamknąć formularz artykułów!");
    EXPECT_EQ(answer, 0);
    EXPECT_TRUE(running(fromMenu));

    GLO::FORMARTOPENED = 0;
    ask(desk, answer);
    EXPECT_FALSE(running(fromMenu));
    EXPECT_EQ(answer, -1);
    desk.key(Key::Esc);
    EXPECT_EQ(answer, 0);
    EXPECT_EQ(std::tuple(GLO::ARTYKUL_THREAD, GLO::ARTYKUL_CALL_THREAD), std::tuple(0, 0));
}

class Form final : public WINDOWMANAGER {
public:
    Form(text title, int& cameForward) : WINDOWMANAGER("Proba_Upd", title), cameForward(cameForward) {}
private:
    byte TakeWindowEvent() override
    {
        cameForward += event() == Event::ToFront;
        return WINDOWMANAGER::TakeWindowEvent();
    }
    void ask() { chooseArticle({}); }

    int& cameForward;
    Button Add{*this, "&Dodaj", &Form::ask};
};

TEST(ArticleThread, AFormComesForwardAfterAnAnswerOrWhenItsOwnListIsClosedAndNotWhenAnotherTakesThat)
{
    Desk desk;
    int first = 0, second = 0;
    desk.open([&] { Form("Pierwszy", first).Run(); });
    desk.open([&] { Form("Drugi", second).Run(); });
    for (text form : {"Pierwszy", "Drugi"}) {
        desk.activate(form);
        desk.press("Dodaj");
    }
    EXPECT_EQ(std::tuple(first, second), std::tuple(0, 0));
    desk.key(Key::Enter);
    EXPECT_EQ(std::tuple(first, second), std::tuple(0, 1));
    desk.press("Dodaj");
    desk.key(Key::Esc);
    EXPECT_EQ(std::tuple(first, second), std::tuple(0, 2));
}

void beginDocument(Desk& desk, const std::function<void()>& documents)
{
    desk.open(documents);
    desk.key(Key::Insert);
    desk.press("Wybierz: Kontrahent");
    desk.choose("Budomex");
    desk.key(Key::Enter);
    desk.key(Key::Insert);
    EXPECT_EQ(desk.title(), "Artykuły - wybór na dokument");
}

// A customer comes while the list stands open for the next article of a WZ.
TEST(ArticleThread, AnInvoiceThatTakesTheListFromAnIssueGetsTheNextScan)
{
    AtDesk shop;
    Desk& desk = shop.desk;
    shop.set("s", "AutomatArtykMag");
    beginDocument(desk, [] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); });
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Artykuły - wybór na dokument");
    beginDocument(desk, DOKUMENT_HANDLOWY_BRW);
    desk.scan("5901234000017");
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Dodawanie dokumentu handlowego");
    EXPECT_EQ(desk.rows("", {"Nazwa artykułu"}), "Cement portlandzki 25 kg\n");
}

TEST(ArticleThread, TheListHasTheScannerWhenItIsFetchedBackUnderAQuestionOfItsDocument)
{
    Desk desk;
    beginDocument(desk, DOKUMENT_HANDLOWY_BRW);
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.key(Key::Insert);
    desk.key(Key::Enter);
    desk.activate("Artykuły - wybór na dokument");
    desk.scan("5901234000017");
    desk.answer("Dokument nie czeka na artykuł.");
    desk.answer("występuje już", "Nie");
}

TEST(ArticleThread, AListThatHasAnsweredIsNotInFrontWhateverTheDisplaySaidBefore)
{
    Desk desk;
    beginDocument(desk, DOKUMENT_HANDLOWY_BRW);
    const int list = desk.window().id;
    desk.key(Key::Enter);
    report({.gesture = screen::Gesture::Activated, .window = list});
    settle();
    desk.key(Key::F10);
    desk.scan("5901234000017");
    EXPECT_EQ(desk.rows("", {"Nazwa artykułu"}), "Bateria prysznicowa\nCement portlandzki 25 kg\n");
}

}
