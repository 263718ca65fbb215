#include "kontrahent/articlecriterion.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kategoria_artykulu_tree.hpp"
#include <fmt/format.h>

namespace {

// Empty unless a single row has the name, so that the person picks the one that is meant.
template <class... V> ref theOnly(text idsOfTwo, const V&... values)
{
    const auto found = rows<ref>(idsOfTwo, values...);
    return found.size() == 1 ? std::get<0>(found[0]) : ref();
}

ref orItself(ref twin, ref chosen) { return twin ? twin : chosen; }

}

ref articleThere(ref article, ref warehouse)
{
    if (article <= 0) return article;
    return orItself(
        one<ref>("select top 1 t.ID_ARTYKULU from ARTYKUL c join ARTYKUL t on t.INDEKS_KATALOGOWY=c.INDEKS_KATALOGOWY"
                 " where c.ID_ARTYKULU={} and c.INDEKS_KATALOGOWY<>'' and t.ID_MAGAZYNU={} order by t.ID_ARTYKULU<>c.ID_ARTYKULU",
                 article, warehouse),
        article);
}

ref categoryThere(ref category, ref warehouse)
{
    return orItself(one<ref>("select top 1 t.ID_KATEGORII from KATEGORIA_ARTYKULU c join KATEGORIA_ARTYKULU t on t.NAZWA=c.NAZWA"
                             " where c.ID_KATEGORII={} and t.ID_MAGAZYNU={} order by t.ID_KATEGORII<>c.ID_KATEGORII",
                             category, warehouse),
                    category);
}

ref branchThere(ref branch, ref warehouse)
{
    return orItself(one<ref>("select top 1 t.ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE c"
                             " join KATEGORIA_ARTYKULU_TREE t on t.NAZWA=c.NAZWA where c.ID_KATEGORII_TREE={} and t.ID_MAGAZYNU={}"
                             " order by t.ID_KATEGORII_TREE<>c.ID_KATEGORII_TREE,"
                             " dbo.HX_Func_PodajNazweDrzewiastaKatTree(t.ID_KATEGORII_TREE, 600)"
                             "<>dbo.HX_Func_PodajNazweDrzewiastaKatTree(c.ID_KATEGORII_TREE, 600), t.POZIOM<>c.POZIOM",
                             branch, warehouse),
                    branch);
}

ArticleCriterion::ArticleCriterion(Window& window, const Texts& texts, ref& article, ref& category, ref& treeCategory)
    : Component(window), article(article), category(category), treeCategory(treeCategory),
      Choice(window, texts.title, kind, fmt::format("dowolny|{}|{}|{}", texts.article, texts.category, texts.treeCategory),
             {.accepted = {this, &ArticleCriterion::dropOthers}}),
      Article(window, "Nazwa asortymentu", "Wybierz asortyment", article,
              {{this, &ArticleCriterion::findArticle},
               {this, &ArticleCriterion::pickArticle},
               "select nazwa from artykul where id_artykulu={}",
               "Zaznaczone"}),
      Category(window, "Nazwa kategorii", "Wybierz kategorię asortymentu", category,
               {{this, &ArticleCriterion::findCategory},
                {this, &ArticleCriterion::pickCategory},
                "select nazwa from kategoria_artykulu where id_kategorii={}"}),
      TreeCategory(
          window, "Nazwa kategorii drzewiastej", texts.treeButton, treeCategory,
          {{}, {this, &ArticleCriterion::pickTreeCategory}, "select nazwa from kategoria_artykulu_tree where id_kategorii_tree={}"})
{
    if (texts.treeCategory.empty()) Choice.Buttons.at(ofTreeCategory).hidden = TreeCategory.Name.Value.hidden = true;
}

Node ArticleCriterion::place()
{
    auto& choices = Choice.Buttons;
    return group(Choice.Frame, grid(2, choices[any], stretch(), choices[oneArticle], Article, choices[ofCategory], Category,
                                    choices[ofTreeCategory], TreeCategory));
}

void ArticleCriterion::prepare()
{
    Article.enable(kind == oneArticle || article != 0);
    Category.enable(kind == ofCategory || category > 0);
    TreeCategory.enable(kind == ofTreeCategory);
}

void ArticleCriterion::takeValues()
{
    kind = treeCategory > 0 ? ofTreeCategory : category > 0 ? ofCategory : article != 0 ? oneArticle : any;
}

void ArticleCriterion::dropOthers()
{
    if (kind != oneArticle) article = 0;
    if (kind != ofCategory) category = 0;
    if (kind != ofTreeCategory) treeCategory = 0;
}

void ArticleCriterion::findArticle(text name)
{
    article = theOnly("select id_artykulu from artykul where id_magazynu={} and nazwa={} limit 2", warehouse(), name);
}

void ArticleCriterion::pickArticle()
{
    const MarkSet chosen(MarkKind::articles);
    ARTYKUL_BRW();
    if (GLOBALRESPONSE != completed) return;
    article = GLO::ARTYKUL_RESPONSE.blank() ? ART.ID_ARTYKULU : rowsMarkedNow(MarkKind::articles);
    GLO::ARTYKUL_RESPONSE.clear();
}

void ArticleCriterion::findCategory(text name)
{
    category = theOnly("select id_kategorii from kategoria_artykulu where id_magazynu={} and nazwa={} limit 2", warehouse(), name);
}

void ArticleCriterion::pickCategory()
{
    KATEGORIA_ARTYKULOW_BRW(GLO::ID_MAGAZYNU);
    if (GLOBALRESPONSE == completed) category = KATART.ID_KATEGORII;
}

void ArticleCriterion::pickTreeCategory()
{
    KATEGORIA_ARTYKULOW_TREE_BRW(GLO::ID_MAGAZYNU);
    if (GLOBALRESPONSE == completed) treeCategory = KATTREE.ID_KATEGORII_TREE;
}
