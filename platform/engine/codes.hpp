// A statement says the codes of a column by name, as C++ does: "FLAGA_STANU <> EditState::added". SQLite sees the numbers, which only the
// enum holds.
#pragma once
#include "platform/values/texts.hpp"
#include <initializer_list>
#include <utility>

namespace engine {

text codeOf(text name);  // "1"; throws for an unknown name

// "… [with Enum = EditState::State; Enum code = EditState::added]", or "… code = (EditState::State)7]" where no code has the number.
template <class Enum, Enum code> const char* spelled() { return __PRETTY_FUNCTION__; }
void addCodes(text place, std::initializer_list<const char*> spelled);  // from 0 on

template <class Enum> struct Codes {
    explicit Codes(text place) { add(place, std::make_integer_sequence < int, sizeof(Enum) == 1 ? 256 : 2000 > ()); }
private:
    template <int... numbers> static void add(text place, std::integer_sequence<int, numbers...>)
    {
        addCodes(place, {spelled<Enum, Enum(numbers)>()...});
    }
};

}

// The build writes this line for every enum in a struct of platform/tables.
#define CODES(TYPE, ENUM, PLACE)                                                                                                           \
    static const engine::Codes<TYPE::ENUM> codes##TYPE##ENUM { #PLACE }
