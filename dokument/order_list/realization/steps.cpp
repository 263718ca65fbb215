#include "dokument/order_list/realization/steps.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace realization {

bool lockOrder(ref order, bool explaining)
{
    if (EXECSQL("call WU_ZablokujZamowienieDoRealizacji({},{})", order, GLO::ID_UZYTKOWNIKA) == 0) return true;
    const auto found = rows<int32, ref>("select FLAGA_STANU, SEMAFOR from ZAMOWIENIE where ID_ZAMOWIENIA={}", order);
    const auto [state, holder] = found.empty() ? std::tuple<int32, ref>() : found[0];
    if (state == orders::atRest) {
        MSG_OSTRZEZENIE(preparationFailed);
        return false;
    }
    const text doing = state == orders::beingRealized ? "realizowane" : "zmieniane";
    MSG_OSTRZEZENIE(
        fmt::format("Wybrane do realizacji zamówienie jest właśnie {} na innym stanowisku roboczym!{}", doing, heldBy(database(), holder))
        + (explaining ? fmt::format("|Zamówienie nie może być {} jednocześnie na wielu stanowiskach.", doing) : ""));
    return false;
}

void releaseOrder(ref order)
{
    if (order > 0) runOrWarn("call WU_ZdejmijSemaforNaZamowieniu({},{},5)", order, GLO::ID_UZYTKOWNIKA);
}

void offerPresentVat(ref order)
{
    if (EXECSQL("call WU_KontrolaStawekVATnaZamowieniu({})", order) != 0 && confirmed(FILEERRORMSG()))
        runOrWarn("call WU_PrzeliczZmianeVATnaZamowieniu({})", order);
}

bool anyDeliveryWillDo(ref order)
{
    const std::string articles = orders::withoutChosenDelivery(database(), order);
    return articles.empty()
           || confirmed("Dostawa wybrana na zamówieniu została usunięta:|" + articles
                        + "|Czy wydać towar z innych dostaw?||Inną dostawę można wybrać w pozycji zamówienia.");
}

std::optional<bool> advanceInvoicesAllow(ref order, DocumentToFill document)
{
    byte asks = 0;
    Text<255> question;
    BoundVariable code{"RetCode", asks}, words{"errmsg", question};
    if (EXECSQL2("&RetCode = call WU_KontrolaZamowieniaFzal({},{},{},&errmsg[OUT])", order, document.id, document.kind) != 0)
        return std::nullopt;
    return asks != 1 || confirmed(CLIP(question));
}

std::optional<std::string> remarksToCopy(ref order)
{
    constexpr byte aboutOrder = 3, copyRemarks = 2;
    const std::string remarks = CLIP(one<std::string>("select UWAGI from ZAMOWIENIE where ID_ZAMOWIENIA={}", order));
    bool copy = settingIs("u", "OstrzZamPrzyReal", "Kopiuj na dokument");
    if (settingIs("u", "OstrzZamPrzyReal", "Ostrzegaj") && !remarks.empty()) {
        const byte decision = OSTRZEZENIE(aboutOrder, order);
        if (decision == 0) return std::nullopt;
        copy = decision == copyRemarks;
    }
    return copy ? remarks : "";
}

std::string positionsOnDocument(DocumentToFill document, text tie)
{
    return fmt::format("(select {0} from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where {1}={2} and +{0} is not null and ILOSC>0)", tie,
                       document.kind == WarehouseOrCommercial::warehouse ? "ID_DOK_MAGAZYNOWEGO" : "ID_DOK_HANDLOWEGO",
                       sqlText("{}", document.id));
}

}
