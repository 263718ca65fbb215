// From the criteria on orders to SQL.
#include "platform/services/conditions.hpp"
#include "kontrahent/orders/filter.hpp"
#include "platform/common/dialogs/period.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>

namespace order_filter {
namespace {

constexpr text order = "A.ID_ZAMOWIENIA";
// True of every order that is not wholly realized or has a status; it leads to the keys that hold only those.
constexpr text unusual = "A.NIETYPOWE and A.NIETYPOWE=1";
const std::string ofPositions = "select pz.ID_ZAMOWIENIA from POZYCJA_ZAMOWIENIA pz";
const std::string withArticles = ofPositions + " join ARTYKUL art on art.ID_ARTYKULU=pz.ID_ARTYKULU";

// The orders that documents name by `tie`. The few documents that are asked for are read first, not all the positions ever ordered.
std::string ofDocuments(text documents, text tie)
{
    return "select pz.ID_ZAMOWIENIA from " + std::string(documents) + " cross join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA=pdm."
           + std::string(tie);
}
constexpr text invoices =
    "DOKUMENT_HANDLOWY dh cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_DOK_HANDLOWEGO=dh.ID_DOKUMENTU_HANDLOWEGO";
constexpr text warehouseDocuments =
    "DOKUMENT_MAGAZYNOWY dm cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_DOK_MAGAZYNOWEGO=dm.ID_DOK_MAGAZYNOWEGO";
constexpr text advances =
    "POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm cross join DOKUMENT_HANDLOWY dh on dh.ID_DOKUMENTU_HANDLOWEGO=pdm.ID_DOK_HANDLOWEGO"
    " and pdm.ID_POZ_ZAM_ZAL>0";

void addStates(Conditions& all, const OrderCriteria& c)
{
    if (c.STANZAM.blank()) return;
    std::string letters = "''";
    for (const OrderStateMark& state : Q_STATUSY)
        if (isChosen(c, state.LITERA)) letters += sqlText(",{}", state.LITERA);
    all.add("A.STAN_ZAM in (" + letters + ")").when(!isChosen(c, "Z"), unusual);
}

void addCurrency(Conditions& all, const OrderCriteria& c)
{
    if (!c.ZAMWALUTOWE) return;
    if (c.SYMWALUTY.blank() || c.SYMWALUTY == c.anyForeignCurrency) all.add("A.DOK_WAL=1");
    else if (c.SYMWALUTY == one<std::string>("select SYM_WALUTY from WALUTY where NUMER=1")) all.add("A.SYM_WAL=''");
    else all.add("A.SYM_WAL={} and A.DOK_WAL=1", CLIP(c.SYMWALUTY));
}

// A saved "bieżący miesiąc" is the month in which it is used.
void addDueDates(Conditions& all, const OrderCriteria& c)
{
    if (c.FLAGAPRZETERM) all.add("A.STAN_REALIZ<>'Z' and A.DATA_REALIZACJI<={}", TODAY() - c.PRZETERM).add(unusual);
    else if (c.FLAGADATARLZ > Period::fullRange) {
        const auto [from, to] = Period::daysOf(c.FLAGADATARLZ, c.DATARLZOD, c.DATARLZDO);
        all.between(true, "A.DATA_REALIZACJI", from, to);
    }
}

Conditions ofBothUses(const OrderCriteria& c)
{
    Conditions all;
    all.when(c.ZAMTYP, "A.TYPNUM={}", c.ZAMTYP)
        .equals("A.ID_PRACOWNIKA", c.ID_PRACOWNIKA)
        .equals("A.ID_KONTRAHENTA", c.FLAGAKONTR ? c.ID_KONTRAHENTA : ref())
        .when(c.ZAMTYP != c.toSuppliers && c.PRIORYTET, "A.PRIORYTET_ZAMOWIENIA={}", c.PRIORYTET)
        .when(c.ZAMTYP == c.fromCustomers && c.TRYBREZ != c.anyReserving, "A.TRYBREZ={}", c.TRYBREZ)
        .between(c.FLAGAKWOTAZAM, c.BRUTTO ? "A.WARTOSC_BRUTTO" : "A.WARTOSC_NETTO", c.KWOTAZAMOD, c.KWOTAZAMDO)
        .add(c.FLAGAKWOTAZAM || c.FLAGAZAL ? orderPricesVisible() : "")  // else a range of values would give the hidden ones away
        .between(c.FLAGAZAL, "A.ZALICZKA", c.KWOTAZALOD, c.KWOTAZALDO)
        .holds("A.UWAGI", c.UWAGI)
        .holds("A.OSOBA_ZAMAWIAJACA", c.OSOBA_ZAMAWIAJACA)
        .linked(order, ofPositions, Conditions().equals("pz.ID_ARTYKULU", c.ASORTYMENT))
        .linked(order, withArticles, Conditions().equals("art.ID_KATEGORII", c.KATEGORIA));
    addStates(all, c);
    addCurrency(all, c);
    addDueDates(all, c);
    return all;
}

void addDocumentNumber(Conditions& all, const OrderCriteria& c)
{
    enum : byte { commercial = 1, warehouse, advance };
    const auto numbered = [&](text column) { return Conditions().holds(column, c.NUMERDOKMH); };
    if (c.NUMERDOKMH.blank()) return;
    if (c.NADOKONUMERZE == commercial)
        all.linked(order, ofDocuments(invoices, "ID_POZ_ZAM"),
                   numbered("dh.NUMER").add("dh.TRYBREJESTRACJI=Registration::ordinary and pz.ZREALIZOWANO>0"));
    if (c.NADOKONUMERZE == warehouse)
        all.linked(order, ofDocuments(warehouseDocuments, "ID_POZ_ZAM"),
                   numbered("dm.NUMER").add("dm.TRYBREJESTRACJI=Registration::ordinary and pz.ZREALIZOWANO>0"));
    if (c.NADOKONUMERZE == advance) all.linked(order, ofDocuments(advances, "ID_POZ_ZAM_ZAL"), numbered("dh.NUMER"));
}

void addInvoicing(Conditions& all, const OrderCriteria& c)
{
    constexpr text withoutFinal = "dh.TRYBREJESTRACJI=Registration::advance and not exists (select 1 from DOKUMENT_HANDLOWY fin"
                                  " where fin.ID_DOKUMENTU_HANDLOWEGO=dh.ID_FZAL_OST and fin.TRYBREJESTRACJI=Registration::ordinary and"
                                  " fin.ID_FZAL_OST=fin.ID_DOKUMENTU_HANDLOWEGO)";
    constexpr text paidInAdvance =
        "A.ID_ZAMOWIENIA in (select z.ID_ZAMOWIENIA from (select distinct pz.ID_ZAMOWIENIA, pdm.ID_DOK_HANDLOWEGO"
        " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm cross join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA=pdm.ID_POZ_ZAM_ZAL"
        " where pdm.ID_POZ_ZAM_ZAL>0 and pdm.TRYBREJESTRACJI=Registration::advance) org cross join DOKUMENT_HANDLOWY dh on"
        " dh.ID_FZAL_ORG=org.ID_DOK_HANDLOWEGO cross join INTER_DOKH_VAT_FZAL x on x.ID_DOKUMENTU_HANDLOWEGO=dh.ID_DOKUMENTU_HANDLOWEGO"
        " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA=org.ID_ZAMOWIENIA where dh.TRYBREJESTRACJI=Registration::advance or"
        " (dh.TRYBREJESTRACJI=Registration::ordinary and dh.DOK_KOREKTY=1)"
        " group by z.ID_ZAMOWIENIA having round(sum(x.NETTO+x.VAT),2)>=z.WARTOSC_BRUTTO)";
    all.linked(order, ofDocuments(advances, "ID_POZ_ZAM_ZAL"), Conditions().when(c.FZALBEZKON, withoutFinal))
        .linked(order, ofDocuments(warehouseDocuments, "ID_POZ_ZAM"),
                Conditions().when(c.DOKMAGBEZHANDL, "dm.ID_DOKUMENTU_HANDLOWEGO is null and pdm.TRYBREJESTRACJI=Registration::ordinary"))
        .when(c.FZALNA100PROC, paidInAdvance);
}

// Asked of each order: a firm may have tens of thousands of open ones.
void addReadiness(Conditions& all, const OrderCriteria& c)
{
    constexpr int never = 0;
    const std::string open = "pz.TYP=Zamowienie::fromCustomer and pz.ZAMOWIONO>pz.ZREALIZOWANO and ";
    const std::string within = "round(art.STAN-art.ILOSC_EDYTOWANA-art.ZAREZERWOWANO+pz.ZAREZERWOWANO,6)";
    const std::string ready = "round(pz.ZAMOWIONO-pz.ZREALIZOWANO,6)<=" + within;
    all.when(c.GOTOWEDOREALIZ || c.CALEGOTOWEDOREALIZ || c.CZESCOWOGOTOWEDOREALIZ,
             "A.STATUS_ZAM not in ('Y','A') and " + std::string(unusual))
        .linked(order, withArticles, Conditions().when(c.GOTOWEDOREALIZ || c.CALEGOTOWEDOREALIZ, open + ready), never)
        .unlinked(order, withArticles, Conditions().when(c.CALEGOTOWEDOREALIZ, open + "not " + ready + " and art.RODZAJ not like 'U%'"))
        .linked(order, withArticles, Conditions().when(c.CZESCOWOGOTOWEDOREALIZ, open + within + ">0"), never);
}

}

bool isChosen(const OrderCriteria& c, text state) { return c.STANZAM.blank() || contains(c.STANZAM, CLIP(state)); }

void choose(OrderCriteria& c, const std::vector<std::string>& states)
{
    std::string letters;
    for (const OrderStateMark& state : Q_STATUSY) letters += std::ranges::count(states, CLIP(state.LITERA)) ? CLIP(state.LITERA) : " ";
    c.STANZAM = states.empty() ? c.noState : letters.find(' ') != text::npos ? letters : "";
}

std::string conditionOnPositions(const OrderCriteria& c)
{
    return ofBothUses(c).when(!c.TYLKO_POZ_NIEZREALIZOWANE, "A.ZAMOWIONO>A.ZREALIZOWANO").holds("A.OPIS", c.OPIS_POZYCJI).sql();
}

std::string conditionOnOrders(const OrderCriteria& c)
{
    Conditions all = ofBothUses(c);
    all.equals("A.FORMA_PLATNOSCI", c.FORMA_PLATNOSCI)
        .holds("A.NR_ZAMOWIENIA_KLIENTA", c.NR_ZAM_KLIENTA)
        .oneOf(c.ZAMOWIENIE_INTERNETOWE, {"A.ZAMOWIENIE_INTERNETOWE=1", "A.ZAMOWIENIE_INTERNETOWE=2", "A.ZAMOWIENIE_INTERNETOWE>0"})
        .oneOf(c.FAKTURA_DO_ZAMOWIENIA, {"A.FAKTURA_DO_ZAMOWIENIA=1", "A.FAKTURA_DO_ZAMOWIENIA=2", "A.FAKTURA_DO_ZAMOWIENIA=0"})
        .linked(order, ofPositions,
                Conditions().when(c.ASORTYMENT < 0, "pz.ID_ARTYKULU in (" + selectMarkedThen(MarkKind::articles, c.ASORTYMENT) + ")"))
        .linked(order, withArticles, Conditions().equals("art.ID_KATEGORII_TREE", c.KATEGORIA_TREE))
        .linked(order, ofPositions, Conditions().when(!c.OPIS_POZYCJI.blank(), "length(pz.OPIS)").holds("pz.OPIS", c.OPIS_POZYCJI))
        .linked(order, ofPositions + " join KOD_EGZEMPLARZA e on e.ID_POZYCJI_ZAMOWIENIA=pz.ID_POZYCJI_ZAMOWIENIA",
                Conditions().begins("e.KOD_EGZEMPLARZA", c.KOD_EGZEMPLARZOWY));
    addDocumentNumber(all, c);
    addInvoicing(all, c);
    addReadiness(all, c);
    // The conditions on additional fields speak of alias A, so in the second it names the position.
    return all.add(KLASYFIKATORY_UTWORZSQL("Zamowienie", c.TAB_USE, c.TAB_OPER))
        .linked(order, "select A.ID_ZAMOWIENIA from POZYCJA_ZAMOWIENIA A",
                Conditions().add(KLASYFIKATORY_UTWORZSQL("Pozycja_zamowienia", c.TAB_USE_POZ, c.TAB_OPER_POZ)))
        .when(c.ID_TABELI > 0, c.FILTRTABELI)
        .sql();
}

}
