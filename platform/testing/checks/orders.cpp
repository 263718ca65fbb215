// Orders. What they hold and have realized of the stock is checked with the stock.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfOrders()
{
    const std::string ordersWhere = "select ID_ZAMOWIENIA from ZAMOWIENIE z where ";
    const auto has = [](const std::string& condition) {
        return "exists (select 1 from POZYCJA_ZAMOWIENIA p where p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA and " + condition + ")";
    };
    const auto awaited = [](const std::string& side) {
        return "select total(max(0, p.ZAMOWIONO - p.ZREALIZOWANO)) from POZYCJA_ZAMOWIENIA p join ZAMOWIENIE z using (ID_ZAMOWIENIA)"
               " where p.ID_ARTYKULU = a.ID_ARTYKULU and z.TRYBREJESTRACJI = Zamowienie::mainRegister and z.TYP = "
               + side;
    };
    return {
        {"its progress is not that of its positions: order",
         ordersWhere + "FLAGA_STANU in (EditState::atRest, Zamowienie::beingRealized) and STAN_REALIZ <> case when not "
             + has("p.ZREALIZOWANO > 0") + " then 'N' when " + has("p.ZAMOWIONO > p.ZREALIZOWANO") + " then 'C' else 'Z' end"},
        {"its positions are of another side or register: order",
         ordersWhere + has("(p.TYP <> z.TYP or p.TRYBREJESTRACJI <> z.TRYBREJESTRACJI)")},
        {"holds goods, though it is no customer's order of the main register: order",
         ordersWhere + "(TYP <> Zamowienie::fromCustomer or TRYBREJESTRACJI <> Zamowienie::mainRegister) and "
             + has("p.ZAREZERWOWANO <> 0")},
        {"has something chosen while nobody realizes it: order",
         ordersWhere + "FLAGA_STANU <> Zamowienie::beingRealized and " + has("p.DO_REALIZACJI <> 0")},
        {"its totals are not those of its positions: order",
         ordersWhere
             + "FLAGA_STANU = EditState::atRest and (WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL) <> (select"
               " round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', round(BASE / RATE, 2), BASE)), 2),"
               " round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', BASE, round(BASE * RATE, 2))), 2),"
               " round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', round(OWN / RATE, 2), OWN)), 2),"
               " round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', OWN, round(OWN * RATE, 2))), 2) from (select"
               " 1 + coalesce(s.STAWKA, 0) / 100.0 as RATE, round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', v.WARTOSC_BRUTTO,"
               " v.WARTOSC_NETTO)), 2) as BASE, round(total(iif(z.OBLICZANIE_WG_CEN = 'Brutto', v.WARTOSC_BRUTTO_WAL,"
               " v.WARTOSC_NETTO_WAL)), 2) as OWN from POZYCJA_ZAMOWIENIA_V v left join STAWKA_VAT s on s.KOD_VAT = v.VAT"
               " where v.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA group by v.VAT)) and"
               " (WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL) <> (select round(total(v.WARTOSC_NETTO), 2),"
               " round(total(v.WARTOSC_BRUTTO), 2), round(total(v.WARTOSC_NETTO_WAL), 2), round(total(v.WARTOSC_BRUTTO_WAL), 2)"
               " from POZYCJA_ZAMOWIENIA_V v where v.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA)"},  // as older files have them
        {"its advances are not the payments linked to it: order",
         ordersWhere
             + "FLAGA_STANU = EditState::atRest and abs(ZALICZKA - (select total(iif(z.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)) from"
               " INTER_FIN_ROZRACH i where i.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA)) > 0.001"},
        {"its register is not that of its status: order",
         ordersWhere
             + "TRYBREJESTRACJI <> Zamowienie::buffer and TRYBREJESTRACJI <> case STATUS_ZAM when 'Y' then Zamowienie::closed when 'A'"
               " then Zamowienie::cancelled else Zamowienie::mainRegister end"},
        {"at rest with the copy of a change: order",
         ordersWhere + "FLAGA_STANU = EditState::atRest and ID_ZAMOWIENIA in (select ID_ZAMOWIENIA from T_ZAMOWIENIE)"},
        {"a moved reservation would return to an edit that has ended: order",
         "select ID_ZAMOWIENIA from T_PRZENIESIONA_REZERWACJA where ID_ZAMOWIENIA not in (select ID_ZAMOWIENIA from ZAMOWIENIE"
         " where FLAGA_STANU in (EditState::added, EditState::changed))"},
        {"a position outlives order", missing("POZYCJA_ZAMOWIENIA", "ID_ZAMOWIENIA", "ZAMOWIENIE", "ID_ZAMOWIENIA")},
        {"what is on order is not the sum of its open positions: article", "select ID_ARTYKULU from ARTYKUL a where"
                                                                               + differs("a.DO_ODBIORCOW", awaited("1")) + "or"
                                                                               + differs("a.OD_DOSTAWCOW", awaited("2"))},
    };
}
const Subject registered{checksOfOrders};
}
}
