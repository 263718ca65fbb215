#pragma once
#include "platform/values/fields.hpp"

// The form of the payment in ZWW. DOKH gives a new one its form of payment, unless it starts as cash.
// A currency has the rate of `day`. What an agent pays later, where `agentPays`, is not held against the buyer's limit.
// Answers the change that was given for cash, which is no part of the payment.
decimal Zaplaty_wielo_wal_upd(ref document, ref settlement, decimal remaining, bool startsAsCash, date day, bool agentPays);
