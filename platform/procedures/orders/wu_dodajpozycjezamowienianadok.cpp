// Puts what is chosen of the order's marked positions on an open warehouse document. The message names what was left out.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,       order);
    COLUMN(ref,       document);
    COLUMN(date,      day);
    COLUMN(int32,     side);
    COLUMN(int32,     family);
    COLUMN(ref,       user);
    COLUMN(Text<255>, message, "out");
};

struct Chosen : Group {
    COLUMN(ref,         id, "= o.ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,         article, "= o.ID_ARTYKULU");
    COLUMN(bool,        service, "= x.RODZAJ like 'U%'");
    COLUMN(decimal,     quantity, "= min(o.DO_REALIZACJI, o.ZAMOWIONO - o.ZREALIZOWANO)");
    COLUMN(decimal,     reserved, "= o.ZAREZERWOWANO");
    COLUMN(std::string, unit, "= o.JEDNOSTKA");
    COLUMN(decimal,     factor, "= o.PRZELICZNIK");
    COLUMN(std::string, vatCode, "= o.KOD_VAT");
    COLUMN(decimal,     net, "= o.CENA_NETTO");
    COLUMN(decimal,     gross, "= o.CENA_BRUTTO");
    COLUMN(decimal,     discount, "= o.NARZUT");
    COLUMN(std::string, priceSource, "= o.ZNACZNIK_CENY");
    COLUMN(std::string, description, "= o.OPIS");
};

void checkOrder(Server& db, const Arguments& a, const Document& d)
{
    auto found = db.select<int, int, int, ref>("select TYP, TRYBREJESTRACJI, FLAGA_STANU, SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA = {}",
                                               a.order);
    if (found.empty()) throw Refusal("Nie znaleziono zamówienia!");
    auto [side, registration, state, holder] = found[0];
    if (holder && (holder != a.user || state != orders::beingRealized))
        throw Refusal("Zamówienie jest zmieniane przez innego użytkownika!");
    if (registration != ordinary) throw Refusal("Nie można realizować zamówienia zamkniętego, anulowanego ani z bufora!");
    if ((side == orders::fromCustomer) != (d.ROZCHOD == 1)) throw Refusal("Tego zamówienia nie można realizować dokumentem tego rodzaju!");
}

Rows realize(Server& db, Arguments& a)
{
    Document d = openDocument(db, a.document, a.user);
    checkOrder(db, a, d);
    std::string leftOut;
    for (const Chosen& c : readAll<Chosen>(
             db,
             "from POZYCJA_ZAMOWIENIA o join ARTYKUL x on x.ID_ARTYKULU = o.ID_ARTYKULU"
             " where o.ID_ZAMOWIENIA = {} and o.DO_REALIZACJI > 0 and o.ZAMOWIONO > o.ZREALIZOWANO and o.ID_POZYCJI_ZAMOWIENIA in "
                 + marked(realizationMarks, a.user) + " order by 1",
             a.order)) {
        decimal quantity = c.service == takesServices(db, d) ? c.quantity : 0;
        if (d.ROZCHOD && !c.service) quantity = std::min(quantity, quantityOf(c.reserved + sumOf(freeDeliveries(db, c.article))));
        if (quantity < c.quantity) leftOut += (leftOut.empty() ? "" : ", ") + articleName(db, c.article);
        if (quantity == 0) continue;
        ref position = addPosition(db, d,
                                   {.article = c.article,
                                    .quantity = quantity,
                                    .unit = c.unit,
                                    .factor = c.factor,
                                    .vatCode = c.vatCode,
                                    .price = {c.net, c.gross},
                                    .discount = c.discount,
                                    .priceSource = c.priceSource,
                                    .ordered = c.id});
        updateRow(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", position, {{"OPIS", c.description}});
    }
    orders::returnToWishes(db, a.order);
    a.message = leftOut.empty() ? "" : "Nie przeniesiono w całości na dokument: " + leftOut;
    return {};
}
const Procedure registered{"WU_DodajPozycjeZamowieniaNaDok", realize};
}
