#include "platform/procedures/orders/realization.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/agreed.hpp"
#include "platform/procedures/warehouse/copies.hpp"
#include "platform/values/positionvalue.hpp"
#include "platform/values/wholeunits.hpp"
#include <cmath>
#include <map>

namespace orders {
namespace {
using warehouse::Document;

struct Line : Group {
    COLUMN(ref,         id, "= o.ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,         article, "= o.ID_ARTYKULU");
    COLUMN(std::string, name, "= x.NAZWA");
    COLUMN(bool,        service, "= x.RODZAJ like 'U%'");
    COLUMN(decimal,     ordered, "= o.ZAMOWIONO");
    COLUMN(decimal,     open, "= round(o.ZAMOWIONO - o.ZREALIZOWANO, 6)");
    COLUMN(decimal,     chosen, "= o.DO_REALIZACJI");
    COLUMN(decimal,     reserved, "= o.ZAREZERWOWANO");
    COLUMN(ref,         delivery, "= " CHOSEN_DELIVERY("o"));
    COLUMN(std::string, unit, "= o.JEDNOSTKA");
    COLUMN(decimal,     factor, "= iif(o.PRZELICZNIK > 0, o.PRZELICZNIK, 1)");
    COLUMN(std::string, vatCode, "= o.KOD_VAT");
    COLUMN(decimal,     net, "= o.CENA_NETTO");
    COLUMN(decimal,     gross, "= o.CENA_BRUTTO");
    COLUMN(decimal,     currencyNet, "= o.CENA_NETTO_WAL");
    COLUMN(decimal,     currencyGross, "= o.CENA_BRUTTO_WAL");
    COLUMN(decimal,     discount, "= o.NARZUT");
    COLUMN(std::string, priceSource, "= o.ZNACZNIK_CENY");
    COLUMN(bool,        described, "= o.OPIS || o.POLE1 || o.POLE2 || o.POLE3 || o.POLE4 || o.POLE5 || o.POLE6 || o.POLE7 || o.POLE8 || o.POLE9 || o.POLE10 <> ''");
    COLUMN(bool,        coded, "= exists (select 1 from KOD_EGZEMPLARZA k where k.ID_POZYCJI_ZAMOWIENIA = o.ID_POZYCJI_ZAMOWIENIA)");
};

class Carrier {
public:
    Carrier(Server& db, const Zamowienie& order, const Destination& to) : db(db), order(order), to(to) {}

    // Answers how much went; `refusal` says why nothing did.
    decimal carry(const Line& line, decimal quantity)
    {
        refusal.clear();
        if (order.TYP == fromCustomer && !line.service && !to.advance && quantity > line.reserved)
            quantity =
                std::min(quantity, quantityOf(line.reserved + sumOf(warehouse::freeDeliveries(db, line.article, {}, line.delivery))));
        if (quantity <= 0) return 0;
        const std::optional<Document>& d = documentFor(line.service);
        if (!d) return 0;
        warehouse::NewPosition position{.article = line.article,
                                        .quantity = quantity,
                                        .unit = line.unit,
                                        .factor = line.factor,
                                        .vatCode = line.vatCode,
                                        .discount = line.discount,
                                        .priceSource = line.priceSource,
                                        .ordered = to.advance ? ref() : line.id,
                                        .agreed = true};
        price(position, line, *d);
        const auto addAll = [&] {
            for (const warehouse::NewPosition& part : asAgreed(position, line, *d)) add(part, line, *d);
        };
        refusal = refusalOf(db, addAll, line.name);
        return refusal.empty() ? quantity : 0;
    }
    std::string refusal;
private:
    void add(const warehouse::NewPosition& position, const Line& line, const Document& d)
    {
        const ref id = addPosition(db, d, position);
        if (to.advance) updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", id, {{"ID_POZ_ZAM_ZAL", line.id}});
        if (line.described) copyDetails(db, "POZYCJA_ZAMOWIENIA", line.id, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", id);
        if (line.coded && !to.advance) giveCodes(id, line, position.quantity);
    }

    // What fills no whole packs goes in pieces. A till counts by gross prices what may have been ordered by net ones; whoever cuts goods that
    // can be parted goes by the document, so they stay one position.
    std::vector<warehouse::NewPosition> asAgreed(warehouse::NewPosition& position, const Line& line, const Document& d) const
    {
        const decimal vat = vatRate(db, line.vatCode);
        if (const decimal packs = position.quantity / position.factor; !isWhole(packs))
            prices::takeUnit(position,
                             prices::portionOf(db, line.article, order.TYP == fromCustomer ? TradeSide::sale : TradeSide::purchase,
                                               Quantity::kept(position.quantity, line.unit), order.ID_FIRMY)
                                 .unit,
                             d, vat);
        const bool otherSide = isGross(d.BRUTTO_NETTO) && !isGross(order.OBLICZANIE_WG_CEN);
        if (!otherSide || !d.sells() || position.currencyPrice.net != 0 || line.coded || !isWhole(position.quantity / position.factor)
            || prices::presentUnit(db, line.article, 0, position.unit, order.ID_FIRMY).divisible)
            return {position};
        const PositionValue net({.price = line.net, .discount = line.discount, .quantity = position.quantity, .factor = line.factor});
        return prices::worth(fromNet(net.value, vat).gross, position, d, vat);
    }

    const std::optional<Document>& documentFor(bool services)
    {
        if (!documents.contains(services))
            if (const auto& d = documents[services] = to.documentFor(services)) {
                if ((order.TYP == fromCustomer) != (d->ROZCHOD == 1))
                    throw Refusal("Tego zamówienia nie można realizować dokumentem tego rodzaju!");
                giveAddress(*d);
            }
        return documents[services];
    }

    // An address that the user gave the document himself stays; the contractor's default one gives way.
    void giveAddress(const Document& d)
    {
        if (!anyRow(db, "from DOSTAWA where ID_ZAMOWIENIA = {}", order.ID_ZAMOWIENIA)) return;
        warehouse::makeWayForAddress(db, d);
        if (d.RODZAJ_DOKUMENTU == "MW" || anyRow(db, "from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", d.id())) return;
        db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO, ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY, DATA_PLANOWANA)"
                   " select {}, ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY, DATA_PLANOWANA from DOSTAWA where ID_ZAMOWIENIA = {}",
                   d.id(), order.ID_ZAMOWIENIA);
    }

    // What was agreed stands: the price in the currency when the document is in the order's, else the base price.
    void price(warehouse::NewPosition& p, const Line& line, const Document& d)
    {
        const int places = d.ROZCHOD ? 2 : 4;
        const decimal vat = vatRate(db, p.vatCode);
        p.price = {line.net, line.gross};
        const Amount agreed{line.currencyNet, line.currencyGross};
        if (!to.currency) {
            if (!d.ROZCHOD || d.sells()) p.currencyPrice = agreed;
            return;
        }
        if (to.currency->symbol.empty()) return;
        if (to.currency->rate <= 0) throw Refusal("Proszę wprowadzić przelicznik waluty dokumentu!");
        auto converted = [&](const Amount& a, decimal factor, int to) {
            return bothSides({toPlaces(toPlaces(a.net * factor, 8), to), toPlaces(toPlaces(a.gross * factor, 8), to)}, d.BRUTTO_NETTO, vat);
        };
        p.currencyPrice = same(to.currency->symbol, order.SYM_WAL) ? agreed : converted(p.price, 1 / to.currency->rate, places);
        p.price = converted(p.currencyPrice, to.currency->rate, places);
    }

    // Those that the user has marked; all of them when the position goes whole. More codes than pieces tell nothing of what is issued.
    void giveCodes(ref position, const Line& line, decimal quantity)
    {
        const std::string given =
            sqlText(" from KOD_EGZEMPLARZA k where ID_POZYCJI_ZAMOWIENIA = {} and ({} or ID_KODU in ", line.id, quantity == line.ordered)
            + marked(MarkKind::orderCodes, order.SEMAFOR) + ") and " + codes::notRealized("k");
        if (db.value<decimal>("select count(*)" + given) <= quantity)
            db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG, FLAGA_STANU) select KOD_EGZEMPLARZA, {}, {}"
                           + given,
                       position, +codes::added);
        db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID2 = {}", MarkKind::orderCodes, order.SEMAFOR, line.id);
    }

    Server& db;
    const Zamowienie& order;
    const Destination& to;
    std::map<bool, std::optional<Document>> documents;
};
}

Zamowienie lockForRealization(Server& db, ref id, ref user)
{
    Zamowienie z = ownOrder(db, id, user);
    if (isInForm(z)) freeOrder(db, id);
    if (!user) throw Refusal("Nie podano użytkownika realizującego zamówienie!");
    if (z.TRYBREJESTRACJI != mainRegister) throw Refusal("Nie można realizować zamówienia zamkniętego, anulowanego ani z bufora!");
    z.FLAGA_STANU = beingRealized;
    z.SEMAFOR = user;
    updateRow(db, "ZAMOWIENIE", id, {{"FLAGA_STANU", z.FLAGA_STANU}, {"SEMAFOR", user}});
    return z;
}

void chooseAll(Server& db, const Zamowienie& z, text withdrawal)
{
    const std::string update = "update POZYCJA_ZAMOWIENIA as p set ", open = "round(ZAMOWIONO - ZREALIZOWANO, 6)";
    const std::string ofOrder = sqlText(" where ID_ZAMOWIENIA = {}", z.ID_ZAMOWIENIA);
    const std::string traded =
        " and ZAMOWIONO > ZREALIZOWANO and not (select ZABLOKOWANY from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU)";
    db.execute(update + "DO_REZ_POP = DO_REZ_USER, DO_REALIZACJI = 0" + ofOrder);
    db.execute(update + "DO_REZERWACJI = " + open + ofOrder + traded + " and " + reservesGoods);
    reserveAll(db, z.ID_ZAMOWIENIA, withdrawal);
    db.execute(update + "DO_REALIZACJI = case when " + reservesGoods + " then ZAREZERWOWANO else " + open + " end" + ofOrder + traded);
}

std::string carryOver(Server& db, const Zamowienie& z, const Destination& to, Chosen chosen)
{
    const bool all = chosen == Chosen::all;
    Carrier carrier(db, z, to);
    std::string leftOut;
    for (const Line& line :
         readAll<Line>(db,
                       "from POZYCJA_ZAMOWIENIA o cross join ARTYKUL x on x.ID_ARTYKULU = o.ID_ARTYKULU where o.ID_ZAMOWIENIA = {}"
                       " and o.ZAMOWIONO > o.ZREALIZOWANO and ({} or +o.ID_POZYCJI_ZAMOWIENIA in "
                           + marked(MarkKind::positionsToRealize, z.SEMAFOR) + ") order by 1",
                       z.ID_ZAMOWIENIA, all)) {
        const decimal quantity = all || to.advance ? line.open : std::min(line.chosen, line.open);
        if (carrier.carry(line, quantity) >= quantity) continue;
        leftOut += (leftOut.empty() ? "" : ", ") + CLIP(line.name);
        if (!carrier.refusal.empty()) leftOut += " (" + carrier.refusal + ")";
    }
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID in (select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA"
               " where ID_ZAMOWIENIA = {})",
               MarkKind::positionsToRealize, z.SEMAFOR, z.ID_ZAMOWIENIA);
    stopRealizing(db, z.ID_ZAMOWIENIA, z.SEMAFOR);
    return leftOut;
}

std::string leftOutMessage(const std::string& names) { return names.empty() ? "" : "Nie przeniesiono w całości na dokument: " + names; }

namespace {
struct OntoDocument : Group {
    COLUMN(ref,       order);
    COLUMN(ref,       document);
    COLUMN(date,      day);
    COLUMN(int32,     side);
    COLUMN(int32,     family);
    COLUMN(ref,       user);
    COLUMN(Text<255>, message, "out");
};

Rows realize(Server& db, OntoDocument& a)
{
    const Document d = warehouse::openDocument(db, a.document, a.user);
    const bool takesServices = warehouse::takesServices(db, d);
    a.message = leftOutMessage(carryOver(db, lockForRealization(db, a.order, a.user),
                                         {[&](bool services) { return services == takesServices ? std::optional(d) : std::nullopt; }}));
    return {};
}

struct Withdrawing : Group {
    COLUMN(ref,   order);
    COLUMN(int32, side);
    COLUMN(ref,   user);
};

Rows withdraw(Server& db, const Withdrawing& a)
{
    ownOrder(db, a.order, a.user);
    stopRealizing(db, a.order, a.user);
    return {};
}

struct Locking : Group {
    COLUMN(ref,   order);
    COLUMN(ref,   user);
    COLUMN(int32, state, "optional");
};

Rows unlock(Server& db, const Locking& a)
{
    stopRealizing(db, a.order, a.user);
    return {};
}

Rows lock(Server& db, const Locking& a)
{
    lockForRealization(db, a.order, a.user);
    return {};
}

struct Summing : Group {
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};

// Net and gross value of what is chosen of the marked positions.
Rows sum(Server& db, const Summing& a)
{
    return db.run("select round(total(WARTOSC_NETTO_REALIZACJA), 2), round(total(WARTOSC_BRUTTO_REALIZACJA), 2) from POZYCJA_ZAMOWIENIA_V"
                  " where ID_POZYCJI_ZAMOWIENIA in "
                  + marked(a.marks, a.user));
}

const Procedure registered[] = {
    {"WU_DodajPozycjeZamowieniaNaDok", realize},    {"WU_WycofajrezerwacjePrzyRealizacji", withdraw},
    {"WU_ZablokujZamowienieDoRealizacji", lock},    {"WU_ZdejmijSemaforNaZamowieniu", unlock},
    {"WU_SumujPozycjeZaznaczoneDoRealizacji", sum},
};
}
}
