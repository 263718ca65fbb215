// What narrows the list: each filter is a named condition of its own.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "kontrahent/dictionaries/tradedwith.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"

namespace article_list {
namespace {

constexpr text byCriteria = "criteria", byText = "search", byKinds = "kinds", byPromotion = "promotion", byStock = "stock";
constexpr text bySubstitutes = "substitutes", byLinks = "links", byPrices = "prices", byTrade = "trade", byOrders = "orders";
constexpr byte allArticles = 2;  // after 0 not blocked, 1 blocked

// From one list to the next.
bool individualPricesWanted = false;
const OfUser individualPrices{individualPricesWanted};

struct Additional {
    text name, caption, icon;
};
constexpr Additional additional[] = {{bySubstitutes, "Filtr zamienni.", "filtr_zamiennikow"},
                                     {byLinks, "Filtr sprz. wiąz.", "sprzedaz_wiazana"},
                                     {byPrices, "Filtr cen indyw.", "filtr_ceny_ind"},
                                     {byTrade, "Filtr obr. handl.", "filtr_artykuly_z_obrotem"},
                                     {byOrders, "Filtr obr. zamów.", "filtr_wyp"}};

struct Promotion {
    text name, shown, condition;
};
constexpr Promotion promotions[] = {
    {"KasujWszystkieFiltry", "Kasuj filtry promocyjne", ""},
    {"PokazPromocje", "Pokaż promocji trwające", "{} between A.PROMOCJA_OD and A.PROMOCJA_DO"},
    {"PokazZakonczoneDzisiaj", "Pokaż promocje kończące się dzisiaj", "A.PROMOCJA_DO={}"},
    {"PokazZakonczone", "Pokaż promocje zakończone", "A.PROMOCJA_DO>0 and A.PROMOCJA_DO<{}"},
};

// Few matches are found once, in the order of the table, and named by their ids: in the list's order every page would jump
// through all articles for them. Many matches fill a page soon.
std::string containing(const std::string& sought, ref warehouse)
{
    constexpr int few = 1000;
    std::string ids = "0";
    Conditions any;
    any.joinedBy("or");
    for (text column : {"A.NAZWA", "A.NAZWA2", "A.INDEKS_KATALOGOWY", "A.INDEKS_HANDLOWY", "A.UWAGI", "A.OPIS"}) any.holds(column, sought);
    if (any.empty()) return "";
    auto found = tryRows<ref>(sqlText("select A.ID_ARTYKULU from ARTYKUL A where A.ID_MAGAZYNU={} and (", warehouse) + any.sql()
                              + sqlText(") order by A.ID_ARTYKULU limit {}", few + 1));
    if (found.failed || std::ssize(found) > few) return any.sql();
    for (auto [id] : found) ids += sqlText(",{}", id);
    return "A.ID_ARTYKULU in (" + ids + ")";
}

}

void Articles::restoreFilters()
{
    applyCriteria();
    criteriaLeft = servesDocuments && filtered(byCriteria);
    if (!filtered(byCriteria)) USTAWFA("");
    applyStock();
    Marked.narrowed = &Articles::widenForMarked;
}

void Articles::showFilters()
{
    static constexpr std::array blockedIcons{"kf_blokady", "kf_blokady_on", "kf_blokady_all"};
    POKAZ_ZABLOKOWANE.icon = blockedIcons[std::min(blockedState, allArticles)];
    FILTR.on = filtered(byCriteria);
    FILTR.icon = FILTR.on ? "filtryes" : "filtrno";
    FILTRCD.style.colour = filtered(byText) ? rgb(255, 0, 0) : noColour;
    anyPromotion = promotion != 0;
    OPISFILTRAB.hidden = true;
    for (const Additional& filter : additional) {
        if (!filtered(filter.name)) continue;
        OPISFILTRAB.hidden = false;
        OPISFILTRAB.caption = filter.caption;
        OPISFILTRAB.icon = filter.icon;
    }
}

void Articles::drop(std::initializer_list<text> names)
{
    for (text name : names) {
        Rows.setFilter("", name);
        if (name == byCriteria) criteriaWanted = false;
    }
    if (!filtered(bySubstitutes) && !filtered(byLinks)) Rows.reference = 0;
    select(Rows);
}

// Barcodes and the rights to prices and stock are those of the warehouse shown, which need not be the current one.
void Articles::applyCriteria()
{
    Rows.setFilter(articleCondition(Rows.warehouse(), !Rows.rights().stock), byCriteria);
    criteriaWanted = filtered(byCriteria);
}

// An article is sought for a document that a filter left from browsing hides. The next list has it again.
void Articles::giveWayToSought()
{
    if (!criteriaLeft || Rows.finds()) return;
    criteriaLeft = criteriaWanted = false;
    const std::string sought = Rows.typed();
    Rows.setFilter("", byCriteria);
    Rows.search(sought);
}

void Articles::followWarehouse()
{
    if (criteriaWanted) {
        applyCriteria();
        criteriaWanted = true;  // the rights here may have left nothing of them
    }
    applySearch();
}

void Articles::articleFilter()
{
    select(Rows);
    FILTRARTYKULU();
    criteriaLeft = false;
    if (std::exchange(GLOBALRESPONSE, 0) == completed) applyCriteria();
}

void Articles::savedFilter()
{
    select(Rows);
    std::string ofCurrentWarehouse;
    criteriaLeft = false;
    if (WYBIERZFILTRF8ZLISTY(ofCurrentWarehouse) == completed) applyCriteria();
}

void Articles::searchAnywhere()
{
    select(Rows);
    std::string typed = searched;
    if (SZUKAJGDZIEKOLWIEK(typed) != 1) return;
    searched = CLIP(typed);
    applySearch();
}

void Articles::applySearch() { Rows.setFilter(searched.empty() ? "" : containing(searched, Rows.warehouse()), byText); }

void Articles::nextBlockedState()
{
    blockedState = blockedState >= allArticles ? 0 : blockedState + 1;
    applyKinds();
}

void Articles::applyKinds()
{
    std::string blocked = blockedState < allArticles ? sqlText("A.ZABLOKOWANY={} and ", blockedState) : "";
    Rows.setFilter(blocked + sqlText("A.MARZOWY={}", marginKind), byKinds);
    select(Rows);
}

void Articles::promotionMenu()
{
    POPUPCLASS menu(*this);
    for (const Promotion& mode : promotions) {
        menu.ADDITEM(mode.shown, mode.name).checked = &mode == promotions + promotion;
        if (&mode == promotions) menu.separator();
    }
    select(Rows);
    const Promotion* chosen = std::ranges::find(promotions, menu.ASK(&Promotions), &Promotion::name);
    if (chosen != std::end(promotions)) promotion = byte(chosen - promotions);
}

// With every event, as the day may have changed.
void Articles::applyPromotion() { Rows.setFilter(promotion ? sqlText(promotions[promotion].condition, TODAY()) : "", byPromotion); }

void Articles::applyStock()
{
    Rows.setFilter(ART_STANYZEROWE_POKAZUJ ? availableCondition() : "", byStock);
    select(Rows);
}

void Articles::enteredOnly()
{
    if (!groupEntry) return;
    ART_STANYZEROWE_POKAZUJ = !ART_STANYZEROWE_POKAZUJ;
    Rows.setFilter(ART_STANYZEROWE_POKAZUJ ? "A.ID_ARTYKULU in (" + markedSelect(quantityKind) + " and ILOSC>0)" : "", byStock);
}

void Articles::configureStock()
{
    if (KONFFILTRSTANOW0() == 1) applyStock();
    select(Rows);
}

// `related` selects the ids of the others for an article.
void Articles::showRelated(text name, ref article, text related)
{
    drop({bySubstitutes, byLinks, byPrices, byTrade, byOrders, byCriteria});
    Rows.setFilter(sqlText("A.ID_ARTYKULU in (select {} union ", article) + sqlText(related, article) + ")", name);
    Rows.reference = article;
    Rows.search("");
    Categories.selectAll();
    Rows.reload();
    Rows.locate(article);
}

void Articles::substitutesOf(ref article)
{
    showRelated(bySubstitutes, article, "select ID_ZAMIENNIKA from ZAMIENNIK where ID_ARTYKULU={}");
}

ref Articles::substituted() const { return filtered(bySubstitutes) ? Rows.reference : ref(); }

void Articles::substitutes()
{
    if (ref article = Rows.id()) substitutesOf(article);
}

void Articles::linked()
{
    if (ref article = Rows.id()) showRelated(byLinks, article, "select ID_ARTYKULU_WIAZ from ARTYKUL_WIAZANY where ID_ARTYKULU={}");
}

std::string Articles::contractorPrices() const
{
    return sqlText("ID_KONTRAHENTA={}", caller.contractor) + caller.bySide(" and SPRZEDAZ_ZAKUP=0", " and SPRZEDAZ_ZAKUP=1");
}

void Articles::individualPrices()
{
    if (!caller.contractor) return;
    drop({bySubstitutes, byLinks, byTrade, byOrders});
    const Conditions priced =
        Conditions().add(contractorPrices()).begins("NAZWA_ARTYKULU", individualName).begins("INDEKS", individualIndex);
    Rows.setFilter("A.ID_ARTYKULU in (select ID_ARTYKULU from CENNIK_KONTRAHENTA where " + priced.sql() + ")", byPrices);
    individualPricesWanted = true;
}

void Articles::searchIndividualPrices()
{
    select(Rows);
    std::string name = individualName, index = individualIndex;
    if (!filtered(byPrices) || SZUKAJCENNIKINDYWIDUALNY(name, index) != 1) return;
    individualName = CLIP(name);
    individualIndex = CLIP(index);
    individualPrices();
}

void Articles::tradeTurnover()
{
    if (!caller.contractor || caller.wholeCompany == Caller::order) return;
    drop({bySubstitutes, byPrices, byOrders});
    Rows.setFilter(tradedWith(sqlText("={}", caller.contractor), caller.bySide("R", "P")), byTrade);
}

void Articles::orderTurnover()
{
    if (!caller.contractor) return;
    drop({bySubstitutes, byPrices, byTrade});
    constexpr int few = 30'000;  // who orders the same again and again has many positions of few articles
    Conditions ordered;
    ordered.add("z.ID_KONTRAHENTA={}" + caller.bySide(" and z.TYP=Zamowienie::fromCustomer", " and z.TYP=Zamowienie::toSupplier"),
                caller.contractor);
    Rows.setFilter(Conditions()
                       .linked("A.ID_ARTYKULU",
                               "select p.ID_ARTYKULU from ZAMOWIENIE z cross join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA=z.ID_ZAMOWIENIA",
                               ordered, few)
                       .sql(),
                   byOrders);
}

// The list may have served another contractor's document before.
void Articles::followContractor()
{
    Lower.showContractor(caller.contractor, contractorPrices());
    bool trade = filtered(byTrade), orders = filtered(byOrders), links = filtered(byLinks);
    drop({byPrices, byTrade, byOrders});
    if (trade) tradeTurnover();
    else if (orders) orderTurnover();
    else if (individualPricesWanted && !links) individualPrices();
}

void Articles::widenForMarked()
{
    clearArticleFilter();
    Categories.selectAll();
}

void Articles::clearMenu()
{
    POPUPCLASS menu(*this);
    menu.add("Kasuj wszystkie filtry <Ctrl+F10>", &Articles::clearAll);
    menu.separator();
    menu.add("Kasuj filtr artykułu <Ctrl+F8>", &Articles::clearArticleFilter);
    menu.add("Kasuj filtr gdziekolwiek <Ctrl+F9>", &Articles::clearSearch);
    menu.add("Kasuj filtr zamienników <Ctrl+F4>", &Articles::clearSubstitutes);
    menu.add("Kasuj filtr sprzedaży wiązanej <Ctrl+Shift+F4>", &Articles::clearLinked);
    if (caller.contractor) {
        menu.add("Kasuj filtr art. z cenami ind. <Ctrl+F3>", &Articles::clearIndividualPrices);
        menu.add("Kasuj filtr art. z obrotem handlowym <Ctrl+Shift+H>", &Articles::clearTurnover);
        menu.add("Kasuj filtr art. zamawianych <Ctrl+Shift+Z>", &Articles::clearTurnover);
    }
    menu.ASK(&FILTRDROP);
    select(Rows);
}

void Articles::clearAll()
{
    clearArticleFilter();
    clearSearch();
    clearIndividualPrices();
    drop({bySubstitutes, byLinks, byTrade, byOrders, byStock});
    Labels.clearFilter();
    ART_STANYZEROWE_POKAZUJ = 0;
    Rows.search("");
}

void Articles::clearArticleFilter()
{
    drop({byCriteria});
    USTAWFA("");
}

void Articles::clearSearch()
{
    drop({byText});
    searched.clear();
}

void Articles::clearSubstitutes() { drop({bySubstitutes}); }

void Articles::clearLinked() { drop({byLinks}); }

void Articles::clearIndividualPrices()
{
    drop({byPrices});
    individualPricesWanted = false;
}

void Articles::clearTurnover() { drop({byTrade, byOrders}); }

}
