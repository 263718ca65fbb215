// Choosing an article, by hand or by its code, and answering the document form that waits for it.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/command.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"

namespace article_list {
namespace {

bool warned(text why)
{
    MSG_OSTRZEZENIE(why);
    return false;
}

}

void Articles::choose()
{
    if (acceptTyped() || !(Rows.asksAboutMiss() || Rows.findsOrBeeps())) return;
    select(Rows);
    take({.article = Rows.id()});
}

void Articles::take(Chosen chosen)
{
    if (mayChoose(chosen)) answer(chosen, !chosen.marked);
}

bool Articles::choosesGoods(const Chosen& chosen)
{
    const std::string articles = Marked.count() > 0 ? markedSelect(markKind) : sqlText("{}", chosen.article);
    return one<bool>("select 1 from ARTYKUL where RODZAJ<>'Usługa' and ID_ARTYKULU in (" + articles + ")");
}

// Completes what was chosen, by the code that found it and the questions that its article raises.
bool Articles::mayChoose(Chosen& chosen)
{
    if (Request != selectRecord || sendBackUnlessAwaited()) return false;
    Marked.refresh();
    if (caller.wholeCompany == Caller::commercial && !may("DDokMag", Rows.warehouse()) && choosesGoods(chosen))
        return warned(withMissingRight("Dodanie artykułu na dokument handlowy wiąże się z utworzeniem dokumentu magazynowego.|"
                                       "Użytkownik nie ma uprawnień na dodawanie dokumentów magazynowych w magazynie "
                                           + warehouseName + "!",
                                       "DDokMag"));
    if (Marked.count() > 0) return mayChooseMarked(chosen);
    if (!chosen.article) return false;
    // As it is now: the row on the screen may be hours old.
    if (ART.read(chosen.article)) return warned(goneOrLocked());
    const Artykul article = ART;
    if (!Rows.agreesWithLocator()) return false;
    takeCode(chosen);
    if (!mayChooseOne(article, chosen)) return false;
    code = {};
    GLO::ARTYKUL_RESPONSE = "";
    return true;
}

bool Articles::mayChooseMarked(Chosen& chosen)
{
    const std::string highlighted = Rows.empty() || Marked.marked(Rows.id()) ? "" : "||Podświetlony nie jest zaznaczony: " + subjectOf(ART);
    if (!confirmedFor(caller.word.empty() ? "Czy wybrać zaznaczony asortyment?" : "Czy wprowadzić zaznaczony asortyment na dokument?",
                      subjectsOf("ARTYKUL", "ID_ARTYKULU in (" + markedSelect(markKind) + ")") + highlighted))
        return false;
    chosen = {.article = chosen.article, .marked = true};
    GLO::ARTYKUL_RESPONSE = "id_artykulu in (" + selectMarkedThen(markKind, rowsMarkedNow(markKind)) + ")";
    return true;
}

bool Articles::mayChooseOne(const Artykul& article, Chosen& chosen)
{
    if (article.POKAZUJ_OSTRZEZENIE && OSTRZEZENIE(1, article.ID_ARTYKULU) == 0) return false;
    if (article.SEMAFOR)
        return warned(caller.takesStock() ? "Artykuł został zablokowany na arkuszu remanentu/bilansu!" : goneOrLocked(article.SEMAFOR));
    if (article.ZABLOKOWANY == 1 && (caller.trades() || caller.issues())) return warned("Obrót artykułem został zablokowany!");
    if (caller.issues() && (!deliveryKnown(article, chosen) || substitutesWanted(article))) return false;
    if (caller.word == "Przecena") return warned("Proszę zaznaczyć asortymenty, dla których chcesz wykonać przecenę!");
    return true;
}

bool Articles::deliveryKnown(const Artykul& article, Chosen& chosen)
{
    if (article.WYMUSZAJ_DOSTAWY != 1 || chosen.delivery || article.STAN <= article.ZAREZERWOWANO) return true;
    ART = article;
    return deliveryChosen(chosen);
}

// Of the article in ART. False also where the caller can take none, and it may only be looked at.
bool Articles::deliveryChosen(Chosen& chosen) const
{
    if (caller.document.deliveriesOf > 0) return ::chooseDelivery(chosen, caller.document.deliveriesOf);
    DOSTAWYARTYKULU();
    return false;
}

bool Articles::substitutesWanted(const Artykul& article)
{
    if (Decimal<6>(article.STAN - article.ZAREZERWOWANO - article.ILOSC_EDYTOWANA) > 0 || !settingIs("s", "ObslZam")) return false;
    if (!one<bool>("select 1 from ZAMIENNIK where ID_ARTYKULU={}", article.ID_ARTYKULU)) return false;
    if (!confirmed("Wybrano artykuł z zerowym stanem.|Czy zaproponować zamienniki?")) return false;
    substitutesOf(article.ID_ARTYKULU);
    return true;
}

// What is known of the quantity already, as the whole of a delivery, goes before the code by which the article was found.
void Articles::takeCode(Chosen& chosen) const
{
    if (!caller.trades() && !caller.issues()) return;
    const bool byCode = code.article == chosen.article;
    if (byCode) chosen.description = code.description;
    if (chosen.quantity.known()) return;
    if (byCode) {
        chosen.quantity = code.quantity;
        chosen.weighed = code.weighed;
        chosen.toPay = code.toPay;
    }
    if (const ref original = substituted(); original && original != chosen.article) {
        chosen.quantity = chosen.quantity.with(
            one<decimal>("select ILOSC from ZAMIENNIK where ID_ARTYKULU={} and ID_ZAMIENNIKA={}", original, chosen.article));
        chosen.toPay = 0;
    }
}

// Tells the person to go back to his document when that waits for no article; true = told. Where only the host is open beside the list there is
// none to go back to, and the list ends with the choice.
bool Articles::sendBackUnlessAwaited()
{
    sentBack = servesDocuments && !articleAwaited && otherThreads().size() > 1;
    if (sentBack) MSG_OSTRZEZENIE("Dokument nie czeka na artykuł. Proszę wrócić do niego i nacisnąć Dodaj.");
    return sentBack;
}

void Articles::answer(const Chosen& chosen, bool staysOpen)
{
    const bool awaited = servesDocuments && std::exchange(articleAwaited, {});
    if (awaited) {
        Marked.handOn(caller.thread);
        Quantities.handOn(caller.thread);
        answerOfArticleList = chosen;
        ::post(Event::Chosen, caller.thread);
    }
    if (awaited && staysOpen) {
        tellViewer("Ukryj");
        GETTHREADBARCODE();  // until the next request scans belong to the form
        minimised = true;
        return;
    }
    timer(0);
    answered = chosen.article;
    finish(completed);
}

void Articles::serveAgain()
{
    if (!servesDocuments) return;
    const CallingDocument served = caller.document;
    caller = Caller::take(true);
    if (served.ID_DOKUMENTU != caller.document.ID_DOKUMENTU || served.RODZAJ != caller.document.RODZAJ) Categories.beginAnew();
    if (!Rows.intuitive() || settingIs("u", "FiltrArtIntuicyjne", "Kasuj")) Rows.search("");
    takeCaller();
    if (!std::exchange(sentBack, false)) Marked.clear();
    if (caller.article) Rows.locate(caller.article);
    followHighlight();
    toFront();
    select(Rows);
    SETTHREADBARCODE(THREAD());
    tellViewer("Pokaż");
}

void Articles::askForCode()
{
    select(Rows);
    std::string typed;
    if (OKNOKODUKRESKOWEGO(typed, 1) == 1) lookUp(typed);
}

void Articles::lookUp(text typed)
{
    if (servesDocuments && minimised) {  // scanned right after the code that was just answered
        GETTHREADBARCODE();
        return ::scanned(typed);
    }
    const std::optional<Chosen> found = lookUpCode(Rows.warehouse(), typed);
    if (!found) return;
    if (!found->article) {
        display().beep(150, 16);
        if (!confirmed("Nie znaleziono artykułu!|Czy dodać nowy?") || !Buttons.Insert.usable()) return;
        newCode = typed;
        Rows.Ask(insertRecord);
        return newCode.clear();
    }
    Rows.search("");
    bool inside = Rows.locate(found->article);
    if (!inside && caller.word.empty()) return MSG_OSTRZEZENIE("Znaleziono artykuł poza zakresem filtrowania!");
    if (!inside && !confirmed("Znaleziono artykuł poza zakresem filtrowania!|Czy kontynuować wprowadzanie artykuły na dokument?")) return;
    if (caller.word.empty()) return;
    code = *found;
    take({.article = found->article});
}

void Articles::chooseDelivery()
{
    select(Rows);
    Chosen chosen{.article = Rows.id()};
    if (chosen.article && deliveryChosen(chosen)) take(chosen);
}

void Articles::stockInWarehouses()
{
    if (!Rows.id()) return;
    GLOBALREQUEST = WarehouseGroup.hidden ? 0 : Request;
    Chosen chosen{.article = STANYWMAGAZYNACH()};
    if (chosen.article && ART.read(chosen.article) == 0 && mayChoose(chosen)) answer(chosen, false);
}

void Articles::cartons()
{
    if (sendBackUnlessAwaited()) return;
    static constexpr std::array<text, 4> kinds{"DH", "REM", "DM", "ZAM"};  // as the cartons' window numbers them
    auto kind = std::ranges::find(kinds, CLIP(caller.document.RODZAJ));
    bool known = kind != kinds.end();
    if (CROSS_KARTONY_BRW(known ? GoodsFor(kind - kinds.begin()) : GoodsFor::commercial, Rows.warehouse(),
                          known ? caller.document.ID_DOKUMENTU : ref())
        > 0)
        answer({}, false);
}

}
