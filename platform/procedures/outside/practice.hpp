// A provider that lets the staff learn the windows. It reaches nobody, and each of its answers says so.
#pragma once
#include "platform/procedures/outside/provider.hpp"

namespace outside {

class Practice : public Provider {
public:
    bool forPractice() const override { return true; }
    bool reachable() override { return true; }
    Receipt send(text, text) override { return {.sender = "PRÓBA", .remark = "Próba: nie wysłano"}; }
    Delivery deliveryOf(text) override { return Delivery::unknown; }
    std::string balance() override { return "PRÓBA: nie ma konta u dostawcy SMS-ów, więc nie ma też jego stanu."; }
    std::vector<Firm> registered(text) override;
    std::vector<Firm> candidates(text, text) override { return registered(""); }
    Rating rate(text firmId) override;
    date lastReport(text) override { return 0; }
    std::string orderReport(ref order, text, text, text) override { return "PROBA-" + std::to_string(order); }
    bool reportReady(text) override { return true; }
    std::string report(text) override;
};

}
