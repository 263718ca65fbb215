// The handles of the simulated devices. A test:
//   simulation::connect({.DRUKARKA = Devices::receipts, .AWARIA = Devices::atLine, .LINIA_AWARII = 2, .TERMINAL = Devices::accepts});
//   EXPECT_EQ(simulation::rollSummary(), "karta 24,60\nparagon anulowany 24,60\nzwrot na kartę -24,60\n");
// The sample company has a printer for receipts and invoices, and a terminal that asks.
#pragma once
#include "platform/tables/urzadzenia_symulowane.hpp"
#include "platform/tables/wydruk_fiskalny.hpp"

namespace simulation {
using Devices = UrzadzeniaSymulowane;
using Entry = WydrukFiskalny;

// Of the present company. All these throw what the database does.
Devices devices();
void connect(Devices);

ref record(Entry);  // today, by the present user
std::string nameOf(const Entry&);
std::string rollSummary();  // name and amount, a line for each entry
}

void editSimulatedDevices();  // the window "Urządzenia (symulacja)"
