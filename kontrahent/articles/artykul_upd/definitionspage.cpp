#include "kontrahent/articles/artykul_upd/definitionspage.hpp"
#include "kontrahent/articles/choices.hpp"
#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"

namespace article_form {

Node DefinitionsPage::place()
{
    LinkButtons.Close.hidden = true;
    return tab(Own, group("Zamienniki i produkcja", row(Substitutes, FirstSubstitute, stretch(), Variants, DeleteVariants)),
               group(Goods, row(HasGoods, GoodsName, stretch())), IsGoods,
               group(Linked, tabs(LinkKinds, tab(LinkedSale), tab(LinkedPackaging)), Links,
                     row(LinkButtons.Insert, LinkButtons.Change, LinkButtons.Delete, stretch())),
               group("Zdejmowanie ze stanu magazynu", row(Withdrawal, ChosenDeliveries, stretch())));
}

void DefinitionsPage::open()
{
    article = ART.ID_ARTYKULU;
    invoicesPackaging = one<bool>("select top 1 1 from ARTYKUL where ID_OPAKOWANIA_REF={}", article);
    goodsName = one<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU={}", ART.ID_OPAKOWANIA_REF);
    Substitutes.accepted = [this] { editing.opens(DEFINICJAZAMIENNIKOW); };
    LinkButtons.Insert.disabled = editing.views();
    Withdrawal.setChoices(article_choices::withdrawals);
    if (ART.ZASADA_ZDEJMOWANIA_ZE_STANU.blank()) ART.ZASADA_ZDEJMOWANIA_ZE_STANU = article_choices::usualWithdrawal;
    Withdrawal.disabled = editing.views();
}

void DefinitionsPage::reset()
{
    Substitutes.disabled = kindIs("Usługa");
    Variants.disabled = !kindIs("Produkt");
    DeleteVariants.disabled = Variants.disabled || editing.views();
    hasGoods = ART.ID_OPAKOWANIA_REF != 0;
    if (!hasGoods) goodsName.clear();
    Goods.hidden = !isPackaging();
    GoodsName.Value.disabled = !hasGoods;
    IsGoods.hidden = isPackaging() || !invoicesPackaging;
    Linked.disabled = isPackaging() || invoicesPackaging;
    Links.setFilter(LinkKinds.front() == int(LinkKind::packaging) ? "A.RODZAJ='O'" : "A.RODZAJ<>'O'");
}

void DefinitionsPage::showVariants()
{
    if (!ART.ID_JEDNOSTKI) {
        window.refuse("Przed definicją produktu proszę wybrać jednostkę magazynowania!", *storageUnit);
        return;
    }
    byte changed = 0;
    editing.opens([&] { changed = DEFINICJAWARIANTOWPRODUKTU(editing.isNew() ? insertRecord : window.Request, ART.ID_ARTYKULU_PROD); });
    if (changed && mayWrite(ART, ART.CENA_ZAKUPU_NETTO) && !editing.restricted()
        && confirmed("Czy przeliczyć cenę zakupu produktu zgodnie z definicją wariantu domyślnego?"))
        takeCost();
}

void DefinitionsPage::takeCost()
{
    auto cost = tryRows<decimal, decimal>("select * from dbo.HX_Func_WyliczCeneProduktu({})", ART.ID_ARTYKULU_PROD);
    if (cost.empty()) return MSG_OSTRZEZENIE(cost.failed ? FILEERRORMSG() : "Produkt nie ma wariantu domyślnego ze składnikami!");
    ART.CENA_ZAKUPU_NETTO = money(std::get<0>(cost[0]));
    ART.CENA_ZAKUPU_BRUTTO = money(std::get<1>(cost[0]));
    prices.purchaseEntered(SalePrices::Money::base, prices.leadingSide());
}

void DefinitionsPage::deleteDefinition()
{
    if (!confirmedFor("Czy usunąć definicję produktu?", subjectOf(ART))) return;
    if (!mayOrWarned("ArtykProdukcja", "Brak uprawnień na edycję Definicji wariantów produktu!", ART.ID_MAGAZYNU)) return;
    runOrWarn("delete from DEFINICJA_PRODUKTU where ID_ARTYKULU={}", ART.ID_ARTYKULU_PROD);
}

void DefinitionsPage::switchGoods()
{
    if (hasGoods) chooseGoods();
    else ART.ID_OPAKOWANIA_REF = 0;
}

void DefinitionsPage::chooseGoods()
{
    if (!chooseFromArticles("Skojarzony", ART.ID_MAGAZYNU) || ART2.ID_ARTYKULU == article) return;
    ART.ID_OPAKOWANIA_REF = ART2.ID_ARTYKULU;
    goodsName = ART2.NAZWA;
}

byte DefinitionsPage::checkInvoicedGoods()
{
    if (!isPackaging() || ART.ID_OPAKOWANIA_REF
        || confirmed("Nie wybrano towaru skojarzonego (fakturowanie opakowań) z opakowaniem " + CLIP(ART.NAZWA) + "|Czy zapisać?"))
        return goOn;
    window.select(HasGoods);
    return notifyLevel;
}

void DefinitionsPage::fill(Row& row)
{
    constexpr byte up = 1, down = 2;
    ilosc_w_jed = inUnit(ARTWV.ILOSC_WIAZ, ARTWV.PRZELICZNIK_WIAZ);
    row[ARTWV.ZAOKRAGLENIE].icon = ARTWV.ZAOKRAGLENIE == up ? "c_z_up" : ARTWV.ZAOKRAGLENIE == down ? "c_c_down" : "";
}

void DefinitionsPage::editLink()
{
    if (GLOBALREQUEST != insertRecord && ARTW.read(ARTWV.ID_WIAZANIA) != 0) return;
    Artykul_wiazany_upd(LinkKind(LinkKinds.front()));
    ARTWV.ID_WIAZANIA = ARTW.ID_WIAZANIA;
}

}
