// The system's main road, walked through the real windows of the program on a copy of the sample company.
#pragma once
#include <functional>
#include <string>

// Tells each finished step; the printout is copied into `folder` unless that is empty. Throws at the first thing that is
// not as it should be, on the screen or in the database.
void walkWarehouseRoad(const std::string& folder, const std::function<void(const std::string&)>& tell);
