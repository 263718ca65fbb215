#include "platform/siblings/pravelt/production.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/siblings/halveto/files.hpp"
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
}

void REALIZUJZLECENIEWTLE(ref article, decimal missing, ref variant, ref contractor, ref order)
{
    if (missing <= 0) return;
    doneOrWarned([&] {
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
    });
}
