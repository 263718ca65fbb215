// What follows from a form of payment.
#pragma once
#include "platform/values/fields.hpp"

inline constexpr text cashForm = "gotówka", cardForm = "karta kredytowa", transferForm = "przelew", otherIncomeForm = "inny wpływ";

inline constexpr decimal mostChange = 100'000;  // more comes only of a barcode in the amount's field
inline constexpr text implausibleAmount = "Wpłacona kwota jest nieprawdopodobnie wysoka!|Proszę wpisać ją ponownie.";

ref payerOfPaymentForm(text form);  // its agent, if any
bool settlesAtOnce(text form);
// Condition on FORMA_PLATNOSCI: who may not choose terms has cash, a card, or what the contractor pays by.
std::string paymentFormsToChoose(bool mayChooseTerms, ref contractor);
// The payments entered for a document that the card terminal was to take did not come about. In the caller's transaction.
void dropCardPayments(ref document);
