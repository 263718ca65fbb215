// The article list serves document forms from a thread of its own, so that it stays open from one position to the next.
// The form sets GLO::ARTYKUL_CALL_THREAD and `articleAwaited`, and waits; the list leaves its answer and posts Chosen, or ListClosed.
#include "dokument/frame.hpp"
#include "kontrahent/articles.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/artykul.hpp"

namespace {

// No longer once another one has asked for the list.
bool listServesThisForm() { return GLO::ARTYKUL_CALL_THREAD == THREAD(); }

// Blocks the form until the list has answered or is gone.
class OknoSyf final : public WINDOWMANAGER {
public:
    explicit OknoSyf(int32 listThread) : WINDOWMANAGER("OknoSyf", ""), listThread(listThread) { invisible = true; }
private:
    static constexpr int lookAgain = 200;  // hundredths of a second, for a list that ended without a word

    void Open() override
    {
        WINDOWMANAGER::Open();
        timer(lookAgain);
    }
    // ListClosed only wakes the window: it may be left over from the list that served the position before.
    byte TakeEvent() override
    {
        if (Response != 0 || event() == Event::Close) return WINDOWMANAGER::TakeEvent();
        if (event() == Event::Chosen) end(completed);
        else if (GLO::ARTYKUL_THREAD != listThread) end(answeredBeforeEnding() ? completed : cancelled);
        else if (event() == Event::BlockedClick || event() == Event::ToFront) ::post(Event::ToFront, listThread);
        return notifyLevel;
    }

    // The form below inherits the person's attention.
    void end(byte response)
    {
        if (listServesThisForm()) toFront();
        finish(response);
    }

    static bool answeredBeforeEnding() { return listServesThisForm() && answerOfArticleList; }

    int32 listThread;
};

// However the list ends, also refused for want of rights, the next request must find the way free.
struct ListEnd {
    ~ListEnd()
    {
        if (GLO::ARTYKUL_THREAD != THREAD()) return;
        GLO::ARTYKUL_THREAD = 0;
        GLO::BRWOPENING = 0;
        post(Event::ListClosed, GLO::ARTYKUL_CALL_THREAD);
    }
};

void WatekListyArtykulow()
{
    ListEnd end;
    GLOBALREQUEST = selectRecord;
    ARTYKUL_BRW();
}

// A list knows the document it was started for, so one that another form has left open cannot serve this one.
bool closeOtherLists()
{
    bool servesAnother = GLO::ARTYKUL_THREAD > 0 && !listServesThisForm();
    if (servesAnother && ARTYKUL_BRW_THREADSAFECLOSE() == 1) return false;
    const int32 fromMenu = WEZOKNO("ARTYK");
    return fromMenu <= 0 || ARTYKUL_BRW_THREADSAFECLOSE(fromMenu) == 0;
}

void askList(const CallingDocument& document, const ArticleRequest& request)
{
    GLO::ARTYKUL_CALL_THREAD = THREAD();
    articleAwaited = request;
    answerOfArticleList.reset();
    GLO::DOKUMENTGRUPA = document;
    if (GLO::ARTYKUL_THREAD != 0) {
        GLO::ID_REK_REQUEST = 0;
        post(Event::ToFront, GLO::ARTYKUL_THREAD);  // a box or a card that is open over it
        return post(Event::Chosen, GLO::ARTYKUL_THREAD);
    }
    GLO::ID_REK_REQUEST = ART.ID_ARTYKULU;
    GLO::BRWOPENING = 1;
    GLO::ARTYKUL_THREAD = start(WatekListyArtykulow);
}

}

std::optional<Chosen> chooseArticle(const CallingDocument& document)
{
    GLOBALRESPONSE = cancelled;
    const ArticleRequest request = ArticleRequest::take();
    if (GLO::BRWOPENING == 1 || !closeOtherLists()) return {};
    askList(document, request);
    std::optional<Chosen> chosen;
    if (OknoSyf{GLO::ARTYKUL_THREAD}.Run() == completed) chosen = std::exchange(answerOfArticleList, {});
    if (chosen) ART.ID_ARTYKULU = chosen->article;
    if (listServesThisForm()) {
        articleAwaited.reset();
        GLO::DOKUMENTGRUPA = {};
        if (GLO::ARTYKUL_THREAD == 0) GLO::ARTYKUL_CALL_THREAD = 0;
        post(Event::ToFront, THREAD());
    }
    return chosen;
}

void releaseArticleList()
{
    if (listServesThisForm()) GLO::ARTYKUL_CALL_THREAD = 0;
}

byte ARTYKUL_BRW_THREADSAFECLOSE(int32 thread)
{
    if (GLO::FORMARTOPENED == 1) {
        MSG_OSTRZEZENIE("Proszę zamknąć formularz artykułów!");
        return 1;
    }
    // The form that waits for the list loses it first, or it would come forward as when the person closes that.
    const int32 waiting = std::exchange(GLO::ARTYKUL_CALL_THREAD, 0);
    const int32 list = GLO::ARTYKUL_THREAD > 0 ? GLO::ARTYKUL_THREAD : thread;
    if (list > 0 && !closeWindowsOf(list)) {
        GLO::ARTYKUL_CALL_THREAD = waiting;
        return 1;
    }
    post(Event::ListClosed, waiting);
    return 0;
}
