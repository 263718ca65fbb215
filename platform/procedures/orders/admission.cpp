#include "platform/procedures/orders/admission.hpp"
#include "platform/procedures/common/requiredfields.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/costing.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/prices/margins.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/values/positionvalue.hpp"
#include "platform/values/wholeunits.hpp"

namespace orders {
namespace {
struct Entry : Group {
    COLUMN(ref,         warehouse, "= a.ID_MAGAZYNU");
    COLUMN(std::string, name, "= a.NAZWA");
    COLUMN(bool,        blocked, "= a.ZABLOKOWANY");
    COLUMN(bool,        marginGoods, "= a.MARZOWY");
    COLUMN(bool,        discountable, "= a.PODLEGA_RABATOWANIU = 1 and a.RODZAJ not like 'O%'");
    COLUMN(std::string, unit, "= j.SKROT");
    COLUMN(bool,        divisible, "= coalesce(j.PODZIELNA, 1)");
    COLUMN(decimal,     leastMarkup, "= a.MIN_NARZUT");
    COLUMN(bool,        rateInForce, "= v.AKTYWNY");
};

// The customers of the shop have seen their prices.
bool asksForMarkup(Server& db, const Zamowienie& z, const Entry& entry)
{
    return entry.leastMarkup > 0 && z.TYP == fromCustomer && !z.ZAMOWIENIE_INTERNETOWE
           && companySetting(db, z.ID_FIRMY, "MinNarzutZam") == "Tak";
}

void refuseLowMarkup(Server& db, const Zamowienie& z, const Entry& entry, const Position& p, ref delivery)
{
    const bool gross = isGross(z.OBLICZANIE_WG_CEN);
    const decimal value = PositionValue({.price = gross ? p.price.gross : p.price.net,
                                         .discount = p.discount,
                                         .quantity = p.quantity,
                                         .factor = p.factor > 0 ? p.factor : 1})
                              .value;
    const decimal net = gross ? fromGross(value, vatRate(db, p.vatCode)).net : value;
    const decimal cost = Costing(db).costOf({.article = p.article, .quantity = p.quantity, .delivery = delivery}).net;
    if (cost != 0 && prices::percentOf(money(net - cost), cost) < entry.leastMarkup)
        throw Refusal("Minimalny narzut dla artykułu " + CLIP(entry.name)
                      + " jest większy niż prognozowany dla zatwierdzanej pozycji. Proszę zmienić cenę sprzedaży.");
}

// Nobody could fill them in on an order that a customer of the shop, the generator or a file has made.
void refuseMissingFields(Server& db, const Zamowienie& z)
{
    if (z.TRYBREJESTRACJI == buffer || z.ZAMOWIENIE_INTERNETOWE) return;
    const std::string unseen = sqlText("p.ID_ZAMOWIENIA = {} and p.ID_POZYCJI_ZAMOWIENIA not in (select ID_POZYCJI_ZAMOWIENIA"
                                       " from T_POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {})",
                                       z.ID_ZAMOWIENIA, z.ID_ZAMOWIENIA);
    for (const auto& [column, refusal] : requiredFields(db, "Pozycja_zamowienia"))
        for (auto [article] : db.select<std::string>("select a.NAZWA from POZYCJA_ZAMOWIENIA p cross join ARTYKUL a on a.ID_ARTYKULU ="
                                                     " p.ID_ARTYKULU where "
                                                     + unseen + " and p." + column + " = '' limit 1"))
            throw Refusal(refusal + "|" + CLIP(article));
}
}

void admit(Server& db, const Zamowienie& z, Position& p, ref delivery)
{
    const auto entry = readOne<Entry>(db,
                                      "from ARTYKUL a left join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI"
                                      " left join STAWKA_VAT v on v.KOD_VAT = {} where a.ID_ARTYKULU = {}",
                                      CLIP(p.vatCode), p.article);
    if (!entry || entry->warehouse != z.ID_MAGAZYNU) throw Refusal("Nie znaleziono artykułu w magazynie zamówienia!");
    if (!p.passesBlocks) refuseNeverSaved(db, p.article);
    if (entry->blocked && !p.passesBlocks) throw Refusal("Obrót artykułem " + CLIP(entry->name) + " został zablokowany!");
    if (entry->marginGoods) throw Refusal("Artykułów podlegających VAT marża nie można wprowadzać na zamówienie!");
    if (!entry->divisible && !isWhole(p.quantity)) throw Refusal("Jednostka " + CLIP(entry->unit) + " jest niepodzielna!");
    if (!entry->discountable) p.discount = 0;
    if (!entry->rateInForce) {
        p.vatCode = vatCodeFor(db, z, p.article);
        setVat(db, z, p);
    }
    if (!p.passesBlocks && asksForMarkup(db, z, *entry)) refuseLowMarkup(db, z, *entry, p, delivery);
}

void refuseUnfit(Server& db, const Zamowienie& z)
{
    if (anyRow(db,
               "from KONTRAHENT where ID_KONTRAHENTA = {} and ZABLOKOWANY = 1"
               " and ID_KONTRAHENTA is not (select ID_KONTRAHENTA from T_ZAMOWIENIE where ID_ZAMOWIENIA = {})",
               z.ID_KONTRAHENTA, z.ID_ZAMOWIENIA))
        throw Refusal("Obrót magazynowy z kontrahentem został zablokowany!");
    refuseMissingFields(db, z);
}
}
