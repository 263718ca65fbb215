// What the simulated devices print. Head and foot of every slip say that it is no fiscal one.
#pragma once
#include "platform/common/devices/fiscal.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace simulation::slips {
std::string head(text title);
std::string foot();
std::string line(const BILL_ITEM&);
decimal changeOfSum(const BILL_ITEM&);
std::string lines(const DokumentHandlowy&);
std::string buyer(const DokumentHandlowy&);
std::string sums(const DokumentHandlowy&);  // of an approved one, with its number and the foot
std::string brokenOff();                    // likewise ends a slip
std::string note(text title, decimal amount);
}
