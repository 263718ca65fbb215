// The criterion of a filter window on what a document or an order holds: an article, those that were marked (rowsMarkedNow), or a category.
#pragma once
#include "platform/common/dialogs/filterwindow.hpp"
#include "platform/common/dialogs/lookup.hpp"

// Criteria outlive a change of warehouse. There they mean the article of the same catalogue index, and the category or branch of the same
// name; what has no such twin stays itself, so that nothing is found.
ref articleThere(ref article, ref warehouse);
ref categoryThere(ref category, ref warehouse);
ref branchThere(ref branch, ref warehouse);
template <class Criteria> Criteria meantThere(Criteria criteria, ref warehouse)
{
    criteria.ASORTYMENT = articleThere(criteria.ASORTYMENT, warehouse);
    criteria.KATEGORIA = categoryThere(criteria.KATEGORIA, warehouse);
    criteria.KATEGORIA_TREE = branchThere(criteria.KATEGORIA_TREE, warehouse);
    return criteria;
}

class ArticleCriterion : public Component {
public:
    struct Texts {
        text title, article, category, treeCategory;  // without the last there is no such choice
        text treeButton = "Wybierz kategorię wielopoziomową";
    };
    ArticleCriterion(Window&, const Texts&, ref& article, ref& category, ref& treeCategory);
    Node place() override;
    void prepare() override;
    void takeValues();  // the criteria were replaced as a whole

    std::function<ref()> warehouse = [] { return GLO::ID_MAGAZYNU; };  // where typed names are looked for
private:
    enum Kind : byte { any, oneArticle, ofCategory, ofTreeCategory };
    void dropOthers();
    void findArticle(text name);
    void pickArticle();
    void findCategory(text name);
    void pickCategory();
    void pickTreeCategory();
    ref &article, &category, &treeCategory;
    byte kind = any;
public:
    Options Choice;
private:
    Lookup Article, Category, TreeCategory;
};
