// The services that a company buys under a contract: text messages, the register of firms and credit ratings.
// No real provider is connected. The setting UslugiZewnetrzne chooses between none and a provider for practice.
//
// The answers for practice say PRÓBA and are never stored as facts. Tests script a provider of their own (`ScriptedProvider`).
#pragma once
#include "platform/engine/server.hpp"

namespace outside {

struct Firm {
    std::string id, name, nip, regon, country, province, district, town, postcode, street, flat, email, phone;
};

struct Rating {
    static constexpr int32 inFullReport = 98, undetermined = 99;
    Firm firm;
    int32 risk = 0;  // 1 (high) to 10 (low), one of the above, else bankruptcy
    date studied;
    std::string description, registerNumber, founded, registeredAt, registeredIn, registeredOn, period, negativeData, bankruptcy;
};

struct Receipt {
    bool accepted = false;
    std::string id, sender, remark;
};

enum class Delivery : byte { unknown, delivered, failed };

// Whatever the provider cannot do throws a Refusal with a text for the user.
class Provider {
public:
    virtual ~Provider() = default;
    virtual bool forPractice() const = 0;  // its answers are invented, and must never be stored as facts
    virtual bool reachable() = 0;

    virtual Receipt send(text number, text message) = 0;
    virtual Delivery deliveryOf(text messageId) = 0;
    virtual std::string balance() = 0;

    virtual std::vector<Firm> registered(text nipOrRegon) = 0;

    virtual std::vector<Firm> candidates(text name, text nip) = 0;
    virtual Rating rate(text firmId) = 0;
    virtual date lastReport(text nip) = 0;                                              // of one that can be had at once; 0 = there is none
    virtual std::string orderReport(ref order, text nip, text mode, text comment) = 0;  // answers the provider's number
    virtual bool reportReady(text number) = 0;
    virtual std::string report(text number) = 0;  // HTML
};

Provider* providerOf(Server&, ref company);  // null = none
// Refuses when there is none, saying what is therefore `notDone`: "Nic nie zostało wysłane."
Provider& requireProvider(Server&, ref company, text notDone);
void useProvider(Provider*);  // for every company, whatever its setting; null ends that

}
