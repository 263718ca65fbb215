// Commercial documents: header, VAT table, register and positions agree; chains of advances are whole; nothing outlives its document.
#include "platform/tables/states.hpp"
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
// A document that the warehouse form or a test has only sketched has no VAT table.
const std::string approved =
    "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY h where FLAGA_STANU = EditState::atRest and (DOK_HANDLOWY = 1 or"
    " TRYBREJESTRACJI in (Registration::unregistered, Registration::nonTurnover, Registration::pattern)) and ";
const std::string ofHeader = " x where x.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO";

std::string sumsDiffer(const std::string& table, const std::string& narrowed = {})
{
    auto sum = [&](const std::string& what) { return "select total(" + what + ") from " + table + ofHeader + narrowed; };
    return "(" + differs("WARTOSC_NETTO", sum("NETTO")) + "or" + differs("WARTOSC_BRUTTO", sum("NETTO + VAT")) + "or"
           + differs("WARTOSC_NETTO_WAL", sum("NETTO_WAL")) + "or" + differs("WARTOSC_BRUTTO_WAL", sum("NETTO_WAL + VAT_WAL")) + ")";
}

// Of the side that the document `h` is summed by, in its own currency.
const std::string listedPrice =
    "case when h.OBLICZANIE_WG_CEN = 'Brutto' then (case h.DOK_WAL when 1 then p.CENA_BRUTTO_WAL else p.CENA_BRUTTO end)"
    " else (case h.DOK_WAL when 1 then p.CENA_NETTO_WAL else p.CENA_NETTO end) end";
// Rows ID, KOD_VAT, AMOUNT of that side. Goods that left at their cost keep it unrounded.
const std::string valuesOfPositions =
    "select h.ID_DOKUMENTU_HANDLOWEGO as ID, p.KOD_VAT, round(iif(p.CENA_DOKLADNA <> 0 and p.RABAT = 0 and p.RABAT2 = 0 and round(p.CENA_DOKLADNA, 4) = "
    + listedPrice + ", round(p.CENA_DOKLADNA, 8), round(round(" + listedPrice
    + " * (1 + round(p.RABAT + p.RABAT2 + p.RABAT * p.RABAT2 / 100.0, 2) / 100.0), 8),"
      " case when p.RODZAJ_POZYCJI = 'P' and p.CENA_NETTO_WAL <> 0 then 4 else 2 end)) * round(p.ILOSC / p.PRZELICZNIK, 4), 2)"
      " * case when (p.RODZAJ_POZYCJI = 'R') = (h.TYP_DOKUMENTU = 's') then 1 else -1 end as AMOUNT"
      " from DOKUMENT_HANDLOWY h join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO";
// The order of the join matters: any other goes through all documents for each one.
const std::string taxedAmounts =
    "select h.ID_DOKUMENTU_HANDLOWEGO, v.KOD_VAT, -(case h.DOK_WAL when 1 then v.NETTO_WAL else v.NETTO end"
    " + (h.OBLICZANIE_WG_CEN = 'Brutto') * case h.DOK_WAL when 1 then v.VAT_WAL else v.VAT end) from DOKUMENT_HANDLOWY h"
    " cross join DOKUMENT_HANDLOWY m on ";
std::string unbalanced(const std::string& members)
{
    return "select ID from (" + valuesOfPositions + " union all " + taxedAmounts + members
           + " join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = m.ID_DOKUMENTU_HANDLOWEGO) group by ID, KOD_VAT having ";
}

const std::string unbalancedSum = "abs(total(AMOUNT)) > 0.001" + inexactnessOf("total(abs(AMOUNT))");

// Positions that name a former code were taxed by it in part, and so on one side of their price only.
std::string taxedByFormerCode(const std::string& invoices)
{
    return "exists (select 1 from DOKUMENT_HANDLOWY i join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_HANDLOWEGO = i.ID_DOKUMENTU_HANDLOWEGO"
           " join STAWKA_VAT s on s.KOD_VAT = p.NR_PACZKI where "
           + invoices + ")";
}

std::vector<Check> checksOfVat()
{
    const std::string plain = "ID_FZAL_ORG = 0 and DOK_KOREKTY is null and not exists (select 1 from INTER_DOKH_VAT" + ofHeader
                              + " and x.CZY_MODYFIKOWANO = 1) and not exists (select 1 from KOSZT_DOK_HANDL" + ofHeader
                              + " and x.BEZ_WPLYWU_NA_VAT = 0)";
    const std::string chain = "m.ID_FZAL_ORG = h.ID_FZAL_ORG and h.ID_FZAL_ORG > 0 and m.FLAGA_STANU = EditState::atRest"
                              " and m.ID_DOKUMENTU_HANDLOWEGO <= h.ID_DOKUMENTU_HANDLOWEGO";
    const std::string last = "ID_FZAL_OST = ID_DOKUMENTU_HANDLOWEGO and TRYBREJESTRACJI = ";
    return {
        {"header and VAT table differ: invoice", approved + sumsDiffer("INTER_DOKH_VAT")},
        {"header and VAT register differ: invoice", approved + Registration::isRegistered + " and " + sumsDiffer("INTER_DOK_VAT")},
        {"in the VAT register, though not registered: invoice",
         approved
             + "TRYBREJESTRACJI in (Registration::unregistered, Registration::nonTurnover, Registration::pattern) and exists (select 1"
               " from INTER_DOK_VAT"
             + ofHeader + ")"},
        {"VAT table and register differ in a rate: invoice",
         approved + Registration::isRegistered
             + " and exists (select 1 from INTER_DOKH_VAT v where v.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO and"
             + differs("v.VAT", "select total(x.VAT) from INTER_DOK_VAT" + ofHeader + " and x.KOD_VAT = v.KOD_VAT") + ")"},
        {"VAT table and positions differ: invoice",
         unbalanced("m.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO") + unbalancedSum + " and ID in (" + approved + plain + ")"},
        {"VAT is not that of the sum of its rate: invoice",
         approved + plain
             + " and MARZOWY = 0 and exists (select 1 from (select x.KOD_VAT, case h.DOK_WAL when 1 then x.NETTO_WAL else x.NETTO end as NET,"
               " case h.DOK_WAL when 1 then x.VAT_WAL else x.VAT end as TAX from INTER_DOKH_VAT"
             + ofHeader
             + ") v join STAWKA_VAT s on s.KOD_VAT = v.KOD_VAT where abs(v.TAX - case h.OBLICZANIE_WG_CEN when 'Brutto'"
               " then (v.NET + v.TAX) * s.STAWKA / (100 + s.STAWKA) else v.NET * s.STAWKA / 100 end) > 0.00501"
             + inexactnessOf("v.NET") + ")"},
        {"advances and final invoice are not its positions: invoice",
         unbalanced(chain) + unbalancedSum + " and ID in (" + approved + last + "0 and not "
             + taxedByFormerCode("i.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO") + ")"},
        // A rate that has been withdrawn since an earlier advance has no positions any more.
        {"advances tax more of a rate than there is: invoice",
         unbalanced(chain)
             + "total(AMOUNT) < -0.001 and KOD_VAT not in (select s.KOD_VAT from STAWKA_VAT s where s.AKTYWNY = 0) and ID in (" + approved
             + last + "3)"},
        {"the table of the advance is not its VAT table: invoice",
         approved + "TRYBREJESTRACJI = Registration::advance and"
             + differs("WARTOSC_BRUTTO", "select total(NETTO + VAT) from INTER_DOKH_VAT_FZAL" + ofHeader)},
    };
}

// A correction is compared with all that was booked up to it; that of a final invoice with the advances too.
std::vector<Check> checksOfCorrections()
{
    const std::string upTo =
        "(m.ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO or (h.TRYBREJESTRACJI = Registration::ordinary and h.ID_FZAL_ORG > 0"
        " and m.ID_FZAL_ORG = h.ID_FZAL_ORG)) and m.FLAGA_STANU <> EditState::added and m.ID_DOKUMENTU_HANDLOWEGO <="
        " h.ID_DOKUMENTU_HANDLOWEGO";
    const std::string booked =
        " from DOKUMENT_HANDLOWY m join INTER_DOKH_VAT v on v.ID_DOKUMENTU_HANDLOWEGO = m.ID_DOKUMENTU_HANDLOWEGO where " + upTo;
    const std::string corrections = approved + "DOK_KOREKTY = 1 and not exists (select 1 from DOKUMENT_HANDLOWY m where " + upTo
                                    + " and m.FLAGA_STANU > EditState::atRest) and ";
    const std::string taxedCosts = "exists (select 1 from DOKUMENT_HANDLOWY m join KOSZT_DOK_HANDL k"
                                   " on k.ID_DOKUMENTU_HANDLOWEGO = m.ID_DOKUMENTU_HANDLOWEGO where k.BEZ_WPLYWU_NA_VAT = 0 and "
                                   + upTo + ")";
    const std::string typed = "exists (select 1" + booked + " and v.CZY_MODYFIKOWANO = 1)";
    const std::string ownNet = "select total(case h.DOK_WAL when 1 then v.NETTO_WAL else v.NETTO end)" + booked;
    const std::string nothingLeft =
        "not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = h.ID_DOKUMENTU_HANDLOWEGO"
        " and ILOSC <> 0) and not exists (select 1 from KOSZT_DOK_HANDL"
        + ofHeader + " and x.ILOSC <> 0)";
    return {
        {"what was booked is not its positions: correction",
         unbalanced("h.DOK_KOREKTY = 1 and " + upTo) + unbalancedSum + " and ID in (" + corrections
             + "TRYBREJESTRACJI <> Registration::advance and not " + taxedCosts + " and not " + typed + " and not "
             + taxedByFormerCode("h.ID_FZAL_ORG > 0 and i.ID_FZAL_ORG = h.ID_FZAL_ORG") + ")"},
        {"what was booked is not its positions and costs: correction",
         corrections + "OBLICZANIE_WG_CEN = 'Netto' and not (DOK_WAL and POZ_KOSZTOWE_BAZOWE) and " + taxedCosts + " and not " + typed
             + " and"
             + differs("(" + ownNet + ") - (select total(x.WARTOSC_NETTO) from KOSZT_DOK_HANDL" + ofHeader
                           + " and x.ILOSC <> 0 and x.BEZ_WPLYWU_NA_VAT = 0)",
                       "select total(AMOUNT) from (" + valuesOfPositions + ") where ID = h.ID_DOKUMENTU_HANDLOWEGO")},
        {"nothing is left, yet something stays booked: correction",
         corrections + nothingLeft + " and not " + typed + " and exists (select 1" + booked
             + " group by v.KOD_VAT having abs(total(v.NETTO_WAL)) + abs(total(v.VAT_WAL)) + abs(total(v.NETTO)) + abs(total(v.VAT)) > 0.001)"},
        {"refunds nothing and says no reason, or more than the advance: correction",
         corrections
             + "TRYBREJESTRACJI = Registration::advance and (case DOK_WAL when 1 then WARTOSC_BRUTTO_WAL else WARTOSC_BRUTTO end >= iif(UWAGI = '', 0, 0.01) or"
               " exists (select 1"
             + booked + " group by v.KOD_VAT having total(v.NETTO + v.VAT) < -0.001 or total(v.NETTO_WAL + v.VAT_WAL) < -0.001))"},
        {"a correction names missing cost", missing("KOSZT_DOK_HANDL", "ID_KOSZTU_KORYGOWANEGO", "KOSZT_DOK_HANDL", "ID_KOSZTU")},
    };
}

std::string noInvoice(const std::string& table, const std::string& column = "ID_DOKUMENTU_HANDLOWEGO")
{
    return missing(table, column, "DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO");
}

std::vector<Check> checksOfTies()
{
    const std::string changing = "(select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY where FLAGA_STANU = EditState::changed)";
    std::vector<Check> all = {
        {"number given twice: invoice",
         "select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY where NUMER not in ('', '<auto>') group by ID_FIRMY, ID_TYPU, NUMER,"
         " case TYP_DOKUMENTU when 'z' then ID_KONTRAHENTA end, strftime('%Y', '1800-12-28', DATA_WYSTAWIENIA || ' days') having count(*) > 1"},
        {"does not name the last correction of its chain: invoice",
         "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY h where DOK_HANDLOWY = 1 and ID_OST_KOREKTY <> (select max(m.ID_DOKUMENTU_HANDLOWEGO)"
         " from DOKUMENT_HANDLOWY m where m.ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO)"},
        {"approved without a number: invoice", approved + "NUMER in ('', '<auto>')"},
        {"does not name the last of its chain of advances: invoice",
         approved
             + "ID_FZAL_ORG > 0 and ID_FZAL_OST <> (select max(m.ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY m"
               " where m.ID_FZAL_ORG = h.ID_FZAL_ORG and m.FLAGA_STANU <> EditState::added and m.DOK_KOREKTY is null)"},
        {"approved, while its warehouse document is open or moves goods that it must not: invoice",
         approved + "exists (select 1 from DOKUMENT_MAGAZYNOWY" + ofHeader
             + " and (x.FLAGA_STANU <> EditState::atRest or"
               " (h.TRYBREJESTRACJI in (Registration::unregistered, Registration::nonTurnover, Registration::advance, Registration::pattern)"
               " and x.TRYBREJESTRACJI = Registration::ordinary)))"},
        {"names another invoice than its document: position",
         "select p.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
         " where d.FLAGA_STANU = EditState::atRest and p.ID_DOK_HANDLOWEGO is not d.ID_DOKUMENTU_HANDLOWEGO"
         " and (p.ID_DOK_HANDLOWEGO is not null or d.ID_OST_KOREKTY = d.ID_DOK_MAGAZYNOWEGO)"},
        {"invoiced, while its last correction is not: document",
         "select d.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d join DOKUMENT_MAGAZYNOWY z on z.ID_DOK_MAGAZYNOWEGO = d.ID_OST_KOREKTY"
         " where d.ID_DOKUMENTU_HANDLOWEGO is not null and z.ID_DOKUMENTU_HANDLOWEGO is null"},
        {"differs from its receipt, though neither was corrected: invoice",
         "select i.ID_DOK_HANDLOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO i"
         " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO o on o.ID_POZ_DOK_MAG = i.ID_POZ_OBROTOWEJ"
         " join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = i.ID_DOK_HANDLOWEGO"
         " join DOKUMENT_HANDLOWY r on r.ID_DOKUMENTU_HANDLOWEGO = o.ID_DOK_HANDLOWEGO"
         " where h.FLAGA_STANU + r.FLAGA_STANU = 0 and h.ID_OST_KOREKTY = h.ID_DOKUMENTU_HANDLOWEGO"
         " and r.ID_OST_KOREKTY = r.ID_DOKUMENTU_HANDLOWEGO"
         " and (i.ILOSC <> o.ILOSC or i.KOD_VAT <> o.KOD_VAT or i.CENA_BRUTTO <> o.CENA_BRUTTO)"},
        {"a change has no copy: invoice", "select * from " + changing + " except select ID_DOKUMENTU_HANDLOWEGO from T_DOKUMENT_HANDLOWY"},
        {"an issue names missing advance invoice", noInvoice("DOKUMENT_MAGAZYNOWY", "ID_FZAL_ORG")},
        {"loyalty points outlive invoice", noInvoice("(select ID_DOKUMENTU from PROGRAM_LOJAL where RODZAJ = 'A')", "ID_DOKUMENTU")},
        {"a tie outlives cost", missing("INTER_KOSZT_POZ", "ID_KOSZTU", "KOSZT_DOK_HANDL", "ID_KOSZTU")},
        {"a deleted bearer outlives cost", missing("KOSZT_BEZ_POZYCJI", "ID_KOSZTU", "KOSZT_DOK_HANDL", "ID_KOSZTU")},
    };
    for (std::string table : {"T_DOKUMENT_HANDLOWY", "T_KOSZT_DOK_HANDL", "VAT_PRZED_ZMIANA"})
        all.push_back({"a copy outlives the change of invoice",
                       "select ID_DOKUMENTU_HANDLOWEGO from " + table + " except select * from " + changing});
    for (std::string table : {"INTER_DOKH_VAT", "INTER_DOKH_VAT_UE", "INTER_DOK_VAT", "INTER_DOKH_VAT_FZAL",
                              "INTER_DOKH_VAT_PROPORCJE_ZALICZKI", "KOSZT_DOK_HANDL", "ZAPLATA_WIELO_WAL", "DOK_ROZLICZ_TMP"})
        all.push_back({"VAT, costs or payments outlive invoice", noInvoice(table)});
    return all;
}

std::vector<Check> checksOfSettlements()
{
    const std::string own = " from ROZRACHUNEK r where r.TYP_DOK = 'h' and r.ID_DOKUMENTU = h.ID_DOKUMENTU_HANDLOWEGO and r.ID_POZYCJI = 0";
    const std::string settles = std::string("(") + Registration::isRegistered + " and not (TYP_DOKUMENTU = 's' and WEWNETRZNY = 1))";
    const std::string firstSignature = "(select t.SYGNATURA from DOKUMENT_HANDLOWY o cross join TYP_DOKUMENTU_HANDLOWEGO t"
                                       " on t.ID_TYPU = o.ID_TYPU where o.ID_DOKUMENTU_HANDLOWEGO = h.ID_DOK_ORYGINALNEGO)";
    const std::string paying = " from INTER_FIN_ROZRACH i where i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement and ";
    return {
        {"has not the one settlement that it should: invoice", approved + settles + " <> (select count(*)" + own + ")"},
        {"its settlement is for another sum: invoice",
         approved + settles + " and not exists (select 1 from KOSZT_DOK_HANDL" + ofHeader
             + " and x.BEZ_WPLYWU_NA_VAT = 0 and x.ID_PLATNIKA > 0) and"
             + differs("case when TYP_DOKUMENTU = 's' then WARTOSC_BRUTTO when " + firstSignature
                           + " = 'FR' then -WARTOSC_BRUTTO"
                             " when ODWROTNY or WEWNETRZNY or "
                           + firstSignature + " = 'FZUE' then -WARTOSC_NETTO else -WARTOSC_BRUTTO end",
                       "select r.KIERUNEK_ZAPLATY * r.DO_ZAPLATY" + own)},
        {"used beyond its amount, or for nothing: payment",
         "select ID_DOKUMENTU_FINANSOWEGO from DOKUMENT_FINANSOWY f where (select total(abs(case f.SYM_WAL when '' then i.KWOTA else i.KWOTA_WAL end))"
             + paying
             + "i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO and not exists (select 1 from ROZRACHUNEK r where"
               " r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU and r.SYM_WAL not in ('', f.SYM_WAL)))"  // that was paid at the rate of its day
               " > 0.001 + case f.SYM_WAL when '' then f.KWOTA else f.KWOTA_WAL end"
               " or not exists (select 1 from INTER_FIN_ROZRACH i where i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO)"},
        {"is not the sum of the receipts that it collects, or not their payer's: payment",
         "select ID_DOKUMENTU_FINANSOWEGO from DOKUMENT_FINANSOWY f where ZBIORCZY > 0 and ("
             + differs("KWOTA", "select total(abs(i.KWOTA))" + paying + "i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO")
             + "or exists (select 1 from INTER_FIN_ROZRACH i join ROZRACHUNEK r on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU"
               " where i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO"
               " and (r.ID_PLATNIKA <> f.ID_KONTRAHENTA or r.TYP_DOK <> 'h' or"
               " i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement)))"},
        {"its free and used parts are not its amount: advance",
         "select f.ID_DOKUMENTU_FINANSOWEGO from ROZRACHUNEK r join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = r.ID_DOKUMENTU"
         " where r.TYP_DOK = 'f' and f.SYM_WAL = '' and r.SYM_WAL = '' group by 1 having"
             + differs("f.KWOTA - total(r.POZOSTALO + (select total(g.KWOTA) from INTER_FIN_ROZRACH g where g.ID_ROZRACHUNKU ="
                       " r.ID_ROZRACHUNKU and g.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement))",  // given back
                       "select total(abs(i.KWOTA))" + paying + "i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO")},
        {"its linked payments are another sum than it says: invoice",
         approved
             + differs("ZALICZKA",
                       "select total(iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)) from INTER_FIN_ROZRACH i cross join ROZRACHUNEK r"
                       " on r.ID_ROZRACHUNKU = i.ID_ROZRACHUNKU where i.ID_FAKTURY = h.ID_DOKUMENTU_HANDLOWEGO and"
                       " i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::makesSettlement and i.FLAGA_STANU = EditState::atRest")},
        {"a settlement outlives invoice", noInvoice("(select ID_DOKUMENTU from ROZRACHUNEK where TYP_DOK = 'h')", "ID_DOKUMENTU")},
        {"a linked payment outlives invoice", noInvoice("(select ID_FAKTURY from INTER_FIN_ROZRACH where ID_FAKTURY > 0)", "ID_FAKTURY")},
        {"a payment outlives settlement", missing("INTER_FIN_ROZRACH", "ID_ROZRACHUNKU", "ROZRACHUNEK", "ID_ROZRACHUNKU")},
    };
}
const Subject registered[] = {Subject(checksOfVat), Subject(checksOfCorrections), Subject(checksOfTies), Subject(checksOfSettlements)};
}
}
