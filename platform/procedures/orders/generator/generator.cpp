// The orders that a run makes.
#include "platform/procedures/orders/generator/generator.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"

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

std::string generatedOrders(ref user)
{
    return sqlText("select ID_ZAMOWIENIA from ZAMOWIENIE where TRYBREJESTRACJI = {} and FLAGA_STANU = {} and SEMAFOR = {}"
                   " and NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%'",
                   +buffer, +added, user);
}

namespace {
ref orderFor(Server& db, const WU_GenZam_DodajAsortyment& a)
{
    if (const ref open = db.value<ref>(generatedOrders(a.user) + " and ID_KONTRAHENTA + 0 = {} order by 1 desc limit 1", a.supplier))
        return open;
    Zamowienie z;
    z.ID_MAGAZYNU = db.value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU = {}", a.article);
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

// A supplier's order reserves nothing, so one statement does what `addPosition` takes several for.
Rows addArticle(Server& db, const WU_GenZam_DodajAsortyment& a)
{
    if (quantityOf(a.quantity) <= 0) throw Refusal("Ilość na pozycji musi być większa od zera!");
    if (!db.execute(
            "insert into POZYCJA_ZAMOWIENIA (ID_ZAMOWIENIA, ID_ARTYKULU, TYP, TRYBREJESTRACJI, ZAMOWIONO, KOD_VAT, JEDNOSTKA,"
            " PRZELICZNIK) select z.ID_ZAMOWIENIA, a.ID_ARTYKULU, z.TYP, z.TRYBREJESTRACJI, {}, coalesce(nullif({}, ''), a.VAT_ZAKUPU),"
            " coalesce(j.SKROT, ''), coalesce(nullif(j.PRZELICZNIK, 0), 1) from ZAMOWIENIE z"
            " join ARTYKUL a on a.ID_MAGAZYNU = z.ID_MAGAZYNU"
            " left join JEDNOSTKA j on j.ID_JEDNOSTKI = coalesce(a.ID_JEDNOSTKI_ZAK, a.ID_JEDNOSTKI)"
            " where z.ID_ZAMOWIENIA = {} and a.ID_ARTYKULU = {} and not a.MARZOWY",
            quantityOf(a.quantity), CLIP(a.vatCode), orderFor(db, a), a.article))
        throw Refusal("Nie znaleziono artykułu w magazynie zamówienia!");
    return {};
}

struct OfUser : Group {
    COLUMN(ref, user);
};

Rows withdraw(Server& db, const OfUser& a)
{
    for (ref id : readIds(db, generatedOrders(a.user))) deleteOrder(db, readOrder(db, id));
    return {};
}

const Procedure registered[] = {{addArticle}, {"WU_GenZam_Wycofaj", withdraw}};
}
}
