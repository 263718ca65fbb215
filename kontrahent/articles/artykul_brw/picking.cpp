// Choosing an article, by hand or by its code, and answering the document form that waits for it.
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

constexpr auto goneOrLocked = "Artykuł został usunięty lub zablokowany przez innego użytkownika!";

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
    take(Rows.id());
}

void Articles::take(ref article)
{
    if (mayChoose(article)) answer(article, Marked.count() == 0);
    else GLO::IDPOZDOSTAWY = 0;  // a delivery of the refused article must not reach the next position
}

bool Articles::mayChoose(ref article)
{
    if (Request != selectRecord) return false;
    if (caller.wholeCompany == Caller::commercial && !may("DDokMag", Rows.warehouse()))
        return warned(withMissingRight("Dodanie artykułu na dokument handlowy wiąże się z utworzeniem dokumentu magazynowego.|"
                                       "Użytkownik nie ma uprawnień na dodawanie dokumentów magazynowych w magazynie "
                                           + warehouseName + "!",
                                       "DDokMag"));
    Marked.refresh();
    if (Marked.count() > 0) return mayChooseMarked();
    if (!article) return false;
    // As it is now: the row on the screen may be hours old.
    if (ART.read(article)) return warned(goneOrLocked);
    const Artykul chosen = ART;
    if (!Rows.agreesWithLocator() || !mayChooseOne(chosen)) return false;
    if (caller.trades() || caller.issues()) handOverCode(article);
    GLO::ARTYKUL_RESPONSE = "";
    return true;
}

bool Articles::mayChooseMarked()
{
    const std::string highlighted = Rows.empty() || Marked.marked(Rows.id()) ? "" : "||Podświetlony nie jest zaznaczony: " + subjectOf(ART);
    if (!confirmedFor(caller.word.empty() ? "Czy wybrać zaznaczony asortyment?" : "Czy wprowadzić zaznaczony asortyment na dokument?",
                      subjectsOf("ARTYKUL", "ID_ARTYKULU in (" + markedSelect(markKind) + ")") + highlighted))
        return false;
    GLO::ARTYKUL_RESPONSE =
        sqlText("id_artykulu in (select id from zaznaczone where uzycie={} and id_sesji={})", markKind, GLO::ID_UZYTKOWNIKA);
    return true;
}

bool Articles::mayChooseOne(const Artykul& article)
{
    if (article.POKAZUJ_OSTRZEZENIE && OSTRZEZENIE(1, article.ID_ARTYKULU) == 0) return false;
    if (article.SEMAFOR) return warned(caller.takesStock() ? "Artykuł został zablokowany na arkuszu remanentu/bilansu!" : goneOrLocked);
    if (article.ZABLOKOWANY == 1 && (caller.trades() || caller.issues())) return warned("Obrót artykułem został zablokowany!");
    if (caller.issues() && (!deliveryKnown(article) || substitutesWanted(article))) return false;
    if (caller.word == "Przecena") return warned("Proszę zaznaczyć asortymenty, dla których chcesz wykonać przecenę!");
    return true;
}

bool Articles::deliveryKnown(const Artykul& article)
{
    if (article.WYMUSZAJ_DOSTAWY != 1 || GLO::IDPOZDOSTAWY || article.STAN <= article.ZAREZERWOWANO) return true;
    ART = article;
    DOSTAWYARTYKULU(GLO::DATADOSTAWY);
    return GLOBALRESPONSE == completed && GLO::IDPOZDOSTAWY;
}

bool Articles::substitutesWanted(const Artykul& article)
{
    if (Decimal<6>(article.STAN - article.ZAREZERWOWANO - article.ILOSC_EDYTOWANA) > 0 || !settingIs("s", "ObslZam")) return false;
    if (!one<bool>("select 1 from ZAMIENNIK where ID_ARTYKULU={}", article.ID_ARTYKULU)) return false;
    if (!confirmed("Wybrano artykuł z zerowym stanem.|Czy zaproponować zamienniki?")) return false;
    substitutesOf(article.ID_ARTYKULU);
    return true;
}

void Articles::handOverCode(ref article)
{
    // The code of an article that was refused says nothing about the one chosen in its place.
    CodeMatch match = code.article == article ? code : CodeMatch{};
    code = {};
    if (match.article) {
        GLO::ID_JEDNOSTKI_KRES = match.unit;
        GLO::OPIS_KRES = match.described;
        GLO::KOD_KRES = match.barcode;
    }
    if (ref original = substituted(); original && original != article)
        match.quantity = one<decimal>("select ILOSC from ZAMIENNIK where ID_ARTYKULU={} and ID_ZAMIENNIKA={}", original, article);
    GLO::N_ILOSC_KRES = double(match.quantity);
    GLO::N_CENA_KRES = match.amount;
}

void Articles::answer(ref article, bool staysOpen)
{
    bool awaited = servesDocuments && GLO::ARTYKUL_CALL_THREAD == caller.thread;
    timer(0);
    if (awaited) {
        GLO::ID_REK_REQUEST = article;
        GLO::ARTYKUL_GLOBALRESPONSE = completed;
        ::post(Event::Chosen, caller.thread);
    }
    if (awaited && staysOpen) {
        tellViewer("Ukryj");
        GETTHREADBARCODE();  // until the next request scans belong to the form
        minimised = true;
        return;
    }
    answered = article;
    finish(completed);
}

void Articles::serveAgain()
{
    if (!servesDocuments) return;
    caller = Caller::take();
    if (!Rows.intuitive() || settingIs("u", "FiltrArtIntuicyjne", "Kasuj")) Rows.search("");
    takeCaller();
    Marked.clear();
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
    std::optional<CodeMatch> found = lookUpCode(Rows.warehouse(), typed);
    if (!found) return;
    code = *found;
    if (!code.article) {
        display().beep(150, 16);
        if (!confirmed("Nie znaleziono artykułu!|Czy dodać nowy?") || !Buttons.Insert.usable()) return;
        newCode = typed;
        Rows.Ask(insertRecord);
        return newCode.clear();
    }
    Rows.search("");
    bool inside = Rows.locate(code.article);
    if (!inside && caller.word.empty()) return MSG_OSTRZEZENIE("Znaleziono artykuł poza zakresem filtrowania!");
    if (!inside && !confirmed("Znaleziono artykuł poza zakresem filtrowania!|Czy kontynuować wprowadzanie artykuły na dokument?")) return;
    if (!caller.word.empty()) take(code.article);
}

void Articles::chooseDelivery()
{
    select(Rows);
    ref article = Rows.id();
    if (!article) return;
    DOSTAWYARTYKULU(GLO::DATADOSTAWY);
    if (GLOBALRESPONSE == completed && GLO::IDPOZDOSTAWY) take(article);
}

void Articles::stockInWarehouses()
{
    if (!Rows.id()) return;
    GLOBALREQUEST = WarehouseGroup.hidden ? 0 : Request;
    ref article = STANYWMAGAZYNACH();
    if (article && ART.read(article) == 0 && mayChoose(article)) answer(article, false);
}

void Articles::cartons()
{
    static constexpr std::array<text, 4> kinds{"DH", "REM", "DM", "ZAM"};  // as the cartons' window numbers them
    auto kind = std::ranges::find(kinds, CLIP(caller.document.RODZAJ));
    bool known = kind != kinds.end();
    if (CROSS_KARTONY_BRW(known ? GoodsFor(kind - kinds.begin()) : GoodsFor::commercial, Rows.warehouse(),
                          known ? caller.document.ID_DOKUMENTU : ref())
        > 0)
        answer(0, false);
}

}
