// How much of which article to order from whom. A few statements read the figures of all articles; the rest is arithmetic.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/generator/formula.hpp"
#include "platform/procedures/orders/generator/generator.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/values/xml.hpp"
#include <algorithm>
#include <unordered_map>
#include <unordered_set>

namespace orders::generator {
namespace {
struct Source {
    ref supplier;
    decimal lastReceipt = 0, price = 0, days = 0;
};

struct Need {
    ref article, producer, preferred;
    decimal step = 0;     // the quantity is a multiple of it; 0 = any
    decimal arrived = 0;  // for customers' orders, on orders to suppliers
    Figures figures{};
    Source source{};
};

const std::vector<int> stockFigures{stock, available, reserved, minimum, maximum, fromSuppliers};
const std::string stockColumns =
    "A.STAN, A.STAN - A.ILOSC_EDYTOWANA - A.ZAREZERWOWANO, A.ZAREZERWOWANO, A.STAN_MINIMALNY, A.STAN_MAKSYMALNY, A.OD_DOSTAWCOW";

// The row has an article, then a number for each variable.
void addFigures(Need& need, const std::vector<int>& targets, const std::vector<Value>& row, decimal factor = 1)
{
    for (std::size_t i = 0; i < targets.size(); ++i) need.figures[targets[i]] += factor * fromValue<decimal>(row[i + 1]);
}

struct Selection : Group {
    COLUMN(Text<50>,    NAZWA);
    COLUMN(std::string, DEFINICJA);
};

class Preparation {
public:
    Preparation(Server& db, const WU_GenZam_Przygotowanie& a) : db(db), a(a)
    {
        readSettings();
        readSuppliers();
        readArticles();
        addOtherWarehouses();
        addBuffered();
        addDemand();
        addFields();
        if (!ordersAllFromOne()) findSources();
    }

    Rows proposals() const
    {
        std::vector<std::tuple<std::int64_t, std::size_t, decimal>> found;
        for (std::size_t place = 0; place < needs.size(); ++place) {
            const ref supplier = supplierOf(needs[place]);
            if (!supplier && s.RODZAJ_DOSTAWCY) continue;
            if (const decimal quantity = quantityFor(needs[place]); quantity > 0) found.emplace_back(supplier, place, quantity);
        }
        std::ranges::sort(found);
        Rows rows{{"id_artykulu", "id_kontrahenta", "ilosc_do_zamowienia"}, {}};
        for (auto [supplier, place, quantity] : found) rows.add(needs[place].article, ref(supplier), quantity);
        return rows;
    }
private:
    std::string usersRows() const
    {
        return sqlText("from TORVAN_DEFINICJA_FILTRA d join TORVAN_FILTR_UZYTKOWNIKA u on u.ID_FILTRA = d.ID_FILTRA"
                       " where d.PODSYSTEM = {} and u.ID_FIRMY = {} and u.ID_UZYTKOWNIKA = {}",
                       subsystem, a.company, a.user);
    }

    Selection selection(ref id, text missing) const
    {
        auto found = readOne<Selection>(db, usersRows() + sqlText(" and d.ID_FILTRA = {} and u.DEFINICJA <> ''", id));
        if (!found) throw Refusal(missing);
        return *found;
    }

    // Over alias A.
    static std::string conditionOf(const Selection& chosen, const std::string& id)
    {
        if (chosen.NAZWA == byFilter) return "(" + chosen.DEFINICJA + ")";
        return id + " in " + (chosen.NAZWA == oneChosen ? listOf(idsIn(chosen.DEFINICJA)) : chosen.DEFINICJA);
    }

    void readSettings()
    {
        const auto xml = db.value<std::string>("select u.OPIS_DEFINICJI " + usersRows() + sqlText(" and d.NAZWA = {}", subsystem));
        if (xml.empty()) throw Refusal("Nie zapisano ustawień generatora zamówień!");
        fromXml(xml, s);
        if (s.DOWOLNY_WZOR) {
            std::vector<std::string> offered;
            for (auto& [name] : db.select<std::string>("select ZMIENNA from TORVAN_GENZAM_LISTAZM")) offered.push_back(name);
            formula.emplace(s.WZOR, offered);
        }
        if (s.MAGAZYNY == presentWarehouse) return;
        std::string alike = sqlText("select ID_MAGAZYNU from MAGAZYN A where ID_FIRMY = {} and WYROZNIK_SYNCHRONIZACJI ="
                                    " (select WYROZNIK_SYNCHRONIZACJI from MAGAZYN where ID_MAGAZYNU = {})",
                                    a.company, a.warehouse);
        if (s.MAGAZYNY == markedWarehouses)
            alike += " and " + conditionOf(selection(s.ID_FILTRA_MAGAZYNOW, "Proszę zdefiniować filtr magazynów!"), "A.ID_MAGAZYNU");
        warehouses = readIds(db, alike);
    }

    // An internal receipt names a contractor too, but he has delivered nothing.
    std::string purchaseTypes() const
    {
        return listOf(readIds(db,
                              "select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY = {} and RODZAJ in ('Przychód', 'Zakup usług')"
                              " and SYGNATURA <> 'PW'",
                              a.company));
    }

    // A further condition over alias h.
    std::string inPeriod() const
    {
        if (single || !s.UWZGLEDNIAJ_ZAKRES) return {};
        return sqlText(" and h.DATA between {} and {}", int32(s.DATA_OD), s.DATA_DO ? s.DATA_DO : TODAY());
    }

    void readSuppliers()
    {
        std::string condition = "not A.ZABLOKOWANY";
        if (s.RODZAJ_DOSTAWCY) {
            const Selection chosen = selection(s.ID_FILTRA, "Proszę zdefiniować wartość wybranego filtra dostawców!");
            single = chosen.NAZWA == oneChosen;
            condition += " and " + conditionOf(chosen, "A.ID_KONTRAHENTA");
        }
        if (!single && s.UWZGLEDNIAJ_ZAKRES)
            condition +=
                " and A.ID_KONTRAHENTA in (select h.ID_KONTRAHENTA from DOKUMENT_MAGAZYNOWY h where h.FLAGA_STANU <> EditState::added"
                " and h.ID_MAGAZYNU in "
                + listOf(warehouses) + " and h.ID_TYPU in " + purchaseTypes() + inPeriod() + ")";
        for (ref id : readIds(db, "select A.ID_KONTRAHENTA from KONTRAHENT A where " + condition)) suppliers.insert(id);
    }

    // An indivisible unit of purchase is ordered whole, and so is an indivisible unit of storage.
    void readArticles()
    {
        constexpr text kinds = "TUPMO";
        std::string letters;
        for (std::size_t i = 0; i < s.RODZAJE_TOWAROW.size() && i < kinds.size(); ++i)
            if (s.RODZAJE_TOWAROW[i] == '1') letters += kinds[i];
        std::string where = sqlText(" where A.ID_MAGAZYNU = {} and instr({}, substr(A.RODZAJ, 1, 1)) > 0 and not A.ZABLOKOWANY"
                                    " and not A.MARZOWY and A.FLAGA_STANU <> EditState::added",
                                    a.warehouse, letters);
        if (s.FILTR_TOWAROW)
            where +=
                " and "
                + conditionOf(selection(s.ID_FILTRA_ARTYKULU, "Proszę zdefiniować wartość wybranego filtra asortymentu!"), "A.ID_ARTYKULU");
        const std::string factor = savedColumn("JEDNOSTKA", "PRZELICZNIK", "j"), unit = savedColumn("ARTYKUL", "ID_JEDNOSTKI_ZAK", "A");
        const Rows found =
            db.run("select A.ID_ARTYKULU, " + stockColumns
                   + ", A.ID_PRODUCENTA, A.ID_DOSTAWCY_PREFEROWANEGO, coalesce("
                     "(select "
                   + factor + " from JEDNOSTKA j where j.ID_JEDNOSTKI = " + unit
                   + " and not j.PODZIELNA),"
                     " (select 1 from JEDNOSTKA j where j.ID_JEDNOSTKI = A.ID_JEDNOSTKI and not j.PODZIELNA), 0) from ARTYKUL A"
                   + where + " order by A.NAZWA, A.ID_ARTYKULU");
        needs.reserve(found.rows.size());
        places.reserve(found.rows.size());
        for (const auto& row : found.rows) {
            const auto terms = std::span(row).last<3>();
            places[fromValue<ref>(row[0])] = needs.size();
            Need& need = needs.emplace_back(
                Need{fromValue<ref>(row[0]), fromValue<ref>(terms[0]), fromValue<ref>(terms[1]), fromValue<decimal>(terms[2])});
            if (std::ranges::count(warehouses, a.warehouse)) addFigures(need, stockFigures, row);
        }
    }

    // An article of another warehouse is the same one when it has the same catalogue index.
    void addOtherWarehouses()
    {
        if (s.MAGAZYNY == presentWarehouse) return;
        const std::string others =
            " from ARTYKUL A where A.ID_MAGAZYNU in " + listOf(warehouses) + sqlText(" and A.ID_MAGAZYNU <> {}", a.warehouse);
        for (auto [id, own] :
             db.select<ref, ref>(sqlText("select A.ID_ARTYKULU, (select min(x.ID_ARTYKULU) from ARTYKUL x where x.ID_MAGAZYNU = {}"
                                         " and x.INDEKS_KATALOGOWY = A.INDEKS_KATALOGOWY)",
                                         a.warehouse)
                                 + others + " and A.INDEKS_KATALOGOWY <> ''"))
            if (const auto same = places.find(own); same != places.end()) places.emplace(id, std::size_t(same->second));
        add(stockFigures, "select A.ID_ARTYKULU, " + stockColumns + others);
    }

    // An article's own figure counts the main register only, and what an earlier run has proposed waits in the buffer.
    void addBuffered()
    {
        add({fromSuppliers},
            sqlText("select p.ID_ARTYKULU, p.ZAMOWIONO - p.ZREALIZOWANO from ZAMOWIENIE z cross join POZYCJA_ZAMOWIENIA p"
                    " on p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA where z.NIETYPOWE and z.NIETYPOWE = 1 and z.TYP = {}"
                    " and z.TRYBREJESTRACJI = {} and z.FLAGA_STANU <> {} and p.ZAMOWIONO > p.ZREALIZOWANO and z.ID_MAGAZYNU in ",
                    +toSupplier, +buffer, +added)
                + listOf(warehouses));
    }

    Need* needOf(ref article)
    {
        const auto found = places.find(article);
        return found == places.end() ? nullptr : &needs[found->second];
    }

    void add(const std::vector<int>& targets, const std::string& sql, decimal factor = 1)
    {
        for (const auto& row : db.run(sql).rows)
            if (Need* need = needOf(fromValue<ref>(row[0]))) addFigures(*need, targets, row, factor);
    }

    bool wanted(Variable variable, bool basis) const { return formula ? formula->uses(variable) : basis; }

    // The components of the products in rows `p`. A production order may name a variant that was deleted since.
    static std::string components(const std::string& quantity, const std::string& rows)
    {
        return "select d.ID_SKLADNIKA, total(d.ILOSC * " + quantity + " * 1.0 / coalesce(nullif(w.ILOSC_PROD, 0), 1)) from (" + rows
               + ") p join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU join PRODUKT_WARIANT w on w.ID_WARIANTU ="
                 " coalesce((select ID_WARIANTU from PRODUKT_WARIANT where ID_WARIANTU = p.ID_WARIANTU), "
               + orders::usualVariant + ") join " + savedRows("DEFINICJA_PRODUKTU") + " d on d.ID_WARIANTU = w.ID_WARIANTU group by 1";
    }

    std::string openCustomerPositions() const
    {
        std::string open =
            sqlText(
                "select o.ID_POZYCJI_ZAMOWIENIA, o.ID_ARTYKULU, o.ID_WARIANTU, o.ZAMOWIONO - o.ZREALIZOWANO as OTWARTE from POZYCJA_ZAMOWIENIA o"
                " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA where o.ZAMOWIONO > o.ZREALIZOWANO"
                " and o.TYP = {} and o.TRYBREJESTRACJI = {}",
                +fromCustomer, +mainRegister)
            + " and z.ID_MAGAZYNU in " + listOf(warehouses);
        if (formula) return open;  // the choice of orders is grey then
        if (s.JAKIE_ZAM_OD_ODBIORCOW == dueOrders) open += sqlText(" and z.DATA_REALIZACJI <= {}", s.TERMIN_REALIZACJI);
        if (s.JAKIE_ZAM_OD_ODBIORCOW == markedOrders) open += " and z.ID_ZAMOWIENIA in " + marked(MarkKind::orders, a.user);
        return open;
    }

    // What suppliers were asked for and have delivered lies ready for these customers, reserved or not, and is not ordered once more. What is
    // reserved for others isn't theirs.
    void addArrived()
    {
        for (const auto& [article, quantity] : db.select<ref, decimal>(
                 "with p as materialized (" + openCustomerPositions()
                 + ") select d.ID_ARTYKULU, total(d.ILOSC - d.WYDANO - d.ZAREZERWOWANO + (select total(r.ZAREZERWOWANO)"
                   " from TABELA_POWIAZAN_ZAMOWIEN r where r.ID_POZ_DOK_MAG = d.ID_POZ_DOK_MAG"
                   " and r.REZ_REALIZ = TabelaPowiazanZamowien::reservation and r.ID_POZYCJI_ZAMOWIENIA in"
                   " (select ID_POZYCJI_ZAMOWIENIA from p))) from (select distinct ID_ARTYKULU from p) a"
                   " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO d on d.ID_ARTYKULU = a.ID_ARTYKULU and d.POZ_PRZYCHODU_OK"
                   " and d.POZ_PRZYCHODU_OK = 1 and d.ILOSC > d.WYDANO cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o"
                   " on o.ID_POZ_DOK_MAG = coalesce(d.ID_POZ_ORYGINALNEJ, d.ID_POZ_DOK_MAG) where o.ID_POZ_ZAM is not null group by 1"))
            if (Need* need = needOf(article)) need->arrived += quantity;
    }

    void addDemand()
    {
        const std::string inWarehouses = "ID_MAGAZYNU in " + listOf(warehouses);
        const bool ofAllOrders = formula || s.JAKIE_ZAM_OD_ODBIORCOW == allOrders;
        if (wanted(forCustomers, s.ZAM_OD_ODBIORCOW))
            add({forCustomers}, ofAllOrders ? "select ID_ARTYKULU, DO_ODBIORCOW from ARTYKUL where DO_ODBIORCOW > 0 and " + inWarehouses
                                            : "select ID_ARTYKULU, OTWARTE from (" + openCustomerPositions() + ") p");
        if (s.ZAM_OD_ODBIORCOW && !countsStock()) addArrived();
        if (wanted(forOrderedProducts, false)) add({forOrderedProducts}, components("p.OTWARTE", openCustomerPositions()));
        if (wanted(forProduction, s.ZLECENIA_PROD))
            add({forProduction}, components("p.ILOSC", "select q.ID_ARTYKULU, q.ID_WARIANTU, q.ILOSC from ZLECENIE_PRODUKCYJNE h"
                                                       " join POZYCJE_ZLECENIA q on q.ID_ZLECENIA = h.ID_ZLECENIA where not h.STAN and h."
                                                           + inWarehouses));
        if (!wanted(forecast, s.ANALIZA_ROZCHODOW)) return;
        const int days = s.OKRES_ANALIZY_DO - s.OKRES_ANALIZY_OD + 1;
        if (!s.OKRES_ANALIZY_OD || days < 1) throw Refusal("Proszę podać poprawny okres analizy rozchodów!");
        add({forecast},
            sqlText("select h.ID_ARTYKULU, total(case h.RODZAJ when 'R' then h.ILOSC2 else -h.ILOSC2 end) from HISTORIA_MAGAZYNU h"
                    " cross join ARTYKUL x on x.ID_ARTYKULU = h.ID_ARTYKULU where h.DATA between {} and {}",
                    s.OKRES_ANALIZY_OD, s.OKRES_ANALIZY_DO)
                + " and h.ID_TYPU in " + listOf(idsIn(s.DOK_ROZCHODU)) + " and x." + inWarehouses + " group by 1",
            decimal(s.DNI_PROGNOZY) / days);
    }

    // A field that holds no number counts as 0.
    void addFields()
    {
        for (int variable = firstField; variable < variableCount; ++variable)
            if (formula && formula->uses(variable))
                add({variable}, "select ID_ARTYKULU, replace(replace(POLE" + std::to_string(variable - firstField + 1)
                                    + sqlText(", ' ', ''), ',', '.') * 1.0 from ARTYKUL where ID_MAGAZYNU = {}", a.warehouse));
    }

    bool ordersAllFromOne() const { return single && !s.TOWAR_OD_DOSTAWCOW; }

    // Lower is better.
    std::array<decimal, 3> rankOf(const Source& source) const
    {
        switch (s.PROPOZYCJE_DOSTAWCOW) {
        case cheapest: return {source.price, -source.lastReceipt, 0};
        case fastest: return {source.days, -source.lastReceipt, 0};
        case fastestOfCheapest: return {source.price, source.days, -source.lastReceipt};
        case cheapestOfFastest: return {source.days, source.price, -source.lastReceipt};
        default: return {-source.lastReceipt, 0, 0};
        }
    }

    // An article that the formula fails for counts only if it turns out to have a supplier.
    bool mayBeOrdered(const Need& need) const
    {
        try {
            return quantityFor(need) > 0;
        } catch (const Refusal&) {
            return true;
        }
    }

    // Selects article, supplier and the figures of a `Source`. It leaps along the key of the deliveries from one supplier of an article to
    // the next and reads only his latest ones, so it takes no longer as the years go by. Who delivered none on an order is the slowest.
    std::string sourcesOf(const Batch& articles) const
    {
        constexpr int timedDeliveries = 10, slowest = 1'000'000;
        const std::string deliveries = " from HISTORIA_DOSTAW h where h.ID_ARTYKULU = s.ARTICLE";
        const std::string latestFirst = deliveries + " and h.ID_KONTRAHENTA = s.SUPPLIER and h.ID_TYPU in " + purchaseTypes() + inPeriod()
                                        + " order by h.DATA desc, h.ID_POZYCJI desc limit ";
        const std::string price = "(select round(p.CENA_NETTO * (100 + p.RABAT) * (100 + p.RABAT2) / 10000.0 / p.PRZELICZNIK, 6)"
                                  " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_POZ_DOK_MAG = (select h.ID_POZYCJI"
                                  + latestFirst + "1))";
        const std::string days = sqlText("(select coalesce(avg(h.DATA - z.DATA), {}) from (select h.DATA, h.ID_POZYCJI", slowest)
                                 + latestFirst + std::to_string(timedDeliveries)
                                 + ") h cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
                                   " cross join POZYCJA_ZAMOWIENIA o on o.ID_POZYCJI_ZAMOWIENIA = p.ID_POZ_ZAM"
                                   " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA)";
        const int proposal = single ? +latest : s.PROPOZYCJE_DOSTAWCOW;
        return "with recursive s(ARTICLE, SUPPLIER) as (select ID, 0 from " + articles.source()
               + " b union all select ARTICLE, (select min(h.ID_KONTRAHENTA)" + deliveries
               + " and h.ID_KONTRAHENTA > s.SUPPLIER) from s where SUPPLIER is not null)"
                 " select ARTICLE, SUPPLIER, (select h.DATA * 1000000000 + h.ID_POZYCJI"
               + latestFirst + "1), " + (proposal == latest || proposal == fastest ? "0" : price) + ", "
               + (proposal == latest || proposal == cheapest ? "0" : days) + " from s where SUPPLIER > 0";
    }

    void findSources()
    {
        if (!single && s.PROPOZYCJE_DOSTAWCOW >= producer) return;
        std::vector<std::int64_t> sought;
        for (auto [article, place] : places)
            if (mayBeOrdered(needs[place])) sought.push_back(article);
        std::ranges::sort(sought);  // as the key has them
        Batch articles{"ID"};
        for (std::int64_t article : sought) articles.add(article);
        for (auto [article, supplier, last, price, days] : db.select<ref, ref, decimal, decimal, decimal>(sourcesOf(articles))) {
            const Source source{supplier, last, price, days};
            Need* need = needOf(article);
            if (last > 0 && suppliers.contains(supplier) && (!need->source.supplier || rankOf(source) < rankOf(need->source)))
                need->source = source;
        }
    }

    ref supplierOf(const Need& need) const
    {
        if (ordersAllFromOne()) return suppliers.empty() ? ref() : ref(*suppliers.begin());
        const ref proposed = !single && s.PROPOZYCJE_DOSTAWCOW == producer ? need.producer : need.source.supplier;
        return suppliers.contains(proposed) ? proposed : suppliers.contains(need.preferred) ? need.preferred : ref();
    }

    decimal upToLevel(const Figures& f) const
    {
        const decimal level = f[minimum] + std::max<decimal>(f[maximum] - f[minimum], 0) * s.POZIOM_ZAMAWIANIA_MINMAX / 100;
        const decimal held = f[s.ZAM_TOWARY_MINMAX >= availableBelowMinimum ? available : stock];
        const bool belowMinimum = s.ZAM_TOWARY_MINMAX == stockBelowMinimum || s.ZAM_TOWARY_MINMAX == availableBelowMinimum;
        return quantityOf(held) < quantityOf(belowMinimum ? f[minimum] : level) ? level - held : 0;
    }

    // With minimum stocks the window doesn't offer to subtract the stock, as their own basis does that: here the others do.
    bool countsStock() const
    {
        return s.SPOSOB_POMNIEJSZANIA == byStock || s.SPOSOB_POMNIEJSZANIA == byBoth
               || (s.ZAPASOW_MIN_MAX && s.SPOSOB_POMNIEJSZANIA == byOrdered);
    }

    // Of what the bases ask for, the part that the firm doesn't have; all of it where the user wants nothing subtracted.
    decimal lacking(const Need& need) const
    {
        const Figures& f = need.figures;
        if (formula) return formula->valueFor(f);
        decimal customers = f[forCustomers] * s.POZIOM_ZAMAWIANIA_ZAMODB / 100;
        if (s.SPOSOB_POMNIEJSZANIA == byOrdered) customers -= need.arrived;
        const decimal others = std::max({customers, f[forecast], f[forProduction]}) - (countsStock() ? f[stock] : 0);
        return std::max(others, s.ZAPASOW_MIN_MAX ? upToLevel(f) : 0);
    }

    decimal quantityFor(const Need& need) const
    {
        constexpr decimal tooMuch = 1e9;
        decimal quantity = lacking(need);
        if (!(quantity < tooMuch)) throw Refusal("Obliczona ilość do zamówienia jest zbyt duża!");
        if (quantity <= 0) return 0;
        if (s.SPOSOB_POMNIEJSZANIA == byOrdered || s.SPOSOB_POMNIEJSZANIA == byBoth) quantity -= need.figures[fromSuppliers];
        return quantityOf(need.step > 0 ? std::ceil(quantityOf(quantity / need.step)) * need.step : quantity);
    }

    Server& db;
    const WU_GenZam_Przygotowanie& a;
    Settings s;
    std::optional<Formula> formula;
    std::vector<ref> warehouses{a.warehouse};
    std::unordered_set<std::int64_t> suppliers;
    bool single = false;
    std::vector<Need> needs;
    std::unordered_map<std::int64_t, std::size_t> places;  // in `needs`, by the article's id in any of the warehouses
};

Rows prepare(Server& db, const WU_GenZam_Przygotowanie& a)
{
    db.call("WU_GenZam_Wycofaj", a.user);
    return Preparation(db, a).proposals();
}
const Procedure registered{prepare};
}
}
