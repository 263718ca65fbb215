// Copies the description of the marked articles to their twins in the warehouses that share article data.
#include "platform/procedures/articles/articles.hpp"

namespace {

struct Synchronisation : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

// Not stock, prices, locks or the location, nor what points at rows of one warehouse or one article.
std::string sharedColumns()
{
    return columnsOf("ARTYKUL", {"ID_ARTYKULU",
                                 "ID_MAGAZYNU",
                                 "ID_KATEGORII",
                                 "ID_KATEGORII_TREE",
                                 "ID_ARTYKULU_PROD",
                                 "ID_OPAKOWANIA_REF",
                                 "ID_CENY_DOM",
                                 "ID_JEDNOSTKI",
                                 "ID_JEDNOSTKI_ZAK",
                                 "ID_JEDNOSTKI_SPRZ",
                                 "ID_JEDNOSTKI_REF",
                                 "NAZWA_CALA",
                                 "RODZAJ",
                                 "KOD_KRESKOWY",
                                 "IND_KAT_TOWAR_ZAST",
                                 "LOKALIZACJA",
                                 "STAN",
                                 "ILOSC_EDYTOWANA",
                                 "ZAREZERWOWANO",
                                 "STAN_MINIMALNY",
                                 "STAN_MAKSYMALNY",
                                 "OD_DOSTAWCOW",
                                 "DO_ODBIORCOW",
                                 "CENA_ZAKUPU_NETTO",
                                 "CENA_ZAKUPU_BRUTTO",
                                 "SYM_WAL",
                                 "C_ZAKUPU_NETTO_WAL",
                                 "C_ZAKUPU_BRUTTO_WAL",
                                 "DATA_ZM_CZ",
                                 "CENA_PROMOCJI_N",
                                 "CENA_PROMOCJI_B",
                                 "PROMOCJA_OD",
                                 "PROMOCJA_DO",
                                 "PROMOCJA_PROCENT",
                                 "PROMOCJA_RABAT",
                                 "SEMAFOR",
                                 "FLAGA_STANU"});
}

Rows synchronise(Server& db, const Synchronisation& a)
{
    std::string mode = companySetting(db, a.company, "SynchroArt"), columns = sharedColumns();
    if (mode.empty() || same(mode, "Rozłączne")) return {};
    for (auto& [article, index] : db.select<ref, std::string>(
             "select ID_ARTYKULU, INDEKS_KATALOGOWY from ARTYKUL where +ID_MAGAZYNU = {} and INDEKS_KATALOGOWY <> '' and ID_ARTYKULU in "
                 + marked(a.kind, a.user),
             a.warehouse))
        db.execute("update ARTYKUL set (" + columns + ") = (select " + columns
                       + " from ARTYKUL where ID_ARTYKULU = {})"
                         " where INDEKS_KATALOGOWY = {} and ID_MAGAZYNU in (select m.ID_MAGAZYNU from MAGAZYN m join MAGAZYN own"
                         " on own.WYROZNIK_SYNCHRONIZACJI = m.WYROZNIK_SYNCHRONIZACJI and own.ID_MAGAZYNU <> m.ID_MAGAZYNU"
                         " where own.ID_MAGAZYNU = {} and m.ID_FIRMY = {})",
                   article, index, a.warehouse, a.company);
    return {};
}
const Procedure registered{"HX_SynchroArtykuly", synchronise};

}
