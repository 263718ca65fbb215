#include "dokument/frame/filters/documentfilter.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/services/sql.hpp"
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
    Amount.keepsOrder();
    Article.warehouse = [this] { return warehouseOfNames(); };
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
    Article.Choice.Frame.caption = title;
    return Article;
}

// --- What follows from the criteria

void DocumentFilter::OdswiezOknoFiltra()
{
    Article.takeValues();
    FirstField = &TypeChoice.Buttons[criteria.WG_TYPU_SYGN <= criteria.byKind ? criteria.WG_TYPU_SYGN : 0];
    if (isOpen()) select(*FirstField);
}

void DocumentFilter::Reset()
{
    if (criteria.WG_TYPU_SYGN != criteria.bySignature) criteria.SYGN.clear();
    if (criteria.WG_TYPU_SYGN != criteria.byKind) criteria.TYP.clear();
    Signature.enable(criteria.WG_TYPU_SYGN == criteria.bySignature);
    showTypeName();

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
    return one<std::string>("select " + column + " from " + std::string(texts.types) + " where id_firmy={} and sygnatura={}", GLO::ID_FIRMY,
                            signature);
}

// --- The rest

void DocumentFilter::pickEmployee()
{
    PRACOWNIK_BRW();
    if (GLOBALRESPONSE == completed) criteria.ID_PRACOWNIKA = PRA.ID_PRACOWNIKA;
}

}
