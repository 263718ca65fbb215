// Questions about how something is to be done that goes on with either answer.
#pragma once
#include "platform/services/messages.hpp"

// Tak or Nie. None = the box was closed: nothing is to be done at all.
inline std::optional<bool> answered(text question)
{
    const int32 answer = MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, "&Tak|&Nie");
    return answer ? std::optional(answer == 1) : std::nullopt;
}
