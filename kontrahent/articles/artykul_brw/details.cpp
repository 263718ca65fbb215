#include "kontrahent/articles/artykul_brw/details.hpp"
#include "platform/kadris/withheld.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul_wiazany_v.hpp"
#include "platform/tables/cena_artykulu_v.hpp"
#include "platform/tables/hx_cennik_kontrahenta_view.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/produkt_wariant.hpp"
#include "platform/tables/zamiennik_v.hpp"
#include <utility>

namespace article_list {
namespace {

constexpr auto quantity = "@n-14_`4", price = "@n-12_`2", exactPrice = "@n-14_`4", percent = "@n-9_`2";
constexpr auto tick = "32redchk", ban = "zakaz";
constexpr int memoLines = 3;

decimal quotient(decimal dividend, decimal divisor) { return divisor == 0 ? 0 : dividend / divisor; }

std::vector<Column> substituteColumns()
{
    return {{"Kol.", ZAMIV.KOLEJNOSC, "@n4"},
            {"Nazwa", ZAMIV.NAZWA, "", 30},
            {"Indeks katalogowy", ZAMIV.INDEKS_KATALOGOWY},
            {"Indeks handlowy", ZAMIV.INDEKS_HANDLOWY},
            {"Ilość", ZAMIV.ILOSC, quantity, 10},
            {"Cena zakupu netto", ZAMIV.CENA_ZAKUPU_NETTO, exactPrice},
            {"Vat zak.", ZAMIV.VAT_ZAKUPU, "", 8},
            {"Cena zakupu brutto", ZAMIV.CENA_ZAKUPU_BRUTTO, exactPrice},
            {"Wal. sprzedaży", ZAMIV.SYM_WAL, "", 13},
            {"Cena sprzedaży netto", ZAMIV.CENA_NETTO, price},
            {"Vat sprz.", ZAMIV.VAT_SPRZEDAZY, "", 9},
            {"Cena sprzedaży brutto", ZAMIV.CENA_BRUTTO, price}};
}

}

Details::Details(WINDOWMANAGER& w, ArticleList& articles)
    : Component(w), articles(articles), Pages(w), PricesPage(w, "Ceny sprzedaży"), StockPage(w, "Stany w magazynach"),
      SubstitutesPage(w, "Zamienniki"), UnitsPage(w, "Inne jednostki"), LinksPage(w, "Sprzedaż wiązana"), VariantsPage(w, "Produkcja"),
      RemarksPage(w, "Uwagi"), DescriptionPage(w, "Opis, zdjęcie"), IndividualPage(w, "Ceny ind. kontr."),
      Prices(w, CENARTV,
             {{"Nazwa", CENARTV.NAZWA, "", 24},
              {"Wal.", CENARTV.SYM_WAL, "", 5},
              {.header = "M", .field = CENARTV.AKT_CEN_PRZY_DOSTAWIE, .picture = Column::iconOnly, .tip = "Zmieniana przy dostawie"},
              {"Cena netto", CENARTV.CENA_NETTO, price},
              {"Cena brutto", CENARTV.CENA_BRUTTO, price},
              {"Narzut %", markup, percent},
              {"Marża %", margin, percent},
              {"Uwagi", CENARTV.UWAGI, "", 30}},
             {.sorts = {{"", {CENARTV.KOLEJNOSC}, Locator::Step}},
              .range = {{CENARTV.ID_ARTYKULU, article.ID_ARTYKULU}},
              .row = [this](Row& row) { fillPrice(row); }}),
      Stocks(w, stocks, stock,
             {{"Magazyn", stock.warehouse, "", 28},
              {"Stan", stock.stock, quantity},
              {"Ilość dostępna", stock.available, quantity},
              {"Zarezerwowano", stock.reserved, quantity},
              {"j.m.", stock.unit, "", 6},
              {"Firma", stock.company, "", 30}},
             [this](Row& row) {
                 if (!stock.seen) withhold(row, {stock.stock, stock.available});
             }),
      Substitutes(w, ZAMIV, substituteColumns(),
                  {.sorts = {{"", {ZAMIV.KOLEJNOSC}, Locator::Step}},
                   .range = {{ZAMIV.ID_ARTYKULU, article.ID_ARTYKULU}},
                   .row = [this](Row& row) { fillSubstitute(row); }}),
      Units(w, JED,
            {{"Nazwa jednostki", JED.NAZWA, "", 16},
             {"Skrót", JED.SKROT, "", 6},
             {"Przelicznik", JED.PRZELICZNIK, quantity, 11},
             {"Ilość dostępna", availableInUnit, quantity, 13},
             {"Stan", stockInUnit, quantity, 11},
             {"Zarezerwowano", reservedInUnit, quantity, 14},
             {"Dom. jedn. zak.", forPurchase, "", 16},
             {"Dom. jedn. sprzed.", forSale, "", 19},
             {"Dom. jedn. ref.", forReference, "", 16}},
            {.sorts = {{"", {JED.SKROT}, Locator::Step}},
             .range = {{JED.ID_ARTYKULU, article.ID_ARTYKULU}},
             .row = [this](Row& row) { fillUnit(row); }}),
      Links(w, ARTWV,
            {{"Magazyn", ARTWV.MAGAZYN, "", 16},
             {"Nazwa art.", ARTWV.NAZWA, "", 24},
             {"Indeks kat.", ARTWV.INDEKS_KATALOGOWY, "", 12},
             {"Ilość", ARTWV.ILOSC, quantity, 10},
             {"Ilość min.", ARTWV.ILOSC_MIN, quantity, 10},
             {"j.m.", ARTWV.JEDNOSTKA_WIAZ, "", 5},
             {.header = "Z.", .field = ARTWV.ZAOKRAGLENIE, .picture = Column::iconOnly, .tip = "Zaokrąglenie"},
             {"Ilość powiąz. w j.m.", linkedInUnit, quantity, 17},
             {"Ilość powiąz. w j. mag.", ARTWV.ILOSC_WIAZ, quantity, 20}},
            {.sorts = {{"", {ARTWV.NAZWA}, Locator::Step}},
             .range = {{ARTWV.ID_ARTYKULU, article.ID_ARTYKULU}},
             .row = [this](Row& row) { fillLink(row); }}),
      Variants(w, PROW,
               {{.header = "D", .field = PROW.DOMYSLNY, .picture = Column::iconOnly, .tip = "Domyślny"},
                {.header = "B", .field = PROW.ZABLOKOWANY, .picture = Column::iconOnly, .tip = "Zablokowany"},
                {"Nazwa wariantu", PROW.NAZWA, "", 22},
                {"Ilość", produced, quantity},
                {"j.m.", PROW.JEDNOSTKA_PROD, "", 5},
                {"Przelicznik", PROW.PRZELICZNIK_PROD, quantity},
                {"Ilość w jed. mag.", PROW.ILOSC_PROD, quantity, 16},
                {"Opis", PROW.OPIS, "", 30}},
               {.sorts = {{"", {PROW.NAZWA}, Locator::Step}},
                .range = {{PROW.ID_ARTYKULU, article.ID_ARTYKULU_PROD}},
                .row = [this](Row& row) { fillVariant(row); }}),
      IndividualPrices(w, CENKONV,
                       {{"Kontrahent", CENKONV.NAZWA_KONTRAHENTA, "", 18},
                        {"S/Z", side, "", 4},
                        {"Nazwa ind.", CENKONV.NAZWA_INDYWIDUALNA, "", 18},
                        {"Indeks kat. ind.", CENKONV.INDEKS, "", 14},
                        {"Tryb", pricing, "", 14},
                        {"Cena netto", CENKONV.CENA_NETTO, price},
                        {"Cena brutto", CENKONV.CENA_BRUTTO, price},
                        {"Wal.", CENKONV.SYM_WAL, "", 5},
                        {"Rabat/narzut", CENKONV.UPUST, percent, 12},
                        {"Nazwa ceny", CENKONV.NAZWA_CENY, "", 16},
                        {"Uwagi", CENKONV.UWAGI, "", 20}},
                       {.range = {{CENKONV.ID_ARTYKULU, article.ID_ARTYKULU}}, .row = [this](Row& row) { fillIndividualPrice(row); }}),
      Remarks(w, "", article.UWAGI, {.lines = memoLines, .readOnly = true, .tip = "Uwagi o artykule"}),
      Description(w, "", article.OPIS, {.lines = memoLines, .readOnly = true, .tip = "Opis artykułu"}),
      Picture(w, {.lines = memoLines + 2, .tip = "Zdjęcie artykułu", .width = 20}),
      Preview(w, "", {}, {.icon = "foto", .tip = "Shift+Z Przegląd zdjęć."}), Tables(w, articles, "Artykul")
{
    Tables.followed = &article.ID_ARTYKULU;
    Prices.sortByAnyHeader({CENARTV.AKT_CEN_PRZY_DOSTAWIE});
    Picture.on = settingNumber("u", "TrybOgladZdjec") == 1;
    StockPage.forbidden = lacking("ArtykStanWMag");
    VariantsPage.hidden = !may("ArtykProdukcjaOglad");
    Pages.hidden = windowNumber(articleListKey, "jest_hsplit", 1) == 0;
}

Node Details::place()
{
    return tabs(Pages, tab(PricesPage, Prices), tab(StockPage, Stocks), tab(SubstitutesPage, Substitutes), tab(UnitsPage, Units),
                tab(LinksPage, Links), tab(VariantsPage, Variants), tab(RemarksPage, Remarks),
                tab(DescriptionPage, row(Description, Picture, column(Preview, stretch()))), Tables, tab(IndividualPage, IndividualPrices));
}

void Details::open() { Pages.bringForward(windowNumber(articleListKey, "nr_tab_szczegolow", 1)); }

void Details::close()
{
    ZAPISZPARAMETROKNA(articleListKey, "jest_hsplit", !Pages.hidden);
    ZAPISZPARAMETROKNA(articleListKey, "nr_tab_szczegolow", Pages.front());
}

void Details::prepare()
{
    if (Stocks.inSight() && Stocks.enabled() && !std::exchange(stockRead, true)) {
        readStock();
        Stocks.first();  // reads now: the lists have had their turn
    }
    if (Picture.inSight() && !GLO::TRWAODCZYTZDJECIA && !std::exchange(pictureRead, true)) readPicture();
    if (Substitutes.inSight()) followWidths();
}

void Details::show(const Artykul& highlighted)
{
    article = highlighted;
    stockRead = pictureRead = false;
    for (Browse* list : {&Prices, &Substitutes, &Units, &Links, &Variants, &IndividualPrices}) list->reload();
}

void Details::applyRights()
{
    const ArticleRights& rights = articles.rights();
    Prices.columnOf(CENARTV.CENA_NETTO).forbidden = Prices.columnOf(CENARTV.CENA_BRUTTO).forbidden = !rights.salePrices;
    Prices.columnOf(markup).forbidden = Prices.columnOf(margin).forbidden = !rights.salePrices || !rights.purchasePrices;
    if (!rights.salePrices) Prices.SetSort(1);
    show({});
}

void Details::showContractor(ref contractor, const std::string& priceCondition)
{
    IndividualPage.hidden = !contractor;
    IndividualPrices.setFilter(priceCondition, "contractor");
}

void Details::followWidths()
{
    for (Column& own : Substitutes.columns) {
        auto twin = std::ranges::find(articles.columns, own.header, &Column::header);
        if (twin != articles.columns.end() && (own.header.starts_with("Indeks") || own.header.starts_with("Cena"))) own.width = twin->width;
    }
}

void Details::fillPrice(Row& row)
{
    if (CENARTV.ID_CENY_ZAL || article.FLAGA_STANU == EditState::changed) {
        Amount computed = prices::priceInColumn(database(), article.ID_ARTYKULU, CENARTV.ID_CENY);
        CENARTV.CENA_NETTO = computed.net;
        CENARTV.CENA_BRUTTO = computed.gross;
    }
    bool gross = article.MARZOWY == 1 || settingIs("s", "AlgOblCenSprz", "Brutto");
    decimal sale = gross ? CENARTV.CENA_BRUTTO : CENARTV.CENA_NETTO;
    Decimal<2> purchase = WAL_WYLICZCENEZAKUPU(article.SYM_WAL, gross ? article.CENA_ZAKUPU_BRUTTO : article.CENA_ZAKUPU_NETTO,
                                               gross ? article.C_ZAKUPU_BRUTTO_WAL : article.C_ZAKUPU_NETTO_WAL, CENARTV.SYM_WAL,
                                               CENARTV.PRZELICZNIK_WAL, CENARTV.OBL_WG_CEN_ZAK);
    markup = quotient(sale - purchase, purchase) * 100;
    margin = quotient(sale - purchase, sale) * 100;
    row[CENARTV.NAZWA].icon = CENARTV.ID_CENY == article.ID_CENY_DOM ? tick : CENARTV.ID_CENY_ZAL ? ban : "";
    row[CENARTV.AKT_CEN_PRZY_DOSTAWIE].icon = CENARTV.AKT_CEN_PRZY_DOSTAWIE ? "edit" : ban;
}

void Details::fillSubstitute(Row& row)
{
    if (!articles.rights().salePrices) withhold(row, {ZAMIV.CENA_NETTO, ZAMIV.CENA_BRUTTO});
    if (!articles.rights().purchasePrices) withhold(row, {ZAMIV.CENA_ZAKUPU_NETTO, ZAMIV.CENA_ZAKUPU_BRUTTO});
}

void Details::fillUnit(Row& row)
{
    availableInUnit = quotient(article.STAN - article.ZAREZERWOWANO - article.ILOSC_EDYTOWANA, JED.PRZELICZNIK);
    stockInUnit = quotient(article.STAN, JED.PRZELICZNIK);
    if (!articles.rights().stock) withhold(row, {availableInUnit, stockInUnit});
    reservedInUnit = quotient(article.ZAREZERWOWANO, JED.PRZELICZNIK);
    forPurchase = JED.ID_JEDNOSTKI == article.ID_JEDNOSTKI_ZAK ? "Dom. jedn. zak." : "";
    forSale = JED.ID_JEDNOSTKI == article.ID_JEDNOSTKI_SPRZ ? "Dom. jedn. sprzed." : "";
    forReference = JED.ID_JEDNOSTKI == article.ID_JEDNOSTKI_REF ? "Dom. jedn. ref." : "";
    for (std::string* role : {&forPurchase, &forSale, &forReference})
        if (!role->empty()) row[*role].icon = tick;
}

void Details::fillLink(Row& row)
{
    constexpr byte up = 1, down = 2;
    linkedInUnit = quotient(ARTWV.ILOSC_WIAZ, ARTWV.PRZELICZNIK_WIAZ);
    row[ARTWV.ZAOKRAGLENIE].icon = ARTWV.ZAOKRAGLENIE == up ? "c_z_up" : ARTWV.ZAOKRAGLENIE == down ? "c_c_down" : "";
}

void Details::fillVariant(Row& row)
{
    produced = quotient(PROW.ILOSC_PROD, PROW.PRZELICZNIK_PROD);
    if (PROW.DOMYSLNY == 1) row[PROW.DOMYSLNY].icon = tick;
    if (PROW.ZABLOKOWANY == 1) row[PROW.ZABLOKOWANY].icon = ban;
}

void Details::fillIndividualPrice(Row& row)
{
    static constexpr std::array modes{"Brak", "Cena z cennika+rabat/narzut", "Konkretna"};
    pricing = CENKONV.TRYB < modes.size() ? modes[CENKONV.TRYB] : "";
    side = CENKONV.SPRZEDAZ_ZAKUP ? "Z" : "S";
    const ArticleRights& rights = articles.rights();
    if (!rights.salePrices || (CENKONV.SPRZEDAZ_ZAKUP && !rights.purchasePrices)) withhold(row, {CENKONV.CENA_NETTO, CENKONV.CENA_BRUTTO});
}

void Details::readStock()
{
    stocks.clear();
    Stocks.reload();
    if (!article.ID_ARTYKULU) return;
    // Articles without a catalogue index are not the same article.
    for (auto& [warehouse, company, name, symbol, unit, companyName, quantity, edited, reserved] :
         rows<ref, ref, std::string, std::string, std::string, std::string, decimal, decimal, decimal>(
             "select m.ID_MAGAZYNU, m.ID_FIRMY, m.NAZWA, m.SYMBOL, j.SKROT, f.NAZWA, a.STAN, a.ILOSC_EDYTOWANA, a.ZAREZERWOWANO"
             " from MAGAZYN m cross join ARTYKUL a on a.ID_MAGAZYNU=m.ID_MAGAZYNU"
             " join FIRMA f on f.ID_FIRMY=m.ID_FIRMY join JEDNOSTKA j on j.ID_JEDNOSTKI=a.ID_JEDNOSTKI"
             " where a.INDEKS_KATALOGOWY={} and (a.INDEKS_KATALOGOWY<>'' or a.ID_ARTYKULU={}) order by m.NAZWA",
             article.INDEKS_KATALOGOWY, article.ID_ARTYKULU)) {
        bool own = company == GLO::ID_FIRMY;
        if (!(own ? may("SYS", warehouse) : may("ArtykStanWMagFir"))) continue;
        Stock& line = stocks.emplace_back(Stock{name + " (" + symbol + ")", unit, companyName, 0, 0, reserved});
        line.seen = warehouse == articles.warehouse() ? articles.rights().stock : !own || may("ArtykOgladStanow", warehouse);
        if (!line.seen) continue;
        line.stock = quantity;
        line.available = quantity - edited - reserved;
    }
}

void Details::readPicture()
{
    std::vector<ref> pictures = article.INDEKS_KATALOGOWY.blank() ? std::vector<ref>() : picturesOf(article.INDEKS_KATALOGOWY);
    Picture.bytes = pictures.empty() ? "" : pictureOf(pictures[0]).bytes;
    Picture.caption = Picture.bytes.empty() ? "Brak zdjęcia" : "";
}

}
