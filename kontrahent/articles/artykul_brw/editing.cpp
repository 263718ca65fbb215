// Adding, changing, copying and deleting articles: rights, locks, slots and the log around the article's form.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/openhere.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/services/unsavedrows.hpp"

namespace article_list {
namespace {

constexpr byte copyRecord = 10;  // request
constexpr text mayNotEdit = "Brak uprawnień na edytowanie artykułów!", mayNotDelete = "Brak uprawnień na usuwanie artykułów!";
constexpr text deleteCall = "call HX_KartotekaZapisSkasuj('artykul', {}, {})";

byte runForm(byte request)
{
    GLOBALREQUEST = request;
    ARTYKUL_UPD();
    return GLOBALRESPONSE;
}

void unlock(ref article) { giveUpLock(sqlText("call HX_KartotekaSemaforPoloz('artykul', {}, {})", article, GLO::ID_UZYTKOWNIKA)); }

// 0 = failed, and the user was told.
ref duplicate(ref article, bool asGoods)
{
    auto made = tryOne<ref>("call HX_PowielArtykul({}, {}, {}, {})", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, article, asGoods);
    if (!made) MSG_OSTRZEZENIE(FILEERRORMSG());
    return made.value_or(0);
}

// The copy in ART takes over nothing that its author could not have given.
void dropForbidden()
{
    Artykul fresh;
    fresh.AKT_CEN_PRZY_DOSTAWIE = 1;
    fresh.ID_CENY_DOM = one<ref>("select ID_DOMYSLNEJ_CENY from KATEGORIA_ARTYKULU where ID_KATEGORII={}", ART.ID_KATEGORII);
    bringWithinRights(ART, fresh);
    if (ART.update()) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (!mayWrite("CENA_ARTYKULU", "CENA_NETTO", ART.ID_MAGAZYNU))
        runOrWarn("update CENA_ARTYKULU set CENA_NETTO=0, CENA_BRUTTO=0 where ID_ARTYKULU={}", ART.ID_ARTYKULU);
}

}

bool Articles::mayAdd() { return mayOrWarned("DArtyk", "Brak uprawnień na dodawanie artykułów!", Rows.warehouse()); }
bool Articles::mayEdit() { return mayOrWarned("EArtyk", mayNotEdit, Rows.warehouse()); }
bool Articles::mayEditMarked() { return permittedIn(warehousesOfArticles(markKind, Rows.id()), "EArtyk", mayNotEdit); }

byte Articles::beforeRequest(byte request)
{
    requested = Rows.id();
    if ((request == changeRecord || request == deleteRecord) && isOpenInAnotherWindow("ARTYKUL", requested)) return notifyLevel;
    if (!Slots.run(Hooks::actionOf(request), "1", requested)) return notifyLevel;
    if (request != changeRecord || !requested) return goOn;
    if (caller.takesStock()) return refuse("W trakcie robienia remanentu/bilansu nie można edytować artykułu!");
    if (!mayEdit()) return notifyLevel;
    bool locked = runOrWarn("call HX_KartotekaSemaforUstaw('artykul', {}, {}, {})", requested, GLO::ID_UZYTKOWNIKA, EditState::changed);
    return locked ? goOn : notifyLevel;
}

void Articles::runRequest()
{
    byte request = std::exchange(GLOBALREQUEST, 0);
    GLOBALRESPONSE = request == insertRecord ? insert() : request == changeRecord ? change() : remove();
}

void Articles::afterRequest(byte request, byte response)
{
    if (!ART_DRZEWKO_LOADED) Categories.load(Rows.warehouse());
    Marked.refresh();
    reread();
    Slots.afterRequest(request, response, requested);
}

byte Articles::insert()
{
    requested = 0;
    if (!mayAdd()) return cancelled;
    Categories.keepChoice();
    ART.clear();
    ART.SEMAFOR = GLO::ID_UZYTKOWNIKA;
    ART.FLAGA_STANU = EditState::added;
    ART.ID_MAGAZYNU = Rows.warehouse();
    ART.KOD_KRESKOWY = std::exchange(newCode, "");
    ART.AKT_CEN_PRZY_DOSTAWIE = 1;
    ART.MARZOWY = marginKind;
    if (runForm(insertRecord) != completed) return cancelled;
    const Artykul added = ART;
    requested = added.ID_ARTYKULU;
    unlock(requested);
    log(added, insertRecord);
    ART.read(requested);
    if (added.RODZAJ == "Opakowanie" && !added.ID_OPAKOWANIA_REF) offerPackagingGoods(requested);
    applySearch();  // before the list looks for the new row
    return completed;
}

void Articles::offerPackagingGoods(ref packaging)
{
    bool wanted = confirmed("Czy na podstawie definicji Opakowania utworzyć|Towar skojarzony (fakturowanie opakowań)?");
    ref goods = wanted ? duplicate(packaging, true) : ref();
    ART.read(goods ? goods : packaging);
}

byte Articles::change()
{
    ART.read(requested);  // now with its lock
    byte response = runForm(changeRecord);
    const Artykul changed = ART;
    unlock(requested);
    if (response == completed) log(changed, changeRecord);
    return response;
}

byte Articles::remove()
{
    const Artykul doomed = ART;
    Marked.refresh();
    if (!permittedIn(warehousesOfArticles(markKind, requested), "UArtyk", mayNotDelete)) return cancelled;
    if (Marked.count() > 0) return removeMarked();
    if (!confirmedFor("Czy usunąć bieżący artykuł?", subjectOf(doomed)) || !runOrWarn(deleteCall, requested, GLO::ID_UZYTKOWNIKA))
        return cancelled;
    log(doomed, deleteRecord);
    return completed;
}

byte Articles::removeMarked()
{
    if (!Marked.meant() || areOpenInAnotherWindow("ARTYKUL", markedSelect(markKind))) return cancelled;
    if (!confirmedFor("Czy usunąć wszystkie zaznaczone artykuły?",
                      subjectsOf("ARTYKUL", "ID_ARTYKULU in (" + markedSelect(markKind) + ")")))
        return cancelled;
    if (!EXECSQLWINASK(sqlText("call HX_KartotekaZapisSkasuj('artykul', #1#, {})", GLO::ID_UZYTKOWNIKA),
                       "Grupowe usuwanie zaznaczonych artykułów ...", "#2#",
                       "select ID_ARTYKULU, rtrim(NAZWA) || ' (' || rtrim(INDEKS_KATALOGOWY) || ')' from ARTYKUL"
                       " where ID_ARTYKULU in ("
                           + markedSelect(markKind) + ") order by ID_ARTYKULU",
                       "usuwanie artykułów"))
        return cancelled;
    Marked.clear();
    return completed;
}

void Articles::log(const Artykul& article, byte request)
{
    runOrWarn(call(HX_ZapiszDoLogu{.company = GLO::ID_FIRMY,
                                   .warehouse = Rows.warehouse(),
                                   .user = GLO::ID_UZYTKOWNIKA,
                                   .row = article.ID_ARTYKULU,
                                   .table = "ARTYKUL",
                                   .request = request,
                                   .label = CLIP(article.NAZWA) + "-" + CLIP(article.INDEKS_HANDLOWY)}));
}

void Articles::view()
{
    select(Rows);
    if (ref article = Rows.id();
        article && mayOrWarned("OArtyk", "Brak uprawnień na oglądanie artykułów!", Rows.warehouse()) && ART.read(article) == 0)
        runForm(viewRecord);
}

void Articles::copy()
{
    ref original = Rows.id();
    if (fromSlot || !original || !mayAdd()) return;
    ref made = duplicate(original, false);
    if (!made || ART.read(made)) return;
    dropForbidden();
    if (runForm(copyRecord) != completed) {
        runOrWarn(deleteCall, made, GLO::ID_UZYTKOWNIKA);
        return;
    }
    const Artykul added = ART;
    unlock(made);
    log(added, insertRecord);
    reread();
    Rows.showSaved(toValue(made));
}

}
