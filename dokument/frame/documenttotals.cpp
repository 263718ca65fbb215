// Totals of the documents that a list shows, or of those marked in it.
#include "dokument/frame.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/listed.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <fmt/format.h>

namespace {

class Totals : public WINDOWMANAGER {
protected:
    Totals(text procedure, text title, FILEMANAGER& list, int32 marks, byte anyMarked)
        : WINDOWMANAGER(procedure, title), view(list.table().name), filtered(listedCondition(list)),
          marked("a." + std::string(list.table().id()->name) + " in (" + markedSelect(marks) + ")"), markedOnly(anyMarked == 1)
    {
        MarkedOnly.disabled = !markedOnly;
    }
    void hidePurchaseFigures()
    {
        for (Control* secret : std::initializer_list<Control*>{&AtCost, &CostNet, &CostGross, &Receipts, &Earnings}) secret->hidden = true;
    }
    virtual void compute() = 0;
    void recompute() { compute(); }
    void Open() override
    {
        WINDOWMANAGER::Open();
        compute();
    }
    Node scope() { return group("Zakres", FilteredOnly, MarkedOnly); }
    Node figures()
    {
        Node issues = grid(3, stretch(), NetHeading, GrossHeading, AtSalePrices, SaleNet, SaleGross, AtCost, CostNet, CostGross);
        return column(group("Rozchody", issues), group(Receipts, grid(3, AtPurchasePrices, PurchaseNet, PurchaseGross)),
                      group(Earnings, form(Margin, Markup, Profit)));
    }
    std::string documents() const
    {
        return (markedOnly ? marked : readingAll(filtered)) + " and a.FLAGA_STANU<>EditState::added";
    }  // a suspended receipt is no sale yet
    bool inEveryWarehouse(const std::function<bool(ref)>& allowed) const
    {
        if (constexpr ref none; allowed(none)) return true;  // what lies in none needs the right to all
        const auto found = rows<ref>(withoutViews(fmt::format("select distinct a.ID_MAGAZYNU from {} a where {}", view, documents())));
        return std::ranges::all_of(found, [&](auto warehouse) { return allowed(std::get<0>(warehouse)); });
    }
    // All queries give net and gross; the first may add the same at purchase prices, which `withCost` says. `returned` is no cost after all.
    void sum(const std::string& issues, const std::string& receipts, bool withCost, const std::string& returned = {})
    {
        std::tie(saleNet, saleGross, costNet, costGross) = totalsOf(issues);
        if (!returned.empty()) {
            const auto [net, gross, none, nothing] = totalsOf(returned);
            costNet -= net;
            costGross -= gross;
        }
        std::tie(purchaseNet, purchaseGross, std::ignore, std::ignore) = totalsOf(receipts);
        profit = withCost ? saleNet - costNet : 0;
        margin = saleNet != 0 ? profit / saleNet * 100 : 0;
        markup = costNet != 0 ? profit / costNet * 100 : 0;
    }
private:
    static std::tuple<decimal, decimal, decimal, decimal> totalsOf(const std::string& query)
    {
        auto found = tryRows<decimal, decimal, decimal, decimal>(withoutViews(query));
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        return found.empty() ? std::tuple<decimal, decimal, decimal, decimal>() : found[0];
    }
    static Setup figure(const char* tip) { return {.picture = "@n-14_`2", .readOnly = true, .skipped = true, .tip = tip}; }

    const text view;
    const std::string filtered, marked;  // taken at once: another window may describe its own list meanwhile
    byte markedOnly;
    Decimal<2> saleNet, saleGross, costNet, costGross, purchaseNet, purchaseGross, margin, markup, profit;

    Radio FilteredOnly{*this, "tylko dokumenty filtrowane", markedOnly, 0, {.accepted = &Totals::recompute}};
    Radio MarkedOnly{*this, "tylko dokumenty zaznaczone", markedOnly, 1, {.accepted = &Totals::recompute}};
    Label NetHeading{*this, "Netto"}, GrossHeading{*this, "Brutto"};
    Label AtSalePrices{*this, "W cenach sprzedaży", {.width = 20}};
    Entry SaleNet{*this, "", saleNet, figure("Rozchody netto")}, SaleGross{*this, "", saleGross, figure("Rozchody brutto")};
    Label AtCost{*this, "W cenach zakupu", {.width = 20}};
    Entry CostNet{*this, "", costNet, figure("Koszt rozchodów netto")}, CostGross{*this, "", costGross, figure("Koszt rozchodów brutto")};
    Panel Receipts{*this, "Przychody"};
    Label AtPurchasePrices{*this, "W cenach zakupu", {.width = 20}};
    Entry PurchaseNet{*this, "", purchaseNet, figure("Przychody netto")};
    Entry PurchaseGross{*this, "", purchaseGross, figure("Przychody brutto")};
    Panel Earnings{*this, "Wynik"};
    Entry Margin{*this, "Marża [%]", margin, figure("")}, Markup{*this, "Narzut [%]", markup, figure("")};
    Entry Profit{*this, "Zysk", profit, figure("")};
protected:
    Button Close{*this, command::close, &Totals::closes};
};

constexpr text valueColumns = "select sum(a.wartosc_netto), sum(a.wartosc_brutto)";
constexpr text costColumns = ", sum(isnull(wz.wartosc_zakupu_netto,0)), sum(isnull(wz.wartosc_zakupu_brutto,0))";

class SumaDokHandl final : public Totals {
public:
    explicit SumaDokHandl(byte marked)
        : Totals("Suma_DokHandl", "Podsumowanie dokumentów handlowych", DOKH, MarkKind::commercialDocuments, marked)
    {
        help("han_dok.htm");
        layout(column(row(scope(), group("Sumowanie", Brief, Full)), figures(), row(stretch(), Close)));
    }
private:
    byte Init() override
    {
        return mayOrWarned("PodglCen", "Podgląd cen jest wyłączony. Sumowanie nie może być wykonane.") ? WINDOWMANAGER::Init()
                                                                                                       : notifyLevel;
    }

    void compute() override
    {
        if (!inEveryWarehouse([](ref warehouse) { return may("ArtykCenOZ", warehouse); })) hidePurchaseFigures();
        std::string values = std::string(valueColumns) + " from DOKUMENT_HANDLOWY_V a (NOLOCK)";
        std::string withCost =
            std::string(valueColumns).append(costColumns)
            + " from DOKUMENT_HANDLOWY_V a (NOLOCK) inner join "
              "WARTOSC_ZAKUPU_DOKUMENTU_HANDLOWEGO_ZAL wz (NOLOCK) on (a.ID_DOKUMENTU_HANDLOWEGO = wz.ID_DOK_HANDLOWEGO)";
        sum((full ? withCost : values) + " where " + documents() + " and +a.TYP_DOKUMENTU in ('s','ks')",
            values + " where " + documents() + " and a.TYP_DOKUMENTU in ('z','kz')", full);
    }

    byte full = 0;
    Radio Brief{*this, "skrócone (tylko w cenach sprzedaży)", full, 0, {.accepted = &SumaDokHandl::recompute}};
    Radio Full{*this, "pełne (w cenach zakupu i sprzedaży)", full, 1, {.accepted = &SumaDokHandl::recompute}};
};

struct Packaging {
    Text<40> name;
    Text<10> unit;
    Decimal<4> atCustomer, issued, received;  // what came back counts below 0
    Decimal<2> issuedValue, receivedValue;
};

// The list's range of days, "A.DATA between 78000 and 78030", made always true.
std::string withoutDates(std::string condition)
{
    constexpr text range = "A.DATA between";
    std::size_t start = condition.find(range);
    int length = 0;
    if (start != std::string::npos) std::sscanf(condition.c_str() + start + range.size(), " %*d and %*d%n", &length);
    return length == 0 ? condition : condition.replace(start, range.size() + std::size_t(length), " 1=1");
}

class SumaDokMag final : public Totals {
public:
    SumaDokMag(byte marked, byte packaging)
        : Totals("Suma_DokMag", "Podsumowanie dokumentów magazynowych", DOKMAG, MarkKind::warehouseDocuments, marked)
    {
        help("mag_dok_lis.htm");
        Balance.Popup.add("Eksport do Excela", &SumaDokMag::exportBalance, "export");
        layout(column(scope(), tabs(Pages, tab(Values, column(figures(), stretch())), tab(Returnable, column(Balance, AllDates))), Partial,
                      row(stretch(), Close)));
        Pages.bringForward(packaging == 1 ? Returnable : Values);
    }
private:
    // A tab is computed when it comes forward: zeros left on it would read as a result.
    void compute() override
    {
        Partial.hidden = inEveryWarehouse(maySeeAllPrices);
        if (!Partial.hidden) hidePurchaseFigures();
        if (Pages.front() == 2) return computeBalance();
        const std::string priced = documents() + " and " + pricesVisible();
        sum(std::string(valueColumns).append(costColumns)
                + " from DOKUMENT_MAGAZYNOWY_V a (NOLOCK) inner join "
                  "WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO wz (NOLOCK) on (a.ID_DOK_MAGAZYNOWEGO = wz.ID_DOK_MAGAZYNOWEGO) where "
                + priced + " and a.ROZCHOD=1",
            std::string(valueColumns) + " from DOKUMENT_MAGAZYNOWY_V a (NOLOCK) where " + priced + " and a.PRZYCHOD=1", true,
            costOfReturned(priced));
    }
    // Lent packaging takes along what it has cost, as far as its loan is among the documents; else what it came back for.
    // Few documents lend any, so the join begins with them.
    static std::string costOfReturned(const std::string& documents)
    {
        const auto share = [](const std::string& cost, const std::string& worth) {
            return "round(total(iif(issued>received, " + cost + "*received/issued, " + cost + "+" + worth
                   + "*(received-issued)/received)), 2)";
        };
        return "select " + share("net", "worth") + ", " + share("gross", "worthGross")
               + ", 0, 0 from (select total(p.opakowania_wydano) as issued, total(p.opakowania_przyjeto) as received,"
                 " total((select total(z.NETTO) from ZAKUP_WYDANIA z where z.ID_POZ_DOK_MAG=p.ID_POZ_DOK_MAG)) as net,"
                 " total((select total(z.BRUTTO) from ZAKUP_WYDANIA z where z.ID_POZ_DOK_MAG=p.ID_POZ_DOK_MAG)) as gross,"
                 " total(round(p.cena_netto*p.opakowania_przyjeto,2)) as worth,"
                 " total(round(p.cena_brutto*p.opakowania_przyjeto,2)) as worthGross from DOKUMENT_MAGAZYNOWY_V a"
                 " cross join pozycja_dokumentu_magazynowego p on (a.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO) where "
               + documents + " and a.RODZAJ_DOKUMENTU='RO' group by p.id_artykulu) where received>0";
    }
    void computeBalance()
    {
        const std::string price = "(case when " + pricesVisible() + " then p.cena_netto else 0 end)";
        auto found = tryRows<std::string, std::string, decimal, decimal, decimal, decimal>(
            "select r.nazwa, j.skrot, sum(p.opakowania_wydano), sum(round(" + price
            + "*p.opakowania_wydano,2)), "
              "sum(-p.opakowania_przyjeto), sum(-round("
            + price
            + "*p.opakowania_przyjeto,2)) from DOKUMENT_MAGAZYNOWY_V a "
              "inner join pozycja_dokumentu_magazynowego p on (a.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO) "
              "inner join artykul r on (p.id_artykulu=r.id_artykulu) inner join jednostka j on (r.id_jednostki=j.id_jednostki) where "
            + (allDates ? withoutDates(documents()) : documents())
            + " and a.RODZAJ_DOKUMENTU='RO' and (p.opakowania_wydano<>0 or p.opakowania_przyjeto<>0) "
              "group by r.nazwa,j.skrot order by r.nazwa,j.skrot");
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        balance.clear();
        for (auto& [name, unit, issued, issuedValue, received, receivedValue] : found)
            balance.push_back({name, unit, std::max(issued + received, 0.0), issued, received, issuedValue, receivedValue});
        Balance.reload();
    }
    void exportBalance() { EXPORTBROWSERTOEXCEL(Balance); }

    byte allDates = 0;
    std::vector<Packaging> balance;
    Packaging line;

    Label Partial{*this, "Pominięto wartości, do których nie masz uprawnień."};
    Sheet Pages{*this, {.changed = &SumaDokMag::recompute}};
    Tab Values{*this, "&Podsumowanie"}, Returnable{*this, "&Bilans opakowań"};
    MemoryList Balance{*this,
                       balance,
                       line,
                       {{"Opakowanie", line.name, "", 28},
                        {"j.m.", line.unit, "", 5},
                        {"Stan u klienta", line.atCustomer},
                        {"Ilość wyd.", line.issued},
                        {"Wartość wyd.", line.issuedValue},
                        {"Ilość przyj.", line.received},
                        {"Wartość przyj.", line.receivedValue}}};
    Check AllDates{*this, "Nie uwzględniaj zakresu dat", allDates, {.accepted = &SumaDokMag::recompute}};
};

}

void Suma_DokHandl(byte marked) { SumaDokHandl{marked}.Run(); }
void Suma_DokMag(byte marked, byte packaging) { SumaDokMag{marked, packaging}.Run(); }
