// The system's main roads, walked through the real windows of the program.
// A walk tells each finished step; its printouts are copied into `folder` unless that is empty. It throws at the first thing
// that is not as it should be, on the screen or in the database.
#pragma once
#include <functional>
#include <string>

using Teller = std::function<void(const std::string&)>;

// Warehouse documents, on a copy of the sample company.
void walkWarehouseRoad(const std::string& folder, const Teller& tell);
// From an empty company through orders, invoices, a correction and a receipt to the article's history.
void walkFirmsDay(const std::string& folder, const Teller& tell);
