#include "kontrahent/articles/artykul_upd/pricespage.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/waluty.hpp"
#include <utility>

namespace article_form {

// --- Purchase prices

Setup PurchasePrices::price(Entry& entry, Money money, Side side)
{
    auto entered = [this, &entry, money, side] {
        if (editing.changed(entry)) prices.purchaseEntered(money, side);
    };
    return {.accepted = entered, .picture = money == Money::base ? pricePicture : "@n14_`4", .tip = "za jedn.mag", .width = 12};
}

Node PurchasePrices::place()
{
    return group(All, FollowDeliveries, form(ChangedOn), group(Base, form(Net, Gross)),
                 group("Cennik w walucie obcej", row(InCurrency, Currency, Convert, stretch()), form(CurrencyNet, CurrencyGross)),
                 form(Kept));
}

void PurchasePrices::open()
{
    inCurrency = !ART.SYM_WAL.blank();
    All.hidden = !editing.may("ArtykCenOZ");
    Base.disabled = editing.restricted();
}

void PurchasePrices::reset()
{
    Currency.Value.disabled = CurrencyNet.disabled = CurrencyGross.disabled = !inCurrency;
    Convert.disabled = ART.SYM_WAL.blank() || editing.views() || editing.restricted();
    Kept.disabled = editing.views() || isPackaging();
}

void PurchasePrices::switchCurrency()
{
    if (inCurrency) {
        reset();
        Currency.prepare();
        if (ART.SYM_WAL.blank()) chooseCurrency();
        return;
    }
    ART.C_ZAKUPU_NETTO_WAL = ART.C_ZAKUPU_BRUTTO_WAL = 0;
    ART.SYM_WAL.clear();
    prices.currencyChanged();
}

void PurchasePrices::chooseCurrency()
{
    constexpr int32 baseCurrency = 1;
    auto picker = [] {
        WAL.SYM_WALUTY = ART.SYM_WAL;
        WALUTY_BRW();
    };
    if (!editing.picks(Currency, picker)) return;
    if (WAL.NUMER == baseCurrency) {
        window.refuse("Waluty bazowej nie można wybrać jako waluty obcej!", Currency.Pick);
        return;
    }
    window.select(CurrencyNet);
    if (WAL.SYM_WALUTY == ART.SYM_WAL) return;
    ART.SYM_WAL = WAL.SYM_WALUTY;
    if (ART.C_ZAKUPU_NETTO_WAL != 0 && ART.C_ZAKUPU_BRUTTO_WAL != 0) prices.currencyChanged();
}

void PurchasePrices::convert()
{
    if (!confirmed("Czy przeliczyć ceny zakupu w PLN po aktualnym kursie?")) return;
    const Side side = prices.leadingSide();
    auto found = tryRows<decimal, decimal>(
        call(prices::HX_PrzeliczCenyZakupuArtykulow{.article = ART.ID_ARTYKULU,
                                                    .user = GLO::ID_UZYTKOWNIKA,
                                                    .day = TODAY(),
                                                    .currency = ART.SYM_WAL,
                                                    .price = side == Side::net ? ART.C_ZAKUPU_NETTO_WAL : ART.C_ZAKUPU_BRUTTO_WAL,
                                                    .kept = POBIERZPARAMKONF("s", "PrzelCenZak"),
                                                    .mode = side == Side::net ? "Netto" : "Brutto",
                                                    .vatCode = ART.VAT_ZAKUPU}));
    if (found.empty()) return MSG_OSTRZEZENIE(FILEERRORMSG());
    std::tie(ART.CENA_ZAKUPU_NETTO, ART.CENA_ZAKUPU_BRUTTO) = found[0];
    prices.purchaseEntered(Money::base, side);
}

byte PurchasePrices::checkCurrency()
{
    if (!inCurrency || !All.usable()) return goOn;
    if (ART.SYM_WAL.blank()) return window.refuse("Proszę wprowadzić walutę zakupu!", Currency.Pick);
    if (ART.C_ZAKUPU_NETTO_WAL == 0) return window.refuse("Proszę wprowadzić cenę netto zakupu w walucie!", CurrencyNet);
    return ART.C_ZAKUPU_BRUTTO_WAL != 0 ? goOn : window.refuse("Proszę wprowadzić cenę brutto zakupu w walucie!", CurrencyGross);
}

// --- Sale prices

Node SalePriceList::place() { return group(All, Lines, row(Change, Default, stretch()), row(LeastMarkup, Discounted, stretch())); }

void SalePriceList::open()
{
    All.hidden = !maySeeSalePrices(ART.ID_MAGAZYNU);
    Change.disabled = Default.disabled = editing.views();
    Lines.columnOf(line.markup).forbidden = Lines.columnOf(line.margin).forbidden = !editing.may("ArtykCenOZ");
    Lines.emptyText = "Ceny pojawią się po wybraniu kategorii, która je ma";
    Lines.chosen = [this] {
        if (Change.usable()) Change.press();
    };
    window.onKey(Key::F5, [this] { readFor.clear(); });
}

void SalePriceList::reset()
{
    std::string state = sqlText("{} {} {} {} {}", prices.version, ART.ID_KATEGORII, ART.ID_CENY_DOM, ART.MARZOWY, ART.CENA_ZAKUPU_NETTO);
    if (std::exchange(readFor, state) != state) read();
}

void SalePriceList::read()
{
    const auto stored = records<CenaArtykulu>("select * from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU);
    auto storedIn = [&](ref column) {
        auto found = std::ranges::find(stored, column, &CenaArtykulu::ID_CENY);
        return found == stored.end() ? CenaArtykulu() : *found;
    };
    lines.clear();
    // Customers also buy at the price in a column that its category has lost.
    for (const Cena& column : records<Cena>("select * from CENA where ID_CENY in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII={}"
                                            " union select ID_CENY from CENA_ARTYKULU where ID_ARTYKULU={}) order by KOLEJNOSC, ID_CENY",
                                            ART.ID_KATEGORII, ART.ID_ARTYKULU)) {
        const CenaArtykulu own = storedIn(column.ID_CENY);
        Line& added = lines.emplace_back(Line{column.ID_CENY, column.NAZWA, own.SYM_WAL, column.ID_CENY_ZAL != 0});
        if (!own.ID_CENY) continue;
        const Amount price = prices::inColumn(column, own, storedIn(column.ID_CENY_ZAL), POBIERZSTAWKEVAT(ART.VAT_SPRZEDAZY));
        const pricing::Profit profit = pricing::profitOf(ART, own, price);
        added.followsDeliveries = own.AKT_CEN_PRZY_DOSTAWIE;
        added.net = price.net;
        added.gross = price.gross;
        added.markup = profit.markup();
        added.margin = profit.margin();
    }
    Lines.reload();
}

void SalePriceList::fill(Row& row)
{
    constexpr int32 grey = rgb(128, 128, 128);
    row[line.name].icon = line.column == ART.ID_CENY_DOM ? "32redchk" : line.dependent ? "zakaz" : "";
    row[line.followsDeliveries].icon = line.followsDeliveries ? "popraw2" : "zakaz";
    if (line.dependent) row.colour = grey;
}

const SalePriceList::Line* SalePriceList::highlighted()
{
    reset();
    return lines.empty() ? nullptr : &lines[std::size_t(std::clamp<int>(Lines.selectedRow(), 0, int(lines.size()) - 1))];
}

void SalePriceList::change()
{
    if (window.acceptTyped()) return;
    window.select(Lines);
    const Line* chosen = highlighted();
    if (!chosen) MSG_OSTRZEZENIE("Wybrana kategoria nie posiada zdefiniowanych cen sprzedaży!");
    else if (ART.VAT_SPRZEDAZY.blank()) window.refuse("Proszę najpierw ustalić VAT sprzedaży!", *saleVat);
    else prices.edit(chosen->column);
}

void SalePriceList::toggleDefault()
{
    if (window.acceptTyped()) return;
    if (const Line* chosen = highlighted()) ART.ID_CENY_DOM = ART.ID_CENY_DOM == chosen->column ? ref() : chosen->column;
    window.select(Lines);
}

byte SalePriceList::checkDefault()
{
    if (ART.ID_CENY_DOM) return goOn;
    const Line* offered = highlighted();
    if (!offered) return window.refuse("Proszę określić domyślną cenę sprzedaży artykułu!");
    if (confirmed("Nie określono domyślnej ceny sprzedaży artykułu!|Czy ustawić cenę " + CLIP(offered->name) + " jako domyślną?")) {
        ART.ID_CENY_DOM = offered->column;
        return goOn;
    }
    if (Lines.usable()) window.select(Lines);
    return notifyLevel;
}

// --- Promotion

Node Promotion::place() { return column(InForce, group(Terms, formOf(2, From, To, Net, Gross), row(Discounted, stretch(), Percent))); }

void Promotion::open()
{
    inForce = ART.PROMOCJA_OD || ART.PROMOCJA_DO;
    InForce.disabled = editing.views();
    InForce.hidden = Terms.hidden = !maySeeSalePrices(ART.ID_MAGAZYNU);
}

void Promotion::reset() { Terms.disabled = !inForce; }

void Promotion::takeSwitch()
{
    if (!inForce) ART.PROMOCJA_OD = ART.PROMOCJA_DO = 0;
}

void Promotion::takeNet()
{
    if (editing.changed(Net)) ART.CENA_PROMOCJI_B = pricing::saleVatOf(ART).grossOf(ART.CENA_PROMOCJI_N);
}

void Promotion::takeGross()
{
    if (editing.changed(Gross)) ART.CENA_PROMOCJI_N = pricing::saleVatOf(ART).netOf(ART.CENA_PROMOCJI_B);
}

byte Promotion::check()
{
    if (!inForce || !InForce.usable()) return goOn;
    if (!ART.PROMOCJA_DO) return window.refuse("Proszę podać, do kiedy obowiązuje cena promocyjna!", To.Value);
    if (ART.PROMOCJA_OD > ART.PROMOCJA_DO) return window.refuse("Niepoprawny zakres dat obowiązywania ceny promocyjnej!", From.Value);
    if (ART.PROMOCJA_PROCENT != 0 || (ART.CENA_PROMOCJI_N != 0 && ART.CENA_PROMOCJI_B != 0)) return goOn;
    return window.refuse("Cena promocyjna i rabat promocyjny jednocześnie nie mogą być równe 0!", Net);
}

// --- The tab

Node PricesPage::place()
{
    Node individual =
        group("Indywidualne cenniki sprzedaży i zakupu w jedn. mag.", row(ForGroups, ForContractors, stretch()), NoIndividualPrices);
    return tab(Own,
               row(column(group("Jednostka", row(Unit, OtherUnits, stretch())), Purchase, stretch()), column(Sale, individual, Promoted)));
}

Handler PricesPage::opening(void (*list)())
{
    return [this, list] { editing.opens(list); };
}

void PricesPage::open()
{
    unitName = one<std::string>("select NAZWA from JEDNOSTKA where ID_JEDNOSTKI={}", ART.ID_JEDNOSTKI);
    Unit.Value.disabled = OtherUnits.disabled = editing.restricted();
    OtherUnits.accepted = opening(INNEJEDNOSTKIARTYKULU_BRW);
    ForGroups.accepted = opening(INDEKSY_ARTYKULU_BRW);
    ForContractors.accepted = opening(CENNIK_KONTRAHENTA_BRW);
    ForGroups.disabled = !editing.may("ArtykCenSprz") || !editing.may("ArtykCenSprzIG");
    ForContractors.disabled = !editing.may("ArtykCenSprz") || !editing.may("ArtykCenSprzIK");
}

void PricesPage::chooseUnit()
{
    auto picker = [] {
        JEDPOD.read(ART.ID_JEDNOSTKI);
        JEDNOSTKI_BRW("0");
    };
    if (!editing.picks(Unit, picker)) return;
    unitName = JEDPOD.NAZWA;
    if (JEDPOD.ID_JEDNOSTKI != ART.ID_JEDNOSTKI) followUnit(std::exchange(ART.ID_JEDNOSTKI, JEDPOD.ID_JEDNOSTKI));
}

void PricesPage::followUnit(ref former)
{
    const std::string abbreviation = JEDPOD.SKROT;
    const bool keep = !(ART.ID_JEDNOSTKI_SPRZ || ART.ID_JEDNOSTKI_ZAK || ART.ID_JEDNOSTKI_REF)
                      || confirmed("Istnieją inne jednostki ustawione jako domyślne sprzedaży, zakupu lub referencyjne.|"
                                   "Czy nadal mają pozostać jako domyślne?");
    // The former storage unit is no unit of the article any more.
    for (ref* role : {&ART.ID_JEDNOSTKI_SPRZ, &ART.ID_JEDNOSTKI_ZAK, &ART.ID_JEDNOSTKI_REF})
        if (!keep || *role == former) *role = 0;
    if (kindIs("Produkt") && isDefined()) {
        MSG_OSTRZEZENIE(
            "W wyniku zmiany jednostki mogła ulec zmianie definicja produktu.|Proszę się upewnić czy definicja jest prawidłowa.");
        ART.JEDNOSTKA_PROD = abbreviation;
        ART.PRZELICZNIK_PROD = ART.ILOSC_PROD = 1;
    }
}

}
