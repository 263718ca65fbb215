#include "platform/common/production.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/pozycje_zlecenia.hpp"
#include "platform/tables/zlecenie_produkcyjne.hpp"
#include <fmt/format.h>

namespace {
void store(ZlecenieProdukcyjne order, PozycjeZlecenia position)
{
    Server& db = database();
    db.atomic([&] {
        position.ID_ZLECENIA = db.insert(ZlecenieProdukcyjne::table, order);
        db.insert(PozycjeZlecenia::table, position);
        db.execute("update ZLECENIE_PRODUKCYJNE set NUMER={} where ID_ZLECENIA={}",
                   fmt::format("ZP {:04}/{:02}", std::int64_t(position.ID_ZLECENIA), calendarOf(order.DATA).year % 100),
                   position.ID_ZLECENIA);
    });
}

void orderToBeMade(ref article, decimal missing, ref variant, ref contractor, ref order)
{
    ZlecenieProdukcyjne header;
    header.ID_FIRMY = GLO::ID_FIRMY;
    header.ID_MAGAZYNU = database().value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU={}", article);
    if (!header.ID_MAGAZYNU) throw Refusal("Nie znaleziono artykułu!");
    header.DATA = TODAY();
    header.ID_KONTRAHENTA = contractor;
    header.ID_ZAMOWIENIA = order;

    PozycjeZlecenia position;
    position.ID_ARTYKULU = article;
    position.ID_WARIANTU = variant;
    position.JEDNOSTKA = JEDDOKNAJEDMAG(article);
    position.ILOSC = missing;
    position.PRZELICZNIK = 1;
    store(header, position);
}

// Over a position `p` of an order. One that names a deleted variant counts as without any, like the order's position.
const std::string beingMade =
    "(select total(q.ILOSC) from ZLECENIE_PRODUKCYJNE h join POZYCJE_ZLECENIA q on q.ID_ZLECENIA = h.ID_ZLECENIA where not h.STAN"
    " and h.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA and q.ID_ARTYKULU = p.ID_ARTYKULU"
    " and (select ID_WARIANTU from PRODUKT_WARIANT where ID_WARIANTU = q.ID_WARIANTU) is p.ID_WARIANTU)";
constexpr text waiting = "total(p.ZAMOWIONO - p.ZREALIZOWANO - p.ZAREZERWOWANO)";

// Answers how many production orders that made.
std::size_t orderMissingProducts(ref order)
{
    const auto missing = database().select<ref, ref, ref, decimal>(
        fmt::format("select * from (select p.ID_ARTYKULU, p.ID_WARIANTU, z.ID_KONTRAHENTA, round({} - {}, 6) as MISSING from ZAMOWIENIE z"
                    " join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU",
                    waiting, beingMade)
            + " where z.ID_ZAMOWIENIA = {} and z.TYP = Zamowienie::fromCustomer and z.TRYBREJESTRACJI = Zamowienie::mainRegister and"
              " a.RODZAJ like 'P%' group by 1, 2) where MISSING > 0",
        order);
    for (auto [article, variant, contractor, quantity] : missing) orderToBeMade(article, quantity, variant, contractor, order);
    return missing.size();
}
}

decimal madeAlready(ref order, ref article, ref variant, ref position)
{
    const std::string others = fmt::format("(select {} from POZYCJA_ZAMOWIENIA p where ", waiting);
    return database().value<decimal>(
        "select max(0, " + beingMade + " - " + others
            + "p.ID_ZAMOWIENIA = {} and p.ID_ARTYKULU = {} and p.ID_WARIANTU is {} and p.ID_POZYCJI_ZAMOWIENIA is not {}))"
              " from (select {} as ID_ZAMOWIENIA, {} as ID_ARTYKULU, {} as ID_WARIANTU) p",
        order, article, variant, position, order, article, variant);
}

void REALIZUJZLECENIEWTLE(ref article, decimal missing, ref variant, ref contractor, ref order)
{
    if (missing > 0) doneOrWarned([&] { orderToBeMade(article, missing, variant, contractor, order); });
}

void GENERUJZLECENIEZZAM(ref order, int32 marks)
{
    doneOrWarned([&] {
        std::size_t made = 0;
        database().atomic([&] {
            made = 0;
            for (ref each : order ? std::vector{order} : markedIds(marks)) made += orderMissingProducts(each);
        });
        MSG_INFORMACJA(made ? fmt::format("Utworzono zleceń produkcyjnych: {}.", made)
                            : "Na zamówieniach od odbiorców nie ma produktów, które trzeba jeszcze wykonać.");
    });
}
