// Opening and closing, the warehouse, and what follows the highlight.
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"
#include "platform/tables/magazyn.hpp"

namespace article_list {
namespace {

constexpr int restBeforeDetails = 10;  // hundredths of a second

Caller::Document documentNamed(text context)
{
    if (context == "ArtykułNaDH") return Caller::commercial;
    if (context == "ArtykułSelDH") return Caller::selection;
    return context == "ArtykułNaZam" ? Caller::order : Caller::none;
}

}

Caller Caller::take(bool servesDocuments)
{
    const ArticleRequest asked = servesDocuments && articleAwaited ? *articleAwaited : ArticleRequest::take();
    Caller taken{.thread = GLO::ARTYKUL_CALL_THREAD,
                 .word = asked.word,
                 .condition = asked.condition,
                 .document = std::exchange(GLO::DOKUMENTGRUPA, {}),
                 .contractor = asked.contractor};
    if (!taken.word.empty()) taken.margin = taken.word.ends_with('M');
    if (taken.margin == 1) taken.word.pop_back();
    taken.wholeCompany = documentNamed(taken.condition);
    if (taken.wholeCompany) taken.condition.clear();
    for (ref wanted : {ART.ID_ARTYKULU, std::exchange(GLO::ID_ARTYKULU_WSKAZANEGO, 0), std::exchange(GLO::ID_REK_REQUEST, 0)})
        if (wanted) taken.article = wanted;
    GLO::ARTYKUL_RESPONSE = "";
    return taken;
}

Articles::Articles(bool servesDocuments)
    : WINDOWMANAGER(articleListKey, "Artykuły"), servesDocuments(servesDocuments), caller(Caller::take(servesDocuments))
{
    title += servesDocuments ? " - wybór na dokument" : Request == selectRecord ? " - wybór" : " - przeglądanie";
    help("kar_tow.htm");
    takesScans(&Articles::lookUp);
    if (Request != selectRecord) registeredAs("Artyk");
    FirstField = &Rows;
    Rows.before = &Articles::beforeRequest;
    Rows.after = &Articles::afterRequest;
    Rows.changed = &Articles::highlightMoved;
    Rows.chosen = &Articles::enter;
    Buttons.Select.accepted = &Articles::choose;
    Buttons.View.accepted = &Articles::view;
    Buttons.View.hidden = false;
    Buttons.needRows({&Attachments});
    Lower.Preview.accepted = &Articles::showPictures;
    layout(column(row(Sort, FILTR, SavedFilters, FILTRCD, FILTRKK, POKAZ_ZABLOKOWANE, POKAZ_MARZOWE, Promotions, InStock, KONFIGB,
                      FILTRKASUJ, FILTRDROP, Refresh, stretch(), group(WarehouseGroup, row(NAZWA_MAG, OtherWarehouse))),
                  beside(VSPLIT, Categories, above(HSPLIT, Rows, Lower)),
                  row(Marked, OPISFILTRAB, stretch(), HISTORIA, DOSTAWY, Attachments, Operations, Lower.Tables.Edit), Buttons));
}

byte Articles::Init()
{
    if (!mayOpenArticles()) return notifyLevel;
    ART_STANYZEROWE_POKAZUJ = 0;  // another user may have left it on
    remember("stany_zerowe", ART_STANYZEROWE_POKAZUJ);
    remember("zablokowane", blockedState);
    if (!caller.margin) remember("marzowe", marginKind);
    if (servesDocuments) remember("wpisuj_grupowo", groupEntry);
    offerOperations();
    return WINDOWMANAGER::Init();
}

void Articles::Open()
{
    WINDOWMANAGER::Open();
    takeCaller();
    restoreFilters();
    showGroupEntry();
    bindKeys();
    buildMenu();
    if (!caller.article || !Rows.locate(caller.article)) Rows.first();
    followHighlight();
    if (POBIERZPARAMETROKNA(parameters, "pokazuj_zdjecie") == "Tak") post(&Articles::showPictures);
    GLO::BRWOPENING = 0;
}

void Articles::takeCaller()
{
    bool mayChange = caller.wholeCompany && may("Mag");
    WarehouseGroup.hidden = !caller.wholeCompany;
    OtherWarehouse.disabled = !mayChange;
    code = {};
    Rows.stocktaking = caller.takesStock();
    Rows.setFilter(caller.condition, "caller");
    marginKind = caller.margin.value_or(marginKind);
    applyKinds();
    clearSubstitutes();
    followContractor();
    showWarehouse(mayChange && GLO::ID_MAGAZYNU_LAST ? GLO::ID_MAGAZYNU_LAST : GLO::ID_MAGAZYNU);
    if (restStockSwitch(caller.wantsWhatRanOut())) applyStock();
}

// A delivery brings what has run out, so what was hidden for browsing and selling is offered to it.
// True = it has changed.
bool Articles::restStockSwitch(bool rests)
{
    if (std::exchange(stockSwitchRests, rests) == rests) return false;
    std::swap(ART_STANYZEROWE_POKAZUJ, otherStockSwitch);
    return true;
}

void Articles::showWarehouse(ref warehouse)
{
    ArticleRights rights(warehouse);
    if (caller.word == "Remanent") rights.stock &= may("RemPodgladStanuPrzed", warehouse);
    if (caller.word == "Bilans") rights.stock &= may("BilPodgladStanuPrzed", warehouse);
    warehouseName = one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse);
    Rows.show(warehouse, rights);
    followWarehouse();
    Lower.applyRights();
    Categories.load(warehouse);
    DOSTAWY.forbidden = lacking("ArtykDostawy", warehouse);
    HISTORIA.forbidden = lacking("ArtykHist", warehouse);
}

void Articles::chooseWarehouse()
{
    select(Rows);
    MAG.read(Rows.warehouse());
    if (!pickWorkingWarehouse("Sprzedaż zabroniona.")) return;
    if (MAG.ID_MAGAZYNU == Rows.warehouse()) return;
    GLO::ID_MAGAZYNU_LAST = MAG.ID_MAGAZYNU;
    showWarehouse(MAG.ID_MAGAZYNU);
    Rows.first();
    followHighlight();
}

void Articles::Reset()
{
    Rows.searchOnEnter = Rows.intuitive() && Rows.sortedBy(ART.NAZWA) && settingIs("u", "PotwArtIntuicyjne", "Z potwierdzeniem");
    applyPromotion();
    giveWayToSought();
    showFilters();
}

void Articles::refresh()
{
    ART_DRZEWKO_LOADED = 0;
    Categories.load(Rows.warehouse());
    reread();
    select(Rows);
}

// After articles were changed.
void Articles::reread()
{
    applySearch();
    Rows.reload();
    followHighlight();
}

byte Articles::Kill()
{
    closeViewer();
    if (Opened) POKAZSTATUSDOK("Artykuł");
    restStockSwitch(false);
    byte result = WINDOWMANAGER::Kill();
    // The chosen article need not be the highlighted one.
    if (answered && (!*answered || ART.read(*answered))) ART.clear();
    GLO::ID_MAGAZYNU_LAST = 0;
    GLO::BRWOPENING = 0;
    if (!servesDocuments) return result;
    // The answer stays in the shared values: the form may get its turn only after this thread has ended.
    if (GLO::ARTYKUL_CALL_THREAD == caller.thread) ::post(Event::ListClosed, caller.thread);
    GLO::ARTYKUL_THREAD = 0;
    return result;
}

byte Articles::TakeWindowEvent()
{
    if (event() == Event::GainedFocus && minimised) return goOn;  // left over from a question; the form has the scanner
    byte result = WINDOWMANAGER::TakeWindowEvent();
    switch (event()) {
    case Event::Chosen: serveAgain(); break;
    case Event::GainedFocus: tellViewer("Pokaż"); break;
    case Event::LostFocus: tellViewer("Ukryj"); break;
    case Event::Reload:  // from the viewer: the article before
    case Event::Next:
        toFront();
        Rows.move(event() == Event::Next ? 1 : -1);
        break;
    case Event::ViewerClosed:
        toFront();
        viewer = 0;
        reread();
        break;
    default: break;
    }
    return result;
}

// The user's first request closes the viewer only; another thread that waits for the list's end asks just once.
byte Articles::TakeCloseEvent()
{
    bool stays = running(viewer) && !answered && message().window != 0;
    closeViewer();
    return stays ? notifyLevel : goOn;
}

void Articles::highlightMoved()
{
    if (Rows.id() != code.article) code = {};  // who comes back to that article does so without its code
    showStatus();
    if (!GLO::TRWAODCZYTZDJECIA && !ART.INDEKS_KATALOGOWY.blank()) tellViewer(ART.INDEKS_KATALOGOWY);
    timer(restBeforeDetails, &Articles::followHighlight);
}

void Articles::followHighlight()
{
    timer(0);
    Rows.UpdateViewRecord();
    Lower.show(ART);
}

void Articles::showStatus(bool label)
{
    if (label) POKAZSTATUSDOK("1" + ETYD.NAZWA);
    else POKAZSTATUSDOK("Artykuł", ART.SEMAFOR, ART.FLAGA_STANU);
}

void Articles::showPictures()
{
    ref article = Rows.id();
    if (article && !running(viewer)) viewer = start([article, list = THREAD()] { ZDJECIA_VIEWER(picturesTable, article, list); });
}

// The command travels with the event, so that the next list cannot take it for its caller's condition.
void Articles::tellViewer(text command)
{
    if (!running(viewer)) return;
    auto context = std::exchange(GLO::KONTEKST, command);
    ::post(Event::Scanned, viewer);
    GLO::KONTEKST = context;
}

void Articles::closeViewer()
{
    tellViewer("Zamknij");
    viewer = 0;
}

}

std::optional<ArticleRequest> articleAwaited;
std::optional<Chosen> answerOfArticleList;

ArticleRequest ArticleRequest::take()
{
    return {.condition = CLIP(std::exchange(GLO::KONTEKST, "")),
            .word = CLIP(std::exchange(GLO::KONTEKST_ARTYKULU, "")),
            .contractor = std::exchange(PARAMETRYRPORTUG, {}).ID};
}

void ARTYKUL_BRW()
{
    bool servesDocuments = GLO::ARTYKUL_CALL_THREAD > 0 && GLO::ARTYKUL_THREAD == THREAD();
    if (servesDocuments) GLOBALREQUEST = selectRecord;
    article_list::Articles{servesDocuments}.Run();
}
