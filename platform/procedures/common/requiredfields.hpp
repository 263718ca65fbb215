// The additional fields that the company demands on the rows of a table.
#pragma once
#include "platform/engine/server.hpp"

struct RequiredField {
    std::string column;  // "POLE3"
    std::string refusal;
};
std::vector<RequiredField> requiredFields(Server&, text table);
