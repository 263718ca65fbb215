#pragma once
#include "platform/values/fields.hpp"
#include <functional>

// The form of the payment in ZWW. DOKH gives a new one its form of payment, unless it starts as cash.
// A currency has the rate of `day`.
// What is to be paid later is held against the limit of `payerBy` its form; without that of the document's payer.
// Answers the change that was given for cash, which is no part of the payment.
decimal Zaplaty_wielo_wal_upd(ref document, ref settlement, decimal remaining, bool startsAsCash, date day,
                              const std::function<ref(text form)>& payerBy);
