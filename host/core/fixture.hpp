// For tests of the whole program: the administrator has just logged in.
#pragma once
#include "host/core/host.hpp"
#include "platform/desk/desk.hpp"

struct Program : Desk {
    Program() : Desk(runHost) { key(Key::F10); }
};
