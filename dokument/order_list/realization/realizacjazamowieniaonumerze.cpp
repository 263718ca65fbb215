// A customer's order onto the receipt in DOKH: whole, by its number, or chosen from the customer's orders.
#include "dokument/frame/headerparts.hpp"
#include "dokument/order_list/realization/steps.hpp"
#include "dokument/order_list/zamowienie_brw/realizing.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/values/pictures.hpp"

namespace realization {
namespace {

class OrderByNumber final : public WINDOWMANAGER {
public:
    explicit OrderByNumber(std::function<void(ref)> giveTo)
        : WINDOWMANAGER("RealizacjaZamowieniaONumerze", "Realizacja zamówienia o podanym numerze"), giveTo(std::move(giveTo))
    {
        help("han_det.htm");
        Cancel.abandons = FromList.abandons = true;
        Number.onKey(Key::Enter, [this] { confirm(); });
        takesScans([this](text code) {
            Number.type(code);
            confirm();
        });
        layout(column(Heading, form(Number), row(FromList, stretch(), Confirm, Cancel)));
    }
    OrderOnReceipt realized;
private:
    void confirm()
    {
        Update();
        if (!number.blank() && realizeWhole(CLIP(number))) return finish(completed);
        select(Number);
    }

    // A customer's order and a supplier's may have one number.
    bool realizeWhole(const std::string& typed)
    {
        const auto found = tryRows<ref, int32>(
            "select ID_ZAMOWIENIA, TYP from ZAMOWIENIE where NUMER={} and ID_MAGAZYNU={} order by TYP limit 1", typed, GLO::ID_MAGAZYNU);
        if (found.empty()) {
            MSG_OSTRZEZENIE(found.failed
                                ? FILEERRORMSG()
                                : "W magazynie " + CLIP(GLO::NAZWA_MAGAZYNU) + " nie znaleziono zamówienia o numerze " + UPPER(typed));
            return false;
        }
        const auto [order, side] = found[0];
        buyer = 0;
        if (side != orders::fromCustomer) {
            MSG_OSTRZEZENIE("Nie można zrealizować zmówienia do dostawcy o numerze " + UPPER(typed) + " na dokument rozchodu!");
            return false;
        }
        if (!mayTake(order) || !anyDeliveryWillDo(order)) return false;
        offerPresentVat(order);
        const auto remarks = remarksToCopy(order);
        if (!remarks
            || !runOrWarn("call WU_RealizacjaZamowieniawCalosci({},{},{},{},{})", typed, DOKH.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_FIRMY,
                          DOKH.ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA))
            return false;
        realized = {order, *remarks};
        if (buyer) giveTo(buyer);  // only now that his order is there
        return true;
    }

    // As the order list asks; beside that, a number may be mistyped.
    bool mayTake(ref id)
    {
        const auto found = records<ZamowienieV>("select * from ZAMOWIENIE_V where ID_ZAMOWIENIA={}", id);
        if (found.empty() || !order_list::canBeRealized(found[0])) return false;
        const ZamowienieV& order = found[0];
        const auto [paid, currency] = paidOn(order);
        const std::string advance = "Wpłacona na nie zaliczka " + format(toValue(paid), "@n14_`2") + " " + currency;
        const bool others = order.ID_KONTRAHENTA != DOKH.ID_KONTRAHENTA, anonymous = DOKH.ID_KONTRAHENTA == GLO::ID_KONTR_SPRZEDAZY,
                   ofOurCurrency = same(currency, GLO::WAL_BAZOWA);
        const bool changesBuyer = others && paid > 0 && ofOurCurrency && giveTo;
        if (others
            && !confirmed("Zamówienie " + CLIP(order.NUMER) + " złożył " + (anonymous ? "" : "inny ") + "kontrahent:|"
                          + one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", order.ID_KONTRAHENTA)
                          + (changesBuyer ? "|" + advance + " pomniejszy tylko jego dokument.|Czy zmienić kontrahenta na dokumencie?"
                             : anonymous  ? "|Czy to jego zamówienie jest realizowane?"
                                          : "|Czy mimo to zrealizować je na tym dokumencie?")))
            return false;
        if (paid > 0 && !ofOurCurrency
            && !confirmed(advance
                          + " rozliczy tylko fakturę w tej walucie, którą można wystawić z listy zamówień.|"
                            "Na tym dokumencie klient zapłaci całą kwotę. Czy mimo to kontynuować?"))
            return false;
        const auto allowed = advanceInvoicesAllow(id, {DOKH.ID_DOKUMENTU_HANDLOWEGO, WarehouseOrCommercial::commercial});
        if (!allowed) MSG_OSTRZEZENIE(preparationFailed);
        if (!allowed.value_or(false) || !changesBuyer) return allowed.value_or(false);
        buyer = order.ID_KONTRAHENTA;
        return mayLeaveContractor(DocumentFamily::commercial, DOKH.ID_DOKUMENTU_HANDLOWEGO);
    }

    // And not used for a document yet.
    static std::pair<decimal, std::string> paidOn(const ZamowienieV& order)
    {
        for (const auto& [amount, symbol] : rows<decimal, std::string>(
                 "select total(abs(kwota)) as amount, rtrim(sym_wal) from dbo.HX_Func_PodajZaliczkiFaktury('z',{},{},'s')"
                 " where numer_faktury='' group by 2 having amount>0 order by 2",
                 order.ID_KONTRAHENTA, order.ID_ZAMOWIENIA))
            return {amount, symbol.empty() ? CLIP(GLO::WAL_BAZOWA) : symbol};
        return {0, CLIP(GLO::WAL_BAZOWA)};
    }

    void chooseFromList()
    {
        RealizedOrder chosen = REALIZACJAZAMOWIEN(DOKH.ID_DOKUMENTU_HANDLOWEGO, DOKH.DATA_WYSTAWIENIA, WarehouseOrCommercial::commercial,
                                                  DOKH.ID_KONTRAHENTA, RealizedAs::issue, RealizationMode::chosenWithoutSlots);
        if (!chosen || !addRealizedPositions(chosen)) return select(Number);
        realized.remarks = chosen.remarks;
        KontynuujRealizacjeZamowienia(chosen);
        finish(completed);
    }

    const std::function<void(ref)> giveTo;
    ref buyer;  // whom the receipt is for, as soon as it has his order
    Text<30> number;
    Label Heading{*this, "Realizacja zamówienia", {.bold = true}};
    Entry Number{*this, "Nr zamówienia", number};
    Button FromList{*this, "&Lista zamówień kontrahenta", [this] { chooseFromList(); }, {.icon = "szukaj"}};
    Button Confirm{*this, "&Zatwierdź", [this] { confirm(); }, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, [this] { cancels(); }};
};

}
}

OrderOnReceipt RealizacjaZamowieniaONumerze(std::function<void(ref)> giveTo)
{
    GLOBALREQUEST = 0;
    realization::OrderByNumber window(std::move(giveTo));
    window.Run();
    return window.realized;
}
