// Positions that come at once: one that is refused does not keep the others away, and is named with the reason.
#pragma once
#include "platform/engine/server.hpp"
#include <functional>

// Does all of the work or none of it; answers why it was refused, in one line. What follows an article's name doesn't repeat it.
std::string refusalOf(Server&, const std::function<void()>& work, text article = {});
std::string inOneLine(text refusal, text article = {});

class Arrivals {
public:
    explicit Arrivals(Server& db) : db(db) {}
    void take(ref article, const std::function<void()>& add);
    void take(const std::function<std::string()>& name, const std::function<void()>& add);
    int arrived() const { return came; }
    std::string leftOut() const { return refused; }  // a line each; empty when all have come
    void refuseNone() const;                         // when none has
private:
    Server& db;
    int came = 0, leftBehind = 0;
    std::string refused;
};
