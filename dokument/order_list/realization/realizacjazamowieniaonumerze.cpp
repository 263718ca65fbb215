// A customer's order onto the receipt in DOKH: whole, by its number, or chosen from the customer's orders.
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
    OrderByNumber() : WINDOWMANAGER("RealizacjaZamowieniaONumerze", "Realizacja zamówienia o podanym numerze")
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
        const auto found = rows<ref, int32>(
            "select ID_ZAMOWIENIA, TYP from ZAMOWIENIE where NUMER={} and ID_MAGAZYNU={} order by TYP limit 1", typed, GLO::ID_MAGAZYNU);
        if (found.empty()) {
            MSG_OSTRZEZENIE(found.failed
                                ? FILEERRORMSG()
                                : "W magazynie " + CLIP(GLO::NAZWA_MAGAZYNU) + " nie znaleziono zamówienia o numerze " + UPPER(typed));
            return false;
        }
        const auto [order, side] = found[0];
        if (side != orders::fromCustomer) {
            MSG_OSTRZEZENIE("Nie można zrealizować zmówienia do dostawcy o numerze " + UPPER(typed) + " na dokument rozchodu!");
            return false;
        }
        if (!mayTake(order)) return false;
        offerPresentVat(order);
        const auto remarks = remarksToCopy(order);
        if (!remarks
            || !runOrWarn("call WU_RealizacjaZamowieniawCalosci({},{},{},{},{})", typed, DOKH.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_FIRMY,
                          DOKH.ID_MAGAZYNU, GLO::ID_UZYTKOWNIKA))
            return false;
        realized = {order, *remarks};
        return true;
    }

    // As the order list asks; beside that, a number may be mistyped.
    static bool mayTake(ref id)
    {
        const auto found = records<ZamowienieV>("select * from ZAMOWIENIE_V where ID_ZAMOWIENIA={}", id);
        if (found.empty() || !order_list::canBeRealized(found[0])) return false;
        const ZamowienieV& order = found[0];
        if (order.ID_KONTRAHENTA != DOKH.ID_KONTRAHENTA
            && !confirmed("Zamówienie " + CLIP(order.NUMER) + " złożył inny kontrahent:|"
                          + one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", order.ID_KONTRAHENTA)
                          + "|Czy mimo to zrealizować je na tym dokumencie?"))
            return false;
        if (order.ZALICZKA > 0
            && !confirmed("Na zamówienie wpłacono zaliczkę " + format(order.ZALICZKA, "@n14_`2")
                          + ", której sprzedaż detaliczna nie rozliczy.|Klient zapłaci całą kwotę. Fakturę pomniejszoną o zaliczkę można"
                            " wystawić z listy zamówień.|Czy mimo to kontynuować?"))
            return false;
        const auto allowed = advanceInvoicesAllow(id, {DOKH.ID_DOKUMENTU_HANDLOWEGO, WarehouseOrCommercial::commercial});
        if (!allowed) MSG_OSTRZEZENIE(preparationFailed);
        return allowed.value_or(false);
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

    Text<30> number;
    Label Heading{*this, "Realizacja zamówienia", {.bold = true}};
    Entry Number{*this, "Nr zamówienia", number};
    Button FromList{*this, "&Lista zamówień kontrahenta", [this] { chooseFromList(); }, {.icon = "szukaj"}};
    Button Confirm{*this, "&Zatwierdź", [this] { confirm(); }, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, command::cancel, [this] { cancels(); }};
};

}
}

OrderOnReceipt RealizacjaZamowieniaONumerze()
{
    GLOBALREQUEST = 0;
    realization::OrderByNumber window;
    window.Run();
    return window.realized;
}
