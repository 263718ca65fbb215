// Credit ratings and reports, which an outside provider gives.
#pragma once
#include "platform/procedures/outside/provider.hpp"

namespace credit {

// States of an ordered report.
constexpr text inPreparation = "W przygotowaniu", ready = "Gotowy", filed = "Pobrany";

// A contractor as its company's provider is asked about it. Refuses when there is no provider.
struct Subject {
    Subject(Server&, ref contractor, text notDone);
    std::string name, nip;
    outside::Provider* provider;
};

std::string reportFileName(text externalNumber);  // whatever the provider has put into the number, it names no other folder

}
