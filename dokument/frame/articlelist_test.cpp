// One form with its list is tested beside the list; here forms and lists meet.
#include "dokument/frame.hpp"
#include "kontrahent/articles.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/desktop.hpp"
#include "platform/tables/artykul.hpp"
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

}
