#include "kontrahent/articles/articlelist.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul_zalacznik.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/values/pictures.hpp"

namespace {

constexpr auto quantityPicture = "@n-14_`4", pricePicture = "@n-12_`2", measurePicture = "@n10_`3";
constexpr int32 red = rgb(255, 0, 0), blue = rgb(0, 0, 255), lightBlue = rgb(0, 128, 255), green = rgb(0, 128, 0);
constexpr int32 lightGreen = rgb(128, 255, 128), grey = rgb(128, 128, 128), black = 0;

std::vector<Column> columnsOf(Artykul& a, ArticleFigures& figures)
{
    std::vector<Column> columns{
        {.field = a.ID_ARTYKULU, .picture = Column::iconOnly, .fixed = true},
        {.header = "Wpisano", .field = figures.entered, .picture = quantityPicture, .width = 10, .forbidden = true, .fixed = true},
        {"Nazwa", a.NAZWA, "", 32},
        {.header = "R", .field = figures.kind, .width = 2, .tip = "Rodzaj"},
        {"Ilość dostępna", figures.available, quantityPicture, 13},
        {"Stan", a.STAN, quantityPicture, 11},
        {"j.m.", JEDP1.SKROT, "", 5},
        {"Cena zakupu netto", a.CENA_ZAKUPU_NETTO, pricePicture, 16},
        {"Cena sprzedaży netto", figures.net, pricePicture, 18},
        {"Zarezerwowano", a.ZAREZERWOWANO, quantityPicture, 14},
        {"Indeks katalogowy", a.INDEKS_KATALOGOWY, "", 16},
        {"Indeks handlowy", a.INDEKS_HANDLOWY, "", 16},
        {"Kod kreskowy", a.KOD_KRESKOWY, "", 15},
        {"PLU", a.PLU, "@n9b", 7},
        {"Cena zakupu brutto", a.CENA_ZAKUPU_BRUTTO, pricePicture, 17},
        {"Nazwa c.d.", a.NAZWA2, "", 25},
        {"Nazwa oryg.", a.NAZWA_ORYG, "", 25},
        {"Cena sprzedaży brutto", figures.gross, pricePicture, 19},
        {"Stan min.", a.STAN_MINIMALNY, quantityPicture, 11},
        {"Stan max.", a.STAN_MAKSYMALNY, quantityPicture, 11},
        {"Waga", a.WAGA, measurePicture},
        {"Wysokość", a.WYMIAR_W, measurePicture},
        {"Szerokość", a.WYMIAR_S, measurePicture},
        {"Głębokość", a.WYMIAR_G, measurePicture},
        {"Lokalizacja", a.LOKALIZACJA, "", 16},
        {"Dostawcy dostarczą", a.OD_DOSTAWCOW, quantityPicture, 17},
        {"Odbiorcy odbiorą", a.DO_ODBIORCOW, quantityPicture, 16},
        {"Wal. zakupu", a.SYM_WAL, "", 11},
        {"C. zakupu netto wal.", a.C_ZAKUPU_NETTO_WAL, pricePicture, 18},
        {"C. zakupu brutto wal.", a.C_ZAKUPU_BRUTTO_WAL, pricePicture, 19},
        {"Wal. sprzedaży", CENART2.SYM_WAL, "", 13},
        {"Zamiennik", a.IND_KAT_TOWAR_ZAST, "", 16},
        {"Vat zak.", a.VAT_ZAKUPU, "", 8},
        {"Vat sprz.", a.VAT_SPRZEDAZY, "", 9},
        {"PKWiU", a.PKWIU, "", 12},
    };
    int number = 0;
    for (auto* field : {&a.POLE1, &a.POLE2, &a.POLE3, &a.POLE4, &a.POLE5, &a.POLE6, &a.POLE7, &a.POLE8, &a.POLE9, &a.POLE10})
        columns.push_back({"POLE " + std::to_string(++number), *field, "", 20});
    columns.insert(
        columns.end(),
        {
            {"Marża", figures.margin, pricePicture, 9},
            {.header = "F", .field = a.JEST_ZDJECIE, .picture = Column::iconOnly, .tip = "Ma zdjęcie"},
            {"Producent", a.PRODUCENT, "", 18},
            {"Nr artykułu", a.ID_ARTYKULU, "@n10", 11},
            {.header = "S", .field = a.DOSTEPNY_W_SKLEPIE_INTER, .picture = Column::iconOnly, .tip = "Dostępny w sklepie internetowym"},
            {.header = "Zał.", .field = ARTZAL.LICZBA_ZALACZNIKOW, .picture = "@n2b", .width = 6, .tip = "Załączniki"},
            {"Wyróżnik", a.WYROZNIK, "", 20},
            {.header = "A", .field = a.DOSTEPNY_W_AUKCJACH, .picture = Column::iconOnly, .tip = "Dostępny w aukcjach"},
        });
    return columns;
}

std::vector<SortOrder> sortsOf(Artykul& a, bool withPurchasePrice)
{
    Locator search = settingIs("u", "SzukArtIntuicyjne", "Od początku") ? Locator::Begins : Locator::Contains;
    std::vector<SortOrder> sorts{
        {"nazwa", {a.NAZWA}},
        {"nazwa (intuicja)", {a.NAZWA}, search},
        {"nazwa cała (intuicja)", {a.NAZWA_CALA}, search},
        {"nr katalogowy", {a.INDEKS_KATALOGOWY}},
        {"nr handlowy", {a.INDEKS_HANDLOWY}},
        {.name = "nr PLU", .fields = {a.PLU}, .locator = Locator::WhileTyping, .marksWhileTyping = true},
        {.name = "kod kreskowy", .fields = {a.KOD_KRESKOWY}, .locator = Locator::Begins, .marksWhileTyping = true},
        {"nazwa oryg.", {a.NAZWA_ORYG}},
        {"cena zakupu", {a.CENA_ZAKUPU_NETTO}, Locator::OnAccept},
        {"numer", {a.ID_ARTYKULU}, Locator::WhileTyping},
        {"wyróżnik", {a.WYROZNIK}},
        {"lokalizacja", {a.LOKALIZACJA}},
    };
    // The locator of that order would tell any price in a few tries.
    if (!withPurchasePrice) std::erase_if(sorts, [&](const SortOrder& order) { return order.fields[0] == Field(a.CENA_ZAKUPU_NETTO); });
    return sorts;
}

std::vector<Join> joinsOfArticle()
{
    return {{ARTZAL, "B.ID_ARTYKULU=A.ID_ARTYKULU"},
            {ETYD, "C.ID_ETYKIETY=A.ID_ETYKIETY"},
            {CENART2, "D.ID_ARTYKULU=A.ID_ARTYKULU and D.ID_CENY=A.ID_CENY_DOM"},
            {CEN, "E.ID_CENY=D.ID_CENY"},
            {CENART, "F.ID_ARTYKULU=A.ID_ARTYKULU and F.ID_CENY=E.ID_CENY_ZAL"},
            {JEDP1, "G.ID_JEDNOSTKI=A.ID_JEDNOSTKI"}};
}

void paint(Cell& cell, int32 colour, int32 background, int32 selectedColour, int32 selectedBackground)
{
    cell.colour = colour;
    cell.background = background;
    cell.selectedColour = selectedColour;
    cell.selectedBackground = selectedBackground;
}

}

ArticleRights::ArticleRights(ref warehouse)
    : stock(may("ArtykOgladStanow", warehouse)), purchasePrices(may("ArtykCenOZ", warehouse)), salePrices(maySeeSalePrices(warehouse))
{}

ArticleList::ArticleList(WINDOWMANAGER& window, Buffer<Artykul>& record, Handler form)
    : Browse(window, record, columnsOf(record, *this),
             {.sorts = sortsOf(record, true),
              .range = {{record.ID_MAGAZYNU, shownWarehouse}},
              .filter = "(A.NAZWA<>'' or A.FLAGA_STANU<>EditState::added)",  // not one just being typed
              .joins = joinsOfArticle(),
              .row = [this](Row& row) { fillRow(row); },
              .form = {askedByWindow, std::move(form)},
              .layoutKey = articleListKey}),
      article(record)
{
    emptyText = "Brak artykułów";
    readColours();
}

void ArticleList::shorten()
{
    shortened = true;
    setSorts(offeredSorts(true));
}

std::vector<SortOrder> ArticleList::offeredSorts(bool withPurchasePrice)
{
    std::vector<SortOrder> offered = sortsOf(article, withPurchasePrice);
    if (!shortened) return offered;
    const std::string kept = POBIERZPARAMETROKNA(articleListKey, "sortowanie");
    std::erase_if(offered, [&](const SortOrder& order) {
        bool rare = order.name == "nazwa (intuicja)" || order.name == "cena zakupu" || order.name == "numer" || order.name == "wyróżnik"
                    || order.name == "lokalizacja";
        return order.fields[0] == Field(article.NAZWA_CALA) || (rare && GLO::WARIANTDEDYKOWANY == 1 && order.name != kept);
    });
    for (SortOrder& order : offered) {
        const Field& field = order.fields[0];
        if (field == Field(article.KOD_KRESKOWY)) order.locator = Locator::WhileTyping;
        order.marksWhileTyping = field == Field(article.CENA_ZAKUPU_NETTO) || field == Field(article.ID_ARTYKULU);
    }
    return offered;
}

void ArticleList::show(ref warehouse, const ArticleRights& rights)
{
    shownWarehouse = warehouse;
    allowed = rights;
    if (auto offered = offeredSorts(rights.purchasePrices); offered.size() != sorts.size()) setSorts(std::move(offered));
    reload();
}

bool ArticleList::sortedBy(const Field& field) const { return sortOrder().fields[0] == field; }

bool ArticleList::intuitive() const { return sortOrder().name.ends_with("(intuicja)"); }

bool ArticleList::takeKey(const screen::Input& input)
{
    bool swallowed = input.key == Key::Quote && intuitive() && sortedBy(article.NAZWA);
    return swallowed || Browse::takeKey(input);
}

bool ArticleList::asksAboutMiss() const
{
    for (Field unchecked :
         {Field(article.CENA_ZAKUPU_NETTO), Field(article.ID_ARTYKULU), Field(article.WYROZNIK), Field(article.LOKALIZACJA)})
        if (sortedBy(unchecked)) return false;
    return settingIs("u", "WyszArtWgLok", "dokładnie pasujący");
}

bool ArticleList::agreesWithLocator()
{
    if (typed().empty() || !asksAboutMiss() || startsWith(sortOrder().fields[0].asText(), typed())) return true;
    ::display().beep(0, 0);
    return confirmedAgainstDefault("Wartość wpisana w lokatorze jest inna niż wybranego artykułu.|Czy kontynuować?");
}

decimal ArticleList::storedQuantity(ref id) const
{
    return one<decimal>("select ILOSC from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and ID={}", quantityMarks, GLO::ID_UZYTKOWNIKA, id);
}

void ArticleList::configureColours()
{
    if (KONFIGURACJA_KOLOROW(articleListKey) != 1) return;
    readColours();
    reload();
}

void ArticleList::readColours()
{
    auto stored = [](const std::string& key) {
        return Colours{windowNumber(articleListKey, key + "_text", noColour), windowNumber(articleListKey, key + "_tlo", noColour)};
    };
    belowMinimum = stored("k_min");
    aboveMaximum = stored("k_max");
    promoted = stored("k_promo");
    blocked = stored("k_blokuj");
}

void ArticleList::fillRow(Row& row)
{
    static_cast<ArticleFigures&>(*this) = {};
    kind = article.RODZAJ;
    if (quantityMarks) {
        entered = storedQuantity(article.ID_ARTYKULU);
        // The column's own picture is that of the editor, which follows the unit of the row being edited.
        row[entered].shown = entered == 0 ? "" : format(double(entered), quantityPicture);
    }
    if (article.INDEKS_KATALOGOWY.starts_with("*****")) row[article.INDEKS_KATALOGOWY].shown = "";
    withholdFrom(row);
    if (allowed.stock) available = article.STAN - article.ILOSC_EDYTOWANA - article.ZAREZERWOWANO;
    if (allowed.salePrices) computePrices();
    colour(row);
    setIcons(row);
}

void ArticleList::withholdFrom(Row& row)
{
    Artykul& a = article;
    if (!allowed.stock) withhold(row, {a.STAN, available});
    if (!allowed.salePrices) withhold(row, {net, gross});
    if (!allowed.salePrices || !allowed.purchasePrices) withhold(row, {margin});
}

void ArticleList::computePrices()
{
    Amount sale = prices::inColumn(CEN, CENART2, CENART, CEN.ID_CENY_ZAL ? POBIERZSTAWKEVAT(article.VAT_SPRZEDAZY) : 0);
    // Its form may have stored another already, and until that is saved goods are sold by the former one.
    if (article.FLAGA_STANU == EditState::changed) sale = prices::priceInColumn(database(), article.ID_ARTYKULU, article.ID_CENY_DOM);
    sale = prices::inPromotion(article, TODAY()) ? prices::promoted(article, CEN, sale) : prices::rounded(sale, CEN);
    net = sale.net;
    gross = sale.gross;
    if (!allowed.purchasePrices || net == 0) return;
    Decimal<2> purchase = WAL_WYLICZCENEZAKUPU(article.SYM_WAL, article.CENA_ZAKUPU_NETTO, article.C_ZAKUPU_NETTO_WAL, CENART2.SYM_WAL,
                                               CENART2.PRZELICZNIK_WAL, CENART2.OBL_WG_CEN_ZAK);
    margin = (net - purchase) / net * 100;
}

ArticleList::Colours ArticleList::stateColours() const
{
    const Artykul& a = article;
    if (a.ZABLOKOWANY == 1) return blocked;
    bool watched = allowed.stock && a.RODZAJ != "Usługa";  // a withheld stock is below no minimum
    Colours colours;
    if (prices::inPromotion(a, TODAY())) colours = promoted;
    else if (watched && a.STAN_MAKSYMALNY > 0 && a.STAN > a.STAN_MAKSYMALNY) colours = aboveMaximum;
    else if (watched && a.STAN_MINIMALNY > 0 && a.STAN < a.STAN_MINIMALNY) colours = belowMinimum;
    if (stocktaking && a.SEMAFOR) colours.background = a.SEMAFOR == GLO::ID_UZYTKOWNIKA ? green : red;
    if (a.SEMAFOR && a.FLAGA_STANU) colours.text = blue;
    return colours;
}

void ArticleList::colour(Row& row)
{
    Colours state = stateColours();
    for (Cell& cell : row.cells) paint(cell, state.text, state.background, state.text, noColour);
    for (Field symbol : {Field(article.JEST_ZDJECIE), Field(article.DOSTEPNY_W_SKLEPIE_INTER), Field(ARTZAL.LICZBA_ZALACZNIKOW),
                         Field(article.DOSTEPNY_W_AUKCJACH)}) {
        Cell& cell = row[symbol];
        if (article.SEMAFOR == GLO::ID_UZYTKOWNIKA) paint(cell, red, noColour, red, noColour);
        else if (article.SEMAFOR) paint(cell, blue, noColour, lightBlue, noColour);
        else if (article.ID_ARTYKULU == reference) paint(cell, noColour, lightGreen, lightGreen, black);
        else if (article.ZABLOKOWANY == 1) paint(cell, grey, noColour, black, grey);
        else paint(cell, noColour, noColour, noColour, noColour);
    }
    if (!ETYD.NAZWA.blank()) paint(row[article.NAZWA], ETYD.KOLOR_NAPISU, ETYD.KOLOR_TLA, ETYD.KOLOR_NAPISU, ETYD.KOLOR_TLA);
}

void ArticleList::setIcons(Row& row)
{
    static constexpr std::array shops{"", "brivelb2cb2b", "brivelb2b", "brivelb2c"};
    if (article.JEST_ZDJECIE == 1) row[article.JEST_ZDJECIE].icon = "foto";
    if (byte& shop = article.DOSTEPNY_W_SKLEPIE_INTER; shop < shops.size()) row[shop].icon = shops[shop];
    if (ARTZAL.LICZBA_ZALACZNIKOW > 0) row[ARTZAL.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
    if (article.DOSTEPNY_W_AUKCJACH == 1) row[article.DOSTEPNY_W_AUKCJACH].icon = "allegro";
}

std::string availableCondition()
{
    // Differences of doubles leave crumbs, which must not count as stock.
    std::string condition = settingNumber("u", "NiePokazujRezStan0") ? "A.STAN-A.ILOSC_EDYTOWANA>0.0000005"
                                                                     : "A.STAN-A.ILOSC_EDYTOWANA-A.ZAREZERWOWANO>0.0000005";
    return settingIs("u", "PokazujUslugiStan0") ? "(" + condition + " or A.RODZAJ='Usługa')" : condition;
}

std::string goneOrLocked(ref holder)
{
    return "Artykuł został usunięty lub zablokowany przez innego użytkownika" + heldBy(database(), holder) + "!";
}
