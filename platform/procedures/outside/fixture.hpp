// A provider that counts as a real one while it lives, and answers as the test says.
#pragma once
#include "platform/procedures/outside/practice.hpp"

struct ScriptedProvider : outside::Practice {
    ScriptedProvider() { outside::useProvider(this); }
    ~ScriptedProvider() override { outside::useProvider(nullptr); }

    bool forPractice() const override { return false; }
    bool reachable() override { return online; }
    outside::Receipt send(text number, text message) override
    {
        if (number == rejected) return {.remark = "Brak środków"};
        if (number == breaksAt) throw Refusal("Zerwane połączenie");
        sent.push_back(std::string(number) + ": " + std::string(message));
        return {.accepted = true, .id = std::string(number), .sender = "SKLAD"};
    }
    outside::Delivery deliveryOf(text id) override { return id == lost ? outside::Delivery::failed : outside::Delivery::delivered; }
    std::vector<outside::Firm> registered(text) override { return firms; }
    outside::Rating rate(text) override
    {
        ++ratings;
        return {.firm = firms.at(0), .risk = risk, .studied = TODAY(), .description = "Ocena dostawcy"};
    }
    std::string orderReport(ref, text, text, text) override { return reportNumber; }

    bool online = true;
    std::string rejected, breaksAt, lost, reportNumber = "R-1";
    std::vector<std::string> sent;
    std::vector<outside::Firm> firms{{.id = "77", .name = "Żagiel Sp. z o.o."}};
    int32 risk = 7;
    int ratings = 0;
};
