// Orders, as the windows of other documents need them.
#include "dokument/frame.hpp"
#include "dokument/orders.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/orderrights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/zamowienie.hpp"

void INITTYPOWZAMOWIEN()
{
    if (TypyZamowien.company == GLO::ID_FIRMY) return;
    const OrderTypes read{typeOfOrders(orders::fromCustomer), typeOfOrders(orders::toSupplier), GLO::ID_FIRMY};
    // Only a complete answer is remembered: after a failed read the next call tries again.
    TypyZamowien = {read.ZO, read.ZD, read.ZO && read.ZD ? read.company : ref()};
}

void KontynuujRealizacjeZamowienia(const RealizedOrder& realized)
{
    if (!realized.showsRest || realized.order == 0) return;
    ZAM.ID_ZAMOWIENIA = realized.order;
    if (realized.order < 0 || ZAM.fetch() == 0) WYBOR_POZ_ZAM_DO_REALIZACJI(ChoiceOfPositions::leftUnrealized, realized.onto);
}

void PokazHistorieZamowienArtykulu(ref article, byte mode)
{
    if (article <= 0) return MSG_OSTRZEZENIE("Proszę wskazać pozycję dokumentu!");
    short callersArticle = ART.saveBuffer();
    if (ART.read(article) == 0) HISTORIAZAMOWIENASORT(mode == 0 ? 1 : mode);
    ART.restoreBuffer(callersArticle);
}
