#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/requiredfields.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/tables/a1_pozycja.hpp"

namespace warehouse::clearance {
namespace {
// Over a position `p` of article `a` on document `d`; `t` is what it was before the pending change.
struct Rule {
    std::string broken;
    std::string refusal;
};

const std::string editedCodes =
    "exists (select 1 from KOD_EGZEMPLARZA k where k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG and k.FLAGA_STANU <> EditState::atRest)";

const std::string netPrice = "price_after_discounts({0}.CENA_NETTO, {0}.RABAT, {0}.RABAT2, 2) / {0}.PRZELICZNIK";

std::string netPriceOf(text row) { return replaced(netPrice, "{0}", row); }

// Net, of a storage unit of article `a`: no sale of `quantity` goes below it. What has left and is not invoiced yet may go for what its own
// deliveries say, though the next ones were dearer; one that says nothing counts as the article does. Packaging comes back.
std::string leastPrice(const std::string& quantity)
{
    const std::string price = "iif(" A1_IS_PRICED("s") ", s.CENA_NETTO_R / s.PRZELICZNIK, a.CENA_ZAKUPU_NETTO)";
    const std::string ofItsDeliveries =
        "(select round(total(l.ILOSC * " + price
        + ") / nullif(total(l.ILOSC), 0), 6) from TABELA_POWIAZAN_POZYCJI l"
          " cross join A1_POZYCJA s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH where l.ID_POZ_DOK_ROZCH = t.ID_POZ_DOK_MAG and "
        + quantity
        + " <= t.ILOSC and (select n.ID_DOKUMENTU_HANDLOWEGO from T_DOKUMENT_MAGAZYNOWY n"
          " where n.ID_DOK_MAGAZYNOWEGO = t.ID_DOK_MAGAZYNOWEGO) is null)";
    return "iif(a.RODZAJ like 'O%', 0, coalesce(min(a.CENA_ZAKUPU_NETTO, " + ofItsDeliveries + "), a.CENA_ZAKUPU_NETTO))";
}

Rule belowCost()
{
    const std::string now = netPriceOf("p");
    return {"d.RODZAJ_DOKUMENTU = 'WZ' and d.WYCENA = 'S' and p.RODZAJ_POZYCJI = 'R' and p.ZNACZNIK_CENY <> 'p'"
            " and (p.ZGODA_NA_CENE = 0 or round("
                + now + ", 6) < p.CENA_ZA_ZGODA) and p.CENA_NETTO_WAL = 0 and (t.ID_POZ_DOK_MAG is null or " + now + " < " + netPriceOf("t")
                + ") and round(" + now + ", 6) < " + leastPrice("p.ILOSC"),
            "Cena sprzedaży netto jest niższa niż cena zakupu netto w kartotece asortymentowej!|Operacja zablokowana."};
}

// What was on the document before the block stays, but takes no more. Lent packaging comes back all the same.
Rule moreOfBlocked()
{
    return {"a.ZABLOKOWANY = 1 and p.ILOSC > t.ILOSC and (p.RODZAJ_ARTYKULU <> 'O' or p.RODZAJ_POZYCJI = 'R' or d.ROZCHOD = 0)",
            "Obrót artykułem został zablokowany!"};
}

Rule priceless()
{
    return {"t.ID_POZ_DOK_MAG is null and " + withoutPrice(),
            "Artykuł nie ma ceny sprzedaży! Jeśli ma być wydany za darmo, proszę wpisać cenę 0."};
}

Rule withdrawnVat()
{
    return {
        "d.RODZAJ_DOKUMENTU = 'WZ' and d.WYCENA = 'S' and p.KOD_VAT is not t.KOD_VAT and exists (select 1 from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT and v.AKTYWNY = 0)",
        "Stawka VAT pozycji została wycofana!"};
}

Rule laterDelivery()
{
    return {"p.RODZAJ_POZYCJI = 'R' and exists (select 1 from TABELA_POWIAZAN_POZYCJI l cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
            " on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG and s.DATA > d.DATA)"
            " and (t.ID_POZ_DOK_MAG is null or d.DATA < t.DATA)",
            "Towar pochodzi z dostawy o dacie późniejszej niż data dokumentu!"};
}

// The same, when it is the delivery that is dated anew.
Rule earlierIssue()
{
    return {"p.RODZAJ_POZYCJI = 'P' and d.DATA > coalesce(t.DATA, p.DATA) and exists (select 1 from TABELA_POWIAZAN_POZYCJI l"
            " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH"
            " where l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG and r.DATA < d.DATA)",
            "Towar z tej dostawy został już wydany z datą wcześniejszą niż data dokumentu!"};
}

// One that came back may go out again.
Rule issuedTwice()
{
    return {"p.RODZAJ_POZYCJI = 'R' and exists (select 1 from KOD_EGZEMPLARZA k where k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG"
            " and k.FLAGA_STANU <> KodEgzemplarza::deleted and (t.ID_POZ_DOK_MAG is null or k.FLAGA_STANU <> EditState::atRest) and "
                + codes::timesIssued("k", "p.ID_ARTYKULU") + " > max(1, " + codes::timesAvailable("k", "p.ID_ARTYKULU") + "))",
            "Egzemplarz o podanym kodzie został już wydany!"};
}

// A correction may leave open which of the pieces have come back (pieces.hpp).
Rule surplusCodes()
{
    return {"d.DOK_KOREKTY is not 1 and p.ILOSC < " + codes::liveOn("p.ID_POZ_DOK_MAG")
                + " and (t.ID_POZ_DOK_MAG is null or p.ILOSC < t.ILOSC or " + editedCodes + ")",
            "Pozycja ma więcej kodów egzemplarzowych niż sztuk. Proszę usunąć nadmiarowe kody!"};
}

void addRequiredFields(Server& db, std::vector<Rule>& rules)
{
    for (const auto& [column, refusal] : requiredFields(db, "Pozycja_dokumentu_magazynowego"))
        rules.push_back({"t.ID_POZ_DOK_MAG is null and p.RODZAJ_ARTYKULU <> 'O' and p." + column + " = ''", refusal});
}

void refuse(Server& db, const std::vector<Rule>& rules, const std::string& positions)
{
    if (rules.empty()) return;
    std::string which = "case";
    for (std::size_t i = 0; i < rules.size(); ++i) which += " when " + rules[i].broken + " then " + std::to_string(i);
    for (auto [article, rule] : db.select<std::string, std::size_t>(
             "select NAZWA, BROKEN from (select a.NAZWA, " + which
             + " end as BROKEN from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join DOKUMENT_MAGAZYNOWY d"
               " on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
               " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG where p.ILOSC > 0 and "
             + positions + ") where BROKEN is not null limit 1"))
        throw Refusal(rules[rule].refusal + "|" + CLIP(article));
}
}

std::string withoutPrice()
{
    return "p.CENA_NETTO = 0 and p.CENA_BRUTTO = 0 and p.CENA_NETTO_WAL = 0 and p.CENA_BRUTTO_WAL = 0 and p.RODZAJ_POZYCJI = 'R'"
           " and p.ZNACZNIK_CENY <> 'm' and p.ILOSC > 0 and exists (select 1 from DOKUMENT_MAGAZYNOWY s"
           " where s.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO and s.RODZAJ_DOKUMENTU = 'WZ' and s.WYCENA = 'S')";
}

void refuseUnfitPositions(Server& db, const Document& d)
{
    const auto blocks = [&](text setting) { return same(companySetting(db, d.ID_FIRMY, setting), "Blokuj"); };
    std::vector<Rule> rules;
    if (blocks("CenaZakSprz")) rules.push_back(belowCost());
    if (blocks("DataZakSprzDostawa")) rules.insert(rules.end(), {laterDelivery(), earlierIssue()});
    rules.push_back(moreOfBlocked());
    rules.push_back(priceless());
    rules.push_back(withdrawnVat());
    rules.push_back(issuedTwice());
    addRequiredFields(db, rules);
    refuse(db, rules,
           sqlText("p.ID_DOK_MAGAZYNOWEGO = {} and (p.FLAGA_STANU <> EditState::atRest or p.DATA <> d.DATA or ", d.id()) + editedCodes
               + ")");
}

void refuseSurplusCodes(Server& db, const std::string& positions)
{
    if (anyRow(db, "from KOD_EGZEMPLARZA")) refuse(db, {surplusCodes()}, positions);  // most firms have none
}

void refuseArrivalAfterIssue(Server& db, const Document& mp)
{
    if (same(companySetting(db, mp.ID_FIRMY, "DataZakSprzDostawa"), "Blokuj"))
        refuse(db, {earlierIssue()}, sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", mp.id()));
}

void refuseBelowCost(Server& db, const std::string& positions) { refuse(db, {belowCost()}, positions); }

decimal leastPrice(Server& db, ref article, ref position, decimal quantity)
{
    return db.value<decimal>("select " + leastPrice(sqlText("{}", quantity))
                                 + " from ARTYKUL a left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = {} where a.ID_ARTYKULU = {}",
                             position, article);
}

void agreeToPrice(Server& db, ref position)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set ZGODA_NA_CENE = 1, CENA_ZA_ZGODA = round(" + netPriceOf("p")
                   + ", 6) where ID_POZ_DOK_MAG = {}",
               position);
}

void refuseBlockedContractor(Server& db, ref contractor)
{
    if (anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and ZABLOKOWANY = 1", contractor))
        throw Refusal("Obrót magazynowy z kontrahentem został zablokowany!");
}

static bool countsAsCredit(Server& db, const Document& d) { return same(companySetting(db, d.ID_FIRMY, "WliczajWZDoLimitu"), "Tak"); }

static bool isInvoicedLater(Server& db, const Document& d)
{
    return d.RODZAJ_DOKUMENTU == "WZ" && anyRow(db, "from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {} and FAKTURA = 1", d.ID_TYPU);
}

void refuseBeyondCredit(Server& db, const Document& d)
{
    if (!countsAsCredit(db, d) || !isInvoicedLater(db, d)) return;
    const auto gross = db.value<decimal>("select WARTOSC_BRUTTO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", d.id());
    if (db.value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({}, {}, 1, {}, {}, 1)", d.ID_KONTRAHENTA, d.id(), gross, d.DATA) <= 0)
        throw Refusal("Przekroczono limit kupiecki!|Wydanie z magazynu zablokowane!");
}

bool lendsToDebtor(Server& db, const Document& d)
{
    if (countsAsCredit(db, d) || !isInvoicedLater(db, d) || !credit::isBlockedOrLate(db, d.ID_KONTRAHENTA, d.DATA)) return false;
    const credit::Document issue{credit::warehouseDocument, d.id()};
    return !d.id() || credit::paidFor(db, credit::payerOf(db, d.ID_KONTRAHENTA), issue) < d.WARTOSC_BRUTTO;
}
}
