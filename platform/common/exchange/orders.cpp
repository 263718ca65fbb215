// Orders in XML files. An import is a new order of today that waits in the buffer; the file's number and totals only inform.
#include "platform/procedures/orders/orders.hpp"
#include "platform/common/exchange/files.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/services/command.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/zamowienie_v.hpp"
#include <fmt/format.h>

namespace exchange_file {
namespace {
struct ForeignOrder : ForeignFields {
    COLUMN(std::string, SYGNATURA);  // ZO or ZD
    COLUMN(std::string, NUMER);
    COLUMN(date,        DATA);
    COLUMN(date,        DATA_REALIZACJI);
    COLUMN(std::string, KONTRAHENT);
    COLUMN(std::string, NIP);
    COLUMN(Text<30>,    NR_ZAMOWIENIA_KLIENTA);
    COLUMN(int32,       PRIORYTET_ZAMOWIENIA);
    COLUMN(Text<6>,     OBLICZANIE_WG_CEN);
    COLUMN(Text<50>,    FORMA_PLATNOSCI);
    COLUMN(int32,       DNI_PLATNOSCI);
    COLUMN(byte,        DOK_WAL);
    COLUMN(std::string, SYM_WAL);
    COLUMN(Decimal<8>,  PRZELICZNIK_WAL);
    COLUMN(date,        DATA_KURS_WAL);
    COLUMN(Text<1000>,  UWAGI);
    COLUMN(Text<1000>,  INFORMACJE_DODATKOWE);
    COLUMN(Text<101>,   OSOBA_ZAMAWIAJACA);
};

void writeOrder(const Xml& file, ref id)
{
    auto order = orderDocument(id);
    ForeignOrder header;
    Record(header).copyFrom(order);
    header.SYGNATURA = order.TYPNUM == orders::fromCustomer ? "ZO" : "ZD";
    header.NIP = contractorAddress(order.ID_KONTRAHENTA).NIP;
    const Xml xml = file.add("DOKUMENT");
    xml.add("NAGLOWEK", header);
    // Goods may also be ordered before anybody knows their price.
    const text prices = maySeePrices(order) ? ", CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, NARZUT RABAT,"
                                              " CENA_NETTO=0 and ZNACZNIK_CENY='m' BEZPLATNA"
                                            : "";
    constexpr text positions = "POZYCJA_ZAMOWIENIA_V";
    for (auto& position : database().records<ForeignPosition>(
             "select INDEKS_KATALOGOWY, KOD_KRESKOWY, NAZWA, round(ZAMOWIONO,6) ILOSC, JEDNOSTKA, " + detailsOf(positions, positions)
                 + std::string(prices) + " from POZYCJA_ZAMOWIENIA_V where ID_ZAMOWIENIA={} order by ID_POZYCJI_ZAMOWIENIA",
             id))
        xml.add("POZYCJA", position);
}

void writeOrders(const std::vector<ref>& ids)
{
    if (ids.empty()) throw Refusal("Nie zaznaczono żadnych zamówień!");
    const Xml file(root);
    for (ref id : ids) writeOrder(file, id);
    save(file, ids.size() == 1 ? CLIP(orderDocument(ids[0]).NUMER) : "Zamówienia");
}

Zamowienie headerOf(ForeignOrder given)
{
    constexpr int32 lowestPriority = 3;
    if (given.SYGNATURA != "ZO" && given.SYGNATURA != "ZD")
        throw Refusal("Dokumentów " + given.SYGNATURA + " nie można importować jako zamówień!");
    Zamowienie order;
    Record(order).copyFrom(given);
    order.TYP = given.SYGNATURA == "ZO" ? orders::fromCustomer : orders::toSupplier;
    if (!may("DZam", 0, typeOfOrders(order.TYP))) throw Refusal(withMissingRight("Brak uprawnień na dodawanie zamówień!", "DZam"));
    order.ID_KONTRAHENTA = contractorOf(given.KONTRAHENT, given.NIP);
    order.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    order.ID_UZYTKOWNIKA = GLO::ID_UZYTKOWNIKA;
    order.ID_PRACOWNIKA = GLO::ID_PRACOWNIKA;
    order.TRYBREJESTRACJI = orders::buffer;
    order.DATA = TODAY();
    order.PRIORYTET_ZAMOWIENIA = std::clamp(given.PRIORYTET_ZAMOWIENIA, 0, lowestPriority);
    order.DNI_PLATNOSCI = std::max(given.DNI_PLATNOSCI, 0);
    if (!given.DOK_WAL) order.SYM_WAL.clear();
    else refuseUnfitCurrency(given.SYM_WAL, given.PRZELICZNIK_WAL);
    order.SYM_WAL = UPPER(order.SYM_WAL);
    return order;
}

Imported addOrder(const Xml& xml)
{
    ForeignOrder header;
    xml.child("NAGLOWEK").read(header);
    const Zamowienie order = headerOf(header);
    const ref id = orders::addOrder(database(), order);
    if (order.TYP == orders::fromCustomer)
        database().call("HX_DodajDomDostaweDlaDok", id, int32(DocumentFamily::order), order.ID_KONTRAHENTA);
    const Imported positions = addOrderPositions(id, positionsIn({xml}));
    orders::approve(database(), id);
    return positions;
}

// A price in another currency than the order's says nothing to it.
std::vector<ForeignPosition> positionsFor(const Zamowienie& order, const std::vector<Xml>& documents)
{
    std::vector<ForeignPosition> all;
    for (const Xml& document : documents) {
        ForeignOrder header;
        document.child("NAGLOWEK").read(header);
        for (ForeignPosition& position : positionsIn({document})) {
            if (!same(header.SYM_WAL, order.SYM_WAL)) position.CENA_NETTO_WAL = position.CENA_BRUTTO_WAL = 0;
            all.push_back(std::move(position));
        }
    }
    return all;
}

void readInto(ref order)
{
    const auto documents = askAndRead();
    if (!documents) return;
    if (!order) return addDocuments(*documents, "ZAMOWIENIE", addOrder, "Czekają w buforze zamówień.");
    const auto positions = positionsFor(orders::readOrder(database(), order), *documents);
    MSG_INFORMACJA(addOrderPositions(order, positions).told());
}
}

void exchangeOrders(ref order, Exchange direction)
{
    using enum Exchange;
    doneOrWarned([&] {
        if (direction == exportDocuments) return writeOrders(markedIds(MarkKind::orders));
        if (direction != importDocuments && !order) throw Refusal("Nie wskazano dokumentu!");
        if (direction == exportPositions) return writeOrders({order});
        readInto(direction == importPositions ? order : ref());
    });
}
}
