// The names and addresses that a contractor has had.
#pragma once
#include "platform/values/texts.hpp"

struct AdresyKontrahenta;

void Adres_kontrahenta_upd();  // the form of ADRKON, for the contractor in KON

bool dayIsTaken(const AdresyKontrahenta&);  // by another row of its contractor
constexpr text oneAddressADay = "Kontrahent nie może mieć więcej niż 1 adres o tej samej dacie obowiązywania!";
