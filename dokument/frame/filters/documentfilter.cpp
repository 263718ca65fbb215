#include "dokument/frame/filters/documentfilter.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/pickers.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/kategoria_artykulu.hpp"
#include "platform/tables/kategoria_artykulu_tree.hpp"
#include "platform/tables/pracownik.hpp"

namespace document_filter {

DocumentFilter::DocumentFilter(const Texts& texts, text listKey, text owner, const Record& kept, const Record& working,
                               DocumentCriteria& criteria)
    : WINDOWMANAGER(texts.procedure, texts.title), texts(texts), owner(owner), criteria(criteria), Frame(*this, listKey, kept, working)
{
    help(texts.helpPage);
    takesScans(&DocumentFilter::takeInstanceCode);
    Frame.Cancel.caption = "Anuluj";
    Frame.replaced = &DocumentFilter::refresh;
    Amount.From.accepted = &DocumentFilter::raiseUpperBound;
    Amount.To.accepted = &DocumentFilter::lowerLowerBound;
    Employee.picksWhenTicked = true;

    bool withAccounting = one<bool>("select 1 from sysobjects with (nolock) where name='NAG_DOK' and xtype='U'");
    for (Radio& choice : Posting.Buttons)
        if (contains(choice.caption, "w Varnie")) choice.disabled = !withAccounting;
}

// --- Layout

void DocumentFilter::layOut(Node pages) { layout(Frame.around(pages, row(Fields, Tables))); }

Node DocumentFilter::typeChoice(Node kind)
{
    auto& choices = TypeChoice.Buttons;
    return group(TypeChoice.Frame, grid(2, choices[criteria.anyType], stretch(), choices[criteria.bySignature],
                                        row(Signature, TypeName, stretch()), choices[criteria.byKind], kind));
}

Node DocumentFilter::articleChoice(text title)
{
    auto& choices = ArticleChoice.Buttons;
    ArticleChoice.Frame.caption = title;
    return group(ArticleChoice.Frame, grid(2, choices[anyArticle], stretch(), choices[oneArticle], Article, choices[category], Category,
                                           choices[treeCategory], TreeCategory));
}

// --- What follows from the criteria

void DocumentFilter::OdswiezOknoFiltra()
{
    articles = criteria.KATEGORIA_TREE > 0 ? treeCategory
               : criteria.KATEGORIA > 0    ? category
               : criteria.ASORTYMENT != 0  ? oneArticle
                                           : anyArticle;
    FirstField = &TypeChoice.Buttons[criteria.WG_TYPU_SYGN <= criteria.byKind ? criteria.WG_TYPU_SYGN : 0];
    if (isOpen()) select(*FirstField);
}

void DocumentFilter::Reset()
{
    if (criteria.WG_TYPU_SYGN != criteria.bySignature) criteria.SYGN.clear();
    if (criteria.WG_TYPU_SYGN != criteria.byKind) criteria.TYP.clear();
    Signature.enable(criteria.WG_TYPU_SYGN == criteria.bySignature);
    showTypeName();

    Article.enable(articles == oneArticle || criteria.ASORTYMENT != 0);
    Category.enable(articles == category || criteria.KATEGORIA > 0);
    TreeCategory.enable(articles == treeCategory);

    Gross.disabled = !criteria.FLAGAKWOTA;
    if (!criteria.FLAGAKWOTA) criteria.KWOTAOD = criteria.KWOTADO = criteria.BRUTTO = 0;
}

// A name or a bound that is still being typed counts too when its window is confirmed or saved by a key.
byte DocumentFilter::TakeAccepted()
{
    if ((is(Frame.Ok) || is(Frame.Save) || is(Frame.SaveAs)) && acceptTyped()) return notifyLevel;
    return WINDOWMANAGER::TakeAccepted();
}

// --- Type

void DocumentFilter::showTypeName()
{
    if (namedSignature == text(criteria.SYGN)) return;
    namedSignature = criteria.SYGN;
    typeName = columnOfType("nazwa", criteria.SYGN);
}

void DocumentFilter::findSignature(text signature) { criteria.SYGN = columnOfType("sygnatura", signature); }

std::string DocumentFilter::columnOfType(const std::string& column, text signature) const
{
    return FUNCSQL("select " + column + " from " + std::string(texts.types) + " where id_firmy={} and sygnatura={}", GLO::ID_FIRMY,
                   signature);
}

// --- Articles

void DocumentFilter::dropOtherArticles()
{
    if (articles != oneArticle) criteria.ASORTYMENT = 0;
    if (articles != category) criteria.KATEGORIA = 0;
    if (articles != treeCategory) criteria.KATEGORIA_TREE = 0;
}

void DocumentFilter::findArticle(text name)
{
    criteria.ASORTYMENT = one<ref>("select id_artykulu from artykul where id_magazynu={} and nazwa={}", warehouseOfNames(), name);
}

void DocumentFilter::pickArticle()
{
    ARTYKUL_BRW();
    if (GLOBALRESPONSE != completed) return;
    criteria.ASORTYMENT = GLO::ARTYKUL_RESPONSE.blank() ? ART.ID_ARTYKULU : marked;
    GLO::ARTYKUL_RESPONSE.clear();
}

void DocumentFilter::findCategory(text name)
{
    criteria.KATEGORIA =
        one<ref>("select id_kategorii from kategoria_artykulu where id_magazynu={} and nazwa={}", warehouseOfNames(), name);
}

void DocumentFilter::pickCategory()
{
    KATEGORIA_ARTYKULOW_BRW(GLO::ID_MAGAZYNU);
    if (GLOBALRESPONSE == completed) criteria.KATEGORIA = KATART.ID_KATEGORII;
}

void DocumentFilter::pickTreeCategory()
{
    KATEGORIA_ARTYKULOW_TREE_BRW(GLO::ID_MAGAZYNU);
    if (GLOBALRESPONSE == completed) criteria.KATEGORIA_TREE = KATTREE.ID_KATEGORII_TREE;
}

// --- The rest

void DocumentFilter::pickEmployee()
{
    PRACOWNIK_BRW();
    if (GLOBALRESPONSE == completed) criteria.ID_PRACOWNIKA = PRA.ID_PRACOWNIKA;
}

void DocumentFilter::raiseUpperBound()
{
    if (criteria.KWOTADO == 0 || criteria.KWOTADO < criteria.KWOTAOD) criteria.KWOTADO = criteria.KWOTAOD;
}

void DocumentFilter::lowerLowerBound()
{
    if (criteria.KWOTADO < criteria.KWOTAOD) criteria.KWOTAOD = criteria.KWOTADO;
}

void DocumentFilter::takeInstanceCode(text code)
{
    if (code.empty()) return;
    Update();
    criteria.KOD_EGZEMPLARZOWY = code;
    select(InstanceCode);
    display().beep(150, 16);
}

}
