#include "platform/procedures/warehouse/pieces.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"
#include <algorithm>
#include <map>
#include <set>

namespace warehouse {
namespace {
using Names = std::vector<codes::Renamed>;

// One renaming, from warehouse to warehouse.
class NewNames {
public:
    NewNames(Server& db, Names names) : db(db), names(std::move(names)) {}

    void followFrom(ref delivery)
    {
        const ref article = db.value<ref>("select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", delivery);
        if (!done.insert(std::int64_t(delivery)).second) return;
        for (const auto& [order] :
             db.select<ref>("select distinct o.ID_POZYCJI_ZAMOWIENIA from " + codes::tableOf(names)
                                + " m cross join KOD_EGZEMPLARZA k on k.KOD_EGZEMPLARZA = m.WAS cross join POZYCJA_ZAMOWIENIA o"
                                  " on o.ID_POZYCJI_ZAMOWIENIA = k.ID_POZYCJI_ZAMOWIENIA where o.ID_ARTYKULU = {} and "
                                + codes::notRealized("k") + " and "
                                + means(delivery, article,
                                        "TABELA_POWIAZAN_ZAMOWIEN l where l.ID_POZYCJI_ZAMOWIENIA = o.ID_POZYCJI_ZAMOWIENIA"
                                        " and l.REZ_REALIZ = TabelaPowiazanZamowien::reservation and l.ID_POZ_DOK_MAG"),
                            article))
            codes::rename(db, sqlText("ID_POZYCJI_ZAMOWIENIA = {}", order), names);
        for (const auto& [sent, arrived] : db.select<ref, ref>(
                 "select distinct s.ID_POZ_DOK_MAG, t.ID_POZ_DOK_MAG from " + codes::tableOf(names)
                     + " m cross join KOD_EGZEMPLARZA k on k.KOD_EGZEMPLARZA = m.WAS"
                       " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = k.ID_POZYCJI_DOK_MAG"
                       " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO t on t.ID_POZ_DOK_MAG = s.ID_POZ_OBROTOWEJ"
                       " and t.ID_POZ_OBROTOWEJ = s.ID_POZ_DOK_MAG where s.RODZAJ_POZYCJI = 'R' and s.ID_ARTYKULU = {} and "
                     + means(delivery, article,
                             "TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = s.ID_POZ_DOK_MAG and l.ID_POZ_DOK_PRZYCH"),
                 article)) {
            if (done.contains(std::int64_t(arrived))) continue;
            codes::rename(db, sqlText("ID_POZYCJI_DOK_MAG in ({}, {})", sent, arrived), names);
            followFrom(arrived);
        }
    }
private:
    // Goods are often taken in their order of arrival, whatever code was read, so the link `taken` only decides where a code came twice.
    static std::string means(ref delivery, ref article, const std::string& taken)
    {
        return "(exists (select 1 from " + taken
               + sqlText(" = {}) or not exists (select 1 from KOD_EGZEMPLARZA g cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w"
                         " on w.ID_POZ_DOK_MAG = g.ID_POZYCJI_DOK_MAG where g.KOD_EGZEMPLARZA = m.WAS and"
                         " g.FLAGA_STANU <> KodEgzemplarza::deleted and w.RODZAJ_POZYCJI = 'P' and w.ILOSC > 0 and w.ID_ARTYKULU = {} and"
                         " w.ID_POZ_DOK_MAG <> {} and coalesce(w.ID_OST_KOREKTY, w.ID_POZ_DOK_MAG) = w.ID_POZ_DOK_MAG))",
                         delivery, article, delivery);
    }

    Server& db;
    const Names names;
    std::set<std::int64_t> done;  // two pieces that swap their names keep both
};
}

// Most firms have none.
static bool anyCodes(Server& db) { return anyRow(db, "from KOD_EGZEMPLARZA"); }

std::vector<RenamedPiece> renamedPieces(Server& db, const Document& d)
{
    if (!anyCodes(db)) return {};
    return readAll<RenamedPiece>(
        db,
        "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r"
        " on r.ID_POZ_DOK_MAG = iif(p.RODZAJ_POZYCJI = 'P', p.ID_POZ_DOK_MAG, p.ID_POZ_OBROTOWEJ)"
        " where p.ID_DOK_MAGAZYNOWEGO = {} and k.FLAGA_STANU = {} and k.KOD_POPRZEDNI not in ('', k.KOD_EGZEMPLARZA)"
        " and r.RODZAJ_POZYCJI = 'P'",
        d.id(), +codes::changed);
}

void followNames(Server& db, const std::vector<RenamedPiece>& renamed)
{
    std::map<std::int64_t, Names> byDelivery;
    for (const RenamedPiece& piece : renamed) byDelivery[std::int64_t(piece.delivery)].push_back({piece.was, piece.now});
    for (const auto& [delivery, names] : byDelivery) NewNames(db, names).followFrom(delivery);
}

void settleReturned(Server& db, const Document& d)
{
    if (!anyCodes(db)) return;
    db.execute(
        "delete from KOD_EGZEMPLARZA where ID_KODU in (select g.ID_KODU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
        " cross join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG"
        " cross join KOD_EGZEMPLARZA g on g.KOD_EGZEMPLARZA = k.KOD_EGZEMPLARZA"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w on w.ID_POZ_DOK_MAG = g.ID_POZYCJI_DOK_MAG"
        " where p.ID_DOK_MAGAZYNOWEGO = {} and p.RODZAJ_POZYCJI = 'R' and p.ILOSC > 0 and p.TRYBREJESTRACJI = Registration::ordinary and"
        " p.POZ_KOREKTY is not 1 and w.POZ_KOREKTY = 1 and w.ID_POZ_DOK_MAG < p.ID_POZ_DOK_MAG and w.RODZAJ_POZYCJI = 'R'"
        " and w.ID_ARTYKULU = p.ID_ARTYKULU and w.ID_OST_KOREKTY = w.ID_POZ_DOK_MAG and w.ILOSC > 0 and w.ILOSC < "
            + codes::liveOn("w.ID_POZ_DOK_MAG") + ")",
        d.id());
}

void dropCodesOfReturned(Server& db, ref position)
{
    const auto bornBy = [](const std::string& deliveries) { return "KOD_EGZEMPLARZA in (select g.KOD_EGZEMPLARZA from " + deliveries; };
    db.execute("delete from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {} and "
                   + bornBy("ZWROT_DO_DOSTAWY z cross join KOD_EGZEMPLARZA g on g.ID_POZYCJI_DOK_MAG = z.ID_POZ_PRZYCH"
                            " where z.ID_POZ_ROZCH_KOR = {})")
                   + " and not "
                   + bornBy("TABELA_POWIAZAN_POZYCJI l cross join KOD_EGZEMPLARZA g on g.ID_POZYCJI_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
                            " where l.ID_POZ_DOK_ROZCH = {})"),
               position, position, position);
}

std::vector<Share> namedLast(Server& db, ref issue, const std::vector<Share>& taken)
{
    std::vector<Share> nameless, named;
    for (const Share& share : taken) {
        const decimal pieces = std::min(
            share.quantity, db.value<decimal>("select count(*) from KOD_EGZEMPLARZA k cross join KOD_EGZEMPLARZA g on g.KOD_EGZEMPLARZA ="
                                              " k.KOD_EGZEMPLARZA and g.ID_POZYCJI_DOK_MAG = {} where k.ID_POZYCJI_DOK_MAG = {}"
                                              " and k.FLAGA_STANU <> KodEgzemplarza::deleted",
                                              share.delivery, issue));
        if (share.quantity > pieces) nameless.push_back({share.delivery, quantityOf(share.quantity - pieces)});
        if (pieces > 0) named.push_back({share.delivery, pieces});
    }
    nameless.insert(nameless.end(), named.begin(), named.end());
    return nameless;
}
}
