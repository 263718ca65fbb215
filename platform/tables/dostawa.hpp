// Delivery data of a warehouse document or an order, at most one each.
#pragma once
#include "platform/tables/record.hpp"

template <class Id> struct DeliveryData : Id {
    COLUMN(ref,       ID_MIEJSCA_DOSTAWY);
    COLUMN(ref,       ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,       ID_ZAMOWIENIA);
    COLUMN(ref,       ID_FORMY_DOSTAWY);
    COLUMN(date,      DATA_PLANOWANA);
    COLUMN(date,      DATA_ODBIORU);
    COLUMN(timeOfDay, GODZINA_ODBIORU);
    COLUMN(byte,      ODEBRANO);
};
struct DeliveryId : Group {
    COLUMN(ref, ID_DOSTAWY, "key");
};
struct Dostawa : DeliveryData<DeliveryId> {
    static constexpr auto table = "DOSTAWA";
    static constexpr TableKey keys[] = {
        {"DOSTAWA_MIEJSCE", "ID_MIEJSCA_DOSTAWY"},
        {"DOSTAWA_DOK_MAG", "ID_DOK_MAGAZYNOWEGO"},
        {"DOSTAWA_ZAMOWIENIE", "ID_ZAMOWIENIA"},
    };
};
extern thread_local Buffer<Dostawa> DOS;
