// The orders that a run makes.
#include "platform/procedures/orders/generator/generator.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/prices/units.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace orders::generator {
std::vector<ref> idsIn(text list)
{
    std::vector<ref> ids;
    for (const std::string& part : split(replaced(list, "(", ""), ','))
        if (const ref id = std::strtoll(part.c_str(), nullptr, 10); id > 0) ids.push_back(id);
    return ids;
}

std::string listOf(const std::vector<ref>& ids)
{
    std::string list = "(0";
    for (ref id : ids) list += "," + std::to_string(id);
    return list + ")";
}

namespace {
// The user may be generating in another program too: those are not among them.
std::string unapproved(ref user)
{
    return sqlText("select z.ID_ZAMOWIENIA from ZAMOWIENIE z where z.TRYBREJESTRACJI = {} and z.FLAGA_STANU = {} and z.SEMAFOR = {}"
                   " and z.NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%' and not ",
                   +buffer, +added, user)
           + heldElsewhere("ZAMOWIENIE", "z.ID_ZAMOWIENIA");
}
}

std::string generatedOrders(ref user) { return unapproved(user) + " and " + heldAnywhere("ZAMOWIENIE", "z.ID_ZAMOWIENIA"); }

namespace {
ref orderFor(Server& db, const WU_GenZam_DodajPartie& a, ref article)
{
    if (const ref open = db.value<ref>(generatedOrders(a.user) + " and z.ID_KONTRAHENTA + 0 = {} order by 1 desc limit 1", a.supplier))
        return open;
    Zamowienie z;
    z.ID_MAGAZYNU = db.value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU = {}", article);
    z.ID_KONTRAHENTA = a.supplier;
    z.ID_UZYTKOWNIKA = a.user;
    z.TYP = toSupplier;
    z.TRYBREJESTRACJI = buffer;
    z.DATA = TODAY();
    z.NR_ZAMOWIENIA_KLIENTA = "wygenerowane " + isoDate(z.DATA);
    z.PRZELICZNIK_WAL = 1;
    if (!a.currency.blank()) {
        if (a.rate <= 0) throw Refusal("Proszę wprowadzić przelicznik waluty zamówienia!");
        z.DOK_WAL = 1;
        z.SYM_WAL = a.currency;
        z.PRZELICZNIK_WAL = a.rate;
        z.DATA_KURS_WAL = a.rateDay;
    }
    return addOrder(db, z);
}

// A supplier's order reserves nothing, so one statement does for all what `addPosition` takes several for.
Rows addLines(Server& db, const WU_GenZam_DodajPartie& a)
{
    const std::string lines = orderLines().sourceOf(a.lines);
    const auto [count, least, anyArticle] =
        db.select<std::int64_t, decimal, ref>("select count(*), min(QUANTITY), ARTICLE from " + lines + " l").at(0);
    if (quantityOf(least) <= 0) throw Refusal("Ilość na pozycji musi być większa od zera!");
    db.run(sqlText("insert into POZYCJA_ZAMOWIENIA (ID_ZAMOWIENIA, ID_ARTYKULU, TYP, TRYBREJESTRACJI, ZAMOWIONO, KOD_VAT, JEDNOSTKA,"
                   " PRZELICZNIK) select z.ID_ZAMOWIENIA, a.ID_ARTYKULU, z.TYP, z.TRYBREJESTRACJI, l.QUANTITY,"
                   " coalesce(nullif({}, ''), a.VAT_ZAKUPU), coalesce(j.SKROT, ''), coalesce(nullif(",
                   CLIP(a.vatCode))
           + savedColumn("JEDNOSTKA", "PRZELICZNIK", "j")
           + ", 0), 1)"
             " from ZAMOWIENIE z cross join "
           + lines + " l cross join ARTYKUL a on a.ID_ARTYKULU = l.ARTICLE left join JEDNOSTKA j on j.ID_JEDNOSTKI = "
           + prices::filledUnit(prices::usualUnit(TradeSide::purchase), "l.QUANTITY")
           + sqlText(" where z.ID_ZAMOWIENIA = {} and +a.ID_MAGAZYNU = z.ID_MAGAZYNU and not a.MARZOWY", orderFor(db, a, anyArticle)));
    if (db.changes() != count) throw Refusal("Nie znaleziono artykułu w magazynie zamówienia!");
    return {};
}

Rows addArticle(Server& db, const WU_GenZam_DodajAsortyment& a)
{
    Batch line = orderLines();
    line.add(a.article, quantityOf(a.quantity));
    return addLines(db, {{}, a.user, a.supplier, a.currency, a.rate, a.rateDay, a.vatCode, line.packed()});
}

struct OfUser : Group {
    COLUMN(ref, user);
};

// Also those that a broken run has left.
Rows withdraw(Server& db, const OfUser& a)
{
    for (ref id : readIds(db, unapproved(a.user))) deleteOrder(db, readOrder(db, id));
    return {};
}

const Procedure registered[] = {{addArticle}, {addLines}, {"WU_GenZam_Wycofaj", withdraw}};
}
}
