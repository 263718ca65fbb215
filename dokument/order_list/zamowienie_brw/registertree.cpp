#include "dokument/order_list/zamowienie_brw/registertree.hpp"
#include "platform/procedures/orders/reservations.hpp"

namespace order_list {
namespace {

using orders::fromCustomer, orders::toSupplier;

enum Level : int32 { ofRegister = 1, ofSide, ofState, ofPriority };
const std::string mainRegister = sqlText("A.TRYBREJESTRACJI<>{}", Zamowienie::buffer),
                  buffer = sqlText("A.TRYBREJESTRACJI={}", Zamowienie::buffer);
constexpr int ordinaryPriority = 2;

// A node's KOD is the term of the family of keys that serves it in every order: that of a side, or that of the unusual orders.
constexpr text unusual = "A.NIETYPOWE and A.NIETYPOWE=1";
std::string sideIs(byte side) { return sqlText("A.TYPNUM={}", side); }

}

RegisterTree::RegisterTree(WINDOWMANAGER& window) : ConditionTree(window, ZAM_DRZEWKO, ZAM_DRZEWKO_LOADED, ofSide)
{
    columns.front().header = "Rejestry zamówień";
}

bool RegisterTree::plant()
{
    for (const bool main : {true, false}) {
        const std::string within(main ? mainRegister : buffer);
        add(ofRegister, main ? "Wszystko w głównym rejestrze" : "Bufor zamówień", within).KOD = main ? "" : unusual;
        for (const byte side : {fromCustomer, toSupplier}) {
            add(ofSide, side == fromCustomer ? "od odbiorcy" : "do dostawcy", within + " AND " + sideIs(side)).KOD =
                main ? sideIs(side) : std::string(unusual);
            if (main) addStates(side);
        }
    }
    return true;
}

void RegisterTree::addStates(byte side)
{
    constexpr text priorities[] = {"o wysokim priorytecie", "o średnim priorytecie", "o niskim priorytecie"};
    for (const OrderStateMark& state : Q_STATUSY) {
        const std::string keys = state.LITERA == "Z" ? sideIs(side) : std::string(unusual);
        TreeNode& added = add(ofState, state.NAZWA, sqlText("A.STAN_ZAM={}", CLIP(state.LITERA)));
        added.KOD = keys;
        if (side != fromCustomer) continue;
        added.POZIOM = -ofState;  // collapsed
        for (int priority = 1; text name : priorities) {
            add(ofPriority, name, sqlText("A.PRIORYTET_ZAMOWIENIA={}", priority)).KOD = priority == ordinaryPriority ? text(keys) : unusual;
            ++priority;
        }
    }
}

// "=1" hides the terms of the condition from the planner, which cannot know which of them is the rare one.
std::string RegisterTree::filter(bool withKeys)
{
    if (!node()) return "";
    const std::string all = "(" + condition() + ")=1";
    return withKeys && !node()->KOD.blank() ? all + " and " + CLIP(node()->KOD) : all;
}

bool RegisterTree::inBuffer() { return contains(condition(), buffer); }
byte RegisterTree::side() { return contains(condition(), sideIs(toSupplier)) ? toSupplier : fromCustomer; }

void RegisterTree::selectRegister(bool ofBuffer)
{
    const auto root =
        std::ranges::find_if(ZAM_DRZEWKO, [&](const TreeNode& one) { return one.WARUNEK == (ofBuffer ? buffer : mainRegister); });
    selectPlace(int(root - ZAM_DRZEWKO.begin()) + 1);
}

}
