// One change for the prices of many articles, or of many positions of the document being edited.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"

namespace {

class GrupowaZmianaCeny final : public WINDOWMANAGER {
public:
    GrupowaZmianaCeny(int32 context, ref id, text basis, text calculation)
        : WINDOWMANAGER("GrupowaZmianaCeny", "Grupowa zmiana ceny"), context(context), id(id),
          atPurchasePrices(!ofArticles() && same(basis, "Z")), mode(CLIP(ofArticles() ? basis : calculation))
    {
        help("kar_tow_ceny.htm");
        std::string choices = "zmień o procent|#procent|zmień o kwotę|#kwota|ustaw cenę|#cena";
        if (ofArticles() && may("ArtykCenOZ", warehouse)) choices += "|ustaw narzut na cenę zakupu w procentach|#narzut";
        if (!ofArticles() && (ofOrder() || warehouse::objectionToDiscounts(database(), positions()).empty()))
            choices += "|ustaw rabat (-) lub narzut w procentach|#rabat";
        if (!ofArticles()) choices += "|ustaw stawkę VAT|#vat";
        VatCode.setChoices(choicesOf("select KOD_VAT, KOD_VAT from STAWKA_VAT where AKTYWNY=1 order by STAWKA desc, KOD_VAT"));
        Operation.setChoices(choices);
        Column.hidden = !ofArticles();
        Column.setChoices(choicesOf(pricing::storedColumnsQuery()));
        Column.choose(1);
        layout(column(form(Scope, Side, Column, Operation, Amount, VatCode), Buttons));
    }
private:
    bool ofArticles() const { return context == MarkKind::articles; }
    bool ofOrder() const { return context == MarkKind::orderPositions; }
    byte Init() override
    {
        if (ofArticles()
            && !permittedIn(warehousesOfArticles(context, id), rightOfColumn("CENA_ARTYKULU", "CENA_NETTO"),
                            "Brak uprawnień na zmianę cen!"))
            return notifyLevel;
        if (!ofArticles() && !ofOrder())
            if (const std::string why = warehouse::objectionToPrices(database(), positions()); !why.empty()) return refuse(why);
        if (atPurchasePrices && isIssue()) return refuse("Ceny rozchodu wycenianego w cenach zakupu wynikają z dostaw!");
        scope = describeScope();
        return WINDOWMANAGER::Init();
    }
    void Reset() override
    {
        Amount.hidden = operation == "vat";
        VatCode.hidden = !Amount.hidden;
    }
    bool ofInvoice() const { return context == MarkKind::commercialPositions || context == MarkKind::allCommercialPositions; }
    bool isIssue() const
    {
        return !ofInvoice() && context != MarkKind::orderPositions
               && one<bool>("select ROZCHOD from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", id);
    }
    // Over positions `p` of a document; those of an invoice may lie in several warehouses.
    std::string positions() const
    {
        const std::string all = sqlText(ofInvoice() ? "p.ID_DOK_HANDLOWEGO = {}" : "p.ID_DOK_MAGAZYNOWEGO = {}", id);
        const bool marked = context == MarkKind::warehousePositions || context == MarkKind::commercialPositions;
        return marked ? all + " and p.ID_POZ_DOK_MAG in (" + markedSelect(context) + ")" : all;
    }
    std::string describeScope() const
    {
        if (context == MarkKind::allWarehousePositions || context == MarkKind::allCommercialPositions) return "wszystkie pozycje dokumentu";
        int32 count = ILEZAZNACZONYCH(context);
        if (ofArticles() && count == 0) return one<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU={}", id);
        return (ofArticles() ? "zaznaczone artykuły: " : "zaznaczone pozycje: ") + std::to_string(count);
    }
    // An amount that was left out must not wipe the prices.
    bool amountMeant()
    {
        if (amount != 0) return true;
        if (operation == "cena") return confirmed("Nie podano wartości. Czy na pewno ustawić ceny równe 0?");
        if (operation != "procent" && operation != "kwota") return true;
        refuse("Proszę podać wartość zmiany!", Amount);
        return false;
    }
    byte apply()
    {
        if (!amountMeant()) return notifyLevel;
        ref user = GLO::ID_UZYTKOWNIKA;
        const auto count = pricing::changeOfArticles(
            ofArticles()
                ? sqlText("call HX_GrupowaZmianaCenyArtykulow({},{},{},{},{},{})", operation, amount, user, priceColumn, id, mode)
                : sqlText("call HX_GrupowaZmianaCenyPozycji({},{},{},{},{},{},{})", operation, amount, user, id, context, mode, vatCode));
        if (!count) return refuse(FILEERRORMSG(), Amount);
        return *count > 0 ? goOn : refuse("Zmiana nie objęła żadnej ceny!");
    }

    const int32 context;
    const ref id;  // the current article, or the document
    // The list of articles may show another one.
    const ref warehouse = ofArticles() && id ? warehouseOfArticle(id) : GLO::ID_MAGAZYNU;
    const bool atPurchasePrices;
    std::string mode, scope, vatCode, operation = "procent";
    ref priceColumn;
    Decimal<2> amount;
    Label Scope{*this, "Dotyczy", scope, {.bold = true}};
    Label Side{*this, "Zmieniane ceny", mode};
    DropList Column{*this, "&Cena", priceColumn};
    DropList Operation{*this, "&Operacja", operation};
    Entry Amount{*this, "&Wartość", amount, {.picture = "@n-14_`2"}};
    DropList VatCode{*this, "&Stawka VAT", vatCode};
    FormButtons Buttons{*this, &GrupowaZmianaCeny::apply, "&Zatwierdź"};
};

}

void GRUPOWAZMIANACENY(int32 context, ref id, text basis, text calculation, decimal)
{
    GrupowaZmianaCeny{context, id, basis, calculation}.Run();
}
