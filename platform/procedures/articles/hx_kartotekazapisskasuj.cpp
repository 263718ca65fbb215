// Deletes an article that was never used, with all that describes it.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/locks.hpp"

namespace {

void requireUnused(Server& db, ref article)
{
    bool used = anyRow(db, "from ARTYKUL where ID_ARTYKULU = {} and STAN <> 0", article);
    for (std::string table : {"POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "POZYCJA_ZAMOWIENIA", "INT_POZYCJA_ZAMOWIENIA", "POZYCJE_ZLECENIA",
                              "REM_ARTYKUL", "TORVAN_KARTON_TOWAR"})
        used = used || anyRow(db, "from " + table + " where ID_ARTYKULU = {}", article);
    if (used) throw Refusal("Nie można usunąć artykułu, ponieważ występuje na dokumentach!");
    if (anyRow(db, "from DEFINICJA_PRODUKTU where ID_SKLADNIKA = {} and ID_ARTYKULU <> {}", article, article))
        throw Refusal("Nie można usunąć artykułu, ponieważ jest składnikiem produktu!");
}

// Twins in other warehouses may use its definition; the first of them inherits it.
void passDefinitionOn(Server& db, ref article)
{
    auto heir = db.value<ref>("select min(ID_ARTYKULU) from ARTYKUL where ID_ARTYKULU_PROD = {} and ID_ARTYKULU <> {}", article, article);
    if (!heir) return;
    db.execute("update ARTYKUL set ID_ARTYKULU_PROD = {} where ID_ARTYKULU_PROD = {}", heir, article);
    for (std::string table : {"PRODUKT_WARIANT", "DEFINICJA_PRODUKTU"})
        db.execute("update " + table + " set ID_ARTYKULU = {} where ID_ARTYKULU = {}", heir, article);
}

Rows removeArticle(Server& db, const RowCall& a)
{
    articleLocks.requireFree(db, a);
    requireUnused(db, a.row);
    if (anyRow(db, "from PRODUKT_WARIANT where ID_ARTYKULU = {}", a.row)) passDefinitionOn(db, a.row);
    const auto index = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", a.row);
    const std::vector<ref> substituted = articles::substitutedBy(db, a.row);
    // The id may be given again, so nothing must be left pointing at it.
    for (text statement : {"update ARTYKUL set ID_OPAKOWANIA_REF = null where ID_OPAKOWANIA_REF = {}",
                           "delete from ZAMIENNIK where ID_ZAMIENNIKA = {}", "delete from ARTYKUL_WIAZANY where ID_ARTYKULU_WIAZ = {}",
                           // A transmission asks again what its code means.
                           "update BUFOR_POZYCJA set ID_ARTYKULU = 0, PLU = 0, INDEKS_KATALOGOWY = '', RODZAJ_ARTYKULU = '', POZ_OK = 0"
                           " where DO_ROZLICZENIA > 0 and ID_ARTYKULU = {}"})
        db.execute(statement, a.row);
    for (int32 kind : {MarkKind::articles, MarkKind::linkedArticles, MarkKind::selectedArticles, MarkKind::articleQuantities})
        forgetObject(db, kind, a.row);
    for (std::string table :
         {"KOD_KRESKOWY", "JEDNOSTKA", "CENA_ARTYKULU", "CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY", "ZAMIENNIK", "ARTYKUL_WIAZANY",
          "DEFINICJA_PRODUKTU", "PRODUKT_WARIANT", "HISTORIA_MAGAZYNU", "TORVAN_SCHOWEK_POZYCJI_DOKUMENTU", "ARTYKUL"})
        db.execute("delete from " + table + " where ID_ARTYKULU = {}", a.row);
    db.call("HX_ZapomnijNiezapisane", "ARTYKUL", a.row);
    for (ref other : substituted) articles::nameFirstSubstitute(db, other);
    articles::dropUnusedPhotos(db, index);
    return {};
}
const Procedure registered{"HX_KartotekaZapisSkasuj", removeArticle};

}
