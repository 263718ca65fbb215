// Other settings than those delivered, for random tests.
#pragma once
#include "platform/engine/server.hpp"

// Gives some of them other values, the same for all users, and answers "PrzeliczajCeny=Pytaj, …" for the message of a failure.
std::string drawSettings(Server&, unsigned seed);
