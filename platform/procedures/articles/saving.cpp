// What the form of an article asks before it saves, and what follows a saved one.
#include "platform/procedures/articles/articles.hpp"
#include "platform/tables/artykul.hpp"

namespace articles {
namespace {

void markPhotos(Server& db, text index)
{
    db.execute("update ARTYKUL set JEST_ZDJECIE = {} where INDEKS_KATALOGOWY = {} and ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN)",
               anyRow(db, "from ARTYKUL_BLOB where INDEKS_KATALOGOWY = {}", index), index);
}

// Photos hang on the index. Articles that keep the former one keep them too.
void movePhotos(Server& db, text from, text to)
{
    if (!anyRow(db, "from ARTYKUL_BLOB where INDEKS_KATALOGOWY = {}", to))
        for (ref photo : readIds(db, "select ID_BLOBA from ARTYKUL_BLOB where INDEKS_KATALOGOWY = {} order by 1", from))
            copyRow(db, "ARTYKUL_BLOB", photo, {{"INDEKS_KATALOGOWY", to}});
    dropUnusedPhotos(db, from);
}

void dropDefinition(Server& db, const Artykul& article)
{
    if (article.RODZAJ == "Produkt" || !anyRow(db, "from DEFINICJA_PRODUKTU where ID_ARTYKULU = {}", article.ID_ARTYKULU_PROD)) return;
    if (!anyRow(db, "from ARTYKUL where ID_ARTYKULU_PROD = {} and RODZAJ = 'Produkt'", article.ID_ARTYKULU_PROD))
        db.execute("delete from DEFINICJA_PRODUKTU where ID_ARTYKULU = {}", article.ID_ARTYKULU_PROD);
}

void requireOwnIndex(Server& db, ref article, text index)
{
    if (anyRow(db,
               "from ARTYKUL where ID_MAGAZYNU = (select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU = {})"
               " and INDEKS_KATALOGOWY = {} and ID_ARTYKULU <> {}",
               article, index, article))
        throw Refusal("Istnieje już artykuł o podanym indeksie katalogowym!");
}

struct NewIndex : Group {
    COLUMN(ref,      article);
    COLUMN(Text<20>, index);
};

// Before a new article is saved, so that it can have photos. Those that it has got already go along.
Rows setIndexOfNew(Server& db, const NewIndex& a)
{
    const auto former = db.value<Text<20>>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", a.article);
    if (former == a.index) return {};
    requireOwnIndex(db, a.article, a.index);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY = {} where ID_ARTYKULU = {}", a.index, a.article);
    if (!former.blank()) movePhotos(db, former, a.index);
    return {};
}

struct Saved : Group {
    COLUMN(ref,      article);
    COLUMN(Text<20>, formerIndex);  // empty for a new one
};

Rows followSave(Server& db, const Saved& a)
{
    const Artykul article = readOne<Artykul>(db, "from ARTYKUL where ID_ARTYKULU = {}", a.article).value_or(Artykul());
    db.call("HX_ZapomnijNiezapisane", "ARTYKUL", a.article);
    dropDefinition(db, article);
    // A barcode of the former storage unit counts in the new one.
    db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI = null where ID_ARTYKULU = {} and ID_JEDNOSTKI <> {}"
               " and ID_JEDNOSTKI not in (select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU = {})",
               a.article, article.ID_JEDNOSTKI, a.article);
    if (article.INDEKS_KATALOGOWY == a.formerIndex) return {};
    requireOwnIndex(db, a.article, article.INDEKS_KATALOGOWY);
    if (!a.formerIndex.blank()) movePhotos(db, a.formerIndex, article.INDEKS_KATALOGOWY);
    markPhotos(db, article.INDEKS_KATALOGOWY);
    for (ref other : substitutedBy(db, a.article)) nameFirstSubstitute(db, other);
    return {};
}

struct Photos : Group {
    COLUMN(ref,      user);
    COLUMN(int32,    unused);
    COLUMN(Text<20>, index);
};

Rows followPhotos(Server& db, const Photos& a)
{
    markPhotos(db, a.index);
    return {};
}

struct Withdrawal : Group {
    COLUMN(ref,   article);
    COLUMN(ref,   user);
    COLUMN(int32, unused);
    COLUMN(int32, kind);  // of the marks; 0 = the one article
};

Rows withdrawFromAuctions(Server& db, const Withdrawal& a)
{
    db.run("update ARTYKUL set DOSTEPNY_W_AUKCJACH = 0 where ID_ARTYKULU in " + chosen(a.article, a.kind, a.user)
           + (a.kind ? " and SEMAFOR is null" : ""));
    return {};
}

struct Units : Group {
    COLUMN(ref, article);
    COLUMN(ref, storageUnit);
};

// The deduction for this fund is an amount for a unit, so the article must be countable in it.
Rows checkFundUnit(Server& db, const Units& a)
{
    std::string unit = bareUnit(db.value<std::string>("select SKROT_JM from FUNDUSZ_PROMOCJI_ART_ROLNYCH where ID_FPROM = {}", fundByUnit));
    if (unit.empty()) return {};
    for (auto& [own] :
         db.select<std::string>("select SKROT from JEDNOSTKA where ID_ARTYKULU = {} or ID_JEDNOSTKI = {}", a.article, a.storageUnit))
        if (same(bareUnit(own), unit)) return {};
    throw Refusal("Artykuł objęty tym funduszem promocji musi mieć jednostkę " + unit + "!|Proszę dodać ją do jednostek artykułu.");
}

std::string branchPath(Server& db, ref branch, int32 length)
{
    std::string path;
    for (auto& [name] : db.select<std::string>(
             "select up.NAZWA from KATEGORIA_ARTYKULU_TREE own join KATEGORIA_ARTYKULU_TREE up on up.ID_MAGAZYNU = own.ID_MAGAZYNU"
             " and left(up.KOD_TREE, 3 * up.POZIOM) = left(own.KOD_TREE, 3 * up.POZIOM) and up.POZIOM <= own.POZIOM"
             " where own.ID_KATEGORII_TREE = {} order by up.POZIOM",
             branch))
        path += (path.empty() ? "" : "\\") + CLIP(name);
    return cut(path, std::size_t(std::max(length, 0)));
}

const Procedure registered[] = {
    {"HX_ZatwierdzArtykul", followSave},       {"HX_UstawIndeksNowegoArtykulu", setIndexOfNew},
    {"HX_AktZnacznikFoto", followPhotos},      {"HX_AktualizujZnacznikAukcji", withdrawFromAuctions},
    {"WU_KontrolaJednostekRR", checkFundUnit},
};
const ScalarFunction registeredPath{"HX_Func_PodajNazweDrzewiastaKatTree", branchPath};

}

void dropUnusedPhotos(Server& db, text index)
{
    if (!anyRow(db, "from ARTYKUL where INDEKS_KATALOGOWY = {} and ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN)", index))
        db.execute("delete from ARTYKUL_BLOB where INDEKS_KATALOGOWY = {}", index);
}

}
