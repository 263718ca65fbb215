// The warehouse issues that stand in for the final invoice of a chain of advances paid in full.
#pragma once
#include "platform/values/fields.hpp"

struct DokumentHandlowy;

class ChainIssues {
public:
    explicit ChainIssues(const DokumentHandlowy& member);
    void generate() const;
    bool allowDeleting() const;  // of the last advance; a refusal is told
    void attach() const;
    void detach() const;
    void show() const;
private:
    bool mark() const;
    bool markAttached() const;
    bool browse(byte request) const;
    void tellRefusal() const;
    ref chain, contractor;
    std::string number, currency;
};
