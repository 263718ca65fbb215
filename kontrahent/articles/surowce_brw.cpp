// The short list of articles from which the forms of other registers pick.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/articlelist.hpp"
#include "kontrahent/articles/categorypane.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/articlecriteria.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/magazyn.hpp"
#include "platform/tables/produkt_wariant.hpp"
#include <utility>

namespace {

constexpr text byCriteria = "criteria", byStock = "stock", byMode = "mode", byPriceList = "priceList";
constexpr int32 markKind = MarkKind::selectedArticles;

struct Selection {
    text word, heading, title, condition;
};
constexpr Selection rawMaterials{"", "Kartoteka surowców", "Surowce", ""};
constexpr Selection selections[] = {
    {"Produkt", "Kartoteka produktów", "Produkty", "A.RODZAJ='Produkt'"},
    {"Artykuł", "Kartoteka artykułów", "Artykuły", ""},
    {"Opakowa", "Kartoteka opakowań", "Opakowania referencyjne", "A.RODZAJ='Opakowanie'"},
    {"Wiazana", "Kartoteka asortymentu", "Asortyment powiązany", "A.RODZAJ in ('Towar','Materiał','Produkt','Usługa')"},
    {"Skojarz", "Kartoteka towarów", "Towary skojarzone", "A.RODZAJ='Towar'"},
    {"Serwis", "Kartoteka urządzeń", "Urządzenia", ""},
};
constexpr const Selection& products = selections[0];

const Selection& selectionOf(text context)
{
    constexpr std::size_t significant = 7;  // characters
    const Selection* found = std::ranges::find(selections, CLIP(cut(context, significant)), &Selection::word);
    return found == std::end(selections) ? rawMaterials : *found;
}

// `priceList` is "owner and side", both numbers; the side is 0 for sale, 1 for purchase.
std::string notPricedYet(text context, const std::string& priceList)
{
    constexpr text joint = " and ";
    std::size_t at = priceList.find(joint);
    if (at == std::string::npos) return "";
    ref owner = numberOf(priceList.substr(0, at));
    int32 side = int32(numberOf(priceList.substr(at + joint.size())));
    if (context == "Artykuł dla kontrahenta")
        return sqlText("A.ID_ARTYKULU not in (select isnull(ID_ARTYKULU,0) from CENNIK_KONTRAHENTA"
                       " where ID_KONTRAHENTA={} and SPRZEDAZ_ZAKUP={})",
                       owner, side);
    if (context == "Artykuł dla grupy")
        return sqlText("A.ID_ARTYKULU not in (select isnull(ID_ARTYKULU,0) from CENNIK_INDYWIDUALNY"
                       " where ID_GRUPY={} and SPRZEDAZ_ZAKUP={})",
                       owner, side);
    return "";
}

class Surowce final : public WINDOWMANAGER {
public:
    explicit Surowce(ref warehouse) : WINDOWMANAGER("Surowce_Brw", ""), firstWarehouse(warehouse > 0 ? warehouse : GLO::ID_MAGAZYNU)
    {
        parameters = articleListKey;
        help("kar_tow.htm");
        takesScans(&Surowce::takeScan);
        FirstField = &Rows;
        Rows.shorten();
        Buttons.Select.caption = "Wybierz";
        Buttons.Select.accepted = &Surowce::choose;
        if (Request == selectRecord) Rows.chosen = &Surowce::choose;
        Buttons.needRows({&WARIANTY});
        Marked.active = !priceList.empty();
        Marked.changed = &Surowce::unmarkLocked;
        Rows.columns.front().forbidden = !Marked.active;
        WARIANTY.disabled = &mode != &products;
        WarehouseGroup.disabled = context == "Produkt";
        WarehouseGroup.hidden = !context.empty() && context != "Produkcja" && context != "Produkt";
        layout(column(row(Sort, InStock, KONFIGB, FILTR, FILTRKASUJ, FILTRDROP, Refresh, stretch(),
                          group(WarehouseGroup, row(stretch(), NAZWA_MAG, BUTTONM))),
                      beside(VSPLIT, Categories, column(row(Heading, stretch(), Marked), Rows)),
                      row(Buttons.Select, WARIANTY, stretch(), Buttons.Close)));
    }
private:
    byte Init() override { return mayOpenArticles() ? WINDOWMANAGER::Init() : notifyLevel; }
    void Open() override
    {
        WINDOWMANAGER::Open();
        Rows.setFilter("A.FLAGA_STANU<>EditState::added");  // not those that somebody is only adding
        Rows.setFilter(mode.condition, byMode);
        Rows.setFilter(notPricedYet(context, priceList), byPriceList);
        applyStock();
        showWarehouse(firstWarehouse);
        title = std::string(mode.title) + (WarehouseGroup.hidden ? " w magazynie " + warehouseName : "");
        if (!entryArticle || !Rows.locate(entryArticle)) Rows.first();
        onKey(Key::F11, &Surowce::askForCode);
        Rows.onKey(Key::Ctrl + Key::F8, &Surowce::clearCriteria);
        buildMenu();
    }
    void Reset() override
    {
        Rows.searchOnEnter = Rows.intuitive() && settingIs("u", "PotwArtIntuicyjne", "Z potwierdzeniem");
        FILTR.on = !Rows.filter(byCriteria).empty();
        FILTR.icon = FILTR.on ? "filtryes" : "filtrno";
    }
    byte TakeFieldEvent() override
    {
        bool idleSpace = is(Rows) && event() == Event::Alert && keyCode() == Key::Space && !Marked.active && Rows.typed().empty();
        if (!idleSpace) return WINDOWMANAGER::TakeFieldEvent();
        Rows.move(1);
        return notifyLevel;
    }
    byte Kill() override
    {
        GLO::KONTEKST = "";
        return WINDOWMANAGER::Kill();
    }

    void buildMenu()
    {
        constexpr int inner = 2;
        POPUPCLASS& menu = Rows.Popup;
        menu.clear();
        if (Marked.active) Marked.addItems(menu);
        menu.separator();
        menu.add(Buttons.Select);
        menu.separator();
        menu.add(FILTR, "Filtr artykułu <F8>");
        menu.add("Kasuj filtr", {}, "kasuj_filtry");
        addClearings(menu, inner);
        menu.separator();
        menu.add(
            "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows); }, "export");
        menu.add(
            "Konfiguracja kolumn", [this] { configureColumns(Rows, "KonfKolArtyk"); }, "_konfkol");
    }

    // --- Warehouse
    void showWarehouse(ref warehouse)
    {
        warehouseName = one<std::string>("select nazwa from magazyn with (nolock) where id_magazynu={}", warehouse);
        Rows.show(warehouse, ArticleRights(warehouse));
        applyCriteria();
        refresh();
    }
    void refresh()
    {
        ART_DRZEWKO_LOADED = 0;
        Categories.load(Rows.warehouse());
        Rows.reload();
        select(Rows);
    }
    void chooseWarehouse()
    {
        select(Rows);
        MAG.read(Rows.warehouse());
        if (!picked(MAGAZYN_BRW, GLO::ID_FIRMY) || MAG.ID_MAGAZYNU == Rows.warehouse()) return;
        showWarehouse(MAG.ID_MAGAZYNU);
        Categories.selectAll();
        Rows.first();
    }

    // --- Filters
    void applyCriteria() { Rows.setFilter(articleCondition(Rows.warehouse()), byCriteria); }
    void applyStock()
    {
        Rows.setFilter(ART_STANYZEROWE_POKAZUJ ? availableCondition() : "", byStock);
        select(Rows);
    }
    void configureStock()
    {
        select(Rows);
        if (KONFFILTRSTANOW0() == 1) applyStock();
    }
    void editCriteria()
    {
        select(Rows);
        FILTRARTYKULU();
        if (std::exchange(GLOBALRESPONSE, 0) == completed) applyCriteria();
    }
    void clearCriteria()
    {
        FA = {};
        applyCriteria();
    }
    void clearAll()
    {
        clearCriteria();
        ART_STANYZEROWE_POKAZUJ = 0;
        applyStock();
        Rows.search("");
    }
    void addClearings(POPUPCLASS& menu, int level)
    {
        menu.add("Kasuj wszystkie filtry <Ctrl+F10>", &Surowce::clearAll, "", level);
        menu.separator(level);
        menu.add("Kasuj filtr artykułu <Ctrl+F8>", &Surowce::clearCriteria, "", level);
    }
    void clearMenu()
    {
        POPUPCLASS menu(*this);
        addClearings(menu, 1);
        menu.ASK(&FILTRDROP);
        select(Rows);
    }

    // --- Marks. One rule for a single mark, for all and for an inversion.
    void unmarkLocked()
    {
        if (!one<bool>("select top 1 1 from ARTYKUL where SEMAFOR>0 and ID_ARTYKULU in (" + markedSelect(markKind) + ")")) return;
        if (!runOrWarn("delete from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID in (select ID_ARTYKULU from ARTYKUL where SEMAFOR>0)",
                       markKind, GLO::ID_UZYTKOWNIKA))
            return;
        Marked.refresh();
        MSG_OSTRZEZENIE(goneOrLocked());
    }

    // --- Choosing
    void choose()
    {
        if (acceptTyped() || !(Rows.asksAboutMiss() || Rows.findsOrBeeps())) return;
        select(Rows);
        ref id = Rows.id();
        if (!id) return;
        // As it is now: the row on the screen may be hours old.
        if (ART2.read(id) || (ART2.SEMAFOR && ART2.SEMAFOR != GLO::ID_UZYTKOWNIKA)) return MSG_OSTRZEZENIE(goneOrLocked(ART2.SEMAFOR));
        const Artykul article = ART2;
        if (!Rows.intuitive() && !Rows.agreesWithLocator()) return;
        if (article.POKAZUJ_OSTRZEZENIE && OSTRZEZENIE(1, id) == 0) return;
        if (&mode == &products) {
            GLO::ARTYKUL_RESPONSE = one<std::string>("select top 1 id_wariantu from produkt_wariant"
                                                     " where id_artykulu={} and domyslny=1 and zablokowany=0",
                                                     article.ID_ARTYKULU_PROD);
            if (GLO::ARTYKUL_RESPONSE.blank()) return MSG_OSTRZEZENIE("Brak domyślnego wariantu produktu!");
        }
        if (Marked.active && Marked.count() > 0) GLO::ARTYKUL_RESPONSE = "Artykuły zaznaczone";
        Rows.pick();
    }
    void chooseVariant()
    {
        select(Rows);
        if (!Rows.id()) return;
        if (!picked(DEFINICJAWARIANTOWPRODUKTU, selectRecord, ART2.ID_ARTYKULU_PROD)) return;
        GLO::ARTYKUL_RESPONSE = textOf(toValue(PROW.ID_WARIANTU));
        Rows.pick();
    }

    // --- Codes
    // false = no article has the code; anything else the user has been told.
    bool lookUp(text code)
    {
        const std::optional<Chosen> found = lookUpCode(Rows.warehouse(), code, CodeSearch::whole);
        if (!found) return true;
        if (!found->article) return false;
        Rows.search("");
        if (!Rows.locate(found->article)) MSG_OSTRZEZENIE("Znaleziono artykuł poza zakresem filtrowania!");
        return true;
    }
    void askForCode()
    {
        select(Rows);
        std::string code;
        if (OKNOKODUKRESKOWEGO(code, 1) == 1 && !lookUp(code))
            MSG_OSTRZEZENIE("Artykuł o wprowadzonym kodzie kreskowym " + CLIP(code) + " nie został znaleziony!");
    }
    void takeScan(text scanned)
    {
        select(Rows);
        std::string code(scanned);
        while (!lookUp(code))
            if (OKNOKODUKRESKOWEGO(code, 0) != 1) return;
    }

    const ref firstWarehouse, entryArticle = ART2.ID_ARTYKULU;
    const std::string context = CLIP(std::exchange(GLO::KONTEKST, "")), priceList = CLIP(std::exchange(GLO::KONTEKST_ARTYKULU, ""));
    const Selection& mode = selectionOf(context);
    std::string warehouseName;

    ArticleList Rows{*this, ART2};
    ListButtons Buttons{*this, Rows};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, markKind, "artykułów"};
    CategoryPane Categories{*this, Rows, CategoryPane::Use::selection};
    Splitter VSPLIT{*this, 240, "split"};
    Label Heading{*this, mode.heading, {.bold = true}};
    Check InStock{
        *this,
        "",
        ART_STANYZEROWE_POKAZUJ,
        {.accepted = &Surowce::applyStock, .icon = "stannot0", .key = Key::F7, .skipped = true, .tip = "F7 Stany większe od zera."}};
    Button KONFIGB{*this,
                   "",
                   &Surowce::configureStock,
                   {.icon = "props", .key = Key::Ctrl + Key::F7, .skipped = true, .tip = "Ctrl+F7 Konfiguracja filtra stanów zerowych."}};
    Button FILTR{*this, command::filter, &Surowce::editCriteria, {.tip = "Filtr artykułu."}};
    Button FILTRKASUJ{*this, command::clearFilters, &Surowce::clearAll};
    Button FILTRDROP{*this, "", &Surowce::clearMenu, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Refresh{*this, "", &Surowce::refresh, {.icon = "refresh2", .skipped = true, .tip = "Odswieżenie kartoteki."}};
    Panel WarehouseGroup{*this};
    Label NAZWA_MAG{*this, "", warehouseName, {.bold = true}};
    Button BUTTONM{*this, "", &Surowce::chooseWarehouse, {.icon = "folder", .tip = "Wybór magazynu."}};
    Button WARIANTY{*this, "Wybierz wariant produktu", &Surowce::chooseVariant, {.icon = "skladnik", .key = Key::Ctrl + 'W'}};
};

}

void SUROWCE_BRW(ref warehouse) { Surowce{warehouse}.Run(); }
