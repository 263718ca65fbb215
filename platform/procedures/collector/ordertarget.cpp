// A transmission goes onto an order line by line, between a first and a last call.
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/pricing.hpp"

namespace {
using namespace collector;

struct Start : Group {
    COLUMN(ref, buffer);
    COLUMN(ref, user);
};

Rows start(Server& db, const Start& a)
{
    chooseLines(db, a.buffer, a.user);
    return {};
}

struct OfLine : Group {
    COLUMN(ref, line);
    COLUMN(ref, order);
    COLUMN(ref, user);
};

Rows add(Server& db, const OfLine& a)
{
    const Zamowienie order = orders::openOrder(db, a.order, a.user);
    const Line line = readLine(db, a.line);
    refuseUnfit(db, line);
    if (line.blocked) throw Refusal("Obrót artykułem " + CLIP(line.name) + " został zablokowany!");
    const text batch = order.TYP == orders::fromCustomer ? text(line.series) : "";
    for (const auto& [delivery, quantity] : warehouse::sharesOfBatch(db, line.article, batch, line.quantity)) {
        orders::Position position = orders::proposed(db, order, line.article, Quantity::kept(quantity, line.unit));
        if (!CLIP(line.description).empty()) position.description = line.description;
        orders::addPosition(db, order, position, delivery);
    }
    noteSettled(db, {"ID_ZAMOWIENIA", a.order}, line.id, line.quantity);
    settle(db, line.id, line.quantity);
    return {};
}

struct End : Start {
    COLUMN(bool, deleteSettled);
};

Rows end(Server& db, const End& a)
{
    std::string leftOut;
    for (const Line& line : markedLines(db, a.buffer, a.user)) leftOut += "|" + line.name;
    if (a.deleteSettled) deleteSettled(db, a.buffer);
    endWith(leftOut);
    return {};
}

const Procedure registered[] = {
    {"WU_BuforNaZamowienie_Start", start}, {"WU_BuforNaZamowienie_Pozycja", add}, {"WU_BuforNaZamowienie_Koniec", end}};
}
