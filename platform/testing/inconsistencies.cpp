// Each check counts by another road than the procedures do.
#include "platform/testing/company.hpp"

namespace {
struct Check {
    text fault;
    std::string offenders;  // selects their ids
};

// Positions with what their document has approved of them (BOOKED) and what they want now (WANTED).
// The last position of a chain of corrections answers for all of it.
const std::string positions =
    " from (select p.*, d.FLAGA_STANU as STATE, d.ID_DOK_ORYGINALNEGO as CHAIN,"
    " p.ILOSC * (p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = 0) as WANTED,"
    " (p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = 0) * case when d.FLAGA_STANU in (1, 2) then coalesce(t.ILOSC, 0)"
    " else p.ILOSC end as BOOKED, (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG) as"
    " TAKEN from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
    " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
    " where coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG) = p.ID_POZ_DOK_MAG) p ";

std::string differs(const std::string& a, const std::string& b) { return " abs(" + a + " - (" + b + ")) > 0.0000005 "; }
std::string articlesWhere(const std::string& condition) { return "select ID_ARTYKULU from ARTYKUL a where" + condition; }
std::string positionsWhere(const std::string& condition) { return "select ID_POZ_DOK_MAG" + positions + "where " + condition; }
std::string missing(const std::string& table, const std::string& column, const std::string& parent, const std::string& id)
{
    return "select x." + column + " from " + table + " x where x." + column + " is not null and not exists (select 1 from " + parent
           + " y where y." + id + " = x." + column + ")";
}
std::string noPosition(const std::string& table, const std::string& column)
{
    return missing(table, column, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_DOK_MAG");
}
std::string noDocument(const std::string& table, const std::string& column)
{
    return missing(table, column, "DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO");
}
std::string badLock(const std::string& table, const std::string& id)
{
    return "select " + id + " from " + table
           + " where (FLAGA_STANU <> 0) <> (SEMAFOR is not null)"
             " or (SEMAFOR is not null and SEMAFOR not in (select ID_UZYTKOWNIKA from UZYTKOWNIK))";
}

std::vector<Check> checksOfStock()
{
    const std::string deliveries = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_ARTYKULU = a.ID_ARTYKULU";
    const std::string history = "select total(case h.RODZAJ when 'P' then h.ILOSC2 else -h.ILOSC2 end) from HISTORIA_MAGAZYNU h where ";
    const std::string reserved = "select total(r.ZAREZERWOWANO) from TABELA_POWIAZAN_ZAMOWIEN r where r.REZ_REALIZ = 1 and ";
    return {
        {"stock is not the sum of its history: article", articlesWhere(differs("a.STAN", history + "h.ID_ARTYKULU = a.ID_ARTYKULU"))},
        {"more is held than is there: article", articlesWhere(" a.STAN - a.ILOSC_EDYTOWANA - a.ZAREZERWOWANO < 0"
                                                              " or a.ILOSC_EDYTOWANA < 0")},
        {"held quantity is not that of open edits: article",
         "select a.ID_ARTYKULU from ARTYKUL a left join (select ID_ARTYKULU as ID, total(case RODZAJ_POZYCJI when 'R' then TAKEN - BOOKED"
         " else max(0, BOOKED - WANTED) end) as HELD"
             + positions + "where STATE in (1, 2) group by 1) e on e.ID = a.ID_ARTYKULU where"
             + differs("a.ILOSC_EDYTOWANA", "coalesce(e.HELD, 0)")},
        {"reserved quantity is not that of deliveries: article",
         articlesWhere(differs("a.ZAREZERWOWANO", "select total(p.ZAREZERWOWANO)" + deliveries))},
        {"history is not what was approved: position",
         positionsWhere("POZ_KOREKTY is not 1 and"
                        + differs("case RODZAJ_POZYCJI when 'P' then BOOKED else -BOOKED end",
                                  history + "h.ID_DOKUMENTU = p.ID_DOK_MAGAZYNOWEGO and h.ID_POZYCJI = p.ID_POZ_DOK_MAG"))},
        {"an issue took another quantity than its own: position",
         positionsWhere(differs("TAKEN", "case RODZAJ_POZYCJI when 'R' then max(WANTED, BOOKED) else 0 end"))},
        {"issued quantity is not that of the links: position",
         positionsWhere(differs("WYDANO", "select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l"
                                          " where l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG"))},
        {"a delivery gave more than it has: position", positionsWhere("round(WYDANO + ZAREZERWOWANO, 6) > min(WANTED, BOOKED)")},
        {"wrongly counted as a delivery or not: position", positionsWhere("POZ_PRZYCHODU_OK <> (RODZAJ_POZYCJI = 'P' and BOOKED > 0)")},
        {"reserved quantity is not that of the orders: position",
         positionsWhere(differs("p.ZAREZERWOWANO", reserved + "r.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"))},
        {"unfinished in an approved document: position", positionsWhere("STATE = 0 and (FLAGA_STANU in (1, 2) or ILOSC < 0"
                                                                        " or (ILOSC = 0 and POZ_KOREKTY is not 1))")},
        {"a link is empty or joins two articles: position",
         "select l.ID_POZ_DOK_ROZCH from TABELA_POWIAZAN_POZYCJI l join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r"
         " on r.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
         " where l.ILOSC <= 0 or r.ID_ARTYKULU <> s.ID_ARTYKULU"},
        {"history is out of date: position",
         "select h.ID_POZYCJI from HISTORIA_MAGAZYNU h join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
         " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO z on z.ID_POZ_DOK_MAG = coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG)"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = h.ID_DOKUMENTU where d.FLAGA_STANU = 0"
         " and (h.NUMER <> d.NUMER or h.DATA <> d.DATA or (h.RODZAJ = 'P' and z.FLAGA_STANU <> 2 and"
             + differs("h.POZOSTALO", "(h.KOREKTA = 0) * (z.ILOSC - z.WYDANO)") + "))"},
        {"reserved or realized quantity is not that of the links: order position",
         "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA o where o.ZAREZERWOWANO > o.ZAMOWIONO - o.ZREALIZOWANO or"
             + differs("o.ZAREZERWOWANO", reserved + "r.ID_POZYCJI_ZAMOWIENIA = o.ID_POZYCJI_ZAMOWIENIA") + "or"
             + differs("o.ZREALIZOWANO", "select min(o.ZAMOWIONO, total(p.ILOSC)) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                         " where p.ID_POZ_ZAM = o.ID_POZYCJI_ZAMOWIENIA")},
    };
}

std::vector<Check> checksOfCorrections()
{
    const std::string returns = " from ZWROT_DO_DOSTAWY z where z.ID_POZ_ROZCH_KOR = p.ID_POZ_DOK_MAG";
    return {
        {"the history of its chain is not what was approved: position",
         positionsWhere(
             "POZ_KOREKTY = 1 and"
             + differs(
                 "BOOKED",
                 "select total(h.ILOSC2) from DOKUMENT_MAGAZYNOWY c join HISTORIA_MAGAZYNU h on h.ID_DOKUMENTU = c.ID_DOK_MAGAZYNOWEGO"
                 " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO e on e.ID_POZ_DOK_MAG = h.ID_POZYCJI"
                 " where c.ID_DOK_ORYGINALNEGO = p.CHAIN and e.ID_POZ_ORYGINALNEJ = p.ID_POZ_ORYGINALNEJ"))},
        {"corrected, yet it holds goods: position",
         "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_OST_KOREKTY <> ID_POZ_DOK_MAG"
         " and (POZ_PRZYCHODU_OK or WYDANO <> 0 or ZAREZERWOWANO <> 0 or exists (select 1 from TABELA_POWIAZAN_POZYCJI l"
         " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG or l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG))"},
        {"returns are not what its deliveries got back: position",
         positionsWhere(
             "STATE = 0 and exists (select 1" + returns + " and"
             + differs(
                 "z.ILOSC_ZWRACANA",
                 "max(0, z.ILOSC - (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = z.ID_POZ_ROZCH_KOR"
                 " and l.ID_POZ_DOK_PRZYCH = z.ID_POZ_PRZYCH))")
             + ")")},
        {"does not name the last correction of its chain: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where ID_OST_KOREKTY <> (select max(c.ID_DOK_MAGAZYNOWEGO)"
         " from DOKUMENT_MAGAZYNOWY c where c.ID_DOK_ORYGINALNEGO = d.ID_DOK_ORYGINALNEGO)"},
        {"a chain of corrections ends in missing position", noPosition("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_OST_KOREKTY")},
        {"a return outlives issue position", noPosition("ZWROT_DO_DOSTAWY", "ID_POZ_ROZCH_KOR")},
        {"a return outlives delivery position", noPosition("ZWROT_DO_DOSTAWY", "ID_POZ_PRZYCH")},
    };
}

std::vector<Check> checksOfLeftovers()
{
    return {
        {"positions outlive document", noDocument("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_DOK_MAGAZYNOWEGO")},
        {"a transfer names missing document", noDocument("DOKUMENT_MAGAZYNOWY", "ID_MM")},
        {"an RO names missing document", noDocument("DOKUMENT_MAGAZYNOWY", "ID_RO")},
        {"a settlement outlives document", noDocument("(select ID_DOKUMENTU from ROZRACHUNEK where TYP_DOK = 'm')", "ID_DOKUMENTU")},
        {"a document names missing invoice",
         missing("DOKUMENT_MAGAZYNOWY", "ID_DOKUMENTU_HANDLOWEGO", "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"history outlives position", noPosition("HISTORIA_MAGAZYNU", "ID_POZYCJI")},
        {"a link outlives issue position", noPosition("TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH")},
        {"a link outlives delivery position", noPosition("TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_PRZYCH")},
        {"a link of an order outlives position", noPosition("TABELA_POWIAZAN_ZAMOWIEN", "ID_POZ_DOK_MAG")},
        {"an instance code outlives position", noPosition("KOD_EGZEMPLARZA", "ID_POZYCJI_DOK_MAG")},
        {"a transferred position names missing position", noPosition("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_POZ_OBROTOWEJ")},
        {"a copy outlives the change of document",
         missing("T_POZYCJA_MAG", "ID_DOK_MAGAZYNOWEGO", "T_DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO")},
        {"a copied link outlives the change of position",
         missing("T_TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH", "T_POZYCJA_MAG", "ID_POZ_DOK_MAG")},
        {"the stock has not followed position", "select ID_POZ_DOK_MAG from POZYCJA_ZMIENIONA"},
    };
}

std::vector<Check> checksOfNumbersAndLocks()
{
    const std::string withCopies = "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                   " where (FLAGA_STANU = 2 or (FLAGA_STANU = 1 and DOK_KOREKTY = 1))";
    return {
        {"number given twice: document",
         "select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where NUMER <> '<auto>' group by ID_FIRMY, ID_TYPU, NUMER,"
         " strftime('%Y', '1800-12-28', DATA || ' days') having count(*) > 1"},
        {"numbered by its series, yet without a number: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where NUMER = '' or (AUTONUMER > 0 and NUMER = '<auto>')"},
        {"numbered beyond the counter: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where AUTONUMER > (select coalesce(max(n.NUMER), 0) from NUMERACJA n"
         " where n.RODZAJ = 1 and n.ID_FIRMY = d.ID_FIRMY and n.ID_TYPU = d.ID_TYPU and n.ID_MAGAZYNU in (0, d.ID_MAGAZYNU))"},
        {"state and lock disagree: document", badLock("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO")},
        {"state and lock disagree: invoice", badLock("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO")},
        {"state and lock disagree: order", badLock("ZAMOWIENIE", "ID_ZAMOWIENIA")},
        {"a change and its copy disagree: document",
         withCopies
             + " and ID_DOK_MAGAZYNOWEGO not in"
               " (select ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY) union select ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY"
               " where ID_DOK_MAGAZYNOWEGO not in ("
             + withCopies + ")"},
        {"locked for a realization that nobody has open: order",
         "select ID_ZAMOWIENIA from ZAMOWIENIE z where FLAGA_STANU = 5 and not exists (select 1 from DOKUMENT_MAGAZYNOWY d"
         " where d.SEMAFOR = z.SEMAFOR) and not exists (select 1 from DOKUMENT_HANDLOWY h where h.SEMAFOR = z.SEMAFOR)"},
    };
}
}

std::vector<std::string> inconsistencies(Server& db)
{
    std::vector<std::string> found;
    db.atomic([&] {  // one state of the database, whoever else works on it
        for (const auto& checks : {checksOfStock(), checksOfCorrections(), checksOfLeftovers(), checksOfNumbersAndLocks()})
            for (const Check& check : checks)
                for (const auto& row : db.run(check.offenders).rows) found.push_back(std::string(check.fault) + " " + textOf(row[0]));
    });
    return found;
}
