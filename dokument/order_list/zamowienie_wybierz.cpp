// Picks an order by its number.
#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/order_list/admission.hpp"
#include "dokument/orders.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/zamowienie_v.hpp"

namespace {

constexpr int byDueDate = 3;

// Both are few among all the orders, so "+0" keeps the planner off the keys that hold them all.
std::string conditionFor(OrdersOffered mode, ref contractor, ref warehouse)
{
    if (mode == OrdersOffered::openOfCustomer)
        return ordersToRealize
               + sqlText(" and A.ID_MAGAZYNU={} and A.TYPNUM+0=1 and A.ID_KONTRAHENTA+0={} and A.STAN_ZAM in ('N','C')", warehouse,
                         contractor);
    return sqlText("A.ID_MAGAZYNU+0={} and A.TRYBREJESTRACJI=Zamowienie::mainRegister and ", warehouse)
           + sqlText("A.TYPNUM={} and A.STAN_ZAM<>'N' and A.ID_ZAMOWIENIA in (select pz.ID_ZAMOWIENIA from DOKUMENT_MAGAZYNOWY dm"
                     " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO pdm on pdm.ID_DOK_MAGAZYNOWEGO=dm.ID_DOK_MAGAZYNOWEGO"
                     " cross join POZYCJA_ZAMOWIENIA pz on pz.ID_POZYCJI_ZAMOWIENIA=pdm.ID_POZ_ZAM"
                     " where dm.ID_DOKUMENTU_HANDLOWEGO is null and dm.SEMAFOR+0 is null and dm.ID_MAGAZYNU+0={}"
                     " and dm.ID_TYPU+0 in (select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and FAKTURA=1))",
                     byte(mode), warehouse, GLO::ID_FIRMY);
}

class OrderPicker final : public WINDOWMANAGER {
public:
    OrderPicker(OrdersOffered mode, ref contractor, ref warehouse)
        : WINDOWMANAGER("Zamowienie_wybierz", "Wybierz zamówienie"),
          name(one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", contractor))
    {
        help("mag_zam.htm");
        Party.caption = mode == OrdersOffered::uninvoicedToSuppliers ? "Dostawca" : "Odbiorca";
        Rows.setFilter(conditionFor(mode, contractor, warehouse));
        Rows.SetSort(byDueDate);
        Rows.emptyText = "Brak zamówień";
        Sort.kept = Buttons.View.hidden = false;
        Buttons.View.accepted = [this] {
            document_list::viewOrder(Rows.id());
            Rows.reload();
        };
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(Party, row(Sort, stretch()), Rows, Buttons));
    }
private:
    std::string name;
    Label Party{*this, "", name, {.bold = true}};
    Browse Rows{*this,
                ZAMV,
                {{"Numer", ZAMV.NUMER, "", 16},
                 {"Data", ZAMV.DATA},
                 {"Nr zam. klienta", ZAMV.NR_ZAMOWIENIA_KLIENTA, "", 16},
                 {"Termin realizacji", ZAMV.DATA_REALIZACJI},
                 {"Priorytet", ZAMV.PRIORYTET},
                 {"Zaliczka", ZAMV.ZALICZKA, amountPicture},
                 {"Uwagi", ZAMV.UWAGI, "@s255", 20},
                 {"Wartość netto", ZAMV.WARTOSC_NETTO, amountPicture},
                 {"Wartość brutto", ZAMV.WARTOSC_BRUTTO, amountPicture},
                 {"Wartość netto wal", ZAMV.WARTOSC_NETTO_WAL, amountPicture},
                 {"Wartość brutto wal", ZAMV.WARTOSC_BRUTTO_WAL, amountPicture},
                 {"Waluta", ZAMV.SYM_WAL}},
                {.sorts = {{"wg daty wystawienia", {ZAMV.DATA}},
                           {"wg numeru", {ZAMV.NUMER}},
                           {"wg terminu realizacji", {ZAMV.DATA_REALIZACJI}},
                           {"wg nr zam. klienta", {ZAMV.NR_ZAMOWIENIA_KLIENTA}}},
                 .row = [](Row& row) { fillPickersRow(row, ZAMV); }}};
    SortBox Sort{*this, Rows};
    ListButtons Buttons{*this, Rows};
};

}

std::string Zamowienie_wybierz(OrdersOffered mode, ref contractor, ref warehouse)
{
    GLOBALREQUEST = selectRecord;
    return OrderPicker(mode, contractor, warehouse ? warehouse : GLO::ID_MAGAZYNU).Run() == completed ? CLIP(ZAMV.NUMER) : "";
}

void ZAMOWIENIE_WYBIERZ_SRC()
{
    if (ZAMV.ID_KONTRAHENTA <= 0) return MSG_OSTRZEZENIE("Proszę wybrać kontrahenta!");
    Zamowienie_wybierz(OrdersOffered::openOfCustomer, ZAMV.ID_KONTRAHENTA, ZAMV.ID_MAGAZYNU);
}
