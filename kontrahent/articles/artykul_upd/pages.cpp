#include "kontrahent/articles/artykul_upd/pages.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"

namespace article_form {
namespace {

// Another article of the warehouse has the value. A statement that fails counts as one.
bool isTaken(const std::string& column, const Literal& value)
{
    return tryOne<int>("select top 1 1 from ARTYKUL where ID_MAGAZYNU={} and " + column + "={} and ID_ARTYKULU<>{}", ART.ID_MAGAZYNU,
                       Value(value), ART.ID_ARTYKULU)
           != 0;
}

}

Pages::Pages(Editing& editing, SalePrices& prices, TakenNumbers& numbers)
    : Page(editing), Basics(editing, prices, numbers), Prices(editing, prices), Definitions(editing, prices)
{
    Basics.pricesToShow = [this] { window.select(Prices.Unit.Pick); };
    Prices.Sale.saleVat = &Basics.SaleVat;
    Definitions.storageUnit = &Prices.Unit.Pick;
}

byte Pages::check()
{
    bool broken = checkIdentity() || !OtherPage::suitsFund(ART.ID_FPROM) || checkVat() || Basics.checkLevels() || checkKind()
                  || Prices.Sale.checkDefault() || checkPlu() || Prices.Promoted.check() || checkUniqueness()
                  || Definitions.checkInvoicedGoods() || Other.Description.check() || Notes.Remarks.check() || Notes.Warning.check()
                  || Basics.Category.branchObjected();
    return broken ? notifyLevel : goOn;
}

byte Pages::ask(text question, Control& unlessConfirmed)
{
    if (confirmed(question)) return goOn;
    window.select(unlessConfirmed);
    return notifyLevel;
}

byte Pages::checkIdentity()
{
    if (ART.NAZWA.blank()) return window.refuse("Proszę wprowadzić nazwę artykułu!", Basics.Name);
    if (!ART.ID_KATEGORII) return window.refuse("Proszę wprowadzić kategorię artykułu!", Basics.Category.Flat.Pick);
    if (tryOne<int>("select count(*) from KATEGORIA_ARTYKULU where ID_KATEGORII={}", ART.ID_KATEGORII) == 0) {
        ART.INDEKS_KATALOGOWY = ART.INDEKS_HANDLOWY = "";
        return window.refuse("Nie znaleziono wybranej kategorii asortymentowej.|Prawdopodobnie została usunięta przez innego użytkownika!",
                             Basics.Category.Flat.Pick);
    }
    return ART.INDEKS_KATALOGOWY.blank() ? window.refuse("Proszę wprowadzić indeks katalogowy!", Basics.CatalogueIndex) : goOn;
}

byte Pages::checkVat()
{
    if (ART.VAT_ZAKUPU.blank() && !isPackaging()) return window.refuse("Proszę wprowadzić stawkę VAT zakupu!", Basics.PurchaseVat);
    if (Prices.Purchase.checkCurrency()) return notifyLevel;
    if (ART.VAT_SPRZEDAZY.blank() && !isPackaging()) return window.refuse("Proszę wprowadzić stawkę VAT sprzedaży!", Basics.SaleVat);
    if (!ART.MARZOWY || ART.VAT_ZAKUPU == "NP") return goOn;
    return ask("VAT zakupu dla artykułów podlegających VAT-marża powinien być NP.|Czy kontynuować?", Basics.PurchaseVat);
}

byte Pages::checkKind()
{
    if (!ART.ID_JEDNOSTKI) return window.refuse("Proszę wprowadzić jednostkę magazynowania!", Prices.Unit.Pick);
    if (ART.RODZAJ.blank()) return window.refuse("Proszę określić rodzaj artykułu!", Basics.Kind);
    return !kindIs("Produkt") || isDefined() || confirmed("Nie wprowadzono definicji produktu!|Czy kontynuować?") ? goOn : notifyLevel;
}

byte Pages::checkPlu()
{
    if (ART.PLU < 1 || !isTaken("PLU", ART.PLU)) return goOn;
    return window.refuse("W bieżącym magazynie istnieje już artykuł o podanym numerze PLU!", Basics.Plu);
}

byte Pages::checkUniqueness()
{
    if (isTaken("INDEKS_KATALOGOWY", ART.INDEKS_KATALOGOWY))
        return window.refuse("Istnieje już artykuł o podanym indeksie katalogowym!", Basics.CatalogueIndex);
    if (!ART.INDEKS_HANDLOWY.blank() && isTaken("INDEKS_HANDLOWY", ART.INDEKS_HANDLOWY)) {
        if (settingIs("u", "UnikArtIndeksHandl", "Pytaj")
            && ask("Istnieje już artykuł o podanym indeksie handlowym.|Czy zapisać?", Basics.TradeIndex))
            return notifyLevel;
        if (settingIs("u", "UnikArtIndeksHandl", "Tak")) {
            window.select(Basics.TradeIndex);
            MSG_INFORMACJA("Istnieje już artykuł o podanym indeksie handlowym!");
            return notifyLevel;
        }
    }
    if (ART.NAZWA2.blank())
        return isTaken("NAZWA", ART.NAZWA) ? ask("Istnieje już artykuł o podanej nazwie.|Czy zapisać?", Basics.Name) : goOn;
    if (!isTaken("NAZWA_CALA", CLIP(ART.NAZWA) + " " + ART.NAZWA2)) return goOn;
    return ask("Istnieje już artykuł o podanej nazwie i nazwie cd.|Czy zapisać?", Basics.Name2);
}

}
