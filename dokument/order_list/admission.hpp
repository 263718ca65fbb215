// From a list to the form of an order.
#pragma once
#include "dokument/orders.hpp"
#include "platform/values/numbers.hpp"

class Row;
struct ZamowienieV;

// Over ZAMOWIENIE_V as A. With a warehouse it reads the keys of the unusual orders, and so none of those that are done.
inline constexpr auto ordersToRealize =
    "A.NIETYPOWE and A.NIETYPOWE=1 and A.TRYBREJESTRACJI=Zamowienie::mainRegister and A.STAN_REALIZ in ('N','C')";
bool isHeldByAnother(const ZamowienieV&);       // never for the built-in administrator
std::string heldByAnother(const ZamowienieV&);  // for a message, which names him
void fillPickersRow(Row&, const ZamowienieV&);  // blue for one that cannot be taken now

// The form with request 2 or 3, unless another user holds the order; one that the user left open last time is resumed.
// The caller has asked the rights. Leaves the response.
void openOrderForm(const ZamowienieV&, byte request, OrderChange = {});
void openDuplicate(ref order);  // that the user holds; it is gone unless he saves it
