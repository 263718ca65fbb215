// Stock, deliveries, reservations and the history agree with the positions.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::string articlesWhere(const std::string& condition) { return "select ID_ARTYKULU from ARTYKUL a where" + condition; }

std::vector<Check> checksOfStock()
{
    const std::string deliveries = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_ARTYKULU = a.ID_ARTYKULU";
    const std::string history = "select total(case h.RODZAJ when 'P' then h.ILOSC2 else -h.ILOSC2 end) from HISTORIA_MAGAZYNU h where ";
    const std::string reserved =
        "select total(r.ZAREZERWOWANO) from TABELA_POWIAZAN_ZAMOWIEN r where r.REZ_REALIZ = TabelaPowiazanZamowien::reservation and ";
    return {
        {"stock is not the sum of its history: article", articlesWhere(differs("a.STAN", history + "h.ID_ARTYKULU = a.ID_ARTYKULU"))},
        {"more is held than is there: article", articlesWhere(" a.STAN - a.ILOSC_EDYTOWANA - a.ZAREZERWOWANO < 0"
                                                              " or a.ILOSC_EDYTOWANA < 0")},
        {"held quantity is not that of open edits: article",
         "select a.ID_ARTYKULU from ARTYKUL a left join (select ID_ARTYKULU as ID, total(case RODZAJ_POZYCJI when 'R' then TAKEN - BOOKED"
         " else max(0, BOOKED - WANTED) end) as HELD"
             + positions + "where STATE in (EditState::added, EditState::changed) group by 1) e on e.ID = a.ID_ARTYKULU where"
             + differs("a.ILOSC_EDYTOWANA", "coalesce(e.HELD, 0)")},
        {"reserved quantity is not that of deliveries: article",
         articlesWhere(differs("a.ZAREZERWOWANO", "select total(p.ZAREZERWOWANO)" + deliveries))},
        {"history is not what was approved: position",
         positionsWhere("POZ_KOREKTY is not 1 and"
                        + differs("case RODZAJ_POZYCJI when 'P' then BOOKED else -BOOKED end",
                                  history + "h.ID_DOKUMENTU = p.ID_DOK_MAGAZYNOWEGO and h.ID_POZYCJI = p.ID_POZ_DOK_MAG"))},
        {"an issue took another quantity than its own: position",
         positionsWhere("not (STATE = EditState::changed and RODZAJ_POZYCJI = 'R' and TAKEN between WANTED and max(WANTED, BOOKED)) and"
                        + differs("TAKEN", "case RODZAJ_POZYCJI when 'R' then max(WANTED, BOOKED) else 0 end"))},
        {"a change that is cancelled would lack goods of a delivery: position",
         "select w.DELIVERY from (select coalesce(d.ID_DOKUMENTU_HANDLOWEGO, -d.ID_DOK_MAGAZYNOWEGO) as EDIT, t.ID_POZ_DOK_PRZYCH as DELIVERY,"
         " sum(t.ILOSC) as HAD from T_TABELA_POWIAZAN_POZYCJI t join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = t.ID_POZ_DOK_ROZCH"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO group by 1, 2) w where round(w.HAD, 6) >"
         " (select round(total(l.ILOSC), 6) from TABELA_POWIAZAN_POZYCJI l join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
         " on p.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
         " where l.ID_POZ_DOK_PRZYCH = w.DELIVERY and coalesce(d.ID_DOKUMENTU_HANDLOWEGO, -d.ID_DOK_MAGAZYNOWEGO) = w.EDIT)"},
        {"an issue took from another delivery than the chosen one: position",
         "select r.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r join POZYCJA_DOKUMENTU_MAGAZYNOWEGO c on c.ID_POZ_DOK_MAG ="
         " r.ID_POZ_DOSTAWY join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_ROZCH = r.ID_POZ_DOK_MAG where l.ID_POZ_DOK_PRZYCH <> c.ID_OST_KOREKTY"},
        {"an order holds goods of another delivery than the chosen one: order position",
         "select o.ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA o join POZYCJA_DOKUMENTU_MAGAZYNOWEGO c on c.ID_POZ_DOK_MAG = o.ID_POZ_DOSTAWY"
         " join TABELA_POWIAZAN_ZAMOWIEN r on r.ID_POZYCJI_ZAMOWIENIA = o.ID_POZYCJI_ZAMOWIENIA and"
         " r.REZ_REALIZ = TabelaPowiazanZamowien::reservation where r.ID_POZ_DOK_MAG <> c.ID_OST_KOREKTY"},
        {"issued quantity is not that of the links: position",
         positionsWhere(differs("WYDANO", "select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l"
                                          " where l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG"))},
        {"a delivery gave more than it has: position", positionsWhere("round(WYDANO + ZAREZERWOWANO, 6) > min(WANTED, BOOKED)")},
        {"wrongly counted as a delivery or not: position", positionsWhere("POZ_PRZYCHODU_OK <> (RODZAJ_POZYCJI = 'P' and BOOKED > 0)")},
        {"reserved quantity is not that of the orders: position",
         positionsWhere(differs("p.ZAREZERWOWANO", reserved + "r.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"))},
        {"unfinished in an approved document: position",
         positionsWhere("STATE = EditState::atRest and (FLAGA_STANU in (EditState::added, EditState::changed) or ILOSC < 0"
                        " or (ILOSC = 0 and POZ_KOREKTY is not 1))")},
        {"a link is empty or joins two articles: position",
         "select l.ID_POZ_DOK_ROZCH from TABELA_POWIAZAN_POZYCJI l join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r"
         " on r.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
         " where l.ILOSC <= 0 or r.ID_ARTYKULU <> s.ID_ARTYKULU"},
        // Not while a changed delivery waits for its approval; one that an invoice has just taken up (10) may be changed too.
        {"history is out of date: position",
         "select h.ID_POZYCJI from HISTORIA_MAGAZYNU h join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
         " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO z on z.ID_POZ_DOK_MAG = coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG)"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = h.ID_DOKUMENTU where d.FLAGA_STANU = EditState::atRest"
         " and (h.NUMER <> d.NUMER or h.DATA <> d.DATA or (h.RODZAJ = 'P' and"
         " z.FLAGA_STANU not in (EditState::changed, EditState::attached) and"
             + differs("h.POZOSTALO", "(h.KOREKTA = HistoriaMagazynu::movement and z.RODZAJ_ARTYKULU <> 'U') * (z.ILOSC - z.WYDANO)")
             + "))"},
        {"the history lacks the contractor's trade in an article: position",
         "select p.ID_POZ_DOK_MAG from DOKUMENT_MAGAZYNOWY d join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO ="
         " d.ID_DOK_MAGAZYNOWEGO where d.FLAGA_STANU = EditState::atRest and d.TRYBREJESTRACJI = Registration::ordinary and"
         " d.ID_KONTRAHENTA is not null and not exists (select 1 from HISTORIA_MAGAZYNU h where h.ID_KONTRAHENTA = d.ID_KONTRAHENTA and"
         " h.ID_ARTYKULU = p.ID_ARTYKULU and h.RODZAJ = p.RODZAJ_POZYCJI)"},
        {"the history has a contractor trade on the wrong side: position",
         "select h.ID_POZYCJI from HISTORIA_MAGAZYNU h join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where h.ID_KONTRAHENTA is not null"
         " and d.FLAGA_STANU = EditState::atRest and (h.RODZAJ <> p.RODZAJ_POZYCJI or h.ID_KONTRAHENTA is not d.ID_KONTRAHENTA)"},
        {"reserved or realized quantity is not that of the links: order position",
         "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA o where o.ZAREZERWOWANO > o.ZAMOWIONO - o.ZREALIZOWANO or"
             + differs("o.ZAREZERWOWANO", reserved + "r.ID_POZYCJI_ZAMOWIENIA = o.ID_POZYCJI_ZAMOWIENIA") + "or"
             + differs("o.ZREALIZOWANO", "select min(o.ZAMOWIONO, total(p.ILOSC)) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                         " where p.ID_POZ_ZAM = o.ID_POZYCJI_ZAMOWIENIA")},
    };
}

std::string headersWorthAnotherSum(text mode, text allowed)
{
    return sqlText(
               "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where FLAGA_STANU = EditState::atRest and"
               " TRYBREJESTRACJI = Registration::ordinary and BRUTTO_NETTO = {} and RODZAJ_DOKUMENTU in ('PZ', 'WZ', 'MW', 'MP')"
               " and not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
               " where p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO and p.RODZAJ_ARTYKULU = 'O')"
               " and abs(d.WARTOSC_NETTO - (select total(h.WARTOSC) from HISTORIA_MAGAZYNU h where h.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO)) > ",
               mode)
           + std::string(allowed) + inexactnessOf("d.WARTOSC_NETTO");
}

// Each row of the history and each link may be a grosz off by rounding. An issue at purchase prices costs what its deliveries did,
// so there each unit is off by the rounding of its gross price.
std::vector<Check> checksOfValue()
{
    return {
        {"its listed positions are worth another sum than its header: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where FLAGA_STANU = EditState::atRest and BRUTTO_NETTO = 'Netto' and"
         " DOK_KOREKTY is null and"
             + differs("WARTOSC_NETTO", "select total(iif((p.RODZAJ_POZYCJI = 'R') = (d.ROZCHOD = 1), 1, -1) * p.WARTOSC_NETTO)"
                                        " from A1_POZYCJA p where p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO")},
        {"its history is worth another sum than its header: document", headersWorthAnotherSum("Netto", "0.001")},
        {"its history is worth another sum than its gross prices: document",
         headersWorthAnotherSum("Brutto", "(select 0.01 * (1 + count(*)) + iif(d.ROZCHOD = 1 and d.WYCENA = 'Z', 0.005 * total(h.ILOSC), 0)"
                                          " from HISTORIA_MAGAZYNU h where h.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO)")},
        {"the value of its history is not what is left on its deliveries: article",
         "select h.ID from (select ID_ARTYKULU as ID, count(*) as MOVES, total(case when RODZAJ = 'R' then -WARTOSC_ZAKUPU"
         " when KOREKTA = HistoriaMagazynu::ofIssuedPrice then -WARTOSC_ZAKUPU else WARTOSC end) as WORTH"
         " from HISTORIA_MAGAZYNU group by +ID_ARTYKULU) h where not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
         " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where p.ID_ARTYKULU = h.ID"
         " and (d.FLAGA_STANU <> EditState::atRest or p.RODZAJ_ARTYKULU = 'U'))"
         " and abs(h.WORTH - (select total(iif(d.BRUTTO_NETTO = 'Brutto' and p.CENA_DOKLADNA <> p.CENA_NETTO_R,"
         " p.CENA_BRUTTO_R / (1 + coalesce(v.STAWKA, 0) / 100.0) * p.ILOSC / p.PRZELICZNIK, p.WARTOSC_NETTO)"
         " * (p.ILOSC - p.WYDANO) / p.ILOSC) from A1_POZYCJA p"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO left join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT"
         " where p.ID_ARTYKULU = h.ID and p.POZ_PRZYCHODU_OK)) > 0.02 * h.MOVES"},
    };
}
const Subject registered{checksOfStock}, valued{checksOfValue};
}
}
