// Calling a window procedure, which takes its request and leaves its response in shared values.
#pragma once
#include "platform/kadris/window.hpp"
#include <optional>

// True = the window was completed.
template <class Procedure, class... Arguments> bool completes(byte request, Procedure&& procedure, Arguments&&... arguments)
{
    GLOBALREQUEST = request;
    procedure(std::forward<Arguments>(arguments)...);
    return GLOBALRESPONSE == completed;
}

// if (picked(PRACOWNIK_BRW)) …: the row stands in the picker's buffer. One with default arguments is called in a lambda.
template <class Picker, class... Arguments> bool picked(Picker&& picker, Arguments&&... arguments)
{
    return completes(selectRecord, picker, std::forward<Arguments>(arguments)...);
}

// For a picker that answers a value: if (auto code = pickedValue(INTRA_K_CN_BRW, present)) …
template <class Picker, class... Arguments> auto pickedValue(Picker&& picker, Arguments&&... arguments)
{
    GLOBALREQUEST = selectRecord;
    std::optional value = picker(std::forward<Arguments>(arguments)...);
    if (GLOBALRESPONSE != completed) value.reset();
    return value;
}
