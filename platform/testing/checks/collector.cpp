// Transmissions, cartons and instance codes.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfCollector()
{
    const std::string lines = "exists (select 1 from BUFOR_POZYCJA p where p.ID_BUFORA = b.ID_BUFORA";
    return {
        {"has less than nothing or more than all left to settle: line",
         "select ID_POZYCJI from BUFOR_POZYCJA where DO_ROZLICZENIA < 0 or DO_ROZLICZENIA > ILOSC"},
        {"its state does not say whether a line is open: transmission",
         "select ID_BUFORA from BUFOR b where " + lines + ") and (STAN_BUFORA = Bufor::settled) = " + lines + " and p.DO_ROZLICZENIA > 0)"},
        {"a line outlives transmission", missing("BUFOR_POZYCJA", "ID_BUFORA", "BUFOR", "ID_BUFORA")},
        {"an open line names missing article: line",
         "select ID_POZYCJI from BUFOR_POZYCJA where DO_ROZLICZENIA > 0 and ID_ARTYKULU > 0 and ID_ARTYKULU not in (select ID_ARTYKULU from ARTYKUL)"},
        {"goods outlive carton", missing("TORVAN_KARTON_TOWAR", "ID_KARTONU", "TORVAN_KARTON", "ID_KARTONU")},
        {"a carton holds missing article", missing("TORVAN_KARTON_TOWAR", "ID_ARTYKULU", "ARTYKUL", "ID_ARTYKULU")},
        {"holds nothing, or an article of another warehouse: row of a carton",
         "select t.ID_ZAPISU from TORVAN_KARTON_TOWAR t join TORVAN_KARTON k using (ID_KARTONU) left join ARTYKUL a using (ID_ARTYKULU)"
         " where t.ILOSC <= 0 or a.ID_MAGAZYNU <> k.ID_MAGAZYNU"},
        {"pending, while its document is at rest: instance code",
         "select k.ID_KODU from KOD_EGZEMPLARZA k join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = k.ID_POZYCJI_DOK_MAG"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where k.FLAGA_STANU <> EditState::atRest and"
         " d.FLAGA_STANU = EditState::atRest"},
        {"pending, while its order is at rest: instance code",
         "select k.ID_KODU from KOD_EGZEMPLARZA k join POZYCJA_ZAMOWIENIA p using (ID_POZYCJI_ZAMOWIENIA)"
         " join ZAMOWIENIE z on z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA where k.FLAGA_STANU <> EditState::atRest and z.FLAGA_STANU not in"
         " (EditState::added, EditState::changed)"},
        {"an instance code outlives the order's position",
         "select ID_POZYCJI_ZAMOWIENIA from KOD_EGZEMPLARZA where ID_POZYCJI_ZAMOWIENIA is not null"
         " except select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA except select ID_POZYCJI_ZAMOWIENIA from T_POZYCJA_ZAMOWIENIA"},
        {"has no owner or several: instance code",
         "select ID_KODU from KOD_EGZEMPLARZA where (ID_POZYCJI_DOK_MAG is null) + (ID_POZYCJI_ZAMOWIENIA is null)"
         " + (ID_POZYCJI_SADU is null) + (ID_POZYCJI_ZLECENIA is null) <> 3"},
        {"would be opened again by an edit that has ended: line",
         "select t.ID_POZYCJI from T_BUFOR_POZYCJA t left join DOKUMENT_MAGAZYNOWY d on WLASCICIEL = 'ID_DOK_MAGAZYNOWEGO'"
         " and d.ID_DOK_MAGAZYNOWEGO = ID_WLASCICIELA left join DOKUMENT_HANDLOWY h on WLASCICIEL = 'ID_DOKUMENTU_HANDLOWEGO'"
         " and h.ID_DOKUMENTU_HANDLOWEGO = ID_WLASCICIELA left join ZAMOWIENIE z on WLASCICIEL = 'ID_ZAMOWIENIA'"
         " and z.ID_ZAMOWIENIA = ID_WLASCICIELA where not coalesce(d.FLAGA_STANU, h.FLAGA_STANU, z.FLAGA_STANU, 0)"},
        {"has more instance codes than pieces: position",
         "select p.ID_POZ_DOK_MAG from DOKUMENT_MAGAZYNOWY d join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p using (ID_DOK_MAGAZYNOWEGO)"
         " join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG where d.FLAGA_STANU = EditState::atRest and d.DOK_KOREKTY"
         " is null and d.ID_OST_KOREKTY = d.ID_DOK_MAGAZYNOWEGO group by 1 having count(*) > max(p.ILOSC)"},
        {"stands twice on its position: instance code",
         "select max(ID_KODU) from KOD_EGZEMPLARZA where FLAGA_STANU <> KodEgzemplarza::deleted and ID_POZYCJI_SADU is null and"
         " ID_POZYCJI_ZLECENIA is null group by ID_POZYCJI_DOK_MAG, ID_POZYCJI_ZAMOWIENIA, KOD_EGZEMPLARZA having count(*) > 1"},
    };
}
const Subject registered{checksOfCollector};
}
}
