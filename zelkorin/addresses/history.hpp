// The names and addresses that a contractor has had.
#pragma once
#include "platform/tables/adresy_kontrahenta.hpp"

void Adres_kontrahenta_upd();  // the form of ADRKON, for the contractor in KON

// What the contractor in KON is from today on. Documents are printed with their buyer as he was.
AdresyKontrahenta presentVersion();
void keepVersions(const AdresyKontrahenta& before);  // once KON is stored, if it differs

bool dayIsTaken(const AdresyKontrahenta&);  // by another row of its contractor
constexpr text oneAddressADay = "Kontrahent nie może mieć więcej niż 1 adres o tej samej dacie obowiązywania!";
