// The ordered substitutes of an article. A row is known by its article, its substitute and its place.
#include "platform/procedures/articles/articles.hpp"

namespace articles {
namespace {

struct Pair : Group {
    COLUMN(ref,   article);
    COLUMN(ref,   substitute);
    COLUMN(int32, place, "optional");
};

bool isListed(Server& db, ref article, ref substitute)
{
    return anyRow(db, "from ZAMIENNIK where ID_ARTYKULU = {} and ID_ZAMIENNIKA = {}", article, substitute);
}

// The article becomes the last substitute of its own substitute.
Rows addMutual(Server& db, const Pair& a)
{
    if (isListed(db, a.substitute, a.article)) return {};
    auto last = db.value<int32>("select max(KOLEJNOSC) from ZAMIENNIK where ID_ARTYKULU = {}", a.substitute);
    insertRow(db, "ZAMIENNIK", {{"ID_ARTYKULU", a.substitute}, {"ID_ZAMIENNIKA", a.article}, {"KOLEJNOSC", last + 1}});
    nameFirstSubstitute(db, a.substitute);
    return {};
}

// The substitute's own substitutes come after the place, without repeats and without the article itself.
Rows adopt(Server& db, const Pair& a)
{
    int32 place = a.place;
    for (ref further : readIds(db, "select ID_ZAMIENNIKA from ZAMIENNIK where ID_ARTYKULU = {} order by KOLEJNOSC", a.substitute)) {
        if (further == a.article || isListed(db, a.article, further)) continue;
        db.execute("update ZAMIENNIK set KOLEJNOSC = KOLEJNOSC + 1 where ID_ARTYKULU = {} and KOLEJNOSC > {}", a.article, place);
        insertRow(db, "ZAMIENNIK", {{"ID_ARTYKULU", a.article}, {"ID_ZAMIENNIKA", further}, {"KOLEJNOSC", ++place}});
    }
    return {};
}

const Procedure registered[] = {
    {"HX_DodajZamiennikWzajemny", addMutual},
    {"HX_DodajZamiennikiDlaArt", adopt},
};

}

void nameFirstSubstitute(Server& db, ref article)
{
    auto index = db.value<std::string>("select INDEKS_KATALOGOWY from ZAMIENNIK_V where ID_ARTYKULU = {} order by KOLEJNOSC", article);
    updateRow(db, "ARTYKUL", article, {{"IND_KAT_TOWAR_ZAST", index}});
}

std::vector<ref> substitutedBy(Server& db, ref article)
{
    return readIds(db, "select distinct ID_ARTYKULU from ZAMIENNIK where ID_ZAMIENNIKA = {}", article);
}

}
