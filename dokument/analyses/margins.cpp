// Margin and markup: of a document, of a position being entered, and of the default sale price over a purchase.
#include "platform/procedures/prices/margins.hpp"
#include "dokument/analyses.hpp"
#include "dokument/analyses/margincolumns.hpp"
#include "dokument/frame/figures.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/values/positionvalue.hpp"
#include <fmt/format.h>

namespace {
using prices::percentOf, prices::PositionMargin;

constexpr text noMargins = "Brak uprawnień na oglądanie cen zakupu oraz narzutów i marż!";
bool maySeeMargins(ref warehouse) { return mayOrWarned("ArtykCenOZ", noMargins, warehouse); }

// --- Of a document

struct DocumentTerms {
    bool sells, byGross;
    ref warehouse, type;
};

class DocumentMargins final : public WINDOWMANAGER {
public:
    DocumentMargins(const DocumentTerms& terms, const std::string& filter, text order)
        : WINDOWMANAGER("SpecyfikacjaMarzy", "Specyfikacja marży i narzutu"), terms(terms), order(order),
          withheld(terms.sells && !maySeeCosts(filter))
    {
        help("dok_mag.htm");
        Rows.setFilter(filter);
        Rows.emptyText = "Brak pozycji";
        layout(column(Rows, row(Totals, stretch(), Close)));
    }
private:
    // The goods of an invoice may come from other warehouses than its own.
    bool maySeeCosts(const std::string& positions) const
    {
        const auto warehouses = rows<ref>("select distinct ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU in"
                                          " (select A.ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO A where "
                                          + positions + ")");
        return std::ranges::all_of(warehouses, [this](const auto& each) { return may("ArtykCenOZ", std::get<ref>(each), terms.type); });
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        if (!order.empty()) Rows.SetOrder(order);
        if (withheld) return Totals.hide();
        for (const auto& position : records<PozycjaDokumentuMagazynowegoV>(Rows.statement())) Totals.add(marginOf(position), terms.byGross);
    }

    PositionMargin marginOf(const PozycjaDokumentuMagazynowegoV& p) const
    {
        const int sign = p.RODZAJ_POZYCJI == (terms.sells ? "P" : "R") ? -1 : 1;
        const PositionValue value(p, terms.byGross ? p.CENA_BRUTTO : p.CENA_NETTO);
        const decimal marginPurchase = terms.byGross ? money(value.quantity * p.CZB_MARZA) : 0;
        const Amount sale = terms.byGross ? Amount{money(OBLICZNETTO(value.value, p.KOD_VAT, 0, marginPurchase)), value.value}
                                          : Amount{value.value, money(OBLICZBRUTTO(value.value, p.KOD_VAT))};
        PositionMargin m;
        m.name = p.NAZWA;
        m.index = p.INDEKS_KATALOGOWY;
        m.quantity = sign * value.quantity;
        const bool bought = !terms.sells && p.RODZAJ_POZYCJI == "P";  // costs what it is worth, and brings nothing yet
        const Amount cost = marginPurchase != 0 ? Amount{0, marginPurchase} : bought ? sale : costOf(p.ID_POZ_DOK_MAG);
        m.weigh(sale * sign, cost * sign);
        if (p.CZB_MARZA != 0) m.netProfit = 0;
        return m;
    }

    // A correction's row shows the whole sale as it stands now, and so the whole cost.
    static Amount costOf(ref position)
    {
        const auto found = rows<decimal, decimal>("select * from dbo.HX_FuncPodajWartZakupuPozDokHandl({},0)", position);
        return {std::get<0>(found.at(0)), std::get<1>(found.at(0))};
    }

    void fillRow(Row& row)
    {
        shown = marginOf(POZDOKMAGV);
        if (withheld) withholdCosts(row, shown);
    }

    DocumentTerms terms;
    std::string order;
    bool withheld;
    PositionMargin shown;

    Browse Rows{*this, POZDOKMAGV, marginColumns(shown, "Marża [%]", "Narzut [%]"), {.row = &DocumentMargins::fillRow}};
    MarginTotals Totals{*this};
    Button Close{*this, command::close, &DocumentMargins::closes};
};

// --- Of a position being entered

std::optional<PositionMargin> forecastOf(const ForecastPosition& p, bool checkOnly)
{
    const auto found = records<PositionMargin>(call(WU_PrognozaMarzyPozycji{.position = p.position,
                                                                            .company = GLO::ID_FIRMY,
                                                                            .article = p.article,
                                                                            .direction = text(p.side),
                                                                            .factor = p.factor,
                                                                            .quantity = p.quantity,
                                                                            .mode = text(p.calculation),
                                                                            .day = p.day,
                                                                            .valuation = text(p.valuation),
                                                                            .packagingIssued = p.packagingIssued,
                                                                            .registration = p.registrationMode,
                                                                            .delivery = p.delivery,
                                                                            .gross = p.gross,
                                                                            .net = p.net,
                                                                            .withdrawal = text(POBIERZPARAMKONF("s", "FIFO_LIFO")),
                                                                            .ofOrder = p.ofOrder != 0,
                                                                            .checkOnly = checkOnly}));
    if (!found.empty()) return found[0];
    MSG_OSTRZEZENIE(FILEERRORMSG());
    return std::nullopt;
}

class PositionForecast final : public WINDOWMANAGER {
public:
    PositionForecast(const PositionMargin& found, bool ofOrder)
        : WINDOWMANAGER("PrognozaMarzyPozycjiFunc", "Specyfikacja marży dla pozycji"), forecast{found}
    {
        help(ofOrder ? "mag_zam.htm" : "dok_mag.htm");
        Rows.Control::lines = 2;
        layout(column(Rows, row(Remark, stretch(), Close)));
    }
private:
    void fillRow(Row& row) { warnOfLosses(row, shown); }

    std::vector<PositionMargin> forecast;
    PositionMargin shown;
    MemoryList Rows{*this, forecast, shown, marginColumns(shown, "Marża %", "Narzut %"), &PositionForecast::fillRow};
    Label Remark{*this, forecast[0].message};
    Button Close{*this, command::close, &PositionForecast::closes};
};

std::string spelledPercent(decimal percent) { return replaced(fmt::format("{:.2f} %", percent), ".", ","); }

// --- Of the default sale price

class DefaultSalePrice final : public WINDOWMANAGER {
public:
    DefaultSalePrice(bool byNet, ref article) : WINDOWMANAGER("Domyslna_cena_sprzedazy", "Prognozowany narzut/marża")
    {
        aside = true;
        for (const auto& found : rows<decimal, std::string, decimal>(
                 std::string("select ") + (byNet ? "HX_Func_CenaNettoArtykulu" : "HX_Func_CenaBruttoArtykulu")
                     + "(a.ID_ARTYKULU, a.ID_CENY_DOM), rtrim(c.SYM_WAL), c.PRZELICZNIK_WAL from ARTYKUL a"
                       " join CENA_ARTYKULU c on c.ID_ARTYKULU=a.ID_ARTYKULU and c.ID_CENY=a.ID_CENY_DOM where a.ID_ARTYKULU={}",
                 article))
            std::tie(price, currency, rate) = found;
        layout(form(row(Price, Currency), row(Markup, MarkupSign), row(Margin, MarginSign)));
    }
private:
    byte TakeEvent() override
    {
        if (event() != Event::Scanned) return WINDOWMANAGER::TakeEvent();
        if (ParametryPrognozyNarzutu.purchasePrice == -1) closes();
        return notifyLevel;
    }

    void Reset() override
    {
        const MarkupForecast& told = ParametryPrognozyNarzutu;
        decimal sale = price, purchase = told.purchasePrice;
        if (purchase < 0) return;
        if (currency != CLIP(told.currency)) {
            if (!told.currency.blank()) purchase = money(purchase * told.rate);
            if (!currency.empty()) sale = money(sale * rate);
        }
        markup = percentOf(sale - purchase, purchase);
        margin = percentOf(sale - purchase, sale);
    }

    byte Kill() override
    {
        ParametryPrognozyNarzutu.purchasePrice = 0;
        return WINDOWMANAGER::Kill();
    }

    decimal price = 0, rate = 0, markup = 0, margin = 0;
    std::string currency;
    Entry Price{*this, "Domyślna cena", price, {.picture = amountPicture, .readOnly = true}};
    Label Currency{*this, "", currency, {.width = 4}};
    Entry Markup{*this, "Narzut", markup, {.picture = amountPicture, .readOnly = true}};
    Label MarkupSign{*this, "%", {.width = 4}};
    Entry Margin{*this, "Marża", margin, {.picture = amountPicture, .readOnly = true}};
    Label MarginSign{*this, "%", {.width = 4}};
};

}

void SpecyfikacjaMarzy(Specified kind, ref document, ref position, text order)
{
    const bool commercial = kind == Specified::invoice;
    const DocumentTerms terms =
        commercial ? DocumentTerms{DOKH.TYP_DOKUMENTU != "z", isGross(DOKH.OBLICZANIE_WG_CEN), DOKH.ID_MAGAZYNU, DOKH.ID_TYPU}
                   : DocumentTerms{DOKMAG.RODZAJ_DOKUMENTU == "WZ" || DOKMAG.RODZAJ_DOKUMENTU == "MW", isGross(DOKMAG.BRUTTO_NETTO),
                                   DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU};
    // The values of a purchase, and of an issue at purchase prices, are such prices themselves.
    const bool atCost = !terms.sells || (!commercial && DOKMAG.WYCENA == "Z");
    const bool mayOpen = atCost ? maySeeMargins(terms.warehouse) : maySomewhereOrWarned("ArtykCenOZ", noMargins);
    if (!mayOpen) return;
    if (const text missing = commercial ? missingForPrices(DOKH) : missingForPrices(DOKMAG); !missing.empty())
        return MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na oglądanie cen na dokumencie!", missing));
    // A position that the pending change has deleted stays with quantity 0.
    std::string filter = sqlText(commercial ? "A.ID_DOK_HANDLOWEGO={}" : "A.ID_DOK_MAGAZYNOWEGO={}", document) + " and A.ILOSC<>0";
    if (position > 0) filter += sqlText(" and A.ID_POZ_DOK_MAG={}", position);
    DocumentMargins(terms, filter, order).Run();
}

void PokazPrognozeMarzyPozycji(const ForecastPosition& position)
{
    if (!maySeeMargins(position.warehouse)
        || (position.ofOrder && !mayOrWarned("ArtykCenSprz", "Brak uprawnień na oglądanie cen sprzedaży!", position.warehouse)))
        return;
    if (const auto found = forecastOf(position, false)) PositionForecast(*found, position.ofOrder).Run();
}

bool PrognozaMarzyPozycjiFunc(const ForecastPosition& position)
{
    if (position.ofOrder && !settingIs("s", "MinNarzutZam")) return true;
    const auto found = forecastOf(position, true);
    // Over a cost of nothing no price could reach the least markup.
    if (!found || found->netCost == 0 || found->markup >= found->leastMarkup) return true;
    if (may("ArtykCenOZ", position.warehouse))
        MSG_OSTRZEZENIE(
            fmt::format("Minimalny narzut dla artykułu {} wynosi {} i jest większy niż prognozowany dla zatwierdzanej pozycji {}."
                        " Proszę zmienić cenę sprzedaży.",
                        found->name, spelledPercent(found->leastMarkup), spelledPercent(found->markup)));
    else
        MSG_OSTRZEZENIE("Minimalny narzut dla artykułu " + found->name
                        + " jest większy niż prognozowany dla zatwierdzanej pozycji. Proszę zmienić cenę sprzedaży.");
    return false;
}

void DOMYSLNA_CENA_SPRZEDAZY(text calculation, ref article)
{
    if (maySeeMargins(warehouseOfArticle(article))) DefaultSalePrice(same(calculation, "Netto"), article).Run();
}
