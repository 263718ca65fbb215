#pragma once
#include "platform/engine/server.hpp"

// True when no key gives the rows of this select in their order, so that it reads them all before it answers the first.
bool sorts(Server&, text select);
