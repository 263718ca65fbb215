// The procedures that make orders out of other orders: duplicates, copies in another warehouse, those of the web shop.
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/tables/int_pozycja_zamowienia.hpp"
#include "platform/tables/int_zamowienie.hpp"
#include "platform/tables/pozycja_zamowienia.hpp"

namespace {
using namespace orders;

void copyPosition(Server& db, const Zamowienie& z, const PozycjaZamowienia& p, bool reserves)
{
    constexpr text positions = "POZYCJA_ZAMOWIENIA";
    const ref there = warehouse::articleIn(db, z.ID_MAGAZYNU, p.ID_ARTYKULU);
    const ref copy = addPosition(db, z,
                                 {.article = there,
                                  .quantity = p.ZAMOWIONO,
                                  .toReserve = reserves ? decimal(p.DO_REZ_USER) : 0,
                                  .unit = p.JEDNOSTKA,
                                  .factor = p.PRZELICZNIK,
                                  .vatCode = p.KOD_VAT,
                                  .price = {p.CENA_NETTO, p.CENA_BRUTTO},
                                  .currencyPrice = {p.CENA_NETTO_WAL, p.CENA_BRUTTO_WAL},
                                  .discount = p.NARZUT,
                                  .priceSource = p.ZNACZNIK_CENY,
                                  .variant = there == p.ID_ARTYKULU ? p.ID_WARIANTU : variantFor(db, there)});
    copyDetails(db, positions, p.ID_POZYCJI_ZAMOWIENIA, positions, copy);
}

struct Copy {
    ref id;
    Arrivals positions;
};

// The copy stands, and the user learns what it lacks.
void tellLeftOut(const Copy& copy)
{
    if (!copy.positions.leftOut().empty()) throw Done("Na nowe zamówienie nie przeniesiono pozycji:|" + copy.positions.leftOut());
}

decimal usualDiscount(Server& db, const Zamowienie& z)
{
    return z.TYP == fromCustomer ? db.value<decimal>("select DOMYSLNY_RABAT from KONTRAHENT where ID_KONTRAHENTA = {}", z.ID_KONTRAHENTA)
                                 : 0;
}

// A new order of the user's with the header given and the positions of the order it was read from. Nothing of it has happened yet.
// Who may not reserve gets a copy that reserves no more than a new order of his would.
Copy openCopy(Server& db, Zamowienie z, ref user, bool reserves)
{
    const ref source = z.ID_ZAMOWIENIA;
    z.ID_UZYTKOWNIKA = user;
    if (!reserves && z.AUTO_REZERWACJA == automatic) z.AUTO_REZERWACJA = byHand;
    if (!mayWrite("ZAMOWIENIE", "RABAT_NARZUT", z.ID_MAGAZYNU, orders::typeOf(db, z))) z.RABAT_NARZUT = usualDiscount(db, z);
    z.STATUS_ZAM.clear();
    z.ZALICZKA = 0;
    z.DOK_ZABLOKOWANY = 0;
    z.ID_ETYKIETY = 0;
    const Zamowienie copy = readOrder(db, addOrder(db, z));
    Arrivals positions(db);
    for (const PozycjaZamowienia& p :
         readAll<PozycjaZamowienia>(db, "from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} order by ID_POZYCJI_ZAMOWIENIA", source))
        positions.take(p.ID_ARTYKULU, [&] { copyPosition(db, copy, p, reserves); });
    db.execute("insert into DOSTAWA (ID_ZAMOWIENIA, ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY)"
               " select {}, ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY from DOSTAWA where ID_ZAMOWIENIA = {}",
               copy.ID_ZAMOWIENIA, source);
    return {copy.ID_ZAMOWIENIA, positions};
}

Zamowienie sourceOrder(Server& db, ref id)
{
    Zamowienie z = readOrder(db, id);
    return isInForm(z) ? freeOrder(db, id) : z;
}

// The rate goes with the day of the duplicate; the prices agreed in the currency stay.
void takePresentRate(Server& db, const Zamowienie& z)
{
    if (!z.DOK_WAL || companySetting(db, z.ID_FIRMY, "PropKursDzienRob") == "Nie") return;
    const auto [rateDay, rate] = prices::workingDayRateBefore(db, z.SYM_WAL, z.DATA);
    if (rate > 0) db.call("WU_PrzeliczWalutyPozycjiZamowienia", z.ID_ZAMOWIENIA, z.SYM_WAL, true, rateDay, rate, rate);
}

struct Duplicating : Group {
    COLUMN(ref,  company);
    COLUMN(ref,  warehouse);
    COLUMN(ref,  user);
    COLUMN(ref,  order);
    COLUMN(bool, single);  // the duplicate stays open for the form, which finds it by a mark whose ID2 is the source
    COLUMN(bool, mayNotReserve, "optional");
};

Rows duplicate(Server& db, const Duplicating& a)
{
    Zamowienie z = sourceOrder(db, a.order);
    z.DATA_REALIZACJI = TODAY() + (z.DATA_REALIZACJI - z.DATA);
    z.DATA = TODAY();
    z.KOD_KRESKOWY.clear();
    z.ZAMOWIENIE_INTERNETOWE = 0;
    const Copy copy = openCopy(db, z, a.user, !a.mayNotReserve);
    const ref id = copy.id;
    takePresentRate(db, readOrder(db, id));
    if (a.single) {
        returnToWishes(db, id);
        storeTotals(db, id);
        insertRow(db, "ZAZNACZONE", {{"UZYCIE", MarkKind::orders}, {"ID", id}, {"ID2", a.order}, {"ID_SESJI", a.user}});
    } else {
        copy.positions.refuseNone();
        numberOrder(db, id);
        approve(db, id);
    }
    tellLeftOut(copy);
    return Rows::of(id);
}

Rows copyToWarehouse(Server& db, const WU_KopiujZamowieniaDoMagazynu& a)
{
    constexpr int32 sameNumber = 1;
    Zamowienie z = sourceOrder(db, a.order);
    if (a.target == z.ID_MAGAZYNU) throw Refusal("Wybrany magazyn musi być inny niż bieżący!");
    if (!anyRow(db, "from MAGAZYN where ID_MAGAZYNU = {} and ID_FIRMY = {}", a.target, z.ID_FIRMY))
        throw Refusal("Nie znaleziono magazynu!");
    z.ID_MAGAZYNU = a.target;
    if (!a.copyBarcode) z.KOD_KRESKOWY.clear();
    if (a.noteSource) z.UWAGI = "Kopia zamówienia " + CLIP(z.NUMER) + (z.UWAGI.blank() ? "" : "\n" + CLIP(z.UWAGI));
    const Copy copy = openCopy(db, z, a.user, !a.mayNotReserve);
    copy.positions.refuseNone();
    if (a.numbering == sameNumber) numberByHand(db, copy.id, z.NUMER);
    else numberOrder(db, copy.id);
    approve(db, copy.id);
    tellLeftOut(copy);
    return Rows::of(copy.id);
}

struct Accepting : Group {
    COLUMN(ref,   user);
    COLUMN(ref,   employee);
    COLUMN(int32, marks);
};

Zamowienie headerOf(Server& db, const IntZamowienie& web, const Accepting& a)
{
    Zamowienie z;
    z.ID_FIRMY = web.ID_FIRMY;
    z.ID_MAGAZYNU = web.ID_MAGAZYNU;
    z.ID_KONTRAHENTA = web.ID_KONTRAHENTA;
    z.TYP = fromCustomer;
    z.DATA = web.DATA;
    z.DATA_REALIZACJI = TODAY();
    z.NR_ZAMOWIENIA_KLIENTA = web.NR_ZAMOWIENIA_KLIENTA.blank() ? web.NUMER : web.NR_ZAMOWIENIA_KLIENTA;
    z.UWAGI = web.UWAGI;
    z.ZAMOWIENIE_INTERNETOWE = 1;
    z.OBLICZANIE_WG_CEN = "Brutto";  // the customer has agreed to the gross prices that the shop showed
    z.AUTO_REZERWACJA = companySetting(db, web.ID_FIRMY, "DomTrybRez") == "automatyczny" ? automatic : byHand;
    z.ID_UZYTKOWNIKA = a.user;
    z.ID_PRACOWNIKA = a.employee;
    z.PRIORYTET_ZAMOWIENIA = db.value<int32>("select PRIORYTET from KONTRAHENT where ID_KONTRAHENTA = {}", web.ID_KONTRAHENTA);
    return z;
}

void accept(Server& db, const IntZamowienie& web, const Accepting& a)
{
    const Zamowienie z = readOrder(db, addOrder(db, headerOf(db, web, a)));
    for (const IntPozycjaZamowienia& line :
         readAll<IntPozycjaZamowienia>(db, "from INT_POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} order by 1", web.ID_ZAMOWIENIA)) {
        auto unit = prices::findUnit(db, line.ID_ARTYKULU, 0, line.JEDNOSTKA, z.ID_FIRMY);
        if (!unit) throw Refusal("Nieznana jednostka miary " + CLIP(line.JEDNOSTKA) + "!");
        addPosition(db, z,
                    {.article = line.ID_ARTYKULU,
                     .quantity = unit->storageUnits(line.ILOSC),
                     .unit = unit->abbreviation,
                     .factor = unit->factor,
                     .vatCode = line.KOD_VAT,
                     .price = {line.CENA_NETTO, line.CENA_BRUTTO},
                     .variant = variantFor(db, line.ID_ARTYKULU),
                     .passesBlocks = true});
    }
    db.call("HX_DodajDomDostaweDlaDok", z.ID_ZAMOWIENIA, +numbering::order, z.ID_KONTRAHENTA);
    numberOrder(db, z.ID_ZAMOWIENIA);
    if (same(readOrder(db, z.ID_ZAMOWIENIA).NUMER, numbering::pending)) numberByHand(db, z.ID_ZAMOWIENIA, web.NUMER);
    approve(db, z.ID_ZAMOWIENIA);
    db.execute("delete from INT_ZAMOWIENIE where ID_ZAMOWIENIA = {}", web.ID_ZAMOWIENIA);
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID = {}", a.marks, web.ID_ZAMOWIENIA);
}

Rows acceptMarked(Server& db, const Accepting& a)
{
    for (const IntZamowienie& web :
         readAll<IntZamowienie>(db, "from INT_ZAMOWIENIE where ID_ZAMOWIENIA in " + marked(a.marks, a.user) + " order by DATA, 1")) {
        try {
            accept(db, web, a);
        } catch (const Refusal& why) {
            throw Refusal("Zamówienie " + CLIP(web.NUMER) + ":|" + why.what());
        }
    }
    return {};
}

const Procedure registered[] = {
    {"WU_PowielZamowienia", duplicate},
    {copyToWarehouse},
    {"WU_Mirel_ZamowieniaInternetowe", acceptMarked},
};
}
