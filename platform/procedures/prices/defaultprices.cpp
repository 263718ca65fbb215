// Sale prices that are typed on a receipt become their articles' default ones when it is saved, so a receipt that is given up changes none.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace prices {
namespace {
// From positions `p` to the default prices `c` of their articles `a`. One that is computed, or that deliveries are to leave alone, stays.
const std::string changeable = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
                               " cross join CENA_ARTYKULU c on c.ID_CENY = a.ID_CENY_DOM and c.ID_ARTYKULU = a.ID_ARTYKULU"
                               " cross join CENA k on k.ID_CENY = c.ID_CENY where c.AKT_CEN_PRZY_DOSTAWIE = 1 and k.ID_CENY_ZAL = 0 and ";

// Answers of how many positions the price will stay.
std::int64_t choose(Server& db, const std::string& positions)
{
    const std::string typed = "p.RODZAJ_POZYCJI = 'P' and p.ILOSC > 0 and p.CN_SPRZ_PZ > 0 and " + positions;
    const auto chosen = db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set USTALA_CENE_SPRZ = 1 where ID_POZ_DOK_MAG in"
                                   " (select p.ID_POZ_DOK_MAG"
                                   + changeable + typed + ")");
    return db.value<std::int64_t>("select count(*) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where " + typed) - chosen;
}

struct Marked : Group {
    COLUMN(ref,   document);
    COLUMN(int32, marks);
    COLUMN(ref,   user);
};
Rows chooseMarked(Server& db, const Marked& a)
{
    const ref open = warehouse::openDocument(db, a.document).id();
    const std::string positions = sqlText("p.ID_DOK_MAGAZYNOWEGO = {} and p.ID_POZ_DOK_MAG in ", open) + marked(a.marks, a.user);
    return Rows::of(choose(db, positions));
}

struct One : Group {
    COLUMN(ref, position);
};
Rows chooseOne(Server& db, const One& a)
{
    warehouse::openDocumentOf(db, a.position);
    return Rows::of(choose(db, sqlText("p.ID_POZ_DOK_MAG = {}", a.position)));
}

const Procedure registered[] = {{"HX_GrupowaZmianaCenyDomPZ", chooseMarked}, {"HX_ZmienCeneDomPZ", chooseOne}};

// They are typed in the base currency, of the position's unit.
struct Typed : Group {
    COLUMN(ref,     article, "= a.ID_ARTYKULU");
    COLUMN(ref,     column, "= c.ID_CENY");
    COLUMN(ref,     warehouse, "= a.ID_MAGAZYNU");
    COLUMN(decimal, net, "= p.CN_SPRZ_PZ * 1.0 / p.PRZELICZNIK");
    COLUMN(decimal, gross, "= p.CB_SPRZ_PZ * 1.0 / p.PRZELICZNIK");
    COLUMN(decimal, exchangeRate, "= iif(c.SYM_WAL <> '' and c.PRZELICZNIK_WAL > 0, c.PRZELICZNIK_WAL, 1)");
    COLUMN(decimal, vatRate, "= (select STAWKA from STAWKA_VAT v where v.KOD_VAT = a.VAT_SPRZEDAZY)");
    COLUMN(decimal, untaxed, "= a.MARZOWY * a.CENA_ZAKUPU_BRUTTO");
};
}

void takeTypedSalePrices(Server& db, ref document)
{
    const std::string chosen = sqlText(
        "p.ID_DOK_MAGAZYNOWEGO = {} and p.USTALA_CENE_SPRZ = 1 and p.TRYBREJESTRACJI = Registration::ordinary and p.ILOSC > 0", document);
    for (const Typed& t : readAll<Typed>(db, changeable + chosen + " order by p.ID_POZ_DOK_MAG")) {
        const SaleVat vat = SaleVat{t.vatRate, t.untaxed}.inCurrency(t.exchangeRate);
        Amount price{money(t.net / t.exchangeRate), money(t.gross / t.exchangeRate)};
        if (!vat.agrees(price))
            price = entersGross(db, t.warehouse) ? Amount{vat.netOf(price.gross), price.gross} : Amount{price.net, vat.grossOf(price.net)};
        changeSavedPrices(db, t.article, [&] {
            db.execute("update CENA_ARTYKULU set CENA_NETTO = {}, CENA_BRUTTO = {}, KROTNOSC_ZAKUPU = 0"
                       " where ID_CENY = {} and ID_ARTYKULU = {}",
                       price.net, price.gross, t.column, t.article);
            storeDependentPrices(db, t.article, t.vatRate);
        });
    }
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set USTALA_CENE_SPRZ = 0 where " + chosen);
}
}
